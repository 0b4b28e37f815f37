#pragma once
#include <string>

#include "engine/draw/Texture.hpp"

namespace engine {

// A part of a picture, as sprites and images show it. Compares by name.
class Sprite : public Shared {
 public:
  // The area is in pixels of the texture, the pivot 0 to 1 within it.
  static Ref<Sprite> Create(Ref<Texture> texture, Rect area, Vector2 pivot);

  Ref<Texture> texture;
  Rect area;
  Vector2 pivot{0.5f, 0.5f};
  // Left, bottom, right and top border of a sliced picture, in pixels.
  Vector4 border;
  float pixelsPerUnit = 100;
  std::string name;

  // The area as shares of the texture, for drawing.
  Rect TexturePart() const;
  // Opacity 0 to 1 at a place 0 to 1 within the area, for hit tests.
  float OpacityAt(Vector2 place) const;
};

}  // namespace engine
