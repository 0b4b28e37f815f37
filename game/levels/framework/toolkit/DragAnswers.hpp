#pragma once
#include "engine/scene/SceneObject.hpp"

// Whatever can be dragged below the object is heard when it is lifted and let go, and leaves its shadow: the object
// beside it with "Shadow" behind its name.
void AnswerDrags(Ref<SceneObject> level);
