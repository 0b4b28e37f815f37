/*
 * Turns a drawn stroke into solid ground and watches two balls until they touch or one is lost.
 * Finger down starts a line, dragging adds points, and finger up bakes them into a body with a
 * collider. StartGame then lets the balls go, and OnFrame decides between success and failure.
 * currentGameState guards these steps, while ground can be drawn in any state.
 */
#include "game/minigames/loveballs/LoveBallGameController.hpp"

#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "game/minigames/worlds/Feel.hpp"

ENUMERATION(LoveBallGameState, None, Drawing, BallsInMotion, Finalized)
FIELDS(LoveBallGameController, (lineTemplate, Needed()), twoDimWorld, minDrawDistance, lineThickness, maleBall,
       femaleBall, pencil, ballRadius, StartGame, ResetGame)

namespace {

constexpr float Height = -73.4f, Depth = 60;  // of the flat world, seen from the controller

// The nearest point is kept between both ends: for a way from (0, 0) to (10, 0) the point (12, 3)
// is measured from (10, 0), about 3.6. The small floor avoids a division by zero when both ends
// are the same.
float DistanceFromWay(Vector2 point, Vector2 from, Vector2 to) {
  Vector2 way = to - from, there = point - from;
  float square = std::max(1e-6f, way.x * way.x + way.y * way.y);
  return (there - way * Clamp((way.x * there.x + way.y * there.y) / square, 0, 1)).Length();
}

// Leaves out what lies so near to the straight way that no ball would notice it.
void AddBends(const List<Vector2>& points, int from, int to, List<Vector2>& bends) {
  // This is the Douglas-Peucker method: the point farthest from the straight way is kept and both
  // halves are treated alike. For (0, 0), (1, 0.02), (2, 0) the middle point is dropped; at (1,
  // 0.5) it would stay. Only the end of each stretch is added, so the caller must put in the first
  // point.
  constexpr float Noticeable = 0.06f;
  int farthest = from;
  float distance = Noticeable;
  for (int i = from + 1; i < to; ++i)
    if (float own = DistanceFromWay(points[i], points[from], points[to]); own > distance) farthest = i, distance = own;
  if (farthest != from) {
    AddBends(points, from, farthest, bends);
    AddBends(points, farthest, to, bends);
  } else {
    bends.Add(points[to]);
  }
}

// Both sides of a thick line. Neighbouring pieces share their corners, so that balls roll on smoothly.
std::vector<std::array<Vector2, 3>> AreaOf(const List<Vector2>& points, float thickness) {
  std::vector<std::array<Vector2, 3>> area;
  Vector2 left, right;
  for (int i = 0; i < points.Count(); ++i) {
    // The direction runs from the previous point to the next, so a corner is cut evenly between
    // its two pieces. At the middle of (0, 0), (1, 0), (1, 1) with thickness 1, out is about
    // (-0.35, 0.35).
    Vector2 way = points[std::min(i + 1, points.Count() - 1)] - points[std::max(i - 1, 0)];
    // Where the line turns straight back, both neighbours may coincide and give no direction; the
    // piece to the next point is used instead.
    if (way.Length() < 1e-4f) way = points[std::min(i + 1, points.Count() - 1)] - points[i];
    Vector2 out = Vector2{-way.y, way.x} * (thickness / 2 / std::max(1e-4f, way.Length()));
    Vector2 nextLeft = points[i] + out, nextRight = points[i] - out;
    if (i > 0) area.push_back({left, right, nextRight}), area.push_back({left, nextRight, nextLeft});
    left = nextLeft, right = nextRight;
  }
  return area;
}

void TakeColliderAway(const Ref<SceneObject>& ball) {
  for (auto& circle : ball->GetAll<CircleCollider>()) Destroy(circle);
}

// Whoever has found the other stays there, and not upside down.
void SitUp(const Ref<SceneObject>& ball) {
  constexpr float TurnTime = 0.35f;
  // A static body is no longer moved by physics, which would work against the turning tween.
  ball->Get<Body2D>()->type = BodyType::Static;
  Tweens::Rotate(ball, {}, TurnTime)->SetEase(Ease::OutBack);
}

}  // namespace

void LoveBallGameController::OnCreated() {
  ViewportLimits = {10, 10}, TablePosition = {60, 0};
  maleBallInitialLocation = maleBall->LocalPosition(), femaleBallInitialLocation = femaleBall->LocalPosition();
  // A waiting ball has no collider, so ground drawn before the start passes it by. StartGame adds
  // one.
  TakeColliderAway(maleBall), TakeColliderAway(femaleBall);
  for (auto& line : lineTemplate->GetAll<LineRenderer>()) line->widthMultiplier = lineThickness;
  currentGameState = LoveBallGameState::Drawing;
}

Vector2 LoveBallGameController::FingerPoint() const { return Vector2(TranslatedTouchPosition) + Vector2{0, Height}; }

void LoveBallGameController::OnFingerDown(Vector2 position) {
  ThreeDimWorldControllerBase::OnFingerDown(position);
  // The old line goes even if the new touch lies outside the limits. Without a current line,
  // dragging and lifting the finger add nothing.
  if (currentLine) Destroy(currentLine);
  currentLine = nullptr;
  if (!IsInputInsideLimits) return;
  currentLine = Copy(lineTemplate, twoDimWorld);
  currentLine->SetLocalPosition({});
  currentLine->SetActive(true);
  auto point = FingerPoint();
  fingerPoints = {point, point};
  linePoints.clear();
  AddLinePoint(point);
  ShowPencil(true);
}

void LoveBallGameController::AddLinePoint(Vector2 point) {
  // Here the first point is held only once, so OnFingerUp can tell a dot from a line by the count.
  linePoints.Add(point);
  // A line begins with its first point twice: a dot.
  for (auto& line : currentLine->GetAll<LineRenderer>()) {
    if (line->points.empty()) line->points.Add({point, Depth});
    line->points.Add({point, Depth});
  }
}

void LoveBallGameController::OnFingerDrag(Vector2 position) {
  constexpr float Raise = 0.1f;
  TranslateInput(position);
  if (!currentLine || !IsInputInsideLimits) return;
  ShowPencil(true);
  auto point = FingerPoint();
  if ((point - fingerPoints.back()).Length() <= minDrawDistance) return;
  fingerPoints.Add(point + Vector2{0, Raise}), fingerPoints.Add(point - Vector2{0, Raise});
  AddLinePoint(point);
}

void LoveBallGameController::ShowPencil(bool on) {
  if (!pencil) return;
  pencil->SetActive(on);
  if (on) pencil->SetWorldPosition({FingerPoint(), Depth - 1});
}

void LoveBallGameController::OnFingerUp() {
  ThreeDimWorldControllerBase::OnFingerUp();
  ShowPencil(false);
  if (!currentLine) return;
  // A mere dot is no ground.
  if (linePoints.Count() > 1) BakeLine();
  Destroy(currentLine);
  currentLine = nullptr;
}

void LoveBallGameController::BakeLine() {
  Vector2 middle;
  // The points are made relative to their average and the object is put there, so the line stays
  // in place: (0, 0) and (4, 0) become (-2, 0) and (2, 0) around (2, 0).
  for (auto& point : linePoints) middle += point / static_cast<float>(linePoints.Count());
  for (auto& point : linePoints) point -= middle;
  auto ground = Copy(lineTemplate, twoDimWorld);
  ground->name = "MeshControlObject";
  ground->SetWorldPosition({middle, Depth});
  for (auto& line : ground->GetAll<LineRenderer>()) {
    // In local space the drawn line follows its body as it falls and turns.
    line->useWorldSpace = false;
    line->points.assign(linePoints.begin(), linePoints.end());
  }
  List<Vector2> bends{linePoints[0]};
  AddBends(linePoints, 0, linePoints.Count() - 1, bends);
  // The collider gets only the noticeable bends, while the renderers keep all the points.
  ground->Add<PolygonCollider>()->SetTriangles(AreaOf(bends, lineThickness));
  ground->Add<Body2D>();
  ground->SetActive(true);
  drawnMeshList.Add(ground);
  Feel::Sound("Drop");
}

// Balls that have come to rest apart are let go once more; the lines stay.
void LoveBallGameController::StartGame() {
  // PutBallsBack sets the state to Drawing, so the next check lets a second start through. A
  // finished game stays as it is until ResetGame.
  if (currentGameState == LoveBallGameState::BallsInMotion) PutBallsBack();
  if (currentGameState != LoveBallGameState::Drawing) return;
  auto letGo = [&](const Ref<SceneObject>& ball) {
    ball->Get<Body2D>()->type = BodyType::Dynamic;
    auto collider = ball->Add<CircleCollider>();
    collider->radius = ballRadius;
    return collider;
  };
  maleCollider = letGo(maleBall), femaleCollider = letGo(femaleBall);
  currentGameState = LoveBallGameState::BallsInMotion;
}

bool LoveBallGameController::HasLeft(const SceneObject& ball) const {
  constexpr float Border = 1.1f;
  // With limits of 10 a ball is lost beyond 11 to either side, or once it is wholly below the
  // view. There is no limit above, since it can still fall back.
  Vector2 place = ball.LocalPosition();
  // Below the board it is seen falling on.
  return std::fabs(place.x) > ViewportLimits.x * Border || place.y < -cam->orthographicSize - ballRadius;
}

// What has fallen out of sight with all its length falls no further.
void LoveBallGameController::ForgetFallen() {
  constexpr float FarBelow = 4;
  // Goes backwards, because removing an entry moves up those behind it.
  for (int i = drawnMeshList.Count() - 1; i >= 0; --i)
    if (!IsObjectInsideLimits(drawnMeshList[i]->LocalPosition(), FarBelow)) {
      Destroy(drawnMeshList[i]);
      drawnMeshList.RemoveAt(i);
    }
}

void LoveBallGameController::OnFrame() {
  ForgetFallen();
  if (currentGameState != LoveBallGameState::BallsInMotion) return;
  // Checked before the touch, so a ball that has left fails even if both meet in that frame.
  // ResetGame also clears the drawn ground, unlike a second StartGame.
  if (HasLeft(*maleBall) || HasLeft(*femaleBall)) {
    OnFailureDelegate.Raise(0);
    ResetGame();
  } else if (maleCollider->IsTouching(femaleCollider)) {
    // Set before success is raised, so that later frames don't raise it again.
    currentGameState = LoveBallGameState::Finalized;
    Feel::Sound("Magic");
    Feel::Vibrate(Feel::UIVibrationType::Medium);
    for (auto& ball : {maleBall, femaleBall}) SitUp(ball);
    OnSuccessDelegate.Raise(0);
  }
}

void LoveBallGameController::ResetGame() {
  for (auto& ground : drawnMeshList) Destroy(ground);
  drawnMeshList.clear();
  PutBallsBack();
}

void LoveBallGameController::PutBallsBack() {
  currentGameState = LoveBallGameState::Drawing;
  auto putBack = [](const Ref<SceneObject>& ball, Vector2 place) {
    TakeColliderAway(ball);
    // A turn begun by SitUp would otherwise go on after the angles are set back.
    Tweens::KillAll(ball);
    auto body = ball->Get<Body2D>();
    body->type = BodyType::Static;
    body->velocity = {}, body->angularVelocity = 0;  // it may be let go again at once
    ball->SetLocalPosition(place);
    ball->SetLocalAngles({});
  };
  putBack(maleBall, maleBallInitialLocation), putBack(femaleBall, femaleBallInitialLocation);
}
