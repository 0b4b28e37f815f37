#include "game/levels/framework/toolkit/FliesHome.hpp"

#include "engine/touch/Drag.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"

FIELDS(FliesHome)

void FliesHome::OnStarted() {
  auto drag = object->Get<Drag>();
  if (!drag) return LogOf(object).Error(object->name + " can't be dragged");
  drag->begin.Add(this, &FliesHome::OnLifted);
  drag->end.Add(this, &FliesHome::OnLetGo);
}

void FliesHome::OnLifted() {
  bool isOnItsWay = landing.IsActive() || IsFlying();
  landing.Stop();
  if (flight) flight->Kill();
  if (!isOnItsWay) home = object->anchoredPosition;
}

// A moment later: it may have reached its target with the finger's last movement.
void FliesHome::OnLetGo() {
  constexpr float Moment = 0.06f;
  landing = Later(this, Moment, [this] {
    auto drag = object->Get<Drag>();
    if (drag && drag->IsEnabled() && drag->interactable) flight = FlyHome(object, home);
  });
}
