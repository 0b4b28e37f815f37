/*
 * Lays out a row of icons once and then only swaps their sprites, from the first icon on, as
 * knives are taken.
 */
#include "game/minigames/knives/KnifeHitUI.hpp"

#include "engine/core/Needed.hpp"

FIELDS(IndicatorKnife, usedSprite, (knifeImage, Needed()))
FIELDS(KnifeHitUI, panelKnives, iconKnife, distance)

void KnifeHitUI::SetInitialDisplayedKnifeCount(int count) {
  for (int i = 0; i < count; ++i) {
    auto icon = Copy(iconKnife, panelKnives);
    // With a distance of 0.6 the icons stand at 0, 0.6 and 1.2.
    icon->object->SetLocalPosition({static_cast<float>(i) * distance, 0});
    icons.Add(icon);
  }
}

void KnifeHitUI::DecrementDisplayedKnifeCount() {
  // Further calls after the last icon change nothing.
  if (_knifeIconIndexToChange < icons.Count()) icons[_knifeIconIndexToChange++]->SetKnifeUsed();
}

void KnifeHitUI::ResetDisplayKnives(int count) {
  for (int i = 0; i < std::min(count, icons.Count()); ++i) icons[i]->SetKnifeUnused();
  _knifeIconIndexToChange = 0;
}
