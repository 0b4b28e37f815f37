#pragma once
#include "engine/animation/Tween.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"

class NumberChainBlock;

// How a block looks.
class NumberChainBlockVisualizer : public Component {
 public:
  void Initialize(Ref<NumberChainBlock> block) { _block = block; }
  // The block's place in the chain; 0: it is not in it.
  void PopulateView(int index);
  // Shines for so long, whatever becomes of the block meanwhile.
  void PlayHint(float time);

  void OnDisabled() override;

 private:
  Routine Shine(float time);

  Ref<TextGraphic> _indexText;
  Ref<Image> _backGroundRenderer;
  Ref<Sprite> _activeBlockSprite, _passiveBlockSprite, _lockedSprite;
  Ref<NumberChainBlock> _block;
  Handle _hintRoutine;

  COMPONENT(NumberChainBlockVisualizer, Component)
};

// A square that can be a link of the chain. Where the chain starts, the look is as authored.
class NumberChainBlock : public Component {
 public:
  bool IsStarterBlock() const { return _isStarterBlock; }
  bool HasLockedIndex() const { return _hasLockedIndex; }
  int GetLockedIndex() const { return _lockedIndex; }
  int HintIndex() const { return _hintIndex; }
  Ref<NumberChainBlockVisualizer> Visualizer() const { return _visualizer; }
  // In any of eight directions.
  bool IsMyNeighbor(const Ref<NumberChainBlock>& target) const;
  // It is not its turn.
  void PlayAnimation();

  void OnCreated() override;

 private:
  bool _isStarterBlock = false, _hasLockedIndex = false;
  int _lockedIndex = 0;
  int _hintIndex = 0;  // place in the solution
  Ref<NumberChainBlockVisualizer> _visualizer;
  float _cellSpacing = 1.6f, _tolerance = 0.1f;
  Ref<Tween> _currentAnimationTween;

  COMPONENT(NumberChainBlock, Component)
};
