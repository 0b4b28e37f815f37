/*
 * Reads a picture as a maze and puts up copies of the templates for its pixels. KindAt tells a
 * cell's kind by exact colour, and PlaceOf gives its position about the maze's middle. The
 * constructor makes the rows first, because walls and the player are later put into them by child
 * index.
 */
#include "game/minigames/maze/MazePicture.hpp"

#include "engine/scene/Component.hpp"

namespace MazePicture {

Kind KindAt(const Texture& map, MazeCell cell) {
  if (cell.x < 0 || cell.y < 0 || cell.x >= map.Width() || cell.y >= map.Height()) return Kind::Nothing;
  auto pixel = map.pixels[static_cast<size_t>(cell.x + cell.y * map.Width())];
  if (pixel == Pixel{0, 0, 0, 255}) return Kind::Wall;
  if (pixel == Pixel{255, 255, 255, 255}) return Kind::Tile;
  return pixel == Pixel{255, 0, 255, 255} ? Kind::Player : Kind::Nothing;
}

MazeCell Step(char direction) {
  switch (direction) {
    case 'N': return {0, 1};
    case 'E': return {1, 0};
    case 'S': return {0, -1};
    case 'W': return {-1, 0};
    default: return {};
  }
}

Vector2 PlaceOf(const Texture& map, MazeCell cell) {
  // In a map 5 wide, x 0 gives (0 - 5 + 1) * 50 = -200, x 2 gives 0 and x 4 gives 200.
  return Vector2{static_cast<float>(2 * cell.x - map.Width() + 1), static_cast<float>(2 * cell.y - map.Height() + 1)} *
         (CellSize / 2);
}

}  // namespace MazePicture

MazeBuilding::MazeBuilding(Ref<SceneObject> maze, const Texture& map, const MazeTemplates& templates)
    : table(NewObject("Table", maze)), elements(NewObject("Elements", maze)), map(map), templates(templates) {
  // Row relies on this order: with height 5, y 5 is child 0 and y -1 is child 6.
  for (int y = map.Height(); y >= -1; --y) NewObject("Row", elements);
}

Ref<SceneObject> MazeBuilding::Row(int y) { return elements->Child(map.Height() - y); }

Ref<SceneObject> MazeBuilding::Place(const Ref<SceneObject>& unit, const Ref<SceneObject>& below, MazeCell cell) {
  auto piece = Copy(unit, below);
  piece->anchoredPosition += MazePicture::PlaceOf(map, cell);
  return piece;
}

void MazeBuilding::GenerateWalls() {
  for (int y = map.Height(); y >= -1; --y)
    for (int x = -1; x <= map.Width(); ++x)
      if (x < 0 || y < 0 || x == map.Width() || y == map.Height()) Place(templates.wallUnitBlock, Row(y), {x, y});
}

Ref<SceneObject> MazeBuilding::GenerateMazeElement(MazeCell cell) {
  using MazePicture::Kind;
  auto kind = MazePicture::KindAt(map, cell);
  if (kind == Kind::Nothing) return nullptr;
  if (kind == Kind::Wall) return Place(templates.wallUnitBlock, Row(cell.y), cell);
  // The floor must come directly before the tile, since the controller's Enter finds it at the
  // sibling index before the tile's.
  Place(templates.floorUnitBlock, table, cell);
  return kind == Kind::Tile ? Place(templates.tileUnitBlock, table, cell)
                            : Place(templates.playerUnit, Row(cell.y), cell);
}

void MazeBuilding::Fit(Ref<SceneObject> maze, const Texture& map, Vector2 space) {
  constexpr float Border = 2, Largest = 1.4f;
  // The border is one cell on each side. In 1040 by 1300, a 10 by 10 map gets 1040 / 12 = 86.7
  // units a cell, a scale of 0.87; a 4 by 4 map stops at 1.4.
  float scale = std::min({space.x / (static_cast<float>(map.Width()) + Border),
                          space.y / (static_cast<float>(map.Height()) + Border), Largest * MazePicture::CellSize}) /
                MazePicture::CellSize;
  maze->localScale = {scale, scale, 1};
}
