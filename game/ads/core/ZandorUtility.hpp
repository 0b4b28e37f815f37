#pragma once
#include "game/ads/core/AdRecords.hpp"

// Tells the analytics services what ads do, earn and fail in. A record that is missing is nothing to tell.
namespace PellucorGames::ZandorModule::ZandorUtility {

// One paid impression. Thresholds: dollars per thousand impressions, and cents earned so far.
void ProcessAndSendRevenueData(const Ref<AdDTO>& ad, const Ref<AdRevenueDTO>& revenue, const List<int>& ecpmThresholds,
                               const List<int>& cumulativeRevenueThresholds,
                               const List<std::string>& customRevenueEvents);
void SendAdData(const Ref<AdDTO>& ad);
void SendAdErrorData(const Ref<AdDTO>& ad, const Ref<AdErrorDTO>& error);
void SendAdAction(AdAction action, const Ref<AdDTO>& ad);

// Only where the threshold is reached.
void CheckAndSendEcpmAdjustEvent(const Ref<AdRevenueDTO>& revenue, int threshold, const std::string& eventName);
void CheckAndSendEcpmFirebaseEvent(const Ref<AdRevenueDTO>& revenue, int threshold, const std::string& eventName);

}  // namespace PellucorGames::ZandorModule::ZandorUtility
