/*
 * Fills the marked fields of configuration objects with values from remote services, with a local
 * store as the fallback. PreInitialize and RegisterConfig pass each object to InitializeConfig,
 * which applies the stored values and adds the fields to settings. OnInitialize then starts the
 * services or, without a network, applies the store again. Once the last service has answered,
 * Sync fetches each setting from its provider into the store and, unless it is late, from there
 * into the field. Services have to be registered before OnInitialize, which fails if there are
 * none.
 */
#include "game/config/Faldren.hpp"

#include "engine/app/AppInfo.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Json.hpp"
#include "game/consent/DataUsageConsentManager.hpp"

namespace PellucorGames::FaldrenModule {

FIELDS(FaldrenConfig, defaultProvider, settingProviderMap, configList)

using Parser = RemoteSettingAttribute::Parser;
using DataUsageConsentModule::DataUsageConsentManager;

namespace {

constexpr const char* VersionKey = "___version___";

bool IsBlank(const std::string& text) { return Trim(text).empty(); }

// None for an empty text.
std::shared_ptr<void> ParseRecord(const Type& type, const std::string& text) {
  if (text.empty()) return nullptr;
  auto json = ParseJson(text);
  // A JSON null counts as no text, and the callers then leave the field as it is.
  if (json.is_null()) return nullptr;
  auto record = type.make();
  JsonReader().Read(json, type, record.get());
  return record;
}

}  // namespace

// Gives a field in the form the store keeps: an enum as int32_t, a JSON field as compact text,
// others as they are. With replace, dump puts a substitute for invalid UTF-8 instead of throwing.
Value FaldrenUtility::ExtractValue(const Thing& asset, const Member& field, Parser parser) {
  auto value = Read(asset, field);
  if (field.type->kind == Kind::Enum) return static_cast<int32_t>(field.type->number(value.Data()));
  if (parser == Parser::JSON)
    return ToJson(*field.type, value.Data()).dump(-1, ' ', false, Json::error_handler_t::replace);
  return value;
}

CrodleModule::Crodle& Faldren::Store() {
  static const auto store = CrodleModule::Crodle::Prefs("Faldren", nullptr, false);
  return *store;
}

void Faldren::PreInitialize() {
  // Stored values win over those built into the objects, so values kept by another app version are
  // cleared first; this has to happen before InitializeConfig reads the store.
  if (Store().Get<std::string>(VersionKey) != AppInfo::Version()) {
    Store().Clear();
    Store().Set(VersionKey, AppInfo::Version());
  }
  if (!Config()) return;
  for (auto& name : Config()->configList) {
    auto table = Table::Named(name);
    auto asset = table ? Assets::LoadThing(*table->info, "Config/" + name).As<Shared>() : nullptr;
    if (!asset) {
      LogOf("Faldren").Error("There is no configuration " + name);
      continue;
    }
    LogOf("Faldren").Info("Fetching remote values from " + name);
    // RegisterConfig may have brought in the object already; a second pass would list its settings
    // twice.
    if (configList.Contains(asset)) continue;
    configList.push_back(asset);
    Instance().InitializeConfig(asset);
  }
}

void Faldren::RegisterService(const std::string& name, IRemoteSettingsService& service) {
  if (Services.Has(name)) return LogOf("Faldren").Warn(name + " is already registered.");
  // Only the address is kept, so the service has to live as long as it is registered.
  Services.Set(name, &service);
  LogOf("Faldren").Debug(name + " is registered.");
}

void Faldren::RegisterConfig(Ref<Shared> asset) {
  if (!asset) return LogOf("Faldren").Error("You can't register a null object!");
  if (configList.Contains(asset)) return;
  configList.push_back(asset);
  Instance().InitializeConfig(asset);
}

void Faldren::InitializeConfig(Ref<Shared> asset) {
  for (auto& field : Fields(*asset)) {
    auto mark = field.Mark<RemoteSettingAttribute>();
    if (!mark) continue;
    Setting setting{asset, &field, mark, mark->Name.empty() ? field.name : mark->Name};
    // Runs before ExtractValue and may overwrite the field: with 5 in the object and 8 in the
    // store, the default noted below is 8.
    LoadOrCreateCache(setting);
    auto value = FaldrenUtility::ExtractValue(*asset, field, mark->ParserType);
    // If two fields share a key, the first one seen sets the default unless a later one is marked
    // UseAsDefault.
    if (mark->UseAsDefault || !DefaultRemoteVariables.Has(setting.key)) DefaultRemoteVariables.Set(setting.key, value);
    settings.push_back(setting);
    LogOf(*this).VerboseFormat("{0} ({1} - cache id: {2}) is waiting for configuration with default value: {3}",
                               setting.key, field.name, setting.key, value);
  }
}

void Faldren::LoadOrCreateCache(const Setting& setting) {
  auto& field = *setting.field;
  auto& asset = *setting.asset;
  auto present = [&] { return FaldrenUtility::ExtractValue(asset, field, setting.mark->ParserType); };
  // When the store doesn't know the key yet, the field's own value fills the store; afterwards the
  // store fills the field.
  if (!Store().Has(setting.key)) return Store().Set(setting.key, present());
  auto cached = Store().GetValue(setting.key);
  try {
    if (setting.mark->ParserType == Parser::JSON) {
      auto text = cached.IsAbsent() ? "" : cached.Get<std::string>();
      try {
        if (auto record = ParseRecord(*field.type, text))
          Write(asset, field, Value::FromData(*field.type, record.get()));
      } catch (const BadFormat& fault) {
        // Text that can't be parsed leaves both the field and the stored text as they were.
        LogOf("Faldren").Error(Format("Couldn't parse {0} ({1}): {2}", field.name, field.type->Name(), text), fault);
      }
      return;
    }
    // A stored enum of another type than int32_t is replaced by the field's present number before
    // it is written.
    if (field.type->kind == Kind::Enum && !cached.Is<int32_t>()) Store().Set(setting.key, cached = present());
    if (field.type->kind == Kind::Text && cached.IsAbsent()) cached = "";
    Write(asset, field, cached);
  } catch (const std::exception& fault) {
    LogOf("Faldren").Error("Re-adding " + setting.key + " to cache", fault);
    Store().Set(setting.key, present());
  }
}

CrodleModule::StoredValues Faldren::CachedVariables() { return Store().Values(); }

// Start.

void Faldren::SetReady(InitializationResult result, Jorbitt::FailureReason reason) {
  // Set first, so that the reason is in place when the callback runs.
  SetFailureReason(reason);
  setResult(result);
}

void Faldren::OnInitialize(ResultCallback report) {
  setResult = std::move(report);
  if (Services.Count() == 0)
    return SetReady(InitializationResult::FailedToInitialize, Jorbitt::FailureReason::NoService);
  if (Jorbitt::InternetConnectionManager::IsReachable())
    return After(DataUsageConsentManager::Instance(), [this] { InitializeServices(); });
  LogOf(*this).Error("No internet connection! Syncing with cached values");
  for (auto& setting : settings) SyncOffline(setting);
  Store().Save();
  WaitForNetwork();
}

void Faldren::InitializeServices() {
  answered = 0;
  for (int i = 0; i < Services.Count(); ++i) {
    auto& [name, service] = Services.At(i);
    service->Initialize();
    service->WhenReady([this, name](InitializationResult result) {
      // ++answered sits in the arguments of this log call, so the call can't be taken out without
      // moving the count. A failed service counts too: of three, the third answer ends the wait
      // whatever its status.
      LogOf(*this).InfoFormat("{0}Initialized service {1}/{2}: {3}; Status: {4}", LateInitialized() ? "Late" : "",
                              ++answered, Services.Count(), name, EnumName(result));
      if (answered == Services.Count()) AllServicesInitialized();
    });
  }
}

void Faldren::AllServicesInitialized() {
  for (auto& setting : settings) Sync(setting, LateInitialized());
  Store().Save();
  SetReady(InitializationResult::Initialized, Jorbitt::FailureReason::Unknown);
}

IRemoteSettingsService* Faldren::ProviderOf(const Setting& setting, std::string& name) {
  name = Config()->settingProviderMap.Get(setting.key, "");
  // The comma runs ErrorFormat for its log line and then yields the null that makes Sync skip the
  // setting.
  if (IsBlank(name)) return LogOf("Faldren").ErrorFormat("{0} doesn't have any provider", setting.key), nullptr;
  auto found = Services.Find(name);
  if (!found) return LogOf("Faldren").ErrorFormat("{0} has an invalid provider! ({1})", setting.key, name), nullptr;
  return *found;
}

// Values that come after an offline start wait in the cache for the next one: nobody expects a change in play.
void Faldren::Sync(const Setting& setting, bool isLate) {
  std::string name;
  auto provider = ProviderOf(setting, name);
  if (!provider) return;
  LogOf("Faldren").VerboseFormat(isLate ? "{0} cache value is synced by {1} [LATE INITIALIZE]" : "{0} is synced by {1}",
                                 setting.key, name);
  try {
    auto value = provider->GetValue(*setting.field->type, setting.key);
    // The next start reads enums back only from this type.
    if (value.Is<int64_t>() && setting.field->type->kind == Kind::Enum)
      value = static_cast<int32_t>(value.Get<int64_t>());
    // Stored before the field is written: if GetValue throws, the field gets the earlier stored
    // value below.
    Store().Set(setting.key, value);
  } catch (const std::exception& fault) {
    LogOf("Faldren").Error("Couldn't update cache for " + setting.key + " (" + setting.field->type->Name() + ")",
                           fault);
  }
  if (!isLate) SyncValue(setting, Store().GetValue(setting.key));
}

void Faldren::SyncOffline(const Setting& setting) {
  auto value = Store().GetValue(setting.key);
  SyncValue(setting, value);
  LogOf("Faldren").Verbose(setting.key + " is synced from cache: \"" + value.ToText() + "\"");
}

void Faldren::SyncValue(const Setting& setting, const Value& value) {
  auto& field = *setting.field;
  try {
    if (setting.mark->ParserType != Parser::JSON) return Write(*setting.asset, field, value);
    auto text = value.ToText();
    try {
      // An empty text or a JSON null gives no record and leaves the field alone. Faults are logged
      // and go no further, so one bad setting doesn't stop the loop over the others.
      if (auto record = ParseRecord(*field.type, text))
        Write(*setting.asset, field, Value::FromData(*field.type, record.get()));
    } catch (const BadFormat& fault) {
      LogOf("Faldren").Error(Format("Couldn't parse {0} ({1})->({2}): {3}", field.name,
                                    value.ExactType() ? value.ExactType()->Name() : "none", field.type->Name(), text),
                             fault);
    }
  } catch (const std::exception& fault) {
    LogOf("Faldren").Error("Couldn't set value to: " + field.name + " (" + field.type->Name() + ")", fault);
  }
}

void FaldrenDebugger::InitializeRequiredParameters() {
  ModuleDebugger::InitializeRequiredParameters();
  // The views are made from the services registered by now; each asks Ready() again when it is
  // evaluated.
  for (auto& [name, service] : Faldren::Services)
    AddRequiredView(name, [service = service] { return Value(service->Ready()); });
}

void FaldrenDebugger::InitializeOptionalParameters() {
  // Both buttons copy logAll, as the local one is gone by the time they are pressed.
  auto logAll = [](const CrodleModule::StoredValues& values) {
    for (auto& [key, value] : values) LogOf("Faldren").Debug(key + " = " + value.ToText());
  };
  AddOptionalButton("Log Default Variables", [logAll] { logAll(Faldren::Instance().DefaultRemoteVariables); });
  AddOptionalButton("Log Cached Variables", [logAll] { logAll(Faldren::CachedVariables()); });
}

}  // namespace PellucorGames::FaldrenModule
