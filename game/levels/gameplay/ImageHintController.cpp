/*
 * Shows a picture as a hint and closes it on the exit button, a tap on the background, the back
 * key or an optional timer. All these ways meet in Exit, which stops the timer before it finishes
 * the controller.
 */
#include "game/levels/gameplay/ImageHintController.hpp"

#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(ImageHintView, bgImageButton, exitButton, hintImage)
FIELDS(ImageHintController)

void ImageHintView::AddHandlers() {
  Relay(exitButton, *this, OnExitButtonClick);
  Relay(bgImageButton, *this, OnBgImageClick);
}
void ImageHintView::RemoveHandlers() {
  Release(exitButton, *this);
  Release(bgImageButton, *this);
}

void ImageHintController::Initialize(Ref<Sprite> sprite, bool useTimeOut, float timeToClose) {
  view->hintImage->sprite = sprite;
  // A timer left from an earlier picture would close the new one too soon.
  closing.Stop();
  if (useTimeOut) closing = LaterScaled(this, timeToClose, [this] { Exit(); });
}

void ImageHintController::AddHandlers() {
  view->OnExitButtonClick.Add(this, &ImageHintController::Exit);
  view->OnBgImageClick.Add(this, &ImageHintController::Exit);
  UIManager::WhenBackIsPressed(this, &ImageHintController::Exit);
}

void ImageHintController::Exit() {
  closing.Stop();
  UIManager::Finish(this);
}

}  // namespace Core::UI
