#pragma once
#include "engine/animation/Tween.hpp"

// Whatever can be dragged below the object is heard when it is lifted and let go, and leaves its shadow: the object
// beside it with "Shadow" behind its name.
void AnswerDrags(Ref<SceneObject> level);

// Begins what is seen after a try. It is heard by one of the game's sounds, unless it begins with its own.
void BeginWithSound(const List<Ref<SceneObject>>& stagings, const std::string& sound);

// What was dragged in vain flies back to where it lay, and onto its shadow.
Ref<Tween> FlyHome(Ref<SceneObject> thing, Vector2 home);

// Whether a thing that was let go lies on a place, by sight: the inner half of it does, wherever the middle of the place
// is.
bool LiesOn(const SceneObject& thing, const SceneObject& place);
