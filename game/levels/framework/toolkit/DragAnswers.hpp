#pragma once
#include "engine/animation/Tween.hpp"

// Whatever can be dragged below the object is heard when it is lifted and let go, and leaves its shadow until it lies
// there again: the object beside it with "Shadow" behind its name. Only tapped, it shows that it is loose.
void AnswerDrags(Ref<SceneObject> level);

// Begins what is seen after a try. It is heard by one of the game's sounds, unless it begins with its own.
void BeginWithSound(const List<Ref<SceneObject>>& stagings, const std::string& sound);

// What was dragged in vain flies back to where it lay.
Ref<Tween> FlyHome(Ref<SceneObject> thing, Vector2 home);

// What is let go almost at the angle where it belongs turns the rest by itself. Asked every frame.
void TurnTheRest(Ref<SceneObject> thing, float angle, float round = 360);

// What is let go needn't lie on a place with its very middle: so much further may it be away, unless a wrong place is
// nearer, or where it was lifted.
float InnerHalf(const SceneObject& thing);

// The same for what counts by touching: of all places that a thing could be meant for and touches none of, the one that
// it has reached.
Ref<Collider> PlaceBeside(const Collider& thing, Vector2 home, const List<Ref<Collider>>& places);
