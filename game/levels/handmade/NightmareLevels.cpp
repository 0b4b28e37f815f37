/*
 * Adds a danger of its own to each of several quiz levels that share one base manager. Wrong
 * answers, the end of the game and resets arrive through overridden methods, which mostly let the
 * base do its part and then move, burst or drop something. ResetGame puts the danger where the
 * given counts of answers say, OnResetGame puts it back to the beginning. Walls keep their place
 * in an Approach, which OnFrame advances and then copies to the scene, so a new goal can be set at
 * any time without a jump.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Random.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/time/Time.hpp"
#include "game/foundation/TransformUtil.hpp"
#include "game/levels/framework/kinds/NightmareLevelCellManager.hpp"

// Quizzes under threat: each level brings its own danger closer.

namespace {

// Something that comes closer in steps.
struct Approach {
  // A step runs from previous to target; current is the place to draw.
  Vector2 current, previous, target;
  float passed = 0, duration = 0.5f;
  bool isMoving = false;

  // Starts from wherever current is, so a step that begins during another one bends the way and
  // doesn't jump.
  void Begin(Vector2 to, float seconds) {
    previous = current, target = to;
    passed = 0, duration = seconds;
    isMoving = true;
  }
  void Jump(Vector2 to) { current = previous = target = to, isMoving = false; }
  // Has to be called once a frame. After 0.25 of 0.5 seconds current is halfway. The last frame
  // uses 1 and lands exactly on the target, which also spares a duration of 0 the division.
  void Advance() {
    if (!isMoving) return;
    passed += Time::dt;
    isMoving = passed < duration;
    current = Lerp(previous, target, isMoving ? passed / duration : 1);
  }
};

// The root spreads the points evenly over the area; without it they would crowd in the middle. A
// fraction of 0.25 gives half the radius, and that inner disc does hold a quarter of the area.
Vector2 InDisc(float radius) {
  float turn = Random::Real(0, 360) * DegreesToRadians, way = radius * std::sqrt(Random::Fraction());
  return {way * std::cos(turn), way * std::sin(turn)};
}

}  // namespace

// Two walls close in, and tremble.
class Level170CellManager : public NightmareLevelCellManager {
 public:
  void OnFalseClick() override {
    NightmareLevelCellManager::OnFalseClick();
    // DistanceNow reads UsedLives, so it is asked after the base has dealt with the answer.
    walls.Begin(DistanceNow(), _wallCloseDuration);
  }
  void OnGameOver() override {
    // The base version isn't called here, so stopping _handle and choosing between OnSuccess and
    // OnFail are done by hand.
    _handle.Stop();
    if (!IsFail()) return void(OnSuccess());
    // At x 0 the mirrored walls meet. They creep there for up to 10 seconds, and the call handed
    // to OnFail then slams them shut in 0.1 from wherever they have got to.
    Vector2 shut{0, _maxDistance.y};
    walls.Begin(shut, SlowlyClosing);
    OnFail([this, shut] { walls.Begin(shut, Slamming); });
  }
  void ResetGame(int trueStepCount, int falseStepCount) override {
    NightmareLevelCellManager::ResetGame(trueStepCount, falseStepCount);
    walls.Jump(DistanceNow());
  }
  void OnResetGame() override {
    NightmareLevelCellManager::OnResetGame();
    walls.Jump(_maxDistance);
  }

  void OnCreated() override {
    NightmareLevelCellManager::OnCreated();
    walls.Jump(_maxDistance);
  }
  void OnFrame() override {
    walls.Advance();
    // The same offset holds for shakeInterval, then a new one is drawn. The timer starts at 0, so
    // the trembling begins right away.
    if ((shakeTimer -= Time::dt) < 0) shakeTimer = shakeInterval, currentShake = InDisc(1);
    Vector2 right = walls.current, shake = IsGameOver() ? Vector2() : currentShake;
    // The left wall mirrors the right one and its trembling is turned round. With right at (300,
    // 0) and a shake of (0.6, 0.2) the walls stand at (300.6, 0.2) and (-300.6, -0.2).
    _rightWall->anchoredPosition = right + shake;
    _leftWall->anchoredPosition = Vector2{-right.x, right.y} - shake;
  }

 private:
  static constexpr float SlowlyClosing = 10, Slamming = 0.1f;
  // UsedLives serves as a share: 0 gives _maxDistance, 1 gives _minDistance, and half of the way
  // from 400 to 200 is 300.
  Vector2 DistanceNow() const { return Lerp(_maxDistance, _minDistance, UsedLives()); }

  Ref<SceneObject> _leftWall, _rightWall;
  Vector2 _maxDistance, _minDistance;  // of the right one; the left one mirrors it
  float _wallCloseDuration = 0.5f, shakeInterval = 0.1f, shakeTimer = 0;
  Vector2 currentShake;
  Approach walls;

  COMPONENT(Level170CellManager, NightmareLevelCellManager)
};
FIELDS(Level170CellManager, (_leftWall, Needed()), (_rightWall, Needed()), _maxDistance, _minDistance,
       _wallCloseDuration, shakeInterval)

// One of the balloons that carry somebody.
class Level171BalloonController : public Component {
 public:
  void SetIdle(bool isIdle) {
    // Has to be read before the balloon is switched off. A balloon that has already burst stays
    // quiet when it is told so again.
    bool bursts = !isIdle && _idleBalloon->IsActive();
    _idleBalloon->SetActive(isIdle), _rope->SetActive(isIdle), _burst->SetActive(!isIdle);
    if (bursts) Transitions::BeginSet(_burst);
  }

 private:
  Ref<SceneObject> _idleBalloon, _rope, _burst;

  COMPONENT(Level171BalloonController, Component)
};
FIELDS(Level171BalloonController, (_idleBalloon, Needed()), (_rope, Needed()), _burst)

// Balloons burst high above the clouds, which drift by.
class Level171CellManager : public NightmareLevelCellManager {
 public:
  void PlaySequence(bool isTrue, int index) override {
    NightmareLevelCellManager::PlaySequence(isTrue, index);
    // index counts from 1. With four balloons the wrong answers 1 to 3 burst the first three; the
    // fourth is left for OnGameOver.
    if (!isTrue && index < _balloons.Count()) _balloons[index - 1]->SetIdle(false);
  }
  void OnGameOver() override {
    if (IsFail()) ShowBurst(_balloons.Count());
    NightmareLevelCellManager::OnGameOver();
  }
  void ResetGame(int trueStepCount, int falseStepCount) override {
    NightmareLevelCellManager::ResetGame(trueStepCount, falseStepCount);
    // Balloons beyond falseStepCount become whole again, so this works in both directions.
    ShowBurst(falseStepCount);
  }
  void OnResetGame() override {
    NightmareLevelCellManager::OnResetGame();
    ShowBurst(0);
  }

  void OnFrame() override {
    for (auto& cloud : clouds)
      if (cloud->IsActive()) Drift(*cloud);
    // The first cloud comes at once, as untilNext starts at 0; after that one comes each
    // _spawnDuration.
    if ((untilNext -= Time::dt) >= 0) return;
    untilNext = _spawnDuration;
    if (!_clouds.empty()) Spawn(Random::Below(_clouds.Count()));
  }

 private:
  void ShowBurst(int count) {
    // The first count balloons are burst and the rest whole: 2 of 4 leaves the last two. A count
    // of 0 restores the full set, the size of the list bursts it.
    for (int i = 0; i < _balloons.Count(); ++i) _balloons[i]->SetIdle(i >= count);
  }
  // Bigger ones are farther away.
  void Drift(SceneObject& cloud) {
    // The scale slows a cloud down: a speed of 100 becomes 80 at a scale of 1.25 and about 133 at
    // 0.75.
    cloud.anchoredPosition += _cloudMoveSpeed * (Time::dt / cloud.localScale.x);
    // Height alone decides when a cloud is done, so _cloudMoveSpeed needs a downward part. The
    // cloud is hidden and kept for Spawn.
    if (cloud.anchoredPosition.y < _endPoint->anchoredPosition.y) cloud.SetActive(false);
  }
  void Spawn(int kind) {
    constexpr float Smallest = 0.75f, Largest = 1.25f;
    auto& source = _clouds[kind];
    // A hidden cloud of the same kind is taken first, and kinds are told apart by name. The list
    // therefore grows just when all clouds of that kind are still in the sky.
    auto free = std::find_if(clouds.begin(), clouds.end(),
                             [&](auto& cloud) { return !cloud->IsActive() && cloud->name == source->name; });
    // The insertion can make old iterators invalid, so free takes the one that it returns.
    if (free == clouds.end()) free = clouds.insert(free, Copy(source, _bg));
    auto cloud = *free;
    float scale = Random::Real(Smallest, Largest);
    cloud->anchoredPosition =
        Lerp(_spawnPointLeft->anchoredPosition, _spawnPointRight->anchoredPosition, Random::Real01());
    cloud->localScale = {scale, scale, scale};
    // Shown last, when place and size are set, or it could flash up where it vanished before.
    cloud->SetActive(true);
  }

  List<Ref<Level171BalloonController>> _balloons;
  Ref<SceneObject> _bg, _spawnPointLeft, _spawnPointRight, _endPoint;
  List<Ref<SceneObject>> _clouds;  // of different names
  Vector2 _cloudMoveSpeed{100, -100};
  float _spawnDuration = 0.25f, untilNext = 0;
  List<Ref<SceneObject>> clouds;  // hidden ones come again

  COMPONENT(Level171CellManager, NightmareLevelCellManager)
};
FIELDS(Level171CellManager, _balloons, _bg, (_spawnPointLeft, Needed()), (_spawnPointRight, Needed()),
       (_endPoint, Needed()), _clouds, _cloudMoveSpeed, _spawnDuration)

// A wall comes towards two friends.
class Level172CellManager : public NightmareLevelCellManager {
 public:
  void OnFalseClick() override {
    NightmareLevelCellManager::OnFalseClick();
    wall.Begin(DistanceNow(), _wallCloseDuration);
  }
  void OnGameOver() override {
    // This replaces the step that the last wrong answer began and goes on from the wall's present
    // place. A won game leaves the wall where it is.
    if (IsFail()) wall.Begin(_failDistance, _wallCloseDuration);
    NightmareLevelCellManager::OnGameOver();
  }
  void ResetGame(int trueStepCount, int falseStepCount) override {
    NightmareLevelCellManager::ResetGame(trueStepCount, falseStepCount);
    wall.Jump(DistanceNow());
  }
  void OnResetGame() override {
    NightmareLevelCellManager::OnResetGame();
    wall.Jump(_maxDistance);
  }
  // The second figure plays the animation with the index that the base hands out.
  void OnPlayAnimation(int index) override { _animatedMan2->PlaySkeletonAnimation(index); }

  void OnCreated() override {
    NightmareLevelCellManager::OnCreated();
    wall.Jump(_maxDistance);
  }
  void OnFrame() override {
    wall.Advance();
    // The wall is placed anew in each frame, so moving it from elsewhere has no effect; its way
    // goes through Begin and Jump.
    _rightWall->anchoredPosition = wall.current;
  }

 private:
  Vector2 DistanceNow() const { return Lerp(_maxDistance, _minDistance, UsedLives()); }

  Ref<SkeletonAnimationController> _animatedMan2;
  Ref<SceneObject> _rightWall;
  Vector2 _maxDistance, _minDistance, _failDistance{0, 100};
  float _wallCloseDuration = 0.5f;
  Approach wall;

  COMPONENT(Level172CellManager, NightmareLevelCellManager)
};
FIELDS(Level172CellManager, (_animatedMan2, Needed()), (_rightWall, Needed()), _maxDistance, _minDistance,
       _failDistance, _wallCloseDuration)

// Somebody hangs on a rope over a guarded treasure.
class Level173CellManager : public NightmareLevelCellManager {
 public:
  void OnFalseClick() override {
    NightmareLevelCellManager::OnFalseClick();
    // A wrong answer just makes him swing sideways by size; the punch brings him back to where he
    // hung.
    Tweens::PunchPosition(_animatedMan->object, {size, 0, 0}, duration, vibrato, 1);
  }
  void OnGameOver() override {
    _handle.Stop();
    // The alarm waits for the call from OnFail. Between the end of the game and that call OnFrame
    // lets the lights blink.
    if (IsFail()) return void(OnFail([this] { Alarm(true); }));
    _treasure->SetActive(false);
    OnSuccess();
  }
  void ResetGame(int trueStepCount, int falseStepCount) override {
    NightmareLevelCellManager::ResetGame(trueStepCount, falseStepCount);
    Alarm(false);
  }
  void OnResetGame() override {
    NightmareLevelCellManager::OnResetGame();
    Alarm(false);
  }

  void OnFrame() override {
    constexpr float HandsBelow = 190, BlinkTime = 0.25f;
    if (!IsGameOver()) {
      Vector2 hands = _animatedMan->object->LocalPosition() - Vector3(0, HandsBelow);
      // The rope is drawn anew in each frame, from its fixed start to 190 below the figure's
      // origin. Its place among its siblings is noted before MakeLine and put back after it, so
      // the drawing order holds.
      int order = _rope->SiblingIndex();
      Core::Utility::TransformUtil::MakeLine(_rope, _ropeStartPoint->LocalPosition(), hands, _rope->Parent());
      _rope->SetSiblingIndex(order);  // behind him
    } else if (IsFail() && !isAlarmed && (untilBlink -= Time::dt) < 0) {
      // Reached after a lost game and before the alarm. Each light is turned over by itself, so
      // lights that start out different blink in turn.
      untilBlink = BlinkTime;
      for (auto& light : _lights) light->SetActive(!light->IsActive());
    }
  }

 private:
  // The guards stop and all lights are on.
  void Alarm(bool on) {
    constexpr float StoppedAt = 0.25f;
    isAlarmed = on;
    for (auto& light : _lights) light->SetActive(on);
    for (auto& laser : _laserAnimations) {
      // A laser that has no track yet is passed over. Otherwise the alarm holds it at a quarter of
      // its animation, a 4 second one at 1 second, and switching the alarm off lets it run on from
      // there.
      auto track = laser->LastTrack;
      if (!track) continue;
      track->timeScale = on ? 0 : 1;
      if (on) track->time = track->animationEnd * StoppedAt;
    }
  }

  List<Ref<SkeletonAnimationController>> _laserAnimations;
  List<Ref<SceneObject>> _lights;
  Ref<SceneObject> _rope, _ropeStartPoint, _treasure;
  float size = 100, duration = 5;  // of a swing
  int vibrato = 3;
  float untilBlink = 0;
  bool isAlarmed = false;

  COMPONENT(Level173CellManager, NightmareLevelCellManager)
};
FIELDS(Level173CellManager, _laserAnimations, _lights, (_rope, Needed()), (_ropeStartPoint, Needed()),
       (_treasure, Needed()), size, duration, vibrato)

// A rock tells once that it has hit something. One that misses everything counts as landed after a while.
class Level174RockController : public Component {
 public:
  void WhenItHits(std::function<void()> call) {
    constexpr float LongestFall = 3;
    // call may be empty; the rock then lands without telling anybody.
    onHit = std::move(call);
    LaterScaled(this, LongestFall, [this] { Hit(); });
  }
  void SetLight(bool isLight) {
    // A light rock hardly weighs on what it lies on. Its speed is cleared too, so a rock that is
    // used again starts its fall from rest.
    _body->mass = isLight ? 0.001f : 1;
    _body->velocity = {};
  }

  void OnCollided(Ref<Collider>) override { Hit(); }

 private:
  void Hit() {
    // onHit is emptied before it is called, so later collisions and the timer of WhenItHits find
    // nothing left to call.
    if (auto hit = std::exchange(onHit, nullptr)) hit();
  }

  Ref<Body2D> _body;
  std::function<void()> onHit;

  COMPONENT(Level174RockController, Component)
};
FIELDS(Level174RockController, (_body, Needed()))

// Rocks fall onto a roof.
class Level174CellManager : public NightmareLevelCellManager {
 public:
  // The answer is played out when the rock has landed.
  void OnFalseClick() override {
    // The base hears of the wrong answer when the rock hits something, or after 3 seconds at the
    // latest.
    SpawnRock([this] { NightmareLevelCellManager::OnFalseClick(); });
  }
  void OnGameOver() override {
    _handle.Stop();
    if (!IsFail()) {
      // After a win the rocks lose their weight, so the roof no longer has to bear them.
      for (auto& rock : AllRocks()) rock->SetLight(true);
      OnSuccess();
      return;
    }
    // The last rock has to land first. Then the holder becomes subject to gravity and loses its
    // supports, so the roof comes down as OnFail begins.
    SpawnRock([this] {
      _rockHolder->type = BodyType::Dynamic;
      for (auto& support : _rockSupporters) support->SetActive(false);
      OnFail();
    });
  }
  void ResetGame(int trueStepCount, int falseStepCount) override {
    NightmareLevelCellManager::ResetGame(trueStepCount, falseStepCount);
    ResetRocks(falseStepCount);
  }
  void OnResetGame() override {
    NightmareLevelCellManager::OnResetGame();
    ResetRocks(0);
  }

  void OnCreated() override {
    NightmareLevelCellManager::OnCreated();
    // Noted before a lost game can bring the holder down, because ResetRocks puts it back here.
    holderPlace = _rockHolder->object->anchoredPosition;
  }

 private:
  static constexpr float Spread = 10;

  List<Ref<Level174RockController>> AllRocks() const {
    // A copy of the list, so adding the others leaves _preSpawnedRocks as it was.
    auto all = _preSpawnedRocks;
    all.insert(all.end(), _rocks.begin(), _rocks.end());
    return all;
  }
  void SpawnRock(std::function<void()> onRockHit) {
    auto rock = Copy(_rockTemplate, _rockSpawner);
    rock->object->anchoredPosition = InDisc(Spread);
    rock->object->SetActive(true);
    rock->WhenItHits(std::move(onRockHit));
    _rocks.Add(rock);
  }
  void ResetRocks(int extraRockCount) {
    // Physics has to let go of the holder before it is put back, or it would go on falling from
    // there.
    _rockHolder->type = BodyType::Kinematic;
    _rockHolder->object->anchoredPosition = holderPlace;
    _rockHolder->object->SetLocalAngles({});
    for (auto& support : _rockSupporters) support->SetActive(true);
    for (auto& rock : std::exchange(_rocks, {})) Destroy(rock->object);
    // A drop that is still under way has to end first, or two of them would throw rocks at the
    // same time.
    falling.Stop();
    falling = Start(DropAgain(extraRockCount));
  }
  Routine DropAgain(int extraRockCount) {
    constexpr float Pause = 0.5f;
    // These rocks belong to the scene and are carried back up instead of being copied. With three
    // of them and two extra ones the whole drop takes 2.5 seconds.
    for (auto& rock : _preSpawnedRocks) {
      rock->object->SetWorldPosition(_rockSpawner->WorldPosition() + Vector3(InDisc(Spread)));
      rock->SetLight(false);
      co_await Seconds{Pause};
    }
    for (int i = 0; i < extraRockCount; ++i) {
      // These stand for wrong answers that were given before, so they land without playing an
      // answer again.
      SpawnRock(nullptr);
      co_await Seconds{Pause};
    }
  }

  Ref<Level174RockController> _rockTemplate;
  Ref<SceneObject> _rockSpawner;
  List<Ref<SceneObject>> _rockSupporters;
  Ref<Body2D> _rockHolder;
  List<Ref<Level174RockController>> _preSpawnedRocks, _rocks;
  Vector2 holderPlace;
  Handle falling;

  COMPONENT(Level174CellManager, NightmareLevelCellManager)
};
FIELDS(Level174CellManager, _rockTemplate, (_rockSpawner, Needed()), _rockSupporters, (_rockHolder, Needed()),
       _preSpawnedRocks)

// A step for each right answer, high up.
class Level176CellManager : public NightmareLevelCellManager {
 public:
  void PlaySequence(bool isTrue, int index) override {
    NightmareLevelCellManager::PlaySequence(isTrue, index);
    if (isTrue)
      Tweens::MoveAnchoredAxis(_animatedMan->object, Axis::X, PlaceAfter(stepSize + 1), _walkDuration)
          ->SetEase(Ease::Linear);
  }
  void ResetGame(int trueStepCount, int falseStepCount) override {
    NightmareLevelCellManager::ResetGame(trueStepCount, falseStepCount);
    StandStill();
  }
  void OnResetGame() override {
    NightmareLevelCellManager::OnResetGame();
    StandStill();
  }

  void OnCreated() override {
    NightmareLevelCellManager::OnCreated();
    StandStill();
  }

 private:
  float PlaceAfter(int steps) const {
    constexpr float StepWidth = 38, End = -200;
    // The way leads to the left and ends at -200. With five questions he starts at 5 * 38 - 200 =
    // -10, stands at -124 after three steps and at -200 after five.
    return static_cast<float>(questionStepSize - steps) * StepWidth + End;
  }
  void StandStill() {
    // A walk that is still running would go on changing x after the reset, so it is ended before
    // he is placed.
    Tweens::KillAll(_animatedMan->object);
    _animatedMan->object->anchoredPosition = {PlaceAfter(stepSize), _minDistance.y};
  }

  Vector2 _minDistance{200, 175};
  float _walkDuration = 0.7f;

  COMPONENT(Level176CellManager, NightmareLevelCellManager)
};
FIELDS(Level176CellManager, _minDistance, _walkDuration)
