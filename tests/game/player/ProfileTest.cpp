/*
 * Follows the player's profile through its life: the text it is stored as, the merging of two
 * copies, the cloud, files of earlier versions, and phones that stop at a bad moment. Game::Run
 * plays one start of the game in its own process; later runs of a test find what earlier ones
 * stored. Whatever a start should meet, such as a broken text or a slow cloud, is set up before
 * Game::Begin, and Game::ReachMap then leads to the map. ProgressTest does without all that and
 * starts inventory and profile directly, offline.
 */
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "engine/app/App.hpp"
#include "engine/app/AppInfo.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Preferences.hpp"
#include "game/config/Chapters.hpp"
#include "game/config/LevelOrder.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/FileUtilities.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/MainScreenController.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/player/Tolvink.hpp"
#include "game/ui/UIManager.hpp"
#include "services/StandInData.hpp"
#include "services/android/SecureSettings.hpp"
#include "services/network/Reachability.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/Solution.hpp"

using namespace Core;
using namespace Core::Managers;
using PellucorGames::TolvinkModule::Tolvink;

namespace {

constexpr const char* SavedKey = "PlayerPrefSavedUser";

Ref<ProfileManager> Profile() { return ProfileManager::Instance(); }
List<int> Slots(const List<Level>& levels) {
  List<int> slots;
  for (auto& level : levels) slots.push_back(level.LN);
  return slots;
}

// A phone keeps its id when the game is installed anew.
void StartOnPhone(bool isNew) {
  // The fixed id is what lets a new installation find its copy in the cloud again. Deleting the
  // preferences stands for installing anew, and has to come before Begin, which reads them.
  SecureSettings::Instance().values["android_id"] = "phone-one";
  if (isNew) Preferences::DeleteAll();
  Game::Begin();
}

UserModel Merged(const UserModel& local, const UserModel& cloud) {
  // The merge is done by the reactive model, which has to hold the local side first; the cloud's
  // side is handed in.
  auto user = PellucorGames::WexmoorCore::MakeModel<ReactiveUser>();
  user->Initialize(std::make_shared<UserModel>(local));
  return user->MergeUser(cloud);
}

TEST(UserModel, TheTextHasFixedMembers) {
  UserModel user("me");
  // The third member, 9, is missing in the text below: it is not stored.
  user.PassedLevels = {{3, 7, 9, "7"}};
  user.BonusProgress = {{BonusCategory::Movie3, 2}, {BonusCategory::City, -1}};
  EXPECT_EQ(
      user.ToJson(),
      R"({"UserId":"me","Coin":50,"Hint":0,"Skip":0,"LuckyWheel":0,"LevelIndex":1,"OpenedLevel":1,"DynamicNoHintStreak":0,)"
      R"("LastRewardTime":"","LastDailyReward":0,"PassedLevels":[{"LN":3,"LQ":7,"Question":"7"}],"SkippedLevels":[],)"
      R"("BonusProgress":[{"Chapter":"Movie3","OpenedLevel":2},{"Chapter":"City","OpenedLevel":-1}]})");
  // Chapters at -1 are not opened yet and are left out here, though the stored text has them.
  EXPECT_EQ(
      user.ToString(),
      "me: Coins(50) Hints(0) Skips(0) LuckyWheels(0) Level(1) Opened(1) Passed(1) Skipped(0)\nDaily: (0)\n Movie3(2)");
  // A number far too high is cut to 100000, and unknown members are skipped. A null counts as not
  // given, but a wrong type or shape is refused as a whole.
  EXPECT_EQ(UserModel::Parse(R"({"OpenedLevel":2147483647,"Else":[1]})")->OpenedLevel, 100000);
  EXPECT_EQ(UserModel::Parse(R"({"Coin":7,"LastRewardTime":null,"PassedLevels":null,"BonusProgress":null})")->Coin, 7);
  for (auto bad : {"", "null", "[]", "{", R"({"Coin":"x"})", R"({"PassedLevels":{}})"})
    EXPECT_THROW(UserModel::Parse(bad), BadFormat) << bad;
}

TEST(UserModel, MergingNeverLosesProgress) {
  UserModel local("a"), cloud("b");
  local.Coin = 10, cloud.Coin = 300, local.Hint = 4;
  local.OpenedLevel = 4, cloud.OpenedLevel = 6, cloud.LevelIndex = 2;
  // Level 2 was skipped here and passed in the cloud, level 3 the other way round: passed wins
  // both times.
  local.PassedLevels = {{1, 11}, {3, 33}}, local.SkippedLevels = {{2, 22}};
  cloud.PassedLevels = {{2, 220}, {6, 66}}, cloud.SkippedLevels = {{3, 330}, {4, 44}};
  local.BonusProgress = {{BonusCategory::Movie, 5}, {BonusCategory::City, 1}};
  cloud.BonusProgress = {{BonusCategory::Logo, 3}, {BonusCategory::Movie, 2}};
  local.LastRewardTime = "2026-01-02T00:00:00.0000000Z", local.LastDailyReward = 3;
  cloud.LastRewardTime = "", cloud.LastDailyReward = 5;
  auto merged = Merged(local, cloud);
  EXPECT_EQ(merged.Coin, 300);
  EXPECT_EQ(merged.Hint, 4);
  EXPECT_EQ(merged.OpenedLevel, 6);
  EXPECT_EQ(merged.LevelIndex, 2);
  EXPECT_EQ(Slots(merged.PassedLevels), (List<int>{1, 2, 3, 6}));
  // Level 4 was skipped in the cloud. Level 5 is in no list, but lies below the opened level 6, so
  // it is taken as skipped and leaves no gap.
  EXPECT_EQ(Slots(merged.SkippedLevels), (List<int>{4, 5}));
  // The question comes from the side that passed the level, 33, not from the one that skipped it,
  // 330.
  EXPECT_EQ(merged.PassedLevels[2].LQ, 33);
  EXPECT_EQ(merged.BonusProgress.Count(), 3);
  EXPECT_EQ(merged.BonusProgress[1].OpenedLevel, 5);
  // The day of the reward belongs to its date, so the cloud's higher 5 does not count without one.
  // With equal dates the higher day wins.
  EXPECT_EQ(merged.LastDailyReward, 3);
  cloud.LastRewardTime = local.LastRewardTime;
  EXPECT_EQ(Merged(local, cloud).LastDailyReward, 5);
  cloud.LastRewardTime = "2026-01-01T00:00:00.0000000Z";
  EXPECT_EQ(Merged(local, cloud).LastDailyReward, 5) << "the row of yesterday goes on";
  // Three days lie between the two dates, so the cloud's row is broken and the local day stays.
  cloud.LastRewardTime = "2025-12-30T00:00:00.0000000Z";
  EXPECT_EQ(Merged(local, cloud).LastDailyReward, 3);
}

TEST(ReactiveUser, TellsOfChangesOnly) {
  auto user = PellucorGames::WexmoorCore::MakeModel<ReactiveUser>();
  int updates = 0, coins = 0;
  user->OnUserUpdate.Add(NoOwner, [&] { ++updates; });
  user->OnCoinUpdate.Add(NoOwner, [&](int count) { coins = count; });
  user->Initialize(nullptr);
  // As many updates as the stored text has members.
  EXPECT_EQ(std::exchange(updates, 0), 13);
  // 50 is what a new user has, so nothing changes and nobody is told.
  user->Set("Coin", 50);
  EXPECT_EQ(updates, 0);
  user->Set("Coin", 60);
  EXPECT_EQ(updates, 1);
  EXPECT_EQ(coins, 60);
  // Lists are compared by identity, not by content: the same shared list is silent the second
  // time, while a new one with equal levels counts as a change.
  auto list = Models::Share(List<Level>{{1, 2}});
  user->Set("PassedLevels", list);
  user->Set("PassedLevels", list);
  EXPECT_EQ(updates, 2);
  user->Set("PassedLevels", Models::Share(List<Level>{{1, 2}}));
  EXPECT_EQ(updates, 3);
  EXPECT_EQ(user->UserProfile->PassedLevels.Count(), 1);
}

TEST(Profile, WhatCannotBeKeptIsRefused) {
  EXPECT_TRUE(Game::Run([] {
    StartOnPhone(false);
    EXPECT_GE(Game::ReachMap(), 0);
    auto& profile = *ProfileManager::Instance();
    int coins = profile.Get<int>("Coin"), index = profile.Get<int>("LevelIndex");
    // Coins may not be set directly; they go through AddCoin and the inventory. The other two fail
    // by a wrong type and a misspelt name. All three leave the profile as it was and an error in
    // the log.
    profile.Set("Coin", coins + 500);
    profile.Set("LevelIndex", 2.5f);
    profile.Set("LevelIndx", 3);
    EXPECT_EQ(profile.Get<int>("Coin"), coins);
    EXPECT_EQ(profile.Get<int>("LevelIndex"), index);
    std::string told;
    for (auto& line : Log::Lines())
      if (line.severity == Severity::Error) told += line.text + "\n";
    for (auto mistake : {"Coin is not set", "LevelIndex is not set", "LevelIndx is not set"})
      EXPECT_NE(told.find(mistake), std::string::npos) << told;
  }));
}

// A phone that stops right after the import would otherwise never ask for its copy again, and push over it.
void CheckWhatIsStoredWithTheImport() {
  // Stops as soon as the mark of the import is stored and reads the profile at that very moment.
  // Both have to arrive together; 75 is the 50 of a new user and the 25 added in the first run.
  EXPECT_TRUE(Game::PlayUntil([] { return Preferences::GetInt("PlayerPrefIsNewCloudCacheImported") == 1; }));
  EXPECT_EQ(UserModel::Parse(Preferences::GetText(SavedKey))->Coin, 75);
}

// Two devices, one of them lost: everything comes back from the cloud.
TEST(Profile, TheCloudBringsProgressBack) {
  EXPECT_TRUE(Game::Run([] {
    StartOnPhone(false);
    EXPECT_GE(Game::ReachMap(), 0);
    Profile()->AddCoin(25);
    Profile()->SaveLevelProgress(1, "0042", true);
    Profile()->Set("OpenedLevel", 2);
    Engine::Step(2);
    // Losing the focus is what sends the copy to the cloud; the steps after it give it time to get
    // there.
    App::SetFocus(false);
    Engine::Step(10);
  }));
  // The installation is new; the cloud is not.
  EXPECT_TRUE(Game::Run([] {
    StartOnPhone(true);
    CheckWhatIsStoredWithTheImport();
    EXPECT_GE(Game::ReachMap(), 0);
    EXPECT_EQ(Profile()->CurrentUser().Coin, 75);
    // The inventory has its own count of the coins and must be brought up to the imported number
    // as well.
    EXPECT_EQ(Tolvink::GetOwnedQuantity("it-vornpoint"), 75);
    EXPECT_EQ(Profile()->CurrentUser().OpenedLevel, 2);
    EXPECT_EQ(Profile()->CurrentUser().PassedLevels[0].LQ, 42);
  }));
  // An answer that comes after the limit is taken over when the player next returns to the map.
  EXPECT_TRUE(Game::Run([] {
    // The slow answer misses the limit, so the game starts with a new profile and its 50 coins.
    StandIn::SetModes("Firestore=Slow");
    StartOnPhone(true);
    EXPECT_GE(Game::ReachMap(), 0);
    EXPECT_EQ(Profile()->CurrentUser().Coin, 50);
    App::SetFocus(false);  // must not push the new profile over the copy
    Engine::Step(5);
    App::SetFocus(true);
    // Long enough for the answer to arrive. It waits until the return to the map and is not taken
    // over before.
    Engine::Run(10);
    Core::UI::UIManager::Instance()->ReturnToMap();
    CheckWhatIsStoredWithTheImport();
    EXPECT_EQ(Tolvink::GetOwnedQuantity("it-vornpoint"), 75);
  }));
  // The phone's own backup brought back a profile that had its copy already, but is older.
  EXPECT_TRUE(Game::Run([] {
    // The run before has left the mark of the import, so the mark alone would say that there is
    // nothing to fetch. The older text must still not hide level 2.
    Preferences::SetText(SavedKey, UserModel("phone-one").ToJson());
    StartOnPhone(false);
    EXPECT_GE(Game::ReachMap(), 0);
    EXPECT_EQ(Profile()->CurrentUser().OpenedLevel, 2);
  }));
}

// Installed anew while the cloud is slow: the first level is played meanwhile, and then all is as it was.
TEST(Profile, ALateCopyTakesThePlayerWhereHeWas) {
  static constexpr int Opened = 40;
  EXPECT_TRUE(Game::Run([] {
    StartOnPhone(false);
    EXPECT_GE(Game::ReachMap(), 0);
    List<Level> passed;
    // Levels 1 to 39 are passed, so that 40 is the one open.
    for (int level = 1; level < Opened; ++level)
      passed.push_back(Level::Played(level, LevelOrder::Questions()[level - 1]));
    Profile()->Set("PassedLevels", passed);
    Profile()->Set("OpenedLevel", Opened);
    Profile()->Set("LevelIndex", Opened);
    Profile()->Set("LastDailyReward", 5);
    Engine::Step(2);
    App::SetFocus(false);
    Engine::Step(10);
  }));
  EXPECT_TRUE(Game::Run([] {
    // A day and an hour later the next daily reward is due. It continues the row of 5 if the copy
    // has been taken over by then.
    Date::SetUtcNow(Date::UtcNow() + TimeSpan{25 * TimeSpan::PerHour});
    StandIn::SetModes("Firestore=Slow");
    StartOnPhone(true);
    // Answers whatever is asked at the first start, for at most 20 seconds, until the first level
    // opens.
    for (int i = 0; i < 40 && !Game::IsInLevel(); ++i) Game::AnswerQuestions(), Engine::Run(0.5f);
    LevelGame::AwaitLevel(1);
    Engine::Run(10);
    PlaySolution(LevelManager::CurrentQuestionId);
    LevelGame::Await([] { return LevelGame::IsOpen(GuiState::Win); });
    // The late copy is taken over here, and the daily bonus must already reckon with it: claiming
    // gives day 6, not day 1.
    UI::UIManager::Instance()->ReturnToMap();
    Engine::Run(1);
    ASSERT_TRUE(LevelGame::IsOpen(GuiState::DailyBonus));
    finger.Tap("ClaimButton");
    Engine::Run(3);
    EXPECT_EQ(Profile()->Get<int>("LastDailyReward"), 6);
    EXPECT_EQ(Profile()->Get<int>("OpenedLevel"), Opened);
    EXPECT_EQ(Profile()->Get<int>("LevelIndex"), Opened);
    Ref<UI::MapButtonController> button;
    EXPECT_TRUE(UI::UIManager::Instance()->Map->TryGetButton(Opened, button)) << "the map has not gone there";
    EXPECT_EQ(Tolvink::GetOwnedQuantity("it-meta-token"), Opened - 2) << "the village is not in the copy";
  }));
}

// The first version had another order and remembered only numbers; a later one lacked three levels of today, and its
// player had solved all.
TEST(Profile, AnUpdateBringsNewLevelsAndNoOldOnes) {
  auto &order = LevelOrder::Questions(), &before = LevelOrder::OfFirstVersion();
  UserModel beginner, master;
  for (int slot = 1; slot <= 60; ++slot)
    beginner.PassedLevels.push_back({slot, Level::Played(slot, before[slot - 1]).LQ});
  beginner.OpenedLevel = beginner.LevelIndex = 61;
  // Slots are counted on without gaps although three questions are left out, as that version did
  // not know them.
  for (int i = 0, slot = 1; i < order.Count(); ++i)
    if (i != 2 && i != 8 && i != 30) master.PassedLevels.push_back(Level::Played(slot++, order[i]));
  // Set to the last passed level, not the one after it, because there was none left. The game must
  // move on to passed + 1 by itself.
  master.OpenedLevel = master.LevelIndex = master.PassedLevels.Count();
  for (auto& user : {beginner, master})
    EXPECT_TRUE(Game::Run([&] {
      Preferences::SetText(SavedKey, user.ToJson());
      Game::Begin();
      ASSERT_GE(Game::ReachMap(), 0);
      Engine::Run(1);
      int passed = user.PassedLevels.Count();
      EXPECT_EQ(Profile()->Get<int>("OpenedLevel"), passed + 1);
      finger.Tap("MainScreen/Root/Play");
      Engine::Run(0.5f);
      EXPECT_EQ(LevelManager::CurrentLevelNo, passed + 1);
      std::set<std::string> played(before.begin(), before.begin() + 60);
      // Of the three new questions the first, at index 2, has to come next; the other two may pass
      // as played, since the search below stops before them.
      if (passed > 60) played = {order.begin(), order.end()}, played.erase(order[2]);
      auto next = std::find_if(order.begin(), order.end(), [&](auto& question) { return !played.contains(question); });
      EXPECT_EQ(LevelManager::CurrentQuestionId, *next);
      // A set drops repeats, so the road must lead through as many different questions as today's
      // order has.
      EXPECT_EQ(std::set<std::string>(Profile()->Road().begin(), Profile()->Road().end()).size(), order.size());
    }));
}

// Home button, and the phone ends the game: no frame follows.
TEST(Profile, LeavingByTheHomeButtonIsEnoughForTheCloud) {
  EXPECT_TRUE(Game::Run([] {
    StartOnPhone(false);
    EXPECT_GE(Game::ReachMap(), 0);
    Profile()->AddCoin(400);
    App::SetFocus(false);
    // Ends the process at once, without another step. The copy must therefore have been handed
    // over within SetFocus itself.
    std::_Exit(0);
  }));
  EXPECT_TRUE(Game::Run([] {
    StartOnPhone(true);
    EXPECT_GE(Game::ReachMap(), 0);
    EXPECT_GE(Profile()->CurrentUser().Coin, 450);
  }));
}

TEST(Profile, ALostTextCostsNoCoins) {
  EXPECT_TRUE(Game::Run([] {
    // Offline, so that the cloud cannot make up for the lost text.
    Network::forcedReachability = Reachability::NotReachable;
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    Profile()->AddCoin(450);
    Profile()->Set("OpenedLevel", 3);
    Engine::Step(2);
    // A change of its own after the first was saved: the previous copy now has level 3 but not
    // this hint.
    Profile()->AddHint(1);
    Engine::Step(2);
  }));
  // With one text broken, the previous copy gives level 3 back. With both broken, the level is
  // lost, but coins and hints still come from the inventory, which is stored apart.
  for (bool isAllLost : {false, true})
    EXPECT_TRUE(Game::Run([isAllLost] {
      Network::forcedReachability = Reachability::NotReachable;
      Preferences::SetText(SavedKey, "{ broken");
      if (isAllLost) Preferences::SetText("PlayerPrefSavedUser_previous", "{ broken");
      Game::Begin();
      EXPECT_GE(Game::ReachMap(), 0);
      EXPECT_GE(Profile()->CurrentUser().Coin, 500);  // and what the day gives
      EXPECT_GE(Profile()->CurrentUser().Hint, 1);    // the copy is older than it
      EXPECT_EQ(Tolvink::GetOwnedQuantity("it-vornpoint"), Profile()->CurrentUser().Coin);
      EXPECT_EQ(Profile()->CurrentUser().OpenedLevel, isAllLost ? 1 : 3);
    }));
}

TEST(Profile, DamagedAndHostileCopiesDoNoHarm) {
  std::string id;
  // Leaves 50 + 50 = 100 coins in the cloud for the next run.
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    Profile()->AddCoin(50);
    Engine::Step(2);
    App::SetFocus(false);
    Engine::Step(10);
  }));
  // The local text is broken: the cloud helps, and the text is kept.
  EXPECT_TRUE(Game::Run([] {
    Preferences::SetText(SavedKey, "{ broken");
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    EXPECT_EQ(Profile()->CurrentUser().Coin, 100);
    // The text that could not be read is put aside under another key instead of being overwritten.
    EXPECT_EQ(Preferences::GetText("PlayerPrefSavedUser_damaged"), "{ broken");
  }));
  // Broken text, a list where an object belongs, and valid JSON with absurd numbers. None may stop
  // the game from reaching the map or take away the 50 coins of a new user.
  for (std::string text :
       {"{ broken", "[]", R"({"OpenedLevel":2147483647,"Coin":-5,"PassedLevels":[{"LN":-7,"LQ":1}]})"})
    EXPECT_TRUE(Game::Run([&text] {
      // Without local data the game asks the cloud, where the text is laid under this phone's own
      // id.
      Preferences::DeleteAll();
      StandInData::WriteTexts("Documents/Users/" + Files::SafeName(UserModel::GetUniqueId()), {{"User", text}});
      Game::Begin();
      EXPECT_GE(Game::ReachMap(), 0) << text;
      EXPECT_EQ(Profile()->CurrentUser().Coin, 50);
    }));
}

TEST(Profile, FilesOfEarlierVersionsAreTakenOverOnce) {
  using namespace Core::Utility::FileUtilities;
  EXPECT_TRUE(Game::Run([] {
    SerializeObjectToFile(
        R"({"UserId":"old","Coin":7,"LevelIndex":3,"OpenedLevel":4,"PassedLevels":[{"LN":1,"LQ":5}]})",
        "UserProfileFile.dat");
    SerializeObjectToFile(R"({"OpenedLogo2TriviaLevel":4})", "BonusProfileFile.dat");
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    // The old profile is taken as it is and not merged with a new one, or the 50 coins would win
    // over the 7.
    EXPECT_EQ(Profile()->CurrentUser().Coin, 7);
    EXPECT_EQ(Profile()->GetBonusProgress("Logo2"), 4);
    EXPECT_EQ(Profile()->CurrentUser().BonusProgress.Count(), 1);
    // The files go once their content is in the new profile, so they cannot replace later
    // progress.
    EXPECT_FALSE(IsFileExist("UserProfileFile.dat") || IsFileExist("BonusProfileFile.dat"));
  }));
  EXPECT_TRUE(Game::Run([] {
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    // Now read from the preferences alone, as the files are gone.
    EXPECT_EQ(Profile()->CurrentUser().UserId, "old");
  }));
}
TEST(Profile, AnUnreadableOldFileStays) {
  using namespace Core::Utility::FileUtilities;
  EXPECT_TRUE(Game::Run([] {
    SaveFile("rubbish", "UserProfileFile.dat");
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    // The player starts anew, but the file is not deleted, since nothing was taken from it.
    EXPECT_EQ(Profile()->CurrentUser().Coin, 50);
    EXPECT_TRUE(IsFileExist("UserProfileFile.dat"));
  }));
}

TEST(Profile, AnOldFileStaysUntilTheNewProfileIsStored) {
  using namespace Core::Utility::FileUtilities;
  EXPECT_TRUE(Game::Run([] {
    // The folder made below has the name of the file that the preferences are first written to,
    // with this process's number in it, so saving fails.
    SerializeObjectToFile(R"({"Coin":7,"PassedLevels":null})", "UserProfileFile.dat");
    // Nothing can be written where this stands.
    std::filesystem::create_directory(AppInfo::facts.dataFolder + "/preferences.json." + std::to_string(getpid()) +
                                      ".new");
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    EXPECT_EQ(Profile()->CurrentUser().Coin, 7);
    // The old text has no id, and the profile gets one nevertheless.
    EXPECT_FALSE(Profile()->UniqueId().empty());
    // The new profile exists in memory alone, so the file is still the one lasting copy.
    EXPECT_TRUE(IsFileExist("UserProfileFile.dat"));
  }));
}

// A player's phone may stop at any moment.
TEST(Profile, SurvivesBeingKilled) {
  // The highest count the child has reported as saved. It is carried from round to round, as each
  // child goes on with the data of the one before.
  int best = 50;
  for (int round = 0; round < 6; ++round) {
    // The child inherits whatever is still in the output buffers and could print it a second time.
    std::fflush(nullptr);
    int pipes[2];
    ASSERT_EQ(pipe(pipes), 0);
    pid_t child = fork();
    if (child == 0) {
      AppInfo::Read(TemporaryFolder() + "/data");
      Log::printed = static_cast<Severity>(3);
      Network::forcedReachability = Reachability::NotReachable;
      Game::Begin();
      Game::ReachMap();
      // Has no end of its own: the child is killed or leaves when it cannot write any more.
      for (int coins = Profile()->CurrentUser().Coin;; coins += 5) {
        Profile()->AddCoin(5);
        Engine::Step(2);
        Preferences::Save();
        // Reported after Save has returned, so each number in the pipe is one that must survive.
        int saved = coins + 5;
        if (write(pipes[1], &saved, sizeof saved) < 0) _exit(1);
      }
    }
    // The parent gives up its writing end; with it open, the last read would wait for ever instead
    // of seeing the end.
    close(pipes[1]);
    int saved = 0;
    // Reads 20 reports in the first round, 27 in the second and so on, and then waits a little
    // longer each time, so that the kill hits different moments of saving.
    for (int i = 0; i < 20 + round * 7 && read(pipes[0], &saved, sizeof saved) == sizeof saved; ++i) best = saved;
    usleep(static_cast<useconds_t>(300 * round));
    // Reports already in the pipe outlive the child. They are read to the end, so that best is its
    // last one.
    kill(child, SIGKILL);
    while (read(pipes[0], &saved, sizeof saved) == sizeof saved) best = saved;
    close(pipes[0]);
    waitpid(child, nullptr, 0);
    EXPECT_TRUE(Game::Run([best] {
      Network::forcedReachability = Reachability::NotReachable;
      Game::Begin();
      EXPECT_GE(Game::ReachMap(), 0);
      EXPECT_GE(Profile()->CurrentUser().Coin, best);
      // The child may have saved one more step of 5 and been killed before it could report it.
      EXPECT_LE(Profile()->CurrentUser().Coin, best + 5);
    }));
  }
}

struct ProgressTest : testing::Test {
  void SetUp() override {
    // The inventory starts before the profile, whose counts follow it. With nullptr there is no
    // stored user, so each test begins with a new one and 50 coins.
    AllowLog("No save file found");
    Network::forcedReachability = Reachability::NotReachable;
    Tolvink::Instance().Initialize();
    Profile()->Initialize(nullptr);
  }
};

TEST_F(ProgressTest, CountsFollowTheInventory) {
  EXPECT_TRUE(Profile()->IsReady());
  Profile()->AddHint(3);
  EXPECT_TRUE(Profile()->TryConsumeHint(2));
  // One hint is left and two are asked for: the call is refused as a whole and takes nothing.
  EXPECT_FALSE(Profile()->TryConsumeHint(2));
  EXPECT_EQ(Profile()->CurrentUser().Hint, 1);
  ExpectLog("Cannot add negative quantity");
  Profile()->AddCoin(-5);
  ExpectLog("Stars is not implemented.");
  EXPECT_FALSE(Profile()->CheckInventory("Stars", 1));
  // This item has no count in the profile, so adding it leaves the coins alone.
  Tolvink::AddItem("it-meta-token", 1);
  EXPECT_EQ(Profile()->CurrentUser().Coin, 50);
}

TEST_F(ProgressTest, ListsAreReadAndWrittenAsSuch) {
  Profile()->Set("PassedLevels", List<Level>{{4, 40}});
  EXPECT_EQ(Profile()->Get<List<Level>>("PassedLevels")[0].LQ, 40);
  Profile()->Set("BonusProgress", List<BonusChapter>{{BonusCategory::City, 2}});
  EXPECT_EQ(Profile()->GetBonusProgress("City"), 2);
}

// Half of a purchase is worse than a wrong number on the screen.
TEST_F(ProgressTest, AFaultyListenerTakesNothing) {
  ExpectLog("it fails");
  // Both listeners throw at a moment when a purchase is half done. The faults end in the log, the
  // payment still reports success and the hint arrives.
  ProfileManager::OnUserUpdate.Add(NoOwner, [] { throw Fault("it fails"); });
  Tolvink::ItemRemoved.Add(NoOwner, [] { throw Fault("it fails"); });
  EXPECT_TRUE(Profile()->TryConsumeCoin(50));
  Profile()->AddHint(1);
  EXPECT_EQ(Tolvink::GetOwnedQuantity("it-hint"), 1);
}

TEST(Profile, NobodyIsThereBeforeTheStart) {
  // A profile that was not initialized answers with a default user, so early callers need no
  // check.
  EXPECT_EQ(Profile()->CurrentUser().UserId, "");
  EXPECT_EQ(Profile()->CurrentUser().Coin, 50);
}

TEST_F(ProgressTest, LevelsAreRecordedOnce) {
  Profile()->SaveLevelProgress(7, "0042", false);
  EXPECT_EQ(Slots(Profile()->CurrentUser().SkippedLevels), (List<int>{7}));
  // "0042" and "42" are the same question. Passing it moves the level from the skipped to the
  // passed ones; doing so again, or skipping it later, changes nothing.
  Profile()->SaveLevelProgress(7, "42", true);
  Profile()->SaveLevelProgress(7, "42", true);
  Profile()->SaveLevelProgress(7, "42", false);
  EXPECT_EQ(Slots(Profile()->CurrentUser().PassedLevels), (List<int>{7}));
  EXPECT_TRUE(Profile()->CurrentUser().SkippedLevels.empty());
  Profile()->SaveBonusProgress(BonusCategory::City, 3);
  // A lower level does not undo the 3, and a chapter that was not begun gives -1.
  Profile()->SaveBonusProgress(BonusCategory::City, 2);
  EXPECT_EQ(Profile()->GetBonusProgress("City"), 3);
  EXPECT_EQ(Profile()->GetBonusProgress("Band"), -1);
}

TEST_F(ProgressTest, HardQuestionsComeAfterAStreak) {
  auto levels = RemoteConfigManager::LevelConfig();
  auto remote = RemoteConfigManager::AdmostConfig();
  levels->AvailableQuestionSpace = {"007", "8", "9", "50"};
  levels->levels = "007,8,9", levels->hardLevels = "50";
  bool isHard = false;
  // Level 9 lies beyond the three in the list and still gets a question.
  EXPECT_EQ(Profile()->GetQuestionIdForLevel(9, isHard), "9");
  remote->dynamicLevelOrder = true, remote->dynamicLevelFrequency = 2;
  EXPECT_EQ(Profile()->GetQuestionIdForLevel(1, isHard), "007");
  Profile()->SaveLevelProgress(1, "007", true);
  // A passed level keeps the question it was played with.
  EXPECT_EQ(Profile()->GetQuestionIdForLevel(1, isHard), "007");
  EXPECT_EQ(Profile()->GetQuestionIdForLevel(2, isHard), "8");
  // Two calls bring the streak to the frequency of 2, so the next question comes from the hard
  // ones.
  Profile()->UpdateDynamicNoHintStreak(false, false);
  Profile()->UpdateDynamicNoHintStreak(false, false);
  EXPECT_EQ(Profile()->GetQuestionIdForLevel(2, isHard), "50");
  EXPECT_TRUE(isHard);
  Profile()->SaveLevelProgress(2, "50", true);
  // A hard level starts the streak anew.
  Profile()->UpdateDynamicNoHintStreak(false, isHard);
  EXPECT_EQ(Profile()->Get<int>("DynamicNoHintStreak"), 0);
  // The hard question took the place of 8, which was not played and so comes now.
  EXPECT_EQ(Profile()->GetQuestionIdForLevel(3, isHard), "8");
  EXPECT_FALSE(isHard);
}

TEST_F(ProgressTest, TheDynamicOrderRepeatsNothing) {
  RemoteConfigManager::AdmostConfig()->dynamicLevelOrder = true;
  std::set<std::string> played;
  bool isHard = false;
  for (int level = 1; level <= 100; ++level) {
    auto question = Profile()->GetQuestionIdForLevel(level, isHard);
    EXPECT_TRUE(played.insert(question).second) << question;
    // Recording the level and opening the next is what tells the following call which questions
    // are used up.
    Profile()->SaveLevelProgress(level, question, true);
    Profile()->Set("OpenedLevel", level + 1);
  }
}

TEST_F(ProgressTest, AChangeBeforeAPauseIsSaved) {
  Profile()->AddCoin(5);
  // No step lies between the change and the pause, so the pause itself has to write the profile:
  // 50 + 5 = 55.
  App::SetPaused(true);
  EXPECT_EQ(UserModel::Parse(Preferences::GetText(SavedKey))->Coin, 55);
}

}  // namespace
