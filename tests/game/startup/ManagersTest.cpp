#include "engine/app/AppInfo.hpp"
#include "game/startup/AppManager.hpp"
#include "game/startup/Ploverd.hpp"
#include "tests/support/Game.hpp"
#include "tests/support/Recorder.hpp"

using namespace Core::Managers;
using namespace PellucorGames;

namespace {

TEST(AppManager, KeepsWhichVersionRan) {
  for (auto& [version, previous, isUpdated] :
       {std::tuple("1.0.0", "", false), std::tuple("1.0.0", "", false), std::tuple("1.1.0", "1.0.0", true)})
    EXPECT_TRUE(Game::Run([&] {
      AppInfo::facts.version = version;
      Game::Begin();
      EXPECT_GE(Game::ReachMap(), 0);
      EXPECT_EQ(AppManager::CurrentVersion(), version);
      EXPECT_EQ(AppManager::PreviousVersion(), previous);
      EXPECT_EQ(AppManager::IsUpdated(), isUpdated);
      EXPECT_EQ(AppManager::IsFirstInstall(), AppManager::SessionCounter() == 1);
    }));
}

TEST(Ploverd, TimesTheStart) {
  EXPECT_TRUE(Game::Run([] {
    Recorder recorder;
    Game::Begin();
    EXPECT_GE(Game::ReachMap(), 0);
    Engine::Run(1);
    EXPECT_EQ(std::count(recorder.events.begin(), recorder.events.end(), "RIDUV_Startup"), 1);
    EXPECT_EQ(std::count(recorder.events.begin(), recorder.events.end(), "RIDUV_ProcessInitialization"), 2);
    EXPECT_GE(std::count(recorder.events.begin(), recorder.events.end(), "RIDUV_PackageInitialization"), 16);
    PloverdModule::Ploverd::StopTrackingCustomProcess("LoadingScene", "Initialized", "", 0);
    EXPECT_TRUE(recorder.last.Has("UserResponseDuration"));
  }));
}

}  // namespace
