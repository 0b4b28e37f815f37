#pragma once
#include <concepts>

#include "engine/core/Table.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/time/Routine.hpp"

namespace engine {

class Collider;
struct DrawState;

// What gives a scene object its behaviour. Derived classes end with a COMPONENT line and are listed by FIELDS.
class Component : public Thing {
 public:
  Ref<SceneObject> object;

  bool IsEnabled() const { return isEnabled; }
  // Enabled, and its object is active in the hierarchy.
  bool IsRunning() const { return isRunning; }
  void SetEnabled(bool on);
  // The routine stops when the object is hidden or destroyed.
  Handle Start(Routine routine);
  std::string LogName() const override { return object ? object->name : ""; }
  bool IsAsleep() const override { return object && object->IsAsleep(); }
  bool IsLeaving() const { return isLeaving || !object || object->IsLeaving(); }

  // Once per place in a loaded file, before any copy.
  virtual void OnValidate() {}
  // Once, inside the call that first makes the object active.
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  // Once, after the activating call has returned and before the first step, frame and drawing.
  virtual void OnStarted() {}
  virtual void OnPhysicsStep() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}
  virtual void OnAppFocus(bool on) { (void)on; }
  virtual void OnAppPause(bool on) { (void)on; }
  virtual void OnAppQuit() {}
  virtual void OnTriggerEntered(Ref<Collider> other) { (void)other; }
  virtual void OnTriggerLeft(Ref<Collider> other) { (void)other; }
  virtual void OnCollided(Ref<Collider> other) { (void)other; }

  // For engine components: at once, when it or what it lies below is destroyed. May come again.
  virtual void OnLeaving() {}
  // The object goes on after all: it was moved out of what Destroy was called on.
  virtual void OnTakenBack() {}
  // For engine components on canvases: first what changes how the object and all below it are drawn, then what is seen.
  virtual void OnBeforeDraw(DrawState& state) { (void)state; }
  virtual void OnDraw(DrawState& state) { (void)state; }

  static void Describe(Table& table);

  enum Hook { PhysicsStep = 1, Frame = 2, LateFrame = 4 };
  // A hook that cannot be reached from here was overridden in private.
  template <class C>
  static constexpr int OverriddenHooks() {
    using Plain = void (Component::*)();
    int hooks = 0;
    if (!requires { requires std::is_same_v<decltype(&C::OnPhysicsStep), Plain>; }) hooks |= PhysicsStep;
    if (!requires { requires std::is_same_v<decltype(&C::OnFrame), Plain>; }) hooks |= Frame;
    if (!requires { requires std::is_same_v<decltype(&C::OnLateFrame), Plain>; }) hooks |= LateFrame;
    return hooks;
  }

 private:
  const Table* table = nullptr;
  bool isEnabled = true, isRunning = false, isCreated = false, isStarted = false, isLeaving = false;
  bool mayRun = false;  // from the end of OnCreated until it is destroyed

  friend struct Lifecycle;
  friend class SceneObject;
};

template <class T>
Ref<T> SceneObject::Add() {
  static_assert(std::is_same_v<typename T::Self, T>, "the class lacks its own COMPONENT line");
  return static_cast<T*>(AddOf(typeid(T)));
}

template <class T>
Ref<T> SceneObject::Get() const {
  for (auto component : components)
    if (auto found = dynamic_cast<T*>(component); found && !component->isLeaving) return found;
  return nullptr;
}

template <class T>
List<Ref<T>> SceneObject::GetAll() const {
  List<Ref<T>> result;
  for (auto component : components)
    if (auto found = dynamic_cast<T*>(component); found && !component->isLeaving) result.push_back(found);
  return result;
}

template <class T>
Ref<T> SceneObject::GetUp(Search search) const {
  for (auto place = search & SkipSelf ? parent : this; place; place = place->parent)
    if (auto found = place->Get<T>()) return found;
  return nullptr;
}

// Until the visitor answers true.
template <class F>
bool SceneObject::VisitDown(Search search, F visit) const {
  bool isOn = search & WithInactive || (scene ? isShown : isActive);
  if (!isOn) return false;
  if (!(search & SkipSelf) && visit(*this)) return true;
  for (size_t i = 0; i < children.size(); ++i)
    if (search & WithInactive || children[i]->isActive)
      if (children[i]->VisitDown(static_cast<Search>(search & WithInactive), visit)) return true;
  return false;
}

template <class T>
Ref<T> SceneObject::GetDown(Search search) const {
  Ref<T> result;
  VisitDown(search, [&](const SceneObject& place) { return static_cast<bool>(result = place.Get<T>()); });
  return result;
}

template <class T>
List<Ref<T>> SceneObject::GetAllDown(Search search) const {
  List<Ref<T>> result;
  VisitDown(search, [&](const SceneObject& place) {
    for (auto& found : place.GetAll<T>()) result.push_back(found);
    return false;
  });
  return result;
}

extern template const Type& TypeOf<Ref<SceneObject>>();
extern template const Type& TypeOf<List<Ref<SceneObject>>>();
extern template const Type& TypeOf<Ref<Component>>();

// Copies the component's whole object and gives the same component of the copy.
Ref<Component> CopyWhole(Ref<Component> source, Ref<SceneObject> parent);
template <std::derived_from<Component> T>
Ref<T> Copy(Ref<T> source, Ref<SceneObject> parent) {
  return CopyWhole(source, parent).template As<T>();
}

}  // namespace engine
