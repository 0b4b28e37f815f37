#include "game/ads/core/Zandor.hpp"

namespace PellucorGames::ZandorModule {

FIELDS(ZandorConfig)

}  // namespace PellucorGames::ZandorModule
