/*
 * Turns remote texts into the pauses between interstitials and hands them to AdsManager.
 * Initialize waits for the remote values, then Import parses the texts and runs the checks that
 * were asked too early. An active eCPM variant shuts out the checks by country and level, which is
 * why it is settled before those checks run. These three ways end in Override, which applies,
 * reports and logs the values. The cap after watched videos goes its own way and is independent of
 * the variant.
 */
#include "game/ads/core/SegmentedCapDelayHelper.hpp"

#include <algorithm>

#include "engine/data/Format.hpp"
#include "engine/data/Preferences.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/StringExtensions.hpp"
#include "game/player/ProfileManager.hpp"

namespace Core::Managers {

using PellucorGames::ZandorModule::Zandor;
using Utility::StringExtensions::ToUpper;

ENUMERATION(FirstEcpmVariantType, DISABLED, FIRST_SESSION, EVERY_SESSION)
ENUMERATION(CapDelayOverrideType, NONE, COUNTRY_BASED, ENGAGEMENT, ECPM)

namespace {

// Holds the eCPM of the first interstitial that was ever heard of here. It is written once and
// outlasts the run.
constexpr const char* FirstEcpmKey = "prefFirstEcpmValue";
// NotSet tells Override to leave a value alone, so a remote -1 has the same effect as no value.
constexpr int NotSet = -1, Tiers = 3;

// Codes are in upper case, as the callers' countries are. A country in neither list belongs to the
// third tier.
const List<std::string> Tier0{"KR", "US", "AU", "CH", "JP", "CA", "GB", "DE", "NL"};
const List<std::string> Tier1{"TW", "AT", "NZ", "IE", "SE", "BE", "AE", "FR", "PR", "SA", "PL", "IT", "ES", "IL",
                              "PT", "RO", "ZA", "TH", "GR", "BR", "HU", "MY", "MX", "CL", "RU", "PH", "UA", "TR"};

// False, with an empty list, if a piece is no whole number.
bool ParseInts(const std::string& text, List<int>& numbers) {
  numbers.clear();
  for (auto& piece : SplitEntries(text, ",")) {
    int number = 0;
    // One bad piece discards the whole list, so callers don't get half of it.
    if (!ParseInt(piece, number)) return numbers.clear(), false;
    numbers.push_back(number);
  }
  return true;
}

// The value for a country: first a number for each tier, then, if there are any, pairs of a country and its own number.
// The last one of the tiers serves a device without a country.
int ValueOf(const std::string& text, const std::string& name, const std::string& country) {
  auto& log = LogOf("SegmentedCapDelayHelper");
  if (text.empty()) return log.DebugFormat("Could not import, {0} is empty.", name), NotSet;
  auto pieces = SplitEntries(text, ",");
  if (pieces.Count() < Tiers)
    return log.ErrorFormat("Could not import, {0} has insufficient parameters: {1}", name, text), NotSet;
  List<int> tiers;
  // Reads numbers from the front up to the first piece that is none. "30,45,60,TR,90" gives the
  // tiers 30, 45, 60 and leaves one pair: US gets 30, FR 45, TR 90, and a country in neither list
  // 60.
  for (int number = 0; tiers.Count() < pieces.Count() && ParseInt(pieces[tiers.Count()], number);)
    tiers.push_back(number);
  if (tiers.Count() < Tiers)
    return log.ErrorFormat("Remote string format is inapplicable - {0}: {1}", name, text), NotSet;
  // This is the last leading number, not necessarily the third: in "30,45,60,90" the 90 serves
  // just a device without a country.
  if (country.empty()) return tiers.back();
  // If the rest doesn't divide into pairs, the exceptions are ignored altogether and the tier
  // decides.
  int exceptions = pieces.Count() - tiers.Count();
  for (int i = tiers.Count(); exceptions % 2 == 0 && i < pieces.Count(); i += 2) {
    if (ToUpper(Trim(pieces[i])) != country) continue;
    int number = 0;
    // A country whose own number can't be read falls back to its tier.
    if (!ParseInt(pieces[i + 1], number)) break;
    log.DebugFormat("Remote Configuration {0} has been set successfully from exception list to {1} of country {2}.",
                    name, number, country);
    return number;
  }
  return tiers[Tier0.Contains(country) ? 0 : Tier1.Contains(country) ? 1 : 2];
}

}  // namespace

// Reading.

void SegmentedCapDelayHelper::Initialize() {
  auto& settings = Zandor::Settings();
  LogOf(*this).Info("Initializing SegmentedCapDelayHelper");
  LogOf(*this).DebugFormat("Current cap is {0} :: current delay is {1} :: rvcap is {2}", settings.InterstitialShowCap,
                           settings.FirstInterstitialShowCap, settings.RewardedVideoInterstitialCap);
  // The callback keeps this object alive until the values come. The test of isImported keeps a
  // second Initialize from importing again.
  RemoteConfigManager::Instance()->WhenReady([self = Ref<SegmentedCapDelayHelper>(this)](InitializationResult) {
    if (!self->isImported) self->Import();
  });
}

void SegmentedCapDelayHelper::Import() {
  // Without a configuration nothing is parsed, yet the import counts as done, so that waiting
  // checks don't wait for ever.
  if (auto config = RemoteConfigManager::AdmostConfig()) {
    ImportLevelCaps(config->engagedLevelCap);
    ImportRewardedCaps(config->engagedRvIntersCap);
    ImportEcpm(config->firstInterEcpmVariant, config->segmentedEcpmDist, config->ecpmDelayDist, config->ecpmCapDist);
  }
  isImported = true;
  // The list is emptied before the checks run, in the order in which they were asked. As
  // isImported is already true, a check asked from within one runs at once instead of joining the
  // list.
  for (auto& check : std::exchange(checks, {})) check();
}

// The checks capture a bare this. That holds because the waiting ones are kept in a member of the
// same object.
void SegmentedCapDelayHelper::WhenImported(std::function<void()> check) {
  if (isImported) check();
  else checks.push_back(std::move(check));
}

void SegmentedCapDelayHelper::ImportLevelCaps(const std::string& text) {
  auto pieces = SplitEntries(text, ",");
  // Filled apart and moved over at the end, so a faulty text leaves the former caps in force.
  std::map<int, int> caps;
  if (pieces.Count() % 2 != 0) return LogOf(*this).Error("engagedLevelCap input format is faulty. " + text);
  for (int i = 0; i < pieces.Count(); i += 2) {
    int level = 0, cap = 0;
    // A pair that can't be read is skipped, while a level given twice rejects the whole text,
    // since it would be unclear which cap holds.
    if (!ParseInt(pieces[i], level) || !ParseInt(pieces[i + 1], cap)) continue;
    if (!caps.emplace(level, cap).second) return LogOf(*this).Error("engagedLevelCap has a level twice: " + text);
  }
  levelCaps = std::move(caps);
  LogOf(*this).Info("Remote Configuration ImportEngagedLevelCapString has been run successfully.");
}

void SegmentedCapDelayHelper::ImportRewardedCaps(const std::string& text) {
  auto& log = LogOf(*this);
  if (text.empty()) return log.Info("Remote Engaged RV count down cap value is null or empty.");
  // A failure has emptied rewardedCaps, so CheckEngagedRvCap changes nothing and the cap in the
  // settings stays in force.
  if (ParseInts(text, rewardedCaps))
    return log.Debug("Remote Configuration engagedRvIntersCap has been set successfully.");
  log.ErrorFormat(
      "Remote string format is inapplicable - engagedRvIntersCap: {0}\nReturning back to cached value: {1}.", text,
      Zandor::Settings().RewardedVideoInterstitialCap);
}

void SegmentedCapDelayHelper::ImportEcpm(int variant, const std::string& bounds, const std::string& delays,
                                         const std::string& caps) {
  // Stays disabled unless the three texts are there and can be read, there is at least one bound,
  // and the variant is 1 or 2.
  ecpmVariant = FirstEcpmVariantType::DISABLED;
  bool isWanted = variant == 1 || variant == 2;
  auto missing = bounds.empty()   ? "segmentedEcpmDist"
                 : delays.empty() ? "ecpmDelayDist"
                 : caps.empty()   ? "ecpmCapDist"
                                  : nullptr;
  if (missing) LogOf(*this).Warn(std::string(missing) + " is null, skipping processing");
  else if (!ParseInts(bounds, ecpmBounds) || !ParseInts(delays, ecpmDelays) || !ParseInts(caps, ecpmCaps) ||
           ecpmBounds.empty())
    LogOf(*this).ErrorFormat("The segmentation by eCPM is faulty: {0}; {1}; {2}", bounds, delays, caps);
  else if (isWanted) ecpmVariant = static_cast<FirstEcpmVariantType>(variant);
  LogOf(*this).InfoFormat("Ecpm variant type is {0}", ecpmVariant);
  // A value known from an earlier run is applied right away, and no interstitial has to be
  // awaited.
  if (ecpmVariant == FirstEcpmVariantType::FIRST_SESSION && Preferences::Has(FirstEcpmKey))
    return ApplyEcpm(Preferences::GetFloat(FirstEcpmKey));
  // Listens even when disabled, so that the first eCPM is stored and is at hand if the variant is
  // switched on later.
  listening = AdsManager::OnInterstitialAdDataObtainedEvent.Add(this, &SegmentedCapDelayHelper::OnInterstitialLoaded);
}

// By what ads pay.

void SegmentedCapDelayHelper::OnInterstitialLoaded(const Ref<PellucorGames::ZandorModule::AdDTO>& ad) {
  auto ecpm = static_cast<float>(ad->Ecpm);
  if (!Preferences::Has(FirstEcpmKey)) Preferences::SetFloat(FirstEcpmKey, ecpm);
  // The listener stays on in this case and for EVERY_SESSION, where each loaded interstitial sets
  // the values anew.
  if (ecpmVariant == FirstEcpmVariantType::DISABLED)
    return LogOf(*this).Debug("Ecpm variant type is DISABLED, skipping processing");
  if (ecpmVariant == FirstEcpmVariantType::EVERY_SESSION) return ApplyEcpm(ecpm);
  // For FIRST_SESSION one interstitial is enough. What is applied is the stored first value, which
  // the lines above have made sure exists.
  AdsManager::OnInterstitialAdDataObtainedEvent.Remove(listening);
  ApplyEcpm(Preferences::GetFloat(FirstEcpmKey));
}

void SegmentedCapDelayHelper::ApplyEcpm(float ecpm) {
  // Bounds are inclusive and must ascend, as the first that fits wins. With 100,500 an eCPM of 100
  // falls into bucket 0, 300 into 1 and 900 into 2. The caps and delays therefore need one value
  // more than there are bounds.
  auto bound =
      std::find_if(ecpmBounds.begin(), ecpmBounds.end(), [ecpm](int b) { return ecpm <= static_cast<float>(b); });
  int bucket = static_cast<int>(bound - ecpmBounds.begin());
  LastEcpmValueUsed = ecpm;
  // A list too short for the bucket gives NotSet, so that value is left alone while the other can
  // still be applied.
  auto valueIn = [bucket](const List<int>& values) {
    if (bucket < values.Count()) return values[bucket];
    LogOf("SegmentedCapDelayHelper")
        .WarnFormat("Ecpm value is not set because of the index: {0} or distArray.Length: {1}", bucket, values.Count());
    return NotSet;
  };
  int cap = valueIn(ecpmCaps), delay = valueIn(ecpmDelays);
  Override(CapDelayOverrideType::ECPM, cap, delay, "ECPM__ecpmVariantType");
}

// By country and reached level.

void SegmentedCapDelayHelper::CheckCountrySegmentedCapDelay(const std::string& countryCode) {
  // Brought into the form of the tier lists, as the comparison is exact.
  WhenImported([this, countryCode] { ApplyCountry(ToUpper(Trim(countryCode))); });
}
void SegmentedCapDelayHelper::ApplyCountry(const std::string& country) {
  auto config = RemoteConfigManager::AdmostConfig();
  if (!config) return;
  if (ecpmVariant != FirstEcpmVariantType::DISABLED)
    return LogOf(*this).Warn("Skipping Country Cap Override Process, FirstEcpmVariantType is active.");
  LogOf(*this).Info(country.empty() ? "Country code is null" : "Country code is " + country);
  int cap = ValueOf(config->segmentedCapString, "segmentedCapString", country);
  int delay = ValueOf(config->segmentedDelayString, "segmentedDelayString", country);
  // One of the two may be missing. If both are, nothing is applied or reported.
  if (cap != NotSet || delay != NotSet) Override(CapDelayOverrideType::COUNTRY_BASED, cap, delay, "COUNTRY_BASED");
}

void SegmentedCapDelayHelper::CheckEngagedLevelCap(int reachedLevelNo) {
  WhenImported([this, reachedLevelNo] { ApplyLevel(reachedLevelNo); });
}
void SegmentedCapDelayHelper::ApplyLevel(int reachedLevelNo) {
  if (ecpmVariant != FirstEcpmVariantType::DISABLED)
    return LogOf(*this).Warn("Skipping Engaged Level Cap Override Process, FirstEcpmVariantType is active.");
  if (levelCaps.empty()) return LogOf(*this).Debug("Engaged Level level cap list empty.");
  // Finds the highest level that isn't above the reached one. With "10,60,50,30" level 9 has no
  // cap, 10 to 49 get 60, and 50 and above get 30. The delay is not touched here.
  auto next = levelCaps.upper_bound(reachedLevelNo);
  if (next != levelCaps.begin())
    return Override(CapDelayOverrideType::ENGAGEMENT, std::prev(next)->second, NotSet, "ENGAGEMENT");
  LogOf(*this).InfoFormat("No engaged level segment matched for level {0}, cap left untouched.", reachedLevelNo);
}

void SegmentedCapDelayHelper::Override(CapDelayOverrideType type, int cap, int delay, const std::string& name) {
  // Indexed by the number of the type, so the order must match CapDelayOverrideType.
  constexpr const char* Segments[] = {"", "Country", "Engaged Level", "Ecpm"};
  auto& settings = Zandor::Settings();
  // Read before the updates, since the last log line tells the former values.
  int lastCap = settings.InterstitialShowCap, lastDelay = settings.FirstInterstitialShowCap;
  auto ads = AdsManager::Instance();
  auto profile = ProfileManager::Instance();
  auto tell = [&](const char* what, int value) {
    LogOf(*this).DebugFormat("{0} Override: {1} is overriden to be {2}\nCountry: {3}\nEcpm: {4}\nLevel: {5}", type,
                             what, value, ads->UserCountryCode(), LastEcpmValueUsed,
                             profile ? profile->CurrentUser().OpenedLevel : -1);
  };
  // The analytics event below goes out with -1 for a value that wasn't set here.
  if (cap != NotSet) tell("Cap", cap), ads->UpdateCap(cap);
  if (delay != NotSet) tell("Delay", delay), ads->UpdateFirstCap(delay);
  AnalyticsManager::OnNewSegmentedCapDelaySet(name, cap, delay, ads->UserCountryCode());
  LogOf(*this).InfoFormat(
      "{0} cap value set as {1} and delay value set as {2} successfully. Previous cap value is {3} and previous delay "
      "is {4}.",
      Segments[static_cast<int>(type)], cap, delay, lastCap, lastDelay);
}

// By watched videos.

void SegmentedCapDelayHelper::CheckEngagedRvCap(int displayedRvCount) {
  // This check doesn't wait for the import: while there is no list it does nothing.
  if (rewardedCaps.empty()) return;
  // The number of videos is the index, and the last cap serves all higher numbers. With
  // "60,90,120" no video gives 60, one gives 90, and two or more give 120.
  int cap = rewardedCaps[std::clamp(displayedRvCount, 0, rewardedCaps.Count() - 1)];
  LogOf(*this).DebugFormat("RW Override: Rw Cap is overriden to be {0}", cap);
  AdsManager::Instance()->UpdateRewardedCap(cap);
  LogOf(*this).InfoFormat("Engaged RV cap value set as {0} successfully.", cap);
}

}  // namespace Core::Managers
