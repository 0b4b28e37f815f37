/*
 * Scales a screen part evenly so that its drawn height fits above the banner's room, and widens it
 * by the same factor so that it still spans its parent.
 */
#include "game/ads/core/AboveBanner.hpp"

#include "game/ads/core/AdsManager.hpp"

FIELDS(AboveBanner)

void AboveBanner::OnCreated() { Place(*object, Core::Managers::AdsManager::BannerRoom()); }

void AboveBanner::Place(SceneObject& part, float room) {
  constexpr float LeastHeight = 1920;  // for which screens are drawn
  Vector2 screen = part.Parent()->Size();
  // A screen 1700 high with room 100 gives 1600 / 1920, about 0.83; a width of 1080 then becomes
  // 1296 before scaling.
  float scale = std::min(1.0f, (screen.y - room) / LeastHeight);
  part.localScale = {scale, scale, 1};
  part.SetWidth(screen.x / scale);
  if (part.anchorMax.y == 1) part.SetHeight((screen.y - room) / scale);
  // The pivot's height decides the lift: the whole room at 0, half of it at 0.5, none at 1.
  part.anchoredPosition.y = room * (1 - part.pivot.y);
}
