#pragma once
#include "engine/core/List.hpp"
#include "engine/draw/Graphic.hpp"

namespace engine {

// What takes touches at a place of the screen, front to back, over all canvases.
List<Ref<Graphic>> HitTest(Vector2 point);

}  // namespace engine
