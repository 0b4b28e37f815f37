/*
 * Decides when component hooks run as objects are built, shown, hidden, moved and ended. Trees are
 * built without hooks; Place then links one into a scene and calls Refresh, which works out what
 * is shown and lets Sync create, enable or disable components. A component that begins to run
 * waits in a queue until RunStarts enters it in the hook lists that RunHook walks. Destroying
 * marks and queues a thing, and RunDestroys ends it later. These queues and lists are shared by
 * the whole program and hooks may change them during a walk, hence the loops by index.
 */
#include "engine/scene/Lifecycle.hpp"

#include "engine/core/Copies.hpp"
#include "engine/physics2d/Space2D.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"

namespace engine {
namespace {

// Components whose hook runs each frame, in order of creation.
struct HookList {
  struct Row {
    int64_t serial;
    Component* component;  // none: it was switched off since the last round
  };
  std::vector<Row> rows;
  // Both flags put off work until Tidy: isSorted falls when a lower serial is added after a higher
  // one, hasGaps rises when a row is emptied.
  bool isSorted = true, hasGaps = false;

  Row* Find(int64_t serial) {
    auto found = std::find_if(rows.rbegin(), rows.rend(), [&](auto& row) { return row.serial == serial; });
    return found == rows.rend() ? nullptr : &*found;
  }
  // Off and on again within a round keeps its turn.
  void Add(Component* component) {
    // A row for this serial can be left over only if some row was emptied, so otherwise the search
    // is spared. This relies on callers not adding a component that is still listed.
    if (auto row = hasGaps ? Find(component->Serial()) : nullptr) {
      row->component = component;
      return;
    }
    if (!rows.empty() && rows.back().serial > component->Serial()) isSorted = false;
    rows.push_back({component->Serial(), component});
  }
  // Empties the row instead of erasing it: RunHook may be walking the rows by index, and erasing
  // would shift the next component into a place already passed.
  void Remove(Component* component) {
    if (auto row = Find(component->Serial())) row->component = nullptr, hasGaps = true;
  }
  // Moves rows, so it must not run during a round. With serials 3, 7 and 9 listed and 5 added
  // last, the order becomes 3, 5, 7, 9.
  void Tidy() {
    if (hasGaps) std::erase_if(rows, [](auto& row) { return !row.component; });
    if (!isSorted) std::sort(rows.begin(), rows.end(), [](auto& a, auto& b) { return a.serial < b.serial; });
    hasGaps = false, isSorted = true;
  }
};

HookList stepHooks, frameHooks, lateHooks;
// Held as references, so that a component which ends while it waits reads as none in RunStarts.
std::vector<Ref<Component>> starts;
std::vector<Ref<Thing>> leaving;

// A hook that throws is logged and then counts as done, so the caller carries on with its
// bookkeeping and the next component.
void Call(Component& component, const char* hook, void (Component::*operation)()) {
  try {
    (component.*operation)();
  } catch (...) {
    LogCaught(component.TypeName() + "." + hook, component.object ? component.object->name : "");
  }
}

void CollectObjects(SceneObject& root, std::vector<SceneObject*>& objects) {
  objects.push_back(&root);
  for (auto child : root.Children()) CollectObjects(*child, objects);
}

// Parents come before their children. The list is a snapshot, so the tree may change while a
// caller walks it.
std::vector<SceneObject*> ObjectsOf(SceneObject& root) {
  std::vector<SceneObject*> objects;
  CollectObjects(root, objects);
  return objects;
}

}  // namespace

SceneObject* Lifecycle::MakeObject(const std::string& name) {
  auto object = new SceneObject;
  object->name = name;
  return object;
}

// Runs no hook, so a Sync or Place has to follow. The table is kept in the component because
// CopyTree and the choice of hook lists read it later.
Component* Lifecycle::AddRaw(SceneObject& object, const Table& table) {
  auto component = table.make && table.isComponent ? dynamic_cast<Component*>(table.make()) : nullptr;
  if (!component) throw InvalidArgument("\"" + table.name + "\" is no component that can be added");
  component->table = &table;
  component->object = &object;
  object.components.push_back(component);
  return component;
}

void Lifecycle::AttachRaw(SceneObject& child, SceneObject& parent) {
  ++changes;
  child.parent = &parent;
  parent.children.push_back(&child);
}

void Lifecycle::MoveToScene(SceneObject& object, Scene* scene) {
  // A tree shares one scene, so a root that already has the right one needs no walk.
  if (object.scene == scene) return;
  object.scene = scene;
  for (auto child : object.children) MoveToScene(*child, scene);
}

void Lifecycle::RequireMovable(const SceneObject& object) {
  if (object.isEnding) throw InvalidOperation("\"" + object.name + "\" is being destroyed and cannot move");
}

// Leaves the scene pointer as it was; a caller that links the object again sets it through Place
// or MoveToScene. With neither parent nor scene there is no list to leave.
void Lifecycle::DetachFromOwner(SceneObject& object) {
  ++changes;
  if (object.parent) std::erase(object.parent->children, &object);
  else if (object.scene) std::erase(object.scene->roots, &object);
  object.parent = nullptr;
}

// A parent takes precedence over the scene passed in. Refresh comes last because it runs hooks,
// which then find the tree linked and its scene set.
void Lifecycle::Place(SceneObject& root, SceneObject* parent, Scene* scene) {
  if (parent) AttachRaw(root, *parent), scene = parent->scene;
  else if (scene) scene->roots.push_back(&root);
  MoveToScene(root, scene);
  Refresh(root);
}

// Works in two passes. The first builds the objects and components and notes the twin of each; the
// second copies members with the complete map, since a component may refer to one further down
// whose twin did not exist before. The result has no parent or scene until it is placed.
SceneObject* Lifecycle::CopyTree(const SceneObject& source) {
  Twins twins;
  std::vector<std::pair<const Component*, Component*>> pairs;
  auto copy = [&](auto& self, const SceneObject& from) -> SceneObject* {
    auto to = new SceneObject;
    twins[&from] = to;
    to->name = from.name, to->tag = from.tag, to->layer = from.layer;
    to->localScale = from.localScale, to->angles = from.angles, to->depth = from.depth;
    to->anchorMin = from.anchorMin, to->anchorMax = from.anchorMax, to->pivot = from.pivot;
    to->anchoredPosition = from.anchoredPosition, to->sizeOffset = from.sizeOffset;
    to->isActive = from.isActive;
    to->components.reserve(from.components.size());
    for (auto component : from.components) {
      // A component already marked for its end is left out of the copy, as are marked children
      // below.
      if (component->isLeaving) continue;
      auto twin = AddRaw(*to, *component->table);
      twin->isEnabled = component->isEnabled;
      twins[component] = twin;
      pairs.emplace_back(component, twin);
    }
    to->children.reserve(from.children.size());
    for (auto child : from.children)
      if (!child->isLeaving) AttachRaw(*self(self, *child), *to);
    return to;
  };
  auto root = copy(copy, source);
  for (auto [from, to] : pairs)
    CopyMembers(*from->table, static_cast<Thing*>(to), static_cast<const Thing*>(from), twins);
  return root;
}

void Lifecycle::DropTree(SceneObject& root) {
  // Objects are listed beforehand and components end before the object that names them, so nothing
  // is read from an object that has ended.
  for (auto object : ObjectsOf(root)) {
    for (auto component : object->components) EndThing(component);
    EndThing(object);
  }
}

std::vector<Component*> Lifecycle::ComponentsOf(SceneObject& root) {
  std::vector<Component*> result;
  for (auto object : ObjectsOf(root)) result.insert(result.end(), object->components.begin(), object->components.end());
  return result;
}

void Lifecycle::MarkShown(SceneObject& object, bool isAboveShown, std::vector<SceneObject*>& changed) {
  bool isShown = isAboveShown && object.isActive && !object.isEnding;
  // Children depend on what is above only through isShown, so an unchanged object ends the walk.
  // Hiding a parent whose child is itself inactive reports the parent but not the child.
  if (object.isShown == isShown) return;
  object.isShown = isShown;
  changed.push_back(&object);
  for (auto child : object.children) MarkShown(*child, isShown, changed);
}

// Every place is marked before the first hook runs. A hook may change the tree again: what it changes is brought up to
// date inside its own call, and found settled here.
void Lifecycle::Refresh(SceneObject& root) {
  std::vector<SceneObject*> changed;
  MarkShown(root, root.parent ? root.parent->isShown : root.scene != nullptr, changed);
  for (auto object : changed) {
    // The size is read anew each time, since a hook may add components to this object.
    for (size_t i = 0; i < object->components.size(); ++i) Sync(*object->components[i]);
    if (!object->isShown) Scheduler::StopOn(*object, Bind::Active);
  }
}

// Brings one component in line with its object: OnCreated once, when the object is first shown,
// and from then on running exactly while it is enabled and the object is shown.
void Lifecycle::Sync(Component& component) {
  auto object = component.object.Get();
  if (!object) return;
  if (object->isShown && !component.isCreated) {
    component.isCreated = true;
    Call(component, "OnCreated", &Component::OnCreated);
    // Set after OnCreated, so a component that switches itself within that hook is not enabled or
    // disabled before the hook has returned.
    component.mayRun = true;
  }
  if (component.mayRun) SetRunning(component, component.isEnabled && object->isShown);
}

void Lifecycle::SetRunning(Component& component, bool on) {
  if (component.isRunning == on) return;
  // Set before the hooks run, so that a nested call asking for the same state returns at once.
  component.isRunning = on;
  ++changes;
  // Before its start a component is in no hook list, so there is nothing to add or remove here;
  // RunStarts enters it.
  int hooks = component.isStarted ? component.table->hooks : 0;
  for (auto [hook, list] : {std::pair{Component::PhysicsStep, &stepHooks},
                            {Component::Frame, &frameHooks},
                            {Component::LateFrame, &lateHooks}})
    if (hooks & hook) on ? list->Add(&component) : list->Remove(&component);
  // Switching off and on before the start queues it twice. RunStarts skips the second entry,
  // because isStarted is set by then.
  if (on && !component.isStarted) starts.push_back(&component);
  if (on) Call(component, "OnEnabled", &Component::OnEnabled);
  else Call(component, "OnDisabled", &Component::OnDisabled);
}

// isEnabled is the wish and isRunning the outcome: on a hidden object this records the wish, and
// Refresh acts on it once the object is shown.
void Lifecycle::SetEnabled(Component& component, bool on) {
  component.isEnabled = on;
  // One that still waits for its OnCreated keeps its turn.
  if (component.isCreated) Sync(component);
}

void Lifecycle::RunStarts() {
  // The queue may grow during the walk, so a component enabled by another's OnStarted still starts
  // in this call.
  for (size_t i = 0; i < starts.size(); ++i) {
    auto component = starts[i].Get();
    if (!component || !component->isRunning || component->isStarted) continue;
    // Marked and listed before the hook, so that a component which switches itself off inside
    // OnStarted has rows to remove.
    component->isStarted = true;
    int hooks = component->table->hooks;
    if (hooks & Component::PhysicsStep) stepHooks.Add(component);
    if (hooks & Component::Frame) frameHooks.Add(component);
    if (hooks & Component::LateFrame) lateHooks.Add(component);
    Call(*component, "OnStarted", &Component::OnStarted);
  }
  starts.clear();
}

void Lifecycle::RunHook(Component::Hook hook) {
  auto& list = hook == Component::PhysicsStep ? stepHooks : hook == Component::Frame ? frameHooks : lateHooks;
  auto operation = hook == Component::PhysicsStep ? &Component::OnPhysicsStep
                   : hook == Component::Frame     ? &Component::OnFrame
                                                  : &Component::OnLateFrame;
  auto name = hook == Component::PhysicsStep ? "OnPhysicsStep" : hook == Component::Frame ? "OnFrame" : "OnLateFrame";
  list.Tidy();
  // What is added meanwhile waits for the next round.
  for (size_t i = 0, count = list.rows.size(); i < count; ++i)
    if (auto component = list.rows[i].component; component && !component->IsAsleep()) Call(*component, name, operation);
}

// What lies below a marked object is marked all the same, since it may be moved out of there.
void Lifecycle::MarkLeaving(Thing& thing) {
  if (auto object = dynamic_cast<SceneObject*>(&thing)) {
    if (std::exchange(object->isLeaving, true)) return;
    TellLeaving(*object);
  } else if (auto component = dynamic_cast<Component*>(&thing)) {
    if (std::exchange(component->isLeaving, true)) return;
    Call(*component, "OnLeaving", &Component::OnLeaving);
  }
  leaving.push_back(&thing);
}

// Serves both a new mark and a move across the border of a marked tree: components now under a
// mark hear OnLeaving, and the others hear OnTakenBack if they are running.
void Lifecycle::TellLeaving(SceneObject& root) {
  for (auto component : ComponentsOf(root)) {
    if (component->IsLeaving()) Call(*component, "OnLeaving", &Component::OnLeaving);
    else if (component->isRunning) Call(*component, "OnTakenBack", &Component::OnTakenBack);
  }
}

void Lifecycle::TellDestroyed(SceneObject& object) {
  // Comes before the hooks: from here on RequireMovable refuses to move the object, so its own
  // OnDestroyed can no longer save it.
  object.isEnding = true;
  for (size_t i = 0; i < object.components.size(); ++i)
    if (auto component = object.components[i]; component->isCreated)
      Call(*component, "OnDestroyed", &Component::OnDestroyed);
}

void Lifecycle::EndObject(SceneObject& root) {
  root.isEnding = true;
  // An ending object counts as hidden, so running components in the tree get OnDisabled before
  // OnDestroyed.
  Refresh(root);
  TellDestroyed(root);
  // A hook may save others by moving them out, and move some in. None is told before its parent, which could be saved.
  for (bool isOver = false; !isOver;) {
    // Another pass follows until one tells nobody. For root, A and B in a chain, the first pass
    // tells A and then B, whose parent is ending by then; the second finds nothing new.
    isOver = true;
    for (auto object : ObjectsOf(root))
      if (!object->isEnding && object->parent && object->parent->isEnding) TellDestroyed(*object), isOver = false;
  }
  DetachFromOwner(root);
  auto objects = ObjectsOf(root);
  for (auto object : objects) Scheduler::StopOn(*object, Bind::Life);
  // All read as none before the first one is freed.
  for (auto object : objects) {
    object->life->isGone = true;
    for (auto component : object->components) component->life->isGone = true;
  }
  DropTree(root);
}

void Lifecycle::EndComponent(Component& component) {
  // Cleared first, so that an OnDisabled which switches the component on again cannot restart it.
  component.mayRun = false;
  SetRunning(component, false);
  if (component.isCreated) Call(component, "OnDestroyed", &Component::OnDestroyed);
  std::erase(component.object->components, &component);
  EndThing(&component);
}

// Who touched them is told while they can still be read, also of those whose end comes from a hook of another.
void Lifecycle::RunDestroys() {
  for (size_t i = 0; i < leaving.size();) {
    Physics2D::DeliverLeaving();
    // Hooks can mark more things. This loop keeps to the count it began with, so that
    // DeliverLeaving runs again before those later ones end.
    for (size_t count = leaving.size(); i < count; ++i) {
      // Reads as none if it already ended along with an object above it, and then no branch
      // applies.
      auto thing = leaving[i].Get();
      if (auto object = dynamic_cast<SceneObject*>(thing)) EndObject(*object);
      else if (auto component = dynamic_cast<Component*>(thing)) EndComponent(*component);
      else if (thing) thing->life->isGone = true;
    }
  }
  auto ended = std::exchange(leaving, {});  // the last reference to some, whose end may destroy others
}

// Null is ignored, which also covers a thing that is gone when its delay runs out. Without a delay
// the thing is marked here and stays readable until RunDestroys.
void Destroy(Ref<Thing> thing, float seconds) {
  if (!thing) return;
  if (seconds > 0) {
    LaterScaled(thing, seconds, [thing] { Destroy(thing); });
    return;
  }
  Lifecycle::MarkLeaving(*thing);
}

}  // namespace engine
