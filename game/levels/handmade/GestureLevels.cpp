#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/foundation/Logger.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/toolkit/GyroUtility.hpp"
#include "game/startup/AudioManager.hpp"

using Core::Managers::AudioManager, Core::Managers::LevelManager;
using Core::Utility::UtilityExtensions::Print;
using PellucorGames::Jorbitt::LogOf;

// Not a thing but a movement is the answer: the phone turned, a swipe, a light, a pull in the wrong direction.

// The world stands on its head. The scene's last transition solves the level.
class Level14CellManager : public BaseCellManager {
 public:
  void OnStarted() override {
    BaseCellManager::OnStarted();
    GyroUtility::ResetRotation();
  }
  void OnFrame() override {
    if (deviceUpsideDown || !GyroUtility::IsRolledUpsideDown(0)) return;
    deviceUpsideDown = true;
    Transitions::BeginOnly(transition);
  }
  void PlaySkeletonAnimation() { BaseCellManager::PlaySkeletonAnimation(1); }

 private:
  Ref<Transition> transition;
  bool deviceUpsideDown = false;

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
    initialXPosition = handParent->WorldPosition().x;
    isRotating = true;
  }
  void OnFrame() override {
    constexpr float DegreesAUnit = -0.5f, Enough = 5;
    if (!isRotating) return;
    float difference = (draggableObject->WorldPosition().x - initialXPosition) / Canvas::Of(object)->ScaleFactor();
    float angle = Clamp(DegreesAUnit * difference, minAngle, maxAngle);
    if (angle > Enough) {
      Transitions::BeginOnly(finalTransition);
      isRotating = false;
    }
    handParent->SetLocalAngles({0, 0, angle});
  }

 private:
  Ref<Transition> finalTransition;
  Ref<SceneObject> draggableObject, handParent;
  float minAngle = 0, maxAngle = 0, initialXPosition = 0;
  bool isRotating = false;

  COMPONENT(Level320CellManager, BaseCellManager)
};
FIELDS(Level320CellManager, finalTransition, draggableObject, handParent, minAngle, maxAngle)

// One quiet sweep, and the blanket is gone.
class Level328CellManager : public BaseCellManager {
 public:
  void AfterSwipe() {
    PlaySkeletonAnimation(1);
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
    constexpr float Near = 100;
    IsInputOn = Pointer::isHeld;
    Transitions::BeginOnly(IsInputOn ? lightIn : lightOut);
    Vector3 world;
    if (IsInputOn && ScreenToWorld(*lightTransform, Pointer::position, world)) lightTransform->SetWorldPosition(world);
    if (solved || (keyTransform->anchoredPosition - caseTransform->anchoredPosition).Length() > Near) return;
    solved = true;
    Transitions::BeginOnly(caseOpened);
  }

 private:
  Ref<SceneObject> keyTransform, caseTransform, lightTransform;
  Ref<Transition> lightIn, lightOut, caseOpened;
  bool solved = false;

  COMPONENT(Level837CellManager, BaseCellManager)
};
FIELDS(Level837CellManager, keyTransform, caseTransform, lightTransform, lightIn, lightOut, caseOpened)

// Somebody in the dark whom the light finds.
class Level837TouchDetector : public Component, public PointerTarget {
 public:
  void OnPointerEnter(PointerEvent&) override {
    if (_cellManager->IsInputOn) Transitions::BeginOnly(transition);
  }

 private:
  Ref<Level837CellManager> _cellManager;
  Ref<Transition> transition;

  COMPONENT(Level837TouchDetector, Component)
};
FIELDS(Level837TouchDetector, _cellManager, transition)

// The drone has buttons for everything but landing.
class Level25CellManager : public BaseCellManager {
 public:
  void CheckIfDroneOnFloor() {
    constexpr float Floor = -550;
    if (Drone->LocalPosition().y >= Floor) return;
    Print("On the ground", "Level25CellManager");
    Transitions::BeginSet(transitionsObject);
    NextStep();
  }
  void NextStep() override {
    constexpr float LandingTime = 2.4f;
    if (stepSize < questionStepSize) ++stepSize;
    if (stepSize == questionStepSize && !std::exchange(hasEnded, true)) EndWithSuccess(LandingTime);
  }

 private:
  Ref<SceneObject> Drone, transitionsObject;
  bool hasEnded = false;

  COMPONENT(Level25CellManager, BaseCellManager)
};
FIELDS(Level25CellManager, Drone, transitionsObject, CheckIfDroneOnFloor)

// A towel on each edge of a steamed-up window. The scene's last transition solves the level.
class Level338CellManager : public BaseCellManager {
 public:
  void StartDrag(int index) {
    if (isDragging || isFinalized || index < 0 || index >= draggableObjectList.Count()) return;
    isDragging = true;
    isVertical = index > 1;
    draggableObject = draggableObjectList[index];
    auto opposite = draggableObjectList[index ^ 1];
    defaultPosition = draggableObject->WorldPosition(), defaultOppositePosition = opposite->WorldPosition();
    blurImage->fillMethod = isVertical ? FillMethod::Vertical : FillMethod::Horizontal;
    blurImage->fillOrigin = index == 0 || index == 3 ? 1 : 0;
    for (auto& handle : draggableObjectList)
      if (handle != draggableObject) SetTouchable(handle, false);
  }
  void EndDrag() {
    if (isDragging && !isFinalized) Start(Return());
  }

  void OnFrame() override {
    constexpr float AlmostClear = 0.1f;
    if (!isDragging) return;
    blurImage->fillAmount = Covered();
    if (blurImage->fillAmount >= AlmostClear) return;
    isDragging = false, isFinalized = true;
    Transitions::BeginOnly(finalTransition);
  }

 private:
  // How much of the glass is still steamed up.
  float Covered() const {
    Vector2 place = draggableObject->WorldPosition();
    float from = isVertical ? defaultOppositePosition.y : defaultOppositePosition.x,
          to = isVertical ? defaultPosition.y : defaultPosition.x, now = isVertical ? place.y : place.x;
    return from == to ? 1 : Clamp((now - from) / (to - from), 0.0f, 1.0f);
  }
  Routine Return() {
    constexpr float Time = 0.5f;
    SetTouchable(draggableObject, false);
    auto from = draggableObject->LocalPosition();
    for (float t = 0; t < Time; t += Time::dt) {
      draggableObject->SetLocalPosition(Lerp(from, Vector3(), t / Time));
      co_await NextFrame{};
    }
    draggableObject->SetLocalPosition({});
    blurImage->fillAmount = 1;
    isDragging = false;
    for (auto& handle : draggableObjectList) SetTouchable(handle, true);
  }
  static void SetTouchable(const Ref<SceneObject>& handle, bool on) {
    if (auto drag = handle->Get<Drag>()) drag->SetEnabled(on);
    if (auto graphic = handle->Get<Graphic>()) graphic->takesTouches = on;
  }

  Ref<Transition> finalTransition;
  List<Ref<SceneObject>> draggableObjectList;
  Ref<Image> blurImage;
  Ref<SceneObject> draggableObject;
  bool isDragging = false, isFinalized = false, isVertical = false;
  Vector2 defaultPosition, defaultOppositePosition;

  COMPONENT(Level338CellManager, BaseCellManager)
};
FIELDS(Level338CellManager, finalTransition, draggableObjectList, blurImage, StartDrag, EndDrag)

// He holds the bulb; somebody has to turn the room.
class Level308CellManager : public BaseCellManager {
 public:
  enum class RollDevice { RolledLeft, NotRolled, RolledRight, RolledUpsideDown };

  void OnStarted() override {
    BaseCellManager::OnStarted();
    GyroUtility::ResetRotation();
    deviceRoll = RollDevice::NotRolled;
  }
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
  void Turn(bool isHeldSo, const char* test, RollDevice next) {
    if (!isHeldSo || hasEnded) return;
    LogOf(*this).Info(test);
    deviceRoll = next;
    if (next != RollDevice::NotRolled) return;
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
