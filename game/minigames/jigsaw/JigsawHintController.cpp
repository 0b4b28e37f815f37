/*
 * Fades a group in, holds it and fades it out each time the custom hint is raised, and listens for
 * that only while enabled. The running sequence is kept so that a new press can replace it.
 */
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"

using Core::UI::GameScreenController;

// Shows the whole picture for a moment.
class JigsawHintController : public Component {
 public:
  void OnHintPressed() {
    // Two sequences would write the same opacity against each other, so a second press ends the
    // first and begins again from zero.
    if (_hintSequence) _hintSequence->Kill();
    group->opacity = 0;
    _hintSequence = Sequence::Make(this)
                        ->Append(Tweens::Field(group, &OpacityGroup::opacity, 1, _fadeInDuration))
                        ->AppendInterval(_showDuration)
                        ->Append(Tweens::Field(group, &OpacityGroup::opacity, 0, _fadeOutDuration));
    // The timer does nothing when it ends. It lasts as long as the sequence, by default 0.3 + 1 +
    // 0.3 = 1.6 seconds, so a change to one must be made to both.
    GameScreenController::RunningHint = Later(this, _fadeInDuration + _showDuration + _fadeOutDuration, [] {});
  }

  void OnCreated() override { group->opacity = 0; }
  void OnEnabled() override { GameScreenController::OnCustomHint.Add(this, &JigsawHintController::OnHintPressed); }
  void OnDisabled() override { GameScreenController::OnCustomHint.Remove(this, &JigsawHintController::OnHintPressed); }

 private:
  Ref<OpacityGroup> group;
  float _fadeInDuration = 0.3f, _fadeOutDuration = 0.3f, _showDuration = 1;
  Ref<Sequence> _hintSequence;

  COMPONENT(JigsawHintController, Component)
};
FIELDS(JigsawHintController, (group, Needed()), _fadeInDuration, _fadeOutDuration, _showDuration)
