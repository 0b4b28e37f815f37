#pragma once
#include "engine/scene/SceneObject.hpp"

// Figures below the object that can't be dragged start when they are touched.
void AnswerTaps(Ref<SceneObject> level);
