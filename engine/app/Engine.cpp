#include "engine/app/Engine.hpp"

#include <malloc.h>

#include <cmath>

#include "engine/animation/Animator.hpp"
#include "engine/animation/Skeleton.hpp"
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/app/App.hpp"
#include "engine/app/Window.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/core/MainThread.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/DrawnTexture.hpp"
#include "engine/physics2d/Space2D.hpp"
#include "engine/scene/Lifecycle.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/time/Scheduler.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Device.hpp"
#include "engine/touch/Touch.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/ScrollView.hpp"

namespace engine {
namespace {

constexpr int64_t FixedTicks = Time::TicksPerSecond / 60;
constexpr int64_t LongestFrame = Time::TicksPerSecond / 10;
constexpr int64_t FramesBetweenTidyings = 60;
int64_t owedTicks = 0;  // game time that the physics has not yet caught up with

float InSeconds(int64_t ticks) { return static_cast<float>(static_cast<double>(ticks) / Time::TicksPerSecond); }

void AdvanceClocks(int64_t ticks) {
  ticks = std::min(ticks, LongestFrame);
  auto scaled = Time::scale == 1 ? ticks : std::llround(static_cast<double>(ticks) * std::max(0.0f, Time::scale));
  Time::unscaledTicks += ticks, Time::ticks += scaled;
  Time::unscaledDtTicks = ticks, Time::dtTicks = scaled;
  Time::unscaledDt = InSeconds(ticks), Time::dt = InSeconds(scaled);
  Time::unscaledNow = static_cast<double>(Time::unscaledTicks) / Time::TicksPerSecond;
  Time::now = static_cast<double>(Time::ticks) / Time::TicksPerSecond;
  owedTicks += scaled;
}

void PhysicsSteps() {
  while (owedTicks >= FixedTicks) {
    owedTicks -= FixedTicks;
    Lifecycle::RunStarts();
    Lifecycle::RunHook(Component::PhysicsStep);
    Physics2D::Step();
    Scheduler::RunStepWaiters();
  }
}

void DrawFrame() {
  DrawnTextures::Upload();
  Cameras::DrawTargets();
  Painter::Begin(nullptr, Color{0, 0, 0, 1});
  Canvases::Draw();
  Painter::End();
}

// Phones end who holds too much in the background. Pictures and sounds are large and short-lived, and made by threads
// that would each keep what they are done with.
void GiveMemoryBack() {
  constexpr int Large = 128 * 1024;
  mallopt(M_ARENA_MAX, 2);
  mallopt(M_MMAP_THRESHOLD, Large);
  mallopt(M_TRIM_THRESHOLD, 8 * Large);
}

// While the game stands still, what covers it can be closed.
void OverlayFrame() {
  Engine::frameBegan.RaiseGuarded();
  Preferences::WriteChanges();  // such as an answer given there: the game may never come back
  if (Scenes::Overlay().roots.empty()) return;
  Touch::Frame();
  Lifecycle::RunDestroys();
  Canvases::Layout();
  if (Engine::draws) DrawFrame();
}

}  // namespace

void Engine::Frame(int64_t ticks) {
  if (App::IsPaused()) return OverlayFrame();
  ++Time::frame;
  AdvanceClocks(ticks);
  Scenes::SwitchLoaded();
  frameBegan.RaiseGuarded();
  MainThread::Drain();
  Device::Frame();
  Touch::Frame();
  Scheduler::RunDelayed();
  PhysicsSteps();
  Lifecycle::RunStarts();
  Lifecycle::RunHook(Component::Frame);
  Scheduler::RunRoutines();
  Tweens::Advance();
  Transitions::Advance();
  Animators::Advance();
  Skeletons::Advance();
  Sounds::Advance();
  Lifecycle::RunStarts();
  Lifecycle::RunHook(Component::LateFrame);
  Lifecycle::RunStarts();
  Canvases::Layout();
  ScrollViews::LateStep();
  Lifecycle::RunStarts();
  Scheduler::RunEndOfFrameWaiters();
  Lifecycle::RunDestroys();
  Lifecycle::RunStarts();  // what the ending ones made is not seen unstarted
  Canvases::Layout();
  if (draws) DrawFrame();
  if (Time::frame % FramesBetweenTidyings == 0) Assets::DropUnused(), DrawnTextures::Tidy();
  Preferences::WriteChanges();
  frameEnded.RaiseGuarded();
}

void Engine::Start(const StartUp& table, const std::string& alone) {
  GiveMemoryBack();
  auto run = [](const std::vector<StartUp::Row>& rows) {
    for (auto& row : rows) Guarded(row.name, row.run);
  };
  run(table.earliest);
  run(table.beforeScene);
  for (auto root : std::vector(Scenes::Active().roots)) Scenes::KeepAcrossScenes(root);
  if (alone.empty()) Scenes::ShowFirst(0);
  else Show(alone);
  run(table.afterScene);
}

Ref<SceneObject> Engine::Show(const std::string& path) {
  auto source = Assets::LoadTemplate(path);
  if (!source) return LogOf("Engine").Error("there is nothing to show at \"" + path + "\""), nullptr;
  Ref<SceneObject> canvas;
  // What fills its parent needs one around it, also when parts of it are lifted by canvases of their own.
  bool fills = source->anchorMin != source->anchorMax && !source->Get<Canvas>();
  if (fills || !source->GetDown<Canvas>(WithInactive)) (canvas = NewObject("Canvas", nullptr))->Add<Canvas>();
  auto shown = Copy(source, canvas);
  shown->SetActive(true);  // levels are stored inactive
  return shown;
}

void Engine::Play() {
  draws = DrawnTextures::mayHoldFrames = Preferences::mayWriteAside = true;
  double last = Clock::SinceStart();
  while (!App::IsQuitting()) {
    Window::TakeEvents();
    double now = Clock::SinceStart();
    Frame(Time::ToTicks(now - std::exchange(last, now)));
    Window::Show();
  }
}

void Engine::Quit() {
  App::Quit();
  Scheduler::StopAll();
  Scenes::DestroyAll();
  Preferences::Save();
}

void Engine::Step(int frames) {
  for (int i = 0; i < frames; ++i) Clock::Step(FixedTicks), Frame(FixedTicks);
}

void Engine::Run(float seconds) { Step(static_cast<int>(std::lround(seconds * 60))); }

}  // namespace engine
