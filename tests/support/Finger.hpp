#pragma once
#include "engine/touch/Touch.hpp"
#include "tests/support/Test.hpp"

// A finger that plays as a player does: it goes down, moves over several frames, and lifts.
class ScriptedFinger {
 public:
  ScriptedFinger() : id(++lastId) {}

  // Objects are named by their name or a path such as "Panel/Close"; the nearest to the viewer counts.
  void Tap(const std::string& object);
  void Drag(const std::string& object, const std::string& target, float seconds = 0.3f);

  void TapAt(Vector2 point);
  void DragTo(Vector2 from, Vector2 to, float seconds = 0.3f);
  void Press(Vector2 point);
  void MoveTo(Vector2 point, float seconds = 0.3f);
  void Lift();
  // Moves there and lifts in the frame of its last movement, as real fingers do.
  void LiftAt(Vector2 point, float seconds = 0.3f);
  // For several fingers in one frame, which the caller steps.
  void Slide(Vector2 point) { Touch::Move(id, place = point); }
  void Release() { Touch::Up(id); }

 private:
  void Approach(Vector2 point, float seconds);

  static inline int64_t lastId = Touch::FirstTouchId;
  int64_t id;
  Vector2 place;
};

inline ScriptedFinger finger;

// Lies over what is played, though it isn't shown: where its buttons are, no finger may go down.
inline Ref<SceneObject> surroundings;

// Objects are looked for below this one first, if it is set.
inline Ref<SceneObject> playground;

// The first active object of this name or path in the loaded scenes; the test fails without one.
Ref<SceneObject> Find(const std::string& path);
bool IsInSight(const std::string& path);
// The middle of what is seen of it, in screen pixels; of what lies in a world, within the world's picture.
Vector2 MiddleOf(const std::string& path);
// Where a finger reaches it: its middle, or else a place that nothing lies over. Without one the test fails and names
// what is in the way.
Vector2 ReachOf(const std::string& path);
// Draws a frame and keeps its picture where pictures are wanted.
void LookAt(const std::string& name);
