#include "engine/touch/Touch.hpp"

#include <deque>

#include "engine/app/App.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/PointerTarget.hpp"
#include "engine/ui/Hit.hpp"
#include "engine/ui/ScrollView.hpp"

namespace engine {
namespace {

constexpr float DragDistance = 10;
constexpr float MoveXPerPixel = 0.05f;
constexpr double StandingTime = 0.75 / 60;  // of a finger before it lifts: a frame, or two where they are short

struct Input {
  enum Kind { Down, Move, Up } kind;
  int64_t id;
  Vector2 position;
};

// What one finger does to the interface.
struct Press {
  Ref<Finger> finger = New<Finger>();
  int64_t id = -1;  // none: the next finger may take it
  double downTime = 0, moveTime = 0;
  bool isNew = false, isEnding = false, isCancelled = false;
  bool isBlocked = false;     // went down on a lock, which alone has its pointer events
  bool isInPause = false;     // went down while the game stood still, which must not notice
  Ref<Graphic> lock;          // the nearest one there, perhaps behind what was touched
  Ref<SceneObject> front;     // what the finger went down on
  Ref<SceneObject> pressed;   // who took the press
  Ref<SceneObject> under;     // what the finger is on
  Ref<SceneObject> entered;   // who took the entering
  Ref<SceneObject> dragged;   // who takes the drag
  bool hasTravelled = false;  // far enough for a drag
  bool isScroll = false;      // so no click will follow
  // From what the finger went down on to the top; of a lock, that alone.
  List<Ref<SceneObject>> way;
};

struct State {
  std::vector<Input> inputs;
  std::deque<Press> presses;  // by finger index
  bool isBackPressed = false, isMenuPressed = false;
  bool isTelling = false, mustRelease = false;
};

State& All() {
  static auto& state = *new State;
  return state;
}

using Hook = void (PointerTarget::*)(PointerEvent&);

PointerEvent EventOf(const Press& press) {
  PointerEvent event;
  event.finger = press.finger;
  event.position = press.finger->position, event.delta = press.finger->delta;
  event.pressPosition = press.finger->startPosition;
  return event;
}

bool TakesPart(const Ref<SceneObject>& object) {
  return object && object->IsActiveInHierarchy() && !object->IsLeaving();
}

// Calls the hook of all targets on the object; tells whether one of them took it.
bool Tell(const Ref<SceneObject>& object, Hook hook, PointerEvent& event) {
  bool isTaken = false;
  if (!TakesPart(object)) return false;
  for (auto& target : object->GetAll<PointerTarget>()) {
    auto component = target.As<Component>();
    if (!component || !component->IsRunning() || component->IsLeaving()) continue;  // perhaps since the one before
    event.isPassedOn = false;
    Guarded("pointer event", [&] { ((*target).*hook)(event); });
    isTaken |= !event.isPassedOn;
  }
  return isTaken;
}

// From the object upwards to the first that the call answers for. What a lock does not take ends there.
template <class F>
Ref<SceneObject> Climb(const Press& press, Ref<SceneObject> object, F takes) {
  while (TakesPart(object)) {
    Ref<SceneObject> above = press.isBlocked ? nullptr : object->Parent();
    if (takes(object)) return object;
    object = above;
  }
  return nullptr;
}

Ref<SceneObject> Offer(const Press& press, const Ref<SceneObject>& object, Hook hook, PointerEvent& event) {
  return Climb(press, object, [&](auto& place) { return Tell(place, hook, event); });
}

Ref<SceneObject> FrontAt(Vector2 point) {
  auto hits = HitTest(point);
  return hits.empty() ? nullptr : hits[0]->object;
}

Ref<Graphic> LockAt(Vector2 point) {
  for (auto& hit : HitTest(point))
    if (hit->blocksFingers) return hit;
  return nullptr;
}

// Leaves what the finger is no longer on and enters what is there now.
void Enter(Press& press) {
  auto front = FrontAt(press.finger->position);
  if (press.isBlocked && front != press.front) front = nullptr;
  if (front == press.under) return;
  press.under = front;
  auto event = EventOf(press);
  if (press.entered && !(front && front->IsBelow(*press.entered)))
    Tell(std::exchange(press.entered, nullptr), &PointerTarget::OnPointerExit, event);
  auto taker = Climb(press, front, [&](auto& place) {
    return place == press.entered || Tell(place, &PointerTarget::OnPointerEnter, event);
  });
  if (taker == press.entered) return;
  Tell(std::exchange(press.entered, taker), &PointerTarget::OnPointerExit, event);
}

void BeginPress(Press& press) {
  for (auto& place : press.way)
    if (auto view = place ? place->Get<ScrollView>() : nullptr) {
      press.isScroll |= view->IsMoving();  // whoever stops it chooses nothing
      view->StopMovement();
    }
  Enter(press);
  auto event = EventOf(press);
  press.pressed = Offer(press, press.front, &PointerTarget::OnPointerDown, event);
  if (!press.pressed) press.pressed = press.front;
}

void BeginDrag(Press& press) {
  auto event = EventOf(press);
  event.delta = press.finger->Travel();
  // A list goes on when it has dropped the row that the finger went down on.
  for (auto& place : press.way) {
    bool isBegun = Tell(place, &PointerTarget::OnBeginDrag, event);
    // Some want to know of the movements alone.
    if (!Tell(place, &PointerTarget::OnDrag, event) && !isBegun) continue;
    press.dragged = place;
    break;
  }
  press.isScroll |= event.isScroll;
}

void EndDrag(Press& press) {
  auto event = EventOf(press);
  Tell(std::exchange(press.dragged, nullptr), &PointerTarget::OnEndDrag, event);
}

void StepDrag(Press& press) {
  // What fell asleep under the finger stays where it was.
  if (auto& held = press.dragged ? press.dragged : press.front; held && held->IsAsleep()) return;
  if (!press.hasTravelled) {
    press.hasTravelled = press.finger->Travel().Length() >= DragDistance;
    if (press.hasTravelled) BeginDrag(press);
  } else if (press.dragged && press.finger->delta != Vector2()) {
    auto event = EventOf(press);
    Tell(press.dragged, &PointerTarget::OnDrag, event);
  }
}

// A lock that has appeared over a list stops its scrolling.
void StopLockedScroll(Press& press) {
  if (!press.isScroll || !press.dragged) return;
  for (auto& hit : HitTest(press.finger->startPosition)) {
    if (hit->blocksFingers && hit != press.lock) return EndDrag(press);
    if (hit == press.lock || hit->object->IsBelow(*press.dragged)) return;
  }
}

void EndPress(Press& press) {
  auto event = EventOf(press);
  auto front = FrontAt(press.finger->position);
  bool isClick = !press.isScroll && !press.isCancelled && front && press.pressed && front->IsBelow(*press.pressed);
  // What lies on a button and is dragged away doesn't press it.
  if (isClick && press.dragged && press.dragged != press.pressed) isClick = !press.dragged->IsBelow(*press.pressed);
  Offer(press, press.pressed, &PointerTarget::OnPointerUp, event);
  if (isClick) Offer(press, press.pressed, &PointerTarget::OnPointerClick, event);
  EndDrag(press);
  Tell(press.entered, &PointerTarget::OnPointerExit, event);
  press.id = -1, press.isEnding = false;
}

void StepPress(Press& press) {
  if (press.isNew) return BeginPress(press);
  if (press.isCancelled) return EndPress(press);
  StopLockedScroll(press);
  StepDrag(press);
  Enter(press);
  if (press.isEnding) EndPress(press);
}

Press* FindPress(int64_t id) {
  for (auto& press : All().presses)
    if (press.id == id) return &press;
  return nullptr;
}

Press& FreePress() {
  if (auto free = FindPress(-1)) return *free;
  auto& presses = All().presses;
  auto& press = presses.emplace_back();
  press.finger->index = static_cast<int>(presses.size()) - 1;
  return press;
}

void PutDown(int64_t id, Vector2 position) {
  auto& press = FreePress();
  auto& finger = *press.finger;
  press = Press{
      .finger = press.finger, .id = id, .downTime = Time::unscaledNow, .isNew = true, .isInPause = App::IsPaused()};
  finger.startPosition = finger.position = position;
  finger.isDown = true, finger.age = 0;
  press.front = FrontAt(position);
  press.lock = LockAt(position);
  press.isBlocked = press.lock && press.lock->object == press.front;
  for (auto place = press.front; place; place = press.isBlocked ? nullptr : place->Parent()) press.way.Add(place);
  finger.isOverUi = static_cast<bool>(press.front);
}

// Most fingers still move when they lift.
bool HasJustMoved(const Press& press) {
  if (press.finger->delta != Vector2()) return true;
  return !App::IsPaused() && Time::unscaledNow - press.moveTime < StandingTime;
}

// A finger's movements and its lifting come a frame after its down, and its lifting after its last movement was seen by
// the physics, too: so all know where it went down and how far it came. A new finger comes after one that lifts, so
// that it gets the lower index.
bool MustWait(const Input& input, const std::vector<Input>& later) {
  auto& presses = All().presses;
  bool isDown = input.kind == Input::Down;
  if (std::any_of(later.begin(), later.end(),
                  [&](auto& other) { return other.id == input.id || (isDown && other.kind == Input::Up); }))
    return true;
  return std::any_of(presses.begin(), presses.end(), [&](auto& press) {
    if (press.id != input.id) return press.isEnding && isDown;
    return press.isNew || press.isEnding || (input.kind == Input::Up && HasJustMoved(press));
  });
}

void TakeInputs() {
  std::vector<Input> later;
  for (auto& input : std::exchange(All().inputs, {})) {
    auto press = FindPress(input.id);
    if (MustWait(input, later)) {
      later.push_back(input);
    } else if (input.kind == Input::Down) {
      if (!press) PutDown(input.id, input.position);
    } else if (press && input.kind == Input::Move) {
      press->finger->delta += input.position - press->finger->position;
      press->finger->position = input.position;
      press->moveTime = Time::unscaledNow;
    } else if (press) {
      press->isEnding = true;
    }
  }
  All().inputs = std::move(later);
}

bool IsForGame(const Press& press) { return press.id >= 0 && !press.isBlocked && !press.isInPause; }

void UpdatePointer() {
  auto& presses = All().presses;
  auto first = presses.empty() || !IsForGame(presses[0]) ? nullptr : &presses[0];
  bool wasHeld = std::exchange(Pointer::isHeld, first && !first->isEnding);
  Pointer::wentDown = Pointer::isHeld && !wasHeld;
  Pointer::wentUp = wasHeld && !Pointer::isHeld;
  if (first) Pointer::position = first->finger->position;
  Pointer::moveX = first ? first->finger->delta.x * MoveXPerPixel : 0;
}

void RaiseFingerEvents(const Press& press) {
  auto& finger = press.finger;
  if (press.isNew) Touch::FingerDown.RaiseAwake(finger);
  if (!press.isEnding) return Touch::FingerUpdate.RaiseAwake(finger);
  Touch::FingerUp.RaiseGuarded(finger);
  if (press.isCancelled || finger->age > Touch::tapTime) return;
  float travel = finger->Travel().Length();
  if (travel <= Touch::TapDistance) Touch::FingerTap.RaiseAwake(finger);
  if (travel >= Touch::SwipeDistance) Touch::FingerSwipe.RaiseAwake(finger);
}

void BeginStep() {
  for (auto& press : All().presses) {
    press.isNew = false;
    press.finger->delta = {};
    if (press.finger->isDown) press.finger->age = static_cast<float>(Time::unscaledNow - press.downTime);
  }
}

// All finger events come before the first pointer event.
void TellAll() {
  auto& presses = All().presses;
  All().isTelling = true;
  for (auto& press : presses)
    if (press.isEnding) press.finger->isDown = false;
  for (auto& press : presses)
    if (IsForGame(press)) RaiseFingerEvents(press);
  for (auto& press : presses)
    if (press.id >= 0) StepPress(press);
  All().isTelling = false;
  if (std::exchange(All().mustRelease, false)) Touch::ReleaseAll();
}

}  // namespace

List<Ref<Finger>> Touch::Fingers() {
  List<Ref<Finger>> down;
  for (auto& press : All().presses)
    if (press.finger->isDown) down.push_back(press.finger);
  return down;
}

bool Touch::AnyDown() { return !Fingers().empty(); }
bool Touch::AnyNew() {
  auto& presses = All().presses;
  return std::any_of(presses.begin(), presses.end(), [](auto& press) { return press.isNew; });
}

List<Ref<Finger>> Pointer::Touches() {
  List<Ref<Finger>> touches;
  for (auto& press : All().presses)
    if (press.finger->isDown && !press.isBlocked && press.id != Touch::MouseId) touches.push_back(press.finger);
  return touches;
}

void Touch::Down(int64_t id, Vector2 position) { All().inputs.push_back({Input::Down, id, position}); }
void Touch::Move(int64_t id, Vector2 position) { All().inputs.push_back({Input::Move, id, position}); }
void Touch::Up(int64_t id) { All().inputs.push_back({Input::Up, id, {}}); }
void Touch::Back() { All().isBackPressed = true; }
void Touch::Menu() { All().isMenuPressed = true; }

void Touch::ReleaseAll() {
  // Whoever is told of a finger may leave the game, as a button that shows an ad: the round goes on first.
  if ((All().mustRelease = All().isTelling)) return;
  All().inputs.clear();
  BeginStep();
  for (auto& press : All().presses) press.isEnding = press.isCancelled = press.id >= 0;
  TellAll();
}

void Touch::Frame() {
  BeginStep();
  TakeInputs();
  if (!App::IsPaused()) UpdatePointer();
  TellAll();
  if (std::exchange(All().isBackPressed, false) && !App::IsPaused()) BackPressed.RaiseGuarded();
  if (std::exchange(All().isMenuPressed, false) && !App::IsPaused()) MenuPressed.RaiseGuarded();
}

}  // namespace engine
