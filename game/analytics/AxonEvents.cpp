/*
 * Tells the AppLovin service of moments in play, such as an ad watched or a level begun. The
 * functions share one helper, which looks at the remote switch and then lets Nimbrel find the
 * service and call it. They keep no state and report nothing back to the caller.
 */
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"

namespace Core::Managers {

using PellucorGames::NimbrelModule::IApplovinAnalyticsService, PellucorGames::NimbrelModule::Nimbrel;

namespace {

// What is sent depends on the member function alone; eventName only names the event in Nimbrel's
// logs. P and A are deduced apart, so that an argument may differ from the exact parameter type,
// such as a std::string for a const std::string&.
template <class... P, class... A>
void Send(const std::string& eventName, void (IApplovinAnalyticsService::*operation)(P...), const A&... values) {
  auto config = RemoteConfigManager::AdmostConfig();
  // Without a config events still go out: only a config with enableAXONEvent off stops them.
  if (config && !config->enableAXONEvent) return;
  Nimbrel::Send<IApplovinAnalyticsService>(eventName, [&](auto& applovin) { (applovin.*operation)(values...); });
}

}  // namespace

void AxonEvents::RewardedAdOpportunity() {
  Send("rewarded_ad_opportunity", &IApplovinAnalyticsService::SendRewardedAdOpportunity);
}
void AxonEvents::AdView() { Send("ad_view", &IApplovinAnalyticsService::SendAdView); }
void AxonEvents::AdClicked() { Send("ad_clicked", &IApplovinAnalyticsService::SendAdClicked); }
void AxonEvents::LevelStart(const std::string& level) {
  Send("level_start", &IApplovinAnalyticsService::SendLevelStart, level);
}
void AxonEvents::LevelComplete(const std::string& level) {
  Send("level_complete", &IApplovinAnalyticsService::SendLevelComplete, level);
}
void AxonEvents::TutorialComplete() { Send("tutorial_complete", &IApplovinAnalyticsService::SendTutorialComplete); }
void AxonEvents::VirtualResourceTransaction(const std::string& value, std::optional<VirtualResourceType> resourceType) {
  Send("virtual_resource_transaction", &IApplovinAnalyticsService::SendVirtualResourceTransaction, value, resourceType);
}
void AxonEvents::UseProp() { Send("use_prop", &IApplovinAnalyticsService::SendUseProp); }
void AxonEvents::GameShopEnter() { Send("game_shop_enter", &IApplovinAnalyticsService::SendGameShopEnter); }

}  // namespace Core::Managers
