#include "game/ads/core/SegmentedCapDelayHelper.hpp"

#include <algorithm>

#include "engine/data/Format.hpp"
#include "engine/data/Preferences.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/StringExtensions.hpp"

namespace Core::Managers {

using Utility::StringExtensions::ToUpper;

ENUMERATION(FirstEcpmVariantType, DISABLED, FIRST_SESSION, EVERY_SESSION)
ENUMERATION(CapDelayOverrideType, NONE, COUNTRY_BASED, ENGAGEMENT, ECPM)

namespace {

constexpr const char* FirstEcpmKey = "prefFirstEcpmValue";
constexpr int NotSet = -1, Tiers = 3;

const List<std::string> Tier0{"KR", "US", "AU", "CH", "JP", "CA", "GB", "DE", "NL"};
const List<std::string> Tier1{"TW", "AT", "NZ", "IE", "SE", "BE", "AE", "FR", "PR", "SA", "PL", "IT", "ES", "IL",
                              "PT", "RO", "ZA", "TH", "GR", "BR", "HU", "MY", "MX", "CL", "RU", "PH", "UA", "TR"};

// False, with an empty list, if a piece is no whole number.
bool ParseInts(const std::string& text, List<int>& numbers) {
  numbers.clear();
  for (auto& piece : SplitEntries(text, ",")) {
    int number = 0;
    if (!ParseInt(piece, number)) return numbers.clear(), false;
    numbers.push_back(number);
  }
  return true;
}

// The value for a country: first a number for each tier, then, if there are any, pairs of a country and its own number.
// The last one of the tiers serves a device without a country.
int ValueOf(const std::string& text, const std::string& name, const std::string& country) {
  if (text.empty()) return NotSet;
  auto pieces = SplitEntries(text, ",");
  List<int> tiers;
  for (int number = 0; tiers.Count() < pieces.Count() && ParseInt(pieces[tiers.Count()], number);)
    tiers.push_back(number);
  if (tiers.Count() < Tiers) {
    LogOf("SegmentedCapDelayHelper").ErrorFormat("{0} needs a number for each of {1} tiers: {2}", name, Tiers, text);
    return NotSet;
  }
  if (country.empty()) return tiers.back();
  int exceptions = pieces.Count() - tiers.Count();
  for (int i = tiers.Count(); exceptions % 2 == 0 && i < pieces.Count(); i += 2) {
    if (ToUpper(Trim(pieces[i])) != country) continue;
    int number = 0;
    if (ParseInt(pieces[i + 1], number)) return number;
    break;
  }
  return tiers[Tier0.Contains(country) ? 0 : Tier1.Contains(country) ? 1 : 2];
}

}  // namespace

// Reading.

void SegmentedCapDelayHelper::Initialize() {
  RemoteConfigManager::Instance()->WhenReady([self = Ref<SegmentedCapDelayHelper>(this)](InitializationResult) {
    if (!self->isImported) self->Import();
  });
}

void SegmentedCapDelayHelper::Import() {
  if (auto config = RemoteConfigManager::AdmostConfig()) {
    ImportLevelCaps(config->engagedLevelCap);
    ImportRewardedCaps(config->engagedRvIntersCap);
    ImportEcpm(config->firstInterEcpmVariant, config->segmentedEcpmDist, config->ecpmDelayDist, config->ecpmCapDist);
  }
  isImported = true;
  for (auto& check : std::exchange(checks, {})) check();
}

void SegmentedCapDelayHelper::WhenImported(std::function<void()> check) {
  if (isImported) check();
  else checks.push_back(std::move(check));
}

void SegmentedCapDelayHelper::ImportLevelCaps(const std::string& text) {
  auto pieces = SplitEntries(text, ",");
  std::map<int, int> caps;
  if (pieces.Count() % 2 != 0) return LogOf(*this).Error("engagedLevelCap input format is faulty: " + text);
  for (int i = 0; i < pieces.Count(); i += 2) {
    int level = 0, cap = 0;
    if (!ParseInt(pieces[i], level) || !ParseInt(pieces[i + 1], cap)) continue;
    if (!caps.emplace(level, cap).second) return LogOf(*this).Error("engagedLevelCap has a level twice: " + text);
  }
  levelCaps = std::move(caps);
}

void SegmentedCapDelayHelper::ImportRewardedCaps(const std::string& text) {
  if (!ParseInts(text, rewardedCaps)) LogOf(*this).Error("engagedRvIntersCap input format is faulty: " + text);
}

void SegmentedCapDelayHelper::ImportEcpm(int variant, const std::string& bounds, const std::string& delays,
                                         const std::string& caps) {
  ecpmVariant = FirstEcpmVariantType::DISABLED;
  bool isWanted = variant == 1 || variant == 2;
  if (bounds.empty() || delays.empty() || caps.empty()) LogOf(*this).Debug("There is no segmentation by eCPM.");
  else if (!ParseInts(bounds, ecpmBounds) || !ParseInts(delays, ecpmDelays) || !ParseInts(caps, ecpmCaps) ||
           ecpmBounds.empty())
    LogOf(*this).ErrorFormat("The segmentation by eCPM is faulty: {0}; {1}; {2}", bounds, delays, caps);
  else if (isWanted) ecpmVariant = static_cast<FirstEcpmVariantType>(variant);
  if (ecpmVariant == FirstEcpmVariantType::FIRST_SESSION && Preferences::Has(FirstEcpmKey))
    return ApplyEcpm(Preferences::GetFloat(FirstEcpmKey));
  listening = AdsManager::OnInterstitialAdDataObtainedEvent.Add(this, &SegmentedCapDelayHelper::OnInterstitialLoaded);
}

// By what ads pay.

void SegmentedCapDelayHelper::OnInterstitialLoaded(const Ref<PellucorGames::ZandorModule::AdDTO>& ad) {
  auto ecpm = static_cast<float>(ad->Ecpm);
  if (!Preferences::Has(FirstEcpmKey)) Preferences::SetFloat(FirstEcpmKey, ecpm);
  if (ecpmVariant == FirstEcpmVariantType::DISABLED) return;
  if (ecpmVariant == FirstEcpmVariantType::EVERY_SESSION) return ApplyEcpm(ecpm);
  AdsManager::OnInterstitialAdDataObtainedEvent.Remove(listening);
  ApplyEcpm(Preferences::GetFloat(FirstEcpmKey));
}

void SegmentedCapDelayHelper::ApplyEcpm(float ecpm) {
  auto bound =
      std::find_if(ecpmBounds.begin(), ecpmBounds.end(), [ecpm](int b) { return ecpm <= static_cast<float>(b); });
  int bucket = static_cast<int>(bound - ecpmBounds.begin());
  LastEcpmValueUsed = ecpm;
  auto valueIn = [bucket](const List<int>& values) {
    if (bucket < values.Count()) return values[bucket];
    LogOf("SegmentedCapDelayHelper")
        .WarnFormat("There is no value for eCPM bucket {0} among {1}", bucket, values.Count());
    return NotSet;
  };
  int cap = valueIn(ecpmCaps), delay = valueIn(ecpmDelays);
  Override(CapDelayOverrideType::ECPM, cap, delay, "ECPM__ecpmVariantType");
}

// By country and reached level.

void SegmentedCapDelayHelper::CheckCountrySegmentedCapDelay(const std::string& countryCode) {
  WhenImported([this, countryCode] { ApplyCountry(ToUpper(Trim(countryCode))); });
}
void SegmentedCapDelayHelper::ApplyCountry(const std::string& country) {
  auto config = RemoteConfigManager::AdmostConfig();
  if (!config) return;
  if (ecpmVariant != FirstEcpmVariantType::DISABLED)
    return LogOf(*this).Warn("Skipping Country Cap Override Process, FirstEcpmVariantType is active.");
  int cap = ValueOf(config->segmentedCapString, "segmentedCapString", country);
  int delay = ValueOf(config->segmentedDelayString, "segmentedDelayString", country);
  if (cap != NotSet || delay != NotSet) Override(CapDelayOverrideType::COUNTRY_BASED, cap, delay, "COUNTRY_BASED");
}

void SegmentedCapDelayHelper::CheckEngagedLevelCap(int reachedLevelNo) {
  WhenImported([this, reachedLevelNo] { ApplyLevel(reachedLevelNo); });
}
void SegmentedCapDelayHelper::ApplyLevel(int reachedLevelNo) {
  if (ecpmVariant != FirstEcpmVariantType::DISABLED)
    return LogOf(*this).Warn("Skipping Engaged Level Cap Override Process, FirstEcpmVariantType is active.");
  auto next = levelCaps.upper_bound(reachedLevelNo);
  if (next != levelCaps.begin())
    Override(CapDelayOverrideType::ENGAGEMENT, std::prev(next)->second, NotSet, "ENGAGEMENT");
}

void SegmentedCapDelayHelper::Override(CapDelayOverrideType type, int cap, int delay, const std::string& name) {
  auto ads = AdsManager::Instance();
  LogOf(*this).InfoFormat("{0} Override: cap {1}, delay {2}; country {3}, eCPM {4}", EnumName(type), cap, delay,
                          ads->UserCountryCode(), LastEcpmValueUsed);
  if (cap != NotSet) ads->UpdateCap(cap);
  if (delay != NotSet) ads->UpdateFirstCap(delay);
  AnalyticsManager::OnNewSegmentedCapDelaySet(name, cap, delay, ads->UserCountryCode());
}

// By watched videos.

void SegmentedCapDelayHelper::CheckEngagedRvCap(int displayedRvCount) {
  if (rewardedCaps.empty()) return;
  int cap = rewardedCaps[std::clamp(displayedRvCount, 0, rewardedCaps.Count() - 1)];
  AdsManager::Instance()->UpdateRewardedCap(cap);
  LogOf(*this).InfoFormat("Engaged RV cap value set as {0} successfully.", cap);
}

}  // namespace Core::Managers
