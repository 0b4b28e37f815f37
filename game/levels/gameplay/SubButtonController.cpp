/*
 * Keeps a helper button in step with its model. Setters write values to the model, and the
 * subscriptions made in AddHandlers turn them into texts and panels. Count and IsRwEnabled
 * together choose between the count and the video panel, so both handlers end in UpdatePanels.
 */
#include "game/levels/gameplay/SubButtonController.hpp"

#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(SubButtonView, SubButton, InfoText, CountText, CountPanel, BuyWithCoinPanel, BuyWithRwPanel,
       BuyWithRwDefaultIcon, BuyWithRwFreeBadge)
FIELDS(SubButtonController)

void SubButtonModel::Initialize() {
  Set("ShortInfo", std::string());
  // UpdatePanels reads this as an int whichever of its two values changed, so it needs a number
  // from the start.
  Set("Count", 0);
  Set("IsRwEnabled", false);
  Set("IsRwFreeBadgeActive", false);
}

void SubButtonView::AddHandlers() { Relay(SubButton, *this, OnSubButtonClick); }
void SubButtonView::RemoveHandlers() { Release(SubButton, *this); }

void SubButtonController::AddHandlers() {
  view->OnSubButtonClick.Add(this, [this] { OnClick.Raise(); });
  Model().Subscribe("ShortInfo", this, [this](bool, const Value& info) { view->InfoText->text = info.ToText(); });
  Model().Subscribe("Count", this, [this](bool, const Value& count) {
    // A button may do without a count text; the panels are still updated.
    if (view->CountText) view->CountText->text = count.ToText();
    UpdatePanels();
  });
  Model().Subscribe("IsRwEnabled", this, [this](bool, const Value& isOn) {
    Show(view->BuyWithCoinPanel, !isOn.Get<bool>());
    UpdatePanels();
  });
  Model().Subscribe("IsRwFreeBadgeActive", this, [this](bool, const Value& isFree) {
    Show(view->BuyWithRwDefaultIcon, !isFree.Get<bool>());
    Show(view->BuyWithRwFreeBadge, isFree.Get<bool>());
  });
}

void SubButtonController::UpdatePanels() {
  // The video shows only when nothing is left: with 2 in stock the count panel stays, with 0 it
  // gives way. Without videos it stays even at 0.
  bool isForVideo = IsRwEnabled() && Model().Get<int>("Count") <= 0;
  Show(view->BuyWithRwPanel, isForVideo);
  Show(view->CountPanel, !isForVideo);
}

}  // namespace Core::UI
