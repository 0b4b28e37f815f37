/*
 * Declares the popup for a hint that is a picture. The view passes on its two buttons as events,
 * and the controller ends the popup on either of them or when its timer is up.
 */
#pragma once
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

class ImageHintView : public BasePopupView {
 public:
  Ref<Image> hintImage;
  Event<> OnExitButtonClick, OnBgImageClick;

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  Ref<Button> bgImageButton, exitButton;

  COMPONENT(ImageHintView, BasePopupView)
};

// A hint that is a picture.
class ImageHintController : public ViewController<ImageHintView> {
 public:
  // Without useTimeOut the picture stays until the player closes it, and timeToClose is not read.
  void Initialize(Ref<Sprite> sprite, bool useTimeOut, float timeToClose);

  using ViewController::Initialize;
  void AddHandlers() override;
  void RemoveHandlers() override { closing.Stop(); }

 private:
  void Exit();

  Handle closing;

  COMPONENT(ImageHintController, ViewController<ImageHintView>)
};

}  // namespace Core::UI
