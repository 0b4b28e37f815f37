/*
 * Waits a random while, then swings the object around its resting angles with a fading sine. The
 * count of tilting objects is shared by all instances, so each tilt that raised it must end in
 * KeepStill, at its own end or on disabling.
 */
#include "game/levels/framework/toolkit/Fidget.hpp"

#include "engine/data/Random.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Touch.hpp"

FIELDS(Fidget, angle)

Routine Fidget::TiltNowAndThen() {
  constexpr float ShortestPause = 1, LongestPause = 8, TiltTime = 0.9f;
  constexpr int MostAtOnce = 2;
  constexpr float Swings = 2, Round = 360 * DegreesToRadians;
  for (;;) {
    co_await Seconds{Random::Real(ShortestPause, LongestPause)};
    if (tilting >= MostAtOnce) continue;
    rest = tilted = object->LocalAngles();
    isTilted = true;
    ++tilting;
    for (float t = 0; t < TiltTime && !Touch::AnyDown() && !IsTurnedByOthers(); t += Time::dt) {
      float share = t / TiltTime;
      // At an eighth of the time the sine is at its first peak, and an angle of 6 gives 6 * 0.875
      // = 5.25 degrees.
      object->SetLocalAngles(rest + Vector3{0, 0, angle * (1 - share) * std::sin(share * Swings * Round)});
      tilted = object->LocalAngles();
      co_await NextFrame{};
    }
    KeepStill();
  }
}

void Fidget::KeepStill() {
  // Spends the flag, so the shared count falls once for each tilt however often this is called.
  if (!std::exchange(isTilted, false)) return;
  if (!IsTurnedByOthers()) object->SetLocalAngles(rest);
  --tilting;
}
