#pragma once
#include "game/levels/framework/toolkit/ThreeDimWorldControllerBase.hpp"
#include "game/levels/framework/toolkit/TouchQueue.hpp"
#include "game/minigames/maze/MazePicture.hpp"

enum class RollerGameState { Idle, Rolling, Finalized };

// A ball in a maze rolls as far as it can, and paints every tile on its way. Painted all over, the level is won.
class RollerSplatGameController : public ThreeDimWorldControllerBase {
 public:
  RollerGameState currentGameState = RollerGameState::Idle;

  // N, E, S or W.
  void OnFingerSwipe(char swipeDirection) override;
  void OnFingerDown(Vector2) override {}
  void OnFingerUp() override {}
  void OnFingerDrag(Vector2) override {}
  void OnFingerTap(Vector2) override {}

  void OnStarted() override;
  void OnFrame() override;

 private:
  void GenerateMaze();
  void Roll(char way);
  void Bump(MazeCell step);
  void Enter(MazeCell cell);
  void Arrive();
  void CheerAround();
  void ShowBall();
  int CellsToGo() const {
    return std::abs(targetLocation.x - currentLocation.x + targetLocation.y - currentLocation.y);
  }
  bool IsRoad(MazeCell cell) const;

  Vector2 mazeSpace{1040, 1300};  // that it may fill
  Ref<SceneObject> maze, wallUnitBlock, floorUnitBlock, tileUnitBlock, playerUnit;
  float speed = 10;  // cells a second
  Ref<Texture> map;
  List<bool> roadMap;  // walls and empty cells are none
  MazeCell currentLocation, targetLocation;
  float roadToGo = 0;  // cells
  char currentDirection = 'U';
  TouchQueue<char> swipes;
  Ref<SceneObject> playerInstance, elements;
  OrderedMap<int, Ref<SceneObject>> tiles;  // by x + y * width
  int remainingTileCount = 0;

  COMPONENT(RollerSplatGameController, ThreeDimWorldControllerBase)
};
