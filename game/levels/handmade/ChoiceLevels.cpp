/*
 * Collects taps in small lists, flags or counters and compares them with an answer once enough
 * have come in. A wrong set goes to Failure and is cleared, in some levels after a pause in which
 * it can still be seen; a right one leads to NextStep or to the level's own ending. Some levels
 * also register with AnswerPairing in OnStarted, and one turns a carried object into a click on
 * the button below it, which then counts like a tap. Numbers handed to the click methods begin at
 * 1 in some classes and at 0 in others.
 */
#include "engine/animation/Transition.hpp"
#include "engine/ui/Hit.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/toolkit/TapAnswers.hpp"

using Core::Managers::LevelManager;

// The right things are tapped, in the right order or in the right company.

namespace {
constexpr float PauseBeforeStep = 0.5f;
}

// Four places in an order; a number shows at each that was tapped.
class MatchWaysCellManager : public BaseCellManager {
 public:
  // Ignores a place tapped twice, a place that doesn't exist and taps after the last number is
  // set. counter equals the length of tmpOrderList, so numbers[counter] is the next one to show.
  void Click(int order) {  // from 1
    if (counter >= numbers.Count() || tmpOrderList.Contains(order) || order < 1 || order > numbersPositions.Count())
      return;
    numbers[counter]->SetActive(true);
    numbers[counter]->SetWorldPosition(numbersPositions[order - 1]->WorldPosition());
    tmpOrderList.push_back(order);
    if (++counter == numbers.Count()) Check();
  }
  void Clear() {
    for (auto& number : numbers) number->SetActive(false);
    counter = 0;
    tmpOrderList.clear();
  }
  void ResetGame() override { Clear(); }

 private:
  void Check() {
    constexpr float PauseBeforeClear = 0.2f;
    // The whole order is compared: for {2, 1, 4, 3} the taps 2, 1, 3, 4 fail. After a right one
    // nothing is cleared here, so the full counter keeps further taps out.
    if (answers == tmpOrderList) return DelayedNextStep(PauseBeforeStep);
    Failure();
    LaterScaled(this, PauseBeforeClear, [this] { Clear(); });
  }

  List<Ref<SceneObject>> numbers, numbersPositions;
  List<int> answers, tmpOrderList;
  int counter = 0;

  COMPONENT(MatchWaysCellManager, BaseCellManager)
};
FIELDS(MatchWaysCellManager, numbers, numbersPositions, answers, Click, Clear)

// Two pictures that belong together; a line joins them. The first child of each button shows that it is picked.
class MatchThePiecesCellManager : public BaseCellManager {
 public:
  struct Answer {
    int answer1 = 0, answer2 = 0;
  };

  void OnStarted() override {
    BaseCellManager::OnStarted();
    AnswerPairing(object, [this](auto&, bool isWithPartner) {
      // A pick left over from an earlier tap would take one of the two places, so the list is
      // emptied first.
      if (isWithPartner) ClearPicks();
      return isWithPartner;
    });
  }
  void Click(int index) {  // from 1
    // A second tap on the picked button takes the pick back, so the two that reach Check are
    // different buttons.
    if (index == currentIndex) return ClearPicks();
    if (tmpAnswers.Count() > 1 || index < 1 || index > buttons.Count()) return;
    currentIndex = index;
    buttons[index - 1]->object->Child(0)->SetActive(true);
    tmpAnswers.push_back(index);
    if (tmpAnswers.Count() == 2) Check();
  }

 private:
  void Check() {
    // Ends at answers.Count() if no pair fits. The order of the taps doesn't matter: with the
    // pairs {1, 4} and {2, 3}, tapping 4 and then 1 gives 0 and draws the first line.
    int found = 0;
    while (found < answers.Count() && !IsPicked(answers[found])) ++found;
    if (found == answers.Count()) {
      Failure();
    } else {
      if (found < lineTransitions.Count()) Transitions::BeginOnly(lineTransitions[found]);
      // Buttons of a found pair are disabled so that it isn't counted again on the way to
      // matchStep.
      for (int index : tmpAnswers) buttons[index - 1]->SetEnabled(false);
      if (++tmpCorrectAnswer == matchStep) DelayedNextStep(PauseBeforeStep);
    }
    ClearPicks();
  }
  bool IsPicked(const Answer& pair) const {
    return tmpAnswers.Contains(pair.answer1) && tmpAnswers.Contains(pair.answer2);
  }
  void ClearPicks() {
    currentIndex = -1;
    tmpAnswers.clear();
    for (auto& button : buttons) button->object->Child(0)->SetActive(false);
  }

  List<Answer> answers;
  List<Ref<Button>> buttons;
  List<Ref<Transition>> lineTransitions;
  int matchStep = 1, currentIndex = -1, tmpCorrectAnswer = 0;
  List<int> tmpAnswers;

  COMPONENT(MatchThePiecesCellManager, BaseCellManager)
};
RECORD(MatchThePiecesCellManager::Answer, answer1, answer2)
FIELDS(MatchThePiecesCellManager, answers, buttons, lineTransitions, matchStep, Click)

// Coloured halves want their grey ones.
class Level272CellManager : public BaseCellManager {
 public:
  void OnStarted() override {
    BaseCellManager::OnStarted();
    AnswerPairing(object, [this](auto&, bool isWithPartner) {
      if (isWithPartner) Reset();
      return isWithPartner;
    });
  }
  void ClickColored(int index) { indexColored = index, Count(); }
  void ClickGray(int index) { indexGray = index, Count(); }
  // 0 stands for nothing picked, as indexes begin at 1. stepCounter isn't touched, so pairs
  // already found still count.
  void Reset() { indexColored = indexGray = counter = 0; }

 private:
  // Judges after two taps of whatever kind. Coloured 3 and grey 3 begin transitions[2]; two
  // coloured ones leave indexGray at 0 and fail.
  void Count() {
    if (++counter < 2) return;
    if (indexColored == indexGray && indexGray > 0 && indexGray <= transitions.Count()) {
      Transitions::BeginOnly(transitions[indexGray - 1]);
      if (++stepCounter == transitions.Count()) NextStep();
    } else {
      Failure();
    }
    Reset();
  }

  List<Ref<Transition>> transitions;
  int stepCounter = 0, indexColored = 0, indexGray = 0, counter = 0;

  COMPONENT(Level272CellManager, BaseCellManager)
};
FIELDS(Level272CellManager, transitions, ClickColored, ClickGray, Reset)

// A code that marches past in public.
class Level322CellManager : public BaseCellManager {
 public:
  void SetPassword(int number) {
    constexpr float TimeToRead = 0.5f;
    // The length of the text is the next place, so number has to be a single digit: 12 would move
    // on by two. Once all places are filled, taps are ignored until Clear.
    int place = static_cast<int>(tempPassword.size());
    if (place >= passwordTexts.Count() || place >= passwordImages.Count()) return;
    passwordImages[place]->SetActive(false);
    passwordTexts[place]->object->SetActive(true);
    passwordTexts[place]->text = std::to_string(number);
    tempPassword += std::to_string(number);
    if (place + 1 < passwordTexts.Count()) return;
    if (tempPassword == finalAnswer) {
      PlaySkeletonAnimation(1);
      return NextStep();
    }
    Failure();
    LaterScaled(this, TimeToRead, [this] { Clear(); });
  }
  void SetResetIndex(int index) { resetIndex = index; }
  void Reset() {
    // An index outside the list plays nothing, but the digits are cleared all the same.
    if (resetIndex >= 0 && resetIndex < resetTransitions.Count()) Transitions::BeginOnly(resetTransitions[resetIndex]);
    Clear();
  }

 private:
  void Clear() {
    tempPassword.clear();
    for (auto& dash : passwordImages) dash->SetActive(true);
    for (auto& digit : passwordTexts) digit->object->SetActive(false);
  }

  List<Ref<Transition>> resetTransitions;
  std::string finalAnswer, tempPassword;
  List<Ref<SceneObject>> passwordImages;
  List<Ref<TextGraphic>> passwordTexts;
  int resetIndex = 0;

  COMPONENT(Level322CellManager, BaseCellManager)
};
FIELDS(Level322CellManager, resetTransitions, finalAnswer, passwordImages, passwordTexts, SetPassword, SetResetIndex,
       Reset)

// Father and son, whoever is the taller one.
class Level323CellManager : public BaseCellManager {
 public:
  void SelectSon() { Select(sonSelected, fatherSelected); }
  void SelectFather() { Select(fatherSelected, sonSelected); }
  // Anybody may get a heart; only the last two keep theirs.
  void GiveHeart(Ref<SceneObject> heart) {
    heart->SetActive(true);
    // The list runs from the oldest heart to the newest, and one given again keeps its place. If a
    // stranger and then the son have hearts, the father's is the third and the stranger loses his.
    if (!hearts.Contains(heart)) hearts.Add(heart);
    if (hearts.Count() <= 2) return;
    auto lost = hearts[0];
    lost->SetActive(false);
    hearts.Remove(lost);
    // The selection goes with the heart; otherwise CheckWin could succeed for somebody whose heart
    // is gone.
    if (lost == sonHeart) sonSelected = false;
    if (lost == fatherHeart) fatherSelected = false;
  }
  void CheckWin() {
    if (fatherSelected && sonSelected) End();
  }
  // A second way to the end beside CheckWin. Both lead to End, where hasEnded lets the first one
  // through.
  void NextStep() override {
    if (stepSize < questionStepSize) ++stepSize;
    if (stepSize == questionStepSize) End();
  }
  void OnStarted() override {
    BaseCellManager::OnStarted();
    AnswerPairing(object, [](auto&, bool isWithPartner) { return isWithPartner; });
  }

 private:
  void Select(bool& selected, bool other) {
    // This is a reference to one of the two flags. The transition waits until the other one is
    // selected as well.
    selected = true;
    if (other) Transitions::BeginSet(enableFatherSelector);
  }
  void End() {
    if (std::exchange(hasEnded, true)) return;
    Transitions::BeginSet(finalTransition);
    EndWithSuccess(finalTransitionWaitTime);
  }

  Ref<SceneObject> finalTransition, enableFatherSelector, sonHeart, fatherHeart;
  List<Ref<SceneObject>> hearts;
  float finalTransitionWaitTime = 1;
  bool fatherSelected = false, sonSelected = false, hasEnded = false;

  COMPONENT(Level323CellManager, BaseCellManager)
};
FIELDS(Level323CellManager, finalTransition, enableFatherSelector, finalTransitionWaitTime, sonHeart, fatherHeart,
       SelectSon, SelectFather, GiveHeart, CheckWin)

namespace Levels::_1221::Scripts {

// Four pairs of twins hide behind eight doors; only their feet are seen.
class Level1221CellManager : public BaseCellManager {
 public:
  void OnStarted() override {
    BaseCellManager::OnStarted();
    AnswerPairing(object, [](auto&, bool) { return true; });  // a door that is pulled opens
  }
  void Anger1ButtonClicked() { Click(0); }
  void Anger2ButtonClicked() { Click(1); }
  void Happy1ButtonClicked() { Click(2); }
  void Happy2ButtonClicked() { Click(3); }
  void Love1ButtonClicked() { Click(4); }
  void Love2ButtonClicked() { Click(5); }
  void Sad1ButtonClicked() { Click(6); }
  void Sad2ButtonClicked() { Click(7); }

 private:
  static constexpr float Unseen = 0.004f;  // still found by fingers

  void Click(int index) {
    constexpr float TimeToRemember = 0.5f;
    if (index >= cards.Count() || _cardsSituation[index]) return;
    // Counted before this door opens. Found twins add two, so an odd number means that one
    // unmatched door was already open.
    auto open = std::count(_cardsSituation.begin(), _cardsSituation.end(), true);
    Show(index, true);
    // Twins lie side by side, at 0 and 1, 2 and 3 and so on: ^ 1 turns 4 into 5 and 5 into 4.
    if (_cardsSituation[index ^ 1]) return NextStep();
    if (open % 2 == 1) LaterScaled(this, TimeToRemember, [this] { CloseUnmatched(); });
  }
  void Show(int index, bool on) {
    _cardsSituation[index] = on;
    cards[index]->color.a = on ? 1 : Unseen;
  }
  // Where just one door of a pair is open, it is closed. That includes a third door opened during
  // the pause, unless its twin is open too.
  void CloseUnmatched() {
    for (int first = 0; first + 1 < cards.Count(); first += 2)
      if (_cardsSituation[first] != _cardsSituation[first + 1]) Show(_cardsSituation[first] ? first : first + 1, false);
  }

  List<Ref<Image>> cards;
  List<bool> _cardsSituation = List<bool>(8, false);

  COMPONENT(Level1221CellManager, BaseCellManager)
};
FIELDS(Level1221CellManager, cards, Anger1ButtonClicked, Anger2ButtonClicked, Happy1ButtonClicked, Happy2ButtonClicked,
       Love1ButtonClicked, Love2ButtonClicked, Sad1ButtonClicked, Sad2ButtonClicked)

}  // namespace Levels::_1221::Scripts

namespace Levels::_1222::Scripts {

// Tapping a row gives somebody in it an apple: one for each head, whatever number the row shouts.
class Level1222CellManager : public BaseCellManager {
 public:
  void TapYellowButton() { Tap(0); }
  void TapPinkButton() { Tap(1); }
  void TapBlueButton() { Tap(2); }
  // Carried from the crate, it counts like a tap on what it is let go over, unless that is the screen's own button.
  void GiveApple(Ref<SceneObject> apple) {
    // Hits are tried in turn; one without a Button, or with no BaseCellManager above it, is passed
    // over. The first that fits gets the click, so an apple counts once.
    for (auto& hit : HitTest(apple->WorldPosition()))
      if (auto below = hit->object->Get<Button>(); below && hit->object->GetUp<BaseCellManager>())
        return below->click.RaiseGuarded();
  }
  void ResetLevel() {
    _countersText = {7, 5, 3}, _tapCounter = {0, 0, 0};
    ShowCounters();
  }
  void ResetGame() override { ResetLevel(); }

  void OnCreated() override {
    BaseCellManager::OnCreated();
    ShowCounters();
  }

 private:
  void Tap(int button) {
    // Goes on counting when the number shown is already 0, so the answer is judged by apples given
    // and not by the display.
    ++_tapCounter[button];
    if (_countersText[button] > 0) --_countersText[button];
    ShowCounters();
    // All three counts must fit exactly, in whatever order the rows were tapped. One apple too
    // many can't be taken back; the failure comes when all the numbers shown have reached 0.
    if (_tapCounter == answer) return NextStep();
    if (_countersText != List<int>{0, 0, 0}) return;
    Failure();
    ResetLevel();
  }
  void ShowCounters() {
    // Fewer texts than rows are allowed; a row without one is still counted.
    for (int i = 0; i < std::min(3, counters.Count()); ++i) counters[i]->text = std::to_string(_countersText[i]);
  }

  static inline const List<int> answer{7, 3, 5};
  List<Ref<TextGraphic>> counters;
  List<int> _countersText{7, 5, 5}, _tapCounter{0, 0, 0};

  COMPONENT(Level1222CellManager, BaseCellManager)
};
FIELDS(Level1222CellManager, counters, TapYellowButton, TapPinkButton, TapBlueButton, GiveApple, ResetLevel)

}  // namespace Levels::_1222::Scripts
