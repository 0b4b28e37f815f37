#pragma once
#include <cstdint>

namespace Core {

// How the game screen treats a press on the hint button in a level.
enum class HintType : int32_t {
  None = -1,
  Default = 0,  // a text
  Puzzle = 1,
  Hidden = 2,
  DrawOne = 3,
  DrawOneTutorial = 4,
  Emoji = 5,
  ScrewPin = 6,
  Jigsaw = 7,
  RopeChallenge = 8,
  RopeZone = 9,
  NumberChain = 10,
  WordOrder = 11,
  FillTheBottles = 12,
  ReverseBlock = 13,
  Blossom = 14
};

// What the level loop asks of whatever stands on a level's root.
struct ILevelInfo {
  virtual ~ILevelInfo() = default;
  virtual HintType LevelHintType() const = 0;
  virtual void SetLevelHintType(HintType type) = 0;
};

}  // namespace Core
