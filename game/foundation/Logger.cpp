/*
 * Hands out named loggers, decides which lines pass and writes those to the engine's log. A line
 * has to pass both the global threshold and the logger's own, which by default is looked up in the
 * configuration under the logger's name. Loggers, levels and configuration share one registry
 * behind one lock. The lock is not recursive, so code that holds it must use the helpers that
 * expect it held.
 */
#include "game/foundation/Logger.hpp"

#include <map>
#include <memory>
#include <mutex>
#include <optional>

#include "engine/app/AppInfo.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/MainThread.hpp"

namespace PellucorGames::Jorbitt {

ENUMERATION(LogLevel, Verbose, Debug, Info, Warn, Error, Fatal, Off)
RECORD(LoggerSettings, ConsoleLogLevel, FileLogLevel, ReportLogLevel)
FIELDS(LoggerConfig, GlobalLogLevel, Loggers)

namespace {

// Lines are also written from other threads.
struct Registry {
  std::mutex lock;
  std::map<std::string, std::unique_ptr<Logger>> loggers;
  std::optional<LogLevel> globalLevel;
  Ref<LoggerConfig> config;
  bool isLoaded = false;
};

Registry& TheRegistry() {
  // Never deleted, so that lines written while the program shuts down still find it.
  static auto& registry = *new Registry;
  return registry;
}

// With the lock held.
LoggerConfig* Config() {
  auto& registry = TheRegistry();
  // Another thread that comes first gets no configuration and leaves the flag unset, so the main
  // thread can still load it later. A missing asset sets the flag too and is not looked for again.
  if (!registry.isLoaded && MainThread::IsCurrent()) {
    registry.config = Assets::Load<LoggerConfig>("Config/LoggerConfig");
    registry.isLoaded = true;
  }
  return registry.config.Get();
}

LogLevel GlobalLevelLocked() {
  auto& registry = TheRegistry();
  // A level set by code beats the configured one, and without either it is Debug.
  if (registry.globalLevel) return *registry.globalLevel;
  auto config = Config();
  return config ? config->GlobalLogLevel : LogLevel::Debug;
}

}  // namespace

Logger::Logger(std::string name, LevelFunc level)
    : name(std::move(name)), levelFunc(level ? std::move(level) : LevelFunc(&LogManager::GlobalLevel)) {}

bool Logger::IsEnabled(LogLevel level) const {
  // With Warn as the global level and Debug as its own, a logger drops Info. The two lookups take
  // the lock one after the other, never nested.
  return Allows(LogManager::GlobalLevel(), level) && Allows(Level(), level);
}

void Logger::Write(LogLevel level, const LogEntry& entry) {
  if (!IsEnabled(level)) return;
  std::string text = level == LogLevel::Fatal ? "[!] " : "";
  text += entry.message;
  // Measured before the identifier is added, so it covers the message and its mark alone.
  size_t shown = text.size();
  text += "\n[" + AppInfo::Identifier() + (entry.isFormatted ? "] " : "]");
  // Verbose, Debug and Info all go out as Info, and Fatal goes out as Error, told apart by the
  // "[!] " mark.
  auto severity = level >= LogLevel::Error  ? Severity::Error
                  : level == LogLevel::Warn ? Severity::Warning
                                            : Severity::Info;
  std::string object;
  if (auto place = entry.context.As<SceneObject>()) object = place->name;
  else if (auto component = entry.context.As<Component>()) object = component->object->name;
  Log::Write({severity, name, text, object, false, shown});
  if (entry.exception) Log::Write({severity, name, entry.exception->what(), object, true});
}

void ILog::WriteFormatted(LogLevel level, const Ref<Thing>& context, std::string_view format,
                          const List<Value>& values) {
  std::string text(format);
  // A text that does not fit its values is written as it is.
  try {
    text = FormatValues(format, values);
  } catch (const std::exception&) {
  }
  Write(level, {text, nullptr, context, true});
}

Logger& LogManager::GetLogger(const std::string& name, Logger::LevelFunc level) {
  auto& registry = TheRegistry();
  std::lock_guard guard(registry.lock);
  // A new name gets an empty slot, filled below. The map owns each logger through a pointer and
  // none is removed, so the returned reference stays valid.
  auto& logger = registry.loggers[name];
  if (!logger) {
    // Called on each check, not here, since it takes the lock itself. Levels therefore follow a
    // configuration that is loaded later.
    if (!level) level = [name] { return ResolveConfiguredLevel(name); };
    logger = std::make_unique<Logger>(name, std::move(level));
  }
  return *logger;
}

LogLevel LogManager::GlobalLevel() {
  std::lock_guard guard(TheRegistry().lock);
  return GlobalLevelLocked();
}

void LogManager::SetGlobalLevel(LogLevel level) {
  std::lock_guard guard(TheRegistry().lock);
  TheRegistry().globalLevel = level;
}

LogLevel LogManager::ResolveConfiguredLevel(const std::string& name) {
  std::lock_guard guard(TheRegistry().lock);
  auto config = Config();
  auto settings = config ? config->Loggers.Find(name) : nullptr;
  // The lock is already held; GlobalLevel would try to take it a second time.
  return settings ? settings->ConsoleLogLevel : GlobalLevelLocked();
}

void LogManager::LoadConfig() {
  std::lock_guard guard(TheRegistry().lock);
  Config();
}

Logger& LogOf(const Thing& thing) { return LogManager::GetLogger(thing.TypeName()); }
Logger& LogOf(const Ref<SceneObject>& object) {
  static auto& silent = *new Logger("", LogLevel::Off);
  return object ? LogManager::GetLogger(object->name) : silent;
}

}  // namespace PellucorGames::Jorbitt
