/*
 * Scales finger positions by the board's size and hands them to OnPress, OnMove and OnLift. Each
 * press or drag leaves its place in lastPlace, where the next drag starts.
 */
#include "game/minigames/PlayBoard.hpp"

#include <algorithm>

FIELDS(PlayBoard)

void PlayBoard::HandleFingerDown(Vector2 localScreenPosition) {
  OnPress(lastPlace = localScreenPosition * object->Size());
}

void PlayBoard::HandleFingerDrag(Vector2 localScreenPosition) {
  constexpr float Stride = 1 / 30.0f;  // of the board
  constexpr int MostStrides = 100;
  Vector2 from = std::exchange(lastPlace, localScreenPosition * object->Size()), way = lastPlace - from;
  // A way of a quarter of the width takes 8 strides. Beyond 100 the strides grow longer instead of
  // more.
  int strides = std::clamp(static_cast<int>(std::ceil(way.Length() / (Stride * object->Size().x))), 1, MostStrides);
  for (int i = 1; i <= strides; ++i) OnMove(from + way * (static_cast<float>(i) / static_cast<float>(strides)));
}

void PlayBoard::HandleFingerUp(Vector2 localScreenPosition) { OnLift(localScreenPosition * object->Size()); }
