#include "game/meta/SubContentFitter.hpp"

#include "game/foundation/Logger.hpp"

namespace Core::UI::Utility {

FIELDS(SubContentFitter, _useScale, _widthRatioToParent, _heightRatioToParent, _unitAnchoredPosition,
       _baseSizeDeltaRatio)

void SubContentFitter::Refresh() {
  auto parent = object->Parent();
  if (!parent)
    return PellucorGames::Jorbitt::LogOf(object).Error("Content and the parent must have RectTransform component.");
  // The lower left corner, as the ratios were taken from it.
  auto measure = parent->LocalCorner();
  object->anchoredPosition = _unitAnchoredPosition * measure.y;
  Vector2 size{measure.x * _widthRatioToParent, measure.y * _heightRatioToParent};
  float before = _useScale ? object->localScale.y : object->Size().y;
  if (_useScale) object->localScale = {size.x * _baseSizeDeltaRatio.x, size.y * _baseSizeDeltaRatio.y, 0};
  else object->SetSize(size);
  Ratio = (_useScale ? object->localScale.y : size.y) / before;
  for (int i = 0; i < object->ChildCount(); ++i)
    if (auto fitter = object->Child(i)->Get<SubContentFitter>()) fitter->Refresh();
}

}  // namespace Core::UI::Utility
