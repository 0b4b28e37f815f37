#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <type_traits>

#include "engine/core/Faults.hpp"
#include "engine/core/MainThread.hpp"
#include "engine/time/Time.hpp"

namespace engine {

enum class TaskState { Running, Succeeded, Failed, Cancelled };

// The result of work that gives none.
struct Nothing {};
template <class F>
using ResultOf = std::conditional_t<std::is_void_v<std::invoke_result_t<F>>, Nothing, std::invoke_result_t<F>>;

// Work that ends later, perhaps on another thread. Routines wait for it by co_await and go on on the main thread.
template <class T>
class Task {
 public:
  Task() : shared(std::make_shared<Shared>()) {}
  static Task Done(T value) {
    Task task;
    task.Succeed(std::move(value));
    return task;
  }

  TaskState State() const { return std::lock_guard(shared->lock), shared->state; }
  bool IsDone() const { return State() != TaskState::Running; }
  // A failed one throws its fault, one that has not ended or was cancelled an InvalidOperation.
  T Result() const {
    std::lock_guard guard(shared->lock);
    if (shared->state == TaskState::Succeeded) return *shared->value;
    if (shared->state == TaskState::Failed) std::rethrow_exception(shared->fault);
    throw InvalidOperation(shared->state == TaskState::Running ? "the task has not ended" : "the task was cancelled");
  }
  std::exception_ptr Fault() const { return std::lock_guard(shared->lock), shared->fault; }

  // Only the first outcome counts.
  void Succeed(T value) { End(TaskState::Succeeded, std::move(value), nullptr); }
  void Fail(std::exception_ptr fault) { End(TaskState::Failed, {}, fault); }
  void Cancel() { End(TaskState::Cancelled, {}, nullptr); }
  // Takes the outcome of a function.
  template <class F>
  void RunWith(F&& function) {
    try {
      if constexpr (std::is_void_v<std::invoke_result_t<F>>) function(), Succeed({});
      else Succeed(function());
    } catch (...) {
      Fail(std::current_exception());
    }
  }

 private:
  struct Shared {
    std::mutex lock;
    TaskState state = TaskState::Running;
    std::optional<T> value;
    std::exception_ptr fault;
  };
  void End(TaskState state, std::optional<T> value, std::exception_ptr fault) {
    std::lock_guard guard(shared->lock);
    if (shared->state != TaskState::Running) return;
    shared->value = std::move(value), shared->fault = fault, shared->state = state;
  }

  std::shared_ptr<Shared> shared;
};

// The task races against real time: Result() throws a TimedOut when it lost. Its own late end is harmless.
struct TimedOut : Fault {
  using Fault::Fault;
};

template <class T>
struct TimedTask {
  Task<T> task;
  double until;
  bool IsDone() const { return task.IsDone() || Time::ToTicks(Clock::SinceStart()) >= Time::ToTicks(until); }
  T Result() const {
    if (!task.IsDone()) throw TimedOut("the task took too long");
    return task.Result();
  }
};
template <class T>
TimedTask<T> WithTimeout(Task<T> task, double seconds) {
  return {std::move(task), Clock::SinceStart() + seconds};
}

namespace Worker {
// Never waited for at the end: a function owns all it touches.
void Begin(std::function<void()> work);
template <class F>
auto Run(F function) {
  Task<ResultOf<F>> task;
  Begin([task, function]() mutable { task.RunWith(function); });
  return task;
}
}  // namespace Worker

namespace MainThread {
// Like Post, with the outcome. Never wait for it on the main thread itself.
template <class F>
auto PostTask(F function) {
  Task<ResultOf<F>> task;
  Post([task, function]() mutable { task.RunWith(function); });
  return task;
}
}  // namespace MainThread

}  // namespace engine
