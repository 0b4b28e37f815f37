/*
 * Turns touching colliders into steps of the level's manager. In CollisionEnterListener every
 * contact ends in Tell, which decides whether it counts; with whenLetGo it first waits in passing
 * until OnFrame finds both things released. Lifting the thing forgets the last contact, and
 * TouchBeside then looks for a near target if nothing was touched since. CollisionExitListener
 * reports a target that was left, and ContactCall raises its own event without a manager.
 */
#include "game/levels/framework/toolkit/ContactListeners.hpp"

#include "engine/physics2d/Collider.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"
#include "game/levels/framework/toolkit/FliesHome.hpp"

namespace Tag = Core::Tag;

namespace {

bool IsFlyingHome(const SceneObject& thing) {
  auto home = thing.Get<FliesHome>();
  return home && home->IsFlying();
}

bool IsHeld(const SceneObject& thing) {
  auto drag = thing.Get<Drag>();
  return drag && drag->isDragging;
}

}  // namespace

FIELDS(ContactListener, cellManager, SetCellManager, ChangeEnabled)
FIELDS(CollisionEnterListener, interactWithTarget, interactWithinPlayers, onlyOnce, whenLetGo)
FIELDS(CollisionExitListener)
FIELDS(ContactCall, targetName, action)

void ContactListener::OnValidate() {
  // A manager that was set by hand stays; the search starts above this object.
  if (!cellManager) cellManager = object->GetUp<BaseCellManager>(SkipSelf);
}

void ContactListener::Report(bool isEnter, const Ref<Collider>& other) {
  List<Ref<SceneObject>> pair{object, other->object};
  cellManager->NextStepWithInteraction(pair);
  cellManager->NextStepWithColliding(isEnter, pair);
}

void CollisionEnterListener::OnStarted() {
  auto drag = object->Get<Drag>();
  if (!drag) return;
  if (!object->Get<FliesHome>()) object->Add<FliesHome>();
  // Each lift is judged afresh, so a place reached by the last drag can be reached again.
  drag->begin.Add(this, [this] { hasTouched = false, reached = nullptr; });
}

void CollisionEnterListener::TouchBeside(Vector2 home) {
  auto collider = object->Get<Collider>();
  if (hasTouched || !collider || !cellManager) return;
  List<Ref<Collider>> places;
  for (auto& each : cellManager->object->GetAllDown<Collider>()) {
    bool isTarget = each->object->tag == Tag::Target;
    // A target that is touched already is left to the trigger, or it would be told twice.
    if (isTarget && collider->IsTouching(each)) return;
    // Wrong places join the list so that one of them, if nearer, wins over the target and nothing
    // is told.
    bool isWrongPlace = each->isTrigger && !each->object->Get<Drag>();
    if (isTarget || isWrongPlace) places.push_back(each);
  }
  auto place = PlaceBeside(*collider, home, places);
  if (!place || !place->IsEnabled() || place->object->tag != Tag::Target) return;  // taken, or wrong
  // Set before Tell, because the level may move the thing onto the place in answer, and
  // OnTriggerEntered has to know that contact as told.
  reached = place;
  Tell(place);
}

// What was carried here lies on the last place that it has reached. But several things may be given at once.
void CollisionEnterListener::OnFrame() {
  List<Ref<Collider>> arrived;
  // Walks over a copy, since passing shrinks inside the loop.
  for (auto& other : List(passing))
    if (!IsHeld(*object) && !IsHeld(*other->object)) passing.Remove(other), arrived.Add(other);
  // Contacts are kept in the order in which they came, so the last is the newest. A thing without
  // a Drag, onto which others are dropped, keeps them all.
  if (arrived.Count() > 1 && object->Get<Drag>()) arrived = {arrived.back()};
  for (auto& other : arrived)
    if (!other->IsLeaving()) Tell(other);  // or another place has just taken it
}

void CollisionEnterListener::OnTriggerEntered(Ref<Collider> other) {
  bool isPassing = whenLetGo && (IsHeld(*object) || IsHeld(*other->object));
  if (isPassing) {
    if (IsMeant(*other->object)) passing.Add(other);
    return;
  }
  // Any trigger counts here, right or wrong, and keeps TouchBeside from choosing a place
  // afterwards.
  hasTouched = hasTouched || other->isTrigger;
  if (other != reached) Tell(other);
}

// Carried off again before it was let go, the place no longer counts.
void CollisionEnterListener::OnTriggerLeft(Ref<Collider> other) { passing.Remove(other); }

bool CollisionEnterListener::IsMeant(const SceneObject& other) const {
  return other.tag == Tag::Target || (interactWithinPlayers && other.tag == Tag::Player);
}

void CollisionEnterListener::Tell(Ref<Collider> other) {
  if (!IsEnabled() || !cellManager || object->tag != Tag::Player) return;
  // On its way home a thing crosses other places, which it isn't meant for.
  if (IsFlyingHome(*object) || IsFlyingHome(*other->object)) return;
  if (other->object->tag == Tag::Target) {
    LogOf(*this).Info(object->name + " touched a target");
    // Switched off before the level hears of it, so a contact caused by the answer isn't told as
    // well.
    if (onlyOnce) SetEnabled(false);
    if (interactWithTarget) Report(true, other);
    else cellManager->NextStep();
  }
  if (interactWithinPlayers && other->object->tag == Tag::Player) {
    LogOf(*this).Info(object->name + " touched another player object");
    Report(true, other);
  }
}

void CollisionExitListener::OnTriggerLeft(Ref<Collider> other) {
  if (!IsRunning() || !cellManager || object->tag != Tag::Player || other->object->tag != Tag::Target) return;
  LogOf(*this).Info(object->name + " left a target");
  Report(false, other);
}

void ContactCall::OnTriggerEntered(Ref<Collider> other) {
  if (!IsEnabled() || other->object->name != targetName) return;
  // Off before the call, so whatever the action sets moving can't raise it again.
  SetEnabled(false);
  action.RaiseGuarded();
}
