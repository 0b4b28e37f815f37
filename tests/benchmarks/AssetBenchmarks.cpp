#include <benchmark/benchmark.h>

#include <ctime>
#include <filesystem>
#include <thread>

#include "engine/app/Engine.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/draw/Shapes.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Canvas.hpp"

namespace {

struct Drawn {
  std::string name;
  Ref<Picture> picture;
  double seconds = 0;
};

std::vector<Drawn> ReadPictures() {
  std::vector<Drawn> pictures;
  for (auto& entry : std::filesystem::recursive_directory_iterator("assets"))
    if (entry.path().extension() == ".shapes")
      pictures.push_back({entry.path().stem(), Assets::ReadRecord<Picture>(entry.path())});
  return pictures;
}

// Every picture of the game once; the label names the slowest.
void DrawPictures(benchmark::State& state) {
  auto pictures = ReadPictures();
  for (auto _ : state)
    for (auto& drawn : pictures) {
      double before = Clock::SinceStart();
      auto size = drawn.picture->size;
      benchmark::DoNotOptimize(DrawShapes(static_cast<int>(size.x), static_cast<int>(size.y), drawn.picture->shapes));
      drawn.seconds = Clock::SinceStart() - before;
    }
  auto slowest =
      std::max_element(pictures.begin(), pictures.end(), [](auto& a, auto& b) { return a.seconds < b.seconds; });
  if (slowest == pictures.end()) return;
  state.SetLabel(std::to_string(pictures.size()) + " pictures, the slowest " + slowest->name + " in " +
                 std::to_string(slowest->seconds * 1000).substr(0, 4) + " ms");
}
BENCHMARK(DrawPictures)->Unit(benchmark::kMillisecond);

double SecondsWorked() {  // by the main thread
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

double FrameWork() {
  double before = SecondsWorked();
  Engine::Step();
  return SecondsWorked() - before;
}

double LoadingFrameWork() {
  std::this_thread::sleep_for(std::chrono::milliseconds(8));  // as a player's phone waits for the next one
  return FrameWork();
}

double IdleFrameWork() {
  constexpr int Frames = 3;
  double work = 0;
  for (int i = 0; i < Frames; ++i) work += FrameWork();
  return work / Frames;
}

// What a level costs the main thread beyond the frames in which nothing is loaded, from the wish for it until it is
// seen: in all, and in the longest frame.
struct Cost {
  double work = 0, longest = 0;
  void Add(double frame, double idle) {
    work += std::max(0.0, frame - idle), longest = std::max(longest, frame - idle);
  }
};

Cost OpenLevelAt(const std::string& address, Ref<SceneObject> canvas, double idle) {
  Cost cost;
  Ref<SceneObject> level;
  bool isMade = false;
  Assets::Make(address, canvas, [&](Ref<SceneObject> made) { level = made, isMade = true; });
  while (!isMade) cost.Add(LoadingFrameWork(), idle);
  if (!level) return {};
  level->SetActive(true);
  double first = LoadingFrameWork(), second = LoadingFrameWork();
  idle = IdleFrameWork();
  cost.Add(first, idle), cost.Add(second, idle);
  Assets::Release(level);
  Engine::Step();
  return cost;
}

void OpenLevel(benchmark::State& state) {
  auto canvas = NewObject("canvas", nullptr);
  canvas->Add<Canvas>();
  Engine::draws = true;
  // What comes but once in a run: the fonts, and the graphics driver's programs for a canvas, for figures and for
  // worlds.
  for (auto first : {"2", "176", "Sand1"}) OpenLevelAt(first, canvas, 0);
  double idle = IdleFrameWork();
  Cost all;
  int levels = 0;
  std::string slowest;
  double most = 0;
  for (auto _ : state)
    for (auto& level : Assets::FoldersIn("Levels")) {
      auto cost = OpenLevelAt(level, canvas, idle);
      all.work += cost.work, ++levels;
      all.longest = std::max(all.longest, cost.longest);
      if (cost.longest > most) most = cost.longest, slowest = level;
    }
  Engine::draws = false;
  Destroy(canvas);
  Engine::Step();
  state.counters["work (ms)"] = all.work / levels * 1000;
  state.counters["longest frame (ms)"] = all.longest * 1000;
  state.SetLabel("the longest frame in " + slowest);
}
BENCHMARK(OpenLevel)->Unit(benchmark::kMillisecond);

}  // namespace
