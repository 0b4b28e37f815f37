/*
 * Keeps a tester's overrides of remote values in a store on the device and writes them into the
 * loaded configurations. The registry is read from the store once and then lives in memory, where
 * callers edit it through a reference and call Save. Applying is a separate step: OverrideConfigs
 * matches overrides to configurations by type name and sets the fields by name.
 */
#include "game/debug/Orvane.hpp"

#include "game/config/Faldren.hpp"

namespace PellucorGames::OrvaneModule {

using CrodleModule::Crodle;
using CrodleModule::CrodleError;
using FaldrenModule::Faldren;
using FaldrenModule::RemoteSettingAttribute;

FIELDS(OrvaneConfig, SetOverrideImmediately, RemoteOverrides)

namespace Models {
RECORD(RemoteAddress, ConfigName, FieldName, Prioritize)
RECORD(RemoteConfigOverride, ConfigName, FieldName, Value)
RECORD(DebugRegistry, FaldrenOverrides)
}  // namespace Models

void Orvane::OnInitialize(Jorbitt::ResultCallback setResult) {
  Registry();
  setResult(Jorbitt::InitializationResult::Initialized);
}

Crodle& Orvane::Store() {
  static const auto store = Crodle::Prefs(
      DefaultCrodleID,
      [](CrodleError error) { LogOf("Orvane").Error("Error loading orvane crodle: " + EnumName(error)); }, false);
  return *store;
}

Models::DebugRegistry& Orvane::Registry() {
  // Loaded at the first call, from wherever it comes; later calls see the copy in memory,
  // including edits not yet saved.
  if (!_registry) _registry = Store().Get<Models::DebugRegistry>(InventoryKey);
  return *_registry;
}

void Orvane::Write() {
  Store().Set(InventoryKey, Registry());
  Store().Save();
}
void Orvane::Save() {
  Write();
  LogOf("Orvane").Debug("Crodle saved.");
}
void Orvane::ResetRegistry() {
  // Set before Write, which then finds a registry in memory and stores the empty one instead of
  // loading the old.
  _registry = Models::DebugRegistry();
  Write();
  LogOf("Orvane").Debug("Crodle resetted.");
}

namespace {

bool IsSingleValue(const Member& field) {
  auto kind = field.type->kind;
  // The same four kinds that Override takes from a given value; the two have to change together.
  return kind == Kind::Float || kind == Kind::Int32 || kind == Kind::Text || kind == Kind::Bool;
}

void Override(Thing& config, const Models::RemoteConfigOverride& wanted) {
  auto field = Table::Of(typeid(config))->Find(wanted.FieldName);
  if (!field || field->role != Role::Field)
    return LogOf("Orvane").Error(wanted.FieldName + " of " + wanted.ConfigName + " does not exist.");
  auto& given = wanted.Value;
  bool isKnown = given.Is<std::string>() || given.Is<int>() || given.Is<float>() || given.Is<bool>();
  auto value = isKnown ? given : Value::FromData(*field->type, field->type->make().get());  // else the type's default
  // The types must match exactly, with no conversion: an int for a float field is logged as an
  // error and the field keeps its value.
  if (value.ExactType() != field->type)
    return LogOf("Orvane").ErrorFormat("{0} of {1} cannot be {2}: it has another type.", wanted.FieldName,
                                       wanted.ConfigName, given);
  Write(config, *field, value);
  LogOf("Orvane").WarnFormat("RemoteConfig {0} of {1} is overriden to be {2}", wanted.FieldName, wanted.ConfigName,
                             value);
}

}  // namespace

List<Models::RemoteAddress> OrvaneUtility::GetAllRemoteConfigs() {
  List<Models::RemoteAddress> all;
  for (auto& config : Faldren::ConfigList())
    for (auto& field : Fields(*config))
      if (field.role == Role::Field && field.Mark<RemoteSettingAttribute>() && IsSingleValue(field))
        all.push_back({config->TypeName(), field.name});
  return all;
}

void OrvaneUtility::OverrideConfigs(const List<Models::RemoteConfigOverride>& overrides) {
  // An override whose configuration isn't in the list is passed over without a word. If two name
  // the same field, the later one holds.
  for (auto& config : Faldren::ConfigList())
    for (auto& one : overrides)
      if (one.ConfigName == config->TypeName()) Override(*config, one);
}

}  // namespace PellucorGames::OrvaneModule
