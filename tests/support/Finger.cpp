/*
 * Finds objects by path, turns them into screen points and plays touches there frame by frame. Tap
 * and Drag ask ReachOf for a point that a touch would really hit, then hand it to TapAt or DragTo,
 * which are built from Press, Approach and Lift. The finger remembers its last place, so each
 * movement starts where the one before ended. A touch reaches the game only when the engine steps,
 * which is why most of these methods step it themselves.
 */
#include "tests/support/Finger.hpp"

#include <cmath>

#include "engine/app/Screen.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/touch/PointerTarget.hpp"
#include "engine/touch/Touch.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Widgets.hpp"
#include "engine/ui/WorldPicture.hpp"

namespace {

// Searches depth first, later children before earlier ones and children before their parent, so
// what is drawn on top wins. The first part of a path may lie at any depth; the rest is looked up
// from there. For "Panel/Close", a front panel without an active Close is passed over and the
// search goes on behind it.
Ref<SceneObject> FindBelow(SceneObject& place, const std::string& path) {
  if (!place.IsActiveInHierarchy()) return nullptr;
  for (size_t i = place.Children().size(); i-- > 0;)
    if (auto found = FindBelow(*place.Children()[i], path)) return found;
  auto slash = path.find('/');
  if (place.name != path.substr(0, slash)) return nullptr;
  if (slash == std::string::npos) return &place;
  auto found = place.Child(path.substr(slash + 1));
  return found && found->IsActiveInHierarchy() ? found : nullptr;
}

std::string ButtonOver(Vector2 point) {
  // Inactive objects are included because the surroundings are not shown; the button's own flag
  // alone decides whether it counts.
  if (surroundings)
    for (auto& button : surroundings->GetAllDown<Button>(WithInactive))
      if (button->object->IsActive() && Distance(*button->object, point) == 0) return button->object->name;
  return "";
}

// Climbs from the object itself to the nearest one that takes pointers; null if there is none.
Ref<SceneObject> TakerOf(Ref<SceneObject> object) {
  while (object && !object->Get<PointerTarget>()) object = object->Parent();
  return object;
}

std::string PathOf(const SceneObject& object) {
  return (object.Parent() ? PathOf(*object.Parent()) + "/" : "") + object.name;
}

// What takes a touch at this point in place of the object; none if the object does, or never takes any.
Ref<Graphic> CoverOf(const Ref<SceneObject>& object, Vector2 point) {
  auto hits = HitTest(point);
  auto own = std::find_if(hits.begin(), hits.end(), [&](auto& hit) { return hit->object->IsBelow(*object); });
  // Takers are compared, not the objects hit: a label drawn over its own button leads to the same
  // taker and covers nothing.
  if (own == hits.end() || TakerOf(hits[0]->object) == TakerOf((*own)->object)) return nullptr;
  return hits[0];
}

}  // namespace

Ref<SceneObject> Find(const std::string& path) {
  if (playground)
    if (auto found = FindBelow(*playground, path)) return found;
  auto scenes = Scenes::All();
  for (auto scene = scenes.rbegin(); scene != scenes.rend(); ++scene)
    for (size_t i = (*scene)->roots.size(); i-- > 0;)
      if (auto found = FindBelow(*(*scene)->roots[i], path)) return found;
  ADD_FAILURE() << "there is no active object \"" << path << "\"";
  // Thrown as well as reported, since callers use the result without checking for null.
  throw MissingReference("there is no active object \"" + path + "\"");
}

// Reports no failure when nothing is found, so it suits a question asked before a tap, as in
// Ads::Close.
bool IsInSight(const std::string& path) {
  for (auto scene : Scenes::All())
    for (auto root : scene->roots)
      if (FindBelow(*root, path)) return true;
  return false;
}

Vector2 MiddleOf(const std::string& path) {
  auto object = Find(path);
  // An object below the world that a picture's camera shows has its position mapped through that
  // picture. For any other, the middle is its corner plus half its size.
  for (auto& picture : FindAll<WorldPicture>())
    if (auto world = picture->camera ? WorldPlace::Of(*picture->camera->object).root : nullptr;
        world && object->IsBelow(*world))
      return picture->ToScreen(object->WorldPosition());
  return object->ToWorld(object->LocalCorner() + object->Size() / 2);
}

Vector2 ReachOf(const std::string& path) {
  auto object = Find(path);
  auto middle = MiddleOf(path);
  auto cover = CoverOf(object, middle);
  if (!cover) return middle;
  // Tries 25 places from the middle outwards. For a size of 200 by 100, the pair 0.3 and 0.7 lies
  // 60 and 70 from the corner. A place counts if it is on the screen and the front hit belongs to
  // the object.
  for (float x : {0.5f, 0.3f, 0.7f, 0.1f, 0.9f})
    for (float y : {0.5f, 0.3f, 0.7f, 0.1f, 0.9f}) {
      Vector2 place = object->ToWorld(object->LocalCorner() + object->Size() * Vector2{x, y});
      auto hits = HitTest(place);
      if (Screen::Area().Contains(place) && !hits.empty() && hits[0]->object->IsBelow(*object)) return place;
    }
  auto what = "\"" + PathOf(*cover->object) + "\" lies over \"" + path + "\"";
  // Locks come and go, and many a test taps until they are gone: this is for whoever reads why it failed.
  if (cover->blocksFingers) LogOf("Finger").Info(what);
  else ADD_FAILURE() << what << ", so no finger reaches it";
  // The touch goes ahead at the middle even when covered, so a test can keep tapping until a lock
  // is gone.
  return middle;
}

void ScriptedFinger::Press(Vector2 point) {
  EXPECT_TRUE(Screen::Area().Contains(point)) << "no finger reaches " << point.x << ", " << point.y;
  EXPECT_EQ(ButtonOver(point), "") << "lies over what is touched at " << point.x << ", " << point.y;
  // Approach starts from here, so a finger must be pressed before it is moved.
  place = point;
  Touch::Down(id, point);
  Engine::Step();
}

void ScriptedFinger::MoveTo(Vector2 point, float seconds) {
  Approach(point, seconds);
  Engine::Step();
}

void ScriptedFinger::Approach(Vector2 point, float seconds) {
  // Sixty steps a second: 0.3 s gives 18. At least one is kept, so a duration of 0 still reaches
  // the point and the division below never has a zero divisor.
  int steps = std::max(1, static_cast<int>(std::lround(seconds * 60)));
  Vector2 from = place;
  for (int i = 1; i <= steps; ++i) {
    // Steps only between movements: 18 of them take 17 frames. The last is left unstepped, so that
    // LiftAt can lift in that same frame while MoveTo steps on its own.
    if (i > 1) Engine::Step();
    Slide(Lerp(from, point, static_cast<float>(i) / static_cast<float>(steps)));
  }
}

void ScriptedFinger::LiftAt(Vector2 point, float seconds) {
  Approach(point, seconds);
  Lift();
  Engine::Step();  // only now is it up: it has just moved
}

void ScriptedFinger::Lift() {
  Release();
  Engine::Step();
}

void ScriptedFinger::TapAt(Vector2 point) {
  Press(point);
  // Together with the step in Press, the finger stays down for four frames before it lifts.
  Engine::Step(3);
  Lift();
}

void ScriptedFinger::DragTo(Vector2 from, Vector2 to, float seconds) {
  Press(from);
  LiftAt(to, seconds);
}

void ScriptedFinger::Tap(const std::string& object) { TapAt(ReachOf(object)); }
void ScriptedFinger::Drag(const std::string& object, const std::string& target, float seconds) {
  auto place = ReachOf(object);
  // Keeps the offset at which the object was gripped. Gripped at x 110 with its middle at 100 and
  // the target at 300, the finger ends at 310, which brings the object's middle to 300.
  DragTo(place, MiddleOf(target) + place - MiddleOf(object), seconds);
}

void LookAt(const std::string& name) {
  // Without the variable no frame passes; with it one extra frame runs, so no test should count on
  // the step made here.
  if (!std::getenv("PICTURES")) return;
  Engine::draws = true;
  Engine::Step();
  Engine::draws = false;
  SavePicture(name);
}
