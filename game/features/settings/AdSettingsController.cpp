/*
 * Shows a popup with a privacy link and two answer buttons, and finishes on either answer or on
 * back.
 */
#include "game/features/settings/SelectionWidgets.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/popups/PopupViews.hpp"
#include "game/ui/widgets/Relay.hpp"
#include "services/links/LinkOpener.hpp"

namespace Core::UI {

class AdSettingsView : public BasePopupView {
 public:
  Ref<Button> privacyPolicyLink, yesButton, noButton;
  Ref<VerticalContentFitter> contentFitter;

  COMPONENT(AdSettingsView, BasePopupView)
};

// Tells why there are ads, and leads to the ad network's own page. Consent is given elsewhere.
class AdSettingsController : public ViewController<AdSettingsView> {
 public:
  void AddHandlers() override {
    // The page is read at the tap, not when the handler is added, so a later change to privacyPage
    // still counts.
    view->privacyPolicyLink->click.Add(this, [this] { LinkOpener::Instance().OpenLink(privacyPage); });
    // Yes and no do the same here: neither leaves a choice behind.
    for (auto& button : {view->yesButton, view->noButton}) button->click.Add(this, &AdSettingsController::Exit);
    UIManager::WhenBackIsPressed(this, &AdSettingsController::Exit);
  }
  void Open() override {
    // The base opens the view first, because the fitter skips inactive parts and measures the
    // texts as they then stand.
    ViewController::Open();
    view->contentFitter->PlaceSubContents();
  }

 private:
  void Exit() { UIManager::Finish(this); }

  std::string privacyPage;

  COMPONENT(AdSettingsController, ViewController<AdSettingsView>)
};

FIELDS(AdSettingsView, privacyPolicyLink, yesButton, noButton, contentFitter)
FIELDS(AdSettingsController, privacyPage)

}  // namespace Core::UI
