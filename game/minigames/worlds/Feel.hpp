#pragma once
#include <string>

#include "engine/scene/SceneObject.hpp"
#include "game/foundation/vibrator/Vibrator.hpp"

// What a game answers a touch with.
namespace Feel {

using PellucorGames::VibratorModule::UIVibrationType;

// By the name of a file in Sounds/. It is heard to its end, whatever becomes of the level.
void Sound(const std::string& name);
void Vibrate(UIVibrationType type);
// What is in the way of a move shakes its head.
void Refuse(Ref<SceneObject> thing);

}  // namespace Feel
