/*
 * Lets several ad units act as one ad. Initialize wires up the units and, if there is more than
 * one, loads the first alone until it answers or a timeout ends; then all are told to load. Show
 * picks the unit with the best score each time, and State joins what the units report.
 */
#include "game/ads/mediation/AdGroup.hpp"

#include "engine/time/Time.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/ads/mediation/ApplovinMediationService.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

// The list must not be empty. The parameter has been moved from by the time selected is set, so
// this->units is read, which is declared before it.
AdGroup::AdGroup(List<Ref<AdUnit>> units, const GroupRules& rules)
    : units(std::move(units)), rules(rules), selected(this->units.front()) {}

AdState AdGroup::State() const {
  // The records are those of the selected unit; only the flags below are joined, so one unit
  // loading and another loaded gives both.
  auto all = selected->State();
  for (auto& unit : units) {
    auto one = unit->State();
    all.isEnabled |= one.isEnabled, all.isLoaded |= one.isLoaded;
    all.isLoading |= one.isLoading, all.isShowing |= one.isShowing;
  }
  return all;
}

void AdGroup::Initialize() {
  if (std::exchange(isInitialized, true)) return;
  for (auto& unit : units) {
    unit->Initialize();
    unit->Closed.Add(this, [this] {
      if (Zandor::Settings().*rules.loadsAfterClose) LoadNow();
    });
    Relay(unit);
  }
  if (units.Count() > 1) BeginWithFirst();
}

// The others must not slow it down: the sooner there is any ad, the better.
void AdGroup::BeginWithFirst() {
  isFirstAlone = true;
  auto& first = units.front();
  first->Loaded.Add(this, &AdGroup::GoOn);
  first->FailedToLoad.Add(this, &AdGroup::GoOn);
  first->Load();
  float timeout = ApplovinMediationService::ServiceConfig().*rules.firstTimeout;
  if (timeout > 0) Jorbitt::RoutineExtensions::Start(GoOnAfter(timeout));
}

Routine AdGroup::GoOnAfter(float seconds) {
  co_await RealSeconds{seconds};
  if (!isFirstAlone) co_return;
  LogOf("Zandor-Applovin").DebugFormat("{0} First {1} timeout. Continue...", rules.tag, rules.name);
  GoOn();
}

void AdGroup::GoOn() {
  // The first unit's answer and the timeout both lead here, as do its later loads. The flag lets
  // through whichever comes first.
  if (!std::exchange(isFirstAlone, false)) return;
  LogOf("Zandor-Applovin").DebugFormat("{0} Continue after first ad...", rules.tag);
  LoadNow();
}

void AdGroup::LoadNow() {
  for (auto& unit : units) unit->Load();
}

void AdGroup::Show(const std::string& tag) {
  selected = Pick();
  // Showing the same unit again leaves the time alone, so its held time goes on growing.
  if (selected != last) last = selected, lastSince = Clock::SinceStart();
  LogOf("Zandor-Applovin").DebugFormat("{0} Current {1} switched to \"{2}\"", rules.tag, rules.name, selected->Id());
  selected->Show(tag);
}

// Of those that have an ad. If none has one, any may say so.
Ref<AdUnit> AdGroup::Pick() const {
  Ref<AdUnit> best;
  double highest = 0;
  bool isAnyLoaded = State().isLoaded;
  for (auto& unit : units) {
    if (isAnyLoaded && !unit->State().isLoaded) continue;
    double score = ScoreOf(unit);
    if (!best || score > highest) best = unit, highest = score;
  }
  return best;
}

// Prices are parts of a dollar: who was preferred for the whole interval falls behind all others.
double AdGroup::ScoreOf(const Ref<AdUnit>& unit) const {
  double held = unit == last ? Clock::SinceStart() - lastSince : 0;
  float interval = ApplovinMediationService::ServiceConfig().*rules.switchInterval;
  // With an interval of 300 seconds, a unit at 0.02 dollars held for 300 scores -299.98 and loses
  // to one at 0.001. An interval of 0 turns this off.
  double score = interval > 0 && held >= interval ? unit->Price() - held : unit->Price();
  LogOf("Zandor-Applovin")
      .DebugFormat("{0} {1} - rev: {2} - time passed: {3} - score: {4}", rules.tag, unit->Id(), unit->Price(), held,
                   score);
  return score;
}

}  // namespace PellucorGames::ZandorModule::Services::Applovin
