#pragma once
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "tests/support/Game.hpp"

// The whole game within a level, and what its screens ask of a player there.
namespace LevelGame {

// The questions of the road, to be changed before the game begins or the level is opened. Asked for while it is empty,
// it is the shipped one again.
List<std::string>& Order();
// Three known levels in turn, whatever is shipped.
void SetOrder();
// Each run has a process of its own. It begins in level 1.
void Play(std::function<void()> play);
void AwaitLevel(int levelNo);
// The same on the map, for a player who has come so far. Nothing waits for him there.
void OnMap(int openedLevel, std::function<void()> play);
// In a chapter, when whatever comes between two levels is over.
void AwaitQuiz(int levelNo);
void TapText(const std::string& text);

int Owned(const char* key);
void Own(int coins, int hints, int skips);
bool IsOpen(Core::GuiState state);
// Fails after the limit.
void Await(std::function<bool()> test, float limit = 10);
// The ad that was asked for.
void Watch(bool toTheEnd);

}  // namespace LevelGame
