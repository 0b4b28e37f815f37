#include "tests/support/LevelGame.hpp"

#include "engine/text/Text.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/ui/gameplay/GameScreenController.hpp"
#include "services/applovin/FullscreenAds.hpp"

using namespace Core;
using namespace Core::Managers;
using UI::UIManager;

void LevelGame::SetOrder() {
  auto& order = const_cast<List<std::string>&>(RemoteConfigManager::LevelConfig()->CurrentLevelList());
  order.clear();
  for (int i = 0; i < 30; ++i) order.push_back(i % 3 == 0 ? "DragTarget" : i % 3 == 1 ? "WhoIsLying" : "NumberInput");
}

void LevelGame::Play(std::function<void()> play) {
  EXPECT_TRUE(Game::Run([&] {
    SetOrder();
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    LevelManager::PlayLevel(1);
    AwaitLevel(1);
    play();
  }));
}

void LevelGame::AwaitLevel(int levelNo) {
  Await([levelNo] {
    return Game::IsInLevel() && LevelManager::CurrentLevelNo == levelNo &&
           !UIManager::Instance()->GameScreen()->LevelRoot()->IsAsleep();
  });
  Engine::Run(1);
}

void LevelGame::OnMap(int openedLevel, std::function<void()> play) {
  EXPECT_TRUE(Game::Run([&] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    ProfileManager::Instance()->Set("OpenedLevel", openedLevel);
    for (int i = 0; i < 3; ++i) {
      Engine::Run(1.5f);
      if (!IsOpen(GuiState::None)) UIManager::Instance()->ReturnToMap();
    }
    play();
  }));
}

void LevelGame::AwaitQuiz(int levelNo) {
  AwaitLevel(levelNo);
  Await([] { return IsOpen(GuiState::None); });
  Engine::Run(0.5f);
}

void LevelGame::TapText(const std::string& text) {
  for (auto& shown : FindAll<TextGraphic>())
    if (shown->text == text) return finger.TapAt(shown->object->WorldPosition());
  ADD_FAILURE() << "nowhere stands \"" << text << "\"";
}

int LevelGame::Owned(const char* key) { return ProfileManager::Instance()->Get<int>(key); }
void LevelGame::Own(int coins, int hints, int skips) {
  auto profile = ProfileManager::Instance();
  for (auto [key, count] : {std::pair{"Coin", coins}, {"Hint", hints}, {"Skip", skips}}) {
    profile->TryConsumeFromInventory(key, Owned(key));
    if (count > 0) profile->AddToInventory(key, count);
  }
}

bool LevelGame::IsOpen(GuiState state) { return UIManager::CurrentState() == state; }
void LevelGame::Await(std::function<bool()> test, float limit) { ASSERT_TRUE(Game::PlayUntil(std::move(test), limit)); }

void LevelGame::Watch(bool toTheEnd) {
  Await([] { return FullscreenAds::Instance().IsShowing(); });
  finger.Tap(toTheEnd ? "AdCard/Card/Reward" : "AdCard/Card/Close");
}

void LevelGame::GoOn(int turn) {
  constexpr const char* Buttons[] = {"Buttons/Next",
                                     "Buttons/NoThanks",
                                     "Buttons/Claim",
                                     "ClaimButton",
                                     "Claim/Root/ClaimButton",
                                     "SpinButton",
                                     "OpenButton",
                                     "NextButton",
                                     "ContinueButton",
                                     "NoThanksButton",
                                     "LevelStartPanel/Root/Play",
                                     "Answers/Yes",
                                     "Play"};
  Game::AnswerQuestions();
  if (FullscreenAds::Instance().IsShowing()) return finger.Tap("AdCard/Card/Close");
  if (IsOpen(GuiState::SpecialLevelIntro)) return Touch::Back();  // chapters lie beside the road
  constexpr auto NoVideo = "AdFailMessageBox/Root/Paper/Sheet/OK";
  if (IsInSight(NoVideo)) return finger.Tap(NoVideo);
  List<const char*> seen;
  for (auto button : Buttons)
    if (IsInSight(button)) seen.push_back(button);
  if (!seen.empty()) finger.TapAt(MiddleOf(seen[turn / 8 % seen.Count()]));
}
