#pragma once
#include "engine/data/Format.hpp"
#include "engine/text/RtlText.hpp"
#include "engine/text/Text.hpp"
#include "game/foundation/Singletons.hpp"

namespace Core::Managers {

// The game's languages and texts, as screens and levels ask for them.
class LocalizationManager : public SingletonWrapper<LocalizationManager> {
 public:
  void Initialize(IBaseManagerService* managerService) override;
  static bool IsReady();

  static inline Event<> OnLanguageChange;
  static inline Culture ActiveCulture;

  static const std::string& ActiveLanguageCode();
  static bool IsEnglish();
  static bool IsChinese() { return ActiveLanguageCode().starts_with("zh-"); }
  static bool IsRtlLanguage() { return IsRtl(ActiveLanguageCode()); }
  static bool IsRtl(const std::string& code);
  // False for a language that the game must not offer.
  bool TrySetLanguage(const std::string& code);
  // Native names by code, in the order of the settings screen.
  OrderedMap<std::string, std::string> GetLanguageList() const;
  void SetDiscardedCodes(const std::string& codes);

  static std::string Get(const std::string& key, const std::string& fallback);
  static bool TryGet(const std::string& key, std::string& text);
  // Translations mark their places with "{x}"; each stands for the next value.
  static std::string GetFormatted(const std::string& key, const std::string& fallbackPattern);
  std::string GetFormatted(const std::string& key, const std::string& fallbackPattern,
                           const List<Value>& arguments) const;
  std::string LocalizedDayText(int day) const { return GetFormatted("Day_X", "Day {0}", {day}); }
  std::string LocalizedLevelText(const std::string& level) const {
    return GetFormatted("Level_X", "Level {0}", {level});
  }
  std::string LocalizedChapterText(int chapter) const { return GetFormatted("Chapter_X", "Chapter {0}", {chapter}); }
  std::string LocalizedUnlockText(int level) const {
    return GetFormatted("UnlockAt_X", "Unlocks at Level {0}", {level});
  }
  // Who reads from right to left finds the number on the left.
  static std::string Numbered(const std::string& title, int number) {
    return Format(IsRtlLanguage() ? "{1} {0}" : "{0} {1}", title, number);
  }
  // For a right-to-left text that comes from no table.
  static std::string FixRtl(const std::string& text) {
    return RtlText::ContainsRtl(text) ? RtlText::Shape(text) : text;
  }
  static Ref<Font> GetFontDefault() { return Font::Default(); }

 protected:
  void AwaitResult(ResultCallback callback) override;

 private:
  static void OnLanguage();

  List<std::string> discardedCodes;

  COMPONENT(LocalizationManager, SingletonWrapper<LocalizationManager>)
};

}  // namespace Core::Managers
