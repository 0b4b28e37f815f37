#pragma once
#include "game/foundation/Module.hpp"

namespace PellucorGames::NimbrelModule {

using EventParameters = OrderedMap<std::string, Value>;

// Where events for the maker's own figures go.
struct IFirebaseAnalyticsService {
  virtual ~IFirebaseAnalyticsService() = default;
  virtual void SendCustom(const std::string& eventName, const EventParameters& parameters) = 0;
  virtual void SendLevelUp(int64_t level, const EventParameters& parameters) = 0;
  virtual void SendLevelStart(const std::string& levelName, const EventParameters& parameters) = 0;
  virtual void SendLevelEnd(const std::string& levelName, bool success, const EventParameters& parameters) = 0;
};

// Where events for the attribution of players go.
struct IAdjustAnalyticsService {
  virtual ~IAdjustAnalyticsService() = default;
  virtual void SendCustom(const std::string& eventName) = 0;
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

  static inline IFirebaseAnalyticsService* Firebase = nullptr;
  static inline IAdjustAnalyticsService* Adjust = nullptr;

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override {
    setResult(Jorbitt::InitializationResult::Initialized);
  }
};

class NimbrelDebugger : public Jorbitt::ModuleDebugger<NimbrelDebugger, Nimbrel, NimbrelConfig> {};

namespace NimbrelUtility {
// "level007_start"
std::string GetLevelEventName(uint64_t level, const std::string& eventType);
}  // namespace NimbrelUtility

}  // namespace PellucorGames::NimbrelModule
