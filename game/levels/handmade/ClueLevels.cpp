/*
 * Accepts an answer only together with its evidence, for puzzle levels where guessing is not
 * enough. Clicks, drags and found clues change a flag, a counter or a state inside the level, and
 * the answer handlers read that before they decide. A right answer that comes too early mostly
 * brings up the show-your-proof text instead of ending the level. Flags such as hasEnded, or a
 * final state, keep later taps from ending a level twice. Delays and tweens change state in
 * callbacks, so the state in between has to turn away taps that come too soon.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Format.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/kinds/AnswerCellManagers.hpp"
#include "game/levels/framework/toolkit/FoundClues.hpp"
#include "game/ui/LocalizationManager.hpp"

using Core::Managers::LevelManager, Core::Managers::LocalizationManager;

// An answer counts only for who has found what proves it.

// Every smile wants to be greeted before it is counted.
class Level31CellManager : public BaseCellManager {
 public:
  // The flag is true only while the count equals answer. With answer 5 the fifth call sets it and
  // a sixth would clear it again, so a smile must report its greeting just once.
  void CheckEmoji() { isClickedAll = ++emojiCounter == answer; }
  void NextStepWithValues(const List<std::string>& values) override {
    int number;
    // Input that gives no number is ignored and costs nothing.
    if (!TryGetInputValue(number, values)) return;
    // A wrong number fails at once, greeted or not. The smiles matter only for the right number,
    // which is then asked for proof instead of failing.
    if (number != answer) EndWithFailure();
    else if (isClickedAll) EndWithSuccess();
    else AskForSmiles();
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    // The button is laid over the player when the level starts. Both are optional, and a scene
    // without one of them skips this.
    if (player && playerButton) playerButton->SetWorldPosition(player->WorldPosition());
  }

 private:
  void AskForSmiles() {
    Transitions::BeginSet(earlyTransitions);
    DisplayShowYourProofText();
  }

  int answer = 0, emojiCounter = 0;
  bool isClickedAll = false;
  Ref<SceneObject> player, playerButton;
  Ref<SceneObject> earlyTransitions;  // at the right number before all are greeted

  COMPONENT(Level31CellManager, BaseCellManager)
};
FIELDS(Level31CellManager, answer, player, playerButton, earlyTransitions, CheckEmoji)

// Something hisses in the riddle itself. Its letters stand at other places in other languages.
class Level260CellManager : public BaseCellManager {
 public:
  // Language changes take the usual path through the base class first; this level adds nothing but
  // a log line.
  void OnLocalizationChanged() override {
    BaseCellManager::OnLocalizationChanged();
    LogOf(*this).Info("Question 260 does not work well for localization.");
  }

 private:
  Ref<TextGraphic> questionText;
  List<Ref<Image>> circleImages;

  COMPONENT(Level260CellManager, BaseCellManager)
};
FIELDS(Level260CellManager, questionText, circleImages)

// The angler with the giant fish. Once he is caught nobody else is accused.
class Level269CellManager : public WhoIsLyingCellManager {
 public:
  void NextStep() override {
    // The base must take its step first, because the comparison below needs the new stepSize.
    WhoIsLyingCellManager::NextStep();
    // Once true the flag stays true, whatever stepSize does later, and Failure is swallowed from
    // then on.
    isFinished |= stepSize == questionStepSize;
  }
  void Failure() override {
    if (!isFinished) WhoIsLyingCellManager::Failure();
  }

 private:
  bool isFinished = false;

  COMPONENT(Level269CellManager, WhoIsLyingCellManager)
};
FIELDS(Level269CellManager)

// Whoever wants to propose has a ring.
class Level318CellManager : public BaseCellManager {
 public:
  void RingClicked() {
    constexpr float Time = 0.7f;
    // The ring is switched on before its tweens start, so that its growth and its way can be seen.
    ring->SetActive(true);
    Tweens::Scale(ring, 0.5f, Time)->SetEase(Ease::InOutSine);
    // The clue counts only when the ring has arrived. An answer given within these 0.7 seconds
    // still gets the show-your-proof text.
    Tweens::MoveLocal(ring, {115, -420, 0}, Time)->SetEase(Ease::InOutSine)->OnComplete([this] { foundClue = true; });
  }
  void Answer(bool correct) {
    if (!foundClue) DisplayShowYourProofText();
    else if (correct) NextStep();
    else Failure();
  }

 private:
  Ref<SceneObject> ring;
  bool foundClue = false;

  COMPONENT(Level318CellManager, BaseCellManager)
};
FIELDS(Level318CellManager, (ring, Needed()), RingClicked, Answer)

// Two clues, then the answer.
class Level324CellManager : public BaseCellManager {
 public:
  void Clue1Found() { Find(0); }
  void Clue2Found() { Find(1); }
  void ShowClueText() {
    if (!HasAllClues()) DisplayShowYourProofText();
  }
  // A check without all clues plays WrongTransition and fails but leaves hasEnded false, so the
  // player can go on searching and check again. With all clues hasEnded becomes true, and later
  // checks return at the top.
  void CheckAnswer() {
    if (hasEnded) return;
    hasEnded = HasAllClues();
    Transitions::BeginSet(hasEnded ? CorrectTransition : WrongTransition);
    if (hasEnded) EndWithSuccess();
    else EndWithFailure();
  }

 protected:
  // Sets how many clues the level has. Derived levels pass their own number, and indices given to
  // Find must stay below it.
  explicit Level324CellManager(int clueCount) : clues(clueCount, false) {}
  void Find(int clue) {
    // A clue found twice is ticked once, so the count shown can't run ahead.
    if (clues[clue]) return;
    clues[clue] = true;
    auto found = std::count(clues.begin(), clues.end(), true);
    // Clue indices start at 0 but the names at 1: Find(2) ticks "Clue3Found". With one clue found
    // before, it reports 2 of clues.Count().
    TickClue(this, Format("Clue{0}Found", clue + 1), NoNumber, static_cast<int>(found), clues.Count());
  }

 public:
  Level324CellManager() : Level324CellManager(2) {}

 private:
  bool HasAllClues() const {
    return std::all_of(clues.begin(), clues.end(), [](bool isFound) { return isFound; });
  }

  Ref<SceneObject> CorrectTransition, WrongTransition;
  List<bool> clues;
  bool hasEnded = false;

  COMPONENT(Level324CellManager, BaseCellManager)
};
FIELDS(Level324CellManager, CorrectTransition, WrongTransition, Clue1Found, Clue2Found, ShowClueText, CheckAnswer)

// Four clues, then the answer.
class Level325CellManager : public Level324CellManager {
 public:
  // Four flags instead of two are all that changes the rule: HasAllClues and CheckAnswer go by the
  // length of the list.
  Level325CellManager() : Level324CellManager(4) {}
  void Clue3Found() { Find(2); }
  void Clue4Found() { Find(3); }

  COMPONENT(Level325CellManager, Level324CellManager)
};
FIELDS(Level325CellManager, Clue3Found, Clue4Found)

namespace Levels::_401::Scripts {

// The guests are very, very small.
class Level401CellManager : public BaseCellManager {
 public:
  void MagnifierDragBegin() { _isDragging = true; }
  void MagnifierDragEnd() { _isDragging = false; }
  // Before the proof is found any option just asks for it. After that 1 fails and may be followed
  // by another try, 0 ends the level for good, and other numbers do nothing.
  void OnOptionButtonClick(int index) {  // 0: the right one
    if (_isFinalized) return;
    if (!_isProofFound) return DisplayShowYourProofText();
    if (index == 1) EndWithFailure();
    if (index != 0) return;
    _isFinalized = true;
    EndWithSuccess();
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    // Half the height of the proof is how near the magnifier must come. A proof 200 high gives a
    // radius of 100.
    _targetRadius = proof->Size().y / 2;
  }
  void OnFrame() override {
    // The distance is looked at only during a drag, and no more once the proof is found, so the
    // transition below starts a single time.
    if (!_isDragging || _isProofFound) return;
    // These are local positions, so magnifier and proof need the same parent for the distance to
    // mean anything. With radius 100, an offset of (60, 80) has length 100 and just counts.
    Vector2 way = magnifier->LocalPosition() - proof->LocalPosition();
    if (way.Length() > _targetRadius) return;
    _isProofFound = true;
    // The magnifier snaps onto the proof and its drag is switched off, so it stays there while its
    // transitions play.
    magnifier->SetLocalPosition(proof->LocalPosition());
    if (auto drag = magnifier->Get<Drag>()) drag->SetEnabled(false);
    Transitions::BeginSet(magnifier);
  }

 private:
  Ref<SceneObject> magnifier, proof;
  float _targetRadius = 0;
  bool _isDragging = false, _isProofFound = false, _isFinalized = false;

  COMPONENT(Level401CellManager, BaseCellManager)
};
FIELDS(Level401CellManager, magnifier, (proof, Needed()), MagnifierDragBegin, MagnifierDragEnd, OnOptionButtonClick)

}  // namespace Levels::_401::Scripts

// A name is spelt with biscuits. It is the proof that the options ask for.
class Level420CellManager : public BaseCellManager {
 public:
  // The targets work only in their order: the first from None, the second from FirstProofVisible.
  // A tap on either at another time is ignored.
  void OnTarget1Clicked() {
    if (currentState != Level420StatusType::None) return;
    currentState = Level420StatusType::FirstProofVisible;
    Transitions::BeginSet(FirstProofDisplayTransition);
  }
  void OnTarget2Clicked() {
    if (currentState != Level420StatusType::FirstProofVisible) return;
    currentState = Level420StatusType::PanelOpen;
    Transitions::BeginSet(opening);
  }
  void OnOutsidePanelClicked() {
    // With one letter down a tap outside does nothing. With two or more all letters go home and
    // the panel stays open; with none it closes, back to FirstProofVisible so that the second
    // target can open it again.
    if (currentState != Level420StatusType::PanelOpen || OrderedLetterIndices.Count() == 1) return;
    if (!OrderedLetterIndices.empty()) return FlyBackFrom(0);
    currentState = Level420StatusType::FirstProofVisible;
    Transitions::BeginSet(closing);
  }
  void OnLetterButtonClick(int index) {
    // Once the name is spelt, a tap on one of its letters counts as choosing the right option.
    bool isHers = currentState == Level420StatusType::SecondProofVisible && OrderedLetterIndices.Contains(index);
    if (isHers) return OnOptionButtonClick(Right);
    bool mayFly = currentState == Level420StatusType::PanelOpen || currentState == Level420StatusType::LetterFlying;
    if (!mayFly || index < 0 || index >= Letters.Count()) return;
    if (OrderedLetterIndices.Contains(index)) return TakeBackFrom(index);
    // The next free place is the number of letters chosen so far. The letter is entered before it
    // lands, so a second tap during the flight takes the place after it.
    int slot = OrderedLetterIndices.Count();
    if (slot >= LetterEndPositions.Count()) return;
    OrderedLetterIndices.Add(index);
    ++flyingLetterCount;
    currentState = Level420StatusType::LetterFlying;
    Fly(Letters[index], LetterEndPositions[slot]->anchoredPosition);
    // Each letter brings its own delayed call, one second after the tap: half a second of flight
    // and half a second to look at it.
    Later(this, FlightTime + PauseAfterFlight, [this] { OnLetterLanded(); });
  }
  void OnOptionButtonClick(int index) {
    // Options run from 0 to Right, which is 2; other numbers are ignored, and so is any tap after
    // the end.
    if (currentState == Level420StatusType::Finalized || index < 0 || index > Right) return;
    if (currentState != Level420StatusType::SecondProofVisible) return DisplayShowYourProofText();
    if (index != Right) return EndWithFailure();
    currentState = Level420StatusType::Finalized;
    Transitions::BeginSet(ending);
    EndWithSuccess(endingTime);
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    // The homes are noted before a letter can move, since FlyBackFrom has no other record of them.
    for (auto& letter : Letters) LetterStartPositions.Add(letter->anchoredPosition);
    // In a language read from right to left the first letter tapped has to land in the rightmost
    // place, so the places are turned round.
    if (LocalizationManager::IsRtlLanguage()) std::reverse(LetterEndPositions.begin(), LetterEndPositions.end());
  }

 private:
  enum class Level420StatusType {
    None,
    FirstProofVisible,
    PanelOpen,
    LetterFlying,
    LettersFlyingBack,
    SecondProofVisible,
    Finalized
  };
  static constexpr int Right = 2;
  static constexpr float FlightTime = 0.5f, PauseAfterFlight = 0.5f;

  static void Fly(const Ref<SceneObject>& letter, Vector2 place) {
    Tweens::MoveAnchored(letter, place, FlightTime)->SetEase(Ease::InOutSine);
  }
  void OnLetterLanded() {
    // Letters may overlap in flight; the last to land reopens the panel and checks the word.
    if (--flyingLetterCount > 0) return;
    currentState = Level420StatusType::PanelOpen;
    if (OrderedLetterIndices.Count() < LetterEndPositions.Count()) return;
    // The letters must have been tapped in just this order. The list is checked only when all
    // places are full, so there have to be four places for it to match.
    if (OrderedLetterIndices == List<int>{4, 1, 6, 5}) {
      currentState = Level420StatusType::SecondProofVisible;
      Transitions::BeginSet(secondProof);
    } else {
      FlyBackFrom(0);
      EndWithFailure();
    }
  }
  // A letter that lies in its place already goes home when it is tapped, with all after it.
  void TakeBackFrom(int letter) {
    // While something is still flying the tap is ignored, because the list and the picture don't
    // agree yet.
    if (currentState != Level420StatusType::PanelOpen) return;
    auto place = std::find(OrderedLetterIndices.begin(), OrderedLetterIndices.end(), letter);
    // With 4, 1, 6 down, a tap on 1 finds place 1: letters 1 and 6 fly home and 4 remains.
    FlyBackFrom(static_cast<int>(place - OrderedLetterIndices.begin()));
  }
  // Sends home the letters from the given place on. The state bars other taps for the flight, and
  // the list is cut only when they have arrived, so their places aren't given away under them.
  void FlyBackFrom(int place) {
    currentState = Level420StatusType::LettersFlyingBack;
    for (int i = place; i < OrderedLetterIndices.Count(); ++i)
      Fly(Letters[OrderedLetterIndices[i]], LetterStartPositions[OrderedLetterIndices[i]]);
    Later(this, FlightTime, [this, place] {
      OrderedLetterIndices.resize(place);
      currentState = Level420StatusType::PanelOpen;
    });
  }

  Ref<SceneObject> FirstProofDisplayTransition, opening, closing, secondProof, ending;
  List<Ref<SceneObject>> Letters, LetterEndPositions;  // the places from left to right
  List<Vector2> LetterStartPositions;
  List<int> OrderedLetterIndices;
  int flyingLetterCount = 0;
  float endingTime = 1.6f;
  Level420StatusType currentState = Level420StatusType::None;

  COMPONENT(Level420CellManager, BaseCellManager)
};
FIELDS(Level420CellManager, FirstProofDisplayTransition, opening, closing, secondProof, ending, Letters,
       LetterEndPositions, endingTime, OnTarget1Clicked, OnTarget2Clicked, OnOutsidePanelClicked, OnLetterButtonClick,
       OnOptionButtonClick)
