/*
 * Fills a popup about one character from a single text key. Suffixes on the key give the name, the
 * description and the dates, while the key itself picks the animated figure, the background and
 * the object to switch on. The figure comes from the characters of the levels, and the given icon
 * stands in when none matches. Continue and the back key share one closing path, which finishes
 * the controller after the view has wrapped up.
 */
#include "engine/assets/Assets.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/phases/MapAdvanceHelper.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

using Managers::LevelManager;
using Managers::LocalizationManager;

namespace {

// Linear search in which the first match wins. Null tells the caller to fall back to the icon.
Ref<SkeletonData> FigureOf(const std::string& infoKey) {
  for (int i = 0; i < LevelManager::MaxCharacterCount(); ++i) {
    auto& character = LevelManager::GetCharacterByIndex(i);
    if (character.InfoCardKey == infoKey) return character.Figure();
  }
  return nullptr;
}

// Tables have them with and without.
std::string Bracketed(std::string text) {
  // Both "(1-2)" and "1-2" come out as "(1-2)". For an empty text the first search gives npos and
  // the erase clears nothing; the second gives npos + 1, which wraps to 0, so the erase stays in
  // range and the result is "()".
  text.erase(0, text.find_first_not_of("()"));
  text.erase(text.find_last_not_of("()") + 1);
  return "(" + text + ")";
}

}  // namespace

// Who stands beside the map's path.
class ProdigyInfoController : public ViewController<BasePopupView>, public IProdigyInfo {
 public:
  void SetProdigy(bool isFirstTime, Ref<Sprite> icon, const std::string& infoKey) override {
    auto show = [&](Ref<TextGraphic> field, const std::string& key) {
      Core::Utility::UtilityExtensions::CheckAndFixRTL(field, LocalizationManager::Get(infoKey + key, ""));
    };
    show(NameText, "_name");
    show(InfoText, "_plain");
    DateText->text = Bracketed(LocalizationManager::Get(infoKey + "_dates", ""));
    figure->data = FigureOf(infoKey);
    figure->Initialize();
    CharacterImage->sprite = figure->data ? nullptr : icon;
    // A key without an entry leaves the background as it is.
    if (auto place = places.Find(infoKey)) background->sprite = Assets::Load<Sprite>(*place);
    // Matched by object name, so a child must be called exactly like the info key to appear.
    for (auto thing : things->Children()) thing->SetActive(thing->name == infoKey);
    for (auto& part : FirstTimeParts) part->SetActive(isFirstTime);
    for (auto& part : RegularParts) part->SetActive(!isFirstTime);
    view->SetBgLock(true);
  }
  void OnContinueClick() {
    view->WrapUpAndFinish([self = Ref<Controller>(this)] { UIManager::Finish(self); });
  }

  void AddHandlers() override { UIManager::WhenBackIsPressed(this, &ProdigyInfoController::OnContinueClick); }

 private:
  Ref<TextGraphic> NameText, DateText, InfoText;
  Ref<Image> CharacterImage, background;
  Ref<Skeleton> figure;
  Ref<SceneObject> things;
  List<Ref<SceneObject>> FirstTimeParts, RegularParts;  // a title, and paper that leaves room for it or not
  OrderedMap<std::string, std::string> places;          // where each is at home

  COMPONENT(ProdigyInfoController, ViewController<BasePopupView>)
};
FIELDS(ProdigyInfoController, NameText, DateText, InfoText, CharacterImage, background, figure, things, FirstTimeParts,
       RegularParts, places, OnContinueClick)

}  // namespace Core::UI
