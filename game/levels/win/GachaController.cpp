/*
 * Swings a pin between the first and the last threshold, turns its angle into a multiple of the
 * base reward, and hands the reward last shown to the listeners of OnGachaClaim when it is
 * stopped.
 */
#include "game/levels/win/GachaController.hpp"

#include "engine/time/Time.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(GachaController, pin, rewardText, thresholds, multipliers, freeRwClaimBadge, regularRwClaimBadge, stopButton)

void GachaController::OnCreated() { stopButton->click.Add(this, &GachaController::StopGecha); }

void GachaController::StartGacha(int reward, float newPeriod) {
  t = 0, period = newPeriod;
  StartGachaSecond(reward);
  SetInteractable(true);
}
void GachaController::StartGachaSecond(int reward) { BaseReward = reward, isActive = true; }

void GachaController::StopGecha() {
  if (!std::exchange(isActive, false)) return;
  // Before the event, since a listener may switch the button on again at once when the claim
  // fails.
  SetInteractable(false);
  OnGachaClaim.Raise(lastReward);
}

void GachaController::OnFreeRwClaimEnabledChanged(bool isFree) {
  Show(freeRwClaimBadge, isFree);
  Show(regularRwClaimBadge, !isFree);
}

void GachaController::OnFrame() {
  if (!isActive || thresholds.empty()) return;
  t += Time::dt;
  // The rest is carried into the way back: with a period of 0.5, 0.52 becomes 0.02. After a very
  // long frame the share is capped at 1.
  if (t > period) isForward = !isForward, t -= period;
  float share = period > 0 ? std::min(t / period, 1.0f) : 1;
  float angle = Lerp(thresholds.front(), thresholds.back(), isForward ? share : 1 - share);
  pin->SetLocalAngles({0, 0, angle});
  if (int reward = RewardAt(angle); reward != lastReward) {
    lastReward = reward;
    rewardText->text = "+" + std::to_string(reward);
  }
}

int GachaController::RewardAt(float angle) const {
  for (int i = 0; i + 1 < thresholds.Count() && i < multipliers.Count(); ++i) {
    // Thresholds may rise or fall. An angle on a border belongs to the earlier band; one outside
    // all bands gets the last multiplier.
    auto [low, high] = std::minmax(thresholds[i], thresholds[i + 1]);
    if (angle >= low && angle <= high) return multipliers[i] * BaseReward;
  }
  return multipliers.empty() ? BaseReward : multipliers.back() * BaseReward;
}

}  // namespace Core::UI
