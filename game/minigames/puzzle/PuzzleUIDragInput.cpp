/*
 * Lets one finger at a time drag a shape by its physics body. A finger that comes down picks the
 * shape with the nearest cell, makes its body Dynamic and shrinks its colliders; each physics step
 * then moves the body under the finger. Lifting the finger, disabling the component or a call from
 * outside all end in Release, which undoes this and tells the listeners. A set _activeBody means
 * that a drag is under way; _finger and _pressedPoint count only as long as it is set.
 */
#include "game/minigames/puzzle/PuzzleUIDragInput.hpp"

#include <limits>

#include "engine/data/Format.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/levels/framework/toolkit/SingleTouchController.hpp"

FIELDS(PuzzleUIDragInput, shapeParentPrefix, shapeChildPrefix, nearestThresholdPx, logNearestDebug)

void PuzzleUIDragInput::OnEnabled() {
  Touch::FingerDown.Add(this, &PuzzleUIDragInput::OnFingerDown);
  Touch::FingerUp.Add(this, &PuzzleUIDragInput::OnFingerUp);
}

void PuzzleUIDragInput::OnDisabled() {
  Touch::FingerDown.Remove(this, &PuzzleUIDragInput::OnFingerDown);
  Touch::FingerUp.Remove(this, &PuzzleUIDragInput::OnFingerUp);
  // Without this the shape would stay Dynamic with small colliders, and the set _activeBody would
  // block later grabs.
  if (_activeBody) Release(_activeBody->object);
}

bool PuzzleUIDragInput::IsCell(const SceneObject& cell) const {
  return cell.name.starts_with(shapeChildPrefix) && cell.tag != "Ground" && cell.Parent() &&
         cell.Parent()->name.starts_with(shapeParentPrefix);
}

List<Ref<SceneObject>> PuzzleUIDragInput::Shapes() const {
  List<Ref<SceneObject>> shapes;
  for (auto& cell : object->GetAllDown<BoxCollider>())
    if (auto shape = cell->object->Parent(); IsCell(*cell->object) && !shapes.Contains(shape)) shapes.push_back(shape);
  return shapes;
}

Ref<SceneObject> PuzzleUIDragInput::GetNearestShape(Vector2 point) const {
  float least = std::numeric_limits<float>::max();
  Ref<SceneObject> nearest;
  for (auto& cell : object->GetAllDown<BoxCollider>()) {
    if (!IsCell(*cell->object)) continue;
    float distance = Distance(*cell->object, point);
    // Later ones lie in front.
    if (distance < least || (distance == 0 && least == 0)) least = distance, nearest = cell->object->Parent();
  }
  if (logNearestDebug)
    LogOf(object).Info(nearest
                           ? Format("[NearestShape] best={0} dist={1:0.0}px threshold={2:0.0}px scaleFactor={3:0.###}",
                                    nearest->name, least, nearestThresholdPx, Canvas::Of(object)->ScaleFactor())
                           : "[NearestShape] no candidates (prefix=" + shapeChildPrefix + ")");
  // With no cell at all, least is still the largest float and the answer is null. With a threshold
  // of 60, a cell 45 px away is taken and one 61 px away isn't.
  return least <= nearestThresholdPx ? nearest : nullptr;
}

void PuzzleUIDragInput::OnFingerDown(Ref<Finger> finger) {
  constexpr float DraggedSize = 0.8f;  // so that it slips through gaps
  if (_activeBody || ScreenLocationUtility::IsCovered(*object, finger->position)) return;
  auto shape = GetNearestShape(finger->position);
  auto body = shape ? shape->Get<Body2D>() : nullptr;
  if (!body || body->type == BodyType::Static) return;
  if (logNearestDebug) LogOf(object).Info("[Select] " + shape->name);
  _finger = finger, _activeBody = body;
  _pressedPoint = shape->ToLocal(finger->position);
  _colliders.clear();
  for (auto& collider : shape->GetAllDown<BoxCollider>(WithInactive)) _colliders.push_back({collider, collider->size});
  ColliderScale(DraggedSize);
  body->type = BodyType::Dynamic;
  body->freezeRotation = true;
  Grabbed.Raise(shape);
}

// Only now: another finger may have taken the shape away in this frame.
void PuzzleUIDragInput::OnPhysicsStep() {
  if (_activeBody) _activeBody->MoveTo(PlaceUnder(*_finger));
}

// The way from the pressed point to the shape's position is worked out anew from its present
// scale. Pressed at local x 40, the shape lies 20 to the left of the finger at scale 0.5 and 40 at
// scale 1.
Vector2 PuzzleUIDragInput::PlaceUnder(const Finger& finger) const {
  auto& shape = *_activeBody->object;
  return finger.position + Vector2(shape.WorldPosition() - shape.ToWorld(_pressedPoint));
}

void PuzzleUIDragInput::OnFingerUp(Ref<Finger> finger) {
  if (!_activeBody || finger != _finger) return;
  // Nothing stops triggers: they lie where the finger lets them go.
  if (_colliders.front().first->isTrigger) {
    auto& shape = _activeBody->object;
    shape->SetWorldPosition(Vector3{PlaceUnder(*finger), shape->WorldPosition().z});
  }
  Release(_activeBody->object);
}

void PuzzleUIDragInput::Release(const Ref<SceneObject>& shape) {
  if (!_activeBody || _activeBody->object != shape) return;
  ColliderScale(1);
  _activeBody->type = BodyType::Kinematic;
  _activeBody->velocity = {};
  // Cleared before the event, so that a listener that calls Release again for this shape, as
  // BlocksCellManager does through FlyTo, returns at the first line.
  _activeBody = nullptr;
  Released.Raise(shape);
}

void PuzzleUIDragInput::ColliderScale(float scale) {
  // The stored size goes back first, so that scales don't multiply: a size of 100 becomes 80 in
  // the hand, and scale 1 brings back 100.
  for (auto& [collider, size] : _colliders) {
    if (!collider) continue;
    collider->size = size;
    if (scale != 1) collider->size = collider->Extent() * scale;
  }
}
