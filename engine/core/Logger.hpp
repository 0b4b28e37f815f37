#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/List.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Thing.hpp"
#include "engine/core/Value.hpp"

namespace engine {

enum class LogLevel : uint8_t { Verbose = 0, Debug = 1, Info = 2, Warn = 3, Error = 4, Fatal = 5, Off = 6 };

// A threshold lets a level pass from itself upwards; Off lets nothing pass.
constexpr bool Allows(LogLevel threshold, LogLevel level) { return level >= threshold && threshold != LogLevel::Off; }

// Writes under its name. Any thread may write.
class Logger {
 public:
  using LevelFunc = std::function<LogLevel()>;
  explicit Logger(std::string name = {}, LevelFunc level = nullptr);
  Logger(std::string name, LogLevel level) : Logger(std::move(name), [level] { return level; }) {}

  const std::string& Name() const { return name; }
  LogLevel Level() const { return levelFunc(); }
  bool IsEnabled(LogLevel level) const;
  void Write(LogLevel level, std::string_view message, const Ref<Thing>& context = nullptr);
  void Write(LogLevel level, std::string_view message, const std::exception& fault);

// A context is the scene object or component that the line is about.
#define LOG_LEVEL(Level)                                                                                        \
  void Level(std::string_view message) { Write(LogLevel::Level, message); }                                     \
  void Level(std::string_view message, const std::exception& fault) { Write(LogLevel::Level, message, fault); } \
  void Level(std::string_view message, const Ref<Thing>& context) { Write(LogLevel::Level, message, context); } \
  template <class... A>                                                                                         \
  void Level##Format(std::string_view format, const A&... values) {                                             \
    if (IsEnabled(LogLevel::Level)) WriteFormatted(LogLevel::Level, format, {Value(values)...});                \
  }                                                                                                             \
  bool Is##Level##Enabled() const { return IsEnabled(LogLevel::Level); }

  LOG_LEVEL(Verbose)
  LOG_LEVEL(Debug)
  LOG_LEVEL(Info)
  LOG_LEVEL(Warn)
  LOG_LEVEL(Error)
  LOG_LEVEL(Fatal)
#undef LOG_LEVEL

 private:
  void WriteFormatted(LogLevel level, std::string_view format, const List<Value>& values);
  void WriteText(LogLevel level, std::string_view message, const char* end, const Ref<Thing>& context);

  std::string name;
  LevelFunc levelFunc;
};

// The one way to log: LogOf(*this).Warn("..."). A thing's lines stand under the name of its class, a scene object's
// under its own; one that is gone says nothing. Where no thing speaks, a name does: LogOf("Sound").
Logger& LogOf(const Thing& thing);
Logger& LogOf(const Ref<Thing>& thing);
Logger& LogOf(const std::string& name);

namespace LogManager {

// One logger a name; the first call fixes where its threshold comes from.
Logger& GetLogger(const std::string& name, Logger::LevelFunc level = nullptr);
LogLevel GlobalLevel();
// Holds until the application ends.
void SetGlobalLevel(LogLevel level);
LogLevel ResolveConfiguredLevel(const std::string& name);
// At start, on the main thread, so that other threads only read it. Until then everything from Debug on is written.
void LoadConfig();

}  // namespace LogManager

}  // namespace engine
