/*
 * Splits the consent form into a view that reacts to the player and a component that writes its
 * texts. They do not call each other; they work on the same form through its text objects. The
 * text component starts by itself in OnCreated, while the view gets its button handler in
 * Initialize and loses it in OnDisabled.
 */
#pragma once
#include "engine/animation/Animator.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/consent/DataUsageConsentManager.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/ui/widgets/PaperRollController.hpp"

namespace PellucorGames::DataUsageConsentModule {

// The game's own consent form: thanks, two links and one button.
class DetailedConsentView : public ConsentPromptViewBase, public PointerTarget {
 public:
  void Initialize() override;
  void OnOkClick();
  // The closing animation ends with it.
  void OnClose() { NotifyPromptDismissed(); }
  void OpenPrivacyPolicy();
  void OpenTermsAndConditions();

  void OnPointerClick(PointerEvent& event) override;
  void OnValidate() override;
  void OnDisabled() override;

 private:
  Ref<Animator> popupAnimator;
  Ref<RichText> thanksForDownloadingText, consentText;
  Ref<Button> okButton;

  COMPONENT(DetailedConsentView, ConsentPromptViewBase)
};

// The paper may be missing; OpenPaperRoll then does nothing.
class DetailedConsentViewWithPaperRoll : public DetailedConsentView {
 public:
  void OpenPaperRoll();

 private:
  Ref<Core::UI::PaperRollController> _paperRoll;

  COMPONENT(DetailedConsentViewWithPaperRoll, DetailedConsentView)
};

// Fills the form's texts, before the localization module has started.
class DataConsentLocalizedView : public Component {
 public:
  void SetLanguage(const std::string& languageCode);
  // SetLanguage ends with this. Called alone, it changes the paragraph with the links but not the
  // thanks or the button.
  void SetConsentCheckText(const std::string& languageCode);

  void OnValidate() override;
  void OnCreated() override;

 private:
  // Empty if there is no such text.
  std::string TextOf(const std::string& key, const std::string& languageCode, bool isFormat = false) const;
  // The words of the link are also stored in part.
  std::string LinkOf(const std::string& key, const std::string& id, const std::string& languageCode,
                     std::string& part) const;
  std::string SafeFormat(const std::string& format, const List<Value>& values) const;

  Ref<GlimmetModule::BaseDataStore> _dataStore;
  Ref<RichText> _thanksForDownloadingText, _dataConsentCheckText, _confirmAndPlayText;
  bool speaksRtlLanguages = false;  // or English instead of them
  std::string _dataConsentCheckMainText, _dataConsentParagraph, _dataConsentParagraphNew;
  // The English words stand until LinkOf finds a translation.
  std::string _dataConsentCheckPpPart = "Privacy Policy", _dataConsentCheckTosPart = "Terms of Service";
  // Made in OnCreated; SetLanguage and SetConsentCheckText must not be called earlier.
  Ref<GlimmetModule::DataStoreLocalizeHelper> helper;

  COMPONENT(DataConsentLocalizedView, Component)
};

}  // namespace PellucorGames::DataUsageConsentModule
