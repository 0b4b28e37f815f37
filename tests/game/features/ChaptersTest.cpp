#include "game/levels/framework/LevelManager.hpp"
#include "game/startup/RemoteConfigManager.hpp"
#include "game/startup/config/RemoteConfigModels.hpp"
#include "game/startup/profile/ProfileManager.hpp"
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
}

}  // namespace
