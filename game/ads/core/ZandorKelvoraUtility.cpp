/*
 * Adds up what ads earn on this installation and tells Adjust and Firebase when the sum passes set
 * amounts. ProcessAndSendRevenueData puts the revenue through AddUp, which stores the new total
 * and tells milestones, and then logs the impression to Firebase with its place and the player's
 * progress. The total is the only state here that outlives a run.
 */
#include "game/ads/core/ZandorKelvoraUtility.hpp"

#include "engine/data/Preferences.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/foundation/StringExtensions.hpp"
#include "game/foundation/UtilityExtensions.hpp"

namespace Core::Managers {

using namespace PellucorGames::NimbrelModule;

namespace {

// The total is stored under this key. With another key the sum so far would be left behind.
constexpr const char *TotalKey = "PlayerPrefsCPMCumulative", *Currency = "USD";

// Dollars earned on this installation, each told once.
struct Milestone {
  float dollars;
  std::string name;
  // False keeps the milestone from Firebase only; Adjust still gets both of its events.
  bool isForFirebase = true;
};
const List<Milestone>& Milestones() {
  static const List<Milestone> milestones{{0.01f, "001"}, {0.03f, "003"}, {0.05f, "005"}, {0.1f, "01"},
                                          {0.2f, "02"},   {0.5f, "05"},   {1, "1"},       {2, "2"},
                                          {3, "3"},       {5, "5", false}};
  return milestones;
}
// From here on the revenue of each impression that is no banner is told.
struct Richness {
  float dollars;
  const char* event;
};
constexpr Richness RichPlayers[] = {{0.5f, "cumulative_above_50cents"}, {2, "cumulative_above_200cents"}};

void SendRevenueToAdjust(const std::string& event, double dollars) {
  Nimbrel::Send<IAdjustAnalyticsService>(event, [&](auto& adjust) { adjust.SendECPMEvent(event, dollars, Currency); });
}

void TellMilestone(const Milestone& milestone, double total) {
  auto event = "CPMCumulativeGreaterthan" + milestone.name, count = "CPMCumulativeCountGreaterthan" + milestone.name;
  if (milestone.isForFirebase)
    Nimbrel::SendCustom<IFirebaseAnalyticsService>(event, {{"currency", Currency}, {"value", total}});
  else LogOf("AnalyticsManager").WarnFormat("{0} event is not sent for firebase.", milestone.dollars);
  // Adjust gets the total with the first event and no amount with the second, which only counts.
  SendRevenueToAdjust(event, total);
  Nimbrel::SendCustom<IAdjustAnalyticsService>(count);
}

void AddUp(double revenue, bool isBanner) {
  // Networks give -1 for what they don't know; one wrong number would stay in the total for good.
  if (!std::isfinite(revenue) || revenue <= 0) return;
  float before = Preferences::GetFloat(TotalKey), total = before + static_cast<float>(revenue);
  // Stored before anything is told, so a milestone whose sending fails is not told again by the
  // next impression.
  Preferences::SetFloat(TotalKey, total);
  // Told only by the impression that carries the total across: from 0.02 to 0.06 dollars that is
  // 003 and 005, and from 0.06 to 0.07 none.
  for (auto& milestone : Milestones())
    if (before < milestone.dollars && total >= milestone.dollars) TellMilestone(milestone, total);
  if (isBanner) return;
  for (auto& [dollars, event] : RichPlayers)
    if (total >= dollars) SendRevenueToAdjust(event, revenue);
}

using ZandorKelvoraUtility::AdDTO, ZandorKelvoraUtility::AdRevenueDTO;

// An interstitial is no longer asked for once it is shown, and paid for only then. Its record still names the place.
std::string PlaceOf(const AdDTO& ad) {
  if (ad.Format == AdFormat::INTER && !ad.Tag.empty()) return ad.Tag;
  return EnumName(AdsManager::Instance()->LastRequestedInter());
}

void SendImpression(const AdDTO& ad, const AdRevenueDTO& revenue) {
  EventParameters parameters{{"ad_platform", ad.MediationSource},
                             {"ad_source", ad.Source},
                             {"ad_unit_name", ad.Id},
                             {"ad_format", ad.Format},
                             {"value", revenue.Revenue()},
                             {"currency", Currency},
                             {"dim_from", PlaceOf(ad)},
                             {"level_name", AnalyticsManager::CountOf("LevelIndex")},
                             {"MaxLevel", AnalyticsManager::CountOf("OpenedLevel")},
                             {"dim_vornpoint_total", AnalyticsManager::CountOf("Coin")}};
  Nimbrel::SendCustom<IFirebaseAnalyticsService>("ad_impression_log", NimbrelUtility::Filled(parameters));
  LogOf("Zandor").DebugFormat("Sent ad revenue event to Firebase: {0}; {1}; {2}; {3}; {4}", revenue.Revenue(),
                              ad.Source, ad.Id, ad.Format, ad.MediationSource);
}

}  // namespace

bool ZandorKelvoraUtility::IsBannerFormat(const Ref<AdDTO>& adData) {
  // Without a record it counts as no banner, so its revenue may also go out with the RichPlayers
  // events.
  if (!adData) return false;
  auto format = Utility::StringExtensions::ToUpper(adData->Format);
  return format == "BANNER" || format == "LEADER" || format == "MREC";
}

void ZandorKelvoraUtility::ProcessAndSendRevenueData(const Ref<AdDTO>& adData, const Ref<AdRevenueDTO>& adRevenueData) {
  if (!adRevenueData)
    return Utility::UtilityExtensions::LogError(MissingArgument("adRevenueData cannot be null."), "AnalyticsManager");
  Guarded("ad revenue", [&] { AddUp(adRevenueData->Revenue(), IsBannerFormat(adData)); });
  // One shared default record, only read, is used where there is none: the impression is still
  // logged.
  static const auto unknown = New<AdDTO>();
  SendImpression(adData ? *adData : *unknown, *adRevenueData);
}

}  // namespace Core::Managers
