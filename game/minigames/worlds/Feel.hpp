#pragma once
#include <string>

#include "game/foundation/vibrator/Vibrator.hpp"

// What a game answers a touch with.
namespace Feel {

using PellucorGames::VibratorModule::UIVibrationType;

// By the name of a file in Sounds/. It is heard to its end, whatever becomes of the level.
void Sound(const std::string& name);
void Vibrate(UIVibrationType type);

}  // namespace Feel
