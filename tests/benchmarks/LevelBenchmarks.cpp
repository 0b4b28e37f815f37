/*
 * Times three jobs of levels: a frame with a world of drops, the judging of a drawn stroke, and a
 * frame in which a finger scratches. The first and last open a level from the test assets, destroy
 * its parent afterwards and let three frames pass, so that the next case starts without it; the
 * stroke is built by hand.
 */
#include <benchmark/benchmark.h>

#include <cmath>

#include "engine/app/Engine.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/touch/Touch.hpp"
#include "game/levels/framework/toolkit/DrawLineController.hpp"

namespace {

// Sixty drops of water and lava in a space of their own; logic alone.
void FrameOfALevelWithAWorld(benchmark::State& state) {
  Assets::AddRoot("tests/assets");
  auto level = Engine::Show("Toolkit/Basin");
  for (auto _ : state) Engine::Step();
  Destroy(level->Parent());
  Engine::Step(3);
}
BENCHMARK(FrameOfALevelWithAWorld)->Unit(benchmark::kMicrosecond);

void JudgeAStroke(benchmark::State& state) {
  constexpr int Points = 500;
  auto line = NewObject("line", nullptr)->Add<AdditiveUILineRenderer>();
  for (int i = 0; i < Points; ++i) {
    // Spreads the points over one full turn of radius 300: point 125 of 500 is a quarter round, at
    // about (0, 300).
    float turn = 6.2832f * static_cast<float>(i) / Points;
    line->AddNewPoint({300 * std::cos(turn), 300 * std::sin(turn)});
  }
  for (auto _ : state) {
    benchmark::DoNotOptimize(line->IsLineFormsCircle(180));
    benchmark::DoNotOptimize(line->GetRadius(line->GetCenterOfPoints()));
  }
  Destroy(line->object);
}
BENCHMARK(JudgeAStroke)->Unit(benchmark::kMicrosecond);

// A finger of 160 pixels goes to and fro.
void ScratchAPicture(benchmark::State& state) {
  Assets::AddRoot("tests/assets");
  auto level = Engine::Show("Toolkit/Rubbing");
  Engine::Step();
  Touch::Down(Touch::FirstTouchId, {300, 960});
  int frame = 0;
  for (auto _ : state) {
    // Swings between 300 and 780 around the middle at 540, once in about 21 frames, so the finger
    // moves in nearly every one.
    Touch::Move(Touch::FirstTouchId, {540 + 240 * std::sin(0.3f * static_cast<float>(++frame)), 960});
    Engine::Step();
  }
  Touch::Up(Touch::FirstTouchId);
  Destroy(level->Parent());
  Engine::Step(3);
}
BENCHMARK(ScratchAPicture)->Unit(benchmark::kMicrosecond);

}  // namespace
