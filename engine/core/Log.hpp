#pragma once
#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class Severity { Info, Warning, Error };

// The lines that loggers (Logger.hpp) and faults have written. Any thread may write.
namespace Log {

struct Line {
  Severity severity;
  std::string tag, text;
  std::string object;  // the name of the scene object it is about, or empty
  bool isFault = false;
  size_t shown = std::string::npos;  // so much of the text tells something; the rest is the same in every line
};

void Write(Line line);

// What was written since the start or the last Clear, for tests and the crash reporter.
std::vector<Line> Lines();
void Clear();

// As one line of a log shows it: "warning [Tag] text @ Object".
std::string TextOf(const Line& line);
// Lines go to standard error from this severity on.
inline Severity printed = Severity::Info;
// Called for each line, on the writing thread.
void SetSink(std::function<void(const Line&)> sink);

}  // namespace Log

// Records a fault without throwing it.
void LogFault(const std::exception& fault, std::string_view where = {}, std::string_view object = {});

// For guards, in catch (...): whatever was thrown, the game goes on.
void LogCaught(std::string_view where, std::string_view object = {});

// Runs one call into game code; a fault is logged and ends that call alone. Tells whether it went through.
template <class F>
bool Guarded(std::string_view where, F&& call) {
  try {
    call();
    return true;
  } catch (...) {
    LogCaught(where);
  }
  return false;
}

}  // namespace engine

using namespace engine;
