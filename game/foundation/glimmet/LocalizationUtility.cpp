/*
 * Decides which language to start with, converts device codes to those of active locales, prepares
 * right-to-left texts, and handles language files and sheets. The start language rests on two
 * preferences: the active language, and the device language as it was last converted. Conversion
 * and checks go by the locales of Glimmet's configuration, so that must be available first. File
 * paths are built from the code, the shipped copy lying in the read-only folder and the imported
 * one in the data folder.
 */
#include "game/foundation/glimmet/LocalizationUtility.hpp"

#include <algorithm>

#include "engine/app/AppInfo.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/text/RtlText.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/foundation/glimmet/Glimmet.hpp"

namespace PellucorGames::GlimmetModule {
namespace {

// These keys name values kept between runs. With a changed active-language key the stored choice
// is no longer found, and the next start counts as a first entry.
constexpr const char* ActiveLanguageKey = "PrefActiveLanguage";
constexpr const char* SystemLanguageKey = "PrefSystemLanguage";
constexpr const char* ImportedKey = "PlayerPrefsLangImported_";
// Codes are compared exactly, so a regional form such as "ar-EG" does not count as right-to-left.
const std::string rtlLanguages[] = {"ar", "he", "ur"};

// 0 to 9 for a digit of either Arabic script, else -1.
int ArabicDigit(char32_t c) {
  if (c >= 0x660 && c <= 0x669) return static_cast<int>(c - 0x660);
  return c >= 0x6F0 && c <= 0x6F9 ? static_cast<int>(c - 0x6F0) : -1;
}

}  // namespace

// A changed device language wins over the stored choice, but for one call: GetSystemLanguage
// records the new code as it reports the change. With "fr" stored and the device going from "en"
// to "de", this call returns "de", and the next one goes by the stored active language again.
std::string LocalizationUtility::FetchCurrentLanguage() {
  bool changed = false;
  auto system = GetSystemLanguage(changed), stored = Preferences::GetText(ActiveLanguageKey);
  auto& log = LogOf("Glimmet");
  if (!Preferences::Has(ActiveLanguageKey)) {
    log.InfoFormat("The first entry: Language is set to System Language {0}", system);
  } else if (changed) {
    log.InfoFormat("Language is set to new System Language {0}", system);
  } else if (Glimmet::Config()->GetLocale(stored)) {
    log.InfoFormat("Language is set to Cached Language {0}", stored);
    return stored;
  } else {
    log.ErrorFormat("Language is set to new System Language {0} because {1} is not present in locales.", system,
                    stored);
  }
  return system;
}

// Compares converted codes and not the raw ones, so a move between two device languages that both
// fall back to the default is no change. Nor is the first run, when nothing is stored yet.
std::string LocalizationUtility::GetSystemLanguage(bool& changed) {
  std::string code;
  TryConvertLanguageCode(AppInfo::facts.language, Glimmet::Config()->DefaultLanguageCode(), code);
  auto stored = Preferences::GetText(SystemLanguageKey);
  changed = !stored.empty() && stored != code;
  if (stored != code) Preferences::SetText(SystemLanguageKey, code);
  return code;
}

// Tries the code itself, then its folded form: "zh-hant" is followed by "zh-TW", any other code
// that starts with "zh" by "zh". Other codes are not shortened, so "de-at" does not lead to "de".
// On false, converted holds the default and can still be used.
bool LocalizationUtility::TryConvertLanguageCode(const std::string& code, const std::string& defaultCode,
                                                 std::string& converted) {
  auto config = Glimmet::Config();
  auto folded = code.starts_with("zh") ? std::string(code == "zh-hant" ? "zh-TW" : "zh") : code;
  for (auto& candidate : {code, folded})
    if (config->IsActive(candidate)) return converted = candidate, true;
  converted = defaultCode;
  return false;
}

std::string LocalizationUtility::GetLanguageNameByCode(const std::string& code) {
  auto locale = Glimmet::Config()->GetLocale(code);
  return locale ? locale->Name : "";
}

bool LocalizationUtility::IsChinese() { return Glimmet::ActiveLanguageCode.starts_with("zh-"); }

bool LocalizationUtility::IsRtlLanguage() { return IsRtlLanguage(Glimmet::ActiveLanguageCode); }
bool LocalizationUtility::IsRtlLanguage(const std::string& code) {
  return std::find(std::begin(rtlLanguages), std::end(rtlLanguages), code) != std::end(rtlLanguages);
}

bool LocalizationUtility::IsRtlText(const std::string& text) { return RtlText::ContainsRtl(text); }

// Hebrew is written with western digits.
std::string LocalizationUtility::Shape(const std::string& code, const std::string& text) {
  return RtlText::Shape(text, code != "he");
}

void LocalizationUtility::FixRtlForRichText(const Ref<RichText>& field, const std::string& text) {
  if (field && !text.empty()) Core::Utility::UtilityExtensions::CheckAndFixRTL(field, text);
}

void LocalizationUtility::FixFormattedNumeralsInRtl(std::string& text) {
  FixFormattedNumeralsInRtl(Glimmet::ActiveLanguageCode, text);
}
void LocalizationUtility::FixFormattedNumeralsInRtl(const std::string& code, std::string& text) {
  if (!IsRtlLanguage(code) || text.empty()) return;
  // Works on code points, since an Arabic digit takes several bytes in UTF-8 and could not be
  // replaced in place.
  auto codes = Decode(text);
  // The sum on the left avoids an underflow for texts shorter than two code points; a placeholder
  // needs at least three.
  for (size_t i = 0; i + 2 < codes.size(); ++i) {
    // Doubled braces are literal text for the formatter, so the digit in "{{٠}}" stays as it is.
    if (codes[i] != '{' || (i > 0 && codes[i - 1] == '{') || ArabicDigit(codes[i + 1]) < 0) continue;
    auto end = codes.find('}', i);
    // Without a closing brace from here on, no later placeholder can be complete either.
    if (end == std::u32string::npos) break;
    if (end + 1 < codes.size() && codes[end + 1] == '}') continue;
    codes[i + 1] = static_cast<char32_t>('0' + ArabicDigit(codes[i + 1]));
  }
  text = Encode(codes);
}

std::string LocalizationUtility::PersistentFolder() { return AppInfo::facts.dataFolder + "/Languages"; }
std::string LocalizationUtility::LocalLanguageFilePath(const std::string& code) {
  return AppInfo::facts.readOnlyFolder + "/Languages/" + Files::SafeName(code) + ".txt";
}
std::string LocalizationUtility::PersistentLanguageFilePath(const std::string& code) {
  return PersistentFolder() + "/" + Files::SafeName(code) + ".txt";
}
void LocalizationUtility::CheckRootDirectory() { Files::MakeFolder(PersistentFolder()); }

bool LocalizationUtility::TryImportLanguage(const std::string& code, const std::string& hash) {
  try {
    CheckRootDirectory();
    // The shipped file is read before Write is called, so if reading throws, an earlier copy is
    // not touched.
    Files::Write(PersistentLanguageFilePath(code), Files::Read(LocalLanguageFilePath(code)));
  } catch (const std::exception& fault) {
    LogOf("Glimmet").Error(fault.what());
    return false;
  }
  SetHash(code, hash);
  return true;
}

// An empty hash means that there is none, so storing an empty one makes the language count as not
// imported.
bool LocalizationUtility::TryGetHash(const std::string& code, std::string& hash) {
  hash = Preferences::GetText(ImportedKey + code);
  return !hash.empty();
}

void LocalizationUtility::SetHash(const std::string& code, const std::string& hash) {
  Preferences::SetText(ImportedKey + code, hash);
}

// Lines are tried as the title row until one names a known locale; rows after it are texts. With
// English (en) and French (fr) as locales, the titles "Key, English, Foo, French" give the columns
// "", "en", "", "fr", and the row "ok, OK, x, Bien" stores "OK" and "Bien" under "ok". With
// onlyActiveLanguages the title of an inactive language is logged as not valid and its column left
// out.
void DataUtility::Parse(const std::string& path, char separator, bool onlyActiveLanguages, TextTable& table) {
  auto config = Glimmet::Config();
  auto locales = onlyActiveLanguages ? config->ActiveLocales() : config->Locales;
  auto& log = LogOf("Glimmet");
  std::vector<std::string> columns;  // code by column, empty for one that has none
  bool isMapped = false;
  for (auto& line : Files::ReadLines(path)) {
    auto cells = Split(line, std::string(1, separator));
    if (!isMapped) {
      // Starts afresh for each line tried, so the columns always match the title row in the end.
      columns.assign(cells.size(), "");
      for (size_t i = 1; i < cells.size(); ++i) {
        auto locale = std::find_if(locales.begin(), locales.end(), [&](auto& l) { return l.Name == cells.data()[i]; });
        if (locale == locales.end()) log.ErrorFormat("{0} title is not a valid language.", cells.data()[i]);
        else if (std::find(columns.begin(), columns.end(), locale->Code) != columns.end())
          log.ErrorFormat("{0} title not unique.", cells.data()[i]);
        else columns[i] = locale->Code, isMapped = true;
      }
    } else if (table.Has(cells[0])) {
      // The first row of a key stays, also when it came from a sheet parsed earlier into the same
      // table.
      log.ErrorFormat("{0} key not unique.", cells[0]);
    } else {
      OrderedMap<std::string, std::string> texts;
      // A row may be shorter or longer than the title row; missing cells add no entry, and surplus
      // ones are ignored.
      for (size_t i = 1; i < std::min(cells.size(), columns.size()); ++i)
        if (!columns[i].empty()) texts.Set(columns[i], cells.data()[i]);
      table.Set(cells[0], texts);
    }
  }
}

}  // namespace PellucorGames::GlimmetModule
