#pragma once
#include "game/meta/MainScreenController.hpp"
#include "game/ui/UIManager.hpp"
#include "tests/support/Game.hpp"

// The game scene alone, on the home screen: for a screen or popup that needs no start of the whole game.
struct ScreenTest : testing::Test {
  void SetUp() override;
  Ref<Core::UI::UIManager> ui() { return Core::UI::UIManager::Instance(); }
  // Whether a finger reaches the buttons of the home screen.
  bool HomeIsFree() {
    int taps = 0;
    int token = ui()->MainScreen()->OnSettingsButtonClick.Add(NoOwner, [&] { ++taps; });
    finger.Tap("Settings");
    ui()->MainScreen()->OnSettingsButtonClick.Remove(token);
    return taps == 1;
  }
  void Await(float seconds, const std::function<bool()>& test) { EXPECT_TRUE(Game::PlayUntil(test, seconds)); }
};
