/*
 * Lets the player pick a roller and sends it along a road piece by piece. SelectRoller starts the
 * drive to the road; swipes then either roll the current piece at once or wait in earlySwipes.
 * OnFrame is the motor: it compares the level's state with that of the roller, takes waiting
 * swipes and moves on when a drive or a roll is done. The roller only reports through
 * currentRollerState, so both states have to be changed in step. After the last piece Win ends the
 * level.
 */
#include "engine/animation/Transition.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Random.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/SingleTouchController.hpp"
#include "game/levels/framework/toolkit/SwipeListener.hpp"
#include "game/levels/framework/toolkit/TouchQueue.hpp"
#include "game/minigames/rollers/RollerController.hpp"
#include "game/minigames/worlds/Feel.hpp"
#include "game/ui/widgets/UIExtensions.hpp"

// None leads to a selection; a wrong one falls back to None, the right one leads to
// WaitingSwipeInput. From there each piece goes through Rolling and then TakingPosition for the
// next if takePositionAfterRoll is on, or through TakingPosition and then Rolling if it is off.
// Nothing leads out of Finalized.
enum class CanvasRollGameState {
  None,
  WrongSelection,
  CorrectSelection,
  TakingPosition,
  WaitingSwipeInput,
  Rolling,
  Finalized
};

// The right one of several rollers is picked and then sent along a road, a swipe for each piece of it.
class CanvasRollerSplatCellManager : public BaseCellManager {
 public:
  void SelectRoller(int index);
  void OnFingerTap(Ref<Finger> finger);
  void OnFingerSwipe(Ref<Finger> finger);
  void OnFingerTurn(Ref<Finger> finger);

  void OnStarted() override;
  void OnEnabled() override { BaseCellManager::OnEnabled(), longTaps.Allow(); }
  void OnDisabled() override { BaseCellManager::OnDisabled(), longTaps.Forbid(); }
  void OnFrame() override;

 private:
  using State = CanvasRollGameState;

  void RandomizeRollers();
  void ReadSegment(int index);
  void Roll();
  void OnRollEnded();
  void Win();

  List<Ref<Image>> segmentImages;  // in the order in which they are rolled
  Ref<Image> hiddenImage;          // the picture under the road
  List<Ref<RollerController>> rollerList;
  int correctRollerId = 0;
  bool takePositionAfterRoll = true;  // off: only the next swipe sends it on
  float rollDuration = 1;             // for a piece as long as the picture is high
  float takePositionDuration = 0.5f;
  float finalTransitionTime = 1;
  Ref<SceneObject> firstSwipe;  // shows it

  // With {2, 0, 1}, a pick at place 0 means rollerList[2]. correctRollerId is an index into
  // rollerList, not a place.
  List<int> randomizedRollerIds;  // which one stands at each place
  Ref<RollerController> selectedRoller;
  int currentSegmentIndex = 0;
  SegmentProperties currentSegmentProperties;
  State currentCanvasRollGameState = State::None;
  int earlyChoice = -1;  // picked while a wrong one was on its way
  TouchQueue<char> earlySwipes;
  LongTaps longTaps;

  COMPONENT(CanvasRollerSplatCellManager, BaseCellManager)
};
FIELDS(CanvasRollerSplatCellManager, segmentImages, (hiddenImage, Needed()), rollerList, correctRollerId,
       takePositionAfterRoll, rollDuration, takePositionDuration, finalTransitionTime, firstSwipe, SelectRoller,
       OnFingerTap, OnFingerSwipe, OnFingerTurn)

void CanvasRollerSplatCellManager::OnStarted() {
  BaseCellManager::OnStarted();
  // SelectRoller needs both calls done: it drives to the current piece, and it refuses each index
  // while randomizedRollerIds is empty.
  ReadSegment(0);
  RandomizeRollers();
  if (rollerList.Count() == 1) SelectRoller(0);
}

void CanvasRollerSplatCellManager::ReadSegment(int index) {
  currentSegmentIndex = index;
  currentSegmentProperties = ExtractRoadProperties(segmentImages, index, hiddenImage->object->Size().y);
}

void CanvasRollerSplatCellManager::RandomizeRollers() {
  // All places are read before the first roller moves; otherwise one that has moved would hand on
  // its new place.
  List<Vector3> places;
  for (int i = 0; i < rollerList.Count(); ++i) {
    places.push_back(rollerList[i]->object->LocalPosition());
    randomizedRollerIds.push_back(i);
  }
  for (int i = rollerList.Count() - 1; i > 0; --i)
    std::swap(randomizedRollerIds[i], randomizedRollerIds[Random::Below(i + 1)]);
  for (int i = 0; i < rollerList.Count(); ++i) rollerList[randomizedRollerIds[i]]->object->SetLocalPosition(places[i]);
}

void CanvasRollerSplatCellManager::SelectRoller(int index) {
  constexpr float WayToTheRoad = 0.5f;
  // OnFrame passes -1 when nothing was picked early, and that ends here.
  if (index < 0 || index >= randomizedRollerIds.Count()) return;
  if (currentCanvasRollGameState == State::WrongSelection && rollerList[randomizedRollerIds[index]] != selectedRoller)
    earlyChoice = index;
  if (selectedRoller || currentCanvasRollGameState != State::None) return;
  // Swipes made while a wrong roller was on its way must not steer this one.
  earlySwipes.clear();
  int roller = randomizedRollerIds[index];
  selectedRoller = rollerList[roller];
  selectedRoller->object->SetSiblingIndex(selectedRoller->object->Parent()->ChildCount());
  bool isRight = roller == correctRollerId;
  currentCanvasRollGameState = isRight ? State::CorrectSelection : State::WrongSelection;
  if (isRight) selectedRoller->TakePosition(currentSegmentProperties, WayToTheRoad);
  else selectedRoller->FakeTakePosition(currentSegmentProperties, WayToTheRoad);
}

// Who begins with the road itself is shown what to take; later the chosen roller answers.
void CanvasRollerSplatCellManager::OnFingerTap(Ref<Finger>) {
  constexpr float PulseTime = 0.2f, Growth = 1.15f;
  Feel::Sound("TapSoft");
  for (auto& roller : rollerList)
    if (!selectedRoller || roller == selectedRoller)
      Start(Core::UI::UIExtensions::ScalePulse(roller->object, {1, 1, 1}, PulseTime, Growth));
}

void CanvasRollerSplatCellManager::OnFingerSwipe(Ref<Finger> finger) {
  if (ScreenLocationUtility::IsCovered(*object, finger->startPosition)) return;
  if (!selectedRoller && Distance(*hiddenImage->object, finger->startPosition) == 0) OnFingerTap(finger);
  if (!selectedRoller) return;
  char direction = SwipeListener::GetSwipeDirection(finger->Travel());
  // Pieces run N, E, S or W, so this could match none and would count as a failure below.
  if (direction == 'U') return;
  // While earlier swipes still wait, a new one queues behind them to keep the order. Only a swipe
  // that is judged at once can fail; queued ones that don't match are dropped in OnFrame.
  if (currentCanvasRollGameState != State::WaitingSwipeInput || !earlySwipes.empty()) return earlySwipes.Add(direction);
  if (direction != currentSegmentProperties.direction) return Failure();
  Roll();
}

// Whoever follows the road with one stroke; a wrong turn is no mistake.
void CanvasRollerSplatCellManager::OnFingerTurn(Ref<Finger> finger) {
  if (selectedRoller) earlySwipes.Add(SwipeListener::GetSwipeDirection(finger->Travel()));
}

void CanvasRollerSplatCellManager::Roll() {
  if (currentSegmentIndex + 1 == segmentImages.Count()) AnnounceSuccess();
  currentCanvasRollGameState = takePositionAfterRoll ? State::Rolling : State::TakingPosition;
  // With takePositionAfterRoll off, the roller already stands InPosition at the first piece.
  // TakePosition then ignores the call, and OnFrame goes straight on to the roll.
  if (takePositionAfterRoll) selectedRoller->Roll(currentSegmentProperties, rollDuration);
  else selectedRoller->TakePosition(currentSegmentProperties, takePositionDuration);
}

void CanvasRollerSplatCellManager::OnFrame() {
  if (!selectedRoller) return;
  // A reference, so that the loop sees the state that Roll sets and stops. If the piece runs E and
  // W, E, N are waiting, W is dropped, E starts the roll and N is left for later.
  auto& state = currentCanvasRollGameState;
  while (state == State::WaitingSwipeInput && !earlySwipes.empty())
    if (earlySwipes.TakeNext() == currentSegmentProperties.direction) Roll();  // a wrong one was only too early
  bool isInPosition = selectedRoller->currentRollerState == RollerState::InPosition;
  if (state == State::Rolling && selectedRoller->currentRollerState == RollerState::RollEnding) return OnRollEnded();
  if (!isInPosition) return;
  if (state == State::WrongSelection) {
    // The wrong roller is back at its place. It has to return to None, or it would ignore the next
    // drive; the level's state must be None as well before SelectRoller is called with the early
    // choice.
    selectedRoller->currentRollerState = RollerState::None;
    selectedRoller = nullptr;
    state = State::None;  // another one may be picked
    Failure();
    SelectRoller(std::exchange(earlyChoice, -1));
  } else if (state == State::CorrectSelection || (state == State::TakingPosition && takePositionAfterRoll)) {
    state = State::WaitingSwipeInput;
    if (firstSwipe) std::exchange(firstSwipe, nullptr)->SetActive(true);
  } else if (state == State::TakingPosition) {
    state = State::Rolling;
    selectedRoller->Roll(currentSegmentProperties, rollDuration);
  }
}

void CanvasRollerSplatCellManager::OnRollEnded() {
  if (currentSegmentIndex + 1 >= segmentImages.Count()) return Win();
  // Must come before TakePosition, which would otherwise drive to the start of the piece just
  // rolled.
  ReadSegment(currentSegmentIndex + 1);
  currentCanvasRollGameState = takePositionAfterRoll ? State::TakingPosition : State::WaitingSwipeInput;
  if (takePositionAfterRoll) selectedRoller->TakePosition(currentSegmentProperties, takePositionDuration);
}

void CanvasRollerSplatCellManager::Win() {
  // No branch of OnFrame answers to this state, so later swipes are queued and never roll
  // anything.
  currentCanvasRollGameState = State::Finalized;
  for (auto& transition : object->GetAll<Transition>()) Transitions::BeginOnly(transition);
  EndWithSuccess(finalTransitionTime);
}
