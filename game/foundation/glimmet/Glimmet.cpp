/*
 * Chooses the game's language and hands out translated texts, with a fallback from the caller
 * where a key has none. GlimmetConfig knows the locales and which are active; the default language
 * is switched on whenever the config validates. A single service, set through TrySetService,
 * supplies the texts, and the module initializes once that service's owner is ready. A language
 * change runs from ChangeLanguageByCode through InvokeLanguageChange, which updates
 * ActiveLanguageCode, then the registered helpers, then the service. Each helper stores the choice
 * and loads its own data.
 */
#include "game/foundation/glimmet/Glimmet.hpp"

#include "engine/app/AppInfo.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Preferences.hpp"
#include "game/foundation/glimmet/LocalizationUtility.hpp"

namespace PellucorGames::GlimmetModule {

RECORD(SerializedFontData, FontAsset, FontMaterial)
FIELDS(GlimmetConfig, Locales, ActiveLocaleSettings, SpecialFonts, DefaultFont, Md5Hashes, DefaultLanguage)

namespace {

constexpr const char* ActiveLanguageKey = "PrefActiveLanguage";
// Its presence means that the first-start cleanup in OnInitialize has been done.
constexpr const char* FirstStartKey = "PlayerPrefsFirstLangInitialization";
constexpr const char* NotActive = "Selected Language {0} is not among active locales, resetting to default {1}.";

}  // namespace

const Locale* GlimmetConfig::GetLocale(const std::string& code) const {
  // Points into Locales, so the result is valid only while that list is unchanged. The first match
  // wins, and null means there is none.
  for (auto& locale : Locales)
    if (locale.Code == code) return &locale;
  return nullptr;
}

const Locale* GlimmetConfig::GetLocaleByName(const std::string& name) const {
  for (auto& locale : Locales)
    if (locale.Name == name) return &locale;
  return nullptr;
}

List<Locale> GlimmetConfig::ActiveLocales() const {
  List<Locale> active;
  for (auto& locale : Locales)
    if (ActiveLocaleSettings.Get(locale.Name, false)) active.push_back(locale);
  return active;
}

bool GlimmetConfig::IsActive(const std::string& code) const {
  // The switches are kept by name while callers ask by code, so the locale links the two. A locale
  // without a switch counts as inactive.
  for (auto& locale : Locales)
    if (locale.Code == code && ActiveLocaleSettings.Get(locale.Name, false)) return true;
  return false;
}

void GlimmetConfig::AddLocale(const Locale& locale) {
  // Adds only a switch, turned off, and leaves Locales alone. A switch that exists keeps its
  // state.
  if (!ActiveLocaleSettings.Has(locale.Name)) ActiveLocaleSettings.Set(locale.Name, false);
}

bool GlimmetConfig::RemoveLocale(const Locale& locale) { return ActiveLocaleSettings.Remove(locale.Name); }

// Returns the first mistake as text, or an empty string for a usable entry. The default language
// may have no special font, since DefaultFont serves it.
std::string GlimmetConfig::CheckSpecialFont(const std::string& code, const SerializedFontData& font) const {
  auto locale = GetLocale(code);
  if (!locale || !ActiveLocaleSettings.Has(locale->Name))
    return "SpecialFont Key '" + code + "' is not present in ActiveLocale Keys";
  if (code == DefaultLanguageCode()) return "SpecialFont Key '" + code + "' is the same as the Default Language.";
  if (!font.IsComplete()) return "NullReferenceException: '" + code + "' input has null font data.";
  return {};
}

void GlimmetConfig::OnValidate() {
  List<std::string> mistakes;
  for (auto& [code, font] : SpecialFonts)
    if (auto mistake = CheckSpecialFont(code, font); !mistake.empty()) mistakes.push_back(mistake);
  validationError = Join(mistakes, "\n");
  // The default language is looked up only if the fonts had no mistakes, so that message never
  // hides theirs. Any error ends the method before RebuildSettings, which relies on the default
  // locale being there.
  if (mistakes.empty() && !GetLocale(DefaultLanguageCode())) validationError = "Default Language Does Not Exist!";
  if (!validationError.empty()) return LogOf(*this).Error(validationError);
  RebuildSettings();
}

// One switch for each locale, in the order of the list; old ones keep their position.
void GlimmetConfig::RebuildSettings() {
  OrderedMap<std::string, bool> rebuilt;
  for (auto& locale : Locales) {
    if (locale.Name.empty())
      LogOf(*this).Error("Locales contain null element, this is not allowed, consider removing them manually.");
    else if (rebuilt.Has(locale.Name))
      LogOf(*this).ErrorFormat("{0} has already been added, there are duplicate elements inside locales.", locale.Name);
    else rebuilt.Set(locale.Name, ActiveLocaleSettings.Get(locale.Name, false));
  }
  ActiveLocaleSettings = rebuilt;
  // The pointer is not null here, because OnValidate has just found this locale.
  auto& name = GetLocale(DefaultLanguageCode())->Name;
  if (ActiveLocaleSettings.Get(name, false)) return;
  LogOf(*this).Warn("Default Language Set to Active.");
  ActiveLocaleSettings.Set(name, true);
}

// Registers the helper on construction, so a later language change reaches it without further
// setup.
BaseLocalizeHelper::BaseLocalizeHelper() { Glimmet::Helpers().push_back(this); }

void BaseLocalizeHelper::InitializeDefault() {
  // The stored choice comes first; the language reported by the device counts only where none is
  // stored.
  targetLanguage = Preferences::GetText(ActiveLanguageKey, AppInfo::facts.language);
  Change(targetLanguage);
}

void BaseLocalizeHelper::SetActiveLanguage(const std::string& code) {
  // Compares before storing, so setting the same language again writes nothing.
  if (activeLanguage != code) Preferences::SetText(ActiveLanguageKey, code);
  activeLanguage = code;
}

// Falls back to the default language if the wanted one is not active, then stores the code and
// starts loading. A call for the language already in use does nothing, and neither does one made
// while IsBusy is set. This method sets IsBusy but does not clear it.
void BaseLocalizeHelper::Change(const std::string& wanted) {
  isInitialized = true;
  auto config = Glimmet::Config();
  auto code = wanted;
  if (!config->IsActive(code)) {
    LogOf("Glimmet").WarnFormat(NotActive, code, config->DefaultLanguageCode());
    code = config->DefaultLanguageCode();
  }
  if (code == activeLanguage || IsBusy) return;
  IsBusy = true;
  targetLanguage = code;
  SetActiveLanguage(code);
  LoadData(targetLanguage);
}

std::string BaseLocalizeHelper::Get(const std::string& key, const std::string& fallback) {
  std::string text;
  return TryGet(key, text) ? text : fallback;
}

// Always fills the pattern, with the fallback if need be; the result tells which of the two it is.
bool BaseLocalizeHelper::TryGetFormatted(const std::string& key, std::string& pattern, const std::string& fallback) {
  bool isFound = TryGet(key, pattern);
  if (!isFound) pattern = fallback;
  // The numerals are fixed for the language the text is really in: the active one for a found
  // text, the default one for a fallback.
  LocalizationUtility::FixFormattedNumeralsInRtl(
      isFound ? Glimmet::ActiveLanguageCode : Glimmet::Config()->DefaultLanguageCode(), pattern);
  return isFound;
}

std::string BaseLocalizeHelper::GetFormatted(const std::string& key, const std::string& fallback,
                                             const List<Value>& arguments) {
  std::string pattern;
  TryGetFormatted(key, pattern, fallback);
  // A translation may have placeholders that do not match the arguments. Then the fallback is
  // formatted with them, and if that throws too, it is returned as it stands.
  try {
    return FormatValues(pattern, arguments);
  } catch (const std::exception& fault) {
    LogOf("Glimmet").Error("Error occured on GetFormatted", fault);
  }
  // A fallback that does not fit its arguments either is still better than nothing.
  try {
    return FormatValues(fallback, arguments);
  } catch (const std::exception&) {
    return fallback;
  }
}

List<Ref<BaseLocalizeHelper>>& Glimmet::Helpers() {
  // Built on first use, so helpers constructed before main can register in any order. It is never
  // deleted, so it also outlasts them at exit.
  static auto& helpers = *new List<Ref<BaseLocalizeHelper>>;
  return helpers;
}

void Glimmet::Inject() { Instance().InitializeDebugger(); }

// Accepts the first service and refuses later ones. Only its address is kept, so the service must
// outlive its use here. The module starts when the owner reports success; after a failed report
// nothing is started from here.
bool Glimmet::TrySetService(Jorbitt::IAsyncInitialize& owner, ILocalizeService& service) {
  if (Service) {
    LogOf("Glimmet").Error("Service already set for Localization Module!");
    return false;
  }
  Service = &service;
  LogOf("Glimmet").DebugFormat("{0} is registered as sole service", service.ServiceName());
  owner.WhenReady([](InitializationResult result) {
    if (result == InitializationResult::Initialized) Instance().Initialize();
  });
  return true;
}

void Glimmet::OnInitialize(ResultCallback setResult) {
  if (Ready())
    return LogOf(*this).ErrorFormat("Already been initialized with {0}", Service ? Service->ServiceName() : "");
  if (!Service) {
    LogOf(*this).Error("No service assigned.");
    SetFailureReason(Jorbitt::FailureReason::NoService);
    return setResult(InitializationResult::FailedToInitialize);
  }
  // On the first start the language folder is deleted and set up afresh. The key set afterwards
  // keeps later starts from throwing away what has been saved there since.
  if (!Preferences::Has(FirstStartKey)) {
    Guarded("languages", [] {
      Files::Delete(LocalizationUtility::PersistentFolder());
      LocalizationUtility::CheckRootDirectory();
    });
    Preferences::SetInt(FirstStartKey, 1);
  }
  // Done before the result is reported, so those who wait for the module find the language already
  // chosen.
  ChangeLanguageByCode(LocalizationUtility::FetchCurrentLanguage());
  setResult(InitializationResult::Initialized);
}

bool Glimmet::TryGet(const std::string& key, std::string& text) {
  // Cleared first, so a failed lookup without a service leaves no old text behind.
  text.clear();
  return Service && Service->TryGet(key, text);
}

std::string Glimmet::Get(const std::string& key, const std::string& fallback) {
  std::string text;
  return TryGet(key, text) ? text : fallback;
}

void Glimmet::Set(Ref<RichText> field, const std::string& key, const std::string& fallback) {
  LocalizationUtility::FixRtlForRichText(field, Get(key, fallback));
}

std::string Glimmet::Formatted(const std::string& key, const List<Value>& arguments, const std::string& fallback) {
  // Without a service the fallback comes back as it is, its placeholders unfilled.
  return Service ? Service->GetFormatted(key, fallback, arguments) : fallback;
}
std::string Glimmet::GetFormatted(const std::string& key, const std::string& argument, const std::string& fallback) {
  return Formatted(key, {argument}, fallback);
}
std::string Glimmet::GetFormatted(const std::string& key, const std::string& first, const std::string& second,
                                  const std::string& fallback) {
  return Formatted(key, {first, second}, fallback);
}
std::string Glimmet::GetFormatted(const std::string& key, const std::string& first, const std::string& second,
                                  const std::string& third, const std::string& fallback) {
  return Formatted(key, {first, second, third}, fallback);
}

bool Glimmet::ChangeLanguageByCode(const std::string& code) {
  if (!Config()->GetLocale(code)) {
    LogOf("Glimmet").Error("Cannot find a " + code + " in existing locales.");
    return false;
  }
  InvokeLanguageChange(code);
  // True means only that the code has a locale; the change may still have ended at the default
  // language or altered nothing.
  return true;
}

void Glimmet::InvokeLanguageChange(const std::string& wanted) {
  auto config = Config();
  auto code = wanted;
  if (!config->IsActive(code)) {
    LogOf("Glimmet").WarnFormat(NotActive, code, EnumName(config->DefaultLanguage));
    code = config->DefaultLanguageCode();
  }
  Language language;
  // Nothing happens if the language is already active, if its code is unknown to LanguageInfo, or
  // if it has been discarded. This is checked after the fallback, so an inactive language asked
  // for while the default is active also ends here.
  if (code == ActiveLanguageCode || !LanguageInfo::FromCode(code, language) || DiscardedLanguages.Contains(language))
    return;
  ActiveLanguageCode = code;
  // Walks over a copy, because a helper constructed during a change adds itself to the list and
  // could invalidate the loop.
  for (auto& helper : List<Ref<BaseLocalizeHelper>>(Helpers())) helper->Change(ActiveLanguageCode);
  if (Service) Service->InvokeLanguageChangeWhenReady();
}

// Replaces the earlier selection. For "de,,fr" the empty piece is dropped and two codes remain;
// codes that LanguageInfo does not know are skipped. The default language is refused, so there is
// always one to fall back on.
void Glimmet::SetDiscardedLanguages(const std::string& codes) {
  auto pieces = Split(codes, ",");
  std::erase(pieces, "");
  DiscardedLanguages.clear();
  for (auto& piece : pieces) {
    Language language;
    if (!LanguageInfo::FromCode(piece, language)) continue;
    if (language == Config()->DefaultLanguage) LogOf("Glimmet").Error("Default language cannot be discarded.");
    else DiscardedLanguages.push_back(language);
  }
  // Comes after the list is filled: if the player's present language has just been discarded, the
  // game moves to the default.
  if (pieces.Contains(ActiveLanguageCode)) ChangeLanguage(Config()->DefaultLanguage);
}

OrderedMap<Language, std::string> Glimmet::GetActiveLanguages() {
  OrderedMap<Language, std::string> languages;
  for (auto& locale : ActiveLocales()) {
    Language language;
    // A locale whose code has no Language value cannot be a key here and is left out.
    if (!LanguageInfo::FromCode(locale.Code, language)) continue;
    if (DiscardedLanguages.Contains(language))
      LogOf("Glimmet").DebugFormat("Discarding language: {0}", locale.NativeName);
    else languages.Set(language, locale.NativeName);
  }
  return languages;
}

bool Glimmet::TryGetSpecialFontAsset(const std::string& code, SerializedFontData& font) {
  auto special = Config()->SpecialFonts.Find(code);
  // The font is filled in either case, so callers can use it without checking the result, which
  // only tells whether it is a special one.
  font = special ? *special : Config()->DefaultFont;
  return special;
}

void GlimmetDebugger::InitializeRequiredParameters() {
  ModulePage::InitializeRequiredParameters();
  List<std::string> names;
  for (auto& locale : Glimmet::ActiveLocales()) names.push_back(locale.Name);
  AddRequiredChoice(
      "Active Language", names,
      [] { return Value(LocalizationUtility::GetLanguageNameByCode(Glimmet::ActiveLanguageCode)); },
      [](const Value& name) {
        // The choice shows names while the change needs a code, so the name is looked up again; an
        // unknown name changes nothing.
        if (auto locale = Glimmet::Config()->GetLocaleByName(name.Get<std::string>()))
          Glimmet::ChangeLanguageByCode(locale->Code);
      });
}

}  // namespace PellucorGames::GlimmetModule
