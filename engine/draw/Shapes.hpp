#pragma once
#include "engine/core/Table.hpp"
#include "engine/draw/Texture.hpp"

namespace engine {

enum class ShapeKind { Box, Ellipse, Polygon, Star, Line };

// One drawn form. Places count in pixels from the picture's middle, y up. What reaches beyond the picture's size is
// cut, half of a soft edge included.
//
// A picture is a file "<name>.shapes": { "size": [200, 200], "border": [30, 30, 30, 30], "shapes": [
//   { "kind": "Box", "size": [180, 180], "radius": 30, "fill": "#FFD54A", "fillTo": "#FFB020",
//     "line": 8, "outline": "#7A4A00", "shadow": 10 },
//   { "kind": "Ellipse", "size": [30, 60], "at": [0, 50], "copies": 6, "fill": "#FF8AB0" },
//   { "kind": "Polygon", "points": [[-40, 0], [0, 60], [40, 0]], "smooth": true, "fill": "#FFFFFF" } ] }
struct Shape {
  ShapeKind kind = ShapeKind::Box;
  Vector2 at, size{100, 100};
  float turn = 0;             // degrees, counter-clockwise
  float radius = 0;           // rounds a box's corners, lets a polygon grow; the inner one of a star, as a share
  int corners = 5;            // of a star
  List<Vector2> points;       // of a polygon or line
  bool smooth = false;        // curves through the points
  Color fill;                 // at the top
  Color fillTo{0, 0, 0, -1};  // at the bottom; without opacity given it is the same
  float line = 0;             // width of the outline, inside the form; of a line its own
  Color outline{0, 0, 0, 1};
  float shadow = 0;     // how far a soft shadow reaches, below and around
  float soft = 1;       // over how many pixels the edge fades: glows, light, cheeks
  int copies = 1;       // so many, turned evenly around the picture's middle: petals, rays
  bool mirror = false;  // once more on the other side: eyes, ears, wings
  bool inside = false;  // only on what is drawn before it: stripes of a shirt, what fills a glass
};

struct Picture : Shared {
  Vector2 size{100, 100}, pivot{0.5f, 0.5f};
  Vector4 border;
  float pixelsPerUnit = 100;
  List<Shape> shapes;

  COMPONENT(Picture, Shared)
};

// On any thread.
std::vector<Pixel> DrawPixels(int width, int height, const List<Shape>& shapes);
Ref<Texture> DrawShapes(int width, int height, const List<Shape>& shapes);

}  // namespace engine
