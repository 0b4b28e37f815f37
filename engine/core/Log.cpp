/*
 * Every line passes through Write, which stores it, prints it to standard error from the chosen
 * severity on, and gives it to the sink, if there is one. LogFault and LogCaught turn exceptions
 * into such lines. One lock guards all the shared state.
 */
#include "engine/core/Log.hpp"

#include <cstdio>
#include <mutex>
#include <set>

#include "engine/core/Faults.hpp"

namespace engine {
namespace {

// Enough for any test and for a crash report, without growing for hours.
constexpr size_t KeptLines = 5000;

struct Store {
  std::mutex lock;
  std::vector<Log::Line> lines;
  std::function<void(const Log::Line&)> sink;
  std::set<std::string> printedFaults;  // one that comes back every frame is printed once
};

// Never destroyed: workers may write until the process is gone.
Store& TheStore() {
  static auto& store = *new Store;
  return store;
}

}  // namespace

namespace Log {

std::string TextOf(const Line& line) {
  // Indexed by the severity's number, so the order must match the enum.
  constexpr const char* names[] = {"info", "warning", "error"};
  return std::string(names[static_cast<int>(line.severity)]) + " [" + line.tag + "] " +
         line.text.substr(0, line.shown) + (line.object.empty() ? "" : " @ " + line.object);
}

void Write(Line line) {
  auto& store = TheStore();
  std::function<void(const Line&)> sink;
  {
    std::lock_guard guard(store.lock);
    // A fault's key is its text plus its object: the same text on two objects prints twice, while
    // a repeat is still stored and sent to the sink.
    bool isNew = !line.isFault || store.printedFaults.insert(line.text + line.object).second;
    if (line.severity >= printed && isNew) std::fprintf(stderr, "%s\n", TextOf(line).c_str());
    if (store.lines.size() >= KeptLines) {
      // At 5000 lines the oldest 2500 go together, so the costly erase at the front stays rare.
      // Forgetting the printed faults lets a lasting one show again.
      store.lines.erase(store.lines.begin(), store.lines.begin() + KeptLines / 2);
      store.printedFaults.clear();
    }
    store.lines.push_back(line);
    sink = store.sink;
  }
  // Called on a copy after the lock is released, so a sink may itself write lines or replace the
  // sink without a deadlock.
  if (sink) sink(line);
}

std::vector<Line> Lines() {
  auto& store = TheStore();
  std::lock_guard guard(store.lock);
  return store.lines;
}

void Clear() {
  auto& store = TheStore();
  std::lock_guard guard(store.lock);
  std::vector<Line>().swap(store.lines);
}

void SetSink(std::function<void(const Line&)> sink) {
  auto& store = TheStore();
  std::lock_guard guard(store.lock);
  store.sink = std::move(sink);
}

}  // namespace Log

void LogFault(const std::exception& fault, std::string_view where, std::string_view object) {
  Log::Write({Severity::Error, "Fault", (where.empty() ? "" : std::string(where) + ": ") + fault.what(),
              std::string(object), true});
}

void LogCaught(std::string_view where, std::string_view object) {
  try {
    // Rethrows the exception being handled, so this must run inside a catch block; elsewhere it
    // would end the process.
    throw;
  } catch (const std::exception& fault) {
    LogFault(fault, where, object);
  } catch (...) {
    LogFault(Fault("something was thrown that is no fault"), where, object);
  }
}

}  // namespace engine
