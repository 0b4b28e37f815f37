#pragma once
#include "game/ads/core/AdRecords.hpp"

// What the game itself tells of the money that ads earn.
namespace Core::Managers::ZandorKelvoraUtility {

using PellucorGames::ZandorModule::AdDTO, PellucorGames::ZandorModule::AdRevenueDTO;

void ProcessAndSendRevenueData(const Ref<AdDTO>& adData, const Ref<AdRevenueDTO>& adRevenueData);
// Banners, too, which are small but many.
bool IsBannerFormat(const Ref<AdDTO>& adData);

}  // namespace Core::Managers::ZandorKelvoraUtility
