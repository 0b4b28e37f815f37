#pragma once
#include "game/levels/framework/BaseCellManager.hpp"

// What both listeners know. Without a level script of its own it takes the nearest one above.
class ContactListener : public Component {
 public:
  void SetCellManager(Ref<BaseCellManager> manager) { cellManager = manager; }
  void ChangeEnabled() { SetEnabled(!IsEnabled()); }
  void OnValidate() override;

 protected:
  // Both objects, the listener's own one first.
  void Report(bool isEnter, const Ref<Collider>& other);

  Ref<BaseCellManager> cellManager;

  COMPONENT(ContactListener, Component)
};

// Tells the level that this thing (tag "Player") has touched its target, or another player's thing. Dragged and let go
// where nobody takes it, it flies home.
class CollisionEnterListener : public ContactListener {
 public:
  bool interactWithTarget = false;  // off: a touched target counts a step
  bool interactWithinPlayers = true;
  bool onlyOnce = false;   // takes one thing, and no second
  bool whenLetGo = false;  // what is only carried past doesn't count

  // It was let go: a target close by is meant, too.
  void TouchBeside(Vector2 home);

  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override { passing.clear(); }
  void OnTriggerEntered(Ref<Collider> other) override;
  void OnTriggerLeft(Ref<Collider> other) override;

 private:
  bool IsMeant(const SceneObject& other) const;
  void Tell(Ref<Collider> other);

  bool hasTouched = false;      // any place since it was lifted
  Ref<Collider> reached;        // beside it; the level may carry it there, which is no second touch
  List<Ref<Collider>> passing;  // places where it may still be let go

  COMPONENT(CollisionEnterListener, ContactListener)
};

// Tells the level that this thing has left its target.
class CollisionExitListener : public ContactListener {
 public:
  void OnTriggerLeft(Ref<Collider> other) override;

  COMPONENT(CollisionExitListener, ContactListener)
};

// Calls once when something of a certain name touches it.
//   "ContactCall": {"targetName": "Milk", "action": [{"to": "root", "call": "Failure"}]}
class ContactCall : public Component {
 public:
  void OnTriggerEntered(Ref<Collider> other) override;

 private:
  std::string targetName;
  Event<> action;

  COMPONENT(ContactCall, Component)
};
