#pragma once
#include "engine/animation/Animator.hpp"
#include "engine/draw/WorldGraphics.hpp"
#include "engine/physics2d/Collider.hpp"

enum class ItemDirection : int32_t { Right = 0, Left = 1, Down = 2, Up = 3 };
enum class ItemColor : int32_t { Green = 0, Red = 1, Purple = 2, Orange = 3, Yellow = 4, Blue = 5 };

class TapAwayGameController;

// How a block stood at first.
struct TapItemInfo {
  ItemDirection Direction = ItemDirection::Right;
  ItemColor Color = ItemColor::Green;
  int ThrowForce = 0;
  Vector3 Position;
  std::string Name;
};

// A block with an arrow. It flies where that points, until it meets another one or is out of sight.
class TapItemBehaviour : public Component {
 public:
  std::string itemId;

  void Initialize(const TapItemInfo& info);
  TapItemInfo Info() const;
  void SetThrowForce(int force) { throwForce = force; }
  bool IsMoving() const { return isTapped; }
  // Whether something rests in its way.
  bool IsBlockedBy(const TapItemBehaviour& other) const;

  void Move(bool hasObstacle, Ref<TapAwayGameController> controller);
  // The place on the grid that it belongs to.
  Vector3 StabilizedPosition() const;
  void SetItemToStablePosition();
  void DestroyBlock();
  void PlayParticleEffects();

  void OnCreated() override;
  void OnFrame() override;
  void OnCollided(Ref<Collider> other) override;

 private:
  Vector2 PlaceInLane() const;
  void StopBeside(const SceneObject& other);
  Vector2 ThrowVector() const;

  int throwForce = 20;
  ItemDirection direction = ItemDirection::Right;
  ItemColor color = ItemColor::Green;
  Ref<SpriteRenderer> blockSprite, directionSprite;
  List<Ref<Sprite>> directionAssets, colorAssets;  // by direction, by colour
  Ref<LineRenderer> trail;
  Ref<Particles> particleEffect;
  float spaceBetweenItems = 2.3f;
  Ref<Animator> tapAnimation, hitAnimation;
  bool isTapped = false;
  bool isGone = false;  // out of sight
  Vector3 stablePosition, start;
  Ref<TapAwayGameController> controller;

  COMPONENT(TapItemBehaviour, Component)
};
