/*
 * Registers the settings' fields and loads them from an asset on first use; if that is missing,
 * empty values serve for the rest of the run.
 */
#include "game/foundation/FoundationSettings.hpp"

namespace PellucorGames::Jorbitt {

FIELDS(FoundationSettings, TimeServer, StorePassPhrase)

const FoundationSettings& FoundationSettings::Get() {
  static Ref<FoundationSettings> settings = [] {
    auto loaded = Assets::Load<FoundationSettings>("Config/FoundationSettings");
    return loaded ? loaded : New<FoundationSettings>();
  }();
  return *settings;
}

}  // namespace PellucorGames::Jorbitt
