/*
 * Pairs a progress bar's view with the controller that animates it. The controller keeps the real
 * progress apart from the shown one, and the view just draws the ratio it is given.
 */
#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/AnimatedViews.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class LoadingBarView : public Standalone<ScaledView> {
 public:
  void SetCurrentFillRatio(float ratio);

 private:
  Ref<Image> FillImage;
  // Without an image to fill, this one grows.
  Ref<SceneObject> _slicedImage;
  float _minSlicedWidth = 0, _maxSlicedWidth = 0;
  bool _updateFillProgressText = false;
  Ref<TextGraphic> _fillProgress;

  COMPONENT(LoadingBarView, Standalone<ScaledView>)
};

// Follows the real progress in small steps.
class LoadingBarController : public ViewController<LoadingBarView> {
 public:
  // Follows the shown progress, so it may come some frames after SetProgress(1).
  Event<> OnProgressComplete;

  void SetProgress(float progress) { actualProgress = progress; }
  // Jumps there at once, but leaves the goal alone: the next frame moves on towards
  // actualProgress.
  void DisplayProgress(float progress);

  void AddHandlers() override {}
  void OnStarted() override { DisplayProgress(0); }
  void OnFrame() override;

 private:
  // The step is per frame, not per second: 0.05 takes about 20 frames from empty to full.
  float unitIncrease = 0.05f, actualProgress = 0, viewedProgress = 0;

  COMPONENT(LoadingBarController, ViewController<LoadingBarView>)
};

}  // namespace Core::UI
