#include "engine/data/Format.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/text/Text.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/trivia/WheelBehaviour.hpp"
#include "game/foundation/glimmet/LocalizationManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/ScreenTest.hpp"

using namespace Core;
using namespace Core::UI;
using namespace LevelGame;
using Managers::LevelManager;
using Managers::LocalizationManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

namespace {

using enum BonusCategory;
const List<BonusCategory> Chapters{RushCartoon, RushCelebrity, RushPopCulture, RushBasketball,
                                   RushCapital, RushFood,      RushCountries};

void Finish(const List<BonusCategory>& chapters) {
  for (auto chapter : chapters) ProfileManager::Instance()->SaveBonusProgress(chapter, 10);
}

void OnMap(std::function<void()> play) {
  EXPECT_TRUE(Game::Run([=] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    ProfileManager::Instance()->Set("OpenedLevel", 17);
    for (int i = 0; i < 3; ++i) {
      Engine::Run(1.5f);
      if (!IsOpen(GuiState::None)) UIManager::Instance()->ReturnToMap();
    }
    play();
  }));
}

void Enter() {
  finger.Tap("MainScreen/Root/RightSide/TriviaRush");
  Await([] { return IsOpen(GuiState::TriviaRush); });
  Engine::Run(0.5f);
}

void Answer() {
  auto right = LocalizationManager::Get(Format("Question{0}P1", LevelManager::CurrentQuestionId), "");
  for (auto& shown : FindAll<TextGraphic>())
    if (shown->text == right) return finger.TapAt(shown->object->WorldPosition());
  ADD_FAILURE() << "nowhere stands \"" << right << "\"";
}

struct TriviaTopics : testing::TestWithParam<BonusCategory> {};
INSTANTIATE_TEST_SUITE_P(Families, TriviaTopics, testing::ValuesIn(Chapters),
                         [](auto& info) { return EnumName(info.param); });

// With all others finished the wheel can only find this one.
TEST_P(TriviaTopics, AreDrawnPlayedAndWon) {
  auto chapter = GetParam();
  OnMap([chapter] {
    auto others = Chapters;
    others.Remove(chapter);
    Finish(others);
    Enter();
    LookAt("trivia-" + EnumName(chapter));
    finger.Tap("SpinButton");
    Engine::Run(1);
    LookAt("trivia-turns");
    Await([] { return IsInSight("Sign/Topic"); }, 20);
    Engine::Run(0.5f);
    LookAt("trivia-won-" + EnumName(chapter));
    EXPECT_EQ(Find("Sign/Topic")->Get<TextGraphic>()->text, LocalizationManager::Get(EnumName(chapter), ""));
    for (int level = 1; level <= 10; ++level) {
      AwaitLevel(level);
      Await([] { return IsOpen(GuiState::None); });
      EXPECT_EQ(LevelManager::CurrentBonusCategory, chapter);
      Engine::Run(0.5f);
      Answer();
    }
    Await([] { return IsOpen(GuiState::SpecialLevelSuccess); });
    Engine::Run(1);
    finger.Tap("ContinueButton");
    Await(Game::IsOnMap);
    Engine::Run(2);
    Enter();
    LookAt("trivia-done");
    EXPECT_FALSE(IsInSight("SpinButton"));
    EXPECT_TRUE(IsInSight("FinalText"));
    finger.Tap("Header/Back");
    Engine::Run(1);
    EXPECT_TRUE(IsOpen(GuiState::None));
  });
}

}  // namespace
