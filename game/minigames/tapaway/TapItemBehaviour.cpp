/*
 * Flies one block off the board and brings it to rest if something stops it. Move gives the
 * impulse, OnFrame draws the trail and removes the block out of sight, and OnCollided ends the
 * flight at a saw, a motor or another block. isTapped marks the flight, and the controller reads
 * it through IsMoving. stablePosition is the local resting place to which the block snaps back;
 * StopBeside moves it forward.
 */
#include "game/minigames/tapaway/TapItemBehaviour.hpp"

#include "engine/core/Needed.hpp"
#include "engine/data/Format.hpp"
#include "game/minigames/tapaway/TapAwayGameController.hpp"
#include "game/minigames/worlds/Feel.hpp"

ENUMERATION(ItemDirection, Right, Left, Down, Up)
ENUMERATION(ItemColor, Green, Red, Purple, Orange, Yellow, Blue)
FIELDS(TapItemBehaviour, throwForce, direction, color, (blockSprite, Needed()), (directionSprite, Needed()),
       directionAssets, colorAssets, (trail, Needed()), (particleEffect, Needed()), spaceBetweenItems,
       (tapAnimation, Needed()), (hitAnimation, Needed()))

namespace {

const Vector3 Grid{2.3f, 2, 0.1f};
constexpr float DepthOfHeight = 0.1f;  // what is higher up lies further back

Color TrailColor(ItemColor color) {
  // In the order of ItemColor, from 0 to 255. Orange is row 3 and gives about 1, 0.59 and 0.01.
  constexpr float Colors[][3] = {{0, 255, 0}, {255, 0, 0}, {255, 49, 255}, {255, 150, 2}, {255, 235, 4}, {2, 175, 255}};
  auto& [r, g, b] = Colors[static_cast<int>(color)];
  return {r / 255, g / 255, b / 255, 1};
}

}  // namespace

void TapItemBehaviour::Initialize(const TapItemInfo& info) {
  direction = info.Direction, color = info.Color, throwForce = info.ThrowForce;
  object->name = info.Name;
  // Sprites, trail colour, itemId and resting place are derived there, so the fields must be set
  // before.
  OnCreated();
}

TapItemInfo TapItemBehaviour::Info() const {
  return {direction, color, throwForce, object->LocalPosition(), object->name};
}

void TapItemBehaviour::OnCreated() {
  // The enum values are the indices, so six colour sprites and four direction sprites are needed.
  blockSprite->sprite = colorAssets[static_cast<int>(color)];
  directionSprite->sprite = directionAssets[static_cast<int>(direction)];
  trail->endColor = TrailColor(color), trail->startColor = trail->endColor.WithAlpha(0);
  auto [x, y, z] = object->LocalPosition();
  // Keeps the place at the start even after StopBeside has moved the block. IsBlockedBy knows the
  // block itself by it.
  itemId = Format("{0}_{1}_{2}_{3}", EnumName(color), EnumName(direction), x, y);
  stablePosition = {x, y, y * DepthOfHeight};
  object->SetLocalPosition(stablePosition);
}

Vector2 TapItemBehaviour::ThrowVector() const {
  auto force = static_cast<float>(throwForce);
  switch (direction) {
    case ItemDirection::Right: return {force, 0};
    case ItemDirection::Left: return {-force, 0};
    case ItemDirection::Down: return {0, -force};
    default: return {0, force};
  }
}

Vector3 TapItemBehaviour::StabilizedPosition() const {
  auto [x, y, z] = object->LocalPosition();
  // Cuts toward zero to a multiple of the step: x 5 becomes 4.6, and x -3 becomes -2.3.
  return {x - std::fmod(x, Grid.x), y - std::fmod(y, Grid.y), z - std::fmod(z, Grid.z)};
}

bool TapItemBehaviour::IsBlockedBy(const TapItemBehaviour& other) const {
  if (other.itemId == itemId || other.isTapped) return false;
  Vector3 own = StabilizedPosition(), place = other.StabilizedPosition();
  switch (direction) {
    // Distance does not matter: for a block at (0, 4), one at (6.9, 4) is in the way just as one
    // at (2.3, 4) is.
    case ItemDirection::Right: return Near(place.y, own.y) && place.x > own.x;
    case ItemDirection::Left: return Near(place.y, own.y) && place.x < own.x;
    case ItemDirection::Down: return Near(place.x, own.x) && place.y < own.y;
    default: return Near(place.x, own.x) && place.y > own.y;
  }
}

void TapItemBehaviour::SetItemToStablePosition() { object->SetLocalPosition(stablePosition); }

// An obstacle does not keep the block from flying, it only leaves out the particles.
void TapItemBehaviour::Move(bool hasObstacle, Ref<TapAwayGameController> controller) {
  if (isTapped) return;
  SetItemToStablePosition();
  tapAnimation->Play("Tap", 0, 0);
  this->controller = controller;
  isTapped = true;
  // Taken after the snap, so that the trail begins at the resting place.
  start = object->WorldPosition();
  auto body = object->Get<Body2D>();
  body->type = BodyType::Dynamic, body->gravityScale = 0;
  body->AddImpulse(ThrowVector());
  Feel::Sound("Whoosh");
  if (!hasObstacle) PlayParticleEffects();
}

void TapItemBehaviour::PlayParticleEffects() { particleEffect->Play(); }

// The trail follows at a short distance; out of sight the block is soon removed.
void TapItemBehaviour::OnFrame() {
  constexpr float TrailLength = 3.5f, HalfBlock = 1.1f, TimeToGo = 0.5f;
  // Before Move there is no controller to ask for the view.
  if (!isTapped) return;
  Vector2 here = object->WorldPosition(), back = Vector2(start) - here;
  float length = back.Length();
  if (length > TrailLength) back *= TrailLength / length;
  trail->points = {here + back, here};
  Vector2 view = controller->HalfView() + Vector2{HalfBlock, HalfBlock};
  // isGone lets the removal be scheduled once, though the block flies on for TimeToGo.
  if (isGone || (std::fabs(here.x) < view.x && std::fabs(here.y) < view.y)) return;
  isGone = true;
  LaterScaled(this, TimeToGo, [this] { DestroyBlock(); });
}

void TapItemBehaviour::OnCollided(Ref<Collider> other) {
  auto& tag = other->object->tag;
  if (tag == TapAway::SawTag) return DestroyBlock();
  // A resting block that is hit by another goes on to the lines below, shakes and snaps back.
  if (isTapped && (tag == TapAway::ItemTag || tag == TapAway::SawControllerTag)) return StopBeside(*other->object);
  tapAnimation->Play("Tap", 0, 0);
  hitAnimation->Play("Hit", 0, 0);
  SetItemToStablePosition();
}

// On its way, wherever another one has pushed it.
Vector2 TapItemBehaviour::PlaceInLane() const {
  auto [x, y, z] = object->LocalPosition();
  return ThrowVector().y == 0 ? Vector2{x, stablePosition.y} : Vector2{stablePosition.x, y};
}

// Blocks that meet in flight keep to their rows and columns, and land no farther back than they began.
void TapItemBehaviour::StopBeside(const SceneObject& other) {
  constexpr float Flatter = 0.3f;  // so much less than wide
  auto body = object->Get<Body2D>();
  body->velocity = {}, body->type = BodyType::Kinematic;
  auto block = other.Get<TapItemBehaviour>();
  // Length 1 against the flight: force 20 to the right gives (-1, 0). The max avoids dividing by
  // zero when the force is 0.
  Vector2 back = ThrowVector() * (-1 / std::max(1.0f, ThrowVector().Length()));
  Vector2 place = (block ? block->PlaceInLane() : Vector2(other.LocalPosition())) +
                  back * Vector2{spaceBetweenItems, spaceBetweenItems - Flatter};
  // Flying right from x 0 against a block at 6.9, place is 4.6 and is taken. Against a neighbour
  // at 2.3 it is 0, and nothing changes. Across the flight back is 0, so that coordinate stays.
  if ((place.x - stablePosition.x) * back.x < 0) stablePosition.x = place.x;
  if ((place.y - stablePosition.y) * back.y < 0) stablePosition.y = place.y;
  stablePosition.z = stablePosition.y * DepthOfHeight;
  SetItemToStablePosition();
  isTapped = false;
  trail->points.clear();
  Feel::Sound("KnockWood");
  Feel::Vibrate(Feel::UIVibrationType::Light);
  // Comes last, because it counts this block as resting and may restart the game, which destroys
  // it.
  controller->CheckGameState();
}

void TapItemBehaviour::DestroyBlock() {
  // A saw and the timer in OnFrame may both ask for the removal.
  if (IsLeaving()) return;
  // Looked up from the object, since a saw can also destroy a block that Move never gave a
  // controller.
  auto game = object->GetUp<TapAwayGameController>();
  Destroy(object);
  // Off the list before the check, or the last block would not count as cleared.
  game->RemoveTapItem(this);
  game->CheckGameState();
}
