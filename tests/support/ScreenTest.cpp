/*
 * Brings up the game scene with a fresh user, without the start of the whole game: the foundation
 * services come first, then the user and the levels, and the scene last, so that these are there
 * when it is shown.
 */
#include "tests/support/ScreenTest.hpp"

#include "game/foundation/PrefsExt.hpp"
#include "game/foundation/dreskel/Dreskel.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/ProfileManager.hpp"

void ScreenTest::SetUp() {
  AllowLog("No save file found");
  PellucorGames::DreskelModule::Dreskel::Instance().Initialize();
  PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
  Core::Managers::ProfileManager::Instance()->SetImportedUser(std::make_shared<Core::Models::UserModel>());
  Core::Managers::LevelManager::Instance()->Initialize(nullptr);
  // The very first start would open a level.
  Core::Utility::PrefsExt::SetBool("PlayerPrefKeyIsFirstLevelPlayed", true);
  Scenes::ShowFirst(1);
  Engine::Step(2);
}
