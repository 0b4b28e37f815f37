/*
 * Ties text fields and images to localization keys and updates them when the language changes. The
 * base view keeps one subject per key, and a derived view fills these in Initialize. Once enabled,
 * a view follows Glimmet: a new code is stored, then the texts go through the subjects to their
 * callbacks, and last the font is set if it differs. The derived views differ in where their pairs
 * of key and field come from, in how they treat empty texts, and in which material they set.
 */
#include "game/foundation/glimmet/LocalizedViews.hpp"

#include <algorithm>

#include "engine/assets/Assets.hpp"
#include "engine/data/Format.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/foundation/glimmet/LocalizationUtility.hpp"

using namespace PellucorGames::GlimmetModule;

namespace PellucorGames::GlimmetModule {

RECORD(LocalizedItem, Key, Value)
FIELDS(LocalizedViewBase, fontOverrides)
FIELDS(EnhancedLocalizedView, LocalizedTexts)
FIELDS(LocalizedView, localizedTexts)
FIELDS(LocalizedViewWithImage, localizedImages)

void LocalizedViewBase::OnValidate() {
  auto config = Glimmet::Config();
  // Collected over all overrides, so that one pass shows every mistake; without any, the former
  // message is cleared.
  List<std::string> mistakes;
  if (config)
    for (auto& [code, font] : fontOverrides)
      if (auto mistake = config->CheckSpecialFont(code, font); !mistake.empty()) mistakes.push_back(mistake);
  validationError = Join(mistakes, "\n");
  if (!mistakes.empty()) LogOf(*this).Error(validationError);
}

// The keys are bound once, however often the view is enabled, and before subscribing, because a
// ready module calls the listener at once and that call goes through the subjects. The same call
// brings a view up to date that was disabled during a switch.
void LocalizedViewBase::OnEnabled() {
  if (!std::exchange(isInitialized, true)) Initialize();
  Glimmet::Subscribe(this, &LocalizedViewBase::CheckLanguageChange);
}

void LocalizedViewBase::OnDisabled() { Glimmet::Unsubscribe(this, &LocalizedViewBase::CheckLanguageChange); }

void LocalizedViewBase::CheckLanguageChange(const std::string& code) {
  if (code.empty()) return;
  // Must come before the two calls, which both read it.
  activeLanguage = code;
  OnLanguageChange();
  CheckFontChange();
}

// An override of the view comes first, then the special font of the module, then the default font,
// for which fontLanguage is empty. Going from "en" to "fr" with no special font for either gives
// empty twice, so the fields are not touched again.
void LocalizedViewBase::CheckFontChange() {
  if (activeLanguage.empty()) return LogOf(*this).Error("Active Language is null");
  SerializedFontData font;
  std::string fontLanguage = activeLanguage;
  if (auto own = fontOverrides.Find(activeLanguage)) font = *own;
  else if (!Glimmet::TryGetSpecialFontAsset(activeLanguage, font)) fontLanguage.clear();
  if (fontLanguage == activeFontLanguage) return;
  // Recorded before the font is checked, so an incomplete font is reported once and not on each
  // call for the same language.
  activeFontLanguage = fontLanguage;
  if (font.IsComplete()) OnFontChange(font);
  else LogOf(*this).Error("Font Asset or Material is null.");
}

// A new subject starts with the present text, or an empty one without a localizer. For a key that
// exists, the callback is dropped unless SubscribesExisting allows it.
void LocalizedViewBase::Set(const std::string& key, TextCallback callback) {
  if (subjects.Has(key)) {
    LogOf(*this).Warn(key + " already exists.");
    if (SubscribesExisting()) Subscribe(key, std::move(callback));
    return;
  }
  subjects.Set(key, std::make_shared<Subject<std::string>>(Localizer() ? Localizer()->Get(key, "") : ""));
  Subscribe(key, std::move(callback));
}

// Returns the token that Unsubscribe takes, or 0 if the key is unknown or the callback empty.
int LocalizedViewBase::Subscribe(const std::string& key, TextCallback callback) {
  auto subject = subjects.Find(key);
  if (!subject) LogOf(*this).Error(key + " does not exist.");
  return subject && callback ? (*subject)->Subscribe(this, std::move(callback)) : 0;
}

void LocalizedViewBase::Unsubscribe(const std::string& key, int token) {
  auto subject = subjects.Find(key);
  if (!subject) return LogOf(*this).Error(key + " does not exist.");
  (*subject)->Unsubscribe(token);
}

void LocalizedViewBase::Remove(const std::string& key) {
  if (!subjects.Remove(key)) LogOf(*this).Warn(key + " does not exist.");
}

void LocalizedViewBase::OnLanguageChange() {
  auto localizer = Localizer();
  if (!localizer) return;
  // The copy shares the subjects themselves, so values reach the real subscribers, and a key
  // removed during the loop still has a living subject.
  auto bound = subjects;  // a subscriber may add keys
  for (auto& [key, subject] : bound) {
    std::string text;
    // A key that the localizer does not know keeps its last text.
    if (!localizer->TryGet(key, text)) continue;
    if (text.empty() && KeepsTextWhenEmpty()) LogOf(*this).Warn(key + " localization is empty for " + activeLanguage);
    else subject->SetValue(text);
  }
}

namespace {

// The field may be missing, and an empty text leaves it as it was, so a subject that starts empty
// does not wipe the authored text.
template <class V>
void Bind(V& view, const std::string& key, Ref<RichText> field) {
  view.Set(key, [field](bool, const std::string& text) { LocalizationUtility::FixRtlForRichText(field, text); });
}

void SetFont(const Ref<RichText>& field, const SerializedFontData& font, bool isShared) {
  if (!field) return;
  field->font = font.FontAsset;
  (isShared ? field->sharedMaterial : field->material) = font.FontMaterial;
}

}  // namespace

void LocalizedView::Initialize() {
  for (auto& [key, field] : localizedTexts) Bind(*this, key, field);
}
void LocalizedView::OnFontChange(const SerializedFontData& font) {
  for (auto& [key, field] : localizedTexts) SetFont(field, font, true);
}

// Compares fields and not keys: a field already listed under another key is not added again, so a
// second run adds nothing. The list of this view stays as it is.
void LocalizedView::MigrateToEnhancedLocalizedView() {
  auto enhanced = object->Get<EnhancedLocalizedView>();
  if (!enhanced) enhanced = object->Add<EnhancedLocalizedView>();
  for (auto& [key, field] : localizedTexts) {
    bool isThere = std::any_of(enhanced->LocalizedTexts.begin(), enhanced->LocalizedTexts.end(),
                               [&](auto& item) { return item.Value == field; });
    if (field && !isThere) enhanced->LocalizedTexts.push_back({key, field});
  }
}

void LocalizedViewWithImage::Initialize() {
  LocalizedView::Initialize();
  for (auto& [key, image] : localizedImages)
    Set(key, [image](bool, const std::string& path) {
      if (auto sprite = path.empty() ? nullptr : Assets::Load<Sprite>(path); sprite && image) image->sprite = sprite;
    });
}

void EnhancedLocalizedView::Initialize() {
  Ref<EnhancedLocalizedView> self(this);
  // Binding waits for the module, which may be long after this call, hence the new check of self.
  // It is done whatever the result says.
  Glimmet::Instance().WhenReady([self](InitializationResult) {
    if (!self) return;
    for (auto& item : self->LocalizedTexts) Bind(*self, item.Key, item.Value);
  });
}
void EnhancedLocalizedView::OnFontChange(const SerializedFontData& font) {
  for (auto& item : LocalizedTexts) SetFont(item.Value, font, false);
}

}  // namespace PellucorGames::GlimmetModule

FIELDS(GameLocalizedView)
FIELDS(AutoLocalizedView, LocalizedTexts, OnLanguageChangeEvent)
FIELDS(RtlLocalizedView, localizedTexts)

void GameLocalizedView::Show(const std::string& key, Ref<RichText> field) {
  // Unlike Bind, this passes an empty text on to the field.
  Set(key, [field](bool, const std::string& text) {
    if (field) Core::Utility::UtilityExtensions::CheckAndFixRTL(field, text);
  });
}

bool AutoLocalizedView::Has(const Items& items, const std::string& key, const Ref<RichText>& field) {
  return std::any_of(items.begin(), items.end(), [&](auto& item) { return item.Key == key && item.Value == field; });
}

void AutoLocalizedView::Initialize() {
  // Runs again on every language change, so pairs already in bound are skipped to keep them from
  // being subscribed twice. The loop goes over a copy, which stays valid if a callback changes the
  // list.
  for (auto& item : Items(LocalizedTexts)) {
    if (Has(bound, item.Key, item.Value)) continue;
    bound.push_back(item);
    // What was taken from the list stays as it is.
    auto show = [this, key = item.Key, field = item.Value](bool, const std::string& text) {
      if (field && Has(LocalizedTexts, key, field)) Core::Utility::UtilityExtensions::CheckAndFixRTL(field, text);
    };
    // Several fields may share a key. Set would warn for the second one and might drop its
    // callback.
    if (subjects.Has(item.Key)) Subscribe(item.Key, show);
    else Set(item.Key, show);
  }
}
// Goes by the list and not by bound, so a pair taken from the list keeps its font too.
void AutoLocalizedView::OnFontChange(const SerializedFontData& font) {
  for (auto& item : LocalizedTexts) SetFont(item.Value, font, false);
}
void AutoLocalizedView::OnLanguageChange() {
  // Binds pairs added since the last change before the texts are sent out. The event comes last,
  // so its listeners find the new texts, though the font is set only afterwards.
  Initialize();
  LocalizedViewBase::OnLanguageChange();
  OnLanguageChangeEvent.Raise();
}

// Uses Show and not Bind, so empty texts are passed on here as well.
void RtlLocalizedView::Initialize() {
  for (auto& [key, field] : localizedTexts) Show(key, field);
}
void RtlLocalizedView::OnFontChange(const SerializedFontData& font) {
  for (auto& [key, field] : localizedTexts) SetFont(field, font, false);
}
