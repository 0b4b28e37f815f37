#pragma once
#include "engine/ui/Widgets.hpp"
#include "game/foundation/glimmet/Glimmet.hpp"

namespace PellucorGames::GlimmetModule {

// Binds localization keys to what lies on a screen, and keeps it in the player's language.
class LocalizedViewBase : public Component {
 public:
  using TextCallback = std::function<void(bool init, const std::string& text)>;

  // Adds a key with its present text.
  void Set(const std::string& key, TextCallback callback);
  // Gives a token for Unsubscribe; 0 for an unknown key.
  int Subscribe(const std::string& key, TextCallback callback);
  void Unsubscribe(const std::string& key, int token);
  void Remove(const std::string& key);

  virtual void Initialize() = 0;
  virtual void OnFontChange(const SerializedFontData& font) = 0;
  virtual void OnLanguageChange();

  void OnValidate() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  ILocalizeHelper* Localizer() const { return Glimmet::Service; }
  std::string LoggerName() const override { return "Glimmet"; }
  // Whether Set subscribes to a key that is there already.
  virtual bool SubscribesExisting() const { return false; }
  // Whether an empty translation keeps the old text.
  virtual bool KeepsTextWhenEmpty() const { return false; }

  OrderedMap<std::string, std::shared_ptr<Subject<std::string>>> subjects;
  std::string activeLanguage;

 private:
  void CheckLanguageChange(const std::string& code);
  void CheckFontChange();

  bool isInitialized = false;
  std::string validationError, activeFontLanguage;
  OrderedMap<std::string, SerializedFontData> fontOverrides;  // by code

  COMPONENT(LocalizedViewBase, Component)
};

struct LocalizedItem {
  std::string Key;
  Ref<RichText> Value;
};

class EnhancedLocalizedView : public LocalizedViewBase {
 public:
  List<LocalizedItem> LocalizedTexts;

  void Initialize() override;  // once the module is ready
  void OnFontChange(const SerializedFontData& font) override;

 protected:
  bool SubscribesExisting() const override { return true; }
  bool KeepsTextWhenEmpty() const override { return true; }

  COMPONENT(EnhancedLocalizedView, LocalizedViewBase)
};

class LocalizedView : public LocalizedViewBase {
 public:
  void Initialize() override;
  void OnFontChange(const SerializedFontData& font) override;
  void MigrateToEnhancedLocalizedView();

 protected:
  OrderedMap<std::string, Ref<RichText>> localizedTexts;

  COMPONENT(LocalizedView, LocalizedViewBase)
};

// Also shows the pictures whose paths are the texts of their keys.
class LocalizedViewWithImage : public LocalizedView {
 public:
  void Initialize() override;

 private:
  OrderedMap<std::string, Ref<Image>> localizedImages;

  COMPONENT(LocalizedViewWithImage, LocalizedView)
};

}  // namespace PellucorGames::GlimmetModule

// The game's own kinds send their texts through its own right-to-left fix.
class GameLocalizedView : public PellucorGames::GlimmetModule::LocalizedViewBase {
 protected:
  using SerializedFontData = PellucorGames::GlimmetModule::SerializedFontData;

  std::string LoggerName() const override { return object->name; }
  void Show(const std::string& key, Ref<RichText> field);

  COMPONENT(GameLocalizedView, PellucorGames::GlimmetModule::LocalizedViewBase)
};

class AutoLocalizedView : public GameLocalizedView {
 public:
  List<PellucorGames::GlimmetModule::LocalizedItem> LocalizedTexts;
  Event<> OnLanguageChangeEvent;  // after every refresh

  // Binds what is new in the list, as each change of the language does.
  void Initialize() override;
  void ReInitialize() { Initialize(); }
  void OnFontChange(const SerializedFontData& font) override;
  void OnLanguageChange() override;

 protected:
  bool SubscribesExisting() const override { return true; }

 private:
  using Items = List<PellucorGames::GlimmetModule::LocalizedItem>;
  static bool Has(const Items& items, const std::string& key, const Ref<RichText>& field);

  Items bound;

  COMPONENT(AutoLocalizedView, GameLocalizedView)
};

class RtlLocalizedView : public GameLocalizedView {
 public:
  void Initialize() override;
  void OnFontChange(const SerializedFontData& font) override;

 private:
  OrderedMap<std::string, Ref<RichText>> localizedTexts;

  COMPONENT(RtlLocalizedView, GameLocalizedView)
};
