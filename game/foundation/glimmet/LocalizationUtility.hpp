#pragma once
#include "engine/data/Hash.hpp"
#include "engine/text/Text.hpp"
#include "game/foundation/glimmet/Language.hpp"

namespace PellucorGames::GlimmetModule {

namespace LocalizationUtility {

std::string FetchCurrentLanguage();
std::string GetSystemLanguage(bool& changed);
bool TryConvertLanguageCode(const std::string& code, const std::string& defaultCode, std::string& converted);
inline bool TryGetLanguageFromCode(const std::string& code, Language& language) {
  return LanguageInfo::FromCode(code, language);
}
inline const std::string& GetCode(Language language) { return LanguageInfo::CodeOf(language); }
std::string GetLanguageNameByCode(const std::string& code);
bool IsChinese();

bool IsRtlLanguage(const std::string& code);
bool IsRtlLanguage();  // the active one
inline bool IsRtlLanguage(Language language) { return IsRtlLanguage(LanguageInfo::CodeOf(language)); }
bool IsRtlText(const std::string& text);
// Letters joined and in display order, with the digits of the script.
std::string Shape(const std::string& code, const std::string& text);
// For a field that may be missing; an empty text leaves what was authored.
void FixRtlForRichText(const Ref<RichText>& field, const std::string& text);
// "{٠}" becomes "{0}" again, so that the text can be formatted.
void FixFormattedNumeralsInRtl(const std::string& code, std::string& text);
void FixFormattedNumeralsInRtl(std::string& text);

std::string PersistentFolder();
std::string LocalLanguageFilePath(const std::string& code);
std::string PersistentLanguageFilePath(const std::string& code);
// Copies the shipped file; its hash is recorded only when the copy is whole.
bool TryImportLanguage(const std::string& code, const std::string& hash);
bool TryGetHash(const std::string& code, std::string& hash);
void SetHash(const std::string& code, const std::string& hash);
void CheckRootDirectory();

}  // namespace LocalizationUtility

using TextTable = OrderedMap<std::string, OrderedMap<std::string, std::string>>;  // key, code, text

namespace DataUtility {
// Adds the rows of a sheet to the table.
void Parse(const std::string& path, char separator, bool onlyActiveLanguages, TextTable& table);
inline std::string Md5(const std::string& path) { return Md5OfFile(path); }
}  // namespace DataUtility

}  // namespace PellucorGames::GlimmetModule
