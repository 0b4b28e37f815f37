/*
 * Works out where scene objects stand and how large they are, and lets callers rearrange, copy and
 * create them. The stored values are relative to the parent: anchors, offsets, depth, angles and
 * scale. World values are computed by climbing the parents at each call, so nothing cached has to
 * be renewed after a change. Changes of the tree or of activity go through Lifecycle, which runs
 * the hooks, so a new place is set before Place or Refresh is called.
 */
#include "engine/scene/SceneObject.hpp"

#include "engine/scene/Lifecycle.hpp"
#include "engine/time/Scheduler.hpp"

namespace engine {

template const Type& TypeOf<Ref<SceneObject>>();
template const Type& TypeOf<List<Ref<SceneObject>>>();
template const Type& TypeOf<Ref<Component>>();

namespace {

// Division by zero gives 0 on that axis alone: (6, 4, 5) by (2, 0, 1) is (3, 0, 5).
float Divided(float value, float by) { return by == 0 ? 0 : value / by; }
Vector3 Divided(Vector3 value, Vector3 by) {
  return {Divided(value.x, by.x), Divided(value.y, by.y), Divided(value.z, by.z)};
}

// Combines turns only, leaving out scale, so that the axes keep unit length and Back can undo the
// result. Parents multiply from the left; those without a turn are skipped to save a product.
Matrix WorldTurn(const SceneObject* object) {
  Matrix turn = Matrix::Turn(object->LocalAngles());
  while ((object = object->ParentPointer()))
    if (object->LocalAngles() != Vector3()) turn = Matrix::Turn(object->LocalAngles()) * turn;
  return turn;
}

// Initialising these constants is what registers the two tables.
const bool listed = RegisterTable("SceneObject", typeid(SceneObject), &SceneObject::Describe, nullptr, -1);
const bool componentListed = RegisterTable("Component", typeid(Component), &Component::Describe, nullptr, 0);

}  // namespace

void SceneObject::Describe(Table& table) {
  using Self = SceneObject;
  EL_ALL(EL_FIELD, localScale, anchorMin, anchorMax, pivot, anchoredPosition, sizeOffset, PROPERTY(Size),
         PROPERTY(LowerOffset), PROPERTY(UpperOffset), PROPERTY(LocalPosition), PROPERTY(LocalAngles),
         PROPERTY(WorldPosition), PROPERTY(WorldAngles), SetActive)
}

void Component::Describe(Table& table) {
  using Self = Component;
  EL_ALL(EL_FIELD, SetEnabled)
}

void SceneObject::SetActive(bool on) {
  if (isActive == on) return;
  isActive = on;
  Lifecycle::Refresh(*this);
}

void SceneObject::SetAsleep(bool on) {
  // The shared count moves only when the flag really changes, so putting an object to sleep twice
  // still counts once.
  if (std::exchange(isSleeper, on) != on) sleepers += on ? 1 : -1;
  isSleeperSeen = false;
}
void SceneObject::SleepInSight() {
  SetAsleep(true);
  // Has to follow SetAsleep, which clears this flag.
  isSleeperSeen = true;
}

// While nothing sleeps at all, the count spares the climb through the parents.
bool SceneObject::IsAsleep() const { return sleepers > 0 && FindSleeper(false); }

bool SceneObject::FindSleeper(bool isUnseen) const {
  // At the top of a tree the climb goes on through sleepsWith, so an object can sleep along with
  // one that is not above it.
  for (auto place = this; place; place = place->parent ? place->parent : place->sleepsWith.Get())
    if (isUnseen ? place->IsSleeperUnseen() : place->isSleeper) return true;
  return false;
}

// The point from which anchoredPosition counts, measured from the parent's pivot. With a parent of
// 200 by 100, its pivot at (0.5, 0.5) and both anchors at (1, 1), it is (100, 50). It is zero
// without a parent or if the parent has no size.
Vector2 SceneObject::AnchorPoint() const {
  if (!parent) return {};
  Vector2 size = parent->Size();
  if (size == Vector2()) return {};
  Vector2 anchor = anchorMin + (anchorMax - anchorMin) * pivot - parent->pivot;
  return anchor * size;
}

Vector3 SceneObject::LocalPosition() const { return {AnchorPoint() + anchoredPosition, depth}; }

// The reverse of LocalPosition: with an anchor point of (100, 50), the position (110, 50, 3) is
// stored as (10, 0) and depth 3.
void SceneObject::SetLocalPosition(Vector3 position) {
  anchoredPosition = Vector2(position) - AnchorPoint();
  depth = position.z;
}

void SceneObject::SetLocalAngles(Vector3 degrees) {
  angles = {WrapAngle(degrees.x), WrapAngle(degrees.y), WrapAngle(degrees.z)};
}

Matrix SceneObject::LocalMatrix() const { return Matrix::Place(LocalPosition(), angles, localScale); }

Matrix SceneObject::WorldMatrix() const {
  Matrix matrix = LocalMatrix();
  for (auto place = parent; place; place = place->parent) matrix = place->LocalMatrix() * matrix;
  return matrix;
}

// Carries a single point upwards, which spares the matrix products of WorldMatrix.
Vector3 SceneObject::WorldPosition() const {
  Vector3 point = LocalPosition();
  for (auto place = parent; place; place = place->parent) point = place->LocalMatrix().Point(point);
  return point;
}

Vector3 SceneObject::WorldAngles() const { return WorldTurn(this).Angles(); }

// Multiplied axis by axis without regard to turns: below a parent scaled (2, 1, 1), a child turned
// by 90 degrees still reports 2 on its own x.
Vector3 SceneObject::WorldScale() const {
  Vector3 scale = localScale;
  for (auto place = parent; place; place = place->parent) scale = scale * place->localScale;
  return scale;
}

void SceneObject::SetWorldPosition(Vector3 position) {
  SetLocalPosition(parent ? parent->ToLocal(position) : position);
}

void SceneObject::SetWorldAngles(Vector3 degrees) {
  Matrix wanted = Matrix::Turn(degrees);
  if (parent) {
    Matrix above = WorldTurn(parent);
    // Expresses each wanted axis in the parent's frame. Below a parent turned 30 degrees about z,
    // a wanted 90 about z becomes a local 60.
    wanted = {above.Back(wanted.x), above.Back(wanted.y), above.Back(wanted.z), {}};
    degrees = wanted.Angles();
  }
  SetLocalAngles(degrees);
}

Vector3 SceneObject::ToWorld(Vector3 local) const { return WorldMatrix().Point(local); }

// Step by step, so that an axis scaled to nothing gives 0 instead of a fault.
Vector3 SceneObject::ToLocal(Vector3 world) const {
  // The outermost parent is undone first. Then position, turn and scale are undone in that order:
  // at position 10 with scale 2 and no turn, 14 becomes 2.
  if (parent) world = parent->ToLocal(world);
  return Divided(Matrix::Turn(angles).Back(world - LocalPosition()), localScale);
}

// The part of the size that comes from the parent.
Vector2 SceneObject::AnchoredSize() const {
  if (!parent || anchorMin == anchorMax) return {};
  return parent->Size() * (anchorMax - anchorMin);
}

// With anchors from 0 to 1 across a parent 200 wide, a sizeOffset of -20 gives 180. The setters
// below solve the same sum for sizeOffset.
Vector2 SceneObject::Size() const { return AnchoredSize() + sizeOffset; }
void SceneObject::SetSize(Vector2 size) { sizeOffset = size - AnchoredSize(); }
void SceneObject::SetWidth(float width) { sizeOffset.x = width - AnchoredSize().x; }
void SceneObject::SetHeight(float height) { sizeOffset.y = height - AnchoredSize().y; }
Vector2 SceneObject::LocalCorner() const { return -(pivot * Size()); }

// How far the lower corner lies from the lower anchor; the parent's size cancels out, so it is not
// needed.
Vector2 SceneObject::LowerOffset() const { return anchoredPosition - sizeOffset * pivot; }
Vector2 SceneObject::UpperOffset() const { return LowerOffset() + sizeOffset; }

void SceneObject::SetLowerOffset(Vector2 offset) {
  // Read before the fields change, so that the opposite edge stays put. With pivot 0.5, size
  // offset 100 and position 0, the edges are -50 and 50; a lower edge of -30 gives size offset 80
  // and position 10, and the upper edge is still 50.
  Vector2 upper = UpperOffset();
  sizeOffset = upper - offset;
  anchoredPosition = offset + sizeOffset * pivot;
}

void SceneObject::SetUpperOffset(Vector2 offset) {
  Vector2 lower = LowerOffset();
  sizeOffset = offset - lower;
  anchoredPosition = lower + sizeOffset * pivot;
}

int SceneObject::SiblingIndex() const {
  // Without parent or scene it falls back to its own children, where it is not found, and the
  // result is 0.
  auto& row = parent ? parent->children : scene ? scene->roots : children;
  auto found = std::find(row.begin(), row.end(), this);
  return found == row.end() ? 0 : static_cast<int>(found - row.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  if (!parent && !scene) return;
  auto& row = parent ? parent->children : scene->roots;
  std::erase(row, this);
  // The index counts among the others, since the object is already taken out: in A, B, C, moving A
  // to 5 is clamped to 2 and gives B, C, A.
  row.insert(row.begin() + std::clamp(index, 0, static_cast<int>(row.size())), this);
}

Ref<SceneObject> SceneObject::Child(int index) const {
  if (index < 0 || index >= ChildCount()) ThrowIndex(index, children.size());
  return children[static_cast<size_t>(index)];
}

// A child whose name equals the whole path wins, even if the name holds a slash. Otherwise each
// child matching the first part is tried in turn, so a namesake lacking the rest does not end the
// search.
Ref<SceneObject> SceneObject::Child(const std::string& path) const {
  auto slash = path.find('/');
  for (auto child : children)
    if (child->name == path) return child;
  if (slash == std::string::npos) return nullptr;
  for (auto child : children)
    if (child->name.compare(0, std::string::npos, path, 0, slash) == 0)
      if (auto found = child->Child(path.substr(slash + 1))) return found;
  return nullptr;
}

// An object counts as below itself, which is how SetParent also refuses an object as its own
// parent.
bool SceneObject::IsBelow(const SceneObject& other) const {
  for (auto place = this; place; place = place->parent)
    if (place == &other) return true;
  return false;
}

bool SceneObject::IsLeaving() const {
  for (auto place = this; place; place = place->parent)
    if (place->isLeaving) return true;
  return false;
}

void SceneObject::SetParent(Ref<SceneObject> newParent, Keep keep) {
  if (newParent && newParent->IsBelow(*this)) throw InvalidOperation("\"" + name + "\" cannot move below itself");
  Lifecycle::RequireMovable(*this);
  // A top object given no parent is not caught here: it goes on and moves to the end of its
  // scene's roots.
  if (parent && newParent.Get() == parent) return;  // it keeps its place among its siblings
  // This and the world values must be read before detaching, since they depend on the old parents.
  bool wasLeaving = IsLeaving();
  Vector3 position = WorldPosition(), turn = WorldAngles(), scale = WorldScale();
  // At the top already, it stays in its scene: what is kept across scenes remains so.
  auto home = !parent && scene ? scene : &Scenes::Active();
  Lifecycle::DetachFromOwner(*this);
  if (newParent) Lifecycle::AttachRaw(*this, *newParent);
  else home->roots.push_back(this);
  if (keep == Keep::World) {
    SetWorldPosition(position);
    SetWorldAngles(turn);
    localScale = parent ? Divided(scale, parent->WorldScale()) : scale;
  }
  Lifecycle::MoveToScene(*this, parent ? parent->scene : home);
  // Only a move into or out of a marked tree is told. The new scene is set by then, and Refresh
  // follows with the change in what is shown.
  if (wasLeaving != IsLeaving()) Lifecycle::TellLeaving(*this);
  Lifecycle::Refresh(*this);
}

Component* SceneObject::AddOf(const std::type_info& type) {
  auto table = Table::Of(type);
  if (!table) throw InvalidArgument("a component class without a FIELDS line is added");
  auto component = Lifecycle::AddRaw(*this, *table);
  // Outside a scene the component waits for Place, whose Refresh syncs it.
  if (scene) Lifecycle::Sync(*component);
  return component;
}

void Component::SetEnabled(bool on) { Lifecycle::SetEnabled(*this, on); }

// Bound to the object's activity, not to this component: hiding the object stops the routine,
// while disabling the component alone does not.
Handle Component::Start(Routine routine) { return Routines::Start(std::move(routine), object, Bind::Active); }

namespace {

// None with a parent, because Place then takes the parent's scene.
Scene* SceneFor(const Ref<SceneObject>& parent) { return parent ? nullptr : &Scenes::Active(); }

}  // namespace

Ref<SceneObject> Copy(Ref<SceneObject> source, Ref<SceneObject> parent) {
  auto copy = Lifecycle::CopyTree(*source);
  Lifecycle::Place(*copy, parent.Get(), SceneFor(parent));
  return copy;
}

Ref<Component> CopyWhole(Ref<Component> source, Ref<SceneObject> parent) {
  auto place = source->object->GetAll<Component>().IndexOf(source);
  auto copy = Lifecycle::CopyTree(*source->object);
  auto twin = place < 0 ? nullptr : copy->GetAll<Component>()[place];  // before its hooks add others
  Lifecycle::Place(*copy, parent.Get(), SceneFor(parent));
  return twin;
}

Ref<SceneObject> CopyAt(Ref<SceneObject> source, Ref<SceneObject> parent, Vector3 point) {
  auto copy = Lifecycle::CopyTree(*source);
  // Linked for the moment, so that the world position and angles are converted through the new
  // parent. It is detached again because Place links it itself and would otherwise list it twice.
  if (parent) Lifecycle::AttachRaw(*copy, *parent);
  copy->SetWorldPosition(point);
  copy->SetWorldAngles({});
  Lifecycle::DetachFromOwner(*copy);
  Lifecycle::Place(*copy, parent.Get(), SceneFor(parent));
  return copy;
}

Ref<SceneObject> CopyInactive(Ref<SceneObject> source, Ref<SceneObject> parent) {
  auto copy = Lifecycle::CopyTree(*source);
  // Switched off before it is placed, so its hooks wait until the copy is first activated.
  copy->SetActive(false);
  Lifecycle::Place(*copy, parent.Get(), SceneFor(parent));
  return copy;
}

Ref<SceneObject> NewObject(const std::string& name, Ref<SceneObject> parent) {
  auto object = Lifecycle::MakeObject(name);
  if (parent) {
    Lifecycle::AttachRaw(*object, *parent);
    // Needs the parent, since the anchor point depends on its size: with one at (100, 50), the
    // anchored position becomes (-100, -50) and the object sits on the parent's pivot.
    object->SetLocalPosition({});
    Lifecycle::DetachFromOwner(*object);
  }
  Lifecycle::Place(*object, parent.Get(), SceneFor(parent));
  return object;
}

}  // namespace engine
