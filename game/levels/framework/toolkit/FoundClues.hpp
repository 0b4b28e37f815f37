#pragma once
#include "engine/scene/Component.hpp"

// A clue that was found stays ticked, with how many there are: "1/2". It is what is tapped to call this operation of
// the level's script, with this number if it takes one.
void TickClue(const Ref<Component>& script, const std::string& operation, int number, int found, int count);
constexpr int NoNumber = -1;

// An ending moves what was ticked, and has no use for it.
void RemoveTicks(const Ref<SceneObject>& level);
