/*
 * Builds a row for each language the LocalizationManager lists and switches the game to the one
 * the player taps. A row raises its code, SetLanguage passes it to the manager, and if that
 * accepts it MarkSelected repaints the rows. Open subscribes to the header's back button and Close
 * unsubscribes, both under TypeName(), so the two must stay a pair.
 */
#include "game/features/settings/LanguageController.hpp"

#include <unicode/uchar.h>

#include "engine/text/RtlText.hpp"
#include "game/foundation/glimmet/LocalizationUtility.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

FIELDS(LanguageItemControls, languageText, tickImage, itemButton)
FIELDS(LanguageView, exitButton, scrollView, scrollContent, languageScrollItem, footerPaddingArea)
FIELDS(LanguageController)

using Managers::LocalizationManager;

namespace {

// Chosen is a green, about 42, 172, 6 in steps of 255; Other is black.
constexpr Color Chosen{0.16470589f, 0.6745098f, 0.023529412f, 1}, Other{0, 0, 0, 1};

// Works on whole code points, not bytes, so a first letter of several bytes survives: "čeština"
// becomes "Čeština". Letters of scripts without capitals stay as they are, and an empty name stays
// empty.
std::string WithCapital(const std::string& name) {
  auto letters = Decode(name);
  if (!letters.empty()) letters[0] = static_cast<char32_t>(u_toupper(static_cast<UChar32>(letters[0])));
  return Encode(letters);
}

}  // namespace

// A row.

void LanguageItemControls::OnCreated() {
  itemButton->click.Add(this, [this] {
    OnLanguageChanged.Raise(_code);
    SetIsSelected(true);
  });
}

void LanguageItemControls::SetLanguageItem(const std::string& code, const std::string& nativeName) {
  _code = code;
  languageText->SetText(PellucorGames::GlimmetModule::LocalizationUtility::Shape(code, WithCapital(nativeName)));
}

void LanguageItemControls::SetIsSelected(bool on) {
  tickImage->object->SetActive(on);
  languageText->color = on ? Chosen : Other;
}

// The screen.

void LanguageController::Initialize() {
  ViewController::Initialize();
  // The rows must exist before MarkSelected runs, since it walks through languageItemList to find
  // the active language.
  BuildRows();
  view->scrollView->SetVerticalNormalized(1);
  MarkSelected(LocalizationManager::ActiveLanguageCode());
  // The arrow at the top and the phone's own button close it.
  if (view->exitButton) view->exitButton->object->SetActive(false);
}

// Rows are appended and the list is not cleared first, so a second call would show the languages
// twice.
void LanguageController::BuildRows() {
  for (auto& [code, name] : LocalizationManager::Instance()->GetLanguageList()) {
    auto row = Copy(view->languageScrollItem, view->scrollContent)->Get<LanguageItemControls>();
    row->SetLanguageItem(code, name);
    row->OnLanguageChanged.Add(this, &LanguageController::SetLanguage);
    languageItemList.push_back(row);
  }
  // The copies were added behind the padding, so it is moved to the last place to stay below them.
  if (view->footerPaddingArea) view->footerPaddingArea->SetSiblingIndex(view->scrollContent->ChildCount() - 1);
}

void LanguageController::AddHandlers() {
  if (view->exitButton) view->exitButton->click.Add(this, &LanguageController::Exit);
  UIManager::WhenBackIsPressed(this, &LanguageController::Exit);
}

void LanguageController::Open() {
  ViewController::Open();
  auto screens = UIManager::Instance();
  screens->TrySubscribeToHeaderBackButton(TypeName());
  // The padding is needed only while the footer covers the lower end of the list.
  if (view->footerPaddingArea) view->footerPaddingArea->SetActive(screens->IsFooterActive());
}

void LanguageController::Close() {
  RemoveHandlers();
  ViewController::Close();
}
void LanguageController::RemoveHandlers() {
  // The UIManager may already be gone when the screen closes, hence the check that Open does
  // without.
  if (auto screens = UIManager::Instance()) screens->TryUnsubscribeToHeaderBackButton(TypeName());
}

void LanguageController::MarkSelected(const std::string& languageCode) {
  // Rows with another code are cleared in the same pass, so no former choice has to be remembered.
  // An unknown code leaves no row marked.
  for (auto& row : languageItemList) row->SetIsSelected(row->LanguageCode() == languageCode);
}

void LanguageController::SetLanguage(const std::string& languageCode) {
  if (LocalizationManager::Instance()->TrySetLanguage(languageCode)) MarkSelected(languageCode);
}

void LanguageController::Exit() { UIManager::Finish(this); }

}  // namespace Core::UI
