#include "engine/animation/Tween.hpp"
#include "game/ads/core/AdsManager.hpp"

// Steps up while a banner lies at the foot of the screen.
class AboveBanner : public Component {
 public:
  void OnStarted() override {
    home = object->anchoredPosition;
    Core::Managers::AdsManager::OnBannerHeightChange.Add(this, &AboveBanner::StepUp);
    if (float height = Core::Managers::AdsManager::Instance()->ActiveBannerHeight()) StepUp(height);
  }

 private:
  void StepUp(float height) {
    constexpr float StepSeconds = 0.2f;
    if (step) step->Kill();  // one banner may follow another at once
    step = Tweens::MoveAnchored(object, home + Vector2{0, height}, StepSeconds);
  }

  Vector2 home;
  Ref<Tween> step;

  COMPONENT(AboveBanner, Component)
};
FIELDS(AboveBanner)
