#pragma once
#include <cstdint>

namespace PellucorGames::VibratorModule {

enum class UIVibrationType : int32_t { Soft = 0, Selection = 1, Light = 2, Medium = 3, Rigid = 4, Heavy = 5 };

}  // namespace PellucorGames::VibratorModule
