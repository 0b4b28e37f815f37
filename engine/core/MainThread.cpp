/*
 * Any thread adds actions to a locked queue with Post, and Drain runs them one at a time until
 * none is left.
 */
#include "engine/core/MainThread.hpp"

#include <deque>
#include <mutex>
#include <thread>

#include "engine/core/Log.hpp"

namespace engine {
namespace {

struct Queue {
  std::mutex lock;
  std::deque<std::function<void()>> actions;
};
Queue& TheQueue() {
  static auto& queue = *new Queue;
  return queue;
}
// Set during static initialization, so the thread that performs it counts as the main one.
const auto mainThread = std::this_thread::get_id();

}  // namespace

bool MainThread::IsCurrent() { return std::this_thread::get_id() == mainThread; }

void MainThread::Post(std::function<void()> action) {
  std::lock_guard guard(TheQueue().lock);
  TheQueue().actions.push_back(std::move(action));
}

void MainThread::Drain() {
  auto& queue = TheQueue();
  for (;;) {
    std::function<void()> action;
    {
      std::lock_guard guard(queue.lock);
      if (queue.actions.empty()) return;
      action = std::move(queue.actions.front());
      queue.actions.pop_front();
    }
    // Runs without the lock, so the action may post more.
    Guarded("main-thread queue", action);
  }
}

}  // namespace engine
