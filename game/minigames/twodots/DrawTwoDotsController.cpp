/*
 * Turns presses, moves and lifts of the finger into lines that join pairs of dots. A press near a
 * free dot makes the current line, moves lengthen and test it, and reaching the twin hands it over
 * to the finished ones; a wrong dot or a crossing holds the board under a mark until that mark is
 * taken away. The game state decides which of the finger's events count, so the line and the state
 * have to change together. Dots 2n and 2n + 1 are twins: index / 2 gives the pair and its colour,
 * index ^ 1 the other dot.
 */
#include "game/minigames/twodots/DrawTwoDotsController.hpp"

#include <algorithm>

#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/kinds/GameCellManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"

using Core::Managers::AudioManager, Core::UI::GameScreenController;
using PellucorGames::VibratorModule::UIVibrationType;

namespace DrawTwoDots {

ENUMERATION(FailReason, None, WrongConnection, CollisionInside, CollisionWithOthers)
FIELDS(DrawTwoDotsController, _lineTemplate, _frame, _twoDimWorld, _pointColors, _assignedPoints, _hintTubes,
       _startDetectRadius, _endDetectRadius, (_failMark, Needed()), _startSound, _joinSound, _failSound, ResetGame,
       DrawHint)

void DrawTwoDotsController::OnCreated() {
  // There must be a colour for each tube; the default list has seven.
  for (int pair = 0; pair < _hintTubes.Count(); ++pair) _hintTubes[pair]->color = _pointColors[pair];
  ResetHints();
}

// Its routines do not go on afterwards.
void DrawTwoDotsController::OnDisabled() {
  // Without this the mark and the failed line would still be there when the board comes back.
  EndFailDisplay();
  ResetHints();
}

Vector2 DrawTwoDotsController::TranslateInput(Vector2 place) {
  Vector2 inside = place;
  if (_frame) _frame->CheckBoundary(place, inside);
  // The point has been drawn back to the border by now, so a finger outside the frame can still
  // catch a dot near the edge. OnMove reads the two members set here, which hold only until the
  // next call.
  _isSnappedToVertex = TryGetNearestPoint(inside, _endDetectRadius, _snappedVertexIndex);
  return _isSnappedToVertex ? _assignedPoints[_snappedVertexIndex]->anchoredPosition : inside;
}

bool DrawTwoDotsController::TryGetNearestPoint(Vector2 position, float detectRadius, int& index) const {
  index = -1;
  for (int i = 0; i < _assignedPoints.Count(); ++i) {
    // The dot the line began at counts as taken, or moves close to it would snap back to it.
    bool isTaken = _currentLine && _currentLine->StartIndex == i;
    for (auto& line : _activeLines) isTaken |= line->StartIndex == i || line->EndIndex == i;
    float distance = (_assignedPoints[i]->anchoredPosition - position).Length();
    // The radius shrinks with each find, so the nearest wins: with radius 1 and dots at 0.8 and
    // 0.5, the first sets it to 0.8 and the second still gets under that.
    if (!isTaken && distance < detectRadius) detectRadius = distance, index = i;
  }
  return index >= 0;
}

void DrawTwoDotsController::OnPress(Vector2 place) {
  ResetHints();
  EndFailDisplay();  // who draws on has seen it
  // A failed line has just been cleared away, so this turns away only a press during drawing or on
  // a solved board.
  if (_currentGameState != DrawTwoDotsGameState::None) return;
  Vector2 point = TranslateInput(place);
  int index = 0;
  if (!TryGetNearestPoint(point, _startDetectRadius, index)) {
    constexpr float BodyRadius = 0.7f;
    for (auto& dot : _assignedPoints)  // who is joined only answers
      if ((dot->anchoredPosition - place).Length() < BodyRadius) Stir(dot);
    return LogOf(*this).DebugFormat("No Point at {0}, {1}", point.x, point.y);
  }
  CreateLine(index);
  _currentGameState = DrawTwoDotsGameState::Drawing;
}

void DrawTwoDotsController::Stir(const Ref<SceneObject>& dot) {
  constexpr float Angle = 14, Time = 0.35f;
  constexpr int Swings = 3;
  Tweens::PunchRotation(dot, {0, 0, Angle}, Time, Swings);
  Transitions::PlaySound(_startSound);
}

void DrawTwoDotsController::CreateLine(int index) {
  // A line's picture stays in the world until its Reset, so merely overwriting the current line
  // would leave the old one behind.
  DropLine();
  auto line = Copy(_lineTemplate, _twoDimWorld);
  // Dots 4 and 5 both give colour 2. Only the last graphic of the copy takes it.
  line->GetAllDown<LineGraphic>(WithInactive).back()->color = _pointColors[index / 2];
  line->SetActive(true);
  Stir(_assignedPoints[index]);
  Vector2 point = _assignedPoints[index]->anchoredPosition;
  _currentLine = New<LineData>(index, line, point);
  LogOf(*this).DebugFormat("Started drawing at {0}, {1}", point.x, point.y);
}

void DrawTwoDotsController::OnMove(Vector2 place) {
  constexpr float MinDrawDistance = 0.1f;
  if (_currentGameState != DrawTwoDotsGameState::Drawing || !_currentLine) return;
  Vector2 point = TranslateInput(place);
  // Tiny steps are not added, so a trembling finger does not fill the list.
  bool isNew = (point - _currentLine->LastPoint()).Length() > MinDrawDistance;
  if (isNew) _currentLine->AddPoint(point);
  // Catching a dot counts even if the step was too short to be added. From dot 4, dot 5 gives the
  // same pair 2 and joins, while dot 6 gives 3 and fails.
  if (_isSnappedToVertex) {
    if (_snappedVertexIndex / 2 == _currentLine->StartIndex / 2) EndAtPoint(_snappedVertexIndex);
    else OnFail(FailReason::WrongConnection, point);
  } else if (isNew) {
    CheckLine();
  }
}

void DrawTwoDotsController::CheckLine() {
  // Going back must be cut off first, or it would be taken for a crossing. The start and the last
  // point remain in any case, so there are two points for the newest part below.
  _currentLine->WindBack();
  Vector2 crossing, to = _currentLine->LastPoint();
  if (_currentLine->CheckCollisionInside(crossing)) return OnFail(FailReason::CollisionInside, crossing);
  Vector2 from = _currentLine->FingerPoints[_currentLine->FingerPoints.Count() - 2];
  // IsHitBy does not tell where they meet, so the mark goes to the middle of the newest part.
  for (auto& line : _activeLines)
    if (line->IsHitBy(from, to)) return OnFail(FailReason::CollisionWithOthers, Lerp(from, to, 0.5f));
}

void DrawTwoDotsController::EndAtPoint(int index) {
  _currentLine->EndIndex = index;
  LogOf(*this).DebugFormat("Connected {0} to {1}", _currentLine->StartIndex, index);
  // The current line is empty from here on, so a later DropLine cannot destroy the finished one.
  _activeLines.Add(std::exchange(_currentLine, nullptr));
  SetHappy(index / 2, true);
  Start(JumpInTurn({_assignedPoints[index / 2 * 2], _assignedPoints[index / 2 * 2 + 1]}, 0.08f));
  Transitions::PlaySound(_joinSound);
  AudioManager::Instance()->Vibrate(UIVibrationType::Light);
  // Each line joins two dots: with six dots the third line solves the board. The state is set
  // before the event, so listeners find the board finished.
  bool isSolved = _activeLines.Count() * 2 >= _assignedPoints.Count();
  _currentGameState = isSolved ? DrawTwoDotsGameState::Finalized : DrawTwoDotsGameState::None;
  if (isSolved) OnSolved.Raise();
}

void DrawTwoDotsController::SetHappy(int pair, bool on) {
  for (int dot : {2 * pair, 2 * pair + 1}) _assignedPoints[dot]->Child(0)->SetActive(on);
}

// The failed line stays current so that it can still be seen; the state Checking keeps further
// moves and the lift away from it.
void DrawTwoDotsController::OnFail(FailReason failReason, Vector2 failPosition) {
  LogOf(*this).Debug("Failed with " + EnumName(failReason));
  _currentGameState = DrawTwoDotsGameState::Checking;
  Transitions::PlaySound(_failSound);
  AudioManager::Instance()->Vibrate(UIVibrationType::Heavy);
  _failMark->anchoredPosition = failPosition;
  _failMark->SetActive(true);
  _failDisplayRoutine = Start(ShowFail());
}

Routine DrawTwoDotsController::ShowFail() {
  constexpr float Time = 0.5f;
  co_await Seconds{Time};
  EndFailDisplay();
}

void DrawTwoDotsController::EndFailDisplay() {
  // Outside a fail this does nothing, so callers need not ask first, and a line being drawn is not
  // lost.
  if (_currentGameState != DrawTwoDotsGameState::Checking) return;
  _failDisplayRoutine.Stop();
  _failMark->SetActive(false);
  DropLine();
  _currentGameState = DrawTwoDotsGameState::None;
}

void DrawTwoDotsController::DropLine() {
  if (auto line = std::exchange(_currentLine, nullptr)) line->Reset();
}

// A line that ends at the twin's feet has reached it.
bool DrawTwoDotsController::TouchesTwin() const {
  constexpr float BodyAround = 1.4f;  // as far as the picture reaches, as a share of where a moving finger is caught
  int twin = _currentLine->StartIndex ^ 1, nearest = -1;
  Vector2 end = _currentLine->LastPoint(), place = _assignedPoints[twin]->anchoredPosition;
  // With the default radius of 1 the twin is caught up to 1.4 away, but not if another free dot is
  // nearer.
  if (!TryGetNearestPoint(end, _endDetectRadius * BodyAround, nearest) || nearest != twin) return false;
  // The last stretch is drawn for the player, so it must not run through a finished line either.
  return std::none_of(_activeLines.begin(), _activeLines.end(), [&](auto& line) { return line->IsHitBy(end, place); });
}

void DrawTwoDotsController::OnLift(Vector2) {
  // A line that was joined or failed during the move has left this state, so its lift changes
  // nothing.
  if (_currentGameState != DrawTwoDotsGameState::Drawing) return;
  if (_currentLine && TouchesTwin()) {
    int twin = _currentLine->StartIndex ^ 1;
    _currentLine->AddPoint(_assignedPoints[twin]->anchoredPosition);
    return EndAtPoint(twin);
  }
  LogOf(*this).Debug(_currentLine ? "Reseted the line" : "No Line Created");
  DropLine();
  _currentGameState = DrawTwoDotsGameState::None;
}

void DrawTwoDotsController::ResetGame() {
  EndFailDisplay();
  // EndFailDisplay only leaves Checking; this also ends Drawing and Finalized.
  _currentGameState = DrawTwoDotsGameState::None;
  DropLine();
  // The pair has to be read before Reset, which sets the index to -1, and -1 / 2 would be pair 0.
  for (auto& line : _activeLines) SetHappy(line->StartIndex / 2, false), line->Reset();
  _activeLines.clear();
}

void DrawTwoDotsController::DrawHint() {
  ResetGame();
  ResetHints();
  GameScreenController::RunningHint = _activeMainHintRoutine = Start(RevealHint());
}

void DrawTwoDotsController::ResetHints() {
  // Stopped before the tubes are hidden, or the routine would show them again in the next frame.
  _activeMainHintRoutine.Stop();
  for (auto& tube : _hintTubes) tube->Show(0, 0);
}

Routine DrawTwoDotsController::RevealHint() {
  constexpr float GrowthTime = 1, ShownTime = 2;
  for (float t = 0; t < ShownTime; t += Time::dt) {
    // Half grown after 0.5 seconds, whole after 1, then held until 2.
    for (auto& tube : _hintTubes) tube->Show(0, std::min(t / GrowthTime, 1.0f));
    co_await NextFrame{};
  }
  ResetHints();
}

}  // namespace DrawTwoDots
