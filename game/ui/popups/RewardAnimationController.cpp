/*
 * Shows the amount won, plays the animation and finishes itself after closeAfter seconds. The shop
 * button hears of the amount in Initialize, and 2.75 seconds after Open it is asked to start the
 * flight of ten icons.
 */
#include "game/ui/popups/RewardAnimationController.hpp"

#include "engine/scene/Scene.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/ShopButtonAnimationController.hpp"

namespace Core::UI {

FIELDS(RewardAnimationController, rewardText, vornPointFlow, closeAfter)

namespace {

constexpr float SecondsBeforeFlight = 2.75f;
constexpr int FlyingIcons = 10;

}  // namespace

void RewardAnimationController::Initialize(int reward) {
  rewardText->text = "+" + std::to_string(reward);
  if (auto button = FindFirst<ShopButtonAnimationController>()) button->Expect(reward);
}

void RewardAnimationController::Open() {
  Controller::Open();
  // Switched off and on so that a second opening starts the animation afresh.
  vornPointFlow->object->SetActive(false);
  vornPointFlow->object->SetActive(true);
  vornPointFlow->SetTrigger("flow");
  handle.Stop(), flight.Stop();
  // With closeAfter at 3, the screen finishes a quarter of a second after the flight has begun.
  handle = LaterScaled(this, closeAfter, [this] { UIManager::Finish(this); });
  flight = LaterScaled(this, SecondsBeforeFlight, [this] { LetIconsFly(); });
}

void RewardAnimationController::LetIconsFly() {
  if (auto button = FindFirst<ShopButtonAnimationController>())
    button->StartAnimation(vornPointFlow->object, RewardType::Vorn, FlyingIcons);
}

void RewardAnimationController::OnEnabled() {
  UIManager::Instance()->TrySubscribeToHeaderShopButton(TypeName(), false);
}
// Closed by others, it must not close what has come on top since.
void RewardAnimationController::OnDisabled() {
  // Asked before the timers are stopped: an active flight means that no icon has left yet, so the
  // announced amount is taken back.
  auto button = flight.IsActive() ? FindFirst<ShopButtonAnimationController>() : nullptr;
  if (button) button->Expect(0);
  handle.Stop(), flight.Stop();
  UIManager::Instance()->TryUnsubscribeToHeaderShopButton(TypeName());
}

}  // namespace Core::UI
