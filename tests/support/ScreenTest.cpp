#include "tests/support/ScreenTest.hpp"

#include "game/foundation/dreskel/Dreskel.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"

void ScreenTest::SetUp() {
  AllowLog("No save file found");
  PellucorGames::DreskelModule::Dreskel::Instance().Initialize();
  PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
  Scenes::ShowFirst(1);
  Engine::Step(2);
}
