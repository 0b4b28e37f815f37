/*
 * Builds a maze from a picture, on a call or when generateNow is set, and also defines a tile that
 * vanishes under the player's ball.
 */
#include "engine/physics2d/Collider.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/minigames/maze/MazePicture.hpp"

// Puts up a maze that nobody plays in.
class MazeCreator : public Component {
 public:
  void GenerateMaze() {
    if (!map) return LogOf(object).Error("Maze cant be generated, no map is assigned.");
    map->Finish();
    MazeBuilding building(object, *map, {wallUnitBlock, floorUnitBlock, tileUnitBlock, playerUnit});
    building.GenerateWalls();
    // The walls are made and fitted into mazeSpace before any single element is placed.
    MazeBuilding::Fit(object, *map, mazeSpace);
    tableContainer = building.table, elementContainer = building.elements;
    // Each pixel is one cell, taken column by column: a map of 3 by 2 gives six calls, beginning
    // with (0, 0), (0, 1), (1, 0).
    for (int x = 0; x < map->Width(); ++x)
      for (int y = 0; y < map->Height(); ++y) building.GenerateMazeElement({x, y});
  }
  void OnFrame() override {
    // The flag is cleared as it is read, so setting it once builds one maze.
    if (std::exchange(generateNow, false)) GenerateMaze();
  }

 private:
  bool generateNow = false;
  Ref<SceneObject> wallUnitBlock, floorUnitBlock, tileUnitBlock, playerUnit;
  Ref<Texture> map;
  Vector2 mazeSpace{1040, 1300};
  Ref<SceneObject> tableContainer, elementContainer;

  COMPONENT(MazeCreator, Component)
};
FIELDS(MazeCreator, generateNow, wallUnitBlock, floorUnitBlock, tileUnitBlock, playerUnit, map, mazeSpace, GenerateMaze)

// A tile that is gone once the player's ball has touched it.
class RollTileController : public Component {
 public:
  void OnTriggerEntered(Ref<Collider> other) override {
    // The tile is only switched off, not destroyed, so it can be switched on again.
    if (other->object->tag == Core::Tag::Player) object->SetActive(false);
  }

  COMPONENT(RollTileController, Component)
};
FIELDS(RollTileController)
