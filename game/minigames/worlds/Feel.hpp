#pragma once
#include <string>

#include "engine/scene/SceneObject.hpp"
#include "game/foundation/vibrator/UIVibrationType.hpp"

// What a game answers a touch with.
namespace Feel {

using PellucorGames::VibratorModule::UIVibrationType;

// By the name of a file in Sounds/. It is heard to its end, whatever becomes of the level.
void Sound(const std::string& name);
void Vibrate(UIVibrationType type);

// What a finger takes up comes nearer until it is let go. It rests at its own size, or at another one.
void Lift(Ref<SceneObject> thing, float larger = 1.12f);
void PutDown(Ref<SceneObject> thing, float restScale = 1);
// It shakes its head: it doesn't belong here, or is in the way.
void Refuse(Ref<SceneObject> thing);
// A part is done: it sparkles where the thing is now.
void Sparkle(const SceneObject& thing);

}  // namespace Feel
