#pragma once
#include <functional>

#include "engine/scene/SceneObject.hpp"

// What figures answer a finger with is played there, over what the level lets them do.
inline constexpr int AnswerTrack = 3;

// Figures below the object that can't be dragged start when they are touched.
void StartleFigures(Ref<SceneObject> level);

// Pictures that answer nothing don't catch a finger where one sees through them to something else.
void LetTouchesThrough(Ref<SceneObject> level);

// Each button below the object that has no sound of its own is heard. One that only plays, or is an answer to choose,
// can be pulled as well.
void AnswerButtons(Ref<SceneObject> level);

// Whether a pull does, and lets hear, what a tap does.
bool IsAlsoPulled(const SceneObject& button);

// Where a level asks what belongs together, one thing can also be pulled to the other, which picks both. 'mayPick' is
// asked first, also for a thing that was let go elsewhere.
void AnswerPairing(Ref<SceneObject> level,
                   std::function<bool(const Ref<SceneObject>& pulled, bool isWithPartner)> mayPick);
