#pragma once
#include "game/minigames/PlayBoard.hpp"
#include "game/minigames/RevealedLine.hpp"

namespace DrawTwoDots {

enum class DrawTwoDotsGameState { None, Drawing, Checking, Finalized };
enum class FailReason { None, WrongConnection, CollisionInside, CollisionWithOthers };

enum class FrameType { None = -1, Circle = 0, Square = 1, Triangle = 2, Pentagon = 3, Hexagon = 4 };

// Keeps lines inside, whatever the finger does.
class FrameController : public Component {
 public:
  // Whether the place is inside; otherwise gives the one of the border towards it.
  bool CheckBoundary(Vector2 inputPosition, Vector2& nearestPosition) const;

  void OnValidate() override;
  void OnCreated() override;

 private:
  FrameType _frameType = FrameType::Square;
  List<Vector2> _corners;  // in order around the frame
  float _circleRadius = 0;
  Vector2 _centerPosition;

  COMPONENT(FrameController, Component)
};

// A line between two dots, by their numbers; -1: not yet.
class LineData : public Shared {
 public:
  static constexpr float ObstacleRadius = 0.25f;

  LineData(int startIndex, Ref<SceneObject> line, Vector2 point);
  void AddPoint(Vector2 point);
  Vector2 LastPoint() const { return FingerPoints.back(); }
  // Whoever goes back on his line draws on from there.
  void WindBack();
  // Whether its newest part crosses an earlier one, and where.
  bool CheckCollisionInside(Vector2& intersection) const;
  bool IsHitBy(Vector2 from, Vector2 to) const;
  void Reset();

  int StartIndex = -1, EndIndex = -1;
  Ref<SceneObject> Line;
  List<Vector2> FingerPoints;
};

// The board: each dot wants to its twin of the same colour, and no two lines may meet.
class DrawTwoDotsController : public PlayBoard {
 public:
  Event<> OnSolved;

  // The nearest dot that has no line yet.
  bool TryGetNearestPoint(Vector2 position, float detectRadius, int& index) const;
  void ResetGame();
  void DrawHint();
  void ResetHints();
  const List<Ref<SceneObject>>& Dots() const { return _assignedPoints; }

  void OnCreated() override;
  void OnDisabled() override;

 protected:
  void OnPress(Vector2 place) override;
  void OnMove(Vector2 place) override;
  void OnLift(Vector2 place) override;

 private:
  Vector2 TranslateInput(Vector2 place);
  void Stir(const Ref<SceneObject>& dot);
  void CreateLine(int index);
  void CheckLine();
  bool TouchesTwin() const;
  void EndAtPoint(int index);
  void OnFail(FailReason failReason, Vector2 failPosition);
  void EndFailDisplay();
  void DropLine();
  void SetHappy(int pair, bool on);
  Routine ShowFail();
  Routine RevealHint();

  Ref<SceneObject> _lineTemplate;  // the line with the pair's colour comes last in it
  Ref<FrameController> _frame;
  Ref<SceneObject> _twoDimWorld;  // lines lie below it
  List<Color> _pointColors{{0, 0, 1}, {0, 1, 0}, {1, 0, 1}, {1, 235 / 255.0f, 4 / 255.0f},
                           {1, 0, 0}, {0, 1, 1}, {0, 0, 0}};
  // Two after two are twins. What lies below one is seen while it is happy.
  List<Ref<SceneObject>> _assignedPoints;
  List<Ref<RevealedLine>> _hintTubes;  // ways of the solution, one a pair
  float _startDetectRadius = 2, _endDetectRadius = 1;
  Ref<SceneObject> _failMark;
  Ref<SoundClip> _startSound, _joinSound, _failSound;

  List<Ref<LineData>> _activeLines;  // those that are finished
  Ref<LineData> _currentLine;
  bool _isSnappedToVertex = false;
  int _snappedVertexIndex = -1;
  Handle _activeMainHintRoutine, _failDisplayRoutine;
  DrawTwoDotsGameState _currentGameState = DrawTwoDotsGameState::None;

  COMPONENT(DrawTwoDotsController, PlayBoard)
};

}  // namespace DrawTwoDots
