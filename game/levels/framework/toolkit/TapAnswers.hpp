#pragma once
#include "engine/scene/SceneObject.hpp"

// Figures below the object that have nothing else to do with a finger start when they are touched.
void AnswerTaps(Ref<SceneObject> level);
