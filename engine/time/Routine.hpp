#pragma once
// clang-format off: dense tables and requires clauses read worse its way
#include <coroutine>
#include <exception>
#include <functional>
#include <type_traits>

#include "engine/core/Event.hpp"
#include "engine/core/Thing.hpp"

namespace engine {

class Component;
class SceneObject;
struct Running;
struct Scheduler;

// A running routine or delayed call. Every operation is harmless on an empty or ended one.
struct Handle {
  void Stop() const;
  void Pause() const;
  void Resume() const;  // with the wait that was left
  bool IsActive() const;

  Ref<Running> running;
};

// What a routine may wait for. Each wait lasts at least until the next frame.
struct NextFrame {};
struct EndOfFrame {};
struct FixedStep {};
struct Seconds {
  float time;
};  // game time
struct RealSeconds {
  float time;
};  // goes on during a pause
struct Until {
  std::function<bool()> test;
};

struct RoutinePromise;

// A flow that waits: an operation that returns Routine and uses co_await. Begun by Start or by co_await, which waits
// for its end and tells whether it finished. Parameters are taken by value; lambdas capture nothing.
struct [[nodiscard]] Routine {
  Routine(Routine&& other) noexcept : promise(std::exchange(other.promise, nullptr)) {}
  Routine& operator=(Routine&&) = delete;
  ~Routine();

 private:
  explicit Routine(RoutinePromise* promise) : promise(promise) {}
  RoutinePromise* promise;

  friend struct RoutinePromise;
  friend struct Scheduler;
};

// Some way to wait, as the scheduler keeps it.
struct Wait {
  enum Kind { Nothing, ForFrame, ForEndOfFrame, ForStep, ForTime, ForRealTime, ForTest, ForRoutine };
  Kind kind = Nothing;
  int64_t ticks = 0;
  double real = 0;
  std::function<bool()> test = nullptr;
  Ref<Running> other = nullptr;
};

struct RoutinePromise {
  std::coroutine_handle<> frame;
  Ref<Running> running;  // none until it is started
  Pin self;              // the object whose operation runs

  struct Waiter {
    RoutinePromise* promise;
    Wait wait;
    Ref<Running> other;
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<>);
    bool await_resume() const;  // for routines: whether it finished
  };

  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() noexcept {}
  void unhandled_exception() noexcept;

  Waiter await_transform(NextFrame) { return {this, {.kind = Wait::ForFrame}, {}}; }
  Waiter await_transform(EndOfFrame) { return {this, {.kind = Wait::ForEndOfFrame}, {}}; }
  Waiter await_transform(FixedStep) { return {this, {.kind = Wait::ForStep}, {}}; }
  Waiter await_transform(Seconds wait);
  Waiter await_transform(RealSeconds wait);
  Waiter await_transform(Until wait) { return {this, {.kind = Wait::ForTest, .test = std::move(wait.test)}, {}}; }
  Waiter await_transform(Routine routine);  // starts it beside this one, on the same object
  Waiter await_transform(const Handle& handle) {
    return {this, {.kind = Wait::ForRoutine, .other = handle.running}, handle.running};
  }
  // Anything else that can be asked each frame and then gives a result: tasks.
  template <class T>
  requires requires(T& t) { t.IsDone(), t.Result(); }
  auto await_transform(T task) {
    struct TaskWaiter : Waiter {
      T task;
      auto await_resume() const { return task.Result(); }
    };
    return TaskWaiter{{this, {.kind = Wait::ForTest, .test = [task] { return task.IsDone(); }}, {}}, task};
  }

 protected:
  Routine Begin(std::coroutine_handle<> handle) {
    frame = handle;
    return Routine(this);
  }
};

namespace detail {

template <class F, class... A>
struct PromiseOf : RoutinePromise {
  using First = std::remove_cvref_t<F>;
  static_assert((!std::is_reference_v<A> && ...), "a routine takes its parameters by value");
  PromiseOf() = default;  // of a lambda
  explicit PromiseOf(F& first, A&...) {
    if constexpr (std::is_reference_v<F> && std::is_base_of_v<Thing, First>) self = Pin(&first);
  }
  std::suspend_always initial_suspend() noexcept {
    if constexpr (std::is_reference_v<F>)
      static_assert(std::is_base_of_v<Thing, First> || std::is_empty_v<First>,
                    "a routine takes its parameters by value, and a lambda that is one captures nothing");
    return {};
  }
  Routine get_return_object() { return Begin(std::coroutine_handle<PromiseOf>::from_promise(*this)); }
};
struct PlainPromise : RoutinePromise {
  Routine get_return_object() { return Begin(std::coroutine_handle<PlainPromise>::from_promise(*this)); }
};
}  // namespace detail

enum class Bind { Life, Active };

namespace Routines {
// Survives hiding and scene changes; ends only by Stop.
Handle Start(Routine routine);
// Ends with the object, or already when it is hidden.
Handle Start(Routine routine, Ref<SceneObject> object, Bind bind);
}  // namespace Routines

// One call after some unscaled time, never inside this call nor in this frame. Ends early with its owner.
Handle Later(Ref<Thing> owner, float seconds, std::function<void()> action);
// In game time, once or again and again.
Handle LaterScaled(Ref<Thing> owner, float seconds, std::function<void()> action);
Handle Every(Ref<Thing> owner, float first, float interval, std::function<void()> action);

}  // namespace engine

template <class F, class... A>
struct std::coroutine_traits<engine::Routine, F, A...> {
  using promise_type = engine::detail::PromiseOf<F, A...>;
};
template <>
struct std::coroutine_traits<engine::Routine> {
  using promise_type = engine::detail::PlainPromise;
};
