#include "engine/physics2d/Collider.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"
#include "game/levels/framework/toolkit/FliesHome.hpp"

// Where a thing was dragged in vain: something happens here, and the thing flies home.
class WrongTarget : public Component {
 public:
  void OnTriggerEntered(Ref<Collider> other) override {
    auto drag = other->object->Get<Drag>();
    if (!drag || !drag->isDragging) return;
    drag->EndDrag();
    BeginWithSound({object}, "PlaceWrong");
    if (auto way = other->object->Get<FliesHome>()) way->TurnBack();
  }

  COMPONENT(WrongTarget, Component)
};
FIELDS(WrongTarget)
