#pragma once
#include "engine/core/Table.hpp"

namespace PellucorGames::FaldrenModule {

// The providers.
namespace Services {
class AdmostRemoteConfigService;
class FirebaseRemoteConfigService;
}  // namespace Services

// Marks a field of a configuration asset as remotely set:
//   FIELDS(ShopConfig, (hintCost, Remote("Hint_Cost")), (levels, Remote()))
struct RemoteSettingAttribute {
  enum class Parser { None, JSON };

  std::string Name;                  // the remote key; empty: the field's name
  bool UseAsDefault = false;         // counts over an earlier default of the same key
  Parser ParserType = Parser::None;  // JSON: the record travels as text
};

inline RemoteSettingAttribute Remote(const char* name = "") {
  return {name, false, RemoteSettingAttribute::Parser::None};
}
inline RemoteSettingAttribute RemoteDefault(const char* name = "") {
  return {name, true, RemoteSettingAttribute::Parser::None};
}
inline RemoteSettingAttribute RemoteJson(const char* name = "") {
  return {name, false, RemoteSettingAttribute::Parser::JSON};
}

// Base of every remotely configured asset. The type names the provider that serves its keys.
template <class TProvider>
class RemoteConfigAsset : public Shared {
  COMPONENT(RemoteConfigAsset, Shared)
};
template <class TProvider>
void RemoteConfigAsset<TProvider>::Describe(Table& table) {
  MEMBERS()
}

}  // namespace PellucorGames::FaldrenModule
