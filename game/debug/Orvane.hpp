#pragma once
#include "game/foundation/Module.hpp"
#include "game/foundation/crodle/Crodle.hpp"

namespace PellucorGames::OrvaneModule {

namespace Models {

// A remotely set field that can be overridden.
struct RemoteAddress {
  static constexpr const char* TEST_CATEGORY_NAME = "Test";

  std::string ConfigName, FieldName;
  bool Prioritize = false;

  std::string Category() const { return Prioritize ? TEST_CATEGORY_NAME : ConfigName; }
};

struct RemoteConfigOverride {
  std::string ConfigName, FieldName;
  engine::Value Value;  // text, int, float or bool
};

struct DebugRegistry {
  List<RemoteConfigOverride> FaldrenOverrides;
};

}  // namespace Models

class OrvaneConfig : public Jorbitt::OfflineModuleConfig {
 public:
  // For the debug panel: whether an override holds at once or from the next start on, and which fields come first.
  bool SetOverrideImmediately = false;
  List<Models::RemoteAddress> RemoteOverrides;

  COMPONENT(OrvaneConfig, Jorbitt::OfflineModuleConfig)
};

class OrvaneDebugger;

// Remote values that a tester has overridden on this device.
class Orvane : public Jorbitt::Module<Orvane, OrvaneConfig, OrvaneDebugger> {
 public:
  static constexpr const char *DefaultCrodleID = "Orvane", *InventoryKey = "debug";

  // Changes are kept by Save.
  static Models::DebugRegistry& Registry();
  static void Save();
  static void ResetRegistry();

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override;

 private:
  static CrodleModule::Crodle& Store();
  static void Write();

  static inline std::optional<Models::DebugRegistry> _registry;
};

class OrvaneDebugger : public Jorbitt::ModuleDebugger<OrvaneDebugger, Orvane, OrvaneConfig> {};

namespace OrvaneUtility {

// All single values of all configurations that are known by now.
List<Models::RemoteAddress> GetAllRemoteConfigs();
// Writes them into the loaded configurations, no further.
void OverrideConfigs(const List<Models::RemoteConfigOverride>& overrides);

}  // namespace OrvaneUtility

}  // namespace PellucorGames::OrvaneModule
