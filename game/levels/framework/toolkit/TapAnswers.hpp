#pragma once
#include "engine/scene/SceneObject.hpp"

// What figures answer a finger with is played there, over what the level lets them do.
inline constexpr int AnswerTrack = 3;

// Figures below the object that can't be dragged start when they are touched.
void AnswerTaps(Ref<SceneObject> level);

// Each button below the object that has no sound of its own is heard, and one that only plays answers pulls as well.
void AnswerButtons(Ref<SceneObject> level);

// In a level that asks what belongs together, each thing that is picked by a tap can also be pulled to its partner.
void AnswerPairing(Ref<SceneObject> level);
