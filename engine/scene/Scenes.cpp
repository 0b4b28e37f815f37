#include <map>

#include "engine/scene/Lifecycle.hpp"

namespace engine {
namespace {

struct Loaded {
  std::map<int, std::unique_ptr<Scene>> scenes;
  Scene kept{.name = "Kept", .roots = {}};
  Scene* active = nullptr;
};

Loaded& Everything() {
  static auto& loaded = *new Loaded;
  // Objects made before the first scene belong to an empty one.
  if (!loaded.active) loaded.active = (loaded.scenes[-1] = std::make_unique<Scene>()).get();
  return loaded;
}

}  // namespace

Scene& Scenes::Active() { return *Everything().active; }

std::vector<Scene*> Scenes::All() {
  std::vector<Scene*> all;
  for (auto& [index, scene] : Everything().scenes) all.push_back(scene.get());
  all.push_back(&Everything().kept);
  return all;
}

void Scenes::DestroyAll() {
  for (auto scene : All())
    for (auto root : std::vector(scene->roots)) Destroy(root);
  Lifecycle::RunDestroys();
}

void Scenes::KeepAcrossScenes(Ref<SceneObject> object) {
  Lifecycle::DetachFromOwner(*object);
  Lifecycle::Place(*object, nullptr, &Everything().kept);
}

namespace {

template <class F>
void VisitActive(SceneObject& object, F visit) {
  if (!object.IsActiveInHierarchy()) return;
  visit(object);
  for (auto child : object.Children()) VisitActive(*child, visit);
}

}  // namespace

List<Ref<SceneObject>> FindAllByTag(const std::string& tag) {
  List<Ref<SceneObject>> result;
  for (auto scene : Scenes::All())
    for (auto root : scene->roots)
      VisitActive(*root, [&](SceneObject& object) {
        if (object.tag == tag) result.push_back(&object);
      });
  return result;
}

Ref<SceneObject> FindByTag(const std::string& tag) {
  auto found = FindAllByTag(tag);
  return found.empty() ? nullptr : found[0];
}

}  // namespace engine
