/*
 * Keeps the loaded scenes and carries out requests to add, replace or remove them. A request is
 * queued with the frame it was made in, and SwitchLoaded takes it through two steps, reading and
 * then switching, which the caller follows in the shared SceneLoad. Showing copies an asset's tree
 * into a scene record. One record holds all state: the numbered scenes, the active one, the queue,
 * and two extra scenes whose objects outlast a switch. Searches by tag walk the active objects of
 * all of them.
 */
#include <map>

#include "engine/assets/Assets.hpp"
#include "engine/scene/Lifecycle.hpp"
#include "engine/time/Time.hpp"

namespace engine {
namespace {

// A loading scene waits here until everything but its activation is done.
constexpr float HeldProgress = 0.9f;

struct Pending {
  Ref<SceneLoad> load;
  int index;
  enum Kind { Replace, Add, Remove } kind;
  int64_t since;  // frame
};

struct Loaded {
  std::map<int, std::unique_ptr<Scene>> scenes;
  Scene kept{.name = "Kept", .roots = {}}, overlay{.name = "Overlay", .roots = {}};
  Scene* active = nullptr;
  std::vector<Pending> pending;
};

Loaded& Everything() {
  // Never deleted, so no scene is torn down by static destructors when the program exits.
  static auto& loaded = *new Loaded;
  // Objects made before the first scene belong to an empty one.
  if (!loaded.active) loaded.active = (loaded.scenes[-1] = std::make_unique<Scene>()).get();
  return loaded;
}

std::string PathOf(int index) { return "Scenes/" + std::to_string(index); }

void DestroyObjects(Scene& scene) {
  // Walks a copy, so the loop stays valid when the list of roots changes under it.
  for (auto root : std::vector(scene.roots)) Destroy(root);
  // Destroy only marks; this ends the objects now, not at the end of the frame.
  Lifecycle::RunDestroys();
}

// An index that is not loaded is passed over in silence. The active scene stays, else the active
// pointer would lead to a deleted record.
void Remove(int index) {
  auto& all = Everything();
  auto found = all.scenes.find(index);
  if (found == all.scenes.end()) return;
  if (found->second.get() == all.active) return LogOf("Scenes").Error("the active scene is not unloaded");
  DestroyObjects(*found->second);
  all.scenes.erase(index);
}

// The pointer is set before the event, so listeners already find the new scene active. The
// placeholder at -1 is never announced.
void Activate(int index, Scene& scene) {
  auto& all = Everything();
  if (all.active == &scene) return;
  all.active = &scene;
  if (index >= 0) Scenes::activeSceneChanged.RaiseGuarded(scene.name);
}

// The source is read first, so a missing scene leaves everything as it was. With scenes 1 and 2
// loaded, Show(2, true) empties both, reuses the record of 2 and makes it active, then empties 1
// again and erases it.
void Show(int index, bool replaces) {
  auto source = Assets::Load<SceneObject>(PathOf(index));
  if (!source) return LogOf("Scenes").Error("there is no scene " + std::to_string(index));
  auto& all = Everything();
  std::vector<int> old;
  for (auto& [number, scene] : all.scenes) old.push_back(number);
  if (replaces || all.scenes.contains(index))
    for (int number : old)
      if (replaces || number == index) DestroyObjects(*all.scenes[number]);
  // A reference into a map survives the erasing of other entries, so it holds through the loop
  // below.
  auto& scene = all.scenes[index];
  if (scene) DestroyObjects(*scene);  // what the hooks of its old objects made
  else scene = std::make_unique<Scene>();
  scene->name = source->name, scene->index = index;
  if (replaces) {
    // Has to come before the erasing, which may delete the scene that was active until now.
    Activate(index, *scene);
    for (int number : old) {
      if (number == index) continue;
      DestroyObjects(*all.scenes[number]);  // what the hooks of the old objects made
      all.scenes.erase(number);
    }
  }
  // The asset stays untouched as the template; its copy is placed last, when the old objects are
  // gone.
  Lifecycle::Place(*Lifecycle::CopyTree(*source), nullptr, scene.get());
}

Ref<SceneLoad> Enqueue(int index, Pending::Kind kind, bool isAllowed) {
  auto load = New<SceneLoad>();
  load->isAllowed = isAllowed;
  Everything().pending.push_back({load, index, kind, Time::frame});
  return load;
}

}  // namespace

Ref<SceneLoad> Scenes::Load(int index, LoadMode mode, bool holdActivation) {
  return Enqueue(index, mode == LoadMode::Single ? Pending::Replace : Pending::Add, !holdActivation);
}

Ref<SceneLoad> Scenes::Unload(int index) { return Enqueue(index, Pending::Remove, true); }

// A request made in frame 10 is read in frame 11 at the earliest, and switched by a later call
// once it is allowed. One that is held does not block those behind it.
void Scenes::SwitchLoaded() {
  auto& pending = Everything().pending;
  for (size_t i = 0; i < pending.size(); ++i) {
    // A copy, and a loop by index: hooks run by the switch may queue more requests and so move the
    // vector's storage. Those carry the current frame and wait.
    auto next = pending[i];
    if (next.since == Time::frame) continue;
    if (next.load->progress < HeldProgress) {
      // Reading the file is the work; the switch itself is quick.
      if (next.kind != Pending::Remove) Assets::Load<SceneObject>(PathOf(next.index));
      next.load->progress = HeldProgress;
    } else if (next.load->isAllowed) {
      if (next.kind == Pending::Remove) Remove(next.index);
      else Show(next.index, next.kind == Pending::Replace);
      next.load->progress = 1;
    }
  }
  std::erase_if(pending, [](auto& next) { return next.load->IsDone(); });
}

void Scenes::ShowFirst(int index) { Show(index, true); }

void Scenes::SetActive(int index) {
  auto& all = Everything();
  auto found = all.scenes.find(index);
  if (found == all.scenes.end()) return LogOf("Scenes").Error("scene " + std::to_string(index) + " is not loaded");
  Activate(index, *found->second);
}

Scene& Scenes::Active() { return *Everything().active; }
bool Scenes::IsLoaded(int index) { return Everything().scenes.contains(index); }

// Numbered scenes come first in ascending order, which also decides what FindByTag returns when
// several objects match.
std::vector<Scene*> Scenes::All() {
  std::vector<Scene*> all;
  for (auto& [index, scene] : Everything().scenes) all.push_back(scene.get());
  for (auto scene : {&Everything().kept, &Everything().overlay}) all.push_back(scene);
  return all;
}

void Scenes::DestroyAll() {
  for (auto scene : All()) DestroyObjects(*scene);
}

namespace {

// Show and Remove work on the numbered scenes alone, so what is moved to the kept or overlay scene
// outlasts them. DestroyAll ends it too.
void MoveToTop(const Ref<SceneObject>& object, Scene& scene) {
  object->SetParent(nullptr, Keep::Local);
  Lifecycle::DetachFromOwner(*object);
  Lifecycle::Place(*object, nullptr, &scene);
}

}  // namespace

void Scenes::KeepAcrossScenes(Ref<SceneObject> object) { MoveToTop(object, Everything().kept); }
void Scenes::KeepOnOverlay(Ref<SceneObject> object) { MoveToTop(object, Everything().overlay); }
const Scene& Scenes::Overlay() { return Everything().overlay; }

namespace {

template <class F>
void VisitActive(SceneObject& object, F visit) {
  // Nothing below an inactive object is active in the hierarchy, so the whole branch is skipped.
  // The visitor must not change the children, which are walked in place.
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
