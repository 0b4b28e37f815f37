/*
 * Ends a screen by hiding its object or closing its view, and hands it to the root for removal if
 * SetToUnmountOnClose is set.
 */
#include "game/ui/framework/Controller.hpp"

#include "game/ui/framework/Wexmoor.hpp"

namespace PellucorGames::WexmoorCore {

FIELDS(Controller, opensAlone, closesTop, givesWay, staysInSight, SetToUnmountOnClose, Open, Close)

void Controller::Close() {
  object->SetActive(false);
  if (SetToUnmountOnClose) Unmount(this);
}

void Controller::CloseThrough(Ref<View> view) {
  bool canClose = Has(view);
  if (SetToUnmountOnClose) {
    // Without an open view there is no closing to wait for. That includes one still opening, as
    // IsOpen is set only when the opening completes.
    if (!canClose || !view->IsOpen) {
      if (canClose) view->SetIsBound(false);  // or the header keeps its buttons
      return Unmount(this);
    }
    // Subscribed before Close, since a view like EmptyView raises OnCloseEnd inside that call.
    view->OnCloseEnd.Add(this, [self = Ref<Controller>(this)] { Unmount(self); });
  }
  if (canClose) view->Close();
}

bool Controller::Has(Ref<View> view) const {
  if (!view) LogOf(*this).Error("the screen has no view", object);
  return static_cast<bool>(view);
}

void Unmount(Ref<Controller> controller) {
  if (auto root = Wexmoor::Instance()) root->Unmount(controller);
}

}  // namespace PellucorGames::WexmoorCore
