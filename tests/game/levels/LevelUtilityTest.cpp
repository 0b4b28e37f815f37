/*
 * Checks the bookkeeping around levels: loading and unloading the current one, the events sent
 * about it, the time spent in it, and the pool that loads levels ahead under a key. Loading takes
 * some engine steps, so the pool's tests look at its state both before and after stepping.
 * Expected log messages are announced before the call that writes them.
 */
#include "game/levels/framework/LevelPool.hpp"
#include "game/levels/framework/LevelUtility.hpp"
#include "game/player/PlayerData.hpp"
#include "tests/support/Recorder.hpp"

using namespace Core::Managers;
using namespace PellucorGames;
using Startup::PlayerDataManager;
namespace Levels = Startup::LevelUtility;

namespace {

TEST(LevelUtility, OneLevelAtATime) {
  AllowLog("No save file found");
  Recorder recorder;
  PlayerDataManager::Instance().Initialize();
  auto object = NewObject("Template", nullptr);
  object->Add<Startup::LevelBehaviourBase>();
  auto level = New<Startup::TemplateLevelBase>();
  level->levelTemplate = object;
  std::string told;
  Levels::LoadLevel(level, [&] { told += "loaded "; });
  ExpectLog("Current Level is not unloaded!");
  // Refused while the first level is still there. This call brings only a log message, and the
  // level loaded first is the one unloaded next.
  Levels::LoadLevel(level);
  Levels::UnloadCurrentLevel([&] { told += "unloaded"; });
  Engine::Step();
  EXPECT_EQ(told, "loaded unloaded");
  EXPECT_FALSE(Levels::CurrentLevel);
  ExpectLog("CurrentLevel is already null");
  Levels::UnloadCurrentLevel();

  Levels::LevelStartExtraParameters = {{"hint", 1}};
  Levels::SendLevelStartEvents(7);
  // The extra parameter goes out with the first start event only. The same call again sends none,
  // so a hint can't be counted for two starts.
  EXPECT_EQ(recorder.last.Count(), 1);
  Levels::SendLevelStartEvents(7);
  EXPECT_EQ(recorder.last.Count(), 0);
  Levels::SendLevelFailEvents(7);
  Levels::LevelUp(true, false);
  // Each of the four calls leaves two entries, one in each style of naming, in the order of the
  // calls.
  EXPECT_EQ(recorder.events, (List<std::string>{"level7_start", "start level7", "level7_start", "start level7",
                                                "level7_fail", "lost level7", "level2_up", "up2"}));
}

TEST(LevelUtility, PausesDoNotCount) {
  ExpectLog("Timer has not been started.");
  Levels::StopLevelTimer();
  Startup::LevelTimeStat stat;
  auto at = [](int seconds) { return Date::FromUnixSeconds(seconds); };
  // 60 seconds from start to end, less the 20 between 10 and 30, leaves 40.
  stat.StartTime = at(0), stat.EndTime = at(60), stat.PauseIntervals = {{at(10), at(30)}};
  EXPECT_EQ(stat.Duration(), 40);
  Levels::StartLevelTimer();
  Levels::StopLevelTimer();
  // A timer that was already stopped gives 0 rather than the last duration again.
  EXPECT_EQ(Levels::StopLevelTimer(), 0);
}

struct PoolTest : testing::Test {
  PoolTest() {
    Assets::AddRoot("tests/assets");
    LevelPool::OnLevelLoaded.Add(NoOwner, [this](const std::string& key) { loaded += key + " "; });
  }
  Ref<LevelPool> pool = New<LevelPool>();
  std::string loaded;
  int failures = 0;
  std::function<void()> fail = [this] { ++failures; };
  Ref<SceneObject> instance;
};

TEST_F(PoolTest, KeepsAndReleasesLevels) {
  pool->LoadLevel("7", "182", fail);
  // A level counts as cached from the moment its loading begins, though there is no instance to
  // hand out yet. Callers have to check the instance too.
  EXPECT_TRUE(pool->IsCached("7", instance));
  EXPECT_FALSE(instance);
  ExpectLog("Level is already being loaded.");
  pool->LoadLevel("7", "182", fail);
  Engine::Step(4);
  // One key only: the second request, made while the first was under way, started no load of its
  // own.
  EXPECT_EQ(loaded, "7 ");
  EXPECT_TRUE(pool->IsCached("7", instance));
  EXPECT_FALSE(instance->IsActive());
  auto kept = instance;
  pool->RemoveLevel("7");
  Engine::Step(2);
  pool->LoadLevel("9", "182", fail);
  Engine::Step(4);
  pool->IsCached("9", instance);
  // Key 9 asks for the same level, 182, and gets the very object that was given back under key 7.
  EXPECT_EQ(instance, kept) << "one of the levels that stay";
  pool->LoadLevel("3", "009", fail);
  Engine::Step(4);
  pool->IsCached("3", instance);
  pool->RemoveAll();
  Engine::Step();
  EXPECT_TRUE(instance.WasDestroyed());
}

TEST_F(PoolTest, WhatIsMissingIsTold) {
  ExpectLog("nowhere not found, loading next level");
  pool->LoadLevel("7", "nowhere", fail);
  Engine::Step(4);
  EXPECT_EQ(failures, 1);
  // The failure is told once, and yet something is cached under the key, as the next level is
  // loaded in place of the missing one.
  EXPECT_TRUE(pool->IsCached("7", instance));
}

// Load, remove and load again without a step between them, so the first load is still under way
// when it is given up. It must neither report the key a second time nor leave a second copy in a
// scene.
TEST_F(PoolTest, ALoadThatIsNoLongerWantedLeavesNothing) {
  pool->LoadLevel("7", "009", fail);
  pool->RemoveLevel("7");
  pool->LoadLevel("7", "009", fail);
  Engine::Step(6);
  EXPECT_EQ(loaded, "7 ");
  int copies = 0;
  for (auto scene : Scenes::All())
    for (auto root : scene->roots) copies += root->name == "Nine";
  EXPECT_EQ(copies, 1);
}

}  // namespace
