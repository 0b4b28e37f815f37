#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Random.hpp"
#include "engine/time/Date.hpp"
#include "engine/ui/InputField.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/foundation/DateTimeUtility.hpp"
#include "game/levels/framework/kinds/AnswerCellManagers.hpp"

using PellucorGames::Jorbitt::Utilities::DateTimeUtility::Now;

// The answer is a number that stands somewhere else: on a card, on a clock, in the calendar.

namespace {

// On clocks with 24 hours and with 12.
bool IsHour(int shown, int hour) { return shown == hour || shown == (hour + 11) % 12 + 1; }

}  // namespace

// Nobody counts the prickles.
class Level339CellManager : public NumberInputCellManager {
 public:
  // Only one stays where it was: a toothpick.
  void NextStepWithValues(const List<std::string>& values) override {
    constexpr float Ending = 1.4f, Slowest = 0.8f;
    int number;
    if (isRight) return;
    isRight = TryGetInputValue(number, values) && number == answer;
    if (!isRight) return NumberInputCellManager::NextStepWithValues(values);
    for (auto& prickle : heap) {
      Vector3 onBack = hedgehog->ToWorld({Random::Real(-20, 110), Random::Real(90, 190), 0});
      Tweens::Move(prickle, onBack, Random::Real(Slowest / 2, Slowest));
    }
    EndWithSuccess(Ending);
  }
  void OnSwipe() {
    constexpr float Time = 1;
    if (std::exchange(swiped, true)) return;
    Tweens::Fade(hidden, 0, Time)->SetEase(Ease::InOutSine);
    Tweens::Fade(revealed, 1, Time)->SetEase(Ease::InOutSine);
  }
  void OnStarted() override {
    constexpr int Copies = 247;
    NumberInputCellManager::OnStarted();
    for (int i = 0; i < Copies; ++i) heap.Add(Copy(toothpick, toothpick->Parent()));
    for (auto& prickle : heap) Scatter(prickle);
  }

 private:
  // Beside the hedgehog the heap is lower.
  static void Scatter(const Ref<SceneObject>& copy) {
    constexpr float Width = 350, Height = 400, Tilt = 10, HedgehogBegins = 200;
    float x = Random::Fraction() * Width, y = Random::Fraction();
    copy->anchoredPosition += {x, x > HedgehogBegins ? Height / 2 + y * Height / 2 : y * Height};
    copy->SetLocalAngles({0, 0, Random::Real(-Tilt, Tilt)});
  }

  Ref<SceneObject> toothpick, hedgehog;
  List<Ref<SceneObject>> heap;
  Ref<Image> hidden, revealed;  // the two sides of the card
  bool swiped = false, isRight = false;

  COMPONENT(Level339CellManager, NumberInputCellManager)
};
FIELDS(Level339CellManager, (toothpick, Needed()), (hedgehog, Needed()), hidden, revealed, OnSwipe)

// Four digits are set to what the player's own clock says. The ending calls NextStep.
class Level864CellManager : public BaseCellManager {
 public:
  void Increase(int digit) {
    if (digit < 0 || digit >= labels.Count() || isRight) return;
    constexpr int Highest[] = {2, 9, 5, 9};
    int highest = digit == 1 && digits[0] == 2 ? 3 : Highest[digit];
    digits[digit] = digits[digit] >= highest ? 0 : digits[digit] + 1;
    labels[digit]->text = std::to_string(digits[digit]);
    isSet = true;
  }
  // The right minute may also come by itself.
  void OnFrame() override {
    if (!isSet || isRight) return;
    auto now = Date::Now().Parts();
    isRight = IsHour(digits[0] * 10 + digits[1], now.hour) && digits[2] * 10 + digits[3] == now.minute;
    if (isRight) Transitions::BeginSet(finalTransitions);
  }

 private:
  List<Ref<TextGraphic>> labels;  // two for the hour, two for the minute
  Ref<SceneObject> finalTransitions;
  int digits[4] = {};
  bool isSet = false, isRight = false;

  COMPONENT(Level864CellManager, BaseCellManager)
};
FIELDS(Level864CellManager, labels, finalTransitions, Increase)

// A calendar that catches up with the present year.
class Level74CellManager : public Component {
 public:
  void StartCountDown() {
    constexpr float Time = 1;
    int end = Now().Parts().year;
    Tweens::Value(
        this, [this] { return start; }, [this](int year) { countText->text = std::to_string(start = year); }, end,
        Time);
  }

 private:
  int start = 1990;
  Ref<TextGraphic> countText;

  COMPONENT(Level74CellManager, Component)
};
FIELDS(Level74CellManager, start, (countText, Needed()), StartCountDown)

// The clock stopped at the moment in question. The ending calls NextStep.
class Level1065CellManager : public BaseCellManager {
 public:
  void CheckTime() {
    constexpr int Hour = 16, Minute = 58;
    if (isRight) return;
    isRight = NumberIn(*fieldH) == Hour && NumberIn(*fieldM) == Minute;
    Transitions::BeginSet(isRight ? finalTransitions : failTransitions);
  }

 private:
  static int NumberIn(const InputField& field) {
    int32_t number = 0;
    return ParseInt(field.text, number) ? number : 0;
  }

  Ref<InputField> fieldH, fieldM;
  Ref<SceneObject> finalTransitions, failTransitions;
  bool isRight = false;

  COMPONENT(Level1065CellManager, BaseCellManager)
};
FIELDS(Level1065CellManager, fieldH, fieldM, finalTransitions, failTransitions, CheckTime)
