/*
 * Shows the popup for a player who has finished all levels, with another game to play if there is
 * one. The controller fills the promotion panel first and then words the message by what the panel
 * holds. The exit button and the back key both lead to Exit, which lets the view finish before the
 * controller is removed.
 */
#include "game/features/promotion/BigCrossPromoController.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/PopupViews.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

class EndGameCrossPromoView : public BasePopupView {
 public:
  Ref<BigCrossPromoController> BigCrossPromoPanel;
  Ref<TextGraphic> MessageText;
  Ref<SceneObject> FooterArea;
  Event<> OnExitButtonClick;

 protected:
  // The button is private to the view; the controller hears of a tap only through
  // OnExitButtonClick.
  void AddHandlers() override { Relay(exitButton, *this, OnExitButtonClick); }
  void RemoveHandlers() override { Release(exitButton, *this); }

 private:
  Ref<Button> exitButton;

  COMPONENT(EndGameCrossPromoView, BasePopupView)
};
FIELDS(EndGameCrossPromoView, BigCrossPromoPanel, MessageText, exitButton, FooterArea)

// For who has played all levels there are: what to play until more come.
class EndGameCrossPromoController : public ViewController<EndGameCrossPromoView> {
 public:
  void Initialize() override {
    ViewController::Initialize();
    // Has to come before UpdateDescription, which asks the panel whether it has a game and what it
    // is called.
    view->BigCrossPromoPanel->Initialize();
    UpdateDescription();
    Show(view->FooterArea, UIManager::Instance()->IsFooterActive());
  }
  void AddHandlers() override {
    view->OnExitButtonClick.Add(this, &EndGameCrossPromoController::Exit);
    UIManager::WhenBackIsPressed(this, &EndGameCrossPromoController::Exit);
  }

 private:
  void UpdateDescription() { Utility::UtilityExtensions::CheckAndFixRTL(view->MessageText, Description()); }
  std::string Description() const {
    auto texts = Managers::LocalizationManager::Instance();
    // With no game on display the text must not name one, so the plain message is used.
    if (!view->BigCrossPromoPanel->HasGame()) return texts->Get("MoreLevelsSoon", "New levels are on the way!");
    return texts->GetFormatted("GameFinishPromo",
                               "You have completed all the levels, congrats! New levels are on the way. In the "
                               "meantime, you can play our other game: {0}!",
                               {view->BigCrossPromoPanel->CrossPromoGame.Name});
  }
  void Exit() {
    // The callback holds a reference to the controller, which keeps it alive until the view has
    // wrapped up and Finish can be called.
    view->WrapUpAndFinish([self = Ref<Controller>(this)] { UIManager::Finish(self); });
  }

  COMPONENT(EndGameCrossPromoController, ViewController<EndGameCrossPromoView>)
};
FIELDS(EndGameCrossPromoController)

}  // namespace Core::UI
