#include "engine/ui/MagneticScrollView.hpp"

#include "engine/time/Time.hpp"

namespace engine {

FIELDS(MagneticScrollView, entries)

namespace {

constexpr float CatchSpeed = 300;  // units per second: a slower one is drawn to the nearest entry
constexpr float PullTime = 0.06f;  // in which a third of the way is left
constexpr float Nothing = 0.5f;    // units

}  // namespace

void MagneticScrollView::OnCreated() { view = object->Get<ScrollView>(); }

float MagneticScrollView::DistanceOf(const SceneObject& entry) const {
  return object->ToLocal(entry.WorldPosition()).y - object->LocalCorner().y - object->Size().y / 2;
}

void MagneticScrollView::OnLateFrame() {
  bool isFree = view->IsHeld() || std::fabs(view->velocity.y) > CatchSpeed;
  if (isFree) isResting = false;
  if (isResting || entries.empty()) return;
  if (isFree) return scrolled.Raise();
  auto nearest = *std::min_element(entries.begin(), entries.end(), [this](auto& one, auto& other) {
    return std::fabs(DistanceOf(*one)) < std::fabs(DistanceOf(*other));
  });
  float way = DistanceOf(*nearest);
  isResting = std::fabs(way) < Nothing;
  view->content->anchoredPosition.y -= isResting ? way : way * (1 - std::exp(-Time::unscaledDt / PullTime));
  scrolled.Raise();
  if (isResting) selected.Raise(nearest);
}

}  // namespace engine
