#pragma once
#include "engine/draw/WorldGraphics.hpp"

// One of the knives that are left, or a shade of it.
class IndicatorKnife : public Component {
 public:
  void SetKnifeUsed() { knifeImage->color = usedColor; }
  void SetKnifeUnused() { knifeImage->color = {}; }

 private:
  Color usedColor{0.2f, 0.1f, 0.2f, 0.2f};
  Ref<SpriteRenderer> knifeImage;

  COMPONENT(IndicatorKnife, Component)
};

// The row of knives to throw.
class KnifeHitUI : public Component {
 public:
  void SetInitialDisplayedKnifeCount(int count);
  void DecrementDisplayedKnifeCount();
  void ResetDisplayKnives(int count);

 private:
  Ref<SceneObject> panelKnives;
  Ref<IndicatorKnife> iconKnife;
  float distance = 0.6f;  // from icon to icon
  int _knifeIconIndexToChange = 0;
  List<Ref<IndicatorKnife>> icons;

  COMPONENT(KnifeHitUI, Component)
};
