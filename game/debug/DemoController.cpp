/*
 * Shows how many of four items the player owns and ties a row of buttons to the ads. A rewarded ad
 * pays into the player's inventory and then brings the counts up to date.
 */
#include "game/debug/DemoController.hpp"

#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

FIELDS(DemoView)
FIELDS(DemoController, exit, coinText, hintText, skipText, luckyWheelText, interButton, rewardedButton,
       showBannerButton, hideBannerButton)

using Managers::AdsManager;
using Managers::ProfileManager;

namespace {

constexpr int Reward = 3;
constexpr const char* Items[] = {"Coin", "Hint", "Skip", "LuckyWheel"};

}  // namespace

void DemoController::ShowCounts() {
  // In the same order as Items, as the two are matched by index. A text that the scene leaves out
  // is skipped.
  Ref<TextGraphic> texts[] = {coinText, hintText, skipText, luckyWheelText};
  for (int i = 0; i < 4; ++i)
    if (texts[i])
      texts[i]->text = Format("{0} {1}", ProfileManager::Instance()->Get<int>(Items[i]), std::string(Items[i]));
}

void DemoController::Open() {
  ViewController::Open();
  Managers::AxonEvents::RewardedAdOpportunity();
}

void DemoController::AddHandlers() {
  auto bind = [this](Ref<Button> button, std::function<void()> action) {
    // Buttons are optional too, so a scene may hold just some of them.
    if (button) button->click.Add(this, std::move(action));
  };
  bind(exit, [this] { UIManager::Finish(this); });
  bind(interButton, [] { AdsManager::Instance()->WatchInterstitial(IntersType::None); });
  bind(rewardedButton, [this] {
    auto pay = [self = Ref<DemoController>(this)] {
      for (auto item : Items) ProfileManager::Instance()->AddToInventory(item, Reward);
      // The reward is paid even if the screen has gone by the time the ad ends; only the counts
      // need it to be there.
      if (self) self->ShowCounts();
    };
    AdsManager::Instance()->WatchRewarded(
        pay, [] { UIManager::Instance()->ShowError("Rewarded Failed."); }, RwType::None);
  });
  bind(showBannerButton, [] { AdsManager::Instance()->ShowBanner(); });
  bind(hideBannerButton, [] { AdsManager::Instance()->HideBanner(); });
}

}  // namespace Core::UI
