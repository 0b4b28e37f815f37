/*
 * Decides for each gated feature whether it is disabled, locked by level, resting or active, and
 * announces what changes. Initialize fills the gates with functions that read the remote config
 * anew at each call; CheckAll then puts every gate through GetFeatureStatus and keeps the outcome
 * in _states. The check runs again when the opened level changes and when the profile or the
 * config becomes ready; a cooldown change checks the daily challenge alone. GetState takes the
 * status from _states, so it shows the last check.
 */
#include "game/features/FeatureManager.hpp"

#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/chapters/SpecialChapterConfig.hpp"
#include "game/features/daily/DailyChallengeCooldown.hpp"
#include "game/player/BonusCategoryInfo.hpp"
#include "game/player/ProfileManager.hpp"

namespace Core::Managers {

FIELDS(FeatureManager)

namespace {

TimeSpan DailyChallengeRest() {
  TimeSpan rest;
  DailyChallengeCooldown::TryGetRemainingTimeForCooldown(rest);
  return rest;
}

bool HasChallenges() {
  auto chapters = Configs::SpecialChapterConfig::AllBonusCategories();
  return std::any_of(chapters.begin(), chapters.end(), [](BonusCategory chapter) {
    return BonusCategoryInfo::IsChallenge(chapter) && Configs::SpecialChapterConfig::IsEnabled(chapter);
  });
}

}  // namespace

void FeatureManager::Initialize(IBaseManagerService*) {
  using enum FeatureType;
  auto challenges = [] { return RemoteConfigManager::ChallengeLevelConfig(); };
  auto levels = [] { return RemoteConfigManager::LevelConfig(); };
  gates.Set(ChallengeLevels, {[=] { return challenges()->challengeLevelsEnabled && HasChallenges(); },
                              [=] { return challenges()->challengeLevelsUnlockStartLevel; }, nullptr});
  gates.Set(DailyChallenge, {[=] { return challenges()->dailyChallengeEnabled; },
                             [=] { return challenges()->dailyChallengeStartLevel; }, DailyChallengeRest});
  gates.Set(TriviaRush, {[=] { return levels()->triviaRushLevelsEnabled; },
                         [=] { return levels()->triviaRushLevelsUnlockStartLevel; }, nullptr});
  CheckAll();
  ProfileManager::OnOpenedLevelUpdate.Add(this, [this](int) { CheckAll(); });
  // These callbacks are not registered under this, as the event handlers are, so they hold a Ref
  // and test it before use.
  auto check = [self = Ref<FeatureManager>(this)] {
    if (self) self->CheckAll();
  };
  ProfileManager::Instance()->WhenReady(check);
  RemoteConfigManager::Instance()->WhenReady(check);
  DailyChallengeCooldown::OnCooldownStateChanged.Add(this, [this](bool) { CheckAndSetState(DailyChallenge); });
  DailyChallengeCooldown::CheckLastDailyChallengePlayDateTime();
}

void FeatureManager::CheckAll() {
  for (auto& [type, gate] : gates) CheckAndSetState(type);
}

FeatureState FeatureManager::GetState(FeatureType type) const {
  FeatureState state;
  state.Status = _states.Get(type, FeatureStatus::Disabled);
  // Find needs no test here: the two locked statuses are stored only for types that had a gate,
  // and no gate is taken out again.
  if (state.Status == FeatureStatus::LevelLocked) state.UnlockLevel = gates.Find(type)->startLevel();
  if (state.Status == FeatureStatus::CooldownLocked) state.Cooldown = gates.Find(type)->cooldown();
  return state;
}

FeatureStatus FeatureManager::GetFeatureStatus(FeatureType type) {
  auto gate = gates.Find(type);
  if (!gate) {
    LogOf(*this).Error("Not handled " + EnumName(type));
    return FeatureStatus::Disabled;
  }
  bool isEnabled = gate->isEnabled();
  // Noted before the early returns, so that OnFrame also polls the cooldown while the level is
  // still locked, and stops once the feature is switched off.
  if (type == FeatureType::DailyChallenge) _checkDailyChallengeCooldown = isEnabled;
  if (!isEnabled) return FeatureStatus::Disabled;
  auto profile = ProfileManager::Instance();
  // A profile that is not ready counts as locked, not as disabled. With a start level of 20, an
  // opened level of 19 is locked and 20 goes on to the cooldown.
  if (!profile->IsReady() || profile->CurrentUser().OpenedLevel < gate->startLevel()) return FeatureStatus::LevelLocked;
  return gate->cooldown && gate->cooldown() > TimeSpan() ? FeatureStatus::CooldownLocked : FeatureStatus::Active;
}

void FeatureManager::CheckAndSetState(FeatureType type) {
  auto status = GetFeatureStatus(type);
  auto stored = _states.Find(type);
  bool isFirst = !stored;
  if (stored && *stored == status) return;
  // Stored before the events, so that a handler calling GetState sees the new status. The first
  // status raises both events, even if it is Disabled.
  _states.Set(type, status);
  if (isFirst) OnStatusSet.Raise(type);
  OnStatusChanged.Raise(type);
}

void FeatureManager::OnFrame() {
  if (_checkDailyChallengeCooldown) DailyChallengeCooldown::CheckCooldown();
}

}  // namespace Core::Managers
