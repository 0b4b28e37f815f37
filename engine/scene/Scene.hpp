#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.hpp"

namespace engine {

// The top objects of one loaded scene, or of what is kept across scenes.
struct Scene {
  std::string name;
  int index = -1;
  std::vector<SceneObject*> roots;
};

enum class LoadMode { Single, Additive };

// A scene being loaded, or unloaded. It rises to 0.9 and stays there until it may be activated.
struct SceneLoad : Shared {
  float progress = 0;
  bool IsDone() const { return progress >= 1; }
  void Allow() { isAllowed = true; }

  bool isAllowed = false;
};

namespace Scenes {

// Reads Scenes/<index> and switches to it at the start of a later frame.
Ref<SceneLoad> Load(int index, LoadMode mode, bool holdActivation = false);
Ref<SceneLoad> Unload(int index);
// New objects without a parent belong to the active scene.
void SetActive(int index);
Scene& Active();
bool IsLoaded(int index);
// Moves the object to the top level and lets it survive every load.
void KeepAcrossScenes(Ref<SceneObject> object);
// The same for what covers the game, such as an ad: it also takes fingers while the application is paused.
void KeepOnOverlay(Ref<SceneObject> object);
const Scene& Overlay();

inline Event<const std::string&> activeSceneChanged;

// All loaded scenes, then what is kept across them, and the overlay.
std::vector<Scene*> All();

// For the frame loop and for quitting.
void ShowFirst(int index);
void SwitchLoaded();
void DestroyAll();

}  // namespace Scenes

// In all loaded scenes, active objects only. None is a normal answer.
template <class T>
List<Ref<T>> FindAll() {
  List<Ref<T>> result;
  for (auto scene : Scenes::All())
    for (auto root : scene->roots)
      for (auto& found : root->GetAllDown<T>()) result.push_back(found);
  return result;
}
template <class T>
Ref<T> FindFirst() {
  for (auto scene : Scenes::All())
    for (auto root : scene->roots)
      if (auto found = root->GetDown<T>()) return found;
  return nullptr;
}
Ref<SceneObject> FindByTag(const std::string& tag);
List<Ref<SceneObject>> FindAllByTag(const std::string& tag);

}  // namespace engine
