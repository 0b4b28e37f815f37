/*
 * Fades a graphic by the opacity handed down and skips invisible ones.
 */
#include "engine/draw/Graphic.hpp"

namespace engine {

FIELDS(Graphic, takesTouches, blocksFingers)

void Graphic::OnDraw(DrawState& state) {
  Color tint = color.WithAlpha(color.a * state.opacity);
  if (visible && tint.a > 0) Draw(state, tint);
}

}  // namespace engine
