/*
 * Lets the player lift toys from a table in front of the camera and bring them in pairs to a box
 * with lids. Start-up copies two toys of each kind; a press picks one, a drag moves it, a release
 * drops it. The target controller is asked whether a toy may be taken, and is handed a pair when a
 * toy is let go over its twin. A rejected pair is thrown back, an accepted one shrinks while
 * OnFrame moves the lids. Local z is the depth seen from the camera.
 */
#include "game/minigames/tablepairs/TableTopPairingGameController.hpp"

#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Random.hpp"
#include "engine/physics3d/Space3D.hpp"
#include "engine/time/Time.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/minigames/worlds/Feel.hpp"

FIELDS(TableTopPairingGameController, TableTopObjects, (Target, Needed()), (LeftLid, Needed()), (RightLid, Needed()),
       (LiftPositionIndicator, Needed()), AudioPlayer, OpeningClip, PickClip, AcceptClip, RejectClip, DoorOpeningClip,
       DoorClosingClip, LidOpeningDuration, distance)

namespace {

constexpr float MostSideways = 3;  // of what is thrown back

}  // namespace

void TableTopPairingGameController::OnStarted() {
  // The lids must be shut when this runs, since their offsets are counted from these places.
  LeftLidInitPosition = LeftLid->LocalPosition(), RightLidInitPosition = RightLid->LocalPosition();
  rejectImpulseVector = {3, 2, 9};
  ViewportLimits = {5, 7.5f}, TablePosition = {15, 0};
  cameraComponent = object->Get<Camera>();
  TargetController = Target->Get<TableTopPairingTargetController>();
  TargetController->GameController = this;
  for (int kind = 0; kind < TableTopObjects.Count(); ++kind)
    for (int order : {1, 2}) AddItem(kind, order);
  numberOfRemainingItems = tableTopObjectInstances.Count();
  PlayClip(OpeningClip, true);
  float reference = TablePosition.y;
  // With the table at depth 15 and the indicator at 12 this is 12 / 15 = 0.8, the share of the
  // depth at which a lifted toy is held.
  elevationCoefficient = (reference - LiftPositionIndicator->LocalPosition().z) / (reference - TablePosition.x);
}

void TableTopPairingGameController::AddItem(int kind, int order) {
  constexpr float Spread = 0.4f;  // of the table's half
  auto item = Copy(TableTopObjects[kind], object);
  item->tag = Core::Tag::Target;
  item->name = TableTopPairingTargetController::GetItemName(kind, order);
  float depth = TablePosition.x, x = Random::Real(-Spread, Spread) * ViewportLimits.x,
        y = Random::Real(-Spread, Spread) * ViewportLimits.y;
  // Depth runs from 9 to 15, so toys start at different heights and fall onto the table; x stays
  // within 2 and y within 3 of the middle.
  item->SetLocalPosition({x, y, Random::Real(depth - Spread * depth, depth)});
  item->SetActive(true);
  tableTopObjectInstances.Set(item->name, item);
}

void TableTopPairingGameController::OnFingerDown(Vector2 position) {
  ThreeDimWorldControllerBase::OnFingerDown(position);
  if (!IsInputInsideLimits) return;
  // A toy still held from an earlier press must be released first, or PickItem would replace it
  // and leave it hanging without gravity.
  DropItem();
  PickItem();
}

void TableTopPairingGameController::PickItem() {
  constexpr float Thickness = 0.5f;
  Vector2 pixel = ViewportTouchPosition * Vector2{static_cast<float>(cameraComponent->PixelWidth()),
                                                  static_cast<float>(cameraComponent->PixelHeight())};
  Vector3 from = cameraComponent->object->WorldPosition(), way = cameraComponent->ScreenToWorld(pixel, 1) - from;
  Ref<SceneObject> item;
  for (auto& hit : PhysicsSpace3D::Of(object)->SphereCast(from, way, Thickness, 2 * TablePosition.x))
    if (!item && hit.collider->object->tag == Core::Tag::Target) item = hit.collider->object;
  if (!item) {
    // A miss on the toys may still be a knock on the box: the ray is followed to the box's depth
    // and compared with half its size.
    Vector3 beside = from + way * Target->LocalPosition().z - Target->WorldPosition();
    Vector3 room = Target->Get<BoxCollider3D>()->size / 2;
    if (std::fabs(beside.x) < room.x && std::fabs(beside.y) < room.y) RattleLids();
    return;
  }
  if (TargetController->IsBeingJudged(item)) return;
  if (TargetController->IsItemSelectedBefore(item)) return RejectItem(item, 0.0f);
  pickedObject = item;
  item->SetLocalAngles({90, 0, 0});
  PlayClip(PickClip, true);
  Feel::Vibrate(Feel::UIVibrationType::Light);
  auto body = item->Get<Body3D>();
  // Physics must not pull, turn or sink the toy while it is held; DropItem and RejectItem undo
  // this.
  body->useGravity = false, body->velocity = {};
  body->freezeRotation = body->freezeZ = true;
  auto [x, y, z] = item->LocalPosition();
  item->SetLocalPosition({x, y, TablePosition.x * elevationCoefficient});
}

void TableTopPairingGameController::OnFingerDrag(Vector2 position) {
  if (!pickedObject) return;
  TranslateInput(position);
  if (!IsInputInsideLimits) return DropItem();
  auto [x, y, z] = TranslatedTouchPosition;
  // Scaling all three keeps the toy on the line of sight: with 0.8, a touch at (4, 2) on the table
  // puts it at (3.2, 1.6, 12), still under the finger.
  pickedObject->SetLocalPosition(Vector3{x, y, TablePosition.x} * elevationCoefficient);
}

void TableTopPairingGameController::OnFingerUp() {
  ThreeDimWorldControllerBase::OnFingerUp();
  auto item = pickedObject;
  DropItem();
  if (auto twin = item ? TwinUnder(*item) : nullptr) TargetController->TakePair(item, twin);
}

Ref<SceneObject> TableTopPairingGameController::TwinUnder(const SceneObject& item) const {
  constexpr float Near = 1.3f;  // closer than two ever lie by themselves
  // What is lifted is nearer to the camera than what it covers.
  auto seen = [&](const SceneObject& one) {
    auto [x, y, z] = one.LocalPosition();
    // Carries both toys to the table's depth: x = 3.2 at depth 12 is seen at 3.2 * 15 / 12 = 4,
    // right over a twin lying at 4.
    return Vector2{x, y} * (TablePosition.x / z);
  };
  for (auto& [name, other] : tableTopObjectInstances)
    if (name != item.name && TableTopPairingTargetController::IsInPair(name, item.name) &&
        (seen(*other) - seen(item)).Length() < Near)
      return other;
  return nullptr;
}

void TableTopPairingGameController::DropItem() {
  auto item = std::exchange(pickedObject, nullptr);
  if (!item) return;
  droppedObject = item, dropTime = Time::now;
  auto body = item->Get<Body3D>();
  body->velocity = {}, body->useGravity = true;
  body->FreezePosition(false), body->freezeRotation = false;
}

bool TableTopPairingGameController::OnItemPlaced(Ref<SceneObject> placedItem, bool isRightItem) {
  // A drop counts once and for a quarter of a second: clearing droppedObject keeps a toy that
  // bounces back from being accepted again.
  constexpr double Fall = 0.25;
  if (pickedObject && pickedObject->name == placedItem->name) {
    pickedObject = nullptr;
    return true;
  }
  // A quick finger lets go before the box has noticed.
  if (droppedObject == placedItem && Time::now - dropTime < Fall) return droppedObject = nullptr, true;
  RejectItem(placedItem, isRightItem);
  return false;
}

// The two overloads differ by type alone: a bool picks the side of a random throw, a float is the
// sideways speed itself.
void TableTopPairingGameController::RejectItem(Ref<SceneObject> item, bool isRightItem) {
  float sideways = Random::Real(0, MostSideways);
  RejectItem(item, isRightItem ? sideways : -sideways);
}

void TableTopPairingGameController::RejectItem(Ref<SceneObject> item, float sideways) {
  TargetController->NullifyItemIfExists(item);
  auto body = item->Get<Body3D>();
  body->useGravity = true;
  body->FreezePosition(false), body->freezeRotation = false;
  body->AddVelocityChange({sideways, rejectImpulseVector.y, rejectImpulseVector.z});
}

void TableTopPairingGameController::RejectSelection(Ref<SceneObject> rightItem, Ref<SceneObject> leftItem) {
  PlayClip(RejectClip, true);
  Feel::Vibrate(Feel::UIVibrationType::Heavy);
  float sideways = Random::Real(0, MostSideways);
  RejectItem(rightItem, sideways), RejectItem(leftItem, -sideways);
  OnFailureDelegate.Raise(0);
}

void TableTopPairingGameController::AcceptSelection(Ref<SceneObject> rightItem, Ref<SceneObject> leftItem) {
  Routines::Start(Accept(rightItem, leftItem), object, Bind::Life);
}

Routine TableTopPairingGameController::Accept(Ref<SceneObject> rightItem, Ref<SceneObject> leftItem) {
  constexpr float Begin = 0.25f, End = 0.75f;
  // Counted before the first wait, so a second pair accepted meanwhile finds the right number and
  // just one of them is the last.
  numberOfRemainingItems -= 2;
  bool isLast = numberOfRemainingItems == 0;
  if (isLast) OnDecided.Raise();
  OpenLids();
  Vector3 rightScale = rightItem->localScale, leftScale = leftItem->localScale;
  Vector3 rightPlace = rightItem->LocalPosition(), leftPlace = leftItem->LocalPosition();
  bool hasSounded = false;
  for (float progress = 0; progress <= 1; progress += Time::dt / LidOpeningDuration) {
    if (progress > Begin && progress <= End) {
      if (!std::exchange(hasSounded, true)) PlayClip(AcceptClip, true);
      // Between a quarter and three quarters the toys shrink from full size to nothing while
      // moving one unit: at progress 0.5 both are half as large and have moved 0.5.
      float size = (End - progress) * 2, way = (progress - Begin) * 2;
      rightItem->localScale = rightScale * size, leftItem->localScale = leftScale * size;
      rightItem->SetLocalPosition(rightPlace - Vector3{way, 0}),
          leftItem->SetLocalPosition(leftPlace + Vector3{way, 0});
    }
    co_await NextFrame{};
  }
  rightItem->SetActive(false), leftItem->SetActive(false);
  if (isLast) OnSuccessDelegate.Raise(0);
}

// Lids that still close open again from where they are.
void TableTopPairingGameController::OpenLids() {
  PlayClip(DoorOpeningClip, false);
  currentLidState = LidState::InMotion;
  t = (RightLid->LocalPosition().x - RightLidInitPosition.x) / distance * LidOpeningDuration;
}

// They only open for a pair.
void TableTopPairingGameController::RattleLids() {
  constexpr float Way = 0.15f, Time = 0.3f;
  constexpr int Swings = 2;
  // Lids in motion are placed by OnFrame, which would fight with the swing.
  if (currentLidState != LidState::Closed) return;
  Feel::Sound("KnockWood");
  Tweens::PunchPosition(RightLid, {Way, 0}, Time, Swings, 0);
  Tweens::PunchPosition(LeftLid, {-Way, 0}, Time, Swings, 0);
}

void TableTopPairingGameController::PlaceLids(float offset) {
  RightLid->SetLocalPosition(RightLidInitPosition + Vector3{offset, 0});
  LeftLid->SetLocalPosition(LeftLidInitPosition - Vector3{offset, 0});
}

// The lids open in the first quarter, wait, and close in the last. With a duration of 2 seconds
// and a distance of 4, each stands 2 from its place at 0.5 seconds, starts back at 1.5 and is shut
// after 2.
void TableTopPairingGameController::OnFrame() {
  constexpr float Open = 0.25f, Closing = 0.75f;
  if (currentLidState == LidState::Closed) return;
  t += Time::dt;
  float progress = t / LidOpeningDuration;
  if (currentLidState == LidState::Closing) {
    PlaceLids(std::max(0.0f, 1 - progress) * distance * 2);
    if (progress > 1) currentLidState = LidState::Closed;
  } else if (progress <= Closing) {
    PlaceLids(std::min(progress, Open) * distance * 2);
  } else {
    currentLidState = LidState::Closing;
    PlayClip(DoorClosingClip, false);
  }
}

void TableTopPairingGameController::PlayClip(Ref<SoundClip> clip, bool isOnShot) {
  if (!clip || !AudioPlayer) return;
  if (isOnShot) return AudioPlayer->PlayOneShot(clip);
  AudioPlayer->clip = clip;
  AudioPlayer->Play();
}

// The shadow of a lifted thing lies farther away from it, but never leaves it.
class ToyShadow : public Component {
 public:
  // The shadow lies at most 1 behind the toy: a toy at depth 12 has it at 13 and 0.24 aside, one
  // on the table at 15 has it at 15 and 0.12 aside.
  void OnLateFrame() override {
    constexpr float Slope = 0.12f, Deepest = 1;
    auto [x, y, z] = object->Parent()->WorldPosition();
    float depth = std::min(table - z, Deepest), way = Slope * (1 + std::max(0.0f, depth));
    object->SetWorldPosition({x + way, y - way, z + depth});
  }

 private:
  float table = 15;

  COMPONENT(ToyShadow, Component)
};
FIELDS(ToyShadow, table)

// What lies on others slides off them, so that everything on the table can be seen. Nothing stays at the edge or
// before the box.
class ToySlide : public Component {
 public:
  void OnPhysicsStep() override {
    constexpr float Strength = 0.3f, Most = 0.3f, Brake = 0.9f;  // in a step
    // Has to agree with the depth in TablePosition.x and with the table of ToyShadow.
    constexpr float Table = 15;
    auto body = object->Get<Body3D>();
    if (!body->useGravity || body->freezeRotation) return;  // in the player's hand, or in the box
    Vector2 place = object->WorldPosition(), push;
    for (auto other : object->Parent()->Children()) {
      if (other == object.Get() || other->tag != Core::Tag::Target || !other->IsActive()) continue;
      Vector2 way = place - Vector2(other->WorldPosition());
      float distance = std::max(way.Length(), 0.1f);
      float overlap = Reach(*object) + Reach(*other) - distance;
      // Reaches of 1 and 1 at distance 1.5 overlap by 0.5 and give a push of 0.15.
      if (overlap > 0) push += way / distance * overlap * Strength;
    }
    if (!space.Contains(place)) push = space.Centre() - place;
    // Longer pushes are cut to 0.3 a step, so 1.5 becomes 0.3 while 0.15 stays.
    if (push != Vector2()) return body->AddVelocityChange(push * std::min(1.0f, Most / push.Length()));
    if (object->WorldPosition().z < Table) return;  // it still falls
    // Sideways speed fades once nothing pushes: 1, 0.9, 0.81. Depth is left to the physics.
    body->velocity.x *= Brake, body->velocity.y *= Brake;
  }

 private:
  // Half the diagonal of the box without its thickness: 3 by 4 gives 2.5.
  static float Reach(const SceneObject& toy) {
    auto [width, thickness, height] = toy.Get<BoxCollider3D>()->size;
    return Vector2{width, height}.Length() / 2;
  }

  Rect space{-3.4f, -2.8f, 6.8f, 8.8f};

  COMPONENT(ToySlide, Component)
};
FIELDS(ToySlide, space)
