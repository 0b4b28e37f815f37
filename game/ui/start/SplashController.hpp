/*
 * Declares the splash screen's view, which holds the picture and the labels, and the controller
 * that writes to them. Info and error messages share one label and differ only in colour, so the
 * later one replaces the earlier. Setting a text and showing its label are separate steps: a new
 * text doesn't switch a hidden label on.
 */
#pragma once
#include "game/foundation/UtilityExtensions.hpp"
#include "game/ui/widgets/LoadingBar.hpp"

namespace Core::UI {

class SplashView : public Standalone<EmptyView> {
 public:
  Ref<Image> BgImage;
  Ref<TextGraphic> DebugMessageText, FooterMessageText, VersionInfoText;

  // Gives the controller the root that it scales to widen the background.
  Ref<SceneObject> ContentRect() const { return ContentRoot; }

  COMPONENT(SplashView, Standalone<EmptyView>)
};

// The first thing a player sees: a picture and how far the start has come.
class SplashController : public ViewController<SplashView> {
 public:
  using DeviceType = Core::Utility::DeviceType;

  void UpdateProgress(float progress);
  const std::string& VersionInfo() const { return view->VersionInfoText->text; }
  void SetVersionInfo(const std::string& text);
  const std::string& InfoMessage() const { return view->DebugMessageText->text; }
  void SetInfoMessage(const std::string& text) { ShowMessage(text, {0, 1, 0, 1}); }
  // The label is shared, so this gives the latest message even if that was an info.
  const std::string& ErrorMessage() const { return InfoMessage(); }
  void SetErrorMessage(const std::string& text) { ShowMessage(text, {1, 0, 0, 1}); }
  void SetIsDebugMessageActive(bool on) { Show(view->DebugMessageText, on); }
  const std::string& FooterMessage() const { return view->FooterMessageText->text; }
  void SetFooterMessage(const std::string& text);
  void SetIsFooterMessageActive(bool on) { Show(view->FooterMessageText, on); }

  void AddHandlers() override {}
  void OnStarted() override;

 private:
  static void Show(Ref<TextGraphic> text, bool on);
  void ShowMessage(const std::string& text, Color color);
  void FitBackground();

  // Loaded on tablets only.
  std::string overSizedBgPath = "DynamicTextures/splash-ipad";
  // May be unset; progress is then dropped.
  Ref<LoadingBarController> loadingBar;
  // Empty except on tablets, where OnStarted loads it.
  Ref<Sprite> splashSprite;

  COMPONENT(SplashController, ViewController<SplashView>)
};

}  // namespace Core::UI
