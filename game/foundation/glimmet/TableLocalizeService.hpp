#pragma once
#include "game/foundation/Singletons.hpp"
#include "game/foundation/glimmet/Glimmet.hpp"
#include "game/foundation/glimmet/LocalizationUtility.hpp"

namespace PellucorGames::GlimmetModule {

// The game's texts: one file a language, copied once into the data folder.
class TableLocalizeService : public BaseLocalizeHelper, public ILocalizeService {
 public:
  bool TryGet(const std::string& key, std::string& text) override;
  void InvokeLanguageChangeWhenReady() override {}  // the tables tell of each change themselves
  std::string ServiceName() const override { return "TableLocalizeService"; }

  // A language that was added in this run is not read again.
  void AddLanguage(const std::string& code, const std::string& lines);

  // Reads all languages, so that the texts which assets name are checked with them, and gives what some lack.
  static List<std::string> CheckLanguages();

 protected:
  void LoadData(const std::string& code) override;
};

// Owns the service, and starts the module with it before the first scene.
class GlimmetTableBridge : public Jorbitt::AsyncSingletonBehaviour<GlimmetTableBridge> {
 public:
  static void Inject();

 protected:
  void OnInitialize(ResultCallback setResult) override { setResult(InitializationResult::Initialized); }

 private:
  Ref<TableLocalizeService> service;

  COMPONENT(GlimmetTableBridge, Jorbitt::AsyncSingletonBehaviour<GlimmetTableBridge>)
};

// Texts kept in a configuration asset.
class BaseDataStore : public Shared {
 public:
  TextTable Data;
  // Sorted, as a pick list.
  List<std::string> KeyValuesFunction() const;

  COMPONENT(BaseDataStore, Shared)
};

// Filled from sheets.
class RawDataStore : public BaseDataStore {
 public:
  std::string importPaths;  // with commas between them
  void Import();
  void Delete() { Data.Clear(); }

  COMPONENT(RawDataStore, BaseDataStore)
};

class DataStoreLocalizeHelper : public BaseLocalizeHelper {
 public:
  explicit DataStoreLocalizeHelper(Ref<BaseDataStore> store) : DataStore(std::move(store)) {}

  Ref<BaseDataStore> DataStore;

  bool TryGet(const std::string& key, std::string& text) override;
  // In the asked language, else in the default one.
  bool TryGet(const std::string& code, const std::string& key, std::string& text, std::string& usedCode);
  bool TryGetFormatString(const std::string& code, const std::string& key, std::string& text, std::string& usedCode);

 protected:
  void LoadData(const std::string&) override { IsBusy = false; }
};

}  // namespace PellucorGames::GlimmetModule
