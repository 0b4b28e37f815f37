/*
 * Puts the game's language questions to Glimmet and adds number styles and a list of withheld
 * languages. A language change arrives at OnLanguage, which stores the matching culture and then
 * tells the listeners. Formatting with arguments goes through the plain lookup first and then uses
 * that culture. The remote config delivers the withheld codes, which are left out of the language
 * list and refused by TrySetLanguage.
 */
#include "game/ui/LocalizationManager.hpp"

#include "engine/app/AppInfo.hpp"
#include "engine/data/Format.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/glimmet/LocalizationUtility.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"

namespace Core::Managers {

using namespace PellucorGames::GlimmetModule;

FIELDS(LocalizationManager)

namespace {

// How numbers that players read are grouped and parted.
Culture CultureOf(const std::string& code) {
  // Codes are compared whole: "pt" is found here, while "pt-BR" would get the default culture.
  for (auto dotted : {"de", "es", "tr", "it", "nl", "pt", "id", "da", "el", "hr", "ro", "sr", "vi"})
    if (code == dotted) return {".", ","};
  for (auto blank : {"fr", "ru", "uk", "pl", "sv", "no", "fi", "hu"})
    if (code == blank) return {"\u00A0", ","};
  return {};
}

}  // namespace

bool LocalizationManager::IsReady() { return Glimmet::Instance().Ready(); }
void LocalizationManager::AwaitResult(ResultCallback callback) { Glimmet::Instance().WhenReady(std::move(callback)); }
const std::string& LocalizationManager::ActiveLanguageCode() { return Glimmet::ActiveLanguageCode; }
bool LocalizationManager::IsRtl(const std::string& code) { return LocalizationUtility::IsRtlLanguage(code); }

void LocalizationManager::Initialize(IBaseManagerService*) {
  // Subscribed before the table service is put in, so a change raised while that happens is heard
  // too.
  Glimmet::Subscribe(this, &LocalizationManager::OnLanguage);
  if (!Glimmet::Service) GlimmetTableBridge::Inject();
  // Sets the culture for the language found at start, even if no change is ever raised.
  WhenReady([](InitializationResult) { OnLanguage(); });
  RemoteConfigManager::Instance()->WhenReady([self = Ref<LocalizationManager>(this)](InitializationResult) {
    if (auto config = RemoteConfigManager::AdmostConfig(); config && self)
      self->SetDiscardedCodes(config->languageDiscardList);
  });
}

void LocalizationManager::OnLanguage() {
  // The culture comes first because listeners may format numbers as soon as they are told.
  ActiveCulture = CultureOf(ActiveLanguageCode());
  OnLanguageChange.RaiseGuarded();
}

bool LocalizationManager::IsEnglish() {
  // Until a language is active its code is empty, and the device facts answer instead.
  return ActiveLanguageCode().empty() ? AppInfo::facts.language == "en" : ActiveLanguageCode() == "en";
}

bool LocalizationManager::TrySetLanguage(const std::string& code) {
  if (discardedCodes.Contains(code)) {
    LogOf(object).Error("Can't set language to " + code + ", in discard list.");
    return false;
  }
  Glimmet::ChangeLanguageByCode(code);
  return true;
}

OrderedMap<std::string, std::string> LocalizationManager::GetLanguageList() const {
  OrderedMap<std::string, std::string> languages;
  for (auto& locale : Glimmet::ActiveLocales())
    if (discardedCodes.Contains(locale.Code)) LogOf(object).Debug("Discarding language: " + locale.NativeName);
    else languages.Set(locale.Code, locale.NativeName);
  return languages;
}

void LocalizationManager::SetDiscardedCodes(const std::string& codes) {
  // The new list replaces the old one: "de,fr" withholds these two, whatever was withheld before.
  discardedCodes = SplitEntries(codes, ",");
  // The switch passes through TrySetLanguage, so a default that is itself withheld is refused and
  // the language stays.
  if (discardedCodes.Contains(ActiveLanguageCode())) TrySetLanguage(Glimmet::Config()->DefaultLanguageCode());
}

std::string LocalizationManager::Get(const std::string& key, const std::string& fallback) {
  return Glimmet::Service ? Glimmet::Service->Get(key, fallback) : fallback;
}

bool LocalizationManager::TryGet(const std::string& key, std::string& text) { return Glimmet::TryGet(key, text); }

std::string LocalizationManager::GetFormatted(const std::string& key, const std::string& fallbackPattern) {
  auto pattern = Get(key, fallbackPattern);
  // The fallback already has numbered places such as "{0}", so it skips the steps for
  // translations.
  if (pattern == fallbackPattern) return pattern;
  LocalizationUtility::FixFormattedNumeralsInRtl(pattern);
  int number = 0;
  // Turns "{x} / {x}" into "{0} / {1}". The search goes on from the replaced place, where "{0}" no
  // longer matches.
  for (size_t place = 0; (place = pattern.find("{x}", place)) != std::string::npos;)
    pattern.replace(place, 3, "{" + std::to_string(number++) + "}");
  return pattern;
}

std::string LocalizationManager::GetFormatted(const std::string& key, const std::string& fallbackPattern,
                                              const List<Value>& arguments) const {
  try {
    return FormatValues(GetFormatted(key, fallbackPattern), arguments, ActiveCulture);
  } catch (const std::exception& fault) {
    LogOf(object).Error(fault.what());
    // A translation whose pattern can't be formatted costs only itself. This call is outside the
    // try, so the fallback pattern must fit the arguments.
    return FormatValues(fallbackPattern, arguments, ActiveCulture);
  }
}

}  // namespace Core::Managers
