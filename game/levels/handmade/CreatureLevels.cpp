/*
 * Drives three levels whose creatures act by themselves: things thrown at a singing bird, a fly
 * pushed about by physics, and flowers that bloom under water. Frame and trigger callbacks move
 * them and record what happened, and a level manager decides when that is enough. Bullets report
 * through a static flag that the manager reads and clears in its next frame. Flowers call their
 * manager directly, which looks at all of them again after a delay.
 */
#include <cmath>

#include "engine/animation/Transition.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Random.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/Tags.hpp"

// Somebody in the scene has a will of its own.

namespace Levels::_846::Scripts {

// What the audience throws; a hit is told to the level.
class BulletController : public Component {
 public:
  // Shared by all bullets and longer-lived than a level. The trigger sets it, and
  // Level846CellManager takes it back.
  static inline bool Bird = false;
  void OnTriggerEntered(Ref<Collider> other) override {
    if (other->object->tag == Core::Tag::Player) Bird = true;
  }

  COMPONENT(BulletController, Component)
};
FIELDS(BulletController)

// The bird wants to finish its song.
class Level846CellManager : public BaseCellManager {
 public:
  void OnStarted() override {
    BaseCellManager::OnStarted();
    // A hit left over from an earlier run would otherwise count as a failure in the first frame.
    BulletController::Bird = false;
    BeginSong();
  }
  void OnFrame() override {
    if (hasEnded) return;
    // Reading and clearing in one go makes one hit cost one failure. It comes before the song
    // time, so a hit in the last frame still beats success.
    if (std::exchange(BulletController::Bird, false)) return Hit();
    _sungFor += Time::dt;  // what the clock says would also count while the game looks elsewhere
    // With flightTime 3 the bird has to be left in peace for more than 4.5 seconds. A hit starts
    // the count again from zero.
    if (_sungFor > flightTime + TimeAfterSong) {
      hasEnded = true, _isShoot = false;
      return EndWithSuccess();
    }
    if (_isShoot) Fly();
  }

 private:
  static constexpr float TimeAfterSong = 1.5f, Speed = 1.5f;  // ways to the bird a second

  // What has hit lies no longer in the bird's way.
  void Hit() {
    // The left start serves as a parking place here; CreateBullet picks the real side after the
    // pause.
    currentBullet->SetWorldPosition(bulletTransformLeft->WorldPosition());
    Failure();
    BeginSong();
  }
  // The first one is thrown when the player has read the riddle, or the sign that tells of the failure has gone.
  void BeginSong() {
    constexpr float Pause = 2.5f;
    // The song counts from now on, so the pause before the throw is part of it.
    _sungFor = 0;
    _isShoot = false;
    LaterScaled(this, Pause, [this] {
      // The level may have ended during the pause, and then nothing more is thrown.
      if (!hasEnded) CreateBullet();
    });
  }
  void CreateBullet() {
    _isRight = Random::Real01() > 0.5f;
    currentBullet->SetWorldPosition((_isRight ? bulletTransformRight : bulletTransformLeft)->WorldPosition());
    // Bird and bullet are compared in local positions, so they need the same parent.
    Vector2 way = bird->LocalPosition() - currentBullet->LocalPosition();
    // The angle is turned into degrees, less 90 because the unturned picture points up. A way
    // straight up gives 90 - 90 = 0, a way to the right 0 - 90 = -90.
    currentBullet->SetLocalAngles({0, 0, std::atan2(way.y, way.x) / DegreesToRadians - 90});
    // The speed grows with the distance: 900 units away gives 1350 a second, so from either side
    // the bird is reached after about two thirds of a second.
    _movement = way * Speed;
    _isShoot = true;
  }
  void Fly() {
    constexpr float Side = 1300, Top = 2800;
    auto place = currentBullet->LocalPosition() + _movement * Time::dt;
    currentBullet->SetLocalPosition(place);
    // A bullet that has missed and left the picture is used again at once, from a new random side
    // and without the pause.
    if (std::abs(place.x) > Side || place.y > Top) CreateBullet();
  }

  Ref<SceneObject> currentBullet, bird, bulletTransformLeft, bulletTransformRight;
  float flightTime = 0, _sungFor = 0;
  bool _isRight = false, _isShoot = false, hasEnded = false;
  Vector3 _movement;

  COMPONENT(Level846CellManager, BaseCellManager)
};
FIELDS(Level846CellManager, (currentBullet, Needed()), (bird, Needed()), bulletTransformLeft, bulletTransformRight,
       flightTime)

}  // namespace Levels::_846::Scripts

namespace Levels::_1091::Scripts {

// Moves the fly by pushing its physics body. Level1091CellManager stops it, puts it back and
// pushes it harder, while speed is the push it starts with and falls back to after a swipe.
class FlyController : public Component {
 public:
  void AddStartingForce(float firstSpeed) {
    constexpr float Least = 0.5f;
    // The sideways push always has full strength, the other half to full, each with a random sign.
    // For 10000 that is 10000 left or right and 5000 to 10000 up or down, so the fly never moves
    // along one axis only.
    float x = Random::Real01() < 0.5f ? -firstSpeed : firstSpeed,
          y = firstSpeed * (Least + Least * Random::Real01()) * (Random::Real01() < 0.5f ? -1.0f : 1.0f);
    body->AddForce({x, y});
  }
  void StopPosition() { body->velocity = {}; }
  void ResetPosition() {
    StopPosition();
    object->SetLocalPosition({});
  }
  void DecreaseForce() {
    // What is left of the faster flight must go first, or the new push would only be added to it.
    StopPosition();
    AddStartingForce(speed);
  }

  // Fetched before OnStarted, whose push already needs the body.
  void OnCreated() override { body = object->Get<Body2D>(); }
  void OnStarted() override { AddStartingForce(speed); }

 private:
  float speed = 0;
  Ref<Body2D> body;

  COMPONENT(FlyController, Component)
};
FIELDS(FlyController, speed)

// The fly wants to shake hands three times, and gets faster.
class Level1091CellManager : public BaseCellManager {
 public:
  // The first two taps greet the fly and send it off faster. The third counts only after a swipe,
  // and hasEnded lets it through once.
  void FlyOnClick() {
    if (stepSize == 0) Greet(progress1, checkedBox1, 10000);
    else if (stepSize == 1) Greet(progress2, checkedBox2, 40000);
    else if (_isSwiped && !std::exchange(hasEnded, true)) {
      fly->StopPosition();
      Transitions::BeginOnly(checkedBox3);
      DelayedNextStep(0.5f);
    }
  }
  void OnSwipe() {
    // A swipe before the second greeting does nothing, so the player can't slow the fly in
    // advance.
    if (stepSize < 2 || hasEnded) return;
    Transitions::BeginOnly(progress3);
    fly->DecreaseForce();
    _isSwiped = true;
  }

 private:
  void Greet(const Ref<Transition>& progress, const Ref<Transition>& checkedBox, float force) {
    fly->StopPosition();
    Transitions::BeginOnly(progress);
    Transitions::BeginOnly(checkedBox);
    // FlyOnClick chooses its branch by stepSize, so the step has to be taken here for the next tap
    // to reach the next box.
    NextStep();
    // The reset also clears the velocity, so it has to come before the push.
    fly->ResetPosition();
    fly->AddStartingForce(force);
  }

  Ref<Transition> progress1, progress2, progress3, checkedBox1, checkedBox2, checkedBox3;
  Ref<FlyController> fly;
  bool _isSwiped = false, hasEnded = false;

  COMPONENT(Level1091CellManager, BaseCellManager)
};
FIELDS(Level1091CellManager, progress1, progress2, progress3, checkedBox1, checkedBox2, checkedBox3, (fly, Needed()),
       FlyOnClick, OnSwipe)

}  // namespace Levels::_1091::Scripts

namespace Levels::_1226::Scripts {

// Flower and manager refer to each other. The flower's trigger method is defined at the end, where
// the manager's own methods are known.
class Level1226CellManager;

// Blooms while it gets water, and droops again.
class Level1226FlowerController : public Component {
 public:
  bool IsFinalized = false;
  // True from about nine tenths of the bloom on; the manager reads it for all flowers together.
  bool IsGettingEnoughWater = false;

  void OnTriggerEntered(Ref<Collider> jet) override;
  void OnTriggerLeft(Ref<Collider> jet) override { jets.Remove(jet); }
  // A flower that is switched on again starts without jets from before.
  void OnDisabled() override { jets.clear(); }
  void OnFrame() override {
    constexpr float Tolerance = 0.1f;
    bool isGettingWater = !jets.empty();
    // The bloom heads for its full time under water and for zero without. Clamp returns the bound
    // itself, so the exact comparison below does find the end.
    float bound = isGettingWater ? transitionDuration : 0;
    if (IsFinalized || currentTransitionAmount == bound) return;
    currentTransitionAmount =
        Clamp(currentTransitionAmount + (isGettingWater ? Time::dt : -Time::dt), 0.0f, transitionDuration);
    float share = transitionDuration > 0 ? currentTransitionAmount / transitionDuration : 1;
    // The two faces are laid over each other and fade in opposite ways, so their shares always add
    // up to 1.
    happyFlower->color.a = share;
    sadFlower->color.a = 1 - share;
    // With a duration of 0.5, about 0.45 seconds of water are enough.
    IsGettingEnoughWater = 1 - share <= Tolerance;
  }

 private:
  Ref<Image> happyFlower, sadFlower;
  Ref<Level1226CellManager> cellManager;
  List<Ref<Collider>> jets;  // that reach it; between two it gets water from both
  float transitionDuration = 0.5f, currentTransitionAmount = 0;

  COMPONENT(Level1226FlowerController, Component)
};
FIELDS(Level1226FlowerController, (happyFlower, Needed()), (sadFlower, Needed()), (cellManager, Needed()),
       transitionDuration)

// Water only runs while somebody drags it.
class Level1226FountainController : public Component {
 public:
  // Also switched from the level manager, which calls DragOnEnd itself when all flowers bloom.
  void DragOnBegin() { SetWaters(true); }
  void DragOnEnd() { SetWaters(false); }

 private:
  void SetWaters(bool on) {
    for (auto& water : waters) water->SetActive(on);
  }

  List<Ref<SceneObject>> waters;

  COMPONENT(Level1226FountainController, Component)
};
FIELDS(Level1226FountainController, waters, DragOnBegin, DragOnEnd)

// All flowers at once.
class Level1226CellManager : public BaseCellManager {
 public:
  void FlowerOnCollisionEnter() {
    constexpr float TimeToBloom = 1.2f;
    // A jet that arrives brings a check 1.2 seconds later, time enough for the default half second
    // of blooming. Several checks may be waiting at once.
    LaterScaled(this, TimeToBloom, [this] { CheckIsGameFinished(); });
  }

 private:
  void CheckIsGameFinished() {
    bool allBloom =
        std::all_of(flowers.begin(), flowers.end(), [](auto& flower) { return flower->IsGettingEnoughWater; });
    // The flag is set only if all flowers bloom, so a check that comes too early leaves the level
    // open for the next one.
    if (!allBloom || std::exchange(hasEnded, true)) return;
    // The drag goes first, so that nobody can turn the water on again after it is shut off.
    if (auto drag = fountainController->object->Get<Drag>()) drag->SetEnabled(false);
    fountainController->DragOnEnd();  // the flowers show their faces
    // Without this the flowers would droop in the second before the next step, as their water is
    // gone.
    for (auto& flower : flowers) flower->IsFinalized = true;
    DelayedNextStep(1);
  }

  List<Ref<Level1226FlowerController>> flowers;
  Ref<Level1226FountainController> fountainController;
  bool hasEnded = false;

  COMPONENT(Level1226CellManager, BaseCellManager)
};
FIELDS(Level1226CellManager, flowers, (fountainController, Needed()))

void Level1226FlowerController::OnTriggerEntered(Ref<Collider> jet) {
  // The jet is noted before the manager is told, and it stays in the list until it leaves or the
  // flower is disabled.
  jets.Add(jet);
  cellManager->FlowerOnCollisionEnter();
}

}  // namespace Levels::_1226::Scripts
