/*
 * Measures how long drawing takes for each .shapes record found below the assets folder. The
 * records are read once before the measured loop, so loading them is not part of the result. Each
 * picture keeps the seconds of its latest drawing, and the label is made from these after the
 * loop.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/assets/Assets.hpp"
#include "engine/draw/Shapes.hpp"
#include "engine/time/Time.hpp"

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
  // With no pictures max_element returns end, which has no name or time to show.
  if (slowest == pictures.end()) return;
  // Four characters of the number are kept, so 12.345678 reads 12.3.
  state.SetLabel(std::to_string(pictures.size()) + " pictures, the slowest " + slowest->name + " in " +
                 std::to_string(slowest->seconds * 1000).substr(0, 4) + " ms");
}
BENCHMARK(DrawPictures)->Unit(benchmark::kMillisecond);

}  // namespace
