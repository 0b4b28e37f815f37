/*
 * Fills and closes the card about a character of the map. SetProdigy puts the texts found under
 * the character's key into the view, picks the panel for the language and the titles for a first
 * or later visit, and locks the background. The buttons and the back key all lead to Continue,
 * which undoes that lock once the view has finished closing.
 */
#include "game/meta/ProdigyInfoController.hpp"

#include "game/foundation/UtilityExtensions.hpp"
#include "game/meta/MapCharacterController.hpp"
#include "game/startup/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

FIELDS(ProdigyInfoView, CharacterImage, figureRoot, DateTexts, NameTexts, InfoTexts, continueButton, exitButton,
       ShortTextPanel, LongTextPanel, FooterArea, FirstTimeTitleAndButtonText, RegularTitleAndButtonText)
FIELDS(ProdigyInfoController)

using Managers::LocalizationManager;

namespace {

void ShowAll(const List<Ref<SceneObject>>& parts, bool on) {
  for (auto& part : parts) part->SetActive(on);
}

// Strips brackets from both ends before adding a pair, so translations with or without them look
// alike: "1850-1900" and "(1850-1900)" both give "(1850-1900)". Text with nothing but brackets, or
// none at all, gives "()".
std::string InBrackets(const std::string& text) {
  auto first = text.find_first_not_of("()"), last = text.find_last_not_of("()");
  return "(" + (first == std::string::npos ? "" : text.substr(first, last - first + 1)) + ")";
}

}  // namespace

void ProdigyInfoView::AddHandlers() {
  // Either button may be missing from a layout; those present raise the same event.
  for (auto& button : {continueButton, exitButton})
    if (button) button->click.Add(this, [this] { OnContinueClick.Raise(); });
}
void ProdigyInfoView::RemoveHandlers() {
  for (auto& button : {continueButton, exitButton})
    if (button) button->click.RemoveAll(this);
}

void ProdigyInfoController::Initialize() {
  ViewController::Initialize();
  if (view->FooterArea) view->FooterArea->SetActive(UIManager::Instance()->IsFooterActive());
}

void ProdigyInfoController::AddHandlers() {
  view->OnContinueClick.Add(this, &ProdigyInfoController::Continue);
  UIManager::WhenBackIsPressed(this, &ProdigyInfoController::Continue);
}

void ProdigyInfoController::SetProdigy(bool isFirstTime, Ref<Sprite> characterIcon, const std::string& infoKey) {
  // Looks a text up once, under the key and its ending, and writes it to all fields of the list,
  // prepared for right-to-left scripts.
  auto show = [&](auto& fields, const char* ending) {
    auto text = LocalizationManager::Get(infoKey + ending, "");
    for (auto& field : fields) Core::Utility::UtilityExtensions::CheckAndFixRTL(field, text);
  };
  show(view->NameTexts, "_name");
  show(view->InfoTexts, "_plain");
  for (auto& field : view->DateTexts) field->SetText(InBrackets(LocalizationManager::Get(infoKey + "_dates", "")));
  ShowCharacter(characterIcon, infoKey);
  view->ShortTextPanel->SetActive(!LocalizationManager::IsChinese());
  view->LongTextPanel->SetActive(LocalizationManager::IsChinese());
  // The two lists exclude each other, so one set of title and button text is on at a time.
  ShowAll(view->FirstTimeTitleAndButtonText, isFirstTime);
  ShowAll(view->RegularTitleAndButtonText, !isFirstTime);
  view->SetBgLock(true);
}

void ProdigyInfoController::ShowCharacter(Ref<Sprite> icon, const std::string& infoKey) {
  // Set first as the fallback: it stays visible if there is no config, no root, no matching
  // character or no figure.
  view->CharacterImage->sprite = icon;
  auto config = PellucorGames::Jorbitt::ConfigUtility::LoadConfig<Configs::MapCharactersConfig>();
  if (!config || !view->figureRoot) return;
  for (auto& character : config->Characters) {
    // The first character with this card key decides; if its figure cannot be made, the search
    // ends there.
    if (character.InfoCardKey != infoKey) continue;
    auto figure = character.InstantiateCharacter(view->figureRoot);
    if (!figure) return;
    figure->anchoredPosition = {};
    if (auto person = figure->Get<MapCharacterController>()) person->SetActive(true);
    // Hidden last, when the figure is certain to stand in its place.
    view->CharacterImage->object->SetActive(false);
    return;
  }
}

void ProdigyInfoController::Continue() {
  // The controller may be gone by the time the view has closed, so the callback checks it before
  // use.
  view->WrapUpAndFinish([self = Ref<ProdigyInfoController>(this)] {
    if (!self) return;
    self->view->SetBgLock(false);
    UIManager::Finish(self);
  });
}

}  // namespace Core::UI
