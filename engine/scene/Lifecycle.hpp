#pragma once
#include <string>
#include <vector>

#include "engine/scene/Scene.hpp"

namespace engine {

// Makes, activates, copies and ends objects: everything that decides when a hook runs.
struct Lifecycle {
  // Grows with every change of the tree and of what runs in it, for those who remember who belongs to whom.
  static inline int64_t changes = 0;

  // Building without hooks: a template, or a tree that is attached when it is complete.
  static SceneObject* MakeObject(const std::string& name);
  static Component* AddRaw(SceneObject& object, const Table& table);
  static void AttachRaw(SceneObject& child, SceneObject& parent);
  // Puts a finished tree into the scene and runs its hooks.
  static void Place(SceneObject& root, SceneObject* parent, Scene* scene);
  static SceneObject* CopyTree(const SceneObject& source);
  // Ends a tree that never was in a scene.
  static void DropTree(SceneObject& root);

  static void Refresh(SceneObject& root);
  static void MoveToScene(SceneObject& object, Scene* scene);
  static void Sync(Component& component);
  static void MarkLeaving(Thing& thing);
  // It was moved into what is marked, or out of it.
  static void TellLeaving(SceneObject& root);
  static void TakeBack(SceneObject& root);
  static void RequireMovable(const SceneObject& object);
  static void DetachFromOwner(SceneObject& object);
  static void SetEnabled(Component& component, bool on);

  // Steps of a frame.
  static void RunStarts();
  static void RunHook(Component::Hook hook);
  static void RunDestroys();
  // Calls a hook of every created component on an active object.
  template <class F>
  static void Tell(const char* hook, F call);

  static std::vector<Component*> ComponentsOf(SceneObject& root);

 private:
  static void MarkShown(SceneObject& object, bool isAboveShown, std::vector<SceneObject*>& changed);

  static void TellDestroyed(SceneObject& object);
  static void EndObject(SceneObject& root);
  static void EndComponent(Component& component);
  static void SetRunning(Component& component, bool on);
};

template <class F>
void Lifecycle::Tell(const char* hook, F call) {
  List<Ref<Component>> told;
  for (auto scene : Scenes::All())
    for (auto root : scene->roots)
      for (auto component : ComponentsOf(*root)) told.push_back(component);
  for (auto& component : told)
    if (component && component->isCreated && component->object->IsActiveInHierarchy())
      Guarded(hook, [&] { call(*component); });
}

}  // namespace engine
