#include "game/foundation/glimmet/TableLocalizeService.hpp"

#include <algorithm>

#include "engine/assets/Assets.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"
#include "game/foundation/glimmet/LanguageTables.hpp"

namespace PellucorGames::GlimmetModule {

namespace {

// Each level's texts stand beside it.
void AddLevelTexts() {
  static bool areThere = false;
  if (std::exchange(areThere, true)) return;
  for (auto& level : Assets::FoldersIn("Levels"))
    if (auto file = Assets::Find("Levels/" + level + "/Texts", {".txt"}); !file.empty())
      Guarded(file, [&] { LanguageTables::AddSideBySide(Files::Read(file)); });
}

// Before the first language is there nobody knows what is missing.
std::string LookUp(const std::string& key) {
  std::string text;
  if (Glimmet::TryGet(key, text) || LanguageTables::Find(key, text) || LanguageTables::HasCurrent()) return text;
  return key;
}

// For what the others lack.
void AddEnglish() {
  constexpr const char* Code = "en";
  if (auto file = LocalizationUtility::LocalLanguageFilePath(Code); !LanguageTables::Has(Code) && Files::Exists(file))
    Guarded(file, [&] { LanguageTables::Add(Code, Files::Read(file)); });
}

}  // namespace

FIELDS(GlimmetTableBridge)
FIELDS(BaseDataStore, Data)
FIELDS(RawDataStore, importPaths)

void TableLocalizeService::LoadData(const std::string& code) {
  auto configured = Glimmet::Config()->Md5Hashes.Get(code, ""),
       path = LocalizationUtility::PersistentLanguageFilePath(code);
  std::string recorded;
  bool isCopied = LocalizationUtility::TryGetHash(code, recorded) && recorded == configured && Files::Exists(path);
  if (!isCopied) isCopied = LocalizationUtility::TryImportLanguage(code, configured);
  // Free for the next switch also when this one failed.
  IsBusy = false;
  // Where nothing can be written the shipped file serves as well, and at last an old copy.
  std::string lines;
  bool isRead = false;
  for (auto& place : {isCopied ? path : "", LocalizationUtility::LocalLanguageFilePath(code), path})
    if (!isRead && Files::Exists(place)) isRead = Guarded(code, [&] { lines = Files::Read(place); });
  if (isRead) AddLanguage(code, lines);
  else if (LanguageTables::HasCurrent()) return;  // that one stays; at the start there is none yet
  AddLevelTexts();
  AddEnglish();
  LanguageTables::SetCurrent(code);
}

void TableLocalizeService::AddLanguage(const std::string& code, const std::string& lines) {
  if (!LanguageTables::Has(code)) LanguageTables::Add(code, lines);
}

List<std::string> TableLocalizeService::CheckLanguages() {
  List<std::string> mistakes;
  for (auto& locale : Glimmet::ActiveLocales()) {
    auto file = LocalizationUtility::LocalLanguageFilePath(locale.Code);
    if (Files::Exists(file)) LanguageTables::Add(locale.Code, Files::Read(file));
    else mistakes.push_back("the game offers " + locale.Name + ", but there is no " + file);
  }
  AddLevelTexts();
  LanguageTables::SetCurrent("en");
  LocalizedText::lookUp = LookUp;
  for (auto& gap : LanguageTables::Gaps()) mistakes.push_back(gap);
  return mistakes;
}

bool TableLocalizeService::TryGet(const std::string& key, std::string& text) {
  if (!LanguageTables::Find(key, text)) return false;
  if (LocalizationUtility::IsRtlLanguage(ActiveLanguage())) text = LocalizationUtility::Shape(ActiveLanguage(), text);
  return true;
}

void GlimmetTableBridge::Inject() {
  auto bridge = Instance();
  auto service = New<TableLocalizeService>();
  if (!Glimmet::TrySetService(*bridge, *service)) return;
  bridge->service = service;
  bridge->Initialize();
  // Only now: the start language is learnt through the module's readiness.
  LanguageTables::changed.Add(bridge, [] { Glimmet::InvokeLanguageChange(); });
  // Texts that are written into screens by their keys.
  LocalizedText::lookUp = LookUp;
  Glimmet::Subscribe(bridge, [](const std::string&) { LocalizedText::languageChanged.Raise(); });
}

List<std::string> BaseDataStore::KeyValuesFunction() const {
  List<std::string> keys;
  for (auto& [key, texts] : Data) keys.push_back(key);
  std::sort(keys.begin(), keys.end());
  return keys;
}

void RawDataStore::Import() {
  auto paths = Split(importPaths, ",");
  std::erase(paths, "");
  if (paths.empty()) return;
  Data.Clear();
  for (auto& path : paths) DataUtility::Parse(path, '\t', false, Data);
}

bool DataStoreLocalizeHelper::TryGet(const std::string& key, std::string& text) {
  std::string usedCode;
  return TryGet(ActiveLanguage(), key, text, usedCode);
}

bool DataStoreLocalizeHelper::TryGet(const std::string& code, const std::string& key, std::string& text,
                                     std::string& usedCode) {
  text.clear(), usedCode.clear();
  auto texts = DataStore ? DataStore->Data.Find(key) : nullptr;
  if (!texts) return false;
  for (auto& candidate : {code, Glimmet::Config()->DefaultLanguageCode()})
    if (auto found = texts->Find(candidate)) {
      usedCode = candidate;
      text = LocalizationUtility::IsRtlLanguage(candidate) ? LocalizationUtility::Shape(candidate, *found) : *found;
      return true;
    }
  return false;
}

bool DataStoreLocalizeHelper::TryGetFormatString(const std::string& code, const std::string& key, std::string& text,
                                                 std::string& usedCode) {
  if (!TryGet(code, key, text, usedCode)) return false;
  LocalizationUtility::FixFormattedNumeralsInRtl(usedCode, text);
  return true;
}

}  // namespace PellucorGames::GlimmetModule
