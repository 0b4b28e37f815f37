/*
 * Runs the maze from swipe to win. Swipes wait in a queue until the ball is idle; then Roll fixes
 * the target cell, and OnFrame counts roadToGo down to it. currentLocation follows cell by cell
 * through Enter, which paints, while ShowBall derives the drawn position from the target and the
 * road left. Arrive either frees the ball for the next swipe or ends the level.
 */
#include "game/minigames/maze/RollerSplatGameController.hpp"

#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/minigames/worlds/Feel.hpp"

FIELDS(RollerSplatGameController, mazeSpace, maze, wallUnitBlock, floorUnitBlock, tileUnitBlock, (playerUnit, Needed()),
       speed, map)

using MazePicture::CellSize;

void RollerSplatGameController::OnStarted() {
  // Without a map playerInstance stays null, so OnFingerSwipe queues nothing and OnFrame has
  // nothing to roll.
  if (!map) return LogOf(object).Error("Maze cant be generated, no map is assigned.");
  map->Finish();
  GenerateMaze();
}

void RollerSplatGameController::GenerateMaze() {
  using MazePicture::Kind;
  MazeBuilding building(maze, *map, {wallUnitBlock, floorUnitBlock, tileUnitBlock, playerUnit});
  building.GenerateWalls();
  MazeBuilding::Fit(maze, *map, mazeSpace);
  elements = building.elements;
  roadMap.assign(static_cast<size_t>(map->Width() * map->Height()), false);
  for (int x = 0; x < map->Width(); ++x)
    for (int y = 0; y < map->Height(); ++y) {
      MazeCell cell{x, y};
      auto element = building.GenerateMazeElement(cell);
      auto kind = MazePicture::KindAt(*map, cell);
      // The player's own cell is road, too, so that the ball can roll back over it. It has no tile
      // and is not counted among those to paint.
      roadMap[x + y * map->Width()] = kind == Kind::Tile || kind == Kind::Player;
      if (kind == Kind::Tile) tiles.Set(x + y * map->Width(), element);
      if (kind == Kind::Player) playerInstance = element, currentLocation = targetLocation = cell;
    }
  remainingTileCount = tiles.Count();
}

bool RollerSplatGameController::IsRoad(MazeCell cell) const {
  bool isInside = cell.x >= 0 && cell.y >= 0 && cell.x < map->Width() && cell.y < map->Height();
  return isInside && roadMap[cell.x + cell.y * map->Width()];
}

void RollerSplatGameController::OnFingerSwipe(char swipeDirection) {
  // A letter without a step must not get into the queue: with a step of zero, the search for the
  // target in Roll would never end.
  if (playerInstance && MazePicture::Step(swipeDirection) != MazeCell()) swipes.Add(swipeDirection);
}

void RollerSplatGameController::Roll(char way) {
  currentDirection = way;
  auto step = MazePicture::Step(way);
  // The ball goes on until the next cell is no road. From (1, 2) with 'E' and a wall at x 5, the
  // target is (4, 2) and the road is 3 cells.
  targetLocation = currentLocation;
  while (IsRoad(targetLocation + step)) targetLocation = targetLocation + step;
  // The state stays Idle after a bump, so OnFrame takes the next waiting swipe in the same frame.
  if (targetLocation == currentLocation) return Bump(step);
  currentGameState = RollerGameState::Rolling;
  roadToGo = static_cast<float>(CellsToGo());
  Feel::Sound("Whoosh");
}

// There is a wall.
void RollerSplatGameController::Bump(MazeCell step) {
  constexpr float Way = 16, Time = 0.2f;
  Feel::Sound("KnockWood");
  Feel::Vibrate(Feel::UIVibrationType::Selection);
  if (playerInstance->ChildCount() == 0) return;
  Vector2 way{static_cast<float>(step.x), static_cast<float>(step.y)};
  // The child is moved, not the player's object itself, whose position ShowBall sets.
  Tweens::PunchPosition(playerInstance->Child(0), way * Way, Time, 1, 0);
}

void RollerSplatGameController::OnFrame() {
  constexpr float Near = 0.1f;
  while (currentGameState == RollerGameState::Idle && !swipes.empty()) Roll(swipes.TakeNext());
  if (currentGameState != RollerGameState::Rolling) return;
  // With 3 cells to go, speed 10 and a frame of 0.016 s, 2.84 are left; the whole part 2 is less
  // than 3, so the first cell is entered as soon as the ball sets out. A frame of 0.25 s leaves
  // 0.5 and enters all three. Below 0 the loop could run past the target.
  roadToGo = std::max(0.0f, roadToGo - speed * Time::dt);
  // A long frame may take it over several.
  while (static_cast<int>(roadToGo) < CellsToGo()) Enter(currentLocation + MazePicture::Step(currentDirection));
  // With less than one cell left, the loop above has already entered the target, so
  // currentLocation is right for the next Roll.
  if (roadToGo <= Near) Arrive();
  ShowBall();
}

void RollerSplatGameController::Enter(MazeCell cell) {
  currentLocation = cell;
  auto tile = tiles.Get(cell.x + cell.y * map->Width(), nullptr);
  // A painted tile is inactive, so crossing it again does not lower the count twice.
  if (!tile || !tile->IsActive()) return;
  tile->SetActive(false);
  --remainingTileCount;
  // What was below it pops up.
  auto painted = tile->Parent()->Child(tile->SiblingIndex() - 1);
  painted->localScale = {0.6f, 0.6f, 1};
  Tweens::Scale(painted, 1, 0.2f)->SetEase(Ease::OutBack);
}

void RollerSplatGameController::Arrive() {
  roadToGo = 0;
  bool isVertical = MazePicture::Step(currentDirection).x == 0;
  // Flattened along the way it came, then back to full size.
  playerInstance->localScale = isVertical ? Vector3{1.2f, 0.8f, 1} : Vector3{0.8f, 1.2f, 1};
  Tweens::Scale(playerInstance, 1, 0.2f)->SetEase(Ease::OutBack);
  Feel::Sound("KnockWood");
  Feel::Vibrate(Feel::UIVibrationType::Soft);
  // Finalized is neither Idle nor Rolling, so OnFrame does nothing from the next frame on, even
  // with swipes still waiting.
  currentGameState = remainingTileCount > 0 ? RollerGameState::Idle : RollerGameState::Finalized;
  if (remainingTileCount > 0) return;
  CheerAround();
  OnSuccessDelegate.Raise(0);
}

// The walls hop in a wave that begins where the ball stands.
void RollerSplatGameController::CheerAround() {
  constexpr float PerCell = 0.07f, Rise = 0.12f, Fall = 0.16f, Height = 34, JumpTime = 0.5f;
  for (auto row : elements->Children())
    for (auto wall : row->Children()) {
      if (wall == playerInstance) continue;
      float ground = wall->anchoredPosition.y;
      Vector2 way = wall->anchoredPosition - playerInstance->anchoredPosition;
      // The delay grows with the distance: a wall two cells away, 200 units, waits 2 * 0.07 = 0.14
      // s.
      Sequence::Make(wall)
          ->AppendInterval(way.Length() / CellSize * PerCell)
          ->Append(Tweens::MoveAnchoredAxis(wall, Axis::Y, ground + Height, Rise))
          ->Append(Tweens::MoveAnchoredAxis(wall, Axis::Y, ground, Fall)->SetEase(Ease::InQuad));
    }
  if (playerInstance->ChildCount() > 0) Tweens::PunchPosition(playerInstance->Child(0), {0, CellSize / 2}, JumpTime, 2);
}

// In front of the walls of its own row, behind those of the next one.
void RollerSplatGameController::ShowBall() {
  auto step = MazePicture::Step(currentDirection);
  // Measured back from the target: rolling east with 2.84 cells to go, the ball is drawn 284 units
  // to its left.
  Vector2 back = Vector2{static_cast<float>(step.x), static_cast<float>(step.y)} * (-roadToGo * CellSize);
  Vector2 before = playerInstance->anchoredPosition;
  playerInstance->anchoredPosition = MazePicture::PlaceOf(*map, targetLocation) + back + playerUnit->anchoredPosition;
  auto row = elements->Child(map->Height() - currentLocation.y);
  if (playerInstance->Parent() != row) playerInstance->SetParent(row, Keep::Local);
  constexpr float Roll = 1.6f;  // degrees a unit
  Vector2 way = playerInstance->anchoredPosition - before;
  if (playerInstance->ChildCount() == 0) return;
  auto face = playerInstance->Child(0);
  // Right and down turn it one way, left and up the other. A cell of 100 units to the right
  // changes the angle by -160 degrees.
  face->SetLocalAngles(face->LocalAngles() - Vector3{0, 0, (way.x - way.y) * Roll});
}
