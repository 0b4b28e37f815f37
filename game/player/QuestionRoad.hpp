#pragma once
#include <set>

#include "game/player/UserModel.hpp"

namespace Core::Managers {

using Models::Level;
using Models::ReactiveUser;

// Which question plays in which main level slot, and which have played there.
class QuestionRoad {
 public:
  explicit QuestionRoad(Ref<ReactiveUser> user) : _user(std::move(user)) {}

  // The questions of all slots: what the player has played there, then what the order has left for him.
  const List<std::string>& Road();
  int LevelCount();
  // Where Play leads: on, and after the last level to the first one that was skipped.
  int NextLevel();
  bool IsRoadPlayed();  // to the last level, though some may have been skipped
  bool IsRoadSolved();  // to the last level, and none is left out
  std::string GetQuestionOnRoad(int levelNo);
  // Hard questions come in after a streak without hints, if the remote values say so.
  std::string GetQuestionIdForLevel(int levelNo, bool& isHardInjected);
  void UpdateDynamicNoHintStreak(bool hintUsed, bool wasHardInjected);
  // What cannot be loaded is not chosen again in this run: it would bar the way to all others.
  void PassOver(const std::string& questionId);

  void SaveLevelProgress(int currentLevel, const std::string& questionId, bool isCompleted);
  static std::string NormalizeQuestionId(const std::string& questionId);  // "007" becomes "7"
  static std::string ResolveQuestionIdFormat(const std::string& recordedQuestionId, const List<std::string>& baseList,
                                             const List<std::string>& hardList);

 protected:
  // After every other change of the levels that were played.
  void RebuildPlayedQuestionIdCache();

 private:
  void SetLevels(const std::string& key, const List<Level>& levels);
  std::set<std::string>& GetPlayedQuestionIdSet();
  bool TryGetRecordedLevelQuestionId(int levelNo, std::string& questionId) const;
  static std::string GetNextUnplayedHardQuestionId(const List<std::string>& hardList,
                                                   const std::set<std::string>& playedQuestions);

  struct KnownRoad {
    Models::SharedList<Level> passed, skipped;
    int opened = 0;
    List<std::string> order, questions;
  };

  const Ref<ReactiveUser> _user;
  KnownRoad road;
  std::set<std::string> _playedQuestionIdCache, missingQuestions;
  bool _playedQuestionIdCacheReady = false;
};

}  // namespace Core::Managers
