/*
 * Gives each name one logger and passes on only the lines whose level clears both the global
 * threshold and the logger's own. Loggers are made on first use and are never removed, so
 * references to them stay valid. Thresholds are looked up at each write, under the registry's
 * lock, so a level set or a config loaded later also reaches loggers that already exist.
 */
#include "engine/core/Logger.hpp"

#include <map>
#include <memory>
#include <mutex>
#include <optional>

#include "engine/app/AppInfo.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/core/Table.hpp"
#include "engine/data/Format.hpp"

namespace engine {

struct LoggerSettings {
  LogLevel ConsoleLogLevel = LogLevel::Debug, FileLogLevel = LogLevel::Debug, ReportLogLevel = LogLevel::Debug;
};

class LoggerConfig : public Shared {
 public:
  LogLevel GlobalLogLevel = LogLevel::Debug;
  OrderedMap<std::string, LoggerSettings> Loggers;

  COMPONENT(LoggerConfig, Shared)
};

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
};

Registry& TheRegistry() {
  static auto& registry = *new Registry;
  return registry;
}

Severity SeverityOf(LogLevel level) {
  return level >= LogLevel::Error ? Severity::Error : level == LogLevel::Warn ? Severity::Warning : Severity::Info;
}

// With the lock held.
LogLevel GlobalLevelLocked() {
  auto& registry = TheRegistry();
  // A level set by code wins over the config, and without either it is Debug.
  if (registry.globalLevel) return *registry.globalLevel;
  return registry.config ? registry.config->GlobalLogLevel : LogLevel::Debug;
}

}  // namespace

Logger::Logger(std::string name, LevelFunc level)
    : name(std::move(name)), levelFunc(level ? std::move(level) : LevelFunc(&LogManager::GlobalLevel)) {}

bool Logger::IsEnabled(LogLevel level) const {
  // Both calls may take the registry's lock, which is not recursive, so no caller may hold it.
  return Allows(LogManager::GlobalLevel(), level) && Allows(Level(), level);
}

void Logger::Write(LogLevel level, std::string_view message, const Ref<Thing>& context) {
  if (IsEnabled(level)) WriteText(level, message, "]", context);
}

void Logger::Write(LogLevel level, std::string_view message, const std::exception& fault) {
  if (!IsEnabled(level)) return;
  WriteText(level, message, "]", nullptr);
  // The fault becomes a second line with its bare text. Marked as a fault, it is printed once
  // however often it repeats, while the message above it prints each time.
  Log::Write({SeverityOf(level), name, fault.what(), "", true});
}

// Does not test the level: the Format methods do so first, which also spares them packing the
// values.
void Logger::WriteFormatted(LogLevel level, std::string_view format, const List<Value>& values) {
  std::string text(format);
  // A text that does not fit its values is written as it is.
  try {
    text = FormatValues(format, values);
  } catch (const std::exception&) {
  }
  WriteText(level, text, "] ", nullptr);
}

void Logger::WriteText(LogLevel level, std::string_view message, const char* end, const Ref<Thing>& context) {
  std::string text = level == LogLevel::Fatal ? "[!] " : "";
  text += message;
  // Marks where the telling part ends, before the identifier is added. A fatal "Lost" becomes "[!]
  // Lost", so shown is 8 and TextOf leaves out the rest, though the stored text keeps it.
  size_t shown = text.size();
  text += "\n[" + AppInfo::Identifier() + end;
  Log::Write({SeverityOf(level), name, text, context ? context->LogName() : "", false, shown});
}

Logger& LogOf(const Thing& thing) { return LogManager::GetLogger(thing.LoggerName()); }
Logger& LogOf(const Ref<Thing>& thing) {
  // Stands in for a null reference, so callers can log without testing it first.
  static auto& silent = *new Logger("", LogLevel::Off);
  return thing ? LogOf(*thing) : silent;
}
Logger& LogOf(const std::string& name) { return LogManager::GetLogger(name); }

Logger& LogManager::GetLogger(const std::string& name, Logger::LevelFunc level) {
  auto& registry = TheRegistry();
  std::lock_guard guard(registry.lock);
  auto& logger = registry.loggers[name];
  if (!logger) {
    // Captures the name, not a level, so each check asks the config anew. A level function given
    // for a name that already has a logger is ignored.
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
  auto& config = TheRegistry().config;
  auto settings = config ? config->Loggers.Find(name) : nullptr;
  // A logger without settings of its own follows the global level. GlobalLevel would lock a second
  // time here and hang.
  return settings ? settings->ConsoleLogLevel : GlobalLevelLocked();
}

void LogManager::LoadConfig() {
  // Reading it may itself write lines.
  auto config = Assets::Load<LoggerConfig>("Config/LoggerConfig");
  // Taken only after loading, since a line written meanwhile needs this same lock to find its
  // level.
  std::lock_guard guard(TheRegistry().lock);
  TheRegistry().config = config;
}

}  // namespace engine
