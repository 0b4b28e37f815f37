/*
 * Keeps the answers and the progress of the self-assessment in the preferences, and works out from
 * them where the player stands: locked, under way, complete, result shown or over. The remote
 * config's variant decides which progress counts: variant 1 uses one count over all statements,
 * variant 2 a count for each part. The ratings list is shared by both. State is worked out anew at
 * each call, but the completion check also writes a session stamp the first time it succeeds, and
 * the later fading out of the test is measured from it.
 */
#include "game/features/selftest/TraumaTestData.hpp"

#include <numeric>

#include "engine/data/Format.hpp"
#include "engine/data/Json.hpp"
#include "engine/data/Preferences.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/TraumaRemoteConfig.hpp"
#include "game/player/PlayerData.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"

namespace Core {

ENUMERATION(TraumaType, Emotional, Physical, Sexual, Neglect, Witness)

using PellucorGames::Startup::PlayerData::SessionCounter;

namespace {

constexpr const char *TRAUMA_RATING_KEY = "TraumaTestRatings", *TotalKey = "TraumaTestTotalPoint",
                     *ProgressKey = "TraumaTestProgress", *ResultShownKey = "TestResultShown",
                     *SessionKey = "TraumaTestSessionCounter";
// NoSession stands for a stamp that was never written, as GetInt returns it when the key is
// absent.
constexpr int NoSession = -1, SessionsWithButton = 1;

std::string PartialTraumaTestProgressKey(int part) { return Format("PartialTraumaTestProgress_{0}", part); }

bool AreAllAnswered() {
  using namespace TraumaTestData;
  int variant = Managers::RemoteConfigManager::TraumaTestConfig()->traumaTestVariant;
  if (variant == 1) return TraumaTestProgress() >= TRAUMA_QUESTION_COUNT;
  // With a variant other than 1 or 2 there is no test to complete, whatever progress is stored.
  if (variant != 2) return false;
  for (int part = 0; part < PARTIAL_TRAUMA_TEST_COUNT; ++part)
    if (!IsPartialTraumaTestCompleted(part)) return false;
  return true;
}

void RememberSession() { Preferences::SetInt(SessionKey, SessionCounter()); }

}  // namespace

// A text that is none of ours counts as no answers; it must not keep the test closed.
List<int> TraumaTestData::GetRatings() {
  List<int> ratings;
  try {
    if (auto stored = FromJson<List<int>>(Preferences::GetText(TRAUMA_RATING_KEY))) ratings = *stored;
  } catch (const BadFormat&) {
    LogOf("TraumaTestData").Warn("The stored answers cannot be read; the test begins anew.");
  }
  // Brings a missing, short or long list to 25 entries, so that the question screens can write to
  // any statement's place.
  ratings.resize(TRAUMA_QUESTION_COUNT);
  return ratings;
}
void TraumaTestData::SaveRatings(const List<int>& ratings) {
  // The total is stored beside the answers, so the result screen need not parse them. Save comes
  // last, after the question screen has set its progress as well.
  Preferences::SetInt(TotalKey, std::accumulate(ratings.begin(), ratings.end(), 0));
  Preferences::SetText(TRAUMA_RATING_KEY, ToJsonText(ratings));
  Preferences::Save();
}
int TraumaTestData::TraumaTestTotalPoint() { return Preferences::GetInt(TotalKey); }

// The count is used as an index into the statements, so a stored 30 reads as 25 and a stored -1 as
// 0.
int TraumaTestData::TraumaTestProgress() { return Clamp(Preferences::GetInt(ProgressKey), 0, TRAUMA_QUESTION_COUNT); }
void TraumaTestData::SetTraumaTestProgress(int answered) { Preferences::SetInt(ProgressKey, answered); }
int TraumaTestData::GetPartialTraumaTestProgress(int part) {
  return Clamp(Preferences::GetInt(PartialTraumaTestProgressKey(part)), 0, PARTIAL_TRAUMA_TEST_QUESTION_COUNT);
}
void TraumaTestData::SetPartialTraumaTestProgress(int part, int answered) {
  Preferences::SetInt(PartialTraumaTestProgressKey(part), answered);
}
bool TraumaTestData::IsPartialTraumaTestCompleted(int part) {
  return GetPartialTraumaTestProgress(part) >= PARTIAL_TRAUMA_TEST_QUESTION_COUNT;
}

bool TraumaTestData::IsTestCompleted() {
  bool isCompleted = AreAllAnswered();
  // Stamps only once; later calls find a session and leave it.
  if (isCompleted && Preferences::GetInt(SessionKey, NoSession) == NoSession) RememberSession();
  return isCompleted;
}
bool TraumaTestData::TestResultShown() { return Preferences::GetInt(ResultShownKey) == 1; }
void TraumaTestData::SetTestResultShown() {
  if (TestResultShown()) return;
  // Moves the stamp from completion to the first showing of the result. Later calls return above,
  // so looking at the result again does not prolong the button's time.
  RememberSession();
  Preferences::SetInt(ResultShownKey, 1);
}
bool TraumaTestData::IsTestOver() {
  // Stamped in session 7, the test is not over in session 8, as 1 is not more than 1, but is in
  // session 9. IsTestCompleted must run first because it writes a missing stamp.
  return IsTestCompleted() && SessionCounter() - Preferences::GetInt(SessionKey, NoSession) > SessionsWithButton;
}

bool TraumaTestData::IsLevelLocked() {
  static bool isTold = false;
  auto config = Managers::RemoteConfigManager::TraumaTestConfig();
  bool hasPart = config->StartLevels().Count() > 0;
  // The flag is touched only when no part has a start level, and it limits the warning to one for
  // each run of the program.
  if (!hasPart && !std::exchange(isTold, true))
    LogOf("TraumaTestData").Warn("No part of the test has a start level: \"" + config->traumaTestStartLevels + "\"");
  auto profile = Managers::ProfileManager::Instance();
  // The order matters: the opened level is read only once the profile is ready. Until then the
  // test counts as locked.
  return !hasPart || !profile->IsReady() || profile->Get<int>("OpenedLevel") < config->MinimumStartLevel();
}

bool TraumaTestData::HasBar() {
  return Managers::RemoteConfigManager::TraumaTestConfig()->traumaTestVariant == 2 && !TestResultShown() &&
         !IsTestCompleted() && !IsLevelLocked();
}

GuiState TraumaTestData::ScreenToOpen() {
  int variant = Managers::RemoteConfigManager::TraumaTestConfig()->traumaTestVariant;
  // Comes before the variant is looked at, so a player who has seen the result can still reach it
  // after the config changes.
  if (TestResultShown()) return GuiState::TraumaTestResult;
  if (IsTestCompleted()) return GuiState::TraumaTestComplete;
  if (variant == 1) return GuiState::TraumaTest;
  return variant == 2 ? GuiState::PartialTraumaTest : GuiState::None;
}

std::string TraumaTestData::SubjectName() {
  return Managers::RemoteConfigManager::TraumaTestConfig()->traumaSubjectVariant == 0 ? "Melancholic" : "Adventure";
}

void TraumaTestData::ClearProgress() {
  for (auto key : {ResultShownKey, ProgressKey, TRAUMA_RATING_KEY, SessionKey}) Preferences::Delete(key);
  // The part counts go as well as the single count, whichever variant is on.
  for (int part = 0; part < PARTIAL_TRAUMA_TEST_COUNT; ++part) Preferences::Delete(PartialTraumaTestProgressKey(part));
}

std::string TraumaTestData::GetRatingTitleText(TraumaType theme) {
  // The name of the enum value builds the key: Neglect gives "NeglectTrauma".
  return Managers::LocalizationManager::Get(EnumName(theme) + "Trauma", "");
}

}  // namespace Core
