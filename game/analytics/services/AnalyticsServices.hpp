/*
 * Declares four services with different rules for when an event leaves. Admost only starts and
 * warns about custom events, AppLovin sends in any state, and Facebook goes through
 * WhenInitialized. The null service takes the place of an absent one and answers with a result
 * fixed at construction. The first three get their registration from AnalyticsService, whereas the
 * null service has its own Inject.
 */
#pragma once
#include "game/analytics/services/AnalyticsService.hpp"

// The services that only pass events on.
namespace PellucorGames::NimbrelModule::Services {

// Takes part in the start. It has no events of its own.
class AdmostAnalyticsService : public AnalyticsService<AdmostAnalyticsService, IAnalyticsService> {
 public:
  std::string LoggerName() const override { return "Nimbrel-Admost"; }
  std::string ServiceName() const override { return "AdmostAnalyticsService"; }
  void SendCustom(const std::string& eventName, const EventParameters& parameters) override;

 protected:
  void OnInitialize(ResultCallback setResult) override;
};

// The ad network's own figures. They are sent at once, whatever the state.
class ApplovinAnalyticsService : public AnalyticsService<ApplovinAnalyticsService, IApplovinAnalyticsService> {
 public:
  std::string LoggerName() const override { return "Nimbrel-Applovin"; }
  std::string ServiceName() const override { return "ApplovinAnalyticsService"; }

  void SendRewardedAdOpportunity() override { Track("rewarded_ad_opportunity"); }
  void SendAdView() override { Track("ad_view"); }
  void SendAdClicked() override { Track("ad_clicked"); }
  // The level goes under the key "value", as it does on completion. The event name alone tells the
  // two apart.
  void SendLevelStart(const std::string& level) override { Track("level_start", {{"value", level}}); }
  void SendLevelComplete(const std::string& level) override { Track("level_complete", {{"value", level}}); }
  void SendVirtualResourceTransaction(const std::string& value,
                                      std::optional<VirtualResourceType> resourceType) override;
  void SendTutorialComplete() override { Track("tutorial_complete"); }
  void SendUseProp() override { Track("use_prop"); }
  void SendGameShopEnter() override { Track("game_shop_enter"); }
  void SendCustom(const std::string& eventName, const EventParameters& parameters) override;

 protected:
  // There is no bridge to wait for, so success is reported before this call returns.
  void OnInitialize(ResultCallback setResult) override { setResult(InitializationResult::Initialized); }

 private:
  void Track(const std::string& eventName, const OrderedMap<std::string, std::string>& parameters = {});
};

class FacebookAnalyticsService : public AnalyticsService<FacebookAnalyticsService, IFacebookAnalyticsService> {
 public:
  std::string LoggerName() const override { return "Nimbrel-Facebook"; }
  std::string ServiceName() const override { return "FacebookAnalyticsService"; }

  // Passes nullopt, not 0, so that an event without a sum stays distinct from one whose sum is
  // zero.
  void SendCustom(const std::string& eventName, const EventParameters& parameters) override {
    SendCustom(eventName, std::nullopt, parameters);
  }
  void SendCustom(const std::string& eventName, std::optional<float> valueToSum,
                  const EventParameters& parameters) override;
  void SendAdImpression(float value, const std::string& currency) override;

 protected:
  void OnInitialize(ResultCallback setResult) override;
};

// Stands in for a service whose SDK this game does not have: whoever sends there is told so.
class NullAnalyticsService : public IAnalyticsService {
 public:
  NullAnalyticsService(std::string name, std::string what, InitializationResult answer)
      : name(std::move(name)), what(std::move(what)), answer(answer) {}
  // One call registers three placeholders, unlike the Inject of the other services, which
  // registers one.
  static void Inject();

  std::string ServiceName() const override { return name; }
  void Initialize() override {}
  // Stays false even for a placeholder whose answer is Initialized. Use WhenReady to learn the
  // result.
  bool Ready() const override { return false; }
  // Runs the callback at once, inside this call, so nobody waits for a service that will not come.
  // The "firebase" placeholder, for instance, answers FailedToInitialize immediately.
  void WhenReady(ResultCallback callback) override { callback(answer); }
  void SendCustom(const std::string& eventName, const EventParameters& parameters) override;

 private:
  // The name identifies the service and its logger. The other text is the word put into the
  // warning.
  std::string name, what;
  InitializationResult answer;
};

}  // namespace PellucorGames::NimbrelModule::Services
