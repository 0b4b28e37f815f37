/*
 * Runs puzzle levels that are solved by touch gestures or by the way the device is held. Many of
 * the managers poll in OnFrame: they read a scale, angle, position or roll, compare it with a
 * threshold, and set a flag or count a step so that the ending is not started again on the next
 * frame. Some then call NextStep or EndWithSuccess themselves, while others begin a transition and
 * leave the ending to the scene. Detectors such as FittingTarget and Level837TouchDetector sit on
 * other objects and talk to their manager through a reference marked Needed.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/touch/Gestures.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/levels/framework/kinds/DrawCompleteCellManager.hpp"
#include "game/levels/framework/toolkit/GyroUtility.hpp"

using Core::Managers::AudioManager, Core::Managers::LevelManager;
namespace DateTimeUtility = PellucorGames::Jorbitt::Utilities::DateTimeUtility;

// Not a thing but a movement is the answer: the phone turned, a swipe, a light, a pull in the wrong direction.

// The world stands on its head. The scene's last transition solves the level.
class Level14CellManager : public BaseCellManager {
 public:
  void OnFrame() override {
    // The |= latches: one frame in which the phone is held otherwise is enough for good. A phone
    // that is already upside down when the level opens has to be turned away first and then back.
    wasHeldOtherwise |= GyroUtility::IsHeldOtherwise(Orientation::UpsideDown);
    if (deviceUpsideDown || !wasHeldOtherwise || !GyroUtility::IsRolledUpsideDown(0)) return;
    deviceUpsideDown = true;
    Transitions::BeginOnly(transition);
  }
  void PlaySkeletonAnimation() { BaseCellManager::PlaySkeletonAnimation(1); }

 private:
  Ref<Transition> transition;
  bool wasHeldOtherwise = false, deviceUpsideDown = false;

  COMPONENT(Level14CellManager, BaseCellManager)
};
FIELDS(Level14CellManager, transition, PlaySkeletonAnimation)

// Seen by a bat.
class Level814CellManager : public Level14CellManager {
  COMPONENT(Level814CellManager, Level14CellManager)
};
FIELDS(Level814CellManager)

// Her hand follows the ring, away from him. The scene's last transition solves the level.
class Level320CellManager : public BaseCellManager {
 public:
  void OnStarted() override {
    BaseCellManager::OnStarted();
    // The zero point is where the hand's parent starts, not where the ring starts, so a ring
    // placed to one side of it gives an angle before anyone has dragged it.
    initialXPosition = handParent->WorldPosition().x;
    isRotating = true;
  }
  void OnFrame() override {
    constexpr float DegreesAUnit = -0.5f, Enough = 5;
    if (!isRotating) return;
    // Dividing by the canvas scale turns world distance into canvas units, so that the same drag
    // gives the same angle on screens of different size.
    float difference = (draggableObject->WorldPosition().x - initialXPosition) / Canvas::Of(object)->ScaleFactor();
    // Moving left gives positive angles: a ring 12 units to the left gives -0.5 * -12 = 6 degrees,
    // which is over Enough. The clamp comes before that test, so the scene must set maxAngle above
    // 5; with the default of 0 the test can't pass.
    float angle = Clamp(DegreesAUnit * difference, minAngle, maxAngle);
    if (angle > Enough) {
      Transitions::BeginOnly(finalTransition);
      isRotating = false;
    }
    // Runs in the solving frame too, since isRotating stops the method only from the next frame
    // on. The hand therefore gets the angle that solved the level.
    handParent->SetLocalAngles({0, 0, angle});
  }

 private:
  Ref<Transition> finalTransition;
  Ref<SceneObject> draggableObject, handParent;
  float minAngle = 0, maxAngle = 0, initialXPosition = 0;
  bool isRotating = false;

  COMPONENT(Level320CellManager, BaseCellManager)
};
FIELDS(Level320CellManager, finalTransition, (draggableObject, Needed()), (handParent, Needed()), minAngle, maxAngle)

// One quiet sweep, and the blanket is gone.
class Level328CellManager : public BaseCellManager {
 public:
  void AfterSwipe() {
    PlaySkeletonAnimation(1);
    // The sound is optional; without a source, or with effects switched off, just the animation
    // plays.
    if (_audioSource && AudioManager::Instance()->IsSfxOn()) _audioSource->Play();
  }

 private:
  Ref<SoundSource> _audioSource;

  COMPONENT(Level328CellManager, BaseCellManager)
};
FIELDS(Level328CellManager, _audioSource, AfterSwipe)

// The finger is the lamp. The scene's last transition solves the level.
class Level837CellManager : public BaseCellManager {
 public:
  bool IsInputOn = false;

  void OnFrame() override {
    // Must come first: IsLit and the touch detectors read this value, and the choice of transition
    // and the lamp's movement below depend on it.
    IsInputOn = Pointer::isHeld;
    Transitions::BeginOnly(IsInputOn ? lightIn : lightOut);
    Vector3 world;
    if (IsInputOn && ScreenToWorld(*lightTransform, Pointer::position, world)) lightTransform->SetWorldPosition(world);
    // Anchored positions are measured from each object's own anchors, so key and case have to
    // share a parent and anchors for this distance to mean anything. The lamp is handled above
    // this return and goes on following the finger after the level is solved.
    if (solved || (keyTransform->anchoredPosition - caseTransform->anchoredPosition).Length() > reach) return;
    solved = true;
    Transitions::BeginOnly(caseOpened);
  }
  // The light counts as a circle as wide as the lamp's picture: at a width of 300, a thing whose
  // anchored position is less than 150 away is lit. With no finger down nothing is lit, wherever
  // the lamp was left.
  bool IsLit(const SceneObject& thing) const {
    Vector2 way = thing.anchoredPosition - lightTransform->anchoredPosition;
    return IsInputOn && way.Length() < lightTransform->Size().x / 2;
  }

 private:
  Ref<SceneObject> keyTransform, caseTransform, lightTransform;
  Ref<Transition> lightIn, lightOut, caseOpened;
  float reach = 100;  // of the key, around the case
  bool solved = false;

  COMPONENT(Level837CellManager, BaseCellManager)
};
FIELDS(Level837CellManager, (keyTransform, Needed()), (caseTransform, Needed()), (lightTransform, Needed()), lightIn,
       lightOut, caseOpened, reach)

// The eyes of somebody in the dark whom the light finds.
class Level837TouchDetector : public Component, public PointerTarget {
 public:
  // Set anew each frame, so the picture vanishes while the light is on it and comes back as soon
  // as the light moves on or the finger lifts.
  void OnFrame() override { object->Get<Image>()->color.a = _cellManager->IsLit(*object) ? 0 : 1; }
  void OnPointerEnter(PointerEvent&) override {
    if (_cellManager->IsInputOn) Transitions::BeginOnly(transition);
  }

 private:
  Ref<Level837CellManager> _cellManager;
  Ref<Transition> transition;

  COMPONENT(Level837TouchDetector, Component)
};
FIELDS(Level837TouchDetector, (_cellManager, Needed()), transition)

// The drone has buttons for everything but landing.
class Level25CellManager : public BaseCellManager {
 public:
  void CheckIfDroneOnFloor() {
    // Local height, and strictly below: with the default, -551 counts as landed and -550 does not.
    if (Drone->LocalPosition().y >= landingHeight) return;
    LogOf(*this).Info("On the ground");
    Transitions::BeginSet(transitionsObject);
    NextStep();
  }
  void NextStep() override {
    constexpr float LandingTime = 2.4f;
    // The count stops at questionStepSize, so the equality test below can't be overshot.
    if (stepSize < questionStepSize) ++stepSize;
    if (stepSize == questionStepSize) EndWithSuccess(LandingTime);
  }

 private:
  Ref<SceneObject> Drone, transitionsObject;
  float landingHeight = -550;  // from below there it lands by itself

  COMPONENT(Level25CellManager, BaseCellManager)
};
FIELDS(Level25CellManager, (Drone, Needed()), transitionsObject, landingHeight, CheckIfDroneOnFloor)

// A towel on each edge of a steamed-up window. The scene's last transition solves the level.
class Level338CellManager : public BaseCellManager {
 public:
  // The index says which edge is pulled: 0 and 1 are the horizontal pair, 2 and 3 the vertical
  // one. A call is refused while another towel is in use or sliding back, because the start
  // positions and draggableObject are shared by them all.
  void StartDrag(int index) {
    if (isDragging || isFinalized || index < 0 || index >= draggableObjectList.Count()) return;
    isDragging = true;
    isVertical = index > 1;
    draggableObject = draggableObjectList[index];
    // Flipping the lowest bit finds the partner: 0 and 1 belong together, as do 2 and 3. The list
    // must therefore hold whole pairs in this order.
    auto opposite = draggableObjectList[index ^ 1];
    // Both places are kept for the whole drag, since Covered measures the towel's way between
    // them.
    defaultPosition = draggableObject->WorldPosition(), defaultOppositePosition = opposite->WorldPosition();
    blurImage->fillMethod = isVertical ? FillMethod::Vertical : FillMethod::Horizontal;
    // The side from which the picture is filled differs within a pair, so that the steam recedes
    // ahead of the towel being pulled: 0 and 3 use origin 1, while 1 and 2 use origin 0.
    blurImage->fillOrigin = index == 0 || index == 3 ? 1 : 0;
    for (auto& handle : draggableObjectList)
      if (handle != draggableObject) SetTouchable(handle, false);
  }
  // Letting go is judged by clearEnough, which the scene can set more generously than the limit in
  // OnFrame. With 0.3, a towel released at 0.25 solves the level, though holding it there would
  // not.
  void EndDrag() {
    if (!isDragging || isFinalized) return;
    if (Covered() < clearEnough) Finish();
    else Start(Return());
  }

  void OnFrame() override {
    if (!isDragging) return;
    // isDragging stays true while Return runs, so the steam also grows back along with the towel.
    blurImage->fillAmount = Covered();
    if (blurImage->fillAmount < AlmostClear) Finish();
  }

 private:
  static constexpr float AlmostClear = 0.1f;

  void Finish() {
    // isFinalized is never reset, so no towel can be taken up again, and the others stay
    // untouchable as StartDrag left them.
    isDragging = false, isFinalized = true;
    Transitions::BeginOnly(finalTransition);
  }
  // How much of the glass is still steamed up.
  float Covered() const {
    Vector2 place = draggableObject->WorldPosition();
    // Measures from the opposite towel's place (0) to this one's own (1). With the opposite at 100
    // and its own at 500, a towel now at 200 gives 100 / 400 = 0.25.
    float from = isVertical ? defaultOppositePosition.y : defaultOppositePosition.x,
          to = isVertical ? defaultPosition.y : defaultPosition.x, now = isVertical ? place.y : place.x;
    // Two towels at the same place would divide by zero, so the glass then counts as fully
    // steamed. The clamp covers pulling past either end.
    return from == to ? 1 : Clamp((now - from) / (to - from), 0.0f, 1.0f);
  }
  // Slides the towel home over half a second. Home is the local origin, so each towel needs a
  // parent that stands at its resting place.
  Routine Return() {
    constexpr float Time = 0.5f;
    SetTouchable(draggableObject, false);
    auto from = draggableObject->LocalPosition();
    for (float t = 0; t < Time; t += Time::dt) {
      draggableObject->SetLocalPosition(Lerp(from, Vector3(), t / Time));
      co_await NextFrame{};
    }
    draggableObject->SetLocalPosition({});
    // The loop may stop short of the end, so the last values are set outright, and before
    // isDragging is cleared, after which OnFrame no longer updates the steam.
    blurImage->fillAmount = 1;
    isDragging = false;
    for (auto& handle : draggableObjectList) SetTouchable(handle, true);
  }
  // Switches both the dragging and the picture's reaction to touches; a handle may lack either.
  static void SetTouchable(const Ref<SceneObject>& handle, bool on) {
    if (auto drag = handle->Get<Drag>()) drag->SetEnabled(on);
    if (auto graphic = handle->Get<Graphic>()) graphic->takesTouches = on;
  }

  Ref<Transition> finalTransition;
  List<Ref<SceneObject>> draggableObjectList;
  Ref<Image> blurImage;
  float clearEnough = AlmostClear;  // for whoever lets go of the towel
  Ref<SceneObject> draggableObject;
  bool isDragging = false, isFinalized = false, isVertical = false;
  Vector2 defaultPosition, defaultOppositePosition;

  COMPONENT(Level338CellManager, BaseCellManager)
};
FIELDS(Level338CellManager, finalTransition, draggableObjectList, (blurImage, Needed()), clearEnough, StartDrag,
       EndDrag)

// He holds the bulb; somebody has to turn the room.
class Level308CellManager : public BaseCellManager {
 public:
  // The last position confirmed on the way round, not necessarily how the phone is held now.
  enum class RollDevice { RolledLeft, NotRolled, RolledRight, RolledUpsideDown };

  // Tests for one position at a time, in the order right, upside down, left, upright. A phone
  // first turned left changes nothing, and turning back doesn't undo a step already made.
  void OnFrame() override {
    switch (deviceRoll) {
      case RollDevice::NotRolled: return Turn(GyroUtility::IsRolledRight(0), "IsRolledRight", RollDevice::RolledRight);
      case RollDevice::RolledRight:
        return Turn(GyroUtility::IsRolledUpsideDown(0), "IsRolledUpsideDown", RollDevice::RolledUpsideDown);
      case RollDevice::RolledUpsideDown:
        return Turn(GyroUtility::IsRolledLeft(0), "IsRolledLeft", RollDevice::RolledLeft);
      case RollDevice::RolledLeft: return Turn(GyroUtility::IsNotRolled(0), "IsNotRolled", RollDevice::NotRolled);
    }
  }

 private:
  // Moves on to next if the awaited position is reached. The test has already been evaluated by
  // the caller; its name is passed along just for the log.
  void Turn(bool isHeldSo, const char* test, RollDevice next) {
    if (!isHeldSo || hasEnded) return;
    LogOf(*this).Info(test);
    deviceRoll = next;
    if (next != RollDevice::NotRolled) return;
    // deviceRoll is back at NotRolled now, so without this flag a second full turn would end the
    // level again.
    hasEnded = true;
    Transitions::BeginSet(finalTransition);
    EndWithSuccess(finalTransitionTime);
  }

  Ref<SceneObject> finalTransition;
  float finalTransitionTime = 0.6f;
  RollDevice deviceRoll = RollDevice::NotRolled;
  bool hasEnded = false;

  COMPONENT(Level308CellManager, BaseCellManager)
};
FIELDS(Level308CellManager, finalTransition, finalTransitionTime)

namespace {

// Disables the object's gestures, or enables them if isEnabled is true. Any of the three may be
// absent.
void Forbid(const Ref<SceneObject>& object, bool isEnabled = false) {
  if (auto pinch = object->Get<PinchGesture>()) pinch->SetEnabled(isEnabled);
  if (auto twist = object->Get<TwistGesture>()) twist->SetEnabled(isEnabled);
  if (auto drag = object->Get<Drag>()) drag->interactable = isEnabled;
}

}  // namespace

// A shield that covers something is pinched until it is small enough.
class Level101CellManager : public BaseCellManager {
 public:
  void OnFrame() override {
    constexpr float Small = 0.8f;
    if (solvedBool) return;
    // The other two copy the pinched shield before the test, so in the solving frame they match it
    // exactly. From then on they are left to the transition.
    wallet->localScale = shieldRotate->localScale = shield->localScale;
    if (shield->localScale.x >= Small) return;
    solvedBool = true;
    // Without its gesture the shield can't be scaled by the fingers while the ending plays.
    if (auto pinch = shield->Get<PinchGesture>()) Destroy(pinch);
    Transitions::BeginOnly(finalTransitions);
  }
  // As fat as that, one finger can't lift it.
  void Pull() {
    // A second finger means that a pinch is under way, so there is no complaint about the weight
    // then.
    if (!solvedBool && Touch::Fingers().Count() <= 1) Transitions::BeginOnly(tooHeavy);
  }

 private:
  Ref<SceneObject> shield, shieldRotate, wallet;
  Ref<Transition> tooHeavy, finalTransitions;
  bool solvedBool = false;

  COMPONENT(Level101CellManager, BaseCellManager)
};
FIELDS(Level101CellManager, (shield, Needed()), (shieldRotate, Needed()), (wallet, Needed()), tooHeavy,
       finalTransitions, Pull)

// Here it must grow. The scene's last transition solves the level.
class Level118CellManager : public BaseCellManager {
 public:
  void OnFrame() override {
    constexpr float Large = 1.1f;
    if (solvedBool || shield->localScale.x <= Large) return;
    solvedBool = true;
    // Unlike in Level101CellManager, the scale is copied once, at the moment of solving; until
    // then the cloud keeps its own size.
    cloud->localScale = shield->localScale;
    Transitions::BeginOnly(scaleTransitions);
  }

 private:
  Ref<SceneObject> cloud, shield;
  Ref<Transition> scaleTransitions;
  bool solvedBool = false;

  COMPONENT(Level118CellManager, BaseCellManager)
};
FIELDS(Level118CellManager, (cloud, Needed()), (shield, Needed()), scaleTransitions)

// What lies behind the shield shrinks with it.
class Level274CellManager : public BaseCellManager {
 public:
  void NextStep() override {
    if (stepSize < questionStepSize) ++stepSize;
    if (stepSize == questionStepSize) EndWithSuccess(finalTransitionWaitTime);
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    auto selectable = keyImage->Add<Selectable>();
    selectable->deselectOnUp = selectable->isolateFingers = true;
  }
  void OnFrame() override {
    constexpr float PinchedAway = 0.4f;
    // Stands before the return, so the picture also follows whatever the shield's scale does after
    // solving.
    keyImage->localScale = shield->localScale;
    if (solvedBool || shield->localScale.x >= PinchedAway) return;
    solvedBool = true;
    if (auto pinch = shield->Get<PinchGesture>()) Destroy(pinch);
    // NextStep is reached only if there are transitions to begin; without them the shield is
    // marked as solved but no step is counted here.
    if (!Transitions::HasTransitions(transitionss)) return;
    Transitions::BeginSet(transitionss);
    NextStep();
  }

 private:
  Ref<SceneObject> keyImage, transitionss, shield;
  float finalTransitionWaitTime = 0;
  bool solvedBool = false;

  COMPONENT(Level274CellManager, BaseCellManager)
};
FIELDS(Level274CellManager, (keyImage, Needed()), transitionss, (shield, Needed()), finalTransitionWaitTime)

// Three at once. Each one's transition counts a step.
class Level275CellManager : public BaseCellManager {
 public:
  void GameWin() { EndWithSuccess(); }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    // Sized from the shields, so OnFrame has nothing to loop over until this has run, and both
    // lists can share one index.
    solvedBool = List<bool>(shield.size(), false);
  }
  void OnFrame() override {
    for (int i = 0; i < solvedBool.Count(); ++i) {
      if (solvedBool[i] || shield[i]->localScale.x >= smallEnough) continue;
      solvedBool[i] = true;
      if (auto pinch = shield[i]->Get<PinchGesture>()) Destroy(pinch);
      // There may be fewer transitions than shields; a shield without one is still marked and
      // loses its pinch.
      if (i < transitionss.Count()) Transitions::BeginSet(transitionss[i]);
    }
  }

 private:
  List<Ref<SceneObject>> transitionss, shield;
  float smallEnough = 0.4f;
  List<bool> solvedBool;

  COMPONENT(Level275CellManager, BaseCellManager)
};
FIELDS(Level275CellManager, transitionss, shield, smallEnough, GameWin)

// A piece is turned and enlarged until it fits its outline.
class FittingLevelManager : public BaseCellManager {
 public:
  // This and ExitTarget are called by FittingTarget. They merely note whether the piece lies over
  // its outline; OnFrame decides whether it fits.
  void EnterTarget() { LogOf(object).Info("On Target"), onTarget = true; }
  void ExitTarget() { LogOf(object).Info("Off Target"), onTarget = false; }
  void Success() {
    // Set before anything else, so that OnFrame stops judging while the tweens turn and enlarge
    // the piece, when it would still pass the test.
    success = true;
    AnnounceSuccess();
    for (auto& piece : Pieces()) Fit(piece);
  }

  void OnFrame() override {
    if (success || !onTarget) return;
    auto piece = Judged();
    // fmod keeps the sign, so negative angles are lifted by one turn: -90 becomes 270, and -450
    // becomes -90 and then 270.
    float angle = std::fmod(piece->LocalAngles().z, 360.0f);
    if (angle < 0) angle += 360;
    // With the default tolerance, angles between 260 and 280 fit, both ends excluded. The plain
    // difference doesn't wrap around at 360, which doesn't matter as long as the tolerance stays
    // below 90.
    if (std::abs(angle - FittingAngle) < tolerance && piece->localScale.x > leastScale) Success();
  }

 protected:
  virtual Ref<SceneObject> Judged() const { return player; }
  // By default the piece that was judged, so a subclass that overrides Judged changes what gets
  // fitted as well.
  virtual List<Ref<SceneObject>> Pieces() const { return {Judged()}; }

  Ref<SceneObject> player, target;
  float tolerance = 10;  // in degrees
  float leastScale = 3, finalScale = 5;

 private:
  static constexpr float FittingAngle = 270;

  // Turns, scales and moves the piece together for one second, then waits half a second before
  // NextStep. Each piece has its own sequence, so NextStep is called once for each piece.
  void Fit(const Ref<SceneObject>& piece) {
    constexpr float Time = 1, Pause = 0.5f;
    // A finger still on the piece would otherwise work against the tweens.
    Forbid(piece);
    auto smoothly = [](Ref<Tween> tween) { return tween->SetEase(Ease::InOutSine); };
    Sequence::Make(this)
        ->Append(smoothly(Tweens::Rotate(piece, {0, 0, FittingAngle}, Time)))
        ->Join(smoothly(Tweens::Scale(piece, finalScale, Time)))
        ->Join(smoothly(Tweens::MoveLocal(piece, target->LocalPosition(), Time)))
        ->AppendInterval(Pause)
        ->OnComplete([this] { NextStep(); });
  }

  bool onTarget = false, success = false;

  COMPONENT(FittingLevelManager, BaseCellManager)
};
FIELDS(FittingLevelManager, player, (target, Needed()), tolerance, leastScale)

class Level315CellManager : public FittingLevelManager {
 public:
  void OnStarted() override {
    FittingLevelManager::OnStarted();
    // Read once at the start, so the choice between player and tmpPlayer holds for the whole
    // level.
    isRichText = Core::Managers::RemoteConfigManager::AdmostConfig()->isRichTextEnabledInLevels;
  }

 private:
  Ref<SceneObject> Judged() const override { return isRichText ? tmpPlayer : player; }

  Ref<SceneObject> tmpPlayer;  // the same piece among rich texts
  bool isRichText = false;

  COMPONENT(Level315CellManager, FittingLevelManager)
};
FIELDS(Level315CellManager, tmpPlayer)

class Level316CellManager : public FittingLevelManager {
 public:
  // leastScale can still be set by the scene, since it is among the FIELDS of the base; finalScale
  // is not, so its value is decided here.
  Level316CellManager() { leastScale = 5, finalScale = 7; }

 private:
  // Leaves out a piece that is null or inactive in the hierarchy, so that no tween runs, and no
  // step is counted, for one that isn't in play.
  List<Ref<SceneObject>> Pieces() const override {
    List<Ref<SceneObject>> active;
    for (auto& piece : {player, player2})
      if (piece && piece->IsActiveInHierarchy()) active.push_back(piece);
    return active;
  }

  Ref<SceneObject> player2;

  COMPONENT(Level316CellManager, FittingLevelManager)
};
FIELDS(Level316CellManager, player2)

// The outline, which knows when the piece lies over it.
class FittingTarget : public Component {
 public:
  void OnTriggerEntered(Ref<Collider> other) override {
    // Other colliders may touch the outline without effect. While this component is disabled,
    // entering and leaving are both ignored, and the manager keeps its last answer.
    if (IsEnabled() && other->object->tag == Core::Tag::Player) cellManager->EnterTarget();
  }
  void OnTriggerLeft(Ref<Collider> other) override {
    if (IsEnabled() && other->object->tag == Core::Tag::Player) cellManager->ExitTarget();
  }

 private:
  Ref<FittingLevelManager> cellManager;

  COMPONENT(FittingTarget, Component)
};
FIELDS(FittingTarget, (cellManager, Needed()))
class Level315CollisionController : public FittingTarget {
  COMPONENT(Level315CollisionController, FittingTarget)
};
FIELDS(Level315CollisionController)
class Level316CollisionController : public FittingTarget {
  COMPONENT(Level316CollisionController, FittingTarget)
};
FIELDS(Level316CollisionController)

// A circle in the wrong place still shows something for a moment.
class Level309CellManager : public DrawCompleteCellManager {
 public:
  void UpdateCycleInputFailedState() override {
    // Shape and centre are read before the base handles the failure, so they describe the line as
    // it was drawn, whatever the base then does with it. While the finger is still drawing, it
    // doesn't count as a circle.
    bool isCircle = !DrawLineControllerComponent->IsInputOn() &&
                    DrawLineControllerComponent->IsLineFormsCircle(CircleMaxAcceptableDistanceOfStartAndFinish);
    auto centre = DrawLineControllerComponent->GetCenterOfPoints();
    DrawCompleteCellManager::UpdateCycleInputFailedState();
    if (isCircle) Glimpse(hiddenImage, centre, 1);
  }

 private:
  Ref<Image> hiddenImage;

  COMPONENT(Level309CellManager, DrawCompleteCellManager)
};
FIELDS(Level309CellManager, hiddenImage)

// Everybody wants to be first through the door. Two fingers widen it, and with each bit that it gives way a step
// counts. The ending calls LevelSuccess.
class Level747CellManager : public BaseCellManager {
 public:
  void NextStep() override {
    // The count goes up before the test, so the call that reaches questionStepSize is the one that
    // starts the ending. OnFrame makes no call beyond that.
    if (++stepSize < questionStepSize) return;
    AnnounceSuccess();
    Transitions::BeginSet(finalTransitions);
  }
  void LevelSuccess() { EndWithSuccess(); }

  void OnFrame() override {
    constexpr float Bit = 0.06f;
    if (stepSize >= questionStepSize) return;
    // The next step needs a scale above 1.06, then 1.12, and so on. The loop catches up when a
    // quick pinch skips a threshold: from no steps, a jump to 1.13 counts two. Steps aren't taken
    // back when the door narrows again.
    for (auto& part : door) part->localScale = shield->localScale;
    while (stepSize < questionStepSize && shield->localScale.x > 1 + Bit * static_cast<float>(stepSize + 1)) NextStep();
  }

 private:
  Ref<SceneObject> shield;      // has the PinchGesture
  List<Ref<SceneObject>> door;  // becomes as large
  Ref<SceneObject> finalTransitions;

  COMPONENT(Level747CellManager, BaseCellManager)
};
FIELDS(Level747CellManager, (shield, Needed()), door, finalTransitions, LevelSuccess)

// Dinner is at seven. The hand is turned with the finger.
class Level765CellManager : public BaseCellManager {
 public:
  void OnFrame() override {
    constexpr float Low = 100, High = 180;  // degrees, counter-clockwise from twelve
    // Brings the angle into 0 to 360. Seven o'clock is 210 degrees clockwise, so -210 + 360 = 150,
    // which lies between Low and High. Six o'clock, at 180, is just outside.
    float angle = std::fmod(handTransform->WorldAngles().z + 360, 360.0f);
    if (solved || angle <= Low || angle >= High) return;
    solved = true;
    // Stops the hand where it is. The object needs a Drag, as this line relies on finding one.
    handTransform->Get<Drag>()->SetEnabled(false);
    Transitions::BeginSet(finalTransition);
  }

 private:
  Ref<SceneObject> handTransform, finalTransition;
  bool solved = false;

  COMPONENT(Level765CellManager, BaseCellManager)
};
FIELDS(Level765CellManager, (handTransform, Needed()), finalTransition)

// A knight wants to know the year, but something sleeps on it.
class Level783CellManager : public BaseCellManager {
 public:
  void OnStarted() override {
    BaseCellManager::OnStarted();
    // The year comes from the clock when the level starts and isn't refreshed afterwards.
    yearText->text = std::to_string(DateTimeUtility::Now().Parts().year);
  }

 private:
  Ref<RichText> yearText;

  COMPONENT(Level783CellManager, BaseCellManager)
};
FIELDS(Level783CellManager, (yearText, Needed()))

// Calls when a finger sweeps across it in no more than a moment.
class Level783TouchDetector : public Component {
 public:
  // Follows one finger at a time. It is taken up once it is over the object and judged when it
  // leaves or lifts; a finger too quick to be seen on the object in any frame is caught by
  // HasCrossed.
  void OnFrame() override {
    constexpr float Moment = 0.1f;
    if (!finger) {
      for (auto& down : Touch::Fingers())
        if (IsOver(down->position)) finger = down, startTime = Time::now;
        else if (HasCrossed(*down)) return onExit.RaiseGuarded();
    } else if (!finger->isDown || !IsOver(finger->position)) {
      // Leaving the area is enough. A finger lifted while still inside must have travelled farther
      // than SwipeDistance, or a tap would pass for a sweep.
      bool isFlick = !IsOver(finger->position) || finger->Travel().Length() > Touch::SwipeDistance;
      bool hasSwept = isFlick && Time::now - startTime < Moment;
      // Let go before the event is raised, so that the next frame looks for a new finger whatever
      // the handlers do.
      finger = nullptr;
      if (hasSwept) onExit.RaiseGuarded();
    } else if (finger->Travel().Length() <= Touch::TapDistance) {
      // While the finger has hardly moved, the clock keeps restarting. One that rests for two
      // seconds and then leaves within 0.08 seconds still counts as a sweep, while one that takes
      // 0.2 seconds to cross does not.
      startTime = Time::now;  // it has only landed there
    }
  }

 private:
  // Within a single frame.
  bool HasCrossed(const Finger& pointer) const {
    constexpr int Parts = 16;
    // A finger that was on the object a frame ago hasn't jumped across it.
    if (IsOver(pointer.position - pointer.delta)) return false;
    // Probes 15 points between the present and the previous position. For a jump of 320 they lie
    // 20 apart.
    for (int i = 1; i < Parts; ++i)
      if (IsOver(pointer.position - pointer.delta * (static_cast<float>(i) / Parts))) return true;
    return false;
  }
  bool IsOver(Vector2 place) const {
    Vector2 local;
    ScreenToLocal(*object, place, local);
    // Measured from the corner, so the pivot doesn't matter. Points on the edge count as inside.
    Vector2 inside = local - object->LocalCorner(), size = object->Size();
    return inside.x >= 0 && inside.y >= 0 && inside.x <= size.x && inside.y <= size.y;
  }

  Event<> onExit;
  Ref<Finger> finger;
  double startTime = 0;

  COMPONENT(Level783TouchDetector, Component)
};
FIELDS(Level783TouchDetector, onExit)
