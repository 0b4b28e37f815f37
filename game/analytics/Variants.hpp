#pragma once
#include <cstdint>

// From where something was opened.
namespace Core::Models::Analytics::Variants {

enum class Shop : int32_t { None = 0, GameSettings = 1, MapSettings = 2, GamePlay = 3, CompScreen = 4, Map = 5 };

// Where another game is promoted.
enum class CrossPromoPlace : int32_t {
  none = 0,
  map = 1,
  endmap = 2,
  endgame = 3,
  winsmall = 4,
  winbig = 5,
  fakead = 6
};

}  // namespace Core::Models::Analytics::Variants
