#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"

namespace Core::UI {

// The reward wheel: a needle swings over the multipliers until the player stops it.
class GachaController : public Component {
 public:
  Event<int> OnGachaClaim;
  int BaseReward = 0;

  void StartGacha(int reward, float newPeriod);
  // Goes on from where it stands.
  void StartGachaSecond(int reward);
  void RestoreGachaClaim() { isActive = true; }
  void StopGecha();
  void SetInteractable(bool on) { stopButton->interactable = on; }
  void OnFreeRwClaimEnabledChanged(bool isFree);

  void OnCreated() override;
  void OnFrame() override;

 private:
  int RewardAt(float angle) const;

  Ref<SceneObject> pin, freeRwClaimBadge, regularRwClaimBadge;
  Ref<TextGraphic> rewardText;
  List<float> thresholds;  // needle angles that part the bands
  List<int> multipliers;
  Ref<Button> stopButton;
  bool isActive = true, isForward = true;
  float period = 1, t = 0;  // seconds
  int lastReward = 0;

  COMPONENT(GachaController, Component)
};

}  // namespace Core::UI
