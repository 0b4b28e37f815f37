#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "engine/app/Engine.hpp"
#include "engine/app/Screen.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Random.hpp"
#include "engine/touch/Touch.hpp"

namespace {

Vector2 Anywhere() {
  auto area = Screen::Area();
  return {Random::Real(area.x, area.x + area.width), Random::Real(area.y, area.y + area.height * 0.8f)};
}

// Of this thread alone, however busy the machine is.
double WorkedSeconds() {
  timespec worked;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &worked);
  return static_cast<double>(worked.tv_sec) + 1e-9 * static_cast<double>(worked.tv_nsec);
}

// The busiest frames of a level's logic while a finger wanders about in it. None may take more than 2 ms.
void BusiestFrame(benchmark::State& state, const std::string& path) {
  constexpr int Frames = 900, Stroke = 45;
  constexpr float FingerSpeed = 25;  // pixels a frame
  constexpr size_t Chance = 3;       // frames in which something was needed for the first time
  for (auto _ : state) {
    Random::Seed(1);
    auto level = Engine::Show(path);
    Engine::Run(0.5f);
    std::vector<double> times;
    Vector2 finger, way;
    for (int frame = 0; frame < Frames; ++frame) {
      if (frame % Stroke == 0) {
        finger = Anywhere(), way = Anywhere() - finger;
        way = way * (FingerSpeed / std::max(1.0f, way.Length()));
        Touch::Up(Touch::FirstTouchId), Touch::Down(Touch::FirstTouchId, finger);
      } else {
        Touch::Move(Touch::FirstTouchId, finger += way);
      }
      double start = WorkedSeconds();
      Engine::Step();
      times.push_back(WorkedSeconds() - start);
    }
    Touch::Up(Touch::FirstTouchId);
    Destroy(level->Parent());
    Engine::Step(3);
    std::sort(times.rbegin(), times.rend());
    state.SetIterationTime(times[Chance]);
  }
}

const bool isListed = [] {
  for (auto& level : Assets::FoldersIn("Levels"))
    benchmark::RegisterBenchmark(("BusiestFrame/" + level).c_str(), BusiestFrame, "Levels/" + level + "/Level")
        ->UseManualTime()
        ->Iterations(1)
        ->Unit(benchmark::kMicrosecond);
  return true;
}();

}  // namespace
