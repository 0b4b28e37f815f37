/*
 * Turns the movement of a finger into one stroke that has to cover each path of the figure. A
 * press picks the nearest node and a path from it; each move then sorts the finger's place into a
 * mode, which decides whether to draw on, change the path, pass a node or end the stroke.
 * SourceNode, CurrentDrawer and Traversed describe the stroke and belong together: CurrentDrawer
 * starts at SourceNode, and Traversed holds the paths already left behind. Both endings and a
 * reset go through EndStroke, after which CurrentDrawer is null, so code that uses it depends on
 * _drawing.
 */
#include "game/minigames/drawing/SingleStrokeDrawer.hpp"

#include <algorithm>
#include <limits>

#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"

using Core::Managers::AudioManager, Core::UI::GameScreenController;
using PellucorGames::VibratorModule::UIVibrationType;

FIELDS(DrawRizIzezConfig, enableDirectionalInput, innerGracingRange, outerGracingRange)
FIELDS(SingleStrokeDrawer, (shape, Needed()), _trail, (_pencil, Needed()), allowSwitchThreshold, endpointReachThreshold,
       upwardLimitTolerance, downwardLimitTolerance, leftLimitTolerance, rightLimitTolerance, hintPath, drawColor,
       successColor, failColor, hintColor, _nodeSound, _failSound, ShowHint)

Ref<DrawRizIzezConfig> DrawRizIzezConfig::Instance() {
  auto config = Assets::Load<DrawRizIzezConfig>("Config/DrawRizIzezConfig");
  // Without the asset the defaults of the class hold: choice by distance, with limits of 0.15 and
  // 0.3.
  return config ? config : New<DrawRizIzezConfig>();
}

void SingleStrokeDrawer::OnCreated() {
  // The paths have to exist first, since each gets its drawer here; the number of drawers is later
  // the number of paths to cover.
  shape->GenerateConnections();
  for (auto& path : shape->Paths()) _drawers.Add(New<PathDrawer>(path, _trail));
}

void SingleStrokeDrawer::OnDisabled() {
  // A completed figure stays visible when the object is switched off; an unfinished stroke or hint
  // is wiped.
  if (DrawMode != Mode::RejectInput) ResetGame();
}

void SingleStrokeDrawer::ResetGame() {
  _hint.Stop();
  EndStroke();
  Clear();
}

// Places count from the middle of the board. With a height of 6, half is 3, so the default
// tolerances let y run from -3.3 to 3.6.
bool SingleStrokeDrawer::IsInsideLimits(Vector2 place) const {
  Vector2 half = object->Size() / 2;
  float x = place.x / half.x, y = place.y / half.y;
  return -leftLimitTolerance <= x && x <= rightLimitTolerance && -downwardLimitTolerance <= y &&
         y <= upwardLimitTolerance;
}

void SingleStrokeDrawer::OnPress(Vector2 place) {
  if (DrawMode == Mode::RejectInput || !IsInsideLimits(place)) return;
  _hint.Stop();
  Clear();
  // A hint may have left its own colour on the lines, and Clear doesn't change colours.
  SetColor(drawColor);
  Begun.Raise();
  SourceNode = shape->FindClosestNode(place);
  auto path = BestPath(SourceNode, place);
  if (!path) return;
  _drawing = true;
  _begin = place;
  Enter(path);
  path->Draw(place);
  ShowPencil(place);
  Transitions::PlaySound(_nodeSound);
}

void SingleStrokeDrawer::OnMove(Vector2 place) {
  if (!_drawing || !IsInsideLimits(place)) return;
  DrawMode = ModeAt(place);
  if (DrawMode == Mode::PotentialFill) {
    ReachEnd(place);
  } else if (DrawMode == Mode::OnPath) {
    if (IsForbidden(CurrentDrawer)) return CompleteWithFailure(place);
    if (!IsTraversed(CurrentDrawer)) CurrentDrawer->Draw(place);
  } else {
    ChoosePath(place);
  }
  // The calls above may have ended the stroke, and ShowPencil needs a CurrentDrawer.
  if (_drawing) ShowPencil(place);
}

// Nearness to the end comes before the shares of the path. By default a share of 0.1 gives
// InnerGrace, 0.2 OuterGrace and 0.5 OnPath. The finger's projection is measured, so a finger
// beside the line counts as well.
SingleStrokeDrawer::Mode SingleStrokeDrawer::ModeAt(Vector2 place) const {
  Vector2 end = shape->PlaceOf(CurrentDrawer->Path.GetEndPoint(SourceNode));
  if ((CurrentDrawer->Project(place) - end).Length() < endpointReachThreshold) return Mode::PotentialFill;
  auto config = DrawRizIzezConfig::Instance();
  float covered = CurrentDrawer->ProjectPercent(place);
  if (covered < config->innerGracingRange) return Mode::InnerGrace;
  return covered < config->outerGracingRange ? Mode::OuterGrace : Mode::OnPath;
}

bool SingleStrokeDrawer::IsForbidden(const Ref<PathDrawer>& drawer) const {
  // After A-B and B-C, A-B is forbidden while B-C is not. Being traversed implies that the list
  // isn't empty, so back() is valid.
  return IsTraversed(drawer) && Traversed.back() != drawer->Path.Id();
}

bool SingleStrokeDrawer::IsCurrentTheLast() const {
  auto id = CurrentDrawer->Path.Id();
  // The current path is left out of the count, as it may be the one just left and already in the
  // list. Of 5 paths, 4 others have to be done.
  auto others = std::count_if(Traversed.begin(), Traversed.end(), [&](auto& other) { return other != id; });
  return others + 1 == _drawers.Count();
}

Ref<PathDrawer> SingleStrokeDrawer::BestPath(const std::string& node, Vector2 place) const {
  bool isDirectional = DrawRizIzezConfig::Instance()->enableDirectionalInput;
  // Direction scores are cosines, so a path pointing exactly away, at -1, isn't chosen and the
  // result may be null. By distance, any path at the node can win.
  float best = isDirectional ? -1 : std::numeric_limits<float>::lowest();
  Ref<PathDrawer> chosen;
  for (auto& drawer : _drawers) {
    if (!drawer->Path.Touches(node)) continue;
    float score = isDirectional ? DirectionScore(drawer, node, place) : DistanceScore(drawer, place);
    if (score > best) best = score, chosen = drawer;
  }
  return chosen;
}

float SingleStrokeDrawer::DistanceScore(const Ref<PathDrawer>& drawer, Vector2 place) const {
  constexpr float Penalty = 10;
  float distance = (drawer->Project(place) - place).Length();
  // Where two run close together, the one that is still free is meant.
  if (IsTraversed(drawer)) distance = distance * Penalty + allowSwitchThreshold;
  return IsDrawn(drawer, place) ? -distance * Penalty : -distance;
}

float SingleStrokeDrawer::DirectionScore(const Ref<PathDrawer>& drawer, const std::string& node, Vector2 place) const {
  constexpr float Penalty = 0.2f, Shortest = 1e-5f;
  Vector2 origin = shape->PlaceOf(node), finger = place - origin, path = drawer->Project(place) - origin;
  float lengths = finger.Length() * path.Length();
  // The cosine of the angle between finger and path, both seen from the node: 1 for the same
  // direction, 0 for a right angle. Too short a vector has no direction and would make the
  // division meaningless, so it gives 0.
  float score =
      std::min(finger.Length(), path.Length()) < Shortest ? 0 : (finger.x * path.x + finger.y * path.y) / lengths;
  if (IsTraversed(drawer)) score -= Penalty;
  return IsDrawn(drawer, place) ? score - Penalty : score;
}

// Of the present path: as good as complete.
bool SingleStrokeDrawer::IsDrawn(const Ref<PathDrawer>& drawer, Vector2 place) const {
  if (drawer != CurrentDrawer) return false;
  Vector2 end = shape->PlaceOf(drawer->Path.GetEndPoint(SourceNode));
  // The second test matters for short paths: there the end is within reach even while the finger
  // rests on the source node.
  return (drawer->Project(place) - end).Length() < endpointReachThreshold &&
         (place - shape->PlaceOf(SourceNode)).Length() > endpointReachThreshold;
}

// SourceNode has to be set before, because the drawing direction is taken from it.
void SingleStrokeDrawer::Enter(const Ref<PathDrawer>& drawer) {
  CurrentDrawer = drawer;
  drawer->SetDirectionUsingStartNode(SourceNode);
}

void SingleStrokeDrawer::ChoosePath(Vector2 place) {
  bool isStrict = DrawMode == Mode::OuterGrace;
  if (isStrict && IsForbidden(CurrentDrawer)) return CompleteWithFailure(place);
  auto path = BestPath(SourceNode, place);
  if (!path) return;
  if (isStrict && IsForbidden(path)) return CompleteWithFailure(place);
  if (path != CurrentDrawer) {
    // A path that was merely tried loses its partial line; a traversed one stays full.
    if (!IsTraversed(CurrentDrawer)) CurrentDrawer->Clear();
    Enter(path);
  }
  if (!IsTraversed(path)) path->Draw(place);
}

void SingleStrokeDrawer::ReachEnd(Vector2 place) {
  if (IsForbidden(CurrentDrawer)) return CompleteWithFailure(place);
  if (IsTraversed(CurrentDrawer)) return;
  if (IsCurrentTheLast()) return CompleteWithSuccess();
  auto end = CurrentDrawer->Path.GetEndPoint(SourceNode);
  bool goesOn = std::any_of(_drawers.begin(), _drawers.end(), [&](auto& drawer) {
    return drawer != CurrentDrawer && drawer->Path.Touches(end) && !IsTraversed(drawer);
  });
  if (!goesOn) return CompleteWithFailure(place);
  // SourceNode is still the old one here, so IsDrawn marks down the path being finished and the
  // next one can win.
  auto path = BestPath(end, place);
  if (!path) return;
  if (IsTraversed(path)) {
    // Straying onto a drawn path is tolerated near the node, by default up to 3 * 0.3 = 0.9 along
    // it.
    bool isFar = (path->Project(place) - shape->PlaceOf(end)).Length() > 3 * allowSwitchThreshold;
    if (isFar) CompleteWithFailure(place);
    return;
  }
  if (path == CurrentDrawer) return path->Draw(place);
  // Filling and recording come before Enter, which replaces CurrentDrawer.
  CurrentDrawer->Fill();
  Traversed.Add(CurrentDrawer->Path.Id());
  SourceNode = end;
  Enter(path);
  path->Draw(place);
  DrawMode = Mode::InnerGrace;
  Transitions::PlaySound(_nodeSound);
}

void SingleStrokeDrawer::OnLift(Vector2 place) {
  constexpr float AlmostAll = 0.8f;
  if (!_drawing) return;
  // A short touch that has passed no node is taken back without counting as a failure.
  bool isMereTouch = Traversed.empty() && (place - _begin).Length() < allowSwitchThreshold;
  if (isMereTouch) {
    EndStroke();
    Clear();
    return Dropped.Raise();
  }
  // More than 80 percent of the last path is enough: lifting at 0.85 wins, at 0.75 it fails.
  bool isComplete = CurrentDrawer->DrawnPercent() > AlmostAll && IsCurrentTheLast();
  isComplete ? CompleteWithSuccess() : CompleteWithFailure(place);
}

void SingleStrokeDrawer::CompleteWithSuccess() {
  CurrentDrawer->Fill();
  EndStroke();
  // Set before OnSuccess, whose listener may switch this object off; OnDisabled would otherwise
  // wipe the figure.
  DrawMode = Mode::RejectInput;
  SetColor(successColor);
  AudioManager::Instance()->Vibrate(UIVibrationType::Medium);
  OnSuccess.Raise();
}

void SingleStrokeDrawer::CompleteWithFailure(Vector2 place) {
  constexpr float Strength = 0.2f, Time = 0.3f;
  EndStroke();
  // The board is empty again before listeners hear of the failure, so a new stroke can follow.
  Clear();
  Tweens::ShakePosition(shape->object, {Strength, Strength, 0}, Time);
  Transitions::PlaySound(_failSound);
  OnFailure.Raise(place);
}

void SingleStrokeDrawer::EndStroke() {
  _drawing = false;
  CurrentDrawer = nullptr;
  _pencil->SetActive(false);
}

void SingleStrokeDrawer::Clear() {
  SourceNode.clear();
  Traversed.clear();
  // This also lifts RejectInput, so a reset makes a completed figure playable again.
  DrawMode = Mode::Clean;
  for (auto& drawer : _drawers) drawer->Clear();
}

void SingleStrokeDrawer::SetColor(Color color) {
  // Colours go to the second layer, so _trail needs at least two.
  for (auto& drawer : _drawers) drawer->SetColor(1, color);
}

void SingleStrokeDrawer::ShowPencil(Vector2 place) {
  _pencil->SetActive(true);
  _pencil->anchoredPosition = CurrentDrawer->Project(place);
}

void SingleStrokeDrawer::ShowHint() {
  if (DrawMode == Mode::RejectInput) return;
  EndStroke();
  _hint.Stop();
  GameScreenController::RunningHint = _hint = Start(PlayHint());
}

Routine SingleStrokeDrawer::PlayHint() {
  constexpr float Speed = 2, Rest = 0.5f;
  Clear();
  SetColor(hintColor);
  std::string route = hintPath;
  std::erase(route, ',');
  // The route "A,B,C" becomes "ABC" and is drawn as A-B, then B-C; a path of length 3 takes 1.5
  // seconds. Adding to i rather than subtracting from the size keeps an empty route from wrapping
  // around.
  for (size_t i = 0; i + 1 < route.size(); ++i) {
    auto from = route.substr(i, 1), to = route.substr(i + 1, 1);
    for (auto& drawer : _drawers) {
      if (!drawer->Path.Match(from, to)) continue;
      drawer->SetDirectionUsingStartNode(from);
      float time = drawer->Length() / Speed;
      for (float t = 0; t < time; t += Time::dt) {
        drawer->DrawPercent(t / time);
        co_await NextFrame{};
      }
      drawer->Fill();
    }
  }
  co_await Seconds{Rest};
  Clear();
}
