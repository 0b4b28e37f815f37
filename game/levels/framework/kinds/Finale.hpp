#pragma once
#include "game/levels/framework/BaseCellManager.hpp"

// How most levels end well: the game hears of it at once, then something is seen, then the level is over.
// Ends with the level.
void StartFinale(BaseCellManager& level, Ref<SceneObject> effectedObject, float startTime, float endTime);
