#pragma once
#include "engine/scene/Component.hpp"

namespace Core::UI::Utility {

// Keeps its rect in fixed proportions to the parent's.
class SubContentFitter : public Component {
 public:
  float Ratio = 1;  // by which the last refresh changed the height, or the scale

  // Those on direct children too.
  void Refresh();
  // Takes the proportions from what is there. Done when a template that states none is read.
  void SetSizeToThis();

  void OnValidate() override;

 private:
  bool _useScale = false;
  float _widthRatioToParent = 0, _heightRatioToParent = 0;
  Vector2 _unitAnchoredPosition, _baseSizeDeltaRatio;

  COMPONENT(SubContentFitter, Component)
};

}  // namespace Core::UI::Utility
