/*
 * Prepares the splash screen: chooses the background, fits it to the width, hides the version
 * text, then opens the view and after it the loading bar. The text setters write straight into the
 * view's labels and skip a label that is not set. Progress is only handed on to the bar, which
 * catches up with it by itself.
 */
#include "game/ui/start/SplashController.hpp"

#include "engine/assets/Assets.hpp"

namespace Core::UI {

FIELDS(SplashView, BgImage, DebugMessageText, FooterMessageText, VersionInfoText)
FIELDS(SplashController, overSizedBgPath, loadingBar)

void SplashController::OnStarted() {
  if (!Has(view)) return;
  if (Core::Utility::DeviceUtil::GetDeviceType() == DeviceType::Tablet)
    splashSprite = Assets::Load<Sprite>(overSizedBgPath);
  // On other devices splashSprite stays empty and the view keeps its own picture. FitBackground
  // measures the sprite, so it has to run after this.
  if (splashSprite && view->BgImage) view->BgImage->sprite = splashSprite;
  FitBackground();
  Show(view->VersionInfoText, false);
  view->Open();
  if (loadingBar) loadingBar->View()->Open();
}

// As wide as the screen at least.
void SplashController::FitBackground() {
  if (!view->BgImage || !view->BgImage->sprite || !view->ContentRect()) return;
  auto content = view->ContentRect();
  auto picture = view->BgImage->sprite->area;
  // The picture fills the height, so its width follows from its proportions: a height of 1000 and
  // a picture of 800 x 1600 give 500.
  float drawnWidth = content->Size().y * picture.width / picture.height;
  // Content 600 wide over a picture drawn 500 wide is scaled by 1.2, in height as well. A picture
  // that is wide enough changes nothing.
  if (drawnWidth > 0 && content->Size().x > drawnWidth)
    content->localScale = content->localScale * (content->Size().x / drawnWidth);
}

void SplashController::UpdateProgress(float progress) {
  if (loadingBar) loadingBar->SetProgress(progress);
}

void SplashController::SetVersionInfo(const std::string& text) {
  if (view->VersionInfoText) view->VersionInfoText->text = text;
}
void SplashController::SetFooterMessage(const std::string& text) {
  if (view->FooterMessageText) view->FooterMessageText->text = text;
}
void SplashController::ShowMessage(const std::string& text, Color color) {
  if (!view->DebugMessageText) return;
  view->DebugMessageText->text = text;
  view->DebugMessageText->color = color;
}
void SplashController::Show(Ref<TextGraphic> text, bool on) {
  if (text) text->object->SetActive(on);
}

}  // namespace Core::UI
