/*
 * Announces the success at once, then lets a timer on the level begin the closing transitions and
 * end the level.
 */
#include "game/levels/framework/kinds/Finale.hpp"

#include "engine/animation/Transition.hpp"
#include "game/levels/framework/LevelManager.hpp"

using Core::Managers::LevelManager;

void StartFinale(BaseCellManager& level, Ref<SceneObject> effectedObject, float startTime, float endTime) {
  level.AnnounceSuccess();
  LaterScaled(&level, startTime, [&level, effectedObject, endTime] {
    Transitions::BeginSet(effectedObject);
    level.EndWithSuccess(endTime);
  });
}
