#include "services/StandIn.hpp"

#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/data/Format.hpp"
#include "engine/time/Routine.hpp"

ENUMERATION(ServiceMode, Normal, Slow, Failing, Offline, Silent, Throwing)

namespace {

constexpr float SlowAnswer = 12;

std::vector<StandIn*>& All() {
  static auto& standIns = *new std::vector<StandIn*>;
  return standIns;
}

// One thread for all, so that answers keep their order.
void AnswerOnWorker(std::function<void()> answer) {
  struct Queue {
    std::mutex lock;
    std::condition_variable filled;
    std::deque<std::function<void()>> answers;
  };
  static auto& queue = *new Queue;
  static bool isRunning = [] {
    std::thread([] {
      for (;;) {
        std::unique_lock guard(queue.lock);
        queue.filled.wait(guard, [] { return !queue.answers.empty(); });
        auto next = std::move(queue.answers.front());
        queue.answers.pop_front();
        // Unlocked before the call: the answer may queue another one, which needs this lock.
        guard.unlock();
        Guarded("service answer", next);
      }
    }).detach();
    return true;
  }();
  (void)isRunning;
  std::lock_guard guard(queue.lock);
  queue.answers.push_back(std::move(answer));
  queue.filled.notify_one();
}

// For stand-ins that are only made when they are first asked.
std::map<std::string, ServiceMode>& Modes() {
  static auto& modes = *new std::map<std::string, ServiceMode>;
  return modes;
}

}  // namespace

StandIn::StandIn(std::string name) : name(std::move(name)) {
  All().push_back(this);
  if (auto found = Modes().find(this->name); found != Modes().end()) mode = found->second;
}
StandIn::~StandIn() { std::erase(All(), this); }

StandIn* StandIn::Find(const std::string& name) {
  for (auto standIn : All())
    if (standIn->name == name) return standIn;
  return nullptr;
}

void StandIn::ResetAll() {
  Modes().clear();
  for (auto standIn : All()) standIn->Reset();
}

bool StandIn::SetModes(const std::string& text) {
  bool isKnown = true;
  for (auto& part : SplitEntries(text, ",")) {
    auto pair = Split(part, "=");
    auto mode = ServiceMode::Normal;
    // One bad entry makes the result false, but the others still apply. "Adjust" without a mode
    // counts as bad and sets Adjust to Normal.
    isKnown &= pair.Count() == 2 && ParseEnum(Trim(pair.back()), mode, true);
    auto service = Trim(pair[0]);
    Modes()[service] = mode;
    if (auto standIn = Find(service)) standIn->mode = mode;
  }
  return isKnown;
}

void StandIn::Answer(std::function<void()> answer, float seconds, bool onAnyThread) {
  if (mode == ServiceMode::Silent) return;
  // Replaces the delay that was asked for: 0.2 seconds become 12.
  if (mode == ServiceMode::Slow) seconds = SlowAnswer;
  // The delay passes first, then the worker gets the answer. The inner function holds a copy of
  // the old one; by reference it would end up calling itself.
  if (onAnyThread && answersOnWorker) answer = [answer] { AnswerOnWorker(answer); };
  Later(NoOwner, seconds, std::move(answer));
}
