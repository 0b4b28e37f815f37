#pragma once
#include "engine/time/Date.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/analytics/Variants.hpp"
#include "game/config/CrossPromo.hpp"
#include "game/features/promotion/CrossPromoConfig.hpp"

namespace Core::UI {

// A small tile that shows another of the maker's games, now this one, now that.
class MiniCrossPromoController : public Component {
 public:
  void Initialize();
  // Not more often than every few seconds.
  void RefreshPromoImage();

 private:
  void ShowAnother();
  void OpenPromoGame();

  Ref<SceneObject> promoRoot;
  Models::Analytics::Variants::CrossPromoPlace variant =
      Models::Analytics::Variants::CrossPromoPlace::none;  // where it stands
  Ref<Button> promoButton;
  Ref<SceneObject> instantiatedPromo;
  Models::CrossPromoInfo currentPromo;
  Models::CrossPromo::OtherGame crossPromoGame;
  Date lastPromoChangeTimeStamp;
  float refreshTriggerMinDuration = 3;  // seconds

  COMPONENT(MiniCrossPromoController, Component)
};

}  // namespace Core::UI
