#pragma once
#include <optional>

#include "game/foundation/Module.hpp"
#include "services/adjust/Adjust.hpp"

namespace PellucorGames::NimbrelModule {

using EventParameters = OrderedMap<std::string, Value>;

// An outside SDK to which events go.
struct IAnalyticsService {
  virtual ~IAnalyticsService() = default;
  virtual std::string ServiceName() const = 0;
  virtual void Initialize() = 0;
  virtual void SendCustom(const std::string& eventName, const EventParameters& parameters) = 0;
  virtual bool Ready() const = 0;
  virtual void WhenReady(Jorbitt::ResultCallback callback) = 0;
};

// Where events for the maker's own figures go. Level events leave in the given parameters what they add to them.
struct IFirebaseAnalyticsService : IAnalyticsService {
  virtual void SetUserId(const std::string& userId) = 0;
  virtual void SetUserProperty(const std::string& property, const std::string& value) = 0;
  virtual void SendAppOpen(const EventParameters& extra) = 0;
  virtual void SendAdImpression(double revenue, const std::string& networkName, const std::string& adUnitId,
                                const std::string& adFormat, const std::string& sdkSource, const std::string& currency,
                                const EventParameters& extra) = 0;
  // Amounts are whole numbers or doubles.
  virtual void SendEarnVirtualCurrency(const std::string& currency, const Value& amount,
                                       const EventParameters& extra) = 0;
  virtual void SendLevelStart(const std::string& levelName, EventParameters& parameters) = 0;
  virtual void SendLevelEnd(const std::string& levelName, bool success, EventParameters& parameters) = 0;
  virtual void SendLevelUp(int64_t level, const EventParameters& parameters) = 0;
  virtual void SendLevelUp(int64_t level, const std::string& character, const EventParameters& extra) = 0;
  virtual void SendScreenView(const std::string& screenClass, const std::string& screenName,
                              const EventParameters& extra) = 0;
  virtual void SendSpendVirtualCurrency(const std::string& currency, const std::string& itemName, const Value& amount,
                                        const EventParameters& extra) = 0;
  virtual void SendTutorialBegin(const EventParameters& extra) = 0;
  virtual void SendTutorialEnd(const EventParameters& extra) = 0;
  virtual Task<std::string> GetFirebaseAnalyticsInstanceIdAsync() = 0;
};

// Where events for the attribution of players go.
struct IAdjustAnalyticsService : IAnalyticsService {
  virtual void SendAdRevenue(double revenue, const std::string& networkName, const std::string& adUnitId,
                             const std::string& placement, const std::string& sdkSource,
                             const std::string& currency) = 0;
  virtual void SendECPMEvent(const std::string& eventName, double revenue, const std::string& currency) = 0;
  // Through which advertisement this installation came; empty texts if nobody knows.
  virtual void GetAttributionWhenReady(std::function<void(const AdjustAttribution&)> callback) = 0;
};

struct IFacebookAnalyticsService : IAnalyticsService {
  using IAnalyticsService::SendCustom;
  virtual void SendCustom(const std::string& eventName, std::optional<float> valueToSum,
                          const EventParameters& parameters) = 0;
  virtual void SendAdImpression(float value, const std::string& currency) = 0;
};

// What the ad network learns of the player's economy.
enum class VirtualResourceType : int32_t {
  COINS = 0,
  GEMS = 1,
  ENERGY = 2,
  HEARTS = 3,
  XP = 4,
  TOKENS = 5,
  KEYS = 6,
  MATERIALS = 7,
  TICKETS = 8,
  OTHER = 9
};

struct IApplovinAnalyticsService : IAnalyticsService {
  virtual void SendRewardedAdOpportunity() = 0;
  virtual void SendAdView() = 0;
  virtual void SendAdClicked() = 0;
  virtual void SendLevelStart(const std::string& level) = 0;
  virtual void SendLevelComplete(const std::string& level) = 0;
  virtual void SendVirtualResourceTransaction(const std::string& value,
                                              std::optional<VirtualResourceType> resourceType) = 0;
  virtual void SendTutorialComplete() = 0;
  virtual void SendUseProp() = 0;
  virtual void SendGameShopEnter() = 0;
};

// What services call an event.
struct AnalyticsEvent {
  std::string token, adjustToken;
};

class NimbrelConfig : public Jorbitt::ModuleConfig {
 public:
  bool InternetRequired() const override { return true; }

  OrderedMap<std::string, AnalyticsEvent> events;  // by the name that the game uses
  std::string DefaultECPMEventTag = "ecpmGreaterThan", DefaultECPMEventFormatter,
              DefaultCumulativeRevenueEventTag = "cumulativeRevenueGreaterThan", DefaultCumulativeRevenueEventFormatter,
              DefaultCumulativeRevenueCountEventTag = "cumulativeRevenueCountGreaterThan",
              DefaultCumulativeRevenueCountEventFormatter, DefaultLevelEventTag = "level", DefaultLevelEventFormatter,
              DefaultAdImpressionEventTag = "adimpsx";

  COMPONENT(NimbrelConfig, Jorbitt::ModuleConfig)
};

class NimbrelDebugger;

// The analytics module. It is ready when every service has answered, whatever the answer. Callers ask for the service
// they need: nothing is sent to all.
class Nimbrel : public Jorbitt::Module<Nimbrel, NimbrelConfig, NimbrelDebugger> {
 public:
  static void RegisterService(IAnalyticsService& service);
  // The first registered one that has this interface, or none.
  template <class T>
  static T* Service() {
    for (auto service : Services)
      if (auto found = dynamic_cast<T*>(service)) return found;
    return nullptr;
  }
  // Calls that service, if there is one. No event is a reason to stop anything: a fault is logged and ends here.
  template <class T, class F>
  static void Send(const std::string& eventName, F call) {
    if (auto service = Service<T>()) Guarded(eventName, [&] { call(*service); });
    else TellMissing<T>(eventName);
  }
  template <class T>
  static void SendCustom(const std::string& eventName, const EventParameters& parameters = {}) {
    Send<T>(eventName, [&](auto& service) { service.SendCustom(eventName, parameters); });
  }

  static inline List<IAnalyticsService*> Services;

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override;

 private:
  // Once. Where there are no services at all, such as in a level shown alone, nobody misses one.
  template <class T>
  static void TellMissing(const std::string& eventName) {
    static bool isTold = false;
    if (!Services.empty() && !std::exchange(isTold, true))
      LogOf("Nimbrel").Warn("There is no service for " + eventName + " and others of its kind. They are not sent.");
  }
  void StartServices();
  void OnServiceReady(const IAnalyticsService& service, Jorbitt::InitializationResult result);

  int initializedServiceCount = 0;
  Jorbitt::ResultCallback setResultCallback;
};

class NimbrelDebugger : public Jorbitt::ModuleDebugger<NimbrelDebugger, Nimbrel, NimbrelConfig> {
 protected:
  void InitializeRequiredParameters() override;
};

namespace NimbrelUtility {

// Without the texts that are empty. Firebase would drop them, too, but as mistakes.
EventParameters Filled(const EventParameters& parameters);
// More of them, which replace those of the same name.
EventParameters With(EventParameters parameters, const EventParameters& more);

// What the service calls the event: a name that nobody has listed stays as it is.
std::string GetToken(const std::string& eventName, bool isForAdjust);
template <class T>
std::string GetToken(const std::string& eventName) {
  return GetToken(eventName, std::is_same_v<T, IAdjustAnalyticsService>);
}

std::string GetLevelEventName(const Value& level, const std::string& eventType);  // "level7_start"
std::string GetECPMEventName(int ecpm);
std::string GetCumulativeRevenueEventName(int revenueInCents);
std::string GetCumulativeRevenueCountEventName(int revenueInCents);
std::string GetAdImpressionCountEventName(int impressionCountThreshold);

}  // namespace NimbrelUtility

}  // namespace PellucorGames::NimbrelModule
