#include "game/config/GameSettings.hpp"

#include "game/foundation/Module.hpp"

namespace Core {

FIELDS(GameSettings, TrackerClickAddress, TrackerImpressionAddress, SocialNetworkPage, StoreDetailsPage)

const GameSettings& GameSettings::Get() {
  static const auto none = New<GameSettings>();
  auto settings = PellucorGames::Jorbitt::ConfigUtility::LoadConfig<GameSettings>();
  return settings ? *settings : *none;
}

}  // namespace Core
