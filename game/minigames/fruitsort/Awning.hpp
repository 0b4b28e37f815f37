#pragma once
#include "engine/touch/PointerTarget.hpp"
#include "engine/ui/Widgets.hpp"

// Awnings may also be Jokers: they take any fruit.
enum class FruitType { None, Joker, Grape, Carrot, Apple, Pineapple, Broccoli };

// Hangs on its rope below others.
class Fruit : public Component, public PointerTarget {
 public:
  engine::Event<Ref<Fruit>> FruitPicked, FruitReleased;
  engine::Event<Ref<Fruit>, Vector2> Carried;  // to a point of the screen

  FruitType Type = FruitType::None;

  void Initialize(FruitType type, const Ref<Sprite>& sprite);
  // Its place among so many below an awning, or below the first of a group that is carried.
  Vector2 PlaceAt(int index, int count) const;
  void MoveToTargetPosition(Vector2 target);
  void SetRopeActive(bool active);
  Ref<SceneObject> Picture() const { return _fruitImage->object; }

  void OnPointerDown(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override { Carried.Raise(this, event.position); }
  void OnPointerUp(PointerEvent&) override { FruitReleased.Raise(this); }

 private:
  void Sway();

  Ref<SceneObject> _rope;
  Ref<Image> _fruitImage;
  float _localFruitOffset = -150;
  float _room = 0;            // from the first to the last: more hang closer together; 0: no limit
  bool _interactable = true;  // off while it swings to its place
  bool isRopeShown = true;

  COMPONENT(Fruit, Component)
};

// A stall's awning with its fruits, from the top. A video opens a locked one.
class Awning : public Component {
 public:
  FruitType Type = FruitType::Joker;
  bool IsLocked = false;

  const List<Ref<Fruit>>& Fruits() const { return fruits; }
  bool IsUsed() const { return !fruits.empty(); }
  bool IsSorted() const;
  // Whatever hangs below the fruit may be of any kind.
  bool Accepts(const Fruit& lead) const;
  // The last fruit or, if there is none, the sign.
  Ref<SceneObject> WhatRefuses() const { return IsUsed() ? fruits.back()->Picture() : _awningImage->object; }
  void AddFruit(const Ref<Fruit>& fruit, bool animatedMove);
  // The fruit and all below it.
  List<Ref<Fruit>> GrabFruitsFrom(const Ref<Fruit>& fruit);
  void Clear();
  void SetSign(const Ref<Sprite>& sprite) { _awningImage->overrideSprite = sprite; }
  void OnRewardedClick();

  void OnCreated() override { _lockImage->SetActive(IsLocked); }
  void OnEnabled() override;

 private:
  void Arrange(bool animatedMove);
  void Unlock();

  Ref<Image> _awningImage;
  Ref<SceneObject> _lockImage, _fruitParent;
  List<Ref<Fruit>> fruits;

  COMPONENT(Awning, Component)
};
