/*
 * Puts a test into a running level or onto the map, in a child process through Game::Run, and
 * offers what a player does there. Play fixes the order of levels before the game begins, reaches
 * the map and opens level 1. OnMap sets the stored progress instead and clears away what opens
 * over the map. The waits go through Await, which steps the engine by Game::PlayUntil.
 */
#include "tests/support/LevelGame.hpp"

#include "engine/text/Text.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "tests/support/Ads.hpp"

using namespace Core;
using namespace Core::Managers;
using UI::UIManager;

List<std::string>& LevelGame::Order() {
  // Casts constness away to give the configuration's own list, so a change needs no writing back.
  return const_cast<List<std::string>&>(RemoteConfigManager::LevelConfig()->CurrentLevelList());
}

void LevelGame::SetOrder() {
  auto& order = Order();
  order.clear();
  // Index 0 gives DragTarget, 1 WhoIsLying, 2 NumberInput, 3 DragTarget again, and so on up to
  // index 29.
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
    // Three rounds, as one popup may follow another: after 1.5 seconds, whatever is still open is
    // left by returning to the map.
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
    // The old stock is used up first, so the count is a total: with 50 coins, Own(20, 0, 0) leaves
    // 20 and not 70.
    profile->TryConsumeFromInventory(key, Owned(key));
    if (count > 0) profile->AddToInventory(key, count);
  }
}

bool LevelGame::IsOpen(GuiState state) { return UIManager::CurrentState() == state; }
void LevelGame::Await(std::function<bool()> test, float limit) { ASSERT_TRUE(Game::PlayUntil(std::move(test), limit)); }

void LevelGame::Watch(bool toTheEnd) { Ads::Watch(toTheEnd); }
