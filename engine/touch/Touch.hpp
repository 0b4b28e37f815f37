#pragma once
#include "engine/core/Event.hpp"
#include "engine/core/List.hpp"
#include "engine/core/Vectors.hpp"

namespace engine {

// One finger on the screen, in screen pixels. Reused by the lowest free index; still readable after it lifts.
class Finger : public Shared {
 public:
  int index = 0;
  bool isDown = false;
  bool isOverUi = false;  // went down on something of a canvas
  Vector2 startPosition, position, delta;
  float age = 0;  // seconds since it went down

  Vector2 Travel() const { return position - startPosition; }
};

namespace Touch {

// Of all fingers, also those over buttons, except one that went down on a lock. Raised before the pointer events.
inline Event<Ref<Finger>> FingerDown;
inline Event<Ref<Finger>> FingerUpdate;  // every frame while it is down
inline Event<Ref<Finger>> FingerUp;
inline Event<Ref<Finger>> FingerTap;    // ended within 15 pixels of its start
inline Event<Ref<Finger>> FingerSwipe;  // travelled 50 pixels or more
// The phone's keys, also behind locks.
inline Event<> BackPressed, MenuPressed;

// How long a tap or swipe may take. Levels change it and put it back.
inline float tapTime = 0.5f;
inline constexpr float TapDistance = 15, SwipeDistance = 50;

// On the screen, wherever they went down.
List<Ref<Finger>> Fingers();
bool AnyDown();
// Whether one came down in this frame, also on a lock: for who is in a hurry.
bool AnyNew();

// Input as it arrives from the window or a script; it counts from the next frame on. Real fingers have the system's own
// ids, counted from the first one here.
inline constexpr int64_t MouseId = 1, FirstTouchId = 1000;
void Down(int64_t id, Vector2 position);
void Move(int64_t id, Vector2 position);
void Up(int64_t id);
void Back();
void Menu();
// All lift inside the call, without click, tap or swipe: the application loses the focus.
void ReleaseAll();

// The frame's step.
void Frame();

}  // namespace Touch

// The primary pointer: the mouse, or the first finger. A finger that went down on a lock does not move it.
namespace Pointer {

inline bool isHeld = false, wentDown = false, wentUp = false;
inline Vector2 position;
inline float moveX = 0;  // 0.05 for each pixel of this frame
inline bool hasMouse = false;
List<Ref<Finger>> Touches();  // without the mouse

}  // namespace Pointer

}  // namespace engine
