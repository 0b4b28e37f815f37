#pragma once
#include "game/ui/UIManager.hpp"
#include "tests/support/Game.hpp"

// The game scene alone, on the home screen: for a screen or popup that needs no start of the whole game.
struct ScreenTest : testing::Test {
  void SetUp() override;
  Ref<Core::UI::UIManager> ui() { return Core::UI::UIManager::Instance(); }
  void Await(float seconds, const std::function<bool()>& test) { EXPECT_TRUE(Game::PlayUntil(test, seconds)); }
};
