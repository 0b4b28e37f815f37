/*
 * Pushes the shape of the object's image as a mask and counts it in the draw state; without a
 * texture it pushes none.
 */
#include "engine/ui/ImageMask.hpp"

namespace engine {

FIELDS(ImageMask)

void ImageMask::OnBeforeDraw(DrawState& state) {
  auto image = object->Get<Image>();
  auto shown = image ? image->Shown() : nullptr;
  if (!shown || !shown->texture) return;
  Painter::PushMask(shown->texture, state.ToPixel(state.corner), state.Edge({state.size.x, 0}),
                    state.Edge({0, state.size.y}), shown->TexturePart());
  ++state.clips;
}

}  // namespace engine
