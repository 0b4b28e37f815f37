#pragma once
#include <functional>
#include <string>

#include "engine/core/List.hpp"
#include "engine/core/Table.hpp"
#include "engine/time/Tasks.hpp"

// How a service behaves that is played by a stand-in.
enum class ServiceMode {
  Normal,
  Slow,  // answers after 12 seconds, longer than every limit of the start
  Failing,
  Offline,
  Silent,   // never answers
  Throwing  // cannot even be called
};

struct ServiceCall {
  std::string operation;
  List<Value> arguments;
};

// Base of what stands behind a phone service or outside SDK while the game runs on a desktop or in a test.
class StandIn {
 public:
  explicit StandIn(std::string name);
  virtual ~StandIn();
  StandIn(const StandIn&) = delete;

  ServiceMode mode = ServiceMode::Normal;
  // Some SDKs answer on a thread of their own. Off in scripted runs, which must repeat exactly.
  static inline bool answersOnWorker = false;

  const std::string& Name() const { return name; }
  const List<ServiceCall>& Calls() const { return calls; }
  virtual void Reset() { calls.clear(), mode = ServiceMode::Normal; }

  static StandIn* Find(const std::string& name);
  static void ResetAll();
  // "Firebase=Slow,Adjust=Silent", also for those that are not in use yet. False if a mode is unknown.
  static bool SetModes(const std::string& text);

 protected:
  template <class... A>
  void Record(const std::string& operation, const A&... arguments) {
    constexpr int MostCalls = 2000;  // a long game must not fill the memory
    if (calls.Count() >= MostCalls) calls.erase(calls.begin(), calls.begin() + MostCalls / 2);
    calls.push_back({operation, {Value(arguments)...}});
    if (mode == ServiceMode::Throwing) throw Fault(name + " cannot be called: " + operation);
  }
  bool Fails() const { return mode == ServiceMode::Failing || mode == ServiceMode::Offline; }
  // One answer to one request: in the next frame at the earliest, never inside the request. On the main thread, unless
  // the real service answers on its own.
  void Answer(std::function<void()> answer, float seconds = 0, bool onAnyThread = false);
  // The same for services that answer by a task: it takes the outcome of the function.
  template <class T>
  Task<T> AnswerTask(std::function<T()> work) {
    Task<T> task;
    Answer([task, work]() mutable { task.RunWith(work); });
    return task;
  }

 private:
  std::string name;
  List<ServiceCall> calls;
};
