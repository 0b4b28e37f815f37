#pragma once
#include "engine/draw/WorldGraphics.hpp"

// One of the knives that are left, or the place of one that is used up.
class IndicatorKnife : public Component {
 public:
  void SetKnifeUsed() { knifeImage->sprite = usedSprite; }
  void SetKnifeUnused() { knifeImage->sprite = _unUsedSprite; }
  void OnCreated() override { _unUsedSprite = knifeImage->sprite; }

 private:
  Ref<Sprite> usedSprite, _unUsedSprite;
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
