#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/assets/Assets.hpp"
#include "engine/core/Table.hpp"
#include "engine/data/Format.hpp"

namespace PellucorGames::Jorbitt {

enum class LogLevel : uint8_t { Verbose = 0, Debug = 1, Info = 2, Warn = 3, Error = 4, Fatal = 5, Off = 6 };

// A threshold lets a level pass from itself upwards; Off lets nothing pass.
constexpr bool Allows(LogLevel threshold, LogLevel level) { return level >= threshold && threshold != LogLevel::Off; }

struct LoggerSettings {
  LogLevel ConsoleLogLevel = LogLevel::Debug, FileLogLevel = LogLevel::Debug, ReportLogLevel = LogLevel::Debug;
};

class LoggerConfig : public Shared {
 public:
  LogLevel GlobalLogLevel = LogLevel::Debug;
  OrderedMap<std::string, LoggerSettings> Loggers;

  COMPONENT(LoggerConfig, Shared)
};

// One line on its way into the log.
struct LogEntry {
  std::string_view message;
  const std::exception* exception = nullptr;
  Ref<Thing> context = nullptr;  // the scene object or component the line is about
  bool isFormatted = false;
};

class ILog {
 public:
  virtual ~ILog() = default;
  virtual LogLevel Level() const = 0;
  virtual bool IsEnabled(LogLevel level) const = 0;
  virtual void Write(LogLevel level, const LogEntry& entry) = 0;

#define LOG_LEVEL(Name)                                                                                  \
  void Name(std::string_view message) { Write(LogLevel::Name, {message}); }                              \
  void Name(std::string_view message, const std::exception& e) { Write(LogLevel::Name, {message, &e}); } \
  void Name(std::string_view message, const Ref<Thing>& context) {                                       \
    Write(LogLevel::Name, {message, nullptr, context});                                                  \
  }                                                                                                      \
  template <class... A>                                                                                  \
  void Name##Format(std::string_view format, const A&... values) {                                       \
    if (IsEnabled(LogLevel::Name)) WriteFormatted(LogLevel::Name, nullptr, format, {Value(values)...});  \
  }                                                                                                      \
  template <class... A>                                                                                  \
  void Name##FormatAt(const Ref<Thing>& context, std::string_view format, const A&... values) {          \
    if (IsEnabled(LogLevel::Name)) WriteFormatted(LogLevel::Name, context, format, {Value(values)...});  \
  }                                                                                                      \
  bool Is##Name##Enabled() const { return IsEnabled(LogLevel::Name); }

  LOG_LEVEL(Verbose)
  LOG_LEVEL(Debug)
  LOG_LEVEL(Info)
  LOG_LEVEL(Warn)
  LOG_LEVEL(Error)
  LOG_LEVEL(Fatal)
#undef LOG_LEVEL

 private:
  void WriteFormatted(LogLevel level, const Ref<Thing>& context, std::string_view format, const List<Value>& values);
};

// A named logger over the engine's log. Any thread may write.
class Logger : public ILog {
 public:
  using LevelFunc = std::function<LogLevel()>;
  explicit Logger(std::string name = {}, LevelFunc level = nullptr);
  Logger(std::string name, LogLevel level) : Logger(std::move(name), [level] { return level; }) {}

  const std::string& Name() const { return name; }
  LogLevel Level() const override { return levelFunc(); }
  bool IsEnabled(LogLevel level) const override;
  void Write(LogLevel level, const LogEntry& entry) override;

 private:
  std::string name;
  LevelFunc levelFunc;
};

namespace LogManager {

// One logger a name; the first call fixes where its threshold comes from.
Logger& GetLogger(const std::string& name, Logger::LevelFunc level = nullptr);
LogLevel GlobalLevel();
// Holds until the application ends.
void SetGlobalLevel(LogLevel level);
LogLevel ResolveConfiguredLevel(const std::string& name);
// At start, on the main thread, so that other threads only read it.
void LoadConfig();

}  // namespace LogManager

// The logger of a plain thing is named after its class, that of a scene object after the object; one that is gone says
// nothing.
Logger& LogOf(const Thing& thing);
Logger& LogOf(const Ref<SceneObject>& object);

}  // namespace PellucorGames::Jorbitt
