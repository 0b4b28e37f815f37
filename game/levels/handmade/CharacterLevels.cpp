/*
 * Keeps characters idle until the player has done the right thing, then plays their success and
 * moves the level on. Usually a controller holds the skeletons, tracks and clip names, while a
 * cell manager takes the taps, drags and touches, decides, and calls SetIdle or SetSuccess. Steps
 * are often taken by a timer, which gives the animation time to be seen. Several events can report
 * the same success, so flags such as _isFinished and hasEnded let the first one through and drop
 * the rest. Positions to return to are read in OnCreated or OnStarted, before the level moves
 * anything.
 */
#include "engine/animation/Skeleton.hpp"
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/levels/framework/toolkit/LevelCharacter.hpp"

// A character waits, and once it has what it wanted it shows how glad it is.

namespace Levels::_1211::Scripts {

class Level1211SkeletonController : public LevelCharacter {
 public:
  Level1211SkeletonController() { success = "06_ANIMATION"; }

  COMPONENT(Level1211SkeletonController, LevelCharacter)
};
FIELDS(Level1211SkeletonController)

class Level1211WormController : public Component {
 public:
  // Public because the manager replaces it when the worm is let go at the table, before
  // BeginFinalTransition runs.
  Ref<Transition> finalTransition;

  // The worm is switched off after half a second however long finalTransition is, so what it has
  // to show must fit into that time.
  void BeginFinalTransition() {
    constexpr float Time = 0.5f;
    Transitions::BeginOnly(finalTransition);
    Later(this, Time, [this] { object->SetActive(false); });
  }
  void BeginReturnTransition() { Transitions::BeginOnly(returnTransition); }
  void DisableDrag() {
    if (auto drag = object->Get<Drag>()) drag->interactable = false;
  }

 private:
  Ref<Transition> returnTransition;

  COMPONENT(Level1211WormController, Component)
};
FIELDS(Level1211WormController, finalTransition, returnTransition, BeginFinalTransition, BeginReturnTransition,
       DisableDrag)

// The early bird waits for a guest who sleeps under a rock.
class Level1211CellManager : public BaseCellManager {
 public:
  // It rolls away to the left, or to the right where it is pushed there.
  void SwipeBigRock(Ref<Finger> finger) {
    if (std::exchange(_isBigRockSwiped, true)) return;
    // The steps as they are set serve a roll to the left. For a push to the right x and z change
    // sign before the transition begins: {-300, 40, 90} becomes {300, 40, -90}. A swipe with no
    // sideways travel leaves them alone.
    if (bigRock && finger->Travel().x > 0)
      for (auto& step : bigRock->steps) step.to = {-step.to.x, step.to.y, -step.to.z};
    Transitions::BeginOnly(bigRock);
    NextStep();
  }
  void SetIdle() { skeletonController->SetIdle(); }
  void DisableInputs() {
    if (!worms.empty()) worms[0]->DisableDrag();
  }
  // The worm has come.
  void Receive(const Ref<SceneObject>& guest) {
    constexpr float Pause = 0.5f;
    // The collider and the interaction can both report the same arrival; whichever comes second
    // ends here.
    if (std::exchange(_isFinished, true)) return;
    DisableInputs();
    if (auto worm = guest->Get<Level1211WormController>()) worm->BeginFinalTransition();
    Later(this, Pause, [this] { SetSuccess(); });
  }
  // Let go at the table he takes his seat at once.
  void NextStepWithInteraction(const List<Ref<SceneObject>>& pair) override {
    // pair[0] is the place and pair[1] the guest. The place brings its own transition, which has
    // to be set before Receive, since that begins it.
    if (auto worm = pair[1]->Get<Level1211WormController>()) worm->finalTransition = pair[0]->Get<Transition>();
    Receive(pair[1]);
  }
  void SetSuccess() {
    constexpr float Time = 3;
    ExpectStep();
    skeletonController->SetSuccess();
    Later(this, Time, [this] { NextStep(); });
  }

  void OnCreated() override {
    BaseCellManager::OnCreated();
    SetIdle();
  }

 private:
  Ref<Level1211SkeletonController> skeletonController;
  Ref<Transition> bigRock;
  List<Ref<Level1211WormController>> worms;
  bool _isBigRockSwiped = false, _isFinished = false;

  COMPONENT(Level1211CellManager, BaseCellManager)
};
FIELDS(Level1211CellManager, (skeletonController, Needed()), bigRock, worms, SwipeBigRock, SetIdle, DisableInputs,
       SetSuccess)

// Where the worm is brought to.
class Level1211CollisionController : public Component {
 public:
  void OnTriggerEntered(Ref<Collider> other) override {
    // Other colliders are told apart by tag; an arrival reported twice is left to Receive.
    if (other->object->tag == Core::Tag::Target) cellManager->Receive(other->object);
  }

 private:
  Ref<Level1211CellManager> cellManager;

  COMPONENT(Level1211CollisionController, Component)
};
FIELDS(Level1211CollisionController, (cellManager, Needed()))

}  // namespace Levels::_1211::Scripts

namespace Levels::_1212::Scripts {

// Has a step counter of its own.
class Level1212SkeletonController : public BaseCellManager {
 public:
  // One that is put together from pictures moves by a transition instead.
  void SetIdle() {
    if (skeleton) skeleton->SetAnimation(Track, idle, true);
  }
  // Has no guard of its own: each call would start another timer and take another step, so the
  // caller must see to it that it comes once.
  void SetSuccess() {
    constexpr float Time = 3;
    if (skeleton) skeleton->SetAnimation(Track, success, false);
    else Transitions::BeginSet(object);
    ExpectStep();
    Later(this, Time, [this] { NextStep(); });
  }

  void OnValidate() override {
    BaseCellManager::OnValidate();
    // A skeleton that was set is kept; the one on the same object is taken if there is none.
    if (!skeleton) skeleton = object->Get<Skeleton>();
  }
  void OnCreated() override {
    BaseCellManager::OnCreated();
    SetIdle();
  }

 private:
  static constexpr int Track = 1;

  Ref<Skeleton> skeleton;
  std::string idle = "idle", success = "success";

  COMPONENT(Level1212SkeletonController, BaseCellManager)
};
FIELDS(Level1212SkeletonController, skeleton, idle, success, SetIdle, SetSuccess)

// It takes two hands to hug somebody that large.
class Level1212CellManager : public BaseCellManager {
 public:
  // Each button keeps its flag from Down to Clicked. OnFrame wants both in the same frame, so one
  // tap after the other isn't enough.
  void Button1Down() { _isButton1Down = true; }
  void Button1Clicked() { _isButton1Down = false; }
  void Button2Down() { _isButton2Down = true; }
  void Button2Clicked() { _isButton2Down = false; }

  void OnFrame() override {
    if (_isFinished || !_isButton1Down || !_isButton2Down) return;
    // Both buttons may stay down for many frames; without this SetSuccess would be called in each
    // of them.
    _isFinished = true;
    skeletonController->SetSuccess();
  }

 private:
  Ref<Level1212SkeletonController> skeletonController;
  bool _isButton1Down = false, _isButton2Down = false, _isFinished = false;

  COMPONENT(Level1212CellManager, BaseCellManager)
};
FIELDS(Level1212CellManager, (skeletonController, Needed()), Button1Down, Button1Clicked, Button2Down, Button2Clicked)

}  // namespace Levels::_1212::Scripts

namespace Levels::_1214::Scripts {

// The runner, the clock and the flag.
class Level1214SkeletonController : public Component {
 public:
  void StartSkeletons() { Play(flag, FlagTrack, "01_FLAG", true); }
  void StartClock() { Play(clock, ClockTrack, "01_CLOCK_IDLE", false); }
  void StartCharacter() { Play(character, CharacterTrack, characterClip, false); }
  // Nothing in this class sets timeScale back, so freeze the clock when it has no more to show.
  void FreezeClock() {
    if (clock) clock->timeScale = 0;
  }

 private:
  static constexpr int CharacterTrack = 1, ClockTrack = 2, FlagTrack = 3;
  static void Play(const Ref<Skeleton>& skeleton, int track, const std::string& clip, bool loop) {
    if (skeleton) skeleton->SetAnimation(track, clip, loop);
  }

  Ref<Skeleton> character, clock, flag;
  std::string characterClip = "01_IDLE";

  COMPONENT(Level1214SkeletonController, Component)
};
FIELDS(Level1214SkeletonController, character, clock, flag, characterClip, StartSkeletons, StartClock, StartCharacter,
       FreezeClock)

// She would be faster without that bag. The end of her way is a failure.
class Level1214CellManager : public BaseCellManager {
 public:
  void ButtonClicked() {
    // Ignored while she is on her way. With a start at 0 a tap still counts at 0.5, but not at 2.
    if (characterTransition->object->WorldPosition().x > _characterBasePosition.x + 1) return;
    LetTry(true);
    StartGame();
  }
  void DragOnBegin() {
    constexpr float FastTime = 1.2f;
    // The run begun in OnStarted leaves isTry false, so the bag can be taken during it and after a
    // failure, but not during a run begun by the button.
    if (_isGameFinished || isTry) return;
    // The moves get a new duration, other kinds of step keep theirs. It has to happen before
    // Succeed begins the transition again.
    for (auto& step : characterTransition->steps)
      if (step.kind == StepKind::Move) step.duration = FastTime;
    bag->SetParent(bagNextParent);
    Succeed();
  }
  void DragOnEnd() {
    if (_isGameFinished) Transitions::BeginOnly(bagFalls);
  }
  void StartSkeletons() { skeletonController->StartSkeletons(); }
  void FreezeClock() { skeletonController->FreezeClock(); }
  // Her last run reaches its end as well, and the first line makes nothing of it. Before that, a
  // failure frees the bag again and puts her back, which also lets ButtonClicked accept the next
  // tap.
  void Failure() override {
    if (_isGameFinished) return;
    BaseCellManager::Failure();
    LetTry(false);
    characterTransition->object->SetWorldPosition(_characterBasePosition);
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    // Has to be read before StartGame sets her moving: Failure and Succeed put her back here, and
    // ButtonClicked measures from it.
    _characterBasePosition = characterTransition->object->WorldPosition();
    StartSkeletons();
    StartGame();
  }

 private:
  // Meanwhile the bag stays on her back.
  void LetTry(bool on) {
    isTry = on;
    bag->Get<Drag>()->SetEnabled(!on);
  }
  void StartGame() {
    if (_isGameFinished) return;
    skeletonController->StartClock();
    skeletonController->StartCharacter();
    characterTransition->Begin();
  }
  void Succeed() {
    constexpr float RunTime = 1, Pause = 2;
    ExpectStep();
    // Set before the transition begins, so that the failure at the end of this run is ignored. The
    // clock stops after 1 scaled second and the step is ordered 2 later.
    _isGameFinished = true;
    characterTransition->object->SetWorldPosition(_characterBasePosition);
    characterTransition->Begin();
    skeletonController->StartClock();
    LaterScaled(this, RunTime, [this] {
      FreezeClock();
      DelayedNextStep(Pause);
    });
  }

  Ref<Level1214SkeletonController> skeletonController;
  Ref<Transition> characterTransition, bagFalls;
  Ref<SceneObject> bag, bagNextParent;
  Vector3 _characterBasePosition;
  bool _isGameFinished = false, isTry = false;

  COMPONENT(Level1214CellManager, BaseCellManager)
};
FIELDS(Level1214CellManager, (skeletonController, Needed()), (characterTransition, Needed()), bagFalls, (bag, Needed()),
       bagNextParent, ButtonClicked, DragOnBegin, DragOnEnd, StartSkeletons, FreezeClock)

}  // namespace Levels::_1214::Scripts

namespace Levels::_1216::Scripts {

class Level1216SkeletonController : public LevelCharacter {
  COMPONENT(Level1216SkeletonController, LevelCharacter)
};
FIELDS(Level1216SkeletonController)

// The food lies in a trap: the bird mustn't walk in, but be carried there, or the food to him.
class Level1216CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    constexpr float Pause = 0.2f, LandingTime = 0.15f, Beside = 140, Below = 85;
    // Unless there are two objects and the first has a Drag, both stay null; a bird away from its
    // base then counts as brought.
    auto bird = gos.Count() == 2 ? gos[0]->Get<Drag>() : nullptr, food = bird ? gos[1]->Get<Drag>() : nullptr;
    bool isAtHome = std::abs(Way()) < 1, isServed = isAtHome && food && food->isDragging;
    // On its own way into the trap it touches the food as well.
    bool isBrought = !isAtHome && (!bird || bird->isDragging);
    // A touch that is neither doesn't reach the exchange and leaves hasEnded alone. So the bird
    // walking into the food by itself changes nothing, and the trap can still fail the level.
    if ((!isServed && !isBrought) || std::exchange(hasEnded, true)) return;
    for (auto& drag : {bird, food}) {
      if (!drag) continue;
      drag->EndDrag();
      drag->SetEnabled(false);
    }
    // The food lands to the left of the bird and below it: for a base of (200, 0) that is (60,
    // -85).
    if (isServed) Tweens::MoveLocal(gos[1], _birdBasePosition - Vector3{Beside, Below, 0}, LandingTime);
    else if (bird)  // it stays for lunch
      Tweens::MoveLocal(gos[0], {gos[1]->LocalPosition().x + Beside, _birdBasePosition.y, 0}, LandingTime);
    // Pause is longer than LandingTime because Succeed fixes the bird to the place it has by then.
    LaterScaled(this, Pause, [this] { Succeed(); });
  }
  void FoodButtonClicked() {
    constexpr float TimeOfTrap = 3.5f;
    // Nothing starts once the bird is more than 1 to the left of its base. hasEnded is asked again
    // when the time is over, since the bird may have been served or carried in the meantime.
    if (hasEnded || Way() < -1) return;
    Transitions::BeginOnly(birdTransition);
    Transitions::BeginOnly(trap);
    LaterScaled(this, TimeOfTrap, [this] {
      if (!hasEnded) Failure();
    });
  }
  void Failure() override {
    // A failure that comes after a step was taken must not move the bird.
    if (stepSize > 0) return;
    birdTransition->object->SetLocalPosition(_birdBasePosition);
    BaseCellManager::Failure();
  }

  void OnCreated() override {
    BaseCellManager::OnCreated();
    _birdBasePosition = birdTransition->object->LocalPosition();
  }

 private:
  float Way() const { return birdTransition->object->LocalPosition().x - _birdBasePosition.x; }
  void Succeed() {
    box->SetActive(false);
    if (trap) {
      trap->End();
      trap->object->SetActive(false);
    }
    // The transition begins once more, but its moves now lead to where the bird already is, in no
    // time. It stays there while the other steps play.
    for (auto& step : birdTransition->steps)
      if (step.kind == StepKind::Move) step.to = birdTransition->object->anchoredPosition, step.duration = 0;
    birdTransition->Begin();
    skeletonController->SetSuccess();
    DelayedNextStep(1);
  }

  Ref<Level1216SkeletonController> skeletonController;
  Ref<SceneObject> box;
  Ref<Transition> birdTransition, trap;  // the trap falls once the bird has walked in, and opens again
  Vector3 _birdBasePosition;
  bool hasEnded = false;

  COMPONENT(Level1216CellManager, BaseCellManager)
};
FIELDS(Level1216CellManager, (skeletonController, Needed()), (box, Needed()), birdTransition, trap, FoodButtonClicked)

}  // namespace Levels::_1216::Scripts

namespace Levels::_1224::Scripts {

class Level1224SkeletonController : public LevelCharacter {
  COMPONENT(Level1224SkeletonController, LevelCharacter)
};
FIELDS(Level1224SkeletonController)

// Everybody looks for the remote; the television has a button.
class Level1224CellManager : public BaseCellManager {
 public:
  void ButtonClicked() {
    constexpr float Pause = 1;
    // A second tap finds isOn set and ends here. From the first it takes 1 second to SetSuccess
    // and 0.5 more to the step.
    if (_isGameFinished || std::exchange(isOn, true)) return;
    ExpectStep();
    Transitions::BeginOnly(cartoonChannel);
    LaterScaled(this, Pause, [this] { SetSuccess(); });
  }
  void SetIdle() {
    if (!_isGameFinished) skeletonController->SetIdle();
  }
  void SetSuccess() {
    // This can be called from the scene as well as by the timer of the button; the first call
    // wins, and one step is ordered.
    if (std::exchange(_isGameFinished, true)) return;
    skeletonController->SetSuccess();
    DelayedNextStep(0.5f);
  }

  void OnCreated() override {
    BaseCellManager::OnCreated();
    SetIdle();
  }

 private:
  Ref<Level1224SkeletonController> skeletonController;
  Ref<Transition> cartoonChannel;
  bool _isGameFinished = false, isOn = false;

  COMPONENT(Level1224CellManager, BaseCellManager)
};
FIELDS(Level1224CellManager, (skeletonController, Needed()), cartoonChannel, ButtonClicked, SetIdle, SetSuccess)

}  // namespace Levels::_1224::Scripts

namespace Levels::_1225::Scripts {

class Level1225SkeletonController : public LevelCharacter {
 public:
  // The manager holds a Ref of this type, so this is the version it calls: the character goes
  // first, and the chicken follows a second later on a track of its own.
  void SetSuccess() {
    LevelCharacter::SetSuccess();
    LaterScaled(this, 1, [this] { SetChickenGraphic(); });
  }
  void SetChickenGraphic() {
    constexpr int ChickenTrack = 2;
    if (chicken) chicken->SetAnimation(ChickenTrack, chickenClip, false);
  }

 private:
  Ref<Skeleton> chicken;
  std::string chickenClip = "02_ANIMATION";

  COMPONENT(Level1225SkeletonController, LevelCharacter)
};
FIELDS(Level1225SkeletonController, chicken, chickenClip)

// The worm knows how to make a hen laugh.
class Level1225CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& pair) override {
    // Asks the step count instead of a flag. NextStep is called at once below and a second step is
    // ordered for 1.5 seconds later, so another touch in between should find stepSize raised.
    if (stepSize > 0) return;
    Freeze(pair[0]);  // it stays there and tickles her
    Transitions::BeginSetBelow(pair[0]);
    SetSuccess();
    NextStep();
    DelayedNextStep(1.5f);
  }
  void SetIdle() { skeletonController->SetIdle(); }
  void SetSuccess() { skeletonController->SetSuccess(); }

  void OnCreated() override {
    BaseCellManager::OnCreated();
    SetIdle();
  }

 private:
  Ref<Level1225SkeletonController> skeletonController;

  COMPONENT(Level1225CellManager, BaseCellManager)
};
FIELDS(Level1225CellManager, (skeletonController, Needed()), SetIdle, SetSuccess)

}  // namespace Levels::_1225::Scripts
