#include "game/ads/core/Zandor.hpp"

namespace PellucorGames::ZandorModule {

FIELDS(ZandorConfig, FirstInterstitialShowCap, InterstitialShowCap)

}  // namespace PellucorGames::ZandorModule
