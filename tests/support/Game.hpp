#pragma once
#include <functional>

#include "tests/support/Finger.hpp"

// The whole game, started as on a phone.
namespace Game {

// Each run has a process of its own, as a player's has; all runs of a test share one data folder. Gives false if
// anything in it failed. Its log is watched only for forgotten rows of configurations.
bool Run(std::function<void()> play);

// Brings up the splash screen.
void Begin();
// What a first start asks before it goes on, if anything is asked now.
void AnswerQuestions();
// Plays on until the map is there, answers what is asked on the way, leaves the level with which a first start begins
// and takes the day's present. Gives the seconds, or -1 after the limit.
float ReachMap(float limit = 60);
bool IsOnMap();
bool IsInLevel();
// Until the test holds; false after the limit.
bool PlayUntil(std::function<bool()> test, float limit = 20);

}  // namespace Game
