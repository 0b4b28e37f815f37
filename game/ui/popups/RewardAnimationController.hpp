/*
 * Declares a screen driven by two timers, one for the icons that fly and one for its own end.
 */
#pragma once
#include "engine/animation/Animator.hpp"
#include "engine/text/Text.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

// Celebrates coins that the player has just got.
class RewardAnimationController : public Controller {
 public:
  // Also announces the amount to the shop button; the overload without a reward does nothing.
  void Initialize(int reward);

  void Initialize() override {}
  void AddHandlers() override {}
  void Open() override;
  bool TakesBackKey() const override { return false; }
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void LetIconsFly();

  Ref<TextGraphic> rewardText;
  Ref<Animator> vornPointFlow;
  float closeAfter = 3;  // seconds
  // OnDisabled stops both.
  Handle handle, flight;

  COMPONENT(RewardAnimationController, Controller)
};

}  // namespace Core::UI
