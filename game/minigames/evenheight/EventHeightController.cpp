/*
 * Lets the player level a plank by dragging either of two handles, each of which drives the other
 * the opposite way. A drag step raises HeightChanged, which the controller passes on to the other
 * handle, and then HeightMatched if the handle is near its target height. The first match makes
 * both handles glide to that height, and when the left one has arrived the level's next step is
 * asked for. The plank and its load hold no state of the puzzle: they are placed anew each frame
 * from where the handles are.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/minigames/worlds/Feel.hpp"

// A handle on an upright rail, from minY to maxY.
class EvenHeightHandle : public Drag {
 public:
  Event<float> HeightChanged;  // 0 at the bottom, 1 at the top
  Event<> HeightMatched, MatchCompleted;

  void OnCreated() override {
    clampX = clampY = true;
    // Equal limits hold the handle on its rail sideways.
    minX = maxX = object->anchoredPosition.x;
    // With a ratio of 0.5 this is the middle of the rail: 100 for a rail from -100 to 300. There
    // two mirrored handles on equal rails stand level.
    _targetHeight = (minY + maxY) * _targetRatio;
    begin.Add(this, [this] { Feel::Lift(object); });
    // Letting go is judged more kindly than dragging: 25 units are near enough here, 10 in Step.
    end.Add(this, [this] {
      constexpr float AlmostLevel = 25;
      Feel::PutDown(object);
      MatchWithin(AlmostLevel);
    });
  }

  // As the other one's height asks for.
  void SetHeight(float ratio) { object->anchoredPosition.y = Lerp(maxY, minY, Clamp(ratio, 0, 1)); }

  void CompleteMatch() {
    constexpr float SettleTime = 0.25f;
    interactable = false;
    Feel::PutDown(object);
    // A match may be up to 25 units off, so the rest of the way is animated to the exact height.
    Tweens::MoveAnchoredAxis(object, Axis::Y, _targetHeight, SettleTime)->SetEase(Ease::InCirc)->OnComplete([this] {
      MatchCompleted.Raise();
    });
  }

 protected:
  void Step(PointerEvent& event) override {
    constexpr float Near = 10;
    Drag::Step(event);
    // Read after the base's step, so that clicks, ratio and match go by the new height.
    float y = object->anchoredPosition.y;
    Click(y);
    // A rail without length gives 0 instead of a division by zero.
    HeightChanged.Raise(minY == maxY ? 0 : Clamp((y - minY) / (maxY - minY), 0, 1));
    MatchWithin(Near);
  }

 private:
  void MatchWithin(float distance) {
    if (std::fabs(_targetHeight - object->anchoredPosition.y) < distance) HeightMatched.Raise();
  }

  // It clicks from notch to notch.
  void Click(float height) {
    constexpr float Notch = 50;
    auto notch = static_cast<int>(std::floor((height - minY) / Notch));
    // Stores the new notch and compares it with the old one. From minY 0, heights 110 and 140 are
    // both notch 2 and stay silent, while 150 clicks. A jump over several notches clicks once.
    if (std::exchange(_notch, notch) == notch) return;
    Feel::Sound("WheelTick");
    Feel::Vibrate(Feel::UIVibrationType::Selection);
  }

  float _targetRatio = 0.5f, _targetHeight = 0;
  int _notch = 0;

  COMPONENT(EvenHeightHandle, Drag)
};
FIELDS(EvenHeightHandle, _targetRatio)

// Pulled itself, or by what stands on it, the plank takes the handle at its nearer end along.
class EvenHeightPlank : public Component, public PointerTarget {
 public:
  Ref<EvenHeightHandle> left, right;

  void OnBeginDrag(PointerEvent& event) override {
    (object->ToLocal(event.pressPosition).x < 0 ? left : right)->OnBeginDrag(event);
  }
  // Each handle knows its own finger.
  void OnDrag(PointerEvent& event) override { left->OnDrag(event), right->OnDrag(event); }
  void OnEndDrag(PointerEvent& event) override { left->OnEndDrag(event), right->OnEndDrag(event); }

  COMPONENT(EvenHeightPlank, Component)
};
FIELDS(EvenHeightPlank)

// Beside the level's script: two handles that move against each other, and a plank between them that shall lie level.
class EventHeightController : public Component {
 public:
  void OnValidate() override { _baseCellManager = object->Get<BaseCellManager>(); }
  void OnCreated() override {
    // SetHeight runs from maxY down to minY, so a ratio of 0.25 here puts the other handle at
    // 0.75. It raises no HeightChanged itself, or the two handles would call each other without
    // end.
    _leftHandle->HeightChanged.Add(this, [this](float ratio) { _rightHandle->SetHeight(ratio); });
    _rightHandle->HeightChanged.Add(this, [this](float ratio) { _leftHandle->SetHeight(ratio); });
    for (auto& handle : {_leftHandle, _rightHandle})
      handle->HeightMatched.Add(this, &EventHeightController::OnHeightMatched);
    auto plank = _plank->Add<EvenHeightPlank>();
    plank->left = _leftHandle, plank->right = _rightHandle;
    // Both handles settle in the same time, so one of them is enough. Listening to both would ask
    // for the next step twice.
    _leftHandle->MatchCompleted.Add(this, &EventHeightController::OnMatchCompleted);
  }

  // What stands on the plank slides to its lower end.
  void OnFrame() override {
    constexpr float SlideForDegree = 4, SlideTime = 0.16f;
    Vector2 left = _leftHandle->object->anchoredPosition, way = _rightHandle->object->anchoredPosition - left;
    float angle = std::atan2(way.y, way.x) / DegreesToRadians;
    _plank->anchoredPosition = left + way / 2;
    _plank->SetLocalAngles({0, 0, angle});
    // With the right end 10 degrees higher the load heads for x = -40, to the left. The
    // exponential share keeps the slide equally fast at any frame rate: about a tenth of the
    // remaining way in a frame of 16 ms.
    _load->anchoredPosition.x =
        Lerp(_load->anchoredPosition.x, -angle * SlideForDegree, 1 - std::exp(-Time::dt / SlideTime));
  }

 private:
  void OnHeightMatched() {
    // Either handle may report a match, and a drag reports it at each step while it is near. Only
    // the first one counts.
    if (std::exchange(_isMatched, true)) return;
    Feel::Vibrate(Feel::UIVibrationType::Medium);
    _leftHandle->CompleteMatch();
    _rightHandle->CompleteMatch();
  }
  void OnMatchCompleted() {
    constexpr float UntilTheStep = 1;
    Transitions::BeginSet(_matchTransitions);
    _baseCellManager->DelayedNextStep(UntilTheStep);
  }

  Ref<BaseCellManager> _baseCellManager;
  Ref<EvenHeightHandle> _leftHandle, _rightHandle;
  Ref<SceneObject> _plank, _load, _matchTransitions;
  bool _isMatched = false;

  COMPONENT(EventHeightController, Component)
};
FIELDS(EventHeightController, _baseCellManager, (_leftHandle, Needed()), (_rightHandle, Needed()), (_plank, Needed()),
       (_load, Needed()), _matchTransitions)
