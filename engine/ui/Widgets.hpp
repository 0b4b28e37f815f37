#pragma once
#include "engine/draw/Graphic.hpp"
#include "engine/draw/Sprite.hpp"
#include "engine/touch/PointerTarget.hpp"

namespace engine {

enum class ImageType { Simple, Sliced, Filled };
enum class FillMethod { Horizontal, Vertical };

// A picture that fills its rect. Without a sprite it draws nothing.
class Image : public Graphic {
 public:
  Ref<Sprite> sprite;
  Ref<Sprite> overrideSprite;  // drawn instead
  ImageType type = ImageType::Simple;
  bool keepAspect = false;
  bool fillCenter = true;             // of a sliced one
  float pixelsPerUnitMultiplier = 1;  // border units = border pixels / multiplier
  float fillAmount = 1;
  FillMethod fillMethod = FillMethod::Horizontal;
  int fillOrigin = 0;         // left 0, right 1; bottom 0, top 1
  float alphaHitMinimum = 0;  // 0: the whole rect catches touches

  // As large as the picture itself.
  void SetNativeSize();
  Ref<Sprite> Shown() const { return overrideSprite ? overrideSprite : sprite; }

  Vector2 PreferredSize() override;
  bool Catches(Vector2 place) const override;

 protected:
  void Draw(const DrawState& state, Color tint) override;

 private:
  bool IsSliced(const Sprite& shown) const { return type == ImageType::Sliced && shown.border != Vector4(); }
  // Units per pixel of the borders of a sliced one.
  float BorderScale(const Sprite& shown, Vector2 size) const;
  void DrawSliced(const DrawState& state, const Sprite& shown, Color tint) const;
  // The part of the rect that the picture covers.
  Rect Area(Rect rect, const Sprite& shown) const;

  COMPONENT(Image, Graphic)
};

// Any texture, also one that is drawn onto; a plain coloured area without one.
class RawImage : public Graphic {
 public:
  Ref<Texture> texture;

 protected:
  void Draw(const DrawState& state, Color tint) override;

  COMPONENT(RawImage, Graphic)
};

// Multiplies the opacity of its object and all below it.
class OpacityGroup : public Component {
 public:
  float opacity = 1;
  void OnBeforeDraw(DrawState& state) override { state.opacity *= opacity; }

  COMPONENT(OpacityGroup, Component)
};

// Shows and touches only what lies in its rect.
class RectMask : public Component {
 public:
  void OnBeforeDraw(DrawState& state) override;

  COMPONENT(RectMask, Component)
};

// Shows only what lies within the shape of a picture that fills its rect: water in a glass, a face in a round frame.
class PictureMask : public RectMask {
 public:
  Ref<Sprite> sprite;
  void OnBeforeDraw(DrawState& state) override;

  COMPONENT(PictureMask, RectMask)
};

class Button : public Component, public PointerTarget {
 public:
  bool interactable = true;
  Event<> click, pressed, released;

  void OnDisabled() override;
  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnPointerClick(PointerEvent& event) override;

 private:
  int fingers = 0;             // that press it
  bool mustBePressed = false;  // anew, since it was hidden under a finger

  COMPONENT(Button, Component)
};

}  // namespace engine
