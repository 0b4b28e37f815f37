/*
 * Declares the game of two balls and drawn ground, with its touch handling, its state and the
 * objects it must clean up.
 */
#pragma once
#include "engine/draw/WorldGraphics.hpp"
#include "engine/physics2d/Collider.hpp"
#include "game/levels/framework/toolkit/ThreeDimWorldControllerBase.hpp"

// Drawing lasts until StartGame, BallsInMotion until the balls touch or one is lost, and Finalized
// until ResetGame.
enum class LoveBallGameState { None = 0, Drawing = 1, BallsInMotion = 2, Finalized = 3 };

// Two balls hang in the air. What the player draws becomes solid ground, on which they shall roll together.
class LoveBallGameController : public ThreeDimWorldControllerBase {
 public:
  LoveBallGameState currentGameState = LoveBallGameState::None;

  void StartGame();
  void ResetGame();

  void OnCreated() override;
  void OnFrame() override;
  void OnFingerDown(Vector2 position) override;
  void OnFingerDrag(Vector2 position) override;
  void OnFingerUp() override;
  // Overridden with nothing, so a tap has no effect beyond finger down and up.
  void OnFingerTap(Vector2) override {}

 private:
  Vector2 FingerPoint() const;
  void AddLinePoint(Vector2 point);
  void ShowPencil(bool on);
  void BakeLine();
  void ForgetFallen();
  void PutBallsBack();
  bool HasLeft(const SceneObject& ball) const;

  Ref<SceneObject> lineTemplate;  // one or more lines over each other
  Ref<SceneObject> twoDimWorld;
  float minDrawDistance = 0.1f, lineThickness = 1;
  Ref<SceneObject> maleBall, femaleBall, currentLine, pencil;
  // linePoints holds the stroke as drawn until BakeLine makes it relative to its middle; the next
  // finger down clears it.
  List<Vector2> fingerPoints, linePoints;
  List<Ref<SceneObject>> drawnMeshList;
  Vector2 maleBallInitialLocation, femaleBallInitialLocation;
  float ballRadius = 1;
  // Added anew by each start and destroyed by PutBallsBack, so they are only read while the balls
  // are in motion.
  Ref<CircleCollider> maleCollider, femaleCollider;

  COMPONENT(LoveBallGameController, ThreeDimWorldControllerBase)
};
