/*
 * Lets a finger dig through the sand wall, and wins once enough water has been in the jar and the
 * phone is turned to the target. Touches are translated by the base class before Dig gets them;
 * OnFrame looks for the win. The filled jar and the phone held otherwise are each remembered once
 * seen, in either order.
 */
#include "game/minigames/sand/PinoutGameController.hpp"

#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/levels/framework/toolkit/GyroUtility.hpp"
#include "game/minigames/worlds/Feel.hpp"

FIELDS(PinoutGameController, fillAreas, (deformableWall, Needed()), (jar, Needed()), minDrawDistance, timer, Reset)

void PinoutGameController::OnStarted() {
  constexpr Vector2 Nowhere{-200, -200};
  ViewportLimits = {10, 10}, TablePosition = {40, 0};
  // So far away that the first drag on the wall passes minDrawDistance.
  lastDrawLocation = Nowhere;
}

void PinoutGameController::Reset() {
  for (auto& area : fillAreas) area->ResetParticles();
}

void PinoutGameController::OnFrame() {
  constexpr float TimeToRefill = 10;
  timer -= Time::dt;
  if (timer < 0) Reset(), timer = TimeToRefill;
  // A phone that already lies the right way has to be held otherwise first, so the level can't be
  // won by leaving it alone.
  wasHeldOtherwise |= GyroUtility::IsHeldOtherwise(targetOrientation);
  isJarFilled = isJarFilled || HasWaterInJar();
  bool isTurned = wasHeldOtherwise && GyroUtility::GetOrientationFromAccelerometer(0) == targetOrientation;
  if (isWon || !isJarFilled || !isTurned) return;
  // Set before the event is raised, so success is told once.
  isWon = true;
  OnSuccessDelegate.Raise(0);
}

// It may run dry again.
bool PinoutGameController::HasWaterInJar() const {
  constexpr int Enough = 3;
  constexpr Vector2 Half{2.5f, 2.8f};
  int count = 0;
  auto look = [&](const List<Ref<SceneObject>>& drops) {
    for (auto& drop : drops) {
      if (!drop) continue;
      Vector2 way = drop->WorldPosition() - jar->WorldPosition();
      // Each drop inside adds 1. The box is 5 wide and 5.6 high around the jar's position, and
      // depth doesn't count.
      count += std::fabs(way.x) < Half.x && std::fabs(way.y) < Half.y;
    }
  };
  look(deformableWall->Water());
  for (auto& area : fillAreas) look(area->Particles());
  return count >= Enough;
}

void PinoutGameController::OnFingerDown(Vector2 position) {
  ThreeDimWorldControllerBase::OnFingerDown(position);
  auto [x, y, z] = TranslatedTouchPosition;
  LogOf("Sand").InfoFormat("Digging at {0}, {1}", x, y);
  Feel::Sound("Wipe");
  Dig(lastPlace = TranslatedTouchPosition);
}

void PinoutGameController::OnFingerDrag(Vector2 position) {
  constexpr float Stride = 1;  // a quick finger leaves no sand on its way
  ThreeDimWorldControllerBase::OnFingerDrag(position);
  Vector2 from = std::exchange(lastPlace, TranslatedTouchPosition), way = lastPlace - from;
  // A move of 3.2 makes 4 strides of 0.8. No move at all still makes 1, which keeps the division
  // below from being by zero.
  int strides = std::max(1, static_cast<int>(std::ceil(way.Length() / Stride)));
  for (int i = 1; i <= strides; ++i) {
    Vector2 point = from + way * (static_cast<float>(i) / static_cast<float>(strides));
    // Measured straight from the last point dug by dragging, not along the finger's path.
    if ((point - lastDrawLocation).Length() > minDrawDistance) Dig(lastDrawLocation = point);
  }
}

void PinoutGameController::Dig(Vector2 place) {
  // A radius of 0 takes the wall's default. The phone stays still where the sand was already gone.
  if (deformableWall->DeformPlane(place, 0)) Feel::Vibrate(Feel::UIVibrationType::Soft);
}
