/*
 * Times the engine's own parts: frames of a made-up level with and without drawing, physics steps,
 * template reads and copies, text layout and the saving of preferences. MakeLevel builds the scene
 * that the frame and physics cases share, and WriteTemplate the file that both template cases
 * read. The switch for drawing and the asset roots belong to the whole process, so a case that
 * turns drawing on turns it off again. The main function reads the app's data from a temporary
 * folder before the first case and deletes that folder after the last.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <filesystem>

#include "engine/animation/Tween.hpp"
#include "engine/app/AppInfo.hpp"
#include "engine/app/Engine.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/assets/Template.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/scene/Lifecycle.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Widgets.hpp"
#include "tests/support/Test.hpp"

namespace {

class FrameCounter : public Component {
 public:
  void OnFrame() override { ++ticks; }
  int ticks = 0;
  COMPONENT(FrameCounter, Component)
};
FIELDS(FrameCounter, ticks)

Routine Wait() {
  // Never ends by itself, so the level has routines to wake for as long as it is measured.
  for (;;) co_await Seconds{0.1f};
}

// A level as large as they get: 200 objects, 60 frame hooks, 40 colliders of which 10 move, 20 tweens, 10 routines.
Ref<SceneObject> MakeLevel() {
  auto canvas = NewObject("level", nullptr);
  canvas->Add<Canvas>();
  auto sprite = Sprite::Create(New<Texture>(32, 32), {0, 0, 32, 32}, {0.5f, 0.5f});
  // 20 groups with 9 things each make 180 objects, and the groups themselves the other 20.
  for (int group = 0; group < 20; ++group) {
    auto parent = NewObject("group", canvas);
    // Whole-number division gives the row before the cast: group 7 is in column 2 and row 1, so it
    // lies at (0, -150).
    parent->SetLocalPosition({static_cast<float>(group % 5) * 200 - 400, static_cast<float>(group / 5) * 300 - 450});
    for (int i = 0; i < 9; ++i) {
      auto object = NewObject("thing", parent);
      object->SetSize({50, 50});
      object->SetLocalPosition({static_cast<float>(i % 3) * 60 - 60, static_cast<float>(i / 3) * 60 - 60});
      object->Add<Image>()->sprite = sprite;
      // The index picks the parts: in each group three things count frames, two collide and the
      // first has a tween. Bodies and routines are in the first ten groups alone, which
      // LevelPhysics relies on.
      if (i < 3) object->Add<FrameCounter>();
      if (i < 2) object->Add<BoxCollider>()->size = {50, 50};
      if (i == 0 && group < 10) object->Add<Body2D>()->type = BodyType::Kinematic;
      if (i == 0) Tweens::MoveLocalAxis(object, Axis::Y, 30, 1)->SetLoops(-1, LoopKind::BackAndForth);
      if (i == 3 && group < 10) Routines::Start(Wait(), object, Bind::Active);
    }
  }
  // Ten frames pass here, so that the work of the first ones stays out of what the callers
  // measure.
  Engine::Step(10);
  return canvas;
}

// Draws is set after the level is made, so its first ten frames run under the setting that was
// there before.
void RunLevel(benchmark::State& state, bool draws) {
  auto level = MakeLevel();
  Engine::draws = draws;
  for (auto _ : state) Engine::Step();
  Engine::draws = false;
  Destroy(level);
  Engine::Step();
}

void LevelFrame(benchmark::State& state) { RunLevel(state, false); }
BENCHMARK(LevelFrame)->Unit(benchmark::kMicrosecond);

void LevelFrameDrawn(benchmark::State& state) { RunLevel(state, true); }
BENCHMARK(LevelFrameDrawn)->Unit(benchmark::kMicrosecond);

// Ten of the forty colliders move; in the second case the tree changes at each step as well.
void LevelPhysics(benchmark::State& state) {
  auto level = MakeLevel();
  for (auto _ : state) {
    // No object comes or goes: the raised counter alone stands for a changed tree.
    if (state.range(0)) ++Lifecycle::changes;
    // The first child of each of the first ten groups is the one with a body. Odd groups go right
    // and even ones left, by 0.01 a step, so 100 steps move each by 1.
    for (int i = 0; i < 10; ++i) level->Child(i)->Child(0)->anchoredPosition.x += i % 2 ? 0.01f : -0.01f;
    Physics2D::Step();
  }
  Destroy(level);
  Engine::Step();
}
BENCHMARK(LevelPhysics)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// Writes a root with 199 children, 200 objects in all, each child with an image and a button that
// calls the root. The process id in the folder's name keeps two runs at once apart. The caller
// deletes the folder that is returned.
std::string WriteTemplate() {
  std::string children;
  for (int i = 0; i < 199; ++i)
    children += std::string(i ? "," : "") + R"({"name": "Thing)" + std::to_string(i) + R"(", "anchoredPosition": [)" +
                std::to_string(i) + R"(, 20], "Size": [50, 50], "Image": {"color": "#FF8800", "keepAspect": true},
                "Button": {"click": [{"to": "root", "call": "SetActive", "arg": false}]}})";
  auto folder = std::filesystem::temp_directory_path() / ("game-bench-" + std::to_string(getpid()));
  Files::Write((folder / "Big.json").string(), R"({ "name": "Big", "active": false, "children": [)" + children + "] }");
  Assets::AddRoot(folder.string());
  return folder.string();
}

void CopyTemplate(benchmark::State& state) {
  auto folder = WriteTemplate();
  auto source = Assets::Load<SceneObject>("Big");
  for (auto _ : state) {
    // Only the copying is timed. The copy is destroyed at once while the clock stands, or copies
    // would pile up over the iterations.
    auto copy = Copy(source, nullptr);
    state.PauseTiming();
    Destroy(copy);
    Lifecycle::RunDestroys();
    state.ResumeTiming();
  }
  Files::Delete(folder);
}
BENCHMARK(CopyTemplate)->Unit(benchmark::kMicrosecond);

void ReadTemplate(benchmark::State& state) {
  auto folder = WriteTemplate();
  for (auto _ : state) {
    auto root = Templates::Read("Big");
    state.PauseTiming();
    // The tree that was read is dropped outside the measured time, before the next read.
    Lifecycle::DropTree(*root);
    state.ResumeTiming();
  }
  Files::Delete(folder);
}
BENCHMARK(ReadTemplate)->Unit(benchmark::kMicrosecond);

void LayOutTexts(benchmark::State& state) {
  TextSettings settings;
  settings.font = Font::Default();
  settings.room = {600, 200};
  int number = 0;
  for (auto _ : state)
    for (int i = 0; i < 50; ++i) {
      // The number makes each text a new one, so no layout of an earlier text can serve again. One
      // iteration lays out fifty.
      auto text = "Help the spider find its way home, number " + std::to_string(++number);
      settings.text = text;
      benchmark::DoNotOptimize(LayOut(settings));
    }
}
BENCHMARK(LayOutTexts)->Unit(benchmark::kMicrosecond);

void SavePreferences(benchmark::State& state) {
  // About 190 kB of values lie in the preferences, so that saving one changed number is measured
  // with a full store.
  for (int i = 0; i < 1000; ++i) Preferences::SetText("key" + std::to_string(i), std::string(190, 'x'));
  int number = 0;
  for (auto _ : state) {
    Preferences::SetInt("number", ++number);
    Preferences::Save();
  }
  Preferences::DeleteAll();  // the next ones save too
}
BENCHMARK(SavePreferences)->Unit(benchmark::kMicrosecond);

}  // namespace

int main(int count, char** arguments) {
  AppInfo::Read(TemporaryFolder() + "/data");
  benchmark::Initialize(&count, arguments);
  benchmark::RunSpecifiedBenchmarks();
  std::filesystem::remove_all(TemporaryFolder());
}
