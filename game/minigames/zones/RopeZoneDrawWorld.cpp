/*
 * Lets the finger stretch ropes from post to post, and plays the ending. A finger on a post begins
 * a rope; after that, ReachFor pulls its loose end along until Complete ties it to another post
 * and begins the next rope there. Tied pairs go into _bindDataCointainer, from which the marks,
 * the test for doubled ropes and the fences are worked out, while _ropeLines holds the drawn
 * objects, the loose one included. OnMove can finish the level in the middle of a drag.
 */
#include "game/minigames/zones/RopeZoneDrawWorld.hpp"

#include <algorithm>
#include <limits>

#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/foundation/TransformUtil.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/minigames/Smooth.hpp"
#include "game/minigames/worlds/Feel.hpp"

using Core::Utility::TransformUtil::DistanceToSegment;

RECORD(BindData, FirtsPoint, SecondPoint)
RECORD(BindDataCointainer, BindDatas)
FIELDS(RopeZoneDrawWorld, _rabbits, _wolfs, _ropeLineTemplate, (_lineParent, Needed()), _postLayer, _bindDataCointainer,
       _fightingAnimationTemplate, (_hintLine, Needed()), _maxLineDistance, _grabSound, _tieSound, _puffSound,
       _fightSound, OnMove)

// A post, with a knot around it while it has ropes.
class RopeZonePoint : public Component {
 public:
  bool IsMarked = false;

  void Mark(bool on) {
    IsMarked = on;
    if (_knot) _knot->SetActive(on);
  }

 private:
  int _orderId = 0;
  Ref<SceneObject> _knot;

  COMPONENT(RopeZonePoint, Component)
};
FIELDS(RopeZonePoint, IsMarked, _orderId, _knot)

namespace {

// In the middle of its picture: there a rabbit is in or out.
Vector2 CentreOf(const SceneObject& character) {
  // A centre 150 pixels up in the skeleton's bounds becomes 1.5 units before ToWorld places it.
  constexpr float UnitsPerPixel = 0.01f;
  auto skeleton = character.GetDown<Skeleton>();
  return skeleton->object->ToWorld(skeleton->Bounds().Centre() * UnitsPerPixel);
}

constexpr float JumpTime = 0.35f;

Ref<Tween> Jump(const SceneObject& rabbit) {
  constexpr float Height = 0.6f;
  return Tweens::PunchPosition(rabbit.GetDown<Skeleton>()->object, {0, Height}, JumpTime, 1, 0);
}

Ref<Tween> Stretch(const Ref<SceneObject>& wolf) {
  constexpr float Taller = 1.15f, Rise = 0.1f, Fall = 0.2f;
  // The resting height is read as the stretch begins, so one begun during another would take a
  // stretched height for it. Startle therefore lets nothing new begin while the last tween is
  // playing.
  float rest = wolf->localScale.y;
  return Sequence::Make(wolf)
      ->Append(Tweens::ScaleAxis(wolf, Axis::Y, rest * Taller, Rise))
      ->Append(Tweens::ScaleAxis(wolf, Axis::Y, rest, Fall)->SetEase(Ease::OutBack));
}

void Play(const List<Ref<SceneObject>>& rabbits, const std::string& animation) {
  for (auto& rabbit : rabbits) rabbit->GetDown<Skeleton>()->Play(animation);
}

}  // namespace

void RopeZoneDrawWorld::OnCreated() {
  _initialBindDataContainer = _bindDataCointainer;
  // Init stores the place and scale that ResetPosition goes back to, so it has to run before a
  // wolf moves.
  for (auto& wolf : _wolfs) wolf->Init();
  Vector3 place = _lineParent->WorldPosition();
  _lineParent->SetWorldPosition({place.x, 0, place.z});
  MarkPosts();
}

// What was under way when the level was hidden does not go on.
void RopeZoneDrawWorld::OnDisabled() {
  DropRope();
  HideHint();
}

// Drawing.

void RopeZoneDrawWorld::OnFingerDown(Vector2 fingerPosition) {
  FlatWorldController::OnFingerDown(fingerPosition);
  // A drag measures its way from here; without this a new touch would sweep across from where the
  // last one ended.
  lastPlace = TranslatedTouchPosition;
  if (_isLevelFinished) return;
  ReachFor(lastPlace);
  if (!_currentPoint) Startle(lastPlace);
}

// Nobody can be carried into a pen.
void RopeZoneDrawWorld::Startle(Vector2 place) {
  constexpr float Reach = 0.8f;
  if (jump && jump->IsPlaying()) return;
  auto isTouched = [&](auto& animal) { return (CentreOf(*animal) - place).Length() < Reach; };
  for (auto& wolf : _wolfs)
    if (isTouched(wolf->object)) jump = Stretch(wolf->object);
  for (auto& rabbit : _rabbits)
    if (isTouched(rabbit)) jump = Jump(*rabbit);
}

void RopeZoneDrawWorld::Grab(Ref<SceneObject> post) {
  LogOf(*this).Info("hit name : " + post->name);
  BeginRope(post);
  Transitions::PlaySound(_grabSound);
}

void RopeZoneDrawWorld::BeginRope(Ref<SceneObject> post) {
  auto rope = Copy(_ropeLineTemplate, _lineParent);
  rope->SetActive(true);
  _currentLine = rope->Get<RopeBehaviour>();
  // The loose rope is listed too, so that ResetLevel destroys it with the others; DropRope takes
  // it out again.
  _ropeLines.Add(_currentLine);
  _currentLine->InitRope(post->WorldPosition());
  _currentPoint = post;
  post->Get<RopeZonePoint>()->Mark(true);
}

// A quick finger reaches all posts on its way. The first rope begins at the first one, wherever the finger went down.
void RopeZoneDrawWorld::OnFingerDrag(Vector2 fingerPosition) {
  constexpr float Stride = 0.3f;
  constexpr int MostStrides = 50;
  FlatWorldController::OnFingerDrag(fingerPosition);
  Vector2 from = std::exchange(lastPlace, TranslatedTouchPosition), way = lastPlace - from;
  // A way of 1 unit gives ceil(1 / 0.3) = 4 strides of 0.25. A finger that stays put still counts
  // as 1 stride, which keeps the division below from being by zero. Beyond 15 units the 50 strides
  // grow longer than 0.3.
  int strides = std::clamp(static_cast<int>(std::ceil(way.Length() / Stride)), 1, MostStrides);
  // A rope tied on one stride can finish the level through OnMove, so the flag is asked before
  // each stride.
  for (int i = 1; i <= strides && !_isLevelFinished; ++i)
    ReachFor(from + way * (static_cast<float>(i) / static_cast<float>(strides)));
  // Complete has already begun another rope at the last post, and with the level over that one has
  // to go.
  if (_isLevelFinished) DropRope();
}

void RopeZoneDrawWorld::ReachFor(Vector2 place) {
  auto collider = PhysicsSpace2D::Of(object)->ColliderAt(place, _postLayer);
  auto post = collider ? collider->object : nullptr;
  if (!_currentPoint) return post ? Grab(post) : void();
  // A post out of reach or already tied to this one counts as empty ground. The reach is measured
  // from post to post, not to the finger, so touching the near rim of a distant post ties nothing.
  bool isReached = post && post != _currentPoint &&
                   (post->WorldPosition() - _currentPoint->WorldPosition()).Length() <= _maxLineDistance &&
                   !IsConnected(_currentPoint, post);
  if (isReached) Complete(post);
  else _currentLine->UpdateRope(place, _maxLineDistance);
}

void RopeZoneDrawWorld::Complete(Ref<SceneObject> post) {
  auto start = _currentPoint;
  // The end moves to the post itself before the collider is made, because the collider is laid
  // along the line's points.
  _currentLine->AddPosition(post->WorldPosition());
  _currentLine->CreateCollider();
  SetLayerOrderAfterRopeDone(*_currentLine->Line(), start->WorldPosition(), post->WorldPosition());
  // BeginRope replaces _currentPoint and _currentLine, so the work on the tied rope comes before
  // it and the old start is kept in a local.
  BeginRope(post);
  _bindDataCointainer.AddItem(start, post);
  Transitions::PlaySound(_tieSound);
  Feel::Vibrate(Feel::UIVibrationType::Light);
  // Raised after the pair is stored, because a listener may check the fences at once and this rope
  // has to count.
  OnMove.Raise();
}

void RopeZoneDrawWorld::OnFingerUp() {
  FlatWorldController::OnFingerUp();
  DropRope();
}

void RopeZoneDrawWorld::DropRope() {
  _currentPoint = nullptr;
  auto rope = std::exchange(_currentLine, nullptr);
  if (!rope) return;
  _ropeLines.Remove(rope);
  Destroy(rope->object);
  // The post where the rope began loses its knot unless a tied rope still holds it, so the marks
  // are worked out anew.
  MarkPosts();
}

bool RopeZoneDrawWorld::IsConnected(const Ref<SceneObject>& a, const Ref<SceneObject>& b) const {
  auto& ropes = _bindDataCointainer.BindDatas;
  return std::any_of(ropes.begin(), ropes.end(), [&](auto& rope) {
    return (rope.FirtsPoint == a && rope.SecondPoint == b) || (rope.FirtsPoint == b && rope.SecondPoint == a);
  });
}

void RopeZoneDrawWorld::MarkPosts() {
  for (auto& post : object->GetAllDown<RopeZonePoint>(WithInactive)) post->Mark(false);
  for (auto& rope : _bindDataCointainer.BindDatas)
    for (auto& post : {rope.FirtsPoint, rope.SecondPoint}) post->Get<RopeZonePoint>()->Mark(true);
}

// Below the middle of the nearest rabbit a rope passes in front of it, above behind it.
void RopeZoneDrawWorld::SetLayerOrderAfterRopeDone(LineRenderer& rope, Vector2 point1, Vector2 point2) {
  auto rabbit = GetClosestRabbit(point1, point2);
  if (!rabbit) return;
  LogOf(*this).Info(rabbit->name);
  // Sorting the ends from left to right gives the sign below the same meaning whichever way the
  // rope was drawn. On an upright rope the lower end counts as the left one.
  bool isFirstLeft = point1.x < point2.x || (point1.x == point2.x && point1.y <= point2.y);
  Vector2 tail = isFirstLeft ? point2 : point1, way = (isFirstLeft ? point1 : point2) - tail;
  Vector2 centre = CentreOf(*rabbit) - tail;
  // For a rope from (0, 0) to (4, 0) and a rabbit centred at (2, 1), tail is (4, 0), way is (-4,
  // 0) and centre is (-2, 1), so side is -4 * 1 - 0 * -2 = -4. The rope gets one order more than
  // the rabbit and is drawn in front. With the centre exactly on the line both have the same
  // order.
  float side = way.x * centre.y - way.y * centre.x;
  rope.sortingOrder = rabbit->GetDown<SkeletonRenderer>()->sortingOrder + (side < 0) - (side > 0);
}

Ref<SceneObject> RopeZoneDrawWorld::GetClosestRabbit(Vector2 point1, Vector2 point2) const {
  Ref<SceneObject> closest;
  float best = std::numeric_limits<float>::max();
  for (auto& rabbit : _rabbits)
    if (float distance = DistanceToSegment(rabbit->WorldPosition(), point1, point2); distance < best)
      best = distance, closest = rabbit;
  return closest;
}

// The end.

bool RopeZoneDrawWorld::IsFencedIn(const Ref<SceneObject>& character, const Fences& fences) const {
  return ZoneCheckerUtility::IsEnclosed(CentreOf(*character), fences);
}

bool RopeZoneDrawWorld::CheckLevelComplete() {
  _isLevelFinished = true;
  // The container also holds the ropes with which the level started, so these can be part of a
  // fence.
  auto fences = ZoneCheckerUtility::FindAllSimpleCycles(ZoneCheckerUtility::BuildGraph(_bindDataCointainer));
  bool isSolved = !IsAnyWolfInside(fences) && std::all_of(_rabbits.begin(), _rabbits.end(),
                                                          [&](auto& rabbit) { return IsFencedIn(rabbit, fences); });
  if (!isSolved) return PlayFinishAnimation(fences), false;
  Play(_rabbits, "happy");
  Start(Hop());
  for (auto& wolf : _wolfs) wolf->Play("wolf_sad");
  return true;
}

// For joy, each in its turn.
Routine RopeZoneDrawWorld::Hop() {
  constexpr float Interval = 0.15f;
  constexpr int Rounds = 3;
  for (int i = 0; i < Rounds; ++i) {
    for (auto& rabbit : _rabbits) {
      Jump(*rabbit);
      co_await Seconds{Interval};
    }
    // Lets the last rabbit land before the next round. With 3 rabbits the rounds begin 3 * 0.15 +
    // 0.35 = 0.8 seconds apart; with a single one, 0.15 alone would start a jump within a jump.
    co_await Seconds{JumpTime};
  }
}

bool RopeZoneDrawWorld::IsAnyWolfInside(const Fences& fences) const {
  return std::any_of(_wolfs.begin(), _wolfs.end(), [&](auto& wolf) { return IsFencedIn(wolf->object, fences); });
}

// Each wolf goes for the first rabbit that it can get at and no other has taken: one outside all fences, or any if it
// is within a fence itself.
void RopeZoneDrawWorld::PlayFinishAnimation(const Fences& fences) {
  auto free = _rabbits;
  for (auto& wolf : _wolfs) {
    bool isInside = IsFencedIn(wolf->object, fences);
    auto prey =
        std::find_if(free.begin(), free.end(), [&](auto& rabbit) { return isInside || !IsFencedIn(rabbit, fences); });
    // A wolf outside stays where it is when the rabbits left are all fenced in, but a later wolf
    // may be inside and still find one.
    if (prey == free.end()) continue;
    auto rabbit = *prey;
    free.erase(prey);
    auto fight = CopyInactive(_fightingAnimationTemplate, object);
    _fightingDustAnimations.Add(fight);
    Play({rabbit}, "sad");
    wolf->Play("wolf_run");
    // The callback holds its own references, because it is called at the end of the run, after
    // this loop is over. ResetLevel stops the run through ResetPosition, so the dust does not
    // appear in a level that has begun again.
    wolf->StartMoving(rabbit, [=, this] { DustAnimationState(fight, wolf, rabbit); });
    Transitions::PlaySound(_puffSound);
  }
}

void RopeZoneDrawWorld::DustAnimationState(const Ref<SceneObject>& fight, const Ref<Wolf>& wolf,
                                           const Ref<SceneObject>& rabbit) {
  constexpr float Below = 0.8f;
  fight->SetActive(true);
  fight->SetWorldPosition(rabbit->WorldPosition() - Vector3{0, Below});
  fight->GetDown<Skeleton>()->SetAnimation(1, "animation", true);
  wolf->Play("wolf_idle");
  Transitions::PlaySound(_fightSound);
  Feel::Vibrate(Feel::UIVibrationType::Medium);
}

void RopeZoneDrawWorld::ResetLevel() {
  _isLevelFinished = false;
  _bindDataCointainer = _initialBindDataContainer;
  // The loose rope is destroyed with the list below; clearing these keeps a finger that is still
  // down from pulling at it.
  _currentPoint = nullptr, _currentLine = nullptr;
  for (auto& rope : std::exchange(_ropeLines, {})) Destroy(rope->object);
  for (auto& fight : std::exchange(_fightingDustAnimations, {})) Destroy(fight);
  for (auto& wolf : _wolfs) wolf->ResetPosition(), wolf->Play("wolf_idle");
  Play(_rabbits, "idle");
  MarkPosts();
}

// The hint.

void RopeZoneDrawWorld::DrawHint() {
  hint.Stop();
  hint = Start(DrawHintCo());
}

Routine RopeZoneDrawWorld::DrawHintCo() {
  constexpr float Width = 0.13f, GrowthTime = 0.7f, ShownTime = 2.5f;
  _hintLine->object->SetActive(true);
  // Growth starts from the present width, so a hint asked for again while it shows does not jump
  // back to nothing.
  float before = _hintLine->startWidth;
  for (float t = 0; t < ShownTime + GrowthTime; t += Time::dt) {
    float width = Lerp(before, Width, SmoothStep(t / GrowthTime));
    _hintLine->startWidth = width * (1 - SmoothStep((t - ShownTime) / GrowthTime));
    co_await NextFrame{};
  }
  HideHint();
}

void RopeZoneDrawWorld::HideHint() {
  hint.Stop();
  // The next DrawHintCo grows from the width it finds, so this has to be zero for it to start
  // thin.
  _hintLine->startWidth = 0;
  _hintLine->object->SetActive(false);
}
