/*
 * Times the game's own parts, from stores, logging and events to the map, popups, levels, ads and
 * remote values. They share one process and its singletons, so order counts: the map is scrolled
 * in child processes before anything here shows it, the ads come after the plain frames, and the
 * remote values stand last. ShowMap and ShowLevel bring the game to the screen a case needs, and
 * cases that open a level go back to the map. A replaced operator new counts allocations for those
 * that report them.
 */
#include <SDL.h>
#include <benchmark/benchmark.h>
#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <new>

#include "engine/app/AppInfo.hpp"
#include "engine/app/Engine.hpp"
#include "engine/data/Preferences.hpp"
#include "game/ads/mediation/ApplovinMediationService.hpp"
#include "game/analytics/services/FirebaseAnalyticsService.hpp"
#include "game/config/Faldren.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/consent/DataUsageConsentManager.hpp"
#include "game/foundation/crodle/Crodle.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/meta/MainScreenController.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/player/Tolvink.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "services/firebase/FirebaseAnalytics.hpp"
#include "services/firebase/FirebaseApp.hpp"

namespace {
// Grows for the whole run and is never reset: a benchmark notes it before its loop and reports the
// difference.
int64_t allocations = 0;
}
// Replaces the global operator for the whole program. The standard array form calls this one too,
// so arrays are counted as well.
void* operator new(size_t size) {
  ++allocations;
  if (auto memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
// Memory from malloc must go back through free, so both forms of delete are replaced along with
// new.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

using namespace PellucorGames;
using Core::Managers::LevelManager;
using Core::Managers::ProfileManager;
using Core::UI::UIManager;

namespace {

// Even keys hold texts and odd ones numbers: key0 is "text 0" and key1 is 1. The store is saved
// and a frame passes before it is asked for again under the same name.
Ref<CrodleModule::Crodle> StoreOfFifty() {
  auto store = CrodleModule::Crodle::Prefs("benchmark", nullptr, false);
  for (int i = 0; i < 50; ++i)
    store->Set("key" + std::to_string(i), i % 2 ? Value(i) : Value("text " + std::to_string(i)));
  store->Save();
  Engine::Step();
  return CrodleModule::Crodle::Prefs("benchmark", nullptr, true);
}

void SetInStore(benchmark::State& state) {
  auto store = StoreOfFifty();
  int number = 0;
  // The key holds a number already, and the value grows, so each call is a real change of the same
  // kind.
  for (auto _ : state) store->Set("key1", ++number);
}
BENCHMARK(SetInStore)->Unit(benchmark::kMicrosecond);

void LoadStore(benchmark::State& state) {
  // Called for what it saves; the store it returns is not needed.
  StoreOfFifty();
  for (auto _ : state) CrodleModule::Crodle::Prefs("benchmark", nullptr, true);
}
BENCHMARK(LoadStore)->Unit(benchmark::kMicrosecond);

void LogBelowThreshold(benchmark::State& state) {
  // The threshold is Error, so the debug lines below fall under it and the cost of a refused call
  // is what remains. With 10000 calls an iteration, 50 us would mean 5 ns a call.
  auto& log = LogManager::GetLogger("benchmark", [] { return LogLevel::Error; });
  for (auto _ : state)
    for (int i = 0; i < 10000; ++i) log.DebugFormat("{0} of {1}", i, "many");
}
BENCHMARK(LogBelowThreshold)->Unit(benchmark::kMicrosecond);

void SendEvent(benchmark::State& state) {
  // The check of the dependencies is asynchronous, so three frames pass before collection is
  // turned on and the service is used.
  FirebaseApp::Instance().CheckAndFixDependenciesAsync();
  Engine::Step(3);
  FirebaseAnalytics::Instance().SetCollectionEnabled(true);
  NimbrelModule::EventParameters ten;
  for (int i = 0; i < 10; ++i) ten.Set("parameter" + std::to_string(i), "value");
  auto& service = NimbrelModule::Services::FirebaseAnalyticsService::Instance();
  for (auto _ : state) service.SendCustom("rate", ten);
}
BENCHMARK(SendEvent)->Unit(benchmark::kMicrosecond);

void LookUpTexts(benchmark::State& state) {
  GlimmetModule::GlimmetTableBridge::Inject();
  Engine::Step(2);
  auto texts = Core::Managers::LocalizationManager::Instance();
  // A thousand look-ups an iteration: the microseconds reported are also the nanoseconds of one
  // look-up.
  for (auto _ : state)
    for (int i = 0; i < 1000; ++i) benchmark::DoNotOptimize(texts->LocalizedLevelText("12"));
}
BENCHMARK(LookUpTexts)->Unit(benchmark::kMicrosecond);

// Sets the network to unreachable on each call, even when the rest is skipped because the player's
// data is ready. LoadAds and ApplyRemoteValues turn the network on again for themselves.
void ReadProfile() {
  Jorbitt::InternetConnectionManager::NetworkReachability.SetValue(Reachability::NotReachable);
  if (TolvinkModule::Tolvink::Instance().Ready()) return;
  TolvinkModule::Tolvink::Instance().Initialize();
  ProfileManager::Instance()->Initialize(nullptr);
}

void ChangeProfile(benchmark::State& state) {
  ReadProfile();
  int level = 1;
  for (auto _ : state) {
    // A level that grows makes each call a change, and the two frames after it belong to the
    // measured time.
    ProfileManager::Instance()->Set("LevelIndex", ++level);
    Engine::Step(2);
  }
}
BENCHMARK(ChangeProfile)->Unit(benchmark::kMicrosecond);

// A frame of the map that a finger moves up and down around the player's level. Each time in a
// process of its own, and before any other shows the map: it stays as long as it was at its first opening.
double SecondsOfMapFrame(int levels, bool isDrawn) {
  // The child measures and sends one number through the pipe; the parent just waits for it. A pipe
  // that can't be made or a short read gives 0.
  constexpr int Frames = 300;
  int ends[2];
  if (pipe(ends) != 0) return 0;
  // In the parent fork returns the child's id, so this branch ends there; in the child it returns
  // 0 and the code below runs.
  if (pid_t child = fork()) {
    double seconds = 0;
    if (read(ends[0], &seconds, sizeof seconds) != sizeof seconds) seconds = 0;
    close(ends[0]), close(ends[1]);
    waitpid(child, nullptr, 0);
    return seconds;
  }
  auto config = Core::Managers::RemoteConfigManager::LevelConfig();
  config->AvailableQuestionSpace = {"2"};
  // Adds the same entry for each level, so that the two sizes of map differ in length and not in
  // kind.
  for (int i = 0; i < levels; ++i) config->levels += "2,";
  ReadProfile();
  // The player stands fifteen levels before the end in both cases: at 20 of 35, or at 685 of 700.
  ProfileManager::Instance()->Set("OpenedLevel", levels - 15);
  ProfileManager::Instance()->Set("LevelIndex", levels - 15);
  Preferences::SetInt("PlayerPrefKeyIsFirstLevelPlayed", 1);
  Scenes::ShowFirst(1);
  Engine::Step(5);
  Engine::draws = isDrawn;
  auto content = UIManager::Instance()->Map->View()->ScrollContentRect;
  float start = content->anchoredPosition.y;
  auto scroll = [&] {
    for (int frame = 0; frame < Frames; ++frame) {
      // One swing takes about 157 frames (6.283 / 0.04), so 300 frames make nearly two, up to 1500
      // to either side of the start.
      content->anchoredPosition.y = start + 1500 * std::sin(static_cast<float>(frame) * 0.04f);
      Engine::Step();
    }
  };
  // The first pass goes over the same places untimed, so that what is made when a place is first
  // seen doesn't count in the second.
  scroll();
  auto begin = std::chrono::steady_clock::now();
  scroll();
  double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count() / Frames;
  // Leaves without the exit handlers and static destructors that the child has inherited, and
  // never returns to the benchmark library, which would otherwise go on in two processes.
  _exit(write(ends[1], &seconds, sizeof seconds) == sizeof seconds ? 0 : 1);
}

void ScrollMap(benchmark::State& state) {
  bool isDrawn = state.range(1) != 0;
  // The threads that draw stay behind in the process that began them.
  if (isDrawn && SDL_WasInit(SDL_INIT_VIDEO))
    return state.SkipWithError("draws only with --benchmark_filter=ScrollMap");
  // The time is set by hand because the fork, the start of the game and the first pass must not
  // count. Drawing begins in the child, so one drawn case doesn't bar the next.
  for (auto _ : state) state.SetIterationTime(SecondsOfMapFrame(static_cast<int>(state.range(0)), isDrawn));
}
BENCHMARK(ScrollMap)
    ->ArgNames({"levels", "drawn"})
    ->ArgsProduct({{35, 700}, {0, 1}})
    ->Iterations(3)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);

// May be called by any benchmark: the first call starts the game with an empty user, and later
// ones just let five frames pass.
void ShowMap() {
  if (!UIManager::Instance()) {
    ProfileManager::Instance()->SetImportedUser(std::make_shared<Core::Models::UserModel>());
    // The very first start would open a level.
    Preferences::SetInt("PlayerPrefKeyIsFirstLevelPlayed", 1);
    Scenes::ShowFirst(1);
  }
  Engine::Step(5);
}

void OpenAndClosePopup(benchmark::State& state) {
  ShowMap();
  int64_t before = allocations;
  for (auto _ : state) {
    // Opening, closing and the frames of 0.3 seconds after each are all timed, and their
    // allocations counted.
    auto popup = UIManager::Instance()->SetGuiState(Core::GuiState::QuitGame);
    Engine::Run(0.3f);
    UIManager::Finish(popup);
    Engine::Run(0.3f);
  }
  // The library divides the sum by the iterations: 5000 allocations in 10 rounds are shown as 500.
  state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(OpenAndClosePopup)->Unit(benchmark::kMicrosecond);

// Measures whatever screen the caller has set up, and leaves it standing. One drawn frame goes
// ahead untimed, since the first may have more to do, and its allocations are left out too.
void MeasureFrames(benchmark::State& state) {
  Engine::draws = true;
  Engine::Step();
  int64_t before = allocations;
  for (auto _ : state) Engine::Step();
  Engine::draws = false;
  state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
}

void FrameWithPopup(benchmark::State& state) {
  ShowMap();
  auto popup = UIManager::Instance()->SetGuiState(Core::GuiState::QuitGame);
  // A second for the popup to finish opening, so that a frame at rest is measured.
  Engine::Run(1);
  MeasureFrames(state);
  UIManager::Finish(popup);
  Engine::Run(0.3f);
}
BENCHMARK(FrameWithPopup)->Unit(benchmark::kMicrosecond);

// With its first frame.
void OpenHomeScreen(benchmark::State& state) {
  ShowMap();
  auto home = UIManager::Instance()->MainScreen();
  Engine::draws = true;
  for (auto _ : state) {
    home->Close();
    home->Open();
    Engine::Step();
  }
  Engine::draws = false;
}
BENCHMARK(OpenHomeScreen)->Unit(benchmark::kMicrosecond);

void ShowLevel() {
  ShowMap();
  // A static's initial value is computed once, so the level manager is initialized at the first
  // call and not again, however many benchmarks come here. It waits until ShowMap has put up the
  // scene.
  static bool isReady = (LevelManager::Instance()->Initialize(nullptr), true);
  benchmark::DoNotOptimize(isReady);
  LevelManager::PlayLevel(1);
  // Two seconds let the opening of the level pass before the caller measures.
  Engine::Run(2);
}

void FrameInLevel(benchmark::State& state) {
  ShowLevel();
  MeasureFrames(state);
  UIManager::Instance()->ReturnToMap();
}
BENCHMARK(FrameInLevel)->Unit(benchmark::kMicrosecond);

// What malloc has handed out and not got back. Large blocks that it maps one by one are counted
// elsewhere by the library and are missing here.
int64_t BytesInUse() { return static_cast<int64_t>(mallinfo2().uordblks); }

// Goes on to the next level and leaves its number with the caller. The numbers run from 1 to the
// maximum and round again: with 40 levels, 0 gives 1, 39 gives 40 and 40 gives 1.
void PlayNext(int& level) {
  level = level % Core::Managers::RemoteConfigManager::LevelConfig()->MaxLevelCount() + 1;
  LevelManager::PlayLevel(level);
  auto root = UIManager::Instance()->GameScreen()->LevelRoot();
  // A level counts as shown once a child of the level root is active, with all its parents active
  // too.
  auto isShown = [&] {
    for (auto child : root->Children())
      if (child->IsActiveInHierarchy()) return true;
    return false;
  };
  // After 600 frames it gives up, so a level that fails to appear can't hang the run.
  for (int frame = 0; frame < 600 && !isShown(); ++frame) Engine::Step();
}

// From the tap on its button to its first frame: each time another one. What is left over is memory that was lost.
void OpenLevelFromMap(benchmark::State& state) {
  ShowLevel();
  int level = 0;
  auto leave = [] {
    UIManager::Instance()->ReturnToMap();
    Engine::Run(0.2f);
  };
  // ShowLevel was called to set up the level manager; the level it opened is left, so that each
  // round starts from the map.
  leave();
  int count = Core::Managers::RemoteConfigManager::LevelConfig()->MaxLevelCount();
  // Every level is opened once beforehand. Otherwise what is loaded at a first opening and then
  // kept would look like lost memory.
  for (int i = 0; i < count; ++i) PlayNext(level), leave();  // what all share is loaded
  Log::Clear();                                              // it keeps its last lines
  // Taken on the map with an empty log, the same state as at the end, or the two numbers couldn't
  // be compared.
  int64_t before = BytesInUse();
  for (auto _ : state) {
    PlayNext(level);
    state.PauseTiming();
    leave();
    state.ResumeTiming();
  }
  Log::Clear();
  // The sum over all iterations, not for each: 500 kilobytes after 1000 openings are half a
  // kilobyte for one.
  state.counters["kilobytes left"] = static_cast<double>(BytesInUse() - before) / 1024;
}
BENCHMARK(OpenLevelFromMap)->Iterations(1000)->Unit(benchmark::kMillisecond);

// From the last step of a level to the first frame of the next one, without the time in which the player is praised.
void OpenNextLevel(benchmark::State& state) {
  ShowLevel();
  int level = 1;
  for (auto _ : state) {
    // Two frames after the success are timed, then the clock stands until the win state comes, for
    // 600 frames at most. It runs again for the way back to the map and the opening of the next
    // level.
    LevelManager::Success(0);
    Engine::Step(2);
    state.PauseTiming();
    for (int frame = 0; frame < 600 && UIManager::CurrentState() != Core::GuiState::Win; ++frame) Engine::Step();
    state.ResumeTiming();
    UIManager::Instance()->ReturnToMap();
    PlayNext(level);
  }
  UIManager::Instance()->ReturnToMap();
}
BENCHMARK(OpenNextLevel)->Iterations(50)->Unit(benchmark::kMillisecond);

// While it celebrates: that takes six seconds.
void FrameOfWinPanel(benchmark::State& state) {
  ShowLevel();
  UIManager::Instance()->SetGuiState(Core::GuiState::Win);
  // Half a second in, the celebration is under way. At sixty frames a second, the 300 iterations
  // then end after 5.5 seconds, still within it.
  Engine::Run(0.5f);
  MeasureFrames(state);
  UIManager::Instance()->ReturnToMap();
}
BENCHMARK(FrameOfWinPanel)->Iterations(300)->Unit(benchmark::kMicrosecond);

// The same frames with all ads loaded, which may cost 20 us more. After them, since nobody takes the ads away again.
void LoadAds() {
  // The service is registered and the modules are marked as initialized, without being started,
  // before the ads begin. The network, which ReadProfile turns off, must be on again by then. Ten
  // seconds are left for loading.
  ZandorModule::Services::Applovin::ApplovinMediationService::Instance().RegisterToModule();
  DataUsageConsentModule::DataUsageConsentManager::Instance().SetState(Jorbitt::InitializationResult::Initialized);
  FaldrenModule::Faldren::Instance().SetState(Jorbitt::InitializationResult::Initialized);
  TolvinkModule::Tolvink::Instance().SetState(Jorbitt::InitializationResult::Initialized);
  Jorbitt::InternetConnectionManager::NetworkReachability.SetValue(Reachability::LocalNetwork);
  ZandorModule::Zandor::Instance().Initialize();
  Engine::Run(10);
}
void FrameInLevelWithAds(benchmark::State& state) {
  ShowMap();
  // The ads are loaded once for the process; a later call finds the service and goes straight on.
  if (!ZandorModule::Zandor::Service()) LoadAds();
  // Without a loaded video the numbers would be those of FrameInLevel again, so the case is
  // reported as an error instead.
  if (!ZandorModule::Zandor::RewardedVideo().State().isLoaded) return state.SkipWithError("no ads");
  FrameInLevel(state);
}
BENCHMARK(FrameInLevelWithAds)->Unit(benchmark::kMicrosecond);

// Twenty values in fifteen assets make three hundred. Stands last: it starts the module again and again.
class ManyValues : public Shared {
 public:
  int a = 0, b = 0, c = 0, d = 0, e = 0, f = 0, g = 0, h = 0, i = 0, j = 0, k = 0, l = 0, m = 0, n = 0, o = 0, p = 0,
      q = 0, r = 0, s = 0, t = 0;
  COMPONENT(ManyValues, Shared)
};
using FaldrenModule::Remote;
// Each of the twenty fields is marked as remote, which puts it among those the module fills.
FIELDS(ManyValues, (a, Remote()), (b, Remote()), (c, Remote()), (d, Remote()), (e, Remote()), (f, Remote()),
       (g, Remote()), (h, Remote()), (i, Remote()), (j, Remote()), (k, Remote()), (l, Remote()), (m, Remote()),
       (n, Remote()), (o, Remote()), (p, Remote()), (q, Remote()), (r, Remote()), (s, Remote()), (t, Remote()))

struct Provider : FaldrenModule::IRemoteSettingsService {
  void Initialize() override {}
  bool Ready() const override { return true; }
  // The same number for any type and key, so that the work of applying values is measured and not
  // that of a real service.
  Value GetValue(const Type&, const std::string&) override { return 7; }
  // Answers within the call itself, so no frame has to pass before the values are applied.
  void WhenReady(Jorbitt::ResultCallback callback) override { callback(Jorbitt::InitializationResult::Initialized); }
};

void ApplyRemoteValues(benchmark::State& state) {
  auto& faldren = FaldrenModule::Faldren::Instance();
  Jorbitt::InternetConnectionManager::NetworkReachability.SetValue(Reachability::LocalNetwork);
  DataUsageConsentModule::DataUsageConsentManager::Instance().SetState(Jorbitt::InitializationResult::Initialized);
  // Static, because it is registered by reference and has to outlive this function.
  static Provider provider;
  FaldrenModule::Faldren::RegisterService("benchmark", provider);
  // Looping over a literal also visits the zero at its end, which the check leaves out. Each
  // letter becomes a key of its own that points to the provider.
  for (auto key : "abcdefghijklmnopqrst")
    if (key) FaldrenModule::Faldren::Config()->settingProviderMap.Set(std::string(1, key), "benchmark");
  for (int i = 0; i < 15; ++i) FaldrenModule::Faldren::RegisterConfig(New<ManyValues>());
  for (auto _ : state) {
    // Puts the module back to its beginning, so that Initialize has the whole way to go in each
    // iteration.
    faldren.SetState(Jorbitt::InitializationResult::NotInitialized);
    faldren.Initialize();
  }
}
BENCHMARK(ApplyRemoteValues)->Unit(benchmark::kMicrosecond);

}  // namespace
