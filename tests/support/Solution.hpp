#pragma once
#include <functional>
#include <string>
#include <vector>

// Plays the steps that stand beside a level, one a line:
//   tap NAME                 hold NAME SECONDS
//   swipe NAME X Y [SECONDS] by so many units of the canvas
//   drag NAME TARGET [SECONDS]                          press NAME / move NAME / lift     (a second finger)
//   choose TEXT              taps where this text stands
//   pinch NAME RATIO         twist NAME DEGREES
//   dodge NAME THING SECONDS keeps it out of the way of what is thrown at it
//   draw NAME X Y X Y ...    one stroke around NAME's middle
//   bring NAME TARGET        lays aside what lies on it first
//   throw NAME TARGET [onto] taps it when it will meet a free place of what turns, or else one of its own kind there
//   watch NAME LOW HIGH      waits until it is as high as that on its parent
//   type TEXT                with the keyboard of the field tapped before
//   clock HOUR MINUTE        what the device's clock says
//   tapping PAUSE NAME ...   taps them in turn until the level is solved
//   wait SECONDS             shake                      turn Portrait|UpsideDown|Left|Right|FaceUp|FaceDown
//   expect open|failed|solved                           what the level has reported so far
//   look                     keeps a picture where pictures are wanted
// Names may be paths such as "Panel/Close". What follows "#" is a comment. Every solution has one wrong try.
void PlaySolution(const std::string& level);
// The same for steps that stand in a test.
void PlaySteps(const std::string& level, const std::string& steps);

// What happens besides, after each step that leaves the level open and no finger down.
inline std::function<void()> betweenSteps;
// What happens right after the last thing that fingers do.
inline std::function<void()> afterWinningMove;

// The questions that have one, in the order of their names.
std::vector<std::string> SolvedLevels();
// The first level of each small game.
std::vector<std::string> FirstGames();
