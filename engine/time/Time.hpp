#pragma once
#include <cstdint>

namespace engine {

// The frame's clocks. They stand still within a frame.
struct Time {
  // Game time: scaled and capped. Drives routines, physics, animators and, unless told otherwise, tweens.
  static inline float dt = 0;
  static inline double now = 0;
  static inline float scale = 1;
  // The same without the scale. Drives delayed calls.
  static inline float unscaledDt = 0;
  static inline double unscaledNow = 0;
  static inline int64_t frame = 0;

  // Clocks count whole ticks, so that 1/60 s is exact and equal lengths end together.
  static constexpr int64_t TicksPerSecond = 6000000;
  static inline int64_t ticks = 0, unscaledTicks = 0;
  static inline int64_t dtTicks = TicksPerSecond / 60, unscaledDtTicks = dtTicks;
  static int64_t ToTicks(double seconds);
};

namespace Clock {
// Monotonic real seconds since the process began, from any thread. Goes on during a pause and while the device sleeps.
double SinceStart();
// Scripted runs, which must repeat exactly: from the first call on only these steps count.
void Step(int64_t ticks);
}  // namespace Clock

}  // namespace engine

using namespace engine;
