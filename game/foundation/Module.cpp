/*
 * Decides whether a module may start and starts it at launch if its configuration asks for that. A
 * refusal is recorded as a failure with its reason, so those who wait get an answer.
 */
#include "game/foundation/Module.hpp"

#include "game/foundation/InternetConnectionManager.hpp"

namespace PellucorGames::Jorbitt {

FIELDS(ModuleConfig, AutoInitialize)
FIELDS(OfflineModuleConfig, enabled)

bool ModuleBase::MayStart() {
  auto config = ConfigAsset();
  if (!config) {
    Fail(Jorbitt::FailureReason::InvalidConfig);
  } else if (!config->Enabled()) {
    Fail(Jorbitt::FailureReason::Disabled);
  } else if (config->InternetRequired() && !InternetConnectionManager::IsReachable()) {
    LogOf(*this).Warn("App is offline, will initialize again after being online.");
    // This fails the start as well, but subscribes to the network first coming back.
    WaitForNetwork();
  } else {
    return true;
  }
  return false;
}

void ModuleBase::InjectInto(ModulePage& page) {
  page.Initialize();
  auto config = ConfigAsset();
  if (!config || !config->AutoInitialize) return;
  LogOf(*this).Info("Auto Initializing");
  Initialize();
}

}  // namespace PellucorGames::Jorbitt
