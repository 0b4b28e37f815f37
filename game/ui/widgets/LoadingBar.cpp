/*
 * Moves a bar towards the real progress in limited steps and draws it as a filled image or a strip
 * of changing width. OnFrame takes the steps, and DisplayProgress draws them and reports
 * completion.
 */
#include "game/ui/widgets/LoadingBar.hpp"

#include "engine/data/Format.hpp"

namespace Core::UI {

FIELDS(LoadingBarView, FillImage, _slicedImage, _minSlicedWidth, _maxSlicedWidth, _updateFillProgressText,
       _fillProgress)
FIELDS(LoadingBarController, OnProgressComplete, unitIncrease)

void LoadingBarView::SetCurrentFillRatio(float ratio) {
  if (FillImage) {
    FillImage->fillAmount = ratio;
  } else if (_slicedImage) {
    float width = _maxSlicedWidth * std::clamp(ratio, 0.0f, 1.0f);
    // With a maximum of 200 and a minimum of 30, a ratio of 0.5 gives 100, but 0.1 gives 20 and so
    // 0.
    _slicedImage->SetWidth(width < _minSlicedWidth ? 0 : width);
  }
  if (_updateFillProgressText && _fillProgress) _fillProgress->text = Format("{0} %", static_cast<int>(ratio * 100));
}

void LoadingBarController::OnFrame() {
  // Also keeps OnProgressComplete from being raised every frame once the bar is full.
  if (actualProgress == viewedProgress) return;
  // From 0.2 to 0.32 it shows 0.25, 0.3, 0.32. A lower goal is taken at once.
  DisplayProgress(actualProgress - viewedProgress < unitIncrease ? actualProgress : viewedProgress + unitIncrease);
}

void LoadingBarController::DisplayProgress(float progress) {
  viewedProgress = progress;
  if (Has(view)) view->SetCurrentFillRatio(progress);
  if (progress >= 1) OnProgressComplete.Raise();
}

}  // namespace Core::UI
