#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/AnimatedViews.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class DemoView : public Standalone<AnimatedView> {
  COMPONENT(DemoView, Standalone<AnimatedView>)
};

// A developer's screen that a scene may hold: the player's counts, and ads on demand.
class DemoController : public ViewController<DemoView> {
 public:
  void Open() override;
  void AddHandlers() override;
  void OnStarted() override { ShowCounts(); }

 private:
  void ShowCounts();

  Ref<Button> exit, interButton, rewardedButton, showBannerButton, hideBannerButton;
  Ref<TextGraphic> coinText, hintText, skipText, luckyWheelText;

  COMPONENT(DemoController, ViewController<DemoView>)
};

}  // namespace Core::UI
