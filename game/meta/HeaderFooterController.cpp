#include "game/meta/HeaderFooterController.hpp"

#include "game/ui/UIManager.hpp"

namespace Core::UI {

FIELDS(HeaderFooterController, IconMoveTarget, backButton, shopButton)

void HeaderFooterController::OnCreated() {
  if (backButton) backButton->click.Add(this, [] { UIManager::Instance()->SimulateBackButtonClick(); });
  if (backButton) backButton->object->SetActive(false);
  if (shopButton) shopButton->object->SetActive(false);
}

bool HeaderFooterController::TrySetBackButtonActive(const std::string& uiName, bool active) {
  backRequests.Remove(uiName);
  if (active) backRequests.push_back(uiName);
  if (backButton) backButton->object->SetActive(!backRequests.empty());
  return true;
}

bool HeaderFooterController::TrySetShopButtonActive(const std::string& uiName, bool active, bool interactable) {
  shopRequests.Remove(uiName);
  if (active) shopRequests.Set(uiName, interactable);
  if (shopButton) shopButton->object->SetActive(shopRequests.Count() > 0);
  if (shopButton && shopRequests.Count() > 0)
    shopButton->interactable = shopRequests.At(shopRequests.Count() - 1).second;
  return true;
}

}  // namespace Core::UI
