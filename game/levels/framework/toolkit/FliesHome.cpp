#include "game/levels/framework/toolkit/FliesHome.hpp"

#include "engine/touch/Drag.hpp"
#include "game/levels/framework/toolkit/ContactListeners.hpp"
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
  if (!isOnItsWay) home = object->anchoredPosition, homeIn = object->Parent();
}

void FliesHome::TurnBack() {
  landing.Stop();
  flight = FlyHome(object, home);
}

bool FliesHome::IsLoose() const {
  auto drag = object->Get<Drag>();
  return drag && drag->IsEnabled() && drag->interactable;
}

// A moment later: it may have reached its target with the finger's last movement. A place beside it that takes it may
// say so only at the end of the frame.
void FliesHome::OnLetGo() {
  constexpr float Moment = 0.06f;
  landing = Later(this, Moment, [this] {
    auto listener = object->Get<CollisionEnterListener>();
    if (listener && IsLoose()) listener->TouchBeside(home);
    landing = Later(this, 0, [this] {
      if (IsLoose() && object->Parent() == homeIn) flight = FlyHome(object, home);
    });
  });
}
