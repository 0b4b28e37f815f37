#pragma once
#include <array>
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
  // The nine parts of a sliced one of this size, row by row from the lower left: its place and its share of the
  // texture. A border's pixel is so many units wide.
  struct Slice {
    Rect place, uv;
  };
  std::array<Slice, 9> Slices(Vector2 size, float unitsPerPixel) const;
  // Opacity 0 to 1 at a place 0 to 1 within the area, for hit tests.
  float OpacityAt(Vector2 place) const;
  void OnWanted() override;
};

}  // namespace engine
