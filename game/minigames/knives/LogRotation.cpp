#include "game/minigames/knives/LogRotation.hpp"

#include "engine/physics2d/Collider.hpp"

RECORD(RotationElement, Speed, Duration)
FIELDS(LogRotation, rotationPattern)

void LogRotation::StartRotation() {
  pattern.Stop();
  motorSpeed = 0;
  pattern = Start(RunPattern());
}

Routine LogRotation::RunPattern() {
  for (int i = 0; i < rotationPattern.Count(); i = (i + 1) % rotationPattern.Count()) {
    co_await FixedStep{};
    motorSpeed = rotationPattern[i].Speed;
    co_await RealSeconds{std::max(0.1f, rotationPattern[i].Duration)};
  }
}

// A heavy log takes a moment to turn the other way.
void LogRotation::OnPhysicsStep() {
  constexpr float Change = 15;  // degrees a second, each step
  auto& speed = object->Get<Body2D>()->angularVelocity;
  speed += Clamp(motorSpeed - speed, -Change, Change);
}
