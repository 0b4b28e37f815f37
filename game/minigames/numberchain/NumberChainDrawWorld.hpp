#pragma once
#include "engine/ui/LineGraphic.hpp"
#include "game/minigames/PlayBoard.hpp"
#include "game/minigames/numberchain/NumberChainBlock.hpp"

// The board on which the finger draws the chain. Its blocks lie directly below it, in units of the board.
class NumberChainDrawWorld : public PlayBoard {
 public:
  Event<> OnChainGrown;  // a block has joined the chain

  void SetInput(bool input) { _isInputActive = input; }
  // Whether the chain has all blocks. It then stays as it is until a reset.
  bool CheckLevelCompelition();
  void HintPressed();
  void Reset();
  List<Ref<SceneObject>> Chain() const;

  void OnCreated() override;
  void OnFrame() override;

 protected:
  void OnPress(Vector2 place) override;
  void OnMove(Vector2 place) override;
  void OnLift(Vector2 place) override;

 private:
  void ShowStart();  // to whoever begins elsewhere
  Ref<NumberChainBlock> NearestBlock(Vector2 place, float radius) const;
  void Visit(const Ref<NumberChainBlock>& block);
  void Accept(const Ref<NumberChainBlock>& block);
  void UndoBlocks(int index);  // from this place in the chain on
  void ResetBlocks() { UndoBlocks(0); }
  void ShowLinks();
  Routine PlayHint();

  List<Ref<LineGraphic>> _links;  // all show the way of the chain
  Ref<SoundClip> _stepSound, _wrongSound;
  List<Ref<NumberChainBlock>> _allBlocks, _hintOrderedBlocks;
  bool _readyToChain = false;                 // a chain is being drawn
  Ref<NumberChainBlock> _currentBlock;        // that the finger has reached; the chain may have refused it
  int _currentIndex = 1;                      // number of the chain's end
  List<Ref<NumberChainBlock>> _markedBlocks;  // the chain
  bool _isInputActive = true;
  Handle _hint;

  COMPONENT(NumberChainDrawWorld, PlayBoard)
};
