#include "game/levels/framework/kinds/PairCellManagers.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "game/levels/framework/toolkit/TapAnswers.hpp"

FIELDS(MatchCoupleCellManager, (leftBox, Needed()), (rightBox, Needed()), answers, itemRects, MoveToTarget, ResetValues)
FIELDS(MatchPairsCellManager, answers1, answers2, itemRects, buttons, SelectPairObject)

namespace {
constexpr float FlightTime = 0.1f, PauseBeforeStep = 0.5f;
}

void MatchCoupleCellManager::OnStarted() {
  BaseCellManager::OnStarted();
  AnswerPairing(object);
}

void MatchCoupleCellManager::MoveToTarget(int index) {
  if (counter == 2 || index < 1 || index > itemRects.Count()) return;
  auto item = ItemOf(index);
  tempPositions[counter] = item->WorldPosition(), tempIndex[counter] = index;
  if (++counter == 1) {
    Tweens::Move(item, leftBox->WorldPosition(), FlightTime);
  } else if (tempIndex[0] != index) {
    Tweens::Move(item, rightBox->WorldPosition(), FlightTime)->OnComplete([this] { CheckCouple(); });
  } else {
    Tweens::Move(item, tempPositions[0], FlightTime);
    counter = 0;
  }
}

void MatchCoupleCellManager::CheckCouple() {
  if (answers.Count() == 2 && answers[0] == tempIndex[0] && answers[1] == tempIndex[1])
    DelayedNextStep(PauseBeforeStep);
  else Failure();
}

void MatchCoupleCellManager::Failure() {
  constexpr float Pause = 0.2f, WayBack = 0.2f;
  BaseCellManager::Failure();
  LaterScaled(this, Pause, [this] {
    for (int pick = 0; pick < counter; ++pick) Tweens::Move(ItemOf(tempIndex[pick]), tempPositions[pick], WayBack);
    counter = 0;
  });
}

void MatchPairsCellManager::OnStarted() {
  BaseCellManager::OnStarted();
  AnswerPairing(object);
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
