/*
 * Keeps a row of copies of a template and switches each on or off by its place against the count.
 */
#include "game/levels/framework/toolkit/LifeSystemController.hpp"

#include "engine/core/Needed.hpp"

FIELDS(LifeCheckController, (_activeLife, Needed()))
FIELDS(LifeSystemController, _lifeTemplate, _root, _anchoredRight, PROPERTY(Count))

void LifeSystemController::Initialize(int max) {
  if (max != _lives.Count()) {
    for (auto& life : std::exchange(_lives, {})) Destroy(life->object);
    for (int i = 0; i < max; ++i) {
      _lives.Add(Copy(_lifeTemplate, _root));
      _lives.back()->object->SetActive(true);
    }
  }
  SetCount(max);
}

void LifeSystemController::SetCurrent() {
  // Of 3 lives with a count of 2, places 0 and 1 are alive when anchored right, otherwise 1 and 2.
  for (int i = 0; i < _lives.Count(); ++i) _lives[i]->SetAlive((_anchoredRight ? i : _lives.Count() - 1 - i) < _count);
}
