#include "engine/animation/Skeleton.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/touch/Drag.hpp"

// What a thing casts on the ground. It goes, fades and vanishes with the thing, lies flat however that is turned or
// squeezed, and no finger finds it. Lifted from the ground, the thing has none until it stands as high as before.
// Written before the picture, it lies under it:
//   "Shadow": {"size": [240, 41], "at": [0, -156]}, "Image": {"sprite": "Shared/Things/ClockBig"}
class Shadow : public Component {
 public:
  void OnValidate() override {
    if (!sprite) sprite = Assets::Load<Sprite>("Shared/Things/Shadow");
  }
  void OnStarted() override {
    drag = object->Get<Drag>();
    bool slides = drag && drag->clampY && drag->minY == drag->maxY;
    if (drag && !slides) drag->begin.Add(this, &Shadow::OnLifted);
  }
  void OnDraw(DrawState& state) override;

 private:
  void OnLifted() {
    if (!std::exchange(isLifted, true)) ground = object->anchoredPosition.y;
  }

  Ref<Sprite> sprite;
  Vector2 size, at;  // its middle as seen from the thing's place
  Ref<Drag> drag;
  float ground = 0;
  bool isLifted = false;

  COMPONENT(Shadow, Component)
};
FIELDS(Shadow, sprite, size, at)

void Shadow::OnDraw(DrawState& state) {
  auto picture = object->Get<Graphic>();
  if (!sprite || (picture && !picture->visible)) return;
  if (isLifted) isLifted = (drag && drag->isDragging) || std::fabs(object->anchoredPosition.y - ground) > 1;
  if (isLifted) return;
  Vector3 scale = object->localScale;
  auto flat = state.toPixels * Matrix::Place({}, {}, {1 / scale.x, 1 / scale.y, 1}) *
              Matrix::Place({}, -object->LocalAngles(), {1, 1, 1});
  float opacity = state.opacity * (picture ? picture->color.a : 1);
  Painter::Quad(sprite->texture, flat.Point(at - size / 2), flat.Direction({size.x, 0}), flat.Direction({0, size.y}),
                sprite->TexturePart(), Color().WithAlpha(opacity));
}
