#pragma once
#include <string>
#include <vector>

#include "engine/core/List.hpp"
#include "engine/core/Matrix.hpp"
#include "engine/core/Thing.hpp"

namespace engine {

class Component;
struct Lifecycle;
struct Scene;

enum class Keep { World, Local };
enum Search { FromSelf = 0, SkipSelf = 1, WithInactive = 2 };
constexpr Search operator|(Search a, Search b) {
  return static_cast<Search>(static_cast<int>(a) | static_cast<int>(b));
}

// A named place in the tree, with a rect and components. Owned by the tree: Destroy ends it.
class SceneObject final : public Thing {
 public:
  std::string name, tag;
  int layer = 0;
  Vector3 localScale{1, 1, 1};

  // The rect. Everything else about it is computed from these when it is read.
  Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
  Vector2 anchoredPosition, sizeOffset;

  std::string LogName() const override { return name; }
  std::string LoggerName() const override { return name; }

  // The object's own flag, and whether all above it are on as well.
  bool IsActive() const { return isActive; }
  bool IsActiveInHierarchy() const { return isShown; }
  void SetActive(bool on);

  // Stands still with all below it, neither seen nor touched. Nothing there is told; woken, it goes on where it was.
  void SetAsleep(bool on);
  void SleepInSight();             // the same, but it is still seen
  bool IsAsleep() const override;  // it, or something above it
  bool IsSleeper() const { return isSleeper; }
  bool IsAsleepUnseen() const { return sleepers > 0 && FindSleeper(true); }
  bool IsSleeperUnseen() const { return isSleeper && !isSleeperSeen; }
  // A root may belong to an object elsewhere, and sleeps when that does.
  Ref<SceneObject> sleepsWith;

  Vector3 LocalPosition() const;
  Vector3 LocalAngles() const { return angles; }
  Vector3 WorldPosition() const;
  Vector3 WorldAngles() const;
  Vector3 WorldScale() const;
  void SetLocalPosition(Vector3 position);
  void SetLocalAngles(Vector3 degrees);
  void SetWorldPosition(Vector3 position);
  void SetWorldAngles(Vector3 degrees);
  Vector3 ToWorld(Vector3 local) const;
  Vector3 ToLocal(Vector3 world) const;
  Matrix WorldMatrix() const;
  Matrix LocalMatrix() const;

  Vector2 Size() const;
  void SetSize(Vector2 size);
  void SetWidth(float width);
  void SetHeight(float height);
  // From the anchors' corners to the rect's corners.
  Vector2 LowerOffset() const;
  Vector2 UpperOffset() const;
  void SetLowerOffset(Vector2 offset);
  void SetUpperOffset(Vector2 offset);
  // The lower left corner as seen from the pivot.
  Vector2 LocalCorner() const;
  // Where the anchors put the pivot, as seen from the parent's pivot.
  Vector2 AnchorPoint() const;

  int ChildCount() const { return static_cast<int>(children.size()); }
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  Ref<SceneObject> Parent() const { return parent; }
  Ref<SceneObject> Child(int index) const;
  // A direct child, or one further below by a path such as "Panel/Title"; inactive ones too.
  Ref<SceneObject> Child(const std::string& path) const;
  // The moved object becomes the last child.
  void SetParent(Ref<SceneObject> parent, Keep keep = Keep::World);
  bool IsBelow(const SceneObject& other) const;  // or the same

  template <class T>
  Ref<T> Add();
  template <class T>
  Ref<T> Get() const;
  template <class T>
  List<Ref<T>> GetAll() const;
  // Own object first, then the ancestors, inactive ones too.
  template <class T>
  Ref<T> GetUp(Search search = {}) const;
  // Own object first, then depth first in child order.
  template <class T>
  Ref<T> GetDown(Search search = {}) const;
  template <class T>
  List<Ref<T>> GetAllDown(Search search = {}) const;

  // Whether Destroy was called on it or above it; it still reads, but takes part in nothing outside its own code.
  bool IsLeaving() const;
  Scene* GetScene() const { return scene; }

  // For engine loops that must not count references.
  const std::vector<SceneObject*>& Children() const { return children; }
  const std::vector<Component*>& Components() const { return components; }
  SceneObject* ParentPointer() const { return parent; }

  static void Describe(Table& table);

 private:
  SceneObject() = default;
  ~SceneObject() override { SetAsleep(false); }
  Component* AddOf(const std::type_info& type);
  bool FindSleeper(bool isUnseen) const;
  Vector2 AnchoredSize() const;
  template <class F>
  bool VisitDown(Search search, F visit) const;

  SceneObject* parent = nullptr;
  Scene* scene = nullptr;  // none: a template
  std::vector<SceneObject*> children;
  std::vector<Component*> components;
  Vector3 angles;
  float depth = 0;
  bool isActive = true, isShown = false, isLeaving = false;
  bool isEnding = false;  // its last hooks run: it is neither shown nor moved again
  int boundRoutines = 0;
  bool isSleeper = false, isSleeperSeen = false;
  static inline int sleepers = 0;

  friend struct Lifecycle;
  friend struct Scheduler;
};

// Deep copies, also of live objects: references inside the tree point into the copy. Only listed fields are copied.
Ref<SceneObject> Copy(Ref<SceneObject> source, Ref<SceneObject> parent);
Ref<SceneObject> CopyAt(Ref<SceneObject> source, Ref<SceneObject> parent, Vector3 point);
Ref<SceneObject> CopyInactive(Ref<SceneObject> source, Ref<SceneObject> parent);
// An empty object at the parent's origin; without a parent it belongs to the active scene.
Ref<SceneObject> NewObject(const std::string& name, Ref<SceneObject> parent);

// Marks an object or component; it ends at the end of the frame, or after some game time.
void Destroy(Ref<Thing> thing, float seconds = 0);

}  // namespace engine

#include "engine/scene/Component.hpp"
