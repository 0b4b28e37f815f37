/*
 * Runs a timing game: a pin and a hand swing back and forth in equal time, and a tap is judged by
 * the pin's height at that moment. The tap pauses both and shuts input. A hit plays the dip and
 * asks the cell manager for the next step; a miss plays a short detour, after which GoOn lets both
 * move and opens input again.
 */
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/draw/WorldGraphics.hpp"
#include "engine/touch/PointerTarget.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/minigames/worlds/Feel.hpp"

struct HandPositionData {
  Vector2 Position;
  Vector3 Rotation;
};
RECORD(HandPositionData, Position, Rotation)

// A hand with a straw sways over a glass. A tap while the meter's pin is in the right band dips it in.
class StrawDippingController : public Component, public PointerTarget {
 public:
  void PlayCorrectHandSequence() {
    constexpr float TurnTime = 0.15f, MoveTime = 1;
    _baseCellManager->ExpectStep();
    _handCorrectSequence =
        Sequence::Make(this)
            ->Append(Tweens::Rotate(_handPivot, {}, TurnTime))
            ->Join(Tweens::MoveAnchored(_handPivot, _correctHandPosition.Position, MoveTime)->SetEase(Ease::OutQuad))
            ->AppendCallback([this] {
              Feel::Sound("Splash");
              if (splash) splash->Play();
              _baseCellManager->DelayedNextStep(1);
            });
  }
  // It goes down behind the glass and comes back.
  void PlayHandWrongSequence() {
    constexpr float TurnTime = 0.15f, MoveTime = 0.35f, Rest = 0.15f, TurnBackTime = 0.3f;
    // Remembered because the hand takes this index and shifts the rim: with the rim at 2 and the
    // hand at 3 they trade places, and GoOn gives the rim its 2 back.
    int rimIndex = _glassTop->SiblingIndex();
    _handPivot->SetSiblingIndex(rimIndex);
    // Turn and move run together, so the detour takes 0.35 + 0.15 + 0.35 = 0.85 seconds, and input
    // stays off until it ends.
    _handWrongSequence =
        Sequence::Make(this)
            ->Append(Tweens::Rotate(_handPivot, _wrongHandPosition.Rotation, TurnTime))
            ->Join(Tweens::MoveAnchored(_handPivot, _wrongHandPosition.Position, MoveTime)->SetEase(Ease::OutQuad))
            ->AppendInterval(Rest)
            ->Append(Tweens::Rotate(_handPivot, _defaultHandPosition.Rotation, TurnBackTime))
            ->Join(Tweens::MoveAnchored(_handPivot, _defaultHandPosition.Position, MoveTime)->SetEase(Ease::InQuad))
            ->AppendCallback([this, rimIndex] { GoOn(rimIndex); });
  }

  void OnPointerDown(PointerEvent&) override {
    // Further taps are dropped until GoOn; after a hit nothing here turns input on again.
    if (!std::exchange(_inputEnabled, false)) return;
    _pinTween->Pause(), _handIdleTween->Pause();
    float pin = _meterPin->anchoredPosition.y;
    // With the defaults the pin needs 25 / 370 * 0.64 = 0.043 seconds to cross the band.
    bool isRight = pin >= _minCorrectPinValue && pin <= _maxCorrectPinValue;
    Feel::Sound(isRight ? "PlaceRight" : "Whoosh");
    Feel::Vibrate(isRight ? Feel::UIVibrationType::Medium : Feel::UIVibrationType::Light);
    isRight ? PlayCorrectHandSequence() : PlayHandWrongSequence();
  }

  void OnCreated() override {
    if (!_baseCellManager) _baseCellManager = object->GetUp<BaseCellManager>();
    // Pin and hand are put at their first ends before their tweens are made, so that these run
    // from there to the other ends.
    _meterPin->anchoredPosition.y = _minAreaValue;
    _pinTween = Tweens::MoveAnchoredAxis(_meterPin, Axis::Y, _maxAreaValue, _pinTravelDuration)->SetEase(Ease::Linear);
    _handPivot->SetLocalAngles(_minRotateTarget);
    _handIdleTween = Tweens::Rotate(_handPivot, _maxRotateTarget, _pinTravelDuration)->SetEase(Ease::InOutSine);
    // Endless and paused for now; OnStarted sets both off together, so they begin in step.
    for (auto& tween : {_pinTween, _handIdleTween}) tween->SetLoops(-1, LoopKind::BackAndForth)->Keep()->Pause();
  }
  void OnStarted() override { _pinTween->Restart(), _handIdleTween->Restart(); }

 private:
  void GoOn(int rimIndex) {
    _inputEnabled = true;
    _pinTween->Resume();
    // The miss has turned the hand itself, so its sway begins anew, while the pin goes on from
    // where the tap stopped it.
    _handIdleTween->Restart();
    _glassTop->SetSiblingIndex(rimIndex);
  }

  Ref<BaseCellManager> _baseCellManager;
  Ref<SceneObject> _handPivot, _glassTop, _meterPin;
  float _minAreaValue = -185, _maxAreaValue = 185;           // the pin's way
  float _minCorrectPinValue = -5, _maxCorrectPinValue = 20;  // both count
  float _pinTravelDuration = 0.64f;                          // one way
  Vector3 _minRotateTarget, _maxRotateTarget;
  HandPositionData _correctHandPosition, _wrongHandPosition, _defaultHandPosition;
  Ref<Particles> splash;
  Ref<Tween> _pinTween, _handIdleTween;
  Ref<Sequence> _handCorrectSequence, _handWrongSequence;
  bool _inputEnabled = true;

  COMPONENT(StrawDippingController, Component)
};
FIELDS(StrawDippingController, _baseCellManager, (_handPivot, Needed()), (_glassTop, Needed()), (_meterPin, Needed()),
       _minAreaValue, _maxAreaValue, _minCorrectPinValue, _maxCorrectPinValue, _pinTravelDuration, _minRotateTarget,
       _maxRotateTarget, _correctHandPosition, _wrongHandPosition, _defaultHandPosition, splash)
