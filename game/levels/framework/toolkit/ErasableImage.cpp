/*
 * Rubs texels out of a private copy of the picture and begins a transition once enough are gone.
 * Trigger and pointer events only set flags; OnFrame weighs them each frame, turns the pointer's
 * place into a texel and clears a band from the last texel to this one. The band keeps a fast
 * stroke whole, since the pointer may jump far between two frames. Each texel counts once towards
 * the threshold, and after that is passed nothing more can be rubbed.
 */
#include <algorithm>

#include "engine/animation/Transition.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/foundation/TransformUtil.hpp"

using Core::Utility::TransformUtil::DistanceToSegment;

namespace {

constexpr const char* EraserTag = "Eraser";

struct Texel {
  int x = 0, y = 0;
};

}  // namespace

// A picture that is rubbed away, with a finger or with a thing tagged "Eraser". It needs a collider as large as itself.
class ErasableImage : public Component, public PointerTarget {
 public:
  void OnStarted() override {
    image = object->Get<Image>();
    auto source = image->sprite;
    // The rubbing goes into this new texture, so the source's pixels stay as they are for whoever
    // else shows them.
    texture = New<Texture>(source->texture->Width(), source->texture->Height());
    source->texture->Finish();
    texture->pixels = source->texture->pixels;
    isCleared.assign(texture->pixels.size(), false);
    image->sprite = Sprite::Create(texture, source->area, {0.5f, 0.5f});
  }

  void OnFrame() override {
    bool isRubbed = Pointer::isHeld && !eraseDone && (eraser ? eraserOnObject : onPointer);
    if (!isRubbed) {
      // A new stroke must start at its own first texel; without this it would be joined to the end
      // of the last one. Leaving the collider with the pointer held doesn't end the stroke.
      drawing = false;
      return;
    }
    // The eraser lies under the finger, too.
    auto own = object->Get<Collider>();
    if (!PhysicsSpace2D::Of(this)->CollidersAt(Pointer::position).Contains(own)) return;
    UpdateTexture(TexelAt(*own));
    drawing = true;
  }

  void OnTriggerEntered(Ref<Collider> other) override { eraserOnObject |= other->object->tag == EraserTag; }
  void OnTriggerLeft(Ref<Collider> other) override { eraserOnObject &= other->object->tag != EraserTag; }
  void OnPointerEnter(PointerEvent&) override { onPointer = true; }
  void OnPointerExit(PointerEvent&) override { onPointer = false; }

 private:
  Texel TexelAt(const Collider& area) const {
    auto [centre, half] = area.Bounds();
    Vector2 place = Pointer::position - (centre - half);
    auto along = [](float way, float side, int texels) {
      // Limited before the cast, so that a pointer far outside can't overflow the int. With 200
      // texels, a quarter of the side gives 50, and the farthest results are -200 and 400. A side
      // of zero gives 0.
      return side > 0 ? static_cast<int>(Clamp(way / side, -1, 2) * static_cast<float>(texels)) : 0;
    };
    return {along(place.x, 2 * half.x, texture->Width()), along(place.y, 2 * half.y, texture->Height())};
  }

  void UpdateTexture(Texel texel) {
    if (!drawing) lastPos = texel;
    int width = texture->Width(), height = texture->Height();
    int left = std::clamp(std::min(texel.x, lastPos.x) - eraseSize, 0, width);
    // The right and upper ends are exclusive, hence the 1: from x 50 to 60 with a radius of 20,
    // columns 30 to 80 are visited and right is 81. A stroke wholly outside leaves an empty range.
    int right = std::clamp(std::max(texel.x, lastPos.x) + eraseSize + 1, 0, width);
    int bottom = std::clamp(std::min(texel.y, lastPos.y) - eraseSize, 0, height);
    int top = std::clamp(std::max(texel.y, lastPos.y) + eraseSize + 1, 0, height);
    auto place = [](int x, int y) { return Vector2{static_cast<float>(x), static_cast<float>(y)}; };
    Vector2 from = place(lastPos.x, lastPos.y), to = place(texel.x, texel.y);
    for (int y = bottom; y < top; ++y)
      for (int x = left; x < right; ++x)
        if (DistanceToSegment(place(x, y), from, to) <= static_cast<float>(eraseSize)) ClearTexel(x + y * width);
    lastPos = texel;
    texture->Apply(bottom, top);
    // It takes more than the threshold: at 50 percent, a picture of 100 by 100 is done with 5001
    // texels, not with 5000.
    if (100 * static_cast<float>(cleared) <= thresholdPercent * static_cast<float>(width) * static_cast<float>(height))
      return;
    eraseDone = true;
    Transitions::BeginSet(transition);
  }

  void ClearTexel(int index) {
    auto place = static_cast<size_t>(index);
    texture->pixels[place] = {};
    // Strokes overlap, so a texel counts only the first time. One that was transparent from the
    // start counts as well.
    cleared += !isCleared[place];
    isCleared[place] = true;
  }

  Ref<SceneObject> eraser;  // none: the finger itself rubs
  float thresholdPercent = 50;
  int eraseSize = 20;           // radius in pixels of the picture
  Ref<SceneObject> transition;  // begins when so much is gone

  Ref<Image> image;
  Ref<Texture> texture;
  std::vector<bool> isCleared;
  int cleared = 0;
  Texel lastPos;
  bool drawing = false, eraseDone = false, onPointer = false, eraserOnObject = false;

  COMPONENT(ErasableImage, Component)
};
FIELDS(ErasableImage, eraser, thresholdPercent, eraseSize, transition)
