/*
 * Answers what kind of hint the current level has, and runs the page that shows a hint as text. On
 * start the page plays a sound, puts the hint into its model, from where a subscription writes it
 * to the view, and sends the level to sleep. Opening lifts the game screen by what the page
 * covers, and both ways out lower it again.
 */
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/dreskel/ClipNames.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/levels/gameplay/HintModel.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/popups/PopupViews.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

using Managers::LevelManager;

namespace {

template <class... T>
bool IsAnyOf(T... types) {
  // Compares the current level's hint type with each argument, asking LevelManager anew, so the
  // answers below follow the level and are not stored.
  return ((LevelManager::CurrentHintType() == types) || ...);
}

}  // namespace

bool HintModel::IsHintEnabled() { return !IsAnyOf(HintType::None); }
bool HintModel::IsTutorialLevel() { return IsAnyOf(HintType::DrawOneTutorial); }
bool HintModel::IsSpecialHint() {
  return IsAnyOf(HintType::DrawOne, HintType::Puzzle, HintType::Hidden, HintType::Jigsaw);
}
bool HintModel::IsSpecialHintWithOneCostPerLevel() {
  return IsAnyOf(HintType::Emoji, HintType::ScrewPin, HintType::RopeChallenge, HintType::RopeZone,
                 HintType::NumberChain, HintType::WordOrder, HintType::FillTheBottles, HintType::Blossom);
}

class HintView : public ModelView<HintModel, BasePopupView> {
 public:
  Ref<TextGraphic> hintText;
  Event<> OnExitButtonClick, OnBgImageClick;

  // How much of the screen's foot it covers.
  float Height() const { return panel->anchoredPosition.y + panel->Size().y / 2; }

 protected:
  void AddHandlers() override {
    Relay(exitButton, *this, OnExitButtonClick);
    // Both exit buttons raise one event, and the controller treats a tap on the background the
    // same way.
    Relay(exitButton2, *this, OnExitButtonClick);
    Relay(bgImageButton, *this, OnBgImageClick);
  }
  void RemoveHandlers() override {
    for (auto& button : {exitButton, exitButton2, bgImageButton}) Release(button, *this);
  }

 private:
  Ref<Button> bgImageButton, exitButton, exitButton2;
  Ref<SceneObject> panel;

  COMPONENT(HintView, ModelView<HintModel, BasePopupView>)
};
FIELDS(HintView, bgImageButton, exitButton, exitButton2, hintText, (panel, Needed()))

// The page with a level's hint as a text.
class HintController : public ModelController<HintView> {
 public:
  void AddHandlers() override {
    view->OnExitButtonClick.Add(this, &HintController::Exit);
    view->OnBgImageClick.Add(this, &HintController::Exit);
    UIManager::WhenBackIsPressed(this, &HintController::Exit);
    Model().Subscribe("Hint", this, [this](bool, const Value& hint) {
      // The plain text is set first; the right-to-left check then works on the same field.
      view->hintText->text = hint.ToText();
      Utility::UtilityExtensions::CheckAndFixRTL(view->hintText, hint.ToText());
    });
  }
  void OnStarted() override {
    Managers::AudioManager::Instance()->PlaySfx(ClipNames::HintAppears);
    Model().Set("Hint", LevelManager::GetHint());
    GameScreen()->LevelRoot()->SleepInSight();  // nobody loses while reading
  }
  void Open() override {
    ModelController::Open();
    // A panel at y 300 that is 800 high gives 300 + 400 = 700 as the covered height.
    GameScreen()->KeepInSight(view->Height());
  }
  void Close() override {
    // Needed for a page closed by other means than Exit; after Exit the screen is already down and
    // this changes nothing.
    GameScreen()->KeepInSight(0);
    ModelController::Close();
  }

 private:
  static Ref<GameScreenController> GameScreen() { return UIManager::Instance()->GameScreen(); }
  // The level is back in its place before it goes on.
  void Exit() {
    // Three steps in a chain: the view wraps up, the game screen moves down, and the end of that
    // move finishes the page. Finishing earlier would let the level go on while it is still
    // moving.
    view->WrapUpAndFinish(
        [self = Ref<Controller>(this)] { GameScreen()->KeepInSight(0, [self] { UIManager::Finish(self); }); });
  }

  COMPONENT(HintController, ModelController<HintView>)
};
FIELDS(HintController)

}  // namespace Core::UI
