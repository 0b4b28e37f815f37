/*
 * Plays several banner units as one ad and decides which of them is seen. In FastAlone only the
 * selected unit loads and the other formats are blocked; its first showing or a timeout calls
 * GoOn. That leads to Joined, where all units load and Poll compares them, or to Replaced, where
 * the standard unit takes over as soon as it has loaded. State and Show work on selected, so each
 * change of unit has to go through it.
 */
#include "game/ads/mediation/BannerGroup.hpp"

#include "engine/time/Time.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/ads/mediation/ApplovinMediationService.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {
namespace {

ApplovinMediationServiceConfig& Config() { return ApplovinMediationService::ServiceConfig(); }
Logger& TheLog() { return LogOf("Zandor-Applovin"); }

}  // namespace

// selected must read the member, as the parameter of the same name has already been moved from.
// This also needs units to be declared before selected.
BannerGroup::BannerGroup(List<Ref<AdView>> units, std::function<List<Ref<Ad>>()> others)
    : units(std::move(units)), others(std::move(others)), selected(this->units.front()) {}

void BannerGroup::Initialize() {
  selected->Initialize();
  Relay(selected);
}

void BannerGroup::LoadNow() {
  auto now = State();
  if (now.isLoaded || now.isLoading) return;
  if (phase == Phase::Replaced) return units.back()->Load();
  // Held before the load, so that the listener on Shown is in place when the banner appears.
  if (phase == Phase::FastAlone) return HoldOthers(), selected->Load();
  if (now.isShowing) Choose();  // its change has failed: another one may be there
  for (auto& unit : units) unit->Load();
}

// The fast banner.

void BannerGroup::HoldOthers() {
  // Blocks once only, to match the single unblocking in GoOn; a repeated load request must not
  // block the others again.
  if (std::exchange(areOthersHeld, true)) return;
  TheLog().Debug(
      "[BANNERBUSINESS] Load request made! Current banner is fast banner. Blocking loading of other ad types");
  selected->Shown.Add(this, &BannerGroup::GoOn);
  for (auto& ad : others()) ad->BlockLoad();
  // Without a positive timeout only the showing of the fast banner frees the others.
  float timeout = Config().androidFastBannerTimeout;
  if (timeout > 0) Jorbitt::RoutineExtensions::Start(GoOnAfter(timeout));
}

Routine BannerGroup::GoOnAfter(float seconds) {
  co_await RealSeconds{seconds};
  // The banner may have been seen during the wait, and then the work is done.
  if (phase != Phase::FastAlone) co_return;
  TheLog().Debug("[BANNERBUSINESS] Fast banner timeout! Continue normally");
  GoOn();
}

// It is seen, or has had its time.
void BannerGroup::GoOn() {
  if (phase != Phase::FastAlone) return;
  selected->Shown.Remove(this, &BannerGroup::GoOn);
  // Whether there may be several was perhaps decided anew meanwhile.
  phase = Config().UsesFastUnit(AdKind::Banner) ? Phase::Joined : Phase::Replaced;
  for (auto& ad : others()) ad->UnblockLoad();
  TheLog().Debug("[BANNERBUSINESS] Fast banner loaded or timed out, unblocking other ad types");
  if (phase == Phase::Joined) Join();
  else ReplaceFast();
}

// All together.

void BannerGroup::Join() {
  TheLog().Debug("[BANNERBUSINESS] Switch to mutli banner");
  for (auto& unit : units) {
    // Initialize has already set up and relayed the selected unit; a second time would pass its
    // events on twice.
    if (unit == selected) continue;
    unit->Initialize();
    Relay(unit);
  }
  Jorbitt::RoutineExtensions::Start(Poll());
  // Otherwise the first unit to load decides. That listener is added before the loads below, so no
  // answer can slip by.
  if (selected->State().isLoaded && Zandor::Settings().AutoShowBannerAfterLoad) Show(tag);
  else Loaded.Add(this, &BannerGroup::ShowFirstLoaded);
  for (auto& unit : units) unit->Load();
}

void BannerGroup::ShowFirstLoaded() {
  Loaded.Remove(this, &BannerGroup::ShowFirstLoaded);
  if (!State().isLoaded) Choose();  // or whoever comes to the map before the next look sees none
  if (selected->State().isShowing || Zandor::Settings().AutoShowBannerAfterLoad) Show(tag);
}

Routine BannerGroup::Poll() {
  // Runs without end, once for the group. The interval is read from the config in each round, so a
  // new value counts from the next wait on.
  co_await RealSeconds{Config().bannerInitialPollDelay};
  for (;;) {
    Choose();
    co_await RealSeconds{Config().bannerRevenuePollInterval};
  }
}

// One that was never seen comes first.
double BannerGroup::ShownBefore(const Ref<AdView>& unit) const {
  // A unit without an entry counts as shown at second 0. At second 200, one shown at 150 gives 50
  // and one never shown gives 200.
  return Clock::SinceStart() - shownAt.Get(unit->Id(), 0);
}

// A dearer unit takes over at once, whatever the interval. If the selected one is the dearest, it
// gives way after its time: with an interval of 20, A at price 2 shown for 25 seconds yields to B
// at price 1 that was never shown. At the next look A is the dearest again and comes back. At
// equal prices the earlier in the list wins.
void BannerGroup::Choose() {
  Ref<AdView> dearest, oldest;
  for (auto& unit : units) {
    if (!unit->State().isLoaded) continue;
    TheLog().DebugFormat("[MULTIBANNERAD] Banner {0}, ecpm: {1}, seconds since switch: {2}", unit->Id(), unit->Price(),
                         ShownBefore(unit));
    if (!dearest || unit->Price() > dearest->Price()) dearest = unit;
    if (!oldest || ShownBefore(unit) > ShownBefore(oldest)) oldest = unit;
  }
  if (!dearest) return TheLog().Debug("[MULTIBANNERAD] Empty selection, skip");
  if (dearest != selected) return SwitchTo(dearest);
  if (ShownBefore(selected) < Config().bannerForceSwitchInterval)
    return TheLog().Debug("[MULTIBANNERAD] Current banner selected, skipping...");
  TheLog().DebugFormat(
      "[MULTIBANNERAD] Banner {0} has been shown for over {1}, forcing switch and selecting the ad that hasn't been "
      "shown for the longest time...",
      selected->Id(), Config().bannerForceSwitchInterval);
  // If only the selected unit is loaded, it is the oldest too: when showing, it is hidden and
  // shown again, and its time starts anew.
  SwitchTo(oldest);
}

void BannerGroup::SwitchTo(const Ref<AdView>& unit) {
  // Asked before Hide, which clears the flag. If nothing was showing, only the choice changes and
  // shownAt stays untouched.
  bool wasShowing = selected->State().isShowing;
  if (wasShowing) selected->Hide();
  selected = unit;
  TheLog().DebugFormat("[MULTIBANNERAD] Current banner switched to \"{0}\"", unit->Id());
  if (wasShowing) Show(tag);
}

// Only the standard one, after all.

void BannerGroup::ReplaceFast() {
  auto& standard = units.back();
  // With a single unit there is nothing to replace.
  if (standard == selected) return;
  Relay(standard);
  standard->Initialize();
  standard->Loaded.Add(this, &BannerGroup::OnReplacementLoaded);
  standard->Load();
}

void BannerGroup::OnReplacementLoaded() {
  // Loaded is raised again when the SDK brings a new ad, but the replacement must happen only
  // once.
  if (phase != Phase::Replaced) return;
  phase = Phase::Joined;
  // Asked before Drop, which hides the fast banner and clears the flag. The old one stays on
  // screen until this moment, so there is no gap while the standard one loads.
  bool wasShowing = selected->State().isShowing;
  selected->Drop();
  selected = units.back();
  units = {selected};
  TheLog().Debug("[BANNERBUSINESS] Switch to default banner");
  if (wasShowing) Show("");
}

void BannerGroup::Show(const std::string& wantedTag) {
  tag = wantedTag;
  auto now = State();
  // Choose cannot call Show again from here, since SwitchTo does that only when the selected unit
  // was showing.
  if (phase == Phase::Joined && !now.isLoaded && !now.isShowing) Choose();  // or an empty strip would count as shown
  shownAt[selected->Id()] = Clock::SinceStart();
  selected->Show(tag);
}

void BannerGroup::Hide() {
  for (auto& unit : units)
    if (unit->State().isShowing) unit->Hide();
}

void BannerGroup::Destroy() {
  for (auto& unit : units) unit->Destroy();
}

}  // namespace PellucorGames::ZandorModule::Services::Applovin
