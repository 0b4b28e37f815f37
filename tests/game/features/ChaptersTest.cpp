#include "engine/data/Format.hpp"
#include "game/features/chapters/BonusSecondChanceController.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/startup/RemoteConfigManager.hpp"
#include "game/startup/config/RemoteConfigModels.hpp"
#include "game/startup/profile/ProfileManager.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/ScreenTest.hpp"

using namespace Core;
using namespace Core::UI;
using Managers::LevelManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

namespace {

struct Chapters : ScreenTest {};

TEST_F(Chapters, Look) {
  for (int level : {1, 500}) {
    ProfileManager::Instance()->Set("OpenedLevel", level);
    for (auto family : {BonusMainCategory::Default, BonusMainCategory::Nightmare, BonusMainCategory::Challenge}) {
      ui()->SetSpecialLevelsMain(family);
      Engine::Run(0.5f);
      LookAt(Format("hub-{0}-{1}", EnumName(family), level));
      ui()->ReturnToMap();
      Engine::Run(0.3f);
    }
  }
  for (auto name : {"Movie", "NMWalls", "NMFire"}) {
    LevelManager::SetPromotedChapter(name);
    BonusCategory category;
    ParseEnum(name, category);
    ui()->SetSpecialLevelsIntro(category);
    Engine::Run(1);
    LookAt(Format("intro-{0}", name));
    Touch::Back();
    Engine::Run(0.5f);
    EXPECT_EQ(UIManager::CurrentState(), GuiState::None);
  }
  for (auto state : {GuiState::SpecialLevelSecondChance, GuiState::ChallengeSecondChance, GuiState::SpecialLevelFetchProgress, GuiState::SpecialLevelSuccess}) {
    LevelManager::CurrentBonusCategory = BonusCategory::Movie;
    ui()->SetGuiState(state);
    Engine::Run(4);
    LookAt(EnumName(state));
    ui()->ReturnToMap();
    Engine::Run(0.5f);
  }
}

}  // namespace
