/*
 * Runs the consent form: one component answers the button and the links, another fills in the
 * texts for a language. The two meet in the link ids, since the consent text is built with the
 * same constants that a click is later compared with. The answer is given at the click on the
 * button, while the dismissal is reported by OnClose, once the closing animation is over.
 */
#include "game/ui/popups/ConsentPopup.hpp"

#include "engine/app/AppInfo.hpp"
#include "game/consent/PrivacyPolicy.hpp"
#include "game/foundation/glimmet/LocalizationUtility.hpp"

namespace PellucorGames::DataUsageConsentModule {

FIELDS(DetailedConsentView, popupAnimator, thanksForDownloadingText, consentText, okButton, OnClose, OpenPrivacyPolicy,
       OpenTermsAndConditions)
FIELDS(DetailedConsentViewWithPaperRoll, _paperRoll, OpenPaperRoll)
FIELDS(DataConsentLocalizedView, _dataStore, _thanksForDownloadingText, _dataConsentCheckText, _confirmAndPlayText,
       speaksRtlLanguages)

using GlimmetModule::LocalizationUtility::FixRtlForRichText;
using PrivacyPolicyModule::PrivacyPolicy;

namespace {

// {0} becomes the id that OnPointerClick compares, {1} the words that the player sees.
constexpr const char *HIGHLIGHT_FORMAT = "<link=\"{0}\"><color=#00C000><b>{1}</b></color></link>",
                     *PrivacyLink = "privacy", *TermsLink = "terms";

}  // namespace

void DetailedConsentView::Initialize() {
  // A broken text must not cost the button.
  if (auto& thanks = thanksForDownloadingText)
    Guarded("thanks for downloading", [&] { thanks->text = Format(thanks->text, AppInfo::facts.product); });
  // OnDisabled removes the handler by the same object and method, so both places must name the
  // same one.
  okButton->click.Add(this, &DetailedConsentView::OnOkClick);
}

void DetailedConsentView::OnOkClick() {
  // The answer is given before the animation starts, so it does not depend on the animation
  // reaching its end.
  DataUsageConsentManager::SetUserConsent(UserResponse::Yes);
  popupAnimator->SetBool("close", true);
}

void DetailedConsentView::OpenPrivacyPolicy() { PrivacyPolicy::DisplayPrivacyPolicy(); }
void DetailedConsentView::OpenTermsAndConditions() { PrivacyPolicy::DisplayTermsAndConditions(); }

void DetailedConsentView::OnPointerClick(PointerEvent& event) {
  // A click that hits neither of the two ids does nothing.
  auto link = consentText->LinkAt(event.position);
  if (link == PrivacyLink) OpenPrivacyPolicy();
  else if (link == TermsLink) OpenTermsAndConditions();
}

// A missing title only warns, because Initialize can skip it; the form cannot do its work without
// the other three.
void DetailedConsentView::OnValidate() {
  if (!thanksForDownloadingText)
    LogOf("ConsentPopup").Warn("thanksForDownloadingText is null, is there a missing reference?", object);
  if (!consentText) LogOf("ConsentPopup").Error("consentText cannot be null.", object);
  if (!okButton) LogOf("ConsentPopup").Error("okButton; 'Confirm Button' cannot be null.", object);
  if (!popupAnimator) LogOf("ConsentPopup").Error("popupAnimator component is missing.", object);
}

void DetailedConsentView::OnDisabled() {
  if (okButton) okButton->click.Remove(this, &DetailedConsentView::OnOkClick);
}

void DetailedConsentViewWithPaperRoll::OpenPaperRoll() {
  if (_paperRoll) _paperRoll->Open();
}

void DataConsentLocalizedView::OnValidate() {
  auto& log = LogOf("DataUsageConsentManager");
  if (!_dataStore) log.Fatal("_dataStore is needed for localization, cannot be null.");
  if (!_thanksForDownloadingText) log.Warn("_thanksForDownloadingText is null.");
  if (!_confirmAndPlayText) log.Warn("_confirmAndPlayText is null.");
  if (!_dataConsentCheckText) log.Fatal("_dataConsentCheckText is needed for localization, cannot be null.");
}

void DataConsentLocalizedView::OnCreated() {
  // The helper has to be ready before SetLanguage below, as every text is looked up through it.
  helper = New<GlimmetModule::DataStoreLocalizeHelper>(_dataStore);
  helper->InitializeDefault();
  // A language fixed in the config wins; the current one is asked for only if that is empty.
  auto language = DataUsageConsentManager::Config()->FixedLanguageCode;
  if (language.empty()) language = GlimmetModule::LocalizationUtility::FetchCurrentLanguage();
  // This covers a fixed language too, so an RTL code in the config also ends as "en" unless
  // speaksRtlLanguages is set.
  if (!speaksRtlLanguages && GlimmetModule::LocalizationUtility::IsRtlLanguage(language)) {
    LogOf("DataUsageConsentManager")
        .Warn("Language has been reverted back to English, RTL Languages are not compatible.");
    language = "en";
  }
  SetLanguage(language);
}

std::string DataConsentLocalizedView::TextOf(const std::string& key, const std::string& languageCode,
                                             bool isFormat) const {
  std::string text, usedCode;
  if (isFormat) helper->TryGetFormatString(languageCode, key, text, usedCode);
  else helper->TryGet(languageCode, key, text, usedCode);
  return text;
}

void DataConsentLocalizedView::SetLanguage(const std::string& code) {
  auto thanks = TextOf("ThanksForDownloading", code, true);
  FixRtlForRichText(_thanksForDownloadingText, SafeFormat(thanks, {AppInfo::facts.product}));
  bool isNative = DataUsageConsentManager::Config()->UseNativeTexts;
  FixRtlForRichText(_confirmAndPlayText, TextOf(isNative ? "OK" : "ConfirmAndPlay", code));
  SetConsentCheckText(code);
}

std::string DataConsentLocalizedView::LinkOf(const std::string& key, const std::string& id, const std::string& code,
                                             std::string& part) const {
  auto text = TextOf(key, code);
  // Without a text the link is left out as an empty string, and part keeps the words it had
  // before.
  if (text.empty()) return "";
  part = text;
  return Format(HIGHLIGHT_FORMAT, id, part);
}

// A format that cannot be filled comes back as it is, placeholders included, so that the form
// still has something to show.
std::string DataConsentLocalizedView::SafeFormat(const std::string& format, const List<Value>& values) const {
  try {
    return FormatValues(format, values);
  } catch (const BadFormat& fault) {
    LogOf("DataUsageConsentManager").Fatal("Format error in: " + _dataConsentCheckMainText, fault);
    return format;
  }
}

void DataConsentLocalizedView::SetConsentCheckText(const std::string& code) {
  _dataConsentCheckMainText = TextOf("DataConsentCheck", code, true);
  _dataConsentParagraph = TextOf("DataConsentParagraph", code, true);
  // Both links are made first, because they go into the paragraph as ready values.
  auto privacy = LinkOf("DataConsentCheckPP", PrivacyLink, code, _dataConsentCheckPpPart);
  auto terms = LinkOf("DataConsentCheckToS", TermsLink, code, _dataConsentCheckTosPart);
  auto config = DataUsageConsentManager::Config();
  std::string text;
  if (config->UseNativeTexts) {
    _dataConsentParagraphNew = TextOf("NativeConsentParagraph", code, true);
    // The native paragraph has its own numbering: {0} is the product, {1} the privacy link, {2}
    // the terms link.
    if (!_dataConsentParagraphNew.empty())
      text = SafeFormat(_dataConsentParagraphNew, {AppInfo::facts.product, privacy, terms});
  } else {
    // The two texts are joined before they are filled, so they share one numbering: {0} is the
    // privacy link, {1} the terms link, {2} the company and {3} the age.
    text = SafeFormat(_dataConsentParagraph + "\n\n" + _dataConsentCheckMainText,
                      {privacy, terms, AppInfo::facts.company, config->AgeRestriction});
  }
  FixRtlForRichText(_dataConsentCheckText, text);
}

}  // namespace PellucorGames::DataUsageConsentModule
