#include "game/ads/mediation/AdGroup.hpp"

#include "engine/time/Time.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/ads/mediation/ApplovinMediationService.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"

namespace PellucorGames::ZandorModule::Services::Applovin {

AdGroup::AdGroup(List<Ref<AdUnit>> units, const GroupRules& rules)
    : units(std::move(units)), rules(rules), selected(this->units.front()) {}

AdState AdGroup::State() const {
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
  GoOn();
}

void AdGroup::GoOn() {
  if (std::exchange(isFirstAlone, false)) LoadNow();
}

void AdGroup::LoadNow() {
  for (auto& unit : units) unit->Load();
}

void AdGroup::Show(const std::string& tag) {
  selected = Pick();
  if (selected != last) last = selected, lastSince = Clock::SinceStart();
  selected->Show(tag);
}

// Of those that have an ad. If none has one, any may say so.
Ref<AdUnit> AdGroup::Pick() const {
  Ref<AdUnit> best;
  bool isAnyLoaded = State().isLoaded;
  for (auto& unit : units)
    if ((unit->State().isLoaded || !isAnyLoaded) && (!best || ScoreOf(unit) > ScoreOf(best))) best = unit;
  return best;
}

// Prices are parts of a dollar: who was preferred for the whole interval falls behind all others.
double AdGroup::ScoreOf(const Ref<AdUnit>& unit) const {
  double held = Clock::SinceStart() - lastSince;
  float interval = ApplovinMediationService::ServiceConfig().*rules.switchInterval;
  bool givesWay = interval > 0 && unit == last && held >= interval;
  return givesWay ? unit->Price() - held : unit->Price();
}

}  // namespace PellucorGames::ZandorModule::Services::Applovin
