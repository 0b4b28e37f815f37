/*
 * Shows a block's state and decides which blocks lie next to each other. PopulateView sets the
 * lasting look from the place in the chain, while a hint lays an override sprite over it and later
 * takes it off, so the two do not disturb each other. The visualizer needs its block from
 * Initialize before it can show anything.
 */
#include "game/minigames/numberchain/NumberChainBlock.hpp"

#include "engine/core/Needed.hpp"
#include "game/ui/widgets/UIExtensions.hpp"

FIELDS(NumberChainBlockVisualizer, (_indexText, Needed()), (_backGroundRenderer, Needed()), _activeBlockSprite,
       _passiveBlockSprite, _lockedSprite)
FIELDS(NumberChainBlock, _isStarterBlock, _hasLockedIndex, _lockedIndex, _hintIndex, _visualizer, _cellSpacing,
       _tolerance)

void NumberChainBlockVisualizer::PopulateView(int index) {
  // A place in the chain goes before the fixed number: a block locked at 5 has the locked look at
  // index 0 and the active one at index 5.
  bool isFixed = index <= 0 && _block->HasLockedIndex();
  _backGroundRenderer->sprite = index > 0 ? _activeBlockSprite : isFixed ? _lockedSprite : _passiveBlockSprite;
  int number = isFixed ? _block->GetLockedIndex() : index;
  _indexText->text = number > 0 ? std::to_string(number) : "";
  _indexText->color = isFixed ? Color{} : Color{0.227f, 0.141f, 0.2f};
}

void NumberChainBlockVisualizer::PlayHint(float time) {
  // Ends a hint still running, so that its end cannot cut the new one short.
  OnDisabled();
  _hintRoutine = Start(Shine(time));
}

void NumberChainBlockVisualizer::OnDisabled() {
  _hintRoutine.Stop();
  _backGroundRenderer->overrideSprite = nullptr;
}

Routine NumberChainBlockVisualizer::Shine(float time) {
  constexpr float PulseTime = 0.6f, Growth = 1.05f;
  _backGroundRenderer->overrideSprite = _activeBlockSprite;
  Start(Core::UI::UIExtensions::ScalePulse(_backGroundRenderer->object, {1, 1, 1}, PulseTime, Growth));
  co_await Seconds{time};
  _backGroundRenderer->overrideSprite = nullptr;
}

void NumberChainBlock::OnCreated() {
  _visualizer->Initialize(this);
  if (!_isStarterBlock) _visualizer->PopulateView(0);
}

bool NumberChainBlock::IsMyNeighbor(const Ref<NumberChainBlock>& target) const {
  if (!target) return false;
  Vector2 way = target->object->anchoredPosition - object->anchoredPosition;
  float dx = std::fabs(way.x), dy = std::fabs(way.y);
  // Each axis must be near 0 or near one spacing. With 1.6 and 0.1, (1.6, 1.6) passes and (3.2, 0)
  // fails; (0, 0), the block itself, is ruled out by the last condition below.
  auto isNear = [&](float d) { return std::min(std::fabs(d - _cellSpacing), d) <= _tolerance; };
  return isNear(dx) && isNear(dy) && std::max(dx, dy) > _tolerance;
}

void NumberChainBlock::PlayAnimation() {
  constexpr float Time = 0.5f, Strength = 10;
  constexpr int Vibrations = 20;
  // The earlier shake is finished first, so that two never work on the same rotation.
  if (_currentAnimationTween) _currentAnimationTween->Complete();
  _currentAnimationTween = Tweens::ShakeRotation(object, {0, 0, Strength}, Time, Vibrations, false);
}
