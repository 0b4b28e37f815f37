#pragma once
#include "game/foundation/Module.hpp"

namespace PellucorGames::NimbrelModule {

using EventParameters = OrderedMap<std::string, Value>;

// An outside SDK to which events go.
struct IAnalyticsService {
  virtual ~IAnalyticsService() = default;
  virtual void Initialize() = 0;
  virtual void SendCustom(const std::string& eventName, const EventParameters& parameters) = 0;
  virtual bool Ready() const = 0;
  virtual void WhenReady(Jorbitt::ResultCallback callback) = 0;
};

// Where events for the maker's own figures go. Level events leave in the given parameters what they add to them.
struct IFirebaseAnalyticsService : IAnalyticsService {
  virtual void SetUserProperty(const std::string& property, const std::string& value) = 0;
  virtual void SendAdImpression(double revenue, const std::string& networkName, const std::string& adUnitId,
                                const std::string& adFormat, const std::string& sdkSource, const std::string& currency,
                                const EventParameters& extra) = 0;
  virtual void SendLevelUp(int64_t level, const EventParameters& parameters) = 0;
  virtual void SendLevelStart(const std::string& levelName, EventParameters& parameters) = 0;
  virtual void SendLevelEnd(const std::string& levelName, bool success, EventParameters& parameters) = 0;
};

// Where events for the attribution of players go.
struct IAdjustAnalyticsService : IAnalyticsService {
  virtual void SendAdRevenue(double revenue, const std::string& networkName, const std::string& adUnitId,
                             const std::string& placement, const std::string& sdkSource,
                             const std::string& currency) = 0;
  virtual void SendECPMEvent(const std::string& eventName, double revenue, const std::string& currency) = 0;
};

struct IFacebookAnalyticsService : IAnalyticsService {
  virtual void SendAdImpression(float value, const std::string& currency) = 0;
};

class NimbrelConfig : public Jorbitt::OfflineModuleConfig {
 public:
  std::string DefaultLevelEventTag = "level", DefaultLevelEventFormatter = "000";

  COMPONENT(NimbrelConfig, Jorbitt::OfflineModuleConfig)
};

class NimbrelDebugger;

// The analytics module. A service that is not registered gets no events.
class Nimbrel : public Jorbitt::Module<Nimbrel, NimbrelConfig, NimbrelDebugger> {
 public:
  Jorbitt::ILog& Logger() override { return Jorbitt::LogManager::GetLogger("Nimbrel"); }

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
  }

  static inline List<IAnalyticsService*> Services;

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override {
    setResult(Jorbitt::InitializationResult::Initialized);
  }
};

class NimbrelDebugger : public Jorbitt::ModuleDebugger<NimbrelDebugger, Nimbrel, NimbrelConfig> {};

namespace NimbrelUtility {
// "level007_start"
std::string GetLevelEventName(uint64_t level, const std::string& eventType);
inline std::string GetECPMEventName(int ecpm) { return "ecpmGreaterThan" + std::to_string(ecpm); }
inline std::string GetCumulativeRevenueEventName(int revenueInCents) {
  return "cumulativeRevenueGreaterThan" + std::to_string(revenueInCents);
}
inline std::string GetCumulativeRevenueCountEventName(int revenueInCents) {
  return "cumulativeRevenueCountGreaterThan" + std::to_string(revenueInCents);
}
inline std::string GetAdImpressionCountEventName(int count) { return "adimpsx" + std::to_string(count); }
}  // namespace NimbrelUtility

}  // namespace PellucorGames::NimbrelModule
