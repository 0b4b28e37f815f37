/*
 * Runs routines and delayed calls, each kept as a shared Running in one of two lists. Begin runs a
 * routine up to its first co_await, where await_suspend stores the wait in its row and control
 * returns to Step. The passes of later frames test that wait and step the routine again. Ending
 * has two parts: a row is marked at once, but its frame or action is freed only when it is not
 * running, and the row leaves its list at the end of a pass.
 */
#include "engine/time/Scheduler.hpp"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <ctime>

#include "engine/scene/SceneObject.hpp"
#include "engine/time/Date.hpp"
#include "engine/time/Time.hpp"

namespace engine {
namespace {

// The steady clock stands still while the device sleeps; this one does not.
double DeviceSeconds() {
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

const double processStart = DeviceSeconds();
// Negative until the first Clock::Step; from then on it replaces the device's clock.
std::atomic<int64_t> stepped = -1;  // ticks

struct Rows {
  std::vector<Ref<Running>> routines, calls;
  std::vector<Ref<Running>> due;  // kept for its memory
};

Rows& All() {
  static auto& rows = *new Rows;
  return rows;
}

// A routine's timed wait is set in game ticks, so its holds are measured in them too, whatever
// isScaled says.
int64_t NowOf(const Running& running) {
  if (running.promise) return Time::ticks;
  return running.isScaled ? Time::ticks : Time::unscaledTicks;
}

bool HasLostObject(const Running& running) {
  if (running.object.WasDestroyed()) return true;
  return running.object && running.bind == Bind::Active && !running.object->IsActiveInHierarchy();
}

// They end only after that: what goes with them may begin others.
void RemoveEnded(std::vector<Ref<Running>>& rows) {
  std::vector<Ref<Running>> ended;
  std::erase_if(rows, [&](const Ref<Running>& running) {
    if (running->hasEnded) ended.push_back(running);
    return running->hasEnded;
  });
}

bool IsWaitOver(const Running& running) {
  auto& wait = running.wait;
  // A wait begun in frame 10 ends in frame 11 at the earliest, even for Seconds{0}.
  if (running.waitingSince >= Time::frame) return false;
  switch (wait.kind) {
    case Wait::ForFrame: return true;
    case Wait::ForTime: return Time::ticks >= wait.ticks;
    // Both sides are rounded to whole ticks, so that a tiny floating-point difference doesn't cost
    // another frame.
    case Wait::ForRealTime: return Time::ToTicks(Clock::SinceStart()) >= Time::ToTicks(wait.real);
    case Wait::ForTest: return wait.test();
    // An end in this frame counts from the next one, so the order of the rows doesn't matter. An
    // empty handle has nothing to wait for.
    case Wait::ForRoutine: return !wait.other || (wait.other->hasEnded && wait.other->endedIn < Time::frame);
    // Waits for a step or the end of the frame are released by their own passes.
    default: return false;
  }
}

Handle AddCall(Ref<Thing> owner, float seconds, float interval, bool isScaled, std::function<void()> action) {
  if (!owner) return {};
  auto call = New<Running>();
  call->owner = owner;
  call->action = std::move(action);
  call->isScaled = isScaled;
  call->waitingSince = Time::frame;
  call->wait.ticks = NowOf(*call) + Time::ToTicks(std::max(0.0f, seconds));
  // A negative interval means a single call and leaves the field at -1.
  if (interval >= 0) call->interval = Time::ToTicks(interval);
  All().calls.push_back(call);
  return {call};
}

}  // namespace

// The cap keeps huge waits in range: 1e11 s make 6e17 ticks, while int64_t holds about 9.2e18,
// which leaves room to add the present time.
int64_t Time::ToTicks(double seconds) { return std::llround(std::min(seconds, 1e11) * TicksPerSecond); }

double Clock::SinceStart() {
  if (int64_t ticks = stepped; ticks >= 0) return static_cast<double>(ticks) / Time::TicksPerSecond;
  return DeviceSeconds() - processStart;
}

void Clock::Step(int64_t ticks) {
  if (stepped < 0) {
    // Done while the device's clock still counts: once set, the date goes with SinceStart and so
    // follows the steps. The steps then go on from the time already reached, so the clock doesn't
    // jump back.
    Date::SetUtcNow(Date::UtcNow());
    stepped = Time::ToTicks(SinceStart());
  }
  stepped += ticks;
}

// Begin takes the promise out, so the frame of a started routine belongs to its row and is left
// alone here.
Routine::~Routine() {
  if (promise) promise->frame.destroy();  // never begun
}

// Nothing is thrown on, so the coroutine comes to its final suspension, where Step ends it as
// unfinished.
void RoutinePromise::unhandled_exception() noexcept {
  running->hasFailed = true;
  LogCaught("routine", running->object ? running->object->name : "");
}

void RoutinePromise::Waiter::await_suspend(std::coroutine_handle<>) {
  auto& running = *promise->running;
  running.wait = std::move(wait);
  running.waitingSince = Time::frame;
}

// The wait has moved into the row and been cleared by Step, so the answer comes from this second
// reference. It is false if the other routine was stopped or failed.
bool RoutinePromise::Waiter::await_resume() const { return other && other->hasFinished; }

RoutinePromise::Waiter RoutinePromise::await_transform(Seconds wait) {
  return {this, {.kind = Wait::ForTime, .ticks = Time::ticks + Time::ToTicks(wait.time)}, {}};
}

RoutinePromise::Waiter RoutinePromise::await_transform(RealSeconds wait) {
  return {this, {.kind = Wait::ForRealTime, .real = Clock::SinceStart() + wait.time}, {}};
}

RoutinePromise::Waiter RoutinePromise::await_transform(Routine routine) {
  // The new routine is then never begun: its frame goes with the parameter, and co_await would
  // give false.
  if (HasLostObject(*running)) return await_transform(Handle{});
  auto part = Scheduler::Begin(std::move(routine), running->object.Get(), running->bind);
  // Lets End stop the awaited routine together with this one.
  running->part = part.running;
  return await_transform(part);
}

Handle Scheduler::Begin(Routine routine, SceneObject* object, Bind bind) {
  auto running = New<Running>();
  running->object = object;
  running->bind = bind;
  running->promise = std::exchange(routine.promise, nullptr);
  // Needed before Step, because the first co_await reaches the row through the promise.
  running->promise->running = running;
  if (object) ++object->boundRoutines;
  All().routines.push_back(running);
  Step(*running);
  return {running};
}

void Scheduler::Step(Running& running) {
  // The body may drop the last other reference to its own row.
  Ref<Running> keep(&running);
  // Must come before resume, which stores the next wait here.
  running.wait = {}, running.part = nullptr;
  running.isStepping = true;
  running.promise->frame.resume();
  running.isStepping = false;
  // Read before End destroys the frame. A routine stopped during its last stretch doesn't count as
  // finished.
  if (running.promise->frame.done()) running.hasFinished = !running.hasFailed && !running.hasEnded;
  if (running.hasEnded || running.promise->frame.done()) End(running);
}

void Scheduler::End(Running& running) {
  Ref<Running> keep(&running);
  // A row stopped from inside its own step comes here twice: first only to be marked, then from
  // Step, Pass or RunDelayed to be freed. The object's count must drop just once.
  if (!running.hasEnded) {
    running.hasEnded = true;
    running.endedIn = Time::frame;
    if (running.object) --running.object->boundRoutines;
  }
  if (running.isStepping) return;  // its step finishes first
  running.action = nullptr;
  running.wait = {};
  if (auto part = std::exchange(running.part, nullptr)) Stop(*part);
  // Taken out first, since destroying the frame runs the destructors of the routine's locals,
  // which may call back into the scheduler.
  if (auto promise = std::exchange(running.promise, nullptr)) {
    auto frame = promise->frame;
    promise->running = nullptr;
    frame.destroy();
  }
}

void Scheduler::Stop(Running& running) {
  if (!running.hasEnded) End(running);
}

bool Scheduler::Holds(Running& running) {
  bool isAsleep =
      running.promise ? running.object && running.object->IsAsleep() : running.owner && running.owner->IsAsleep();
  bool wasHeld = std::exchange(running.isHeld, running.isPaused || isAsleep);
  if (!wasHeld && running.isHeld) {
    running.heldTicks = NowOf(running);
    running.heldReal = Clock::SinceStart();
  } else if (wasHeld && !running.isHeld) {
    // Moves the deadlines by the length of the hold: due at tick 900 and held from 600 to 1000, it
    // is now due at 1300, with 300 left as before.
    running.wait.ticks += NowOf(running) - running.heldTicks;
    running.wait.real += Clock::SinceStart() - running.heldReal;
  }
  return running.isHeld;
}

void Scheduler::StopOn(SceneObject& object, Bind lost) {
  if (object.boundRoutines == 0) return;
  // A copy, because stopping a routine may begin others and make the list grow.
  auto rows = All().routines;
  for (auto& running : rows)
    if (running->object.Get() == &object && (lost == Bind::Life || running->bind == lost)) Stop(*running);
}

void Scheduler::StopAll() {
  for (auto rows : {All().routines, All().calls})
    for (auto& running : rows) Stop(*running);
}

// Rows made meanwhile wait for the next pass.
void Scheduler::Pass(bool (*isDue)(const Running&)) {
  auto& rows = All().routines;
  bool hasEnded = false;
  for (size_t i = 0, count = rows.size(); i < count; ++i) {
    // Refers to the row itself, not to its place in the list, which may move when a step begins
    // other routines.
    Running& running = *rows[i];
    if (!running.hasEnded && HasLostObject(running)) Stop(running);
    hasEnded |= running.hasEnded;
    if (running.hasEnded || running.isStepping || Holds(running)) continue;
    bool due = false;
    running.isStepping = true;  // the test may stop its own routine
    bool isSound = Guarded("routine", [&] { due = isDue(running); });
    running.isStepping = false;
    // A failed test ends its routine. One that stopped its own routine only marked it, so it is
    // freed here.
    if (!isSound || running.hasEnded) End(running);
    else if (due) Step(running);
    hasEnded |= running.hasEnded;
  }
  if (hasEnded) RemoveEnded(rows);
}

void Scheduler::RunRoutines() { Pass(&IsWaitOver); }
void Scheduler::RunStepWaiters() {
  Pass([](const Running& running) { return running.wait.kind == Wait::ForStep; });
}
void Scheduler::RunEndOfFrameWaiters() {
  Pass([](const Running& running) { return running.wait.kind == Wait::ForEndOfFrame; });
}

void Scheduler::RunDelayed() {
  auto& calls = All().calls;
  auto due = std::move(All().due);
  for (size_t i = 0, count = calls.size(); i < count; ++i) {  // stopping one may begin others
    // A copy of the reference, since the list may grow during Stop.
    auto call = calls[i];
    if (!call->owner) Stop(*call);
    if (!call->hasEnded && !Holds(*call) && call->waitingSince < Time::frame && call->wait.ticks <= NowOf(*call))
      due.push_back(call);
  }
  // The two clocks differ: what counts is how long ago a call fell due.
  auto left = [](const Ref<Running>& call) { return call->wait.ticks - NowOf(*call); };
  // A call due 30 ticks ago has -30 and goes before one with -10, whichever clocks they use. Equal
  // ones keep the order in which they were made.
  std::stable_sort(due.begin(), due.end(), [&](auto& a, auto& b) { return left(a) < left(b); });
  for (auto& call : due) {
    // Asked again, because an earlier call of this batch may have stopped or paused this one or
    // destroyed its owner.
    if (call->hasEnded || Holds(*call) || !call->owner) continue;
    bool repeats = call->interval >= 0;
    if (repeats) {
      // Counts from the due time, not from now, so lateness doesn't add up: due at 100 with an
      // interval of 60 and run at 110, it is next due at 160.
      call->wait.ticks += call->interval;
      call->waitingSince = Time::frame;
    }
    // Makes a Stop from inside the action only mark the call; otherwise End would clear the
    // function while it runs.
    call->isStepping = true;
    GuardedFor(call->owner, "delayed call", call->action);
    call->isStepping = false;
    if (!repeats || call->hasEnded) End(*call);
  }
  RemoveEnded(calls);
  due.clear();
  All().due = std::move(due);
}

void Handle::Stop() const {
  if (running) Scheduler::Stop(*running);
}

void Handle::Pause() const {
  if (!IsActive()) return;
  running->isPaused = true;
  // Asked at once, so that the hold is measured from this moment and not from the next pass.
  Scheduler::Holds(*running);
}

void Handle::Resume() const {
  if (!IsActive()) return;
  running->isPaused = false;
  Scheduler::Holds(*running);
}

bool Handle::IsActive() const { return running && !running->hasEnded; }

Handle Routines::Start(Routine routine) { return Scheduler::Begin(std::move(routine), nullptr, Bind::Life); }

Handle Routines::Start(Routine routine, Ref<SceneObject> object, Bind bind) {
  if (!object || (bind == Bind::Active && !object->IsActiveInHierarchy())) {
    LogOf("Routine").Warn("not started: its object is hidden or gone", object);
    return {};
  }
  return Scheduler::Begin(std::move(routine), object.Get(), bind);
}

Handle Later(Ref<Thing> owner, float seconds, std::function<void()> action) {
  return AddCall(std::move(owner), seconds, -1, false, std::move(action));
}
Handle LaterScaled(Ref<Thing> owner, float seconds, std::function<void()> action) {
  return AddCall(std::move(owner), seconds, -1, true, std::move(action));
}
Handle Every(Ref<Thing> owner, float first, float interval, std::function<void()> action) {
  // A negative interval would mean a single call, so it is raised to 0, which repeats every frame.
  return AddCall(std::move(owner), first, std::max(0.0f, interval), true, std::move(action));
}

}  // namespace engine
