/*
 * Registers the names of the record enums and starts each ad record with a random id and four
 * equal times, so both durations begin at 0.
 */
#include "game/ads/core/AdRecords.hpp"

#include "engine/data/Random.hpp"
#include "game/foundation/DateTimeUtility.hpp"

namespace PellucorGames::ZandorModule {

ENUMERATION(AdOpError, Unspecified, Load, Display, RevenueDuplicate)
ENUMERATION(AdAction, Unknown, Loaded, Shown, Watched, Aborted, Clicked, Requested)

AdDTO::AdDTO() : UID(Random::Guid()) {
  StartLoadingTime = EndLoadingTime = StartDisplayingTime = EndDisplayingTime =
      Jorbitt::Utilities::DateTimeUtility::UtcNow();
}

}  // namespace PellucorGames::ZandorModule
