/*
 * Runs two kinds of levels in which two things are picked and then judged together. In the first,
 * a tap and the end of a drag both lead to Pick, which fills one of two boxes and sends the item
 * flying; when both are full, the landing starts the check. In the second, picks are only counted,
 * and the second one is judged at once. Both refuse more picks while a pair is being judged, and a
 * mistake empties the picks only after a pause.
 */
#include "game/levels/framework/kinds/PairCellManagers.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/core/Needed.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/toolkit/TapAnswers.hpp"

FIELDS(MatchCoupleCellManager, (leftBox, Needed()), (rightBox, Needed()), answers, itemRects, MoveToTarget, ResetValues)
FIELDS(MatchPairsCellManager, answers1, answers2, itemRects, buttons, SelectPairObject)

namespace {
constexpr float FlightTime = 0.1f, PauseBeforeStep = 0.5f;
}

void MatchCoupleCellManager::OnStarted() {
  BaseCellManager::OnStarted();
  for (int index = 1; index <= itemRects.Count(); ++index) {
    // Item numbers start at 1 because 0 in picks means an empty box; item 3 has its home in
    // homes[2].
    homes.Add(ItemOf(index)->anchoredPosition);
    for (auto& drag : ItemOf(index)->GetAllDown<Drag>()) drag->end.Add(this, [this, index] { OnLetGo(index); });
  }
}

void MatchCoupleCellManager::MoveToTarget(int index) {
  if (IsFull() || index < 1 || index > itemRects.Count()) return;
  int side = SideOf(index);
  if (side < 0) return Pick(index, picks[0] > 0 ? 1 : 0);
  // The pick is cleared before Fly, which asks SideOf where to go: now the item has no box and
  // flies home.
  picks[side] = 0;
  Fly(index, FlightTime);
}

void MatchCoupleCellManager::OnLetGo(int index) {
  auto wayTo = [&](int side) { return (ItemOf(index)->anchoredPosition - BoxOf(side)->anchoredPosition).Length(); };
  int side = SideOf(index), nearest = wayTo(0) < wayTo(1) ? 0 : 1;
  float way = side < 0 ? (ItemOf(index)->anchoredPosition - homes[index - 1]).Length() : wayTo(side);
  bool isTap = way * object->WorldScale().x <= Touch::TapDistance;  // though the finger has slipped
  if (isTap && !IsFull()) return MoveToTarget(index);
  // An item dragged out of its box leaves it empty at once, so Fly takes it home unless it is
  // picked again below.
  if (side >= 0 && !IsFull()) picks[side] = 0;
  if (IsFull() || wayTo(nearest) >= BoxOf(nearest)->Size().x) return void(Fly(index, FlightTime));
  // Whoever lies in that box must be out of picks before its flight starts, or Fly would send it
  // back there.
  int other = std::exchange(picks[nearest], 0);
  if (other > 0) Fly(other, FlightTime);
  Pick(index, nearest);
}

void MatchCoupleCellManager::Pick(int index, int side) {
  picks[side] = index;
  auto flight = Fly(index, FlightTime);
  if (IsFull()) flight->OnComplete([this] { CheckCouple(); });
}

Ref<Tween> MatchCoupleCellManager::Fly(int index, float seconds) {
  int side = SideOf(index);
  if (side >= 0) return Tweens::Move(ItemOf(index), BoxOf(side)->WorldPosition(), seconds);
  return Tweens::MoveAnchored(ItemOf(index), homes[index - 1], seconds);
}

void MatchCoupleCellManager::CheckCouple() {
  // Order counts: with answers 3 and 1, item 3 must lie in the left box and item 1 in the right.
  if (answers.Count() == 2 && answers[0] == picks[0] && answers[1] == picks[1]) DelayedNextStep(PauseBeforeStep);
  else Failure();
}

void MatchCoupleCellManager::Failure() {
  constexpr float Pause = 0.2f, WayBack = 0.2f;
  BaseCellManager::Failure();
  LaterScaled(this, Pause, [this] {
    for (int& pick : picks)
      if (int index = std::exchange(pick, 0)) Fly(index, WayBack);
  });
}

void MatchPairsCellManager::OnStarted() {
  BaseCellManager::OnStarted();
  // Brought to their owner one after another, each is picked alone, and only once.
  AnswerPairing(object, [this](auto& item, bool) { return clickCounter == 0 || itemRects[tempIndex[0]] != item; });
}

void MatchPairsCellManager::SelectPairObject(int index) {
  if (cantClickNow || clickCounter == 2 || index < 0 || index >= itemRects.Count()) return;
  tempIndex[clickCounter++] = index;
  Transitions::BeginSetOnChild(itemRects[index], 0);
  if (clickCounter < 2) return;
  SetButtons(false);
  cantClickNow = true;
  auto [first, second] = tempIndex;
  bool isRight = (first == answers1 && second == answers2) || (first == answers2 && second == answers1);
  if (isRight) DelayedNextStep(PauseBeforeStep);
  else Failure();
}

void MatchPairsCellManager::Failure() {
  constexpr float Pause = 0.7f;
  BaseCellManager::Failure();
  LaterScaled(this, Pause, [this] {
    for (int pick = 0; pick < clickCounter; ++pick) {
      LogOf(*this).InfoFormat("tempIndex[i] : {0}", tempIndex[pick]);
      Transitions::BeginSetOnChild(itemRects[tempIndex[pick]], 1);
    }
  });
  // Picking opens again after 1.4 seconds, 0.7 after the picked things began to change back; until
  // then clickCounter and cantClickNow block it.
  LaterScaled(this, 2 * Pause, [this] {
    clickCounter = 0;
    cantClickNow = false;
    SetButtons(true);
  });
}

void MatchPairsCellManager::SetButtons(bool on) {
  for (auto& button : buttons)
    if (button) button->interactable = on;
}
