#pragma once
#include <memory>
#include <optional>

#include "game/foundation/BaseModel.hpp"
#include "game/player/BonusChapter.hpp"

namespace Core::Models {

// A main level that was played, and with which question. Earlier versions had only the number of it, 0 for a name.
struct Level {
  int LN = 0, LQ = 0;
  int defaultLQ = 0;  // not stored
  std::string Question = {};

  static Level Played(int slot, const std::string& question);
};

struct UserProfile;
struct BonusProfile;

// Everything the game remembers of a player.
struct UserModel {
  static constexpr int StartCoin = 50, StartHint = 0, StartSkip = 0;

  std::string UserId;
  int Coin = StartCoin, Hint = StartHint, Skip = StartSkip, LuckyWheel = 0;
  int LevelIndex = 1, OpenedLevel = 1, DynamicNoHintStreak = 0;
  std::string LastRewardTime;
  int LastDailyReward = 0;
  List<Level> PassedLevels, SkippedLevels;
  List<BonusChapter> BonusProgress;

  UserModel() : UserModel(GetUniqueId()) {}
  explicit UserModel(std::string userId) : UserId(std::move(userId)) {}
  // From the records of earlier versions; the second may be missing.
  UserModel(const UserProfile& oldUser, const BonusProfile* oldBonusUser);

  // Throws BadFormat for what is no profile; numbers that could stop the game are bounded.
  static std::shared_ptr<UserModel> Parse(const std::string& json);
  std::string ToJson() const;

  static std::string GetUniqueId();
  static std::string DeviceUniqueIdentifier();

  // Kept beside the profile.
  static std::optional<int> LastUnlockedProdigy();
  static void SetLastUnlockedProdigy(std::optional<int> level);

  std::string ToString() const;
  std::string ToLogText() const;  // with a short id
};

// The records of earlier versions.
struct UserProfile {
  std::string UserId;
  int Coin = 0, Hint = 0, Skip = 0, LevelIndex = 0, OpenedLevel = 0;
  List<Level> PassedLevels, SkippedLevels;
  List<int> DailyLevels;
};

struct BonusProfile {
  int OpenedMovieTriviaLevel = -1, OpenedLogoTriviaLevel = -1, OpenedCityTriviaLevel = -1, OpenedBandTriviaLevel = -1,
      OpenedMovie2TriviaLevel = -1, OpenedMovie3TriviaLevel = -1, OpenedLogo2TriviaLevel = -1,
      OpenedBlackFridayTriviaLevel = -1, OpenedSpotOddTriviaLevel = -1, OpenedFillInTheBlanksTriviaLevel = -1,
      ChristLevel = -1, Christ2Level = -1, Christ3Level = -1;

  bool TryGetProgress(BonusCategory category, int& level) const;
};

// Lists of the profile are compared by identity: a change needs a new list.
template <class T>
using SharedList = std::shared_ptr<const List<T>>;
template <class T>
SharedList<T> Share(List<T> list) {
  return std::make_shared<const List<T>>(std::move(list));
}

// The profile as everyone reads and writes it: by key, with notice of each change.
class ReactiveUser : public PellucorGames::WexmoorCore::BaseModel {
 public:
  std::shared_ptr<UserModel> UserProfile;  // none until the first Initialize

  const UserModel& Current() const;  // one without a name until then

  Event<> OnUserUpdate;
  Event<int> OnOpenedLevelUpdate, OnCoinUpdate;

  using BaseModel::Initialize;
  // The first profile is held; each later one is merged into it.
  void Initialize(std::shared_ptr<UserModel> newUser);
  void Refresh(const UserModel& newProfile);
  // Never less than the better of both has reached.
  UserModel MergeUser(const UserModel& cloud) const;

 private:
  void InitParam(const std::string& paramName, const Value& value, std::function<void(const Value&)> setCallback);
};

}  // namespace Core::Models
