#pragma once
#include <cstdint>

// From where something was opened.
namespace Core::Models::Analytics::Variants {

enum class Shop : int32_t { None = 0, GameSettings = 1, MapSettings = 2, GamePlay = 3, CompScreen = 4, Map = 5 };

}  // namespace Core::Models::Analytics::Variants
