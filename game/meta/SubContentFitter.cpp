/*
 * Stores a rect's size and position as shares of its parent's and applies them again when the
 * parent has another size. Both directions measure against the same corner of the parent, so its
 * sign cancels out: a child 20 wide under a corner at -50 has the ratio -0.4, and at -100 it
 * becomes 40 wide.
 */
#include "game/meta/SubContentFitter.hpp"

namespace Core::UI::Utility {

FIELDS(SubContentFitter, _useScale, _widthRatioToParent, _heightRatioToParent, _unitAnchoredPosition,
       _baseSizeDeltaRatio)

namespace {

// A side of zero yields a share of zero instead of a division by zero.
float Share(float part, float whole) { return whole == 0 ? 0 : part / whole; }

}  // namespace

void SubContentFitter::OnValidate() {
  // Two zero ratios mean that none were stated.
  bool isStated = _widthRatioToParent != 0 || _heightRatioToParent != 0;
  if (!isStated && object->Parent()) SetSizeToThis();
}

void SubContentFitter::SetSizeToThis() {
  auto parent = object->Parent();
  if (!parent) return LogOf(object).Error("Conent and the parent must have RectTransform component.");
  auto measure = parent->LocalCorner();
  auto size = object->Size();
  _widthRatioToParent = Share(size.x, measure.x), _heightRatioToParent = Share(size.y, measure.y);
  _unitAnchoredPosition = {Share(object->anchoredPosition.x, measure.y), Share(object->anchoredPosition.y, measure.y)};
  // Scale per unit of size: a scale of 1 at width 20 gives 0.05, so a wanted width of 40 later
  // gives a scale of 2.
  _baseSizeDeltaRatio = {Share(object->localScale.x, size.x), Share(object->localScale.y, size.y)};
}

void SubContentFitter::Refresh() {
  auto parent = object->Parent();
  if (!parent) return LogOf(object).Error("Content and the parent must have RectTransform component.");
  // The lower left corner, as the ratios were taken from it.
  auto measure = parent->LocalCorner();
  // Both axes follow the parent's height, matching how SetSizeToThis took them.
  object->anchoredPosition = _unitAnchoredPosition * measure.y;
  Vector2 size{measure.x * _widthRatioToParent, measure.y * _heightRatioToParent};
  float before = _useScale ? object->localScale.y : object->Size().y;
  if (_useScale) object->localScale = {size.x * _baseSizeDeltaRatio.x, size.y * _baseSizeDeltaRatio.y, 0};
  else object->SetSize(size);
  Ratio = before == 0 ? 1 : (_useScale ? object->localScale.y : size.y) / before;
  // Comes after the own size is set, since the children measure themselves against it.
  for (int i = 0; i < object->ChildCount(); ++i)
    if (auto fitter = object->Child(i)->Get<SubContentFitter>()) fitter->Refresh();
}

}  // namespace Core::UI::Utility
