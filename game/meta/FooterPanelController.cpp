#include "game/meta/FooterPanelController.hpp"

#include "game/ui/FooterHelper.hpp"

namespace Core::UI {

FIELDS(FooterPanelController, isFooterButtonsPanelActive)

void FooterPanelController::OnCreated() { FooterHelper::InjectFooterController(this); }

}  // namespace Core::UI
