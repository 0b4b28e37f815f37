#include "engine/touch/Touch.hpp"

#include <deque>

#include "engine/scene/SceneObject.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/PointerTarget.hpp"
#include "engine/ui/Hit.hpp"

namespace engine {
namespace {

constexpr float DragDistance = 10;
constexpr float MoveXPerPixel = 0.05f;

struct Input {
  enum Kind { Down, Move, Up } kind;
  int64_t id;
  Vector2 position;
};

using Hook = void (PointerTarget::*)(PointerEvent&);

// What one finger does to the interface.
struct Press {
  Ref<Finger> finger = New<Finger>();
  int64_t id = -1;
  bool isBlocked = false;         // went down on a lock
  bool isNew = false, isEnding = false, isCancelled = false;
  Ref<SceneObject> front;         // what the finger went down on
  Ref<SceneObject> pressed;       // who took the press
  Ref<SceneObject> entered;
  Ref<SceneObject> dragged;       // who took the drag
  bool isDragging = false, isScrolling = false;
};

struct State {
  std::deque<Input> inputs;
  List<std::shared_ptr<Press>> presses;
  bool isBackPressed = false;
};

State& All() {
  static auto& state = *new State;
  return state;
}

PointerEvent EventOf(const Press& press) {
  PointerEvent event;
  event.finger = press.finger;
  event.position = press.finger->position, event.delta = press.finger->delta;
  event.pressPosition = press.finger->startPosition;
  return event;
}

// Calls the hook of all targets on the object; tells whether one of them took it.
bool Tell(const Ref<SceneObject>& object, Hook hook, PointerEvent& event) {
  bool isTaken = false;
  if (!object || !object->IsActiveInHierarchy() || object->IsLeaving()) return false;
  for (auto& target : object->GetAll<PointerTarget>()) {
    auto component = target.As<Component>();
    if (!component || !component->IsRunning()) continue;
    event.isPassedOn = false;
    Guarded("pointer event", [&] { ((*target).*hook)(event); });
    isTaken |= !event.isPassedOn;
  }
  return isTaken;
}

// From the object upwards to the first that takes it.
Ref<SceneObject> Bubble(Ref<SceneObject> object, Hook hook, PointerEvent& event) {
  while (object) {
    Ref<SceneObject> above = object->Parent();
    if (Tell(object, hook, event)) return object;
    object = above;
  }
  return nullptr;
}

Ref<Graphic> FrontAt(Vector2 point) {
  auto hits = HitTest(point);
  return hits.empty() ? nullptr : hits[0];
}

void Enter(Press& press, const Ref<SceneObject>& front) {
  auto event = EventOf(press);
  if (press.entered && front && front->IsBelow(*press.entered)) return;
  if (press.entered) Tell(press.entered, &PointerTarget::OnPointerExit, event);
  press.entered = Bubble(front, &PointerTarget::OnPointerEnter, event);
}

void BeginPress(Press& press) {
  auto event = EventOf(press);
  Enter(press, press.front);
  press.pressed = Bubble(press.front, &PointerTarget::OnPointerDown, event);
  if (!press.pressed) press.pressed = press.front;
}

void EndDrag(Press& press) {
  if (!press.isDragging) return;
  press.isDragging = false;
  auto event = EventOf(press);
  Tell(std::exchange(press.dragged, nullptr), &PointerTarget::OnEndDrag, event);
}

void StepDrag(Press& press) {
  auto& finger = *press.finger;
  auto event = EventOf(press);
  if (!press.isDragging && press.front && !press.dragged && finger.Travel().Length() >= DragDistance) {
    press.dragged = Bubble(press.front, &PointerTarget::OnBeginDrag, event);
    press.isDragging = static_cast<bool>(press.dragged);
    press.isScrolling |= event.isScroll;
    event.delta = finger.Travel();
    if (!press.dragged) press.front = nullptr;  // nobody here is dragged by this finger
  } else if (finger.delta == Vector2()) {
    return;
  }
  if (press.isDragging) Tell(press.dragged, &PointerTarget::OnDrag, event);
}

void EndPress(Press& press) {
  auto event = EventOf(press);
  auto front = FrontAt(press.finger->position);
  bool isOver = front && press.pressed && front->object->IsBelow(*press.pressed);
  Tell(press.pressed, &PointerTarget::OnPointerUp, event);
  if (isOver && !press.isScrolling && !press.isCancelled) Bubble(press.pressed, &PointerTarget::OnPointerClick, event);
  EndDrag(press);
  if (press.entered) Tell(press.entered, &PointerTarget::OnPointerExit, event);
  press.front = press.pressed = press.entered = press.dragged = nullptr;
}

void StepPress(Press& press) {
  if (press.isNew) BeginPress(press);
  if (press.isBlocked) return;
  auto front = FrontAt(press.finger->position);
  if (!press.isNew) Enter(press, front ? front->object : nullptr);
  // A lock that appears over a list stops its scrolling.
  if (press.isScrolling && press.isDragging && front && front->blocksFingers) EndDrag(press);
  StepDrag(press);
}

std::shared_ptr<Press> FindPress(int64_t id) {
  for (auto& press : All().presses)
    if (press->id == id) return press;
  return nullptr;
}

std::shared_ptr<Press> FreePress() {
  auto& presses = All().presses;
  for (auto& press : presses)
    if (press->id < 0) return press;
  auto press = std::make_shared<Press>();
  press->finger->index = presses.Count();
  presses.push_back(press);
  return press;
}

void PutDown(int64_t id, Vector2 position) {
  auto press = FreePress();
  auto finger = press->finger;
  *press = Press{.finger = finger, .id = id, .isNew = true};
  finger->isDown = true, finger->age = 0, finger->delta = {};
  finger->startPosition = finger->position = position;
  auto front = FrontAt(position);
  finger->isOverUi = static_cast<bool>(front);
  press->isBlocked = front && front->blocksFingers;
  if (front && !press->isBlocked) press->front = front->object;
}

// Takes what has arrived, but never a finger's down and up in one frame.
void TakeInputs() {
  auto& inputs = All().inputs;
  std::deque<Input> later;
  for (auto& input : inputs) {
    bool waits = std::any_of(later.begin(), later.end(), [&](auto& other) { return other.id == input.id; });
    auto press = FindPress(input.id);
    if (waits || (press && input.kind == Input::Up && press->isNew) || (press && press->isEnding && input.kind == Input::Down)) {
      later.push_back(input);
    } else if (input.kind == Input::Down) {
      if (!press) PutDown(input.id, input.position);
    } else if (press && input.kind == Input::Move) {
      press->finger->delta += input.position - press->finger->position;
      press->finger->position = input.position;
    } else if (press) {
      press->isEnding = true;
    }
  }
  inputs = std::move(later);
}

void UpdatePointer(const List<std::shared_ptr<Press>>& presses) {
  bool wasHeld = Pointer::isHeld;
  auto first = presses.empty() ? nullptr : presses[0];
  Pointer::isHeld = first && first->id >= 0 && !first->isEnding;
  Pointer::wentDown = Pointer::isHeld && !wasHeld;
  Pointer::wentUp = wasHeld && !Pointer::isHeld;
  if (first && first->id >= 0) Pointer::position = first->finger->position;
  Pointer::moveX = first && first->id >= 0 ? first->finger->delta.x * MoveXPerPixel : 0;
}

void RaiseFingerEvents(const Press& press) {
  auto& finger = press.finger;
  if (press.isNew) Touch::FingerDown.RaiseGuarded(finger);
  if (finger->isDown) Touch::FingerUpdate.RaiseGuarded(finger);
  if (!press.isEnding) return;
  Touch::FingerUp.RaiseGuarded(finger);
  if (press.isCancelled || finger->age > Touch::tapTime) return;
  float travel = finger->Travel().Length();
  if (travel <= Touch::TapDistance) Touch::FingerTap.RaiseGuarded(finger);
  if (travel >= Touch::SwipeDistance) Touch::FingerSwipe.RaiseGuarded(finger);
}

}  // namespace

List<Ref<Finger>> Touch::Fingers() {
  List<Ref<Finger>> down;
  for (auto& press : All().presses)
    if (press->finger->isDown) down.push_back(press->finger);
  return down;
}

List<Ref<Finger>> Pointer::Touches() {
  List<Ref<Finger>> touches;
  for (auto& press : All().presses)
    if (press->finger->isDown && press->id >= Touch::FirstTouchId) touches.push_back(press->finger);
  return touches;
}

bool Touch::AnyDown() { return !Fingers().empty(); }

void Touch::Down(int64_t id, Vector2 position) { All().inputs.push_back({Input::Down, id, position}); }
void Touch::Move(int64_t id, Vector2 position) { All().inputs.push_back({Input::Move, id, position}); }
void Touch::Up(int64_t id) { All().inputs.push_back({Input::Up, id, {}}); }
void Touch::Back() { All().isBackPressed = true; }

void Touch::ReleaseAll() {
  All().inputs.clear();
  for (auto& press : All().presses)
    if (press->id >= 0) press->isEnding = press->isCancelled = true;
}

void Touch::Frame() {
  auto& state = All();
  if (std::exchange(state.isBackPressed, false)) BackPressed.RaiseGuarded();
  if (state.inputs.empty() && !Pointer::wentUp && !AnyDown()) return;
  for (auto& press : state.presses) {
    press->isNew = false;
    press->finger->delta = {};
    if (press->finger->isDown) press->finger->age += Time::unscaledDt;
  }
  TakeInputs();
  UpdatePointer(state.presses);
  // Handlers may bring new fingers or release all.
  auto presses = state.presses;
  for (auto& press : presses) {
    if (press->id < 0) continue;
    if (press->isEnding) press->finger->isDown = false;
    if (!press->isBlocked) RaiseFingerEvents(*press);
  }
  for (auto& press : presses) {
    if (press->id < 0) continue;
    if (!press->isBlocked) StepPress(*press);
    if (!press->isEnding) continue;
    if (!press->isBlocked) EndPress(*press);
    press->id = -1, press->isEnding = false;
  }
}

}  // namespace engine
