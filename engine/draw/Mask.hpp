#pragma once
#include "engine/draw/Painter.hpp"

namespace engine::Painter {

// What is drawn from here on is seen only where the picture is opaque. The picture stands upright; PopClip ends it.
void PushMask(const Ref<Texture>& texture, Vector2 corner, Vector2 right, Vector2 up, Rect uv);

}  // namespace engine::Painter
