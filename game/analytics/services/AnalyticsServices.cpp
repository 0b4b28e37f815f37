/*
 * Passes events on to the Admost, AppLovin and Facebook SDKs, and registers placeholders for
 * services that the game lacks. Admost and Facebook start through StartWith, which ties their
 * result to the SDK's bridge. Facebook events go through WhenInitialized, while AppLovin events go
 * straight to MaxSdk. The placeholders send nothing and only log a warning.
 */
#include "game/analytics/services/AnalyticsServices.hpp"

#include "game/consent/SdkBridges.hpp"
#include "services/applovin/MaxSdk.hpp"
#include "services/facebook/Facebook.hpp"

namespace PellucorGames::NimbrelModule::Services {

void AdmostAnalyticsService::OnInitialize(ResultCallback setResult) {
  StartWith(Startup::AdmostBridge::Instance(), std::move(setResult));
}
void AdmostAnalyticsService::SendCustom(const std::string&, const EventParameters&) {
  // The event is dropped. Only the warning goes through WhenInitialized.
  WhenInitialized([this] { LogOf(*this).Warn("Sending custom events is not available"); }, "SendCustom");
}

void ApplovinAnalyticsService::Track(const std::string& eventName,
                                     const OrderedMap<std::string, std::string>& parameters) {
  LogOf(*this).Debug("Tracking event: " + eventName);
  MaxSdk::Instance().TrackEvent(eventName, parameters);
}
void ApplovinAnalyticsService::SendVirtualResourceTransaction(const std::string& value,
                                                              std::optional<VirtualResourceType> resourceType) {
  OrderedMap<std::string, std::string> parameters{{"value", value}};
  // Without a type the key is left out altogether, not sent as an empty text.
  if (resourceType) parameters.Set("resource_type", EnumName(*resourceType));
  Track("virtual_resource_transaction", parameters);
}
void ApplovinAnalyticsService::SendCustom(const std::string& eventName, const EventParameters& parameters) {
  // TrackEvent takes texts only, so the typed values are converted first.
  OrderedMap<std::string, std::string> texts;
  for (auto& [key, value] : parameters) texts.Set(key, value.ToText());
  MaxSdk::Instance().TrackEvent(eventName, texts);
}

void FacebookAnalyticsService::OnInitialize(ResultCallback setResult) {
  StartWith(Startup::FacebookBridge::Instance(), std::move(setResult));
}
void FacebookAnalyticsService::SendCustom(const std::string& eventName, std::optional<float> valueToSum,
                                          const EventParameters& parameters) {
  // Captured by value, since the action may run after the caller's references are gone.
  WhenInitialized(
      [=, this] {
        std::string text = "Parameters:";
        // Tests whether a value was given, not its size: a sum of 0 is still logged.
        if (valueToSum) text += " Value to sum (" + TextOf(*valueToSum) + ")";
        for (auto& [key, value] : parameters) text += "\n" + key + ": " + value.ToText();
        // Sent before it is logged, so an exception here leaves no line that claims success.
        Facebook::Instance().LogAppEvent(eventName, valueToSum, parameters);
        LogOf(*this).Debug("SendCustom (" + eventName + "\n" + text + ")");
      },
      "SendCustom");
}
void FacebookAnalyticsService::SendAdImpression(float value, const std::string& currency) {
  WhenInitialized(
      [=, this] {
        // The revenue travels as the value to sum and its currency as a parameter beside it.
        Facebook::Instance().LogAppEvent("AdImpression", value, {{"fb_currency", currency}});
        LogOf(*this).Debug("SendAdImpression (AdImpression\nParameters: AdImpressionValue (" + TextOf(value) +
                           ")\nfb_currency: " + currency + ")");
      },
      "SendAdImpression");
}

void NullAnalyticsService::Inject() {
  // Static, because the module is handed references to these objects, which must outlive this
  // call.
  static NullAnalyticsService services[] = {
      {"NullEngineAnalyticsService", "engine", InitializationResult::Initialized},
      {"NullGameAnalyticsService", "game", InitializationResult::FailedToInitialize},
      {"NullVintrexAnalyticsService", "firebase", InitializationResult::FailedToInitialize}};
  for (auto& service : services) Nimbrel::RegisterService(service);
}
void NullAnalyticsService::SendCustom(const std::string&, const EventParameters&) {
  LogOf(name).Warn("You are using " + what + " analytics service without importing it! Is this intentional?");
}

}  // namespace PellucorGames::NimbrelModule::Services
