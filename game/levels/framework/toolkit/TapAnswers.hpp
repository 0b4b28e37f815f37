#pragma once
#include "engine/scene/SceneObject.hpp"

// What figures answer a finger with is played there, over what the level lets them do.
inline constexpr int AnswerTrack = 3;

// Figures below the object that can't be dragged start when they are touched.
void AnswerTaps(Ref<SceneObject> level);

// Pictures that answer nothing don't catch a finger where one sees through them to something else.
void LetTouchesThrough(Ref<SceneObject> level);

// Each button below the object that has no sound of its own is heard, and one that only plays answers pulls as well.
void AnswerButtons(Ref<SceneObject> level);

// What the level itself wants picked by taps, such as things in their order, can also be pulled.
void AnswerPicking(Ref<SceneObject> level);
// The same where it asks what belongs together: whoever is pulled to its partner has picked both.
void AnswerPairing(Ref<SceneObject> level);
