/*
 * Plays the game in child processes through Game::Run and reports memory, frame times, start-up
 * time and draw calls. The player's process writes its results into memory that both share, and
 * the benchmark reads them once the run is over. BeNewPlayer comes first in those cases: it
 * creates that memory before the child exists and clears old results and saved data. DrawsOfLevels
 * does without a child and shows one level after another in the benchmark's own process.
 */
#include <benchmark/benchmark.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <unistd.h>

#include <ctime>
#include <filesystem>
#include <fstream>
#include <new>

#include "engine/data/Preferences.hpp"
#include "engine/draw/DrawnTexture.hpp"
#include "engine/draw/Renderer.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "tests/support/Game.hpp"
#include "tests/support/Road.hpp"
#include "tests/support/Test.hpp"

using Core::GuiState;
using Core::UI::UIManager;

// What a small phone must bear, measured on the real road by a process of its own. The driver, which is a program here
// and takes memory and time itself, gets nothing.
namespace {

// What the process that plays hands to the one that tells it.
struct Found {
  // One place for each of the three levels at which Memory measures.
  double process[3] = {}, textures[3] = {};  // MB
  double longestFrame = 0;                   // ms
  int longestIn = 0, framesOverLimit = 0, heldFrames = 0, longestHold = 0;
  // By the place of the screen in the list of DrawsOfScreens.
  int draws[64] = {};
};

// The mapping is anonymous and shared, so a child forked after the first call writes to the same
// memory. Were it first called in the child, the parent would get a mapping of its own and read
// zeros.
Found& Shared() {
  static auto& found =
      *new (mmap(nullptr, sizeof(Found), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Found;
  return found;
}

void BeNewPlayer() {
  Shared() = {};
  std::filesystem::remove_all(TemporaryFolder() + "/data");
}

double ProcessSize() {
  std::ifstream sizes("/proc/self/statm");
  double all = 0, resident = 0;
  sizes >> all >> resident;
  return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

// Processor time, so a thread that sleeps or waits adds nothing, and the pauses of
// LeaveTimeForOthers don't lengthen a frame.
double Worked() {  // ms, by this thread
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

// Runs at the end of each frame: 4 ms of sleep until the drawn textures are ready, then 0.4 ms
// outside of play and none during it.
void LeaveTimeForOthers() {
  // A phone's frame has more.
  if (!DrawnTextures::AreReady()) usleep(4000);
  else if (!Core::Managers::LevelManager::IsGamePlayActive) usleep(400);
}

// Called in the playing process before Game::Begin, so that the start already runs under these
// settings. They end with that process.
void BeginToDraw() {
  Renderer::onlyCounts = true;
  Engine::draws = DrawnTextures::mayHoldFrames = Preferences::mayWriteAside = true;
  Engine::frameEnded.Add(NoOwner, &LeaveTimeForOthers);
}

// Covers children that have ended and been waited for, with all their threads. The sum only grows,
// so a single run is the difference of two calls.
double WorkedByRuns() {  // seconds
  rusage used{};
  getrusage(RUSAGE_CHILDREN, &used);
  auto seconds = [](const timeval& time) {
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) * 1e-6;
  };
  return seconds(used.ru_utime) + seconds(used.ru_stime);
}

// Processor time from the first start-up hook to the released map, as at any start but the first.
void StartGame(benchmark::State& state) {
  BeNewPlayer();
  // Not timed: it leaves behind the saved data of a player who has reached the map, which the
  // timed starts then find.
  Game::Run([] { Game::Begin(), Game::ReachMap(); });
  for (auto _ : state) {
    double before = WorkedByRuns();
    Game::Run([] { Game::Begin(), Game::PlayUntil(Game::IsOnMap, 60); });
    state.SetIterationTime(WorkedByRuns() - before);
  }
}
BENCHMARK(StartGame)->UseManualTime()->Unit(benchmark::kMillisecond);

void Memory(benchmark::State& state) {
  constexpr int Levels[] = {20, 100, 400};
  BeNewPlayer();
  for (auto _ : state)
    Game::Run([&] {
      BeginToDraw();
      Game::Begin();
      Road::PlayThrough(Levels[2], [&](int level) {
        // Each of the three levels fills its own place when the player gets there, all in one long
        // run, so the later numbers include what the earlier levels left in memory.
        for (size_t i = 0; i < 3; ++i)
          if (level == Levels[i])
            Shared().process[i] = ProcessSize(),
            Shared().textures[i] = static_cast<double>(Renderer::textureBytes) / 1e6;
        return false;
      });
    });
  for (size_t i = 0; i < 3; ++i) {
    auto after = " after " + std::to_string(Levels[i]);
    state.counters["MB process" + after] = Shared().process[i];
    state.counters["MB textures" + after] = Shared().textures[i];
  }
}
BENCHMARK(Memory)->Iterations(1)->Unit(benchmark::kSecond);

// After the splash screen, through the levels up to this one.
void WatchFrames(int lastLevel) {
  // More processor time than this, in ms, counts as over the limit: a frame of 4.2 adds one, one
  // of exactly 4 adds none.
  constexpr double Limit = 4;
  BeginToDraw();
  Game::Begin();
  // A new player lands in a level and an old one on the map, so either ends the wait. The hooks
  // are added after it, which keeps the start out of the numbers.
  Game::PlayUntil([] { return Game::IsInLevel() || Game::IsOnMap(); }, 60);
  double begin = 0;
  Engine::frameBegan.Add(NoOwner, [&] { begin = Worked(); });
  Engine::frameEnded.Add(NoOwner, [&] {
    double took = Worked() - begin;
    auto& found = Shared();
    // Both conditions add 1 or 0.
    found.framesOverLimit += took > Limit, found.heldFrames += DrawnTextures::isFrameHeld;
    found.longestHold = std::max(found.longestHold, DrawnTextures::heldFrames);
    // The level is noted together with the time, so that the label can tell where the longest
    // frame was.
    if (took > found.longestFrame)
      found.longestFrame = took, found.longestIn = Core::Managers::LevelManager::CurrentLevelNo;
  });
  Road::PlayThrough(lastLevel);
}

// Called after the run, in the process that reports.
void TellFrames(benchmark::State& state) {
  state.counters["ms longest frame"] = Shared().longestFrame;
  state.counters["frames over 4 ms"] = Shared().framesOverLimit;
  state.counters["frames held"] = Shared().heldFrames;
  state.counters["longest hold"] = Shared().longestHold;
  state.SetLabel("the longest at level " + std::to_string(Shared().longestIn));
}

void FirstLevels(benchmark::State& state) {
  BeNewPlayer();
  for (auto _ : state) Game::Run([] { WatchFrames(25); });
  TellFrames(state);
}
BENCHMARK(FirstLevels)->Iterations(1)->Unit(benchmark::kSecond);

void OldPlayerReturns(benchmark::State& state) {
  constexpr int Reached = 300;
  BeNewPlayer();
  // A first run, unwatched, makes the old player: it raises both level numbers to 300 and quits.
  // The second run starts from the data this one left.
  Game::Run([&] {
    Game::Begin();
    Game::ReachMap();
    for (auto key : {"LevelIndex", "OpenedLevel"}) Core::Managers::ProfileManager::Instance()->Set(key, Reached);
    Engine::Quit();
  });
  for (auto _ : state) Game::Run([&] { WatchFrames(Reached + 2); });
  TellFrames(state);
}
BENCHMARK(OldPlayerReturns)->Iterations(1)->Unit(benchmark::kSecond);

// A second passes so that the screen comes to rest, then the count is set to zero and one frame
// fills it.
int DrawsNow() {
  Engine::Run(1);
  Renderer::draws = 0;
  Engine::Step();
  return Renderer::draws;
}

// Calls of the driver in one frame, of the map and of what opens over it.
void DrawsOfScreens(benchmark::State& state) {
  static constexpr std::pair<const char*, GuiState> Screens[] = {
      {"Map", GuiState::None},          {"Settings", GuiState::Settings},         {"Shop", GuiState::Shop},
      {"Language", GuiState::Language}, {"QuitGame", GuiState::QuitGame},         {"LuckyWheel", GuiState::LuckyWheel},
      {"GiftBox", GuiState::GiftBox},   {"BuildingMeta", GuiState::BuildingMeta}, {"Win", GuiState::Win}};
  BeNewPlayer();
  for (auto _ : state)
    Game::Run([&] {
      Game::Begin();
      Game::ReachMap();
      Renderer::onlyCounts = Engine::draws = true;
      for (size_t i = 0; i < std::size(Screens); ++i) {
        // The first entry is the map itself and opens nothing.
        auto popup = i ? UIManager::Instance()->SetGuiState(Screens[i].second) : nullptr;
        Shared().draws[i] = DrawsNow();
        if (popup) UIManager::Finish(popup);
        // Back to the map and a second of rest, so that no popup is counted with the next one.
        UIManager::Instance()->ReturnToMap();
        Engine::Run(1);
      }
    });
  for (size_t i = 0; i < std::size(Screens); ++i) state.counters[Screens[i].first] = Shared().draws[i];
}
BENCHMARK(DrawsOfScreens)->Iterations(1)->Unit(benchmark::kSecond);

void DrawsOfLevels(benchmark::State& state) {
  Renderer::onlyCounts = true;
  std::vector<std::pair<int, std::string>> rows;
  for (auto _ : state)
    for (auto& level : Assets::FoldersIn("Levels")) {
      auto shown = ShowLevel(level);
      Engine::Run(1);
      Engine::draws = true;
      // The first drawn frame may do work that comes but once, so the count is cleared after it
      // and the second frame is the one that tells.
      Engine::Step();
      Renderer::draws = 0;
      Engine::Step();
      Engine::draws = false;
      rows.push_back({Renderer::draws, level});
      Destroy(shown->Parent() ? shown->Parent() : shown);
      Engine::Step(2);
    }
  // Sorted by draws, so the middle row gives the median and the last the most: of 9 levels, the
  // fifth and the ninth.
  std::sort(rows.begin(), rows.end());
  state.counters["half of them at most"] = rows[rows.size() / 2].first;
  state.counters["most"] = rows.back().first;
  state.SetLabel("the most in " + rows.back().second);
}
BENCHMARK(DrawsOfLevels)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
