#pragma once
#include "engine/animation/Skeleton.hpp"
#include "game/meta/FreeItemButtonController.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

class LevelStartPanelView : public BasePopupView {
 public:
  Ref<RichText> LevelText;
  Ref<Image> ProdigyImage;  // for one without a figure
  Ref<Skeleton> figure;
  Ref<TextGraphic> nameText;
  Ref<FreeItemButtonController> FreeItemButton;
  Ref<SceneObject> FooterArea;
  Event<> OnPlayClick, OnExitClick;

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  Ref<Button> playButton, exitButton;

  COMPONENT(LevelStartPanelView, BasePopupView)
};

// On the map before a level: which one it is, and who waits next beside the path.
class LevelStartPanelController : public ViewController<LevelStartPanelView> {
 public:
  void Initialize(Ref<Sprite> prodigySprite, int levelIndex);

  using ViewController::Initialize;
  void AddHandlers() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Play();
  void Exit();
  void ShowLevel(int levelNo);
  void ShowName();
  void OnLanguageChange();

  COMPONENT(LevelStartPanelController, ViewController<LevelStartPanelView>)
};

}  // namespace Core::UI
