/*
 * Decides which question fills each main level slot and records what was passed or skipped there.
 * Road merges those records with the configured order and keeps the result until one of its inputs
 * changes. With dynamic order on, GetQuestionIdForLevel turns from that road to the first question
 * missing from the played set, which SaveLevelProgress and PassOver keep up to date. Ids are
 * compared in normalized form, because records and lists may spell the same one differently.
 */
#include "game/player/QuestionRoad.hpp"

#include <map>

#include "engine/data/Format.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"

namespace Core::Managers {

using Models::Share;
using Models::SharedList;

namespace {

const Level* FindSlot(const List<Level>& levels, int slot) {
  for (auto& level : levels)
    if (level.LN == slot) return &level;
  return nullptr;
}

}  // namespace

// The road.

// What is new in the order comes after what was played, and nothing comes twice. A slot whose question is gone, or that
// lies beyond an order that has become short, has the order's own.
const List<std::string>& QuestionRoad::Road() {
  auto& order = RemoteConfigManager::LevelConfig()->CurrentLevelList();
  auto passed = _user->Get<SharedList<Level>>("PassedLevels"), skipped = _user->Get<SharedList<Level>>("SkippedLevels");
  int opened = _user->Get<int>("OpenedLevel");
  // The order is compared by content with the copy kept at the last build, so even two swapped
  // questions lead to a new road.
  if (road.passed == passed && road.skipped == skipped && road.opened == opened && road.order == order)
    return road.questions;

  std::map<int, std::string> played;
  // emplace keeps the first entry, so a slot found in both lists counts with its passed question.
  for (auto levels : {passed, skipped})
    for (auto& level : *levels) played.emplace(level.LN, NormalizeQuestionId(level.Question));
  // One question may be recorded in several slots. Each match below uses up one of them, so a
  // further copy in the order takes another such slot or goes to what is left.
  std::multimap<std::string, int> slots;
  for (auto& [slot, question] : played) slots.emplace(question, slot);
  List<std::string> left;
  std::map<int, std::string> known;
  for (auto& question : order) {
    auto slot = slots.find(NormalizeQuestionId(question));
    if (slot == slots.end()) left.push_back(question);
    else known[slot->second] = question, slots.erase(slot);
  }
  List<std::string> questions;
  // The opened level counts only as far as the records bear it out: opened 500 with 3 slots played
  // gives 4, so a high number alone cannot stretch the road.
  int next = 0, last = std::min(opened, static_cast<int>(played.size()) + 1);
  // With the order A, B, C, D, slot 1 recorded as C and level 2 opened, the road becomes C, A, B,
  // D. An empty order gives an empty road.
  for (int slot = 1; !order.empty() && (next < left.Count() || slot <= last); ++slot) {
    if (auto found = known.find(slot); found != known.end()) questions.push_back(found->second);
    else if (played.contains(slot) || next == left.Count())
      questions.push_back(order[std::min(slot, order.Count()) - 1]);
    else questions.push_back(left[next++]);
  }
  road = {passed, skipped, opened, order, questions};
  return road.questions;
}

int QuestionRoad::LevelCount() {
  return _user->UserProfile ? Road().Count() : RemoteConfigManager::LevelConfig()->MaxLevelCount();
}

std::string QuestionRoad::GetQuestionOnRoad(int levelNo) {
  auto levels = RemoteConfigManager::LevelConfig();
  bool isTested = levels->IsBackupLevelsActive && levels->DemoLevelList.Count() >= levelNo;
  if (isTested || levelNo < 1 || Road().empty()) return levels->GetQuestionId(levelNo, true);
  return Road()[std::min(levelNo, Road().Count()) - 1];
}

int QuestionRoad::NextLevel() {
  auto& user = _user->Current();
  if (!IsRoadPlayed() || user.SkippedLevels.empty()) return user.OpenedLevel;
  auto isEarlier = [](auto& one, auto& other) { return one.LN < other.LN; };
  return std::min_element(user.SkippedLevels.begin(), user.SkippedLevels.end(), isEarlier)->LN;
}
bool QuestionRoad::IsRoadPlayed() {
  auto& user = _user->Current();
  // The number alone is not enough: with 10 levels OpenedLevel may be 10 while the last one is
  // still to be played, so it needs a record too.
  return user.OpenedLevel >= LevelCount() &&
         (FindSlot(user.PassedLevels, user.OpenedLevel) || FindSlot(user.SkippedLevels, user.OpenedLevel));
}
bool QuestionRoad::IsRoadSolved() { return _user->Current().SkippedLevels.empty() && IsRoadPlayed(); }

// The question of a level.

std::string QuestionRoad::GetQuestionIdForLevel(int levelNo, bool& isHardInjected) {
  isHardInjected = false;
  auto remote = RemoteConfigManager::AdmostConfig();
  auto levels = RemoteConfigManager::LevelConfig();
  LogOf("ProfileManager").DebugFormat("Dynamic level order: {0}", remote->dynamicLevelOrder);
  if (!remote->dynamicLevelOrder) return GetQuestionOnRoad(levelNo);

  // From here on the number serves only to find an earlier record. Without one, the played set and
  // the streak decide, not the slot.
  levelNo = std::max(1, std::min(levelNo, Road().Count()));
  auto& base = levels->GetOrderedLevelList(true);
  auto& hard = levels->GetHardLevelList();
  auto& played = GetPlayedQuestionIdSet();
  std::string recorded;
  if (TryGetRecordedLevelQuestionId(levelNo, recorded)) return ResolveQuestionIdFormat(recorded, base, hard);

  auto nextHard = GetNextUnplayedHardQuestionId(hard, played);
  int frequency = remote->dynamicLevelFrequency;
  // At a frequency of 3 a hard question comes once the streak has reached 3. A frequency below 1
  // turns this off, and a used-up hard list falls through to the base list.
  if (frequency >= 1 && _user->Get<int>("DynamicNoHintStreak") >= frequency && !nextHard.empty())
    return isHardInjected = true, nextHard;
  auto next = GetNextUnplayedHardQuestionId(base, played);
  if (!next.empty()) return next;
  return base.empty() ? "0" : Trim(base.back());
}

void QuestionRoad::UpdateDynamicNoHintStreak(bool hintUsed, bool wasHardInjected) {
  bool isOn = RemoteConfigManager::AdmostConfig()->dynamicLevelOrder;
  LogOf("ProfileManager").DebugFormat("Dynamic level order: {0}", isOn);
  // A hard question ends the streak even without a hint, or the next level could be hard again at
  // once.
  if (isOn)
    _user->Set("DynamicNoHintStreak", hintUsed || wasHardInjected ? 0 : _user->Get<int>("DynamicNoHintStreak") + 1);
}

void QuestionRoad::PassOver(const std::string& questionId) {
  // The id needs a set of its own because each rebuild starts from it; put into the cache alone,
  // it would be lost at the next change of the levels.
  missingQuestions.insert(NormalizeQuestionId(questionId));
  _playedQuestionIdCacheReady = false;
}

// What was played.

void QuestionRoad::SaveLevelProgress(int currentLevel, const std::string& questionId, bool isCompleted) {
  auto passed = _user->Current().PassedLevels, skipped = _user->Current().SkippedLevels;
  bool isPassed = FindSlot(passed, currentLevel), isSkipped = FindSlot(skipped, currentLevel);
  if (isCompleted) {
    if (!isPassed) {
      passed.push_back(Level::Played(currentLevel, questionId));
      SetLevels("PassedLevels", passed);
    }
    // The passed list is stored first, so in between the level stands in both lists rather than in
    // neither.
    if (isSkipped) {
      skipped.erase(
          std::find_if(skipped.begin(), skipped.end(), [&](const Level& level) { return level.LN == currentLevel; }));
      SetLevels("SkippedLevels", skipped);
    }
  } else {
    if (isPassed) return;
    if (!isSkipped) {
      skipped.push_back(Level::Played(currentLevel, questionId));
      SetLevels("SkippedLevels", skipped);
    }
  }
  // Matters when the level already had a record and nothing was stored: its question still counts
  // as played until the next rebuild.
  if (auto played = NormalizeQuestionId(questionId); !played.empty()) GetPlayedQuestionIdSet().insert(played);
}

std::string QuestionRoad::NormalizeQuestionId(const std::string& questionId) {
  auto text = Trim(questionId);
  text.erase(0, text.find_first_not_of('0'));
  int32_t number = 0;
  return ParseInt(text, number) ? std::to_string(number) : text;
}

void QuestionRoad::SetLevels(const std::string& key, const List<Level>& levels) {
  _user->Set(key, Share(levels));
  RebuildPlayedQuestionIdCache();
}

void QuestionRoad::RebuildPlayedQuestionIdCache() {
  _playedQuestionIdCache = missingQuestions;
  for (auto levels : {&_user->Current().PassedLevels, &_user->Current().SkippedLevels})
    for (auto& level : *levels)
      if (!level.Question.empty()) _playedQuestionIdCache.insert(NormalizeQuestionId(level.Question));
  _playedQuestionIdCacheReady = true;
}

std::set<std::string>& QuestionRoad::GetPlayedQuestionIdSet() {
  if (!_playedQuestionIdCacheReady) RebuildPlayedQuestionIdCache();
  return _playedQuestionIdCache;
}

bool QuestionRoad::TryGetRecordedLevelQuestionId(int levelNo, std::string& questionId) const {
  auto level = FindSlot(_user->Current().PassedLevels, levelNo);
  if (!level) level = FindSlot(_user->Current().SkippedLevels, levelNo);
  if (!level || level->Question.empty()) return false;
  questionId = level->Question;
  return true;
}

std::string QuestionRoad::ResolveQuestionIdFormat(const std::string& recorded, const List<std::string>& baseList,
                                                  const List<std::string>& hardList) {
  auto wanted = NormalizeQuestionId(recorded);
  if (wanted.empty()) return recorded;
  // A record of "7" comes back as "007" if the list spells it so. The base list is searched first.
  for (auto list : {&baseList, &hardList})
    for (auto& id : *list)
      if (NormalizeQuestionId(id) == wanted) return Trim(id);
  return recorded;
}

std::string QuestionRoad::GetNextUnplayedHardQuestionId(const List<std::string>& list,
                                                        const std::set<std::string>& played) {
  // Serves the base list as well as the hard one. The played set must hold normalized ids, and
  // empty text means that nothing is left.
  for (auto& id : list)
    if (auto plain = NormalizeQuestionId(id); !plain.empty() && !played.contains(plain)) return Trim(id);
  return "";
}

}  // namespace Core::Managers
