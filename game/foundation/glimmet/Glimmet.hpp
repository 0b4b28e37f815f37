#pragma once
#include "engine/text/Text.hpp"
#include "game/foundation/Module.hpp"
#include "game/foundation/glimmet/Language.hpp"

namespace PellucorGames::GlimmetModule {

using Jorbitt::InitializationResult;
using Jorbitt::ResultCallback;

struct SerializedFontData {
  Ref<Font> FontAsset;
  Ref<Material> FontMaterial;
  bool IsComplete() const { return FontAsset && FontMaterial; }
};

class GlimmetConfig : public Jorbitt::OfflineModuleConfig {
 public:
  List<Locale> Locales;
  OrderedMap<std::string, bool> ActiveLocaleSettings;  // by English name
  std::string validationError;
  OrderedMap<std::string, SerializedFontData> SpecialFonts;  // by code
  SerializedFontData DefaultFont;
  OrderedMap<std::string, std::string> Md5Hashes;  // of the shipped files, by code
  Language DefaultLanguage = Language::English;

  const std::string& DefaultLanguageCode() const { return LanguageInfo::CodeOf(DefaultLanguage); }
  // The first of that code or name; none if there is none.
  const Locale* GetLocale(const std::string& code) const;
  const Locale* GetLocaleByName(const std::string& name) const;
  List<Locale> ActiveLocales() const;
  bool IsActive(const std::string& code) const;
  void AddLocale(const Locale& locale);
  bool RemoveLocale(const Locale& locale);
  // Empty if the font can be used for the language.
  std::string CheckSpecialFont(const std::string& code, const SerializedFontData& font) const;

  void OnValidate() override;

 private:
  void RebuildSettings();

  COMPONENT(GlimmetConfig, Jorbitt::OfflineModuleConfig)
};

// A source of localized texts.
struct ILocalizeHelper {
  virtual ~ILocalizeHelper() = default;
  virtual const std::string& ActiveLanguage() const = 0;
  virtual void InitializeDefault() = 0;
  virtual void Change(const std::string& code) = 0;
  virtual void ChangeBySystemLanguage(const std::string& deviceLanguage) = 0;
  virtual std::string Get(const std::string& key, const std::string& fallback) = 0;
  virtual std::string GetFormatted(const std::string& key, const std::string& fallback,
                                   const List<Value>& arguments) = 0;
  virtual bool TryGet(const std::string& key, std::string& text) = 0;
};

// The module's single text source.
struct ILocalizeService : virtual ILocalizeHelper {
  // After every switch: the service tells of the change once its texts are in place.
  virtual void InvokeLanguageChangeWhenReady() = 0;
  virtual std::string ServiceName() const = 0;
};

// Adds itself to those that follow the active language, and must live for the whole run.
class BaseLocalizeHelper : public Shared, public virtual ILocalizeHelper {
 public:
  BaseLocalizeHelper();

  const std::string& ActiveLanguage() const override { return activeLanguage; }
  void InitializeDefault() override;
  void Change(const std::string& code) override;
  void ChangeBySystemLanguage(const std::string& deviceLanguage) override { Change(deviceLanguage); }
  std::string Get(const std::string& key, const std::string& fallback) override;
  std::string GetFormatted(const std::string& key, const std::string& fallback, const List<Value>& arguments) override;

 protected:
  // Clears the busy flag when the texts are in place, or cannot be.
  virtual void LoadData(const std::string& code) = 0;
  virtual void UnloadData() {}
  bool TryGetFormatted(const std::string& key, std::string& pattern, const std::string& fallback);

  bool isInitialized = false, IsBusy = false;

 private:
  void SetActiveLanguage(const std::string& code);

  std::string activeLanguage, targetLanguage;
};

class GlimmetDebugger;

// The game's language and its texts.
class Glimmet : public Jorbitt::Module<Glimmet, GlimmetConfig, GlimmetDebugger> {
 public:
  // Only the debug page: the registered service starts the module.
  static void Inject();
  // Registers the one service. When its owner is ready, the module starts.
  static bool TrySetService(Jorbitt::IAsyncInitialize& owner, ILocalizeService& service);

  static bool TryGet(const std::string& key, std::string& text);
  static std::string Get(const std::string& key, const std::string& fallback);
  static void Set(Ref<RichText> field, const std::string& key, const std::string& fallback);
  static std::string GetFormatted(const std::string& key, const std::string& argument, const std::string& fallback);
  static std::string GetFormatted(const std::string& key, const std::string& first, const std::string& second,
                                  const std::string& fallback);
  static std::string GetFormatted(const std::string& key, const std::string& first, const std::string& second,
                                  const std::string& third, const std::string& fallback);

  static inline std::string ActiveLanguageCode;
  static inline List<Language> DiscardedLanguages;
  static inline ILocalizeService* Service = nullptr;  // lives for the whole run
  static inline Event<const std::string&> OnLanguageChange;

  // Without the asset the coded defaults.
  static Ref<GlimmetConfig> Config() {
    static const auto plain = New<GlimmetConfig>();
    auto config = Module::Config();
    return config ? config : plain;
  }
  static List<Locale> ActiveLocales() { return Config()->ActiveLocales(); }
  static bool ChangeLanguageByCode(const std::string& code);
  static bool ChangeLanguage(Language language) { return ChangeLanguageByCode(LanguageInfo::CodeOf(language)); }
  static void SetDiscardedLanguages(const std::string& codes);
  static OrderedMap<Language, std::string> GetActiveLanguages();

  // A listener is called at once when the module is ready.
  template <class O, class F>
  static void Subscribe(O owner, F listener) {
    if (Instance().Ready()) {
      Event<const std::string&> now;
      now.Add(owner, listener);
      now.Raise(ActiveLanguageCode);
    }
    OnLanguageChange.Add(owner, listener);
  }
  template <class O, class F>
  static void Unsubscribe(O owner, F listener) {
    OnLanguageChange.Remove(owner, listener);
  }
  // The switch, and its announcement.
  static void InvokeLanguageChange(const std::string& code);
  static void InvokeLanguageChange() { OnLanguageChange.RaiseGuarded(ActiveLanguageCode); }
  // The default font when there is no special one.
  static bool TryGetSpecialFontAsset(const std::string& code, SerializedFontData& font);

 protected:
  void OnInitialize(ResultCallback setResult) override;

 private:
  static std::string Formatted(const std::string& key, const List<Value>& arguments, const std::string& fallback);
  friend class BaseLocalizeHelper;
  static List<Ref<BaseLocalizeHelper>>& Helpers();
};

class GlimmetDebugger : public Jorbitt::ModuleDebugger<GlimmetDebugger, Glimmet, GlimmetConfig> {
 protected:
  void InitializeRequiredParameters() override;
};

}  // namespace PellucorGames::GlimmetModule
