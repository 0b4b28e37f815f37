#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/touch/Gestures.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/GyroUtility.hpp"

struct PhoneHold {
  Orientation way = Orientation::UpsideDown;
  Orientation otherWay = Orientation::Unknown;  // is as good
  float sensitivity = 0;                        // as GyroUtility has it
  Ref<TwistGesture> turned;                     // or fingers turn this over; let go too early, it tips back
  Ref<SceneObject> transition;                  // begins once it is held so
};
RECORD(PhoneHold, way, otherWay, sensitivity, turned, transition)

// A wrong way, which is only answered.
struct PhoneMistake {
  Orientation way = Orientation::Unknown;
  Ref<SceneObject> transition;  // begins each time
};
RECORD(PhoneMistake, way, transition)

// The phone must be held in unusual ways, each once. The ending calls NextStep.
class HoldCellManager : public BaseCellManager {
 public:
  void ReadyToRotate() { isReady = true; }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    done.assign(holds.size(), false);
    wasHeldOtherwise.assign(holds.size(), false);
    for (auto& hold : holds)
      if (hold.turned) Touch::FingerUp.Add(hold.turned, [thing = hold.turned->object](Ref<Finger>) { TipBack(thing); });
  }
  void OnFrame() override {
    if (!isReady || !done.Contains(false)) return;
    AnswerMistake();
    for (int i = 0; i < holds.Count(); ++i) {
      if (done[i]) continue;
      if ((wasHeldOtherwise[i] && IsHeld(holds[i])) || IsTurned(holds[i])) OnHeld(i);
      if (isInOrder) return;
    }
  }
  void OnLateFrame() override {
    for (int i = 0; i < holds.Count(); ++i)
      if (GyroUtility::IsHeldOtherwise(holds[i].way, holds[i].otherWay)) wasHeldOtherwise[i] = true;
  }

 private:
  void AnswerMistake() {
    auto now = GyroUtility::GetOrientationFromAccelerometer(0);
    if (std::exchange(lastWay, now) == now) return;
    for (auto& mistake : mistakes)
      if (mistake.way == now) Transitions::BeginSet(mistake.transition);
  }
  static bool IsHeld(const PhoneHold& hold) {
    auto now = GyroUtility::GetOrientationFromAccelerometer(hold.sensitivity);
    return now != Orientation::Unknown && (now == hold.way || now == hold.otherWay);
  }
  static bool IsTurned(const PhoneHold& hold) {
    constexpr float OnItsSide = 80;  // from there it falls over by itself
    return hold.turned && std::fabs(std::remainder(hold.turned->object->LocalAngles().z, 360.0f)) > OnItsSide;
  }
  static void TipBack(const Ref<SceneObject>& thing) {
    if (thing->LocalAngles().z != 0) Tweens::Rotate(thing, {}, TipTime)->SetEase(Ease::OutBack);
  }
  static void TipOver(const Ref<SceneObject>& thing) {
    Tweens::KillAll(thing);
    Tweens::Rotate(thing, {0, 0, std::copysign(180.0f, std::remainder(thing->LocalAngles().z, 360.0f))}, TipTime)
        ->SetEase(Ease::OutBack);
  }
  void OnHeld(int index) {
    if (auto& turned = holds[index].turned) {
      if (IsTurned(holds[index])) TipOver(turned->object);
      Destroy(turned);
    }
    if (isOneEnough) done.assign(done.size(), true);
    done[index] = true;
    Transitions::BeginSet(holds[index].transition);
    if (!done.Contains(false)) Transitions::BeginSet(finalTransitions);
  }

  static constexpr float TipTime = 0.3f;

  List<PhoneHold> holds;
  List<PhoneMistake> mistakes;
  bool isInOrder = false;
  bool isOneEnough = false;
  bool isReady = true;  // off: the opening calls ReadyToRotate
  Ref<SceneObject> finalTransitions;
  List<bool> done;
  List<bool> wasHeldOtherwise;  // before that nobody has turned it, but plays lying in bed
  Orientation lastWay = Orientation::Unknown;

  COMPONENT(HoldCellManager, BaseCellManager)
};
FIELDS(HoldCellManager, holds, mistakes, isInOrder, isOneEnough, isReady, finalTransitions, ReadyToRotate)
