#include "engine/animation/Transition.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"
#include "game/levels/framework/toolkit/FliesHome.hpp"

// Where a thing was dragged in vain: something happens here, and the thing goes home.
class WrongTarget : public Component {
 public:
  void OnStarted() override {
    auto level = object->GetUp<BaseCellManager>();
    for (auto& drag : (level ? level->object : object)->GetAllDown<Drag>(WithInactive)) {
      homes.push_back({drag->object, drag->object->anchoredPosition});
      drag->begin.Add(this, [thing = drag->object] { Tweens::KillAll(thing); });  // caught on its way home
    }
  }
  void OnTriggerEntered(Ref<Collider> other) override {
    auto drag = other->object->Get<Drag>();
    if (!drag || !drag->isDragging) return;
    drag->EndDrag();
    BeginWithSound({object}, "PlaceWrong");
    if (auto way = other->object->Get<FliesHome>()) return way->TurnBack();
    for (auto& home : homes)
      if (home.thing == other->object) FlyHome(home.thing, home.place);
  }

 private:
  struct Home {
    Ref<SceneObject> thing;
    Vector2 place;
  };
  List<Home> homes;

  COMPONENT(WrongTarget, Component)
};
FIELDS(WrongTarget)
