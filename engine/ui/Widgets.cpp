/*
 * Draws sprites and textures as textured quads, clips what lies below a mask, and turns finger
 * events into button events. An Image first picks the sprite it shows, then takes one of three
 * ways: a sliced border, a filled share or the plain rect. Its hit test uses the same Area and
 * BorderScale as the drawing, so a change to either moves both what is seen and what is touched.
 * Masks push onto the painter's clips and count that in the DrawState that is handed to them.
 */
#include "engine/ui/Widgets.hpp"

#include <algorithm>

namespace engine {

ENUMERATION(ImageType, Simple, Sliced, Filled)
ENUMERATION(FillMethod, Horizontal, Vertical)
FIELDS(Image, sprite, overrideSprite, type, keepAspect, fillCenter, pixelsPerUnitMultiplier, fillAmount, fillMethod,
       fillOrigin, alphaHitMinimum, SetNativeSize)
FIELDS(RawImage, texture)
FIELDS(OpacityGroup, opacity)
FIELDS(RectMask)
FIELDS(PictureMask, sprite)
FIELDS(Button, interactable, click, pressed, released)

namespace {

// A quad is one corner and two edge vectors in pixels, so it stays right when the object is
// turned.
void DrawPart(const DrawState& state, const Ref<Texture>& texture, Rect local, Rect uv, Color tint) {
  Painter::Quad(texture, state.ToPixel({local.x, local.y}), state.Edge({local.width, 0}), state.Edge({0, local.height}),
                uv, tint);
}

// Which part of a sliced picture, 0 to 1, is shown at a place along one side.
float PartAt(float place, float side, float low, float high, float pixels, float scale) {
  // With side 200, low 10, high 20, pixels 100 and scale 2 the far border starts at 160. Place 10
  // gives 0.05, place 90 gives 0.45 and place 180 gives 0.9.
  float end = side - high * scale;
  if (place < low * scale) return place / scale / pixels;
  if (place >= end) return 1 - (side - place) / scale / pixels;
  // Only reached where place lies between the two borders, so the stretch divided by is longer
  // than 0.
  return (low + (place - low * scale) / (end - low * scale) * (pixels - low - high)) / pixels;
}

}  // namespace

void Image::SetNativeSize() {
  if (auto shown = Shown()) object->SetSize({shown->area.width, shown->area.height});
}

Vector2 Image::PreferredSize() {
  auto shown = Shown();
  return shown ? Vector2{shown->area.width, shown->area.height} : Vector2();
}

// The place is a share of the rect, 0 to 1 each way. A filled picture is tested over its whole
// area, whatever fillAmount is.
bool Image::Catches(Vector2 place) const {
  auto shown = Shown();
  if (alphaHitMinimum <= 0 || !shown) return true;
  Vector2 size = object->Size(), point = place * size;
  if (IsSliced(*shown)) {
    auto& border = shown->border;
    float scale = BorderScale(*shown, size);
    return shown->OpacityAt({PartAt(point.x, size.x, border.x, border.z, shown->area.width, scale),
                             PartAt(point.y, size.y, border.y, border.w, shown->area.height, scale)}) >=
           alphaHitMinimum;
  }
  Rect area = Area({0, 0, size.x, size.y}, *shown);
  // Contains comes first: beside a picture that keeps its aspect there is no pixel whose opacity
  // could be asked for.
  return area.Contains(point) &&
         shown->OpacityAt({(point.x - area.x) / area.width, (point.y - area.y) / area.height}) >= alphaHitMinimum;
}

// The smaller factor wins and the rest is split evenly. A 50 by 50 sprite in a 200 by 100 rect is
// scaled by 2 and starts at x 50.
Rect Image::Area(Rect rect, const Sprite& shown) const {
  if (!keepAspect || type == ImageType::Sliced || shown.area.width <= 0 || shown.area.height <= 0) return rect;
  float scale = std::min(rect.width / shown.area.width, rect.height / shown.area.height);
  Vector2 size{shown.area.width * scale, shown.area.height * scale};
  return {rect.x + (rect.width - size.x) / 2, rect.y + (rect.height - size.y) / 2, size.x, size.y};
}

void Image::Draw(const DrawState& state, Color tint) {
  auto shown = Shown();
  if (!shown || !shown->texture) return;
  if (IsSliced(*shown)) return DrawSliced(state, *shown, tint);
  Rect area = Area({state.corner.x, state.corner.y, state.size.x, state.size.y}, *shown), uv = shown->TexturePart();
  if (type == ImageType::Filled) {
    // A share of 0.25 from the right skips 0.75: 100 units wide, it is drawn from 75 on. The same
    // cut is made in the texture, so the picture is uncovered, not squeezed.
    float share = Clamp(fillAmount, 0, 1), skipped = fillOrigin == 1 ? 1 - share : 0;
    if (share <= 0) return;
    if (fillMethod == FillMethod::Horizontal) {
      area = {area.x + area.width * skipped, area.y, area.width * share, area.height};
      uv = {uv.x + uv.width * skipped, uv.y, uv.width * share, uv.height};
    } else {
      area = {area.x, area.y + area.height * skipped, area.width, area.height * share};
      uv = {uv.x, uv.y + uv.height * skipped, uv.width, uv.height * share};
    }
  }
  DrawPart(state, shown->texture, area, uv, tint);
}

// Borders shrink together when they would overlap. With a multiplier of 2, borders of 40 and 40
// pixels want 40 units; a rect 20 wide halves the scale from 0.5 to 0.25, and they just fit. The
// lower limits keep a multiplier or border of 0 from dividing by 0.
float Image::BorderScale(const Sprite& shown, Vector2 size) const {
  auto& border = shown.border;
  float scale = 1 / std::max(pixelsPerUnitMultiplier, 0.01f);
  return scale * std::min({1.0f, size.x / std::max((border.x + border.z) * scale, 1e-3f),
                           size.y / std::max((border.y + border.w) * scale, 1e-3f)});
}

// Corners keep their size, edges stretch one way, the middle both.
void Image::DrawSliced(const DrawState& state, const Sprite& shown, Color tint) const {
  constexpr size_t Center = 4;
  auto slices = shown.Slices(state.size, BorderScale(shown, state.size));
  for (size_t i = 0; i < slices.size(); ++i) {
    auto& [place, uv] = slices[i];
    if ((i == Center && !fillCenter) || place.width <= 0 || place.height <= 0) continue;
    DrawPart(state, shown.texture, {state.corner.x + place.x, state.corner.y + place.y, place.width, place.height}, uv,
             tint);
  }
}

// Unlike in Image, a missing texture doesn't end the drawing, since the tint alone makes a plain
// area.
void RawImage::Draw(const DrawState& state, Color tint) {
  DrawPart(state, texture, {state.corner.x, state.corner.y, state.size.x, state.size.y}, {0, 0, 1, 1}, tint);
}

void RectMask::OnBeforeDraw(DrawState& state) {
  // The painter clips upright: around a turned one.
  Vector2 corner = state.ToPixel(state.corner), a = state.Edge({state.size.x, 0}), b = state.Edge({0, state.size.y});
  // The box around both edges: with edges (30, 40) and (-40, 30) it starts 40 left of the corner
  // and is 70 wide and 70 high.
  Painter::PushClip({corner.x + std::min(a.x, 0.0f) + std::min(b.x, 0.0f),
                     corner.y + std::min(a.y, 0.0f) + std::min(b.y, 0.0f), std::fabs(a.x) + std::fabs(b.x),
                     std::fabs(a.y) + std::fabs(b.y)});
  ++state.clips;
}

void PictureMask::OnBeforeDraw(DrawState& state) {
  // RectMask counts its own clip, so returning here keeps it from being counted twice.
  if (!sprite || !sprite->texture) return RectMask::OnBeforeDraw(state);
  Painter::PushMask(sprite->texture, state.ToPixel(state.corner), state.Edge({state.size.x, 0}),
                    state.Edge({0, state.size.y}), sprite->TexturePart());
  ++state.clips;
}

// Shown again, perhaps for another question, it does not take the old press for an answer.
void Button::OnDisabled() { mustBePressed |= std::exchange(fingers, 0) > 0; }
// Any new press lifts the ban that OnDisabled left, even one on a button that isn't interactable.
void Button::OnPointerDown(PointerEvent&) {
  mustBePressed = false;
  if (!interactable) return;
  ++fingers;
  pressed.RaiseGuarded();
}
// Also when it was switched off meanwhile, so that nothing stays pressed.
void Button::OnPointerUp(PointerEvent&) {
  // Such a finger was not counted when it went down, or OnDisabled has forgotten it since; either
  // way it gets no released.
  if (fingers == 0) return;
  --fingers;
  released.RaiseGuarded();
}
// What counts is whether the button is interactable now, not when the finger went down.
void Button::OnPointerClick(PointerEvent&) {
  if (interactable && !mustBePressed) click.RaiseGuarded();
}

}  // namespace engine
