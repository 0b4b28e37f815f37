/*
 * Keeps the player's record, turns it into JSON and back, converts records of earlier versions,
 * and serves it by key with notice of changes. Parsed text and older records pass through
 * KeepInBounds and NameQuestions before they are handed out. One table ties each key to a field,
 * and ReactiveUser walks it both to bind the first profile and to refresh it. A later profile is
 * merged with the held one, and the result goes through Set, whose subscriptions write it back
 * into the held record and raise the events.
 */
#include "game/player/UserModel.hpp"

#include <map>

#include "engine/app/AppInfo.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Json.hpp"
#include "engine/data/Preferences.hpp"
#include "game/config/Chapters.hpp"
#include "game/config/LevelOrder.hpp"
#include "game/config/Rewards.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/foundation/StringExtensions.hpp"
#include "services/android/SecureSettings.hpp"

namespace Core::Models {

// A field has to be named in these lists to belong to its record; defaultLQ is left out because it
// is not stored.
RECORD(Level, LN, LQ, Question)
RECORD(UserModel, UserId, Coin, Hint, Skip, LuckyWheel, LevelIndex, OpenedLevel, DynamicNoHintStreak, LastRewardTime,
       LastDailyReward, PassedLevels, SkippedLevels, BonusProgress)
RECORD(UserProfile, UserId, Coin, Hint, Skip, LevelIndex, OpenedLevel, PassedLevels, SkippedLevels, DailyLevels)
RECORD(BonusProfile, OpenedMovieTriviaLevel, OpenedLogoTriviaLevel, OpenedCityTriviaLevel, OpenedBandTriviaLevel,
       OpenedMovie2TriviaLevel, OpenedMovie3TriviaLevel, OpenedLogo2TriviaLevel, OpenedBlackFridayTriviaLevel,
       OpenedSpotOddTriviaLevel, OpenedFillInTheBlanksTriviaLevel, ChristLevel, Christ2Level, Christ3Level)

namespace {

// Values already saved on a device are found by these exact texts, so changing one would lose what
// is stored under it.
constexpr const char *UniqueIdKey = "PlayerPrefKeyUniqueId", *LuckyWheelKey = "PlayerPrefKeyLuckyWheelBonus",
                     *ProdigyKey = "PlayerPrefLastOpenedProdigy", *RewardTimeKey = "LastRewardTime",
                     *DailyRewardKey = "LastDailyReward";
constexpr int MostLevels = 100000;
constexpr size_t ShortestAndroidId = 5;

// Value must hold a list made by Share; the pointer is dereferenced without a test for null. The
// setter then copies the list into the profile.
template <class T>
const List<T>& Unshare(const Value& value) {
  return *value.Get<SharedList<T>>();
}

// How each key reads and writes its field, in the order in which they are declared.
struct Key {
  const char* name;
  Value (*get)(const UserModel&);
  void (*set)(UserModel&, const Value&);
};
// Decay strips the reference from the member's type, so that Get is asked for int or std::string
// and not for a reference to it.
template <auto Field>
Key Plain(const char* name) {
  using T = std::decay_t<decltype(std::declval<UserModel>().*Field)>;
  return {name, [](const UserModel& user) { return Value(user.*Field); },
          [](UserModel& user, const Value& value) { user.*Field = value.Get<T>(); }};
}
// Each read wraps a fresh copy of the list in a new pointer. As lists are compared by identity, a
// refresh counts as a change even when the elements are equal.
template <class T, List<T> UserModel::*Field>
Key Listed(const char* name) {
  return {name, [](const UserModel& user) { return Value(Share(user.*Field)); },
          [](UserModel& user, const Value& value) { user.*Field = Unshare<T>(value); }};
}
// A field of UserModel without an entry here is neither bound by Initialize nor carried over by
// Refresh, so a merge would not reach the held profile. Both walk the table from top to bottom.
const Key keys[] = {Plain<&UserModel::UserId>("UserId"),
                    Plain<&UserModel::Hint>("Hint"),
                    Plain<&UserModel::Skip>("Skip"),
                    Plain<&UserModel::Coin>("Coin"),
                    Plain<&UserModel::OpenedLevel>("OpenedLevel"),
                    Plain<&UserModel::LevelIndex>("LevelIndex"),
                    Plain<&UserModel::DynamicNoHintStreak>("DynamicNoHintStreak"),
                    Listed<Level, &UserModel::PassedLevels>("PassedLevels"),
                    Listed<Level, &UserModel::SkippedLevels>("SkippedLevels"),
                    Plain<&UserModel::LuckyWheel>("LuckyWheel"),
                    Listed<BonusChapter, &UserModel::BonusProgress>("BonusProgress"),
                    Plain<&UserModel::LastRewardTime>("LastRewardTime"),
                    Plain<&UserModel::LastDailyReward>("LastDailyReward")};

// Texts from a file or the cloud may hold any number; what counts up to them or on from them must stay sound.
void KeepInBounds(UserModel& user) {
  // Only the lower end is bounded here: -5 coins become 0, while large counts stay as they are.
  for (auto count : {&UserModel::Coin, &UserModel::Hint, &UserModel::Skip, &UserModel::LuckyWheel})
    user.*count = std::max(user.*count, 0);
  // MergeLevels loops over every slot below OpenedLevel and may add a record for each, so an
  // unbounded 2000000000 would fill the memory. The lower end is 1 because slots count from 1;
  // older records, whose fields start at 0, are lifted to it.
  for (auto level : {&UserModel::LevelIndex, &UserModel::OpenedLevel})
    user.*level = std::clamp(user.*level, 1, MostLevels);
  user.DynamicNoHintStreak = std::clamp(user.DynamicNoHintStreak, 0, MostLevels);
  // -1 is kept as the mark of a chapter that is not opened; ToString leaves such chapters out.
  for (auto& chapter : user.BonusProgress) chapter.OpenedLevel = std::clamp(chapter.OpenedLevel, -1, MostLevels);
}

int NumberOf(const std::string& question) {
  // Starts at 0, the value LQ has for a question with a name. A question "12" gives 12.
  int32_t number = 0;
  ParseInt(question, number);
  return number;
}

// For records of the first version: what it had as 0 are questions with a name.
void NameQuestions(UserModel& user) {
  for (auto levels : {&user.PassedLevels, &user.SkippedLevels})
    for (auto& level : *levels) {
      // A question that is already there wins, so running this again over the same record changes
      // nothing.
      if (!level.Question.empty()) continue;
      auto& order = LevelOrder::OfFirstVersion();
      // LQ 17 becomes "17". With LQ 0 the slot decides: LN 3 takes order[2], since slots count
      // from 1 and the list from 0. A slot outside the list leaves the question empty.
      if (level.LQ > 0) level.Question = std::to_string(level.LQ);
      else if (level.LN >= 1 && level.LN <= order.Count()) level.Question = order[level.LN - 1];
    }
}

}  // namespace

// The record.

Level Level::Played(int slot, const std::string& question) { return {slot, NumberOf(question), 0, question}; }

// Bounds and names are applied before the record is returned, so callers may loop up to its
// levels. The result is never null, as a text without a profile throws.
std::shared_ptr<UserModel> UserModel::Parse(const std::string& json) {
  auto user = FromJson<UserModel>(json);
  if (!user) throw BadFormat("there is no profile in the text");
  KeepInBounds(*user);
  NameQuestions(*user);
  return user;
}

std::string UserModel::ToJson() const { return ToJsonText(*this); }

// An id stored in the preferences goes before the device's own. The default constructor of
// UserModel comes through here, so creating a record that way reads the preferences and the
// device's settings.
std::string UserModel::GetUniqueId() {
  auto device = DeviceUniqueIdentifier();
  return Preferences::Has(UniqueIdKey) ? Preferences::GetText(UniqueIdKey) : device;
}

std::string UserModel::DeviceUniqueIdentifier() {
  // Stays empty if the guarded read fails, and then counts as too short below.
  std::string id;
  Guarded("android_id", [&] { id = SecureSettings::Instance().Read("android_id"); });
  // The length is taken without surrounding blanks: four characters fall back to the id in
  // AppInfo, five are enough.
  return Trim(id).size() < ShortestAndroidId ? AppInfo::facts.deviceId : id;
}

// A missing key means none, which keeps it apart from a stored level 0.
std::optional<int> UserModel::LastUnlockedProdigy() {
  return Preferences::Has(ProdigyKey) ? std::optional(Preferences::GetInt(ProdigyKey)) : std::nullopt;
}
void UserModel::SetLastUnlockedProdigy(std::optional<int> level) {
  if (level) Preferences::SetInt(ProdigyKey, *level);
  else Preferences::Delete(ProdigyKey);
}

// The text must begin with the whole UserId, because ToLogText cuts off exactly that many
// characters to put the short id in their place.
std::string UserModel::ToString() const {
  auto text = UserId + ":" +
              Format(" Coins({0}) Hints({1}) Skips({2}) LuckyWheels({3}) Level({4}) Opened({5})", Coin, Hint, Skip,
                     LuckyWheel, LevelIndex, OpenedLevel);
  text += Format(" Passed({0}) Skipped({1})", PassedLevels.Count(), SkippedLevels.Count());
  text += Format("\nDaily: ({0}){1}\n", LastDailyReward, LastRewardTime);
  for (auto& chapter : BonusProgress)
    if (chapter.OpenedLevel >= 0) text += Format(" {0}({1})", chapter.Chapter, chapter.OpenedLevel);
  return text;
}

std::string UserModel::ToLogText() const {
  return Utility::StringExtensions::ShortId(UserId) + ToString().substr(UserId.size());
}

// Earlier versions.

bool BonusProfile::TryGetProgress(BonusCategory category, int& level) const {
  // Pointers to members let one lookup serve all categories. The map is built at the first call
  // and shared by all records.
  static const std::map<BonusCategory, int BonusProfile::*> fields{
      {BonusCategory::Movie, &BonusProfile::OpenedMovieTriviaLevel},
      {BonusCategory::Logo, &BonusProfile::OpenedLogoTriviaLevel},
      {BonusCategory::City, &BonusProfile::OpenedCityTriviaLevel},
      {BonusCategory::Band, &BonusProfile::OpenedBandTriviaLevel},
      {BonusCategory::Movie2, &BonusProfile::OpenedMovie2TriviaLevel},
      {BonusCategory::Movie3, &BonusProfile::OpenedMovie3TriviaLevel},
      {BonusCategory::Logo2, &BonusProfile::OpenedLogo2TriviaLevel},
      {BonusCategory::BlackFriday, &BonusProfile::OpenedBlackFridayTriviaLevel},
      {BonusCategory::SpotOdd, &BonusProfile::OpenedSpotOddTriviaLevel},
      {BonusCategory::FillInTheBlanks, &BonusProfile::OpenedFillInTheBlanksTriviaLevel}};
  auto found = fields.find(category);
  // Level is written in either case: an unknown category gives -1, the same as one that was not
  // opened, and both return false.
  level = found == fields.end() ? -1 : this->*found->second;
  return level >= 0;
}

// Passing the old id on avoids the default constructor and its lookup of a device id.
// DynamicNoHintStreak keeps its starting value, since the old record has no such field.
UserModel::UserModel(const UserProfile& old, const BonusProfile* oldBonus) : UserModel(old.UserId) {
  Coin = old.Coin, Hint = old.Hint, Skip = old.Skip, LevelIndex = old.LevelIndex, OpenedLevel = old.OpenedLevel;
  // The old profile has no fields for the lucky wheel and the daily reward; their values come from
  // keys of their own in the preferences.
  LuckyWheel = Preferences::GetInt(LuckyWheelKey);
  LastRewardTime = Preferences::GetText(RewardTimeKey);
  LastDailyReward = Preferences::GetInt(DailyRewardKey);
  PassedLevels = old.PassedLevels, SkippedLevels = old.SkippedLevels;
  using enum BonusCategory;
  int level = 0;
  // This order is the order of the chapters in BonusProgress. Categories without progress add no
  // entry, and without an old bonus record the list stays empty.
  for (auto category :
       {Movie, Movie2, Movie3, BonusCategory::Logo, Logo2, City, Band, BlackFriday, SpotOdd, FillInTheBlanks})
    if (oldBonus && oldBonus->TryGetProgress(category, level)) BonusProgress.push_back({category, level});
  KeepInBounds(*this);
  NameQuestions(*this);
}

// The observable form.

const UserModel& ReactiveUser::Current() const {
  // The explicit empty id picks the constructor that looks nothing up, so asking before the first
  // Initialize doesn't touch the preferences.
  static const UserModel nobody("");
  return UserProfile ? *UserProfile : nobody;
}

void ReactiveUser::Initialize(std::shared_ptr<UserModel> newUser) {
  if (!newUser) newUser = std::make_shared<UserModel>();
  // From the second call on the held object stays the same one and only its fields change, so
  // pointers to UserProfile remain good.
  if (UserProfile) {
    LogOf(*this).Info("New User: " + newUser->ToLogText());
    return Refresh(MergeUser(*newUser));
  }
  // The caller's object itself is held, not a copy. It must be in place before the loop, because
  // the callbacks write to it and log it.
  UserProfile = newUser;
  Bind();
  for (auto& key : keys)
    InitParam(key.name, key.get(*newUser), [this, &key](const Value& value) {
      int coins = UserProfile->Coin, opened = UserProfile->OpenedLevel;
      key.set(*UserProfile, value);
      if (UserProfile->Coin != coins) OnCoinUpdate.RaiseGuarded(UserProfile->Coin);
      if (UserProfile->OpenedLevel != opened) OnOpenedLevelUpdate.RaiseGuarded(UserProfile->OpenedLevel);
    });
  LogOf(*this).Info(UserProfile->ToLogText());
}

void ReactiveUser::InitParam(const std::string& paramName, const Value& value,
                             std::function<void(const Value&)> setCallback) {
  // The value is set before the subscription exists, so the subscription's own first call finds it
  // there.
  Set(paramName, value);
  // It listens to itself: as its own owner it would never end.
  Subscribe(paramName, NoOwner, [this, setCallback](bool initial, const Value& next) {
    // The first call brings the value just read from the profile, so it isn't written back. Later
    // ones are written before OnUserUpdate is raised, so its listeners find the new value in
    // UserProfile.
    if (!initial) {
      setCallback(next);
      LogOf(*this).Info(UserProfile->ToLogText());
    }
    OnUserUpdate.RaiseGuarded();
  });
}

void ReactiveUser::Refresh(const UserModel& newProfile) {
  // Keys change one after another, so a listener called midway can see new values of earlier keys
  // beside old values of later ones.
  for (auto& key : keys) Set(key.name, key.get(newProfile));
}

namespace {

// The first record of each level slot.
std::map<int, const Level*> BySlot(const List<Level>& levels) {
  // The map points into the given list, which must outlive it and stay unchanged. Emplace ignores
  // a slot that is already there, which is how the first record wins.
  std::map<int, const Level*> slots;
  for (auto& level : levels) slots.emplace(level.LN, &level);
  return slots;
}

// Every slot below the opened level ends in exactly one list; what was played of the others is kept.
void MergeLevels(const UserModel& local, const UserModel& cloud, UserModel& merged) {
  auto passed = BySlot(local.PassedLevels), skipped = BySlot(local.SkippedLevels);
  // Merge moves over only the slots that are still missing, so a local record goes before the
  // cloud's for the same slot.
  passed.merge(BySlot(cloud.PassedLevels));
  skipped.merge(BySlot(cloud.SkippedLevels));
  // Passed goes before skipped, and a slot unknown to both becomes a skipped record without a
  // question. With slots 1 and 2 passed here, 2 skipped in the cloud and level 4 opened, 1 and 2
  // end as passed and 3 as skipped. OpenedLevel must already be merged.
  for (int slot = 1; slot < merged.OpenedLevel; ++slot) {
    if (auto found = passed.find(slot); found != passed.end()) merged.PassedLevels.push_back(*found->second);
    else if (auto other = skipped.find(slot); other != skipped.end()) merged.SkippedLevels.push_back(*other->second);
    else merged.SkippedLevels.push_back({slot, 0});
  }
  // The last level of all stays opened after it was passed.
  for (auto& [slot, level] : passed)
    if (slot >= merged.OpenedLevel) merged.PassedLevels.push_back(*level);
  // The test against passed keeps a slot from ending in both lists.
  for (auto& [slot, level] : skipped)
    if (slot >= merged.OpenedLevel && !passed.contains(slot)) merged.SkippedLevels.push_back(*level);
}

List<BonusChapter> MergeChapters(const List<BonusChapter>& local, const List<BonusChapter>& cloud) {
  OrderedMap<std::string, BonusChapter> merged;
  for (auto chapters : {&cloud, &local})
    for (auto& chapter : *chapters) {
      // The first record of a name is stored whole, the cloud's before the local one; after that
      // only its level can rise. Cloud 3 and local 5 give 5. Two records of one name within a list
      // join the same way.
      auto known = merged.Find(chapter.Chapter);
      if (!known) merged.Set(chapter.Chapter, chapter);
      else known->OpenedLevel = std::max(known->OpenedLevel, chapter.OpenedLevel);
    }
  List<BonusChapter> result;
  for (auto& [name, chapter] : merged) result.push_back(chapter);
  return result;
}

// A cloud time that can't be read never wins, and a local one that can't be read loses to any that
// can. Equal times count as the cloud's.
bool IsCloudRewardNewer(const UserModel& local, const UserModel& cloud) {
  Date localTime, cloudTime;
  if (!Utility::DateTimeExt::TryParseDateTime(cloud.LastRewardTime, cloudTime)) return false;
  return !Utility::DateTimeExt::TryParseDateTime(local.LastRewardTime, localTime) || cloudTime >= localTime;
}

// A present taken before the copy came does not end the row of days that was under way.
int MergeRewardDays(const UserModel& newer, const UserModel& older) {
  Date newerTime, olderTime;
  // Both times must be readable, at most one whole day apart, and the older row unfinished. Then
  // day 1 taken today after day 4 yesterday stays at 4; with a longer gap the newer record's 1
  // stands.
  bool isRowUnderWay = Utility::DateTimeExt::TryParseDateTime(newer.LastRewardTime, newerTime) &&
                       Utility::DateTimeExt::TryParseDateTime(older.LastRewardTime, olderTime) &&
                       older.LastDailyReward < AllDaysGranted && (newerTime - olderTime).Days() <= 1;
  return isRowUnderWay ? std::max(newer.LastDailyReward, older.LastDailyReward) : newer.LastDailyReward;
}

}  // namespace

UserModel ReactiveUser::MergeUser(const UserModel& cloud) const {
  if (!UserProfile) return cloud;
  auto& local = *UserProfile;
  // The id comes from GetUniqueId and not from either side. The lists start empty, as MergeLevels
  // needs, for it only appends.
  UserModel merged;
  for (auto count :
       {&UserModel::Coin, &UserModel::Hint, &UserModel::Skip, &UserModel::LuckyWheel, &UserModel::OpenedLevel})
    merged.*count = std::max(local.*count, cloud.*count);
  // Level index and streak are taken from the cloud even where the local ones are higher.
  merged.LevelIndex = cloud.LevelIndex;
  merged.DynamicNoHintStreak = cloud.DynamicNoHintStreak;
  bool isCloudNewer = IsCloudRewardNewer(local, cloud);
  merged.LastRewardTime = (isCloudNewer ? cloud : local).LastRewardTime;
  // Time and days must come from the same side first, so the newer record is always the first
  // argument.
  merged.LastDailyReward = isCloudNewer ? MergeRewardDays(cloud, local) : MergeRewardDays(local, cloud);
  MergeLevels(local, cloud, merged);
  // Gives a question to the records MergeLevels made up for unknown slots, as far as the order of
  // the first version reaches.
  NameQuestions(merged);
  merged.BonusProgress = MergeChapters(local.BonusProgress, cloud.BonusProgress);
  return merged;
}

}  // namespace Core::Models
