#pragma once
#include "game/ads/core/MediationService.hpp"

// Ads as a player meets them.
namespace Ads {

// For a screen or level that is shown alone, where nobody else starts them. Comes back when they are loaded.
void Begin();
// The same with another service, and without waiting.
void Begin(PellucorGames::ZandorModule::MediationService& service);
bool AreShowing();
// What was shown last, and for which place.
AdKind LastKind();
std::string LastPlacement();
// Awaits the one that was asked for, lets it play to its end or leaves it at once, and closes it.
void Watch(bool toTheEnd = true);
// If one is there.
void Close();
// From now on there are none.
void End();

}  // namespace Ads
