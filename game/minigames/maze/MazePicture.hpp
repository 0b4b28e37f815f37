#pragma once
#include "engine/draw/Texture.hpp"
#include "engine/scene/SceneObject.hpp"

// A place of a maze, or a way there: x to the right, y up.
struct MazeCell {
  int x = 0, y = 0;
  bool operator==(const MazeCell&) const = default;
  MazeCell operator+(MazeCell o) const { return {x + o.x, y + o.y}; }
};

// A maze is a little picture, a pixel for each cell: black walls, white tiles, and the player's place in magenta.
namespace MazePicture {

enum class Kind { Nothing, Wall, Tile, Player };
Kind KindAt(const Texture& map, MazeCell cell);
// By its letter as a swipe has it; nowhere for others.
MazeCell Step(char direction);

inline constexpr float CellSize = 100;  // as the pieces are drawn
// Seen from the middle of the maze.
Vector2 PlaceOf(const Texture& map, MazeCell cell);

}  // namespace MazePicture

// What a maze consists of. All pieces but the floor's are one cell large.
struct MazeTemplates {
  Ref<SceneObject> wallUnitBlock, floorUnitBlock, tileUnitBlock, playerUnit;
};

// Puts up a maze below an object: "Table" with the floor, "Elements" with a "Row" for each line of cells, from the back
// to the front. Around it stands a border of walls.
class MazeBuilding {
 public:
  MazeBuilding(Ref<SceneObject> maze, const Texture& map, const MazeTemplates& templates);

  void GenerateWalls();
  // None where nothing stands.
  Ref<SceneObject> GenerateMazeElement(MazeCell cell);
  // As large as the space allows.
  static void Fit(Ref<SceneObject> maze, const Texture& map, Vector2 space);

  Ref<SceneObject> table, elements;

 private:
  Ref<SceneObject> Place(const Ref<SceneObject>& unit, const Ref<SceneObject>& below, MazeCell cell);
  Ref<SceneObject> Row(int y);

  const Texture& map;
  MazeTemplates templates;
};
