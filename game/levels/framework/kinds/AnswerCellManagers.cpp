#include "game/levels/framework/kinds/AnswerCellManagers.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/data/Format.hpp"
#include "game/foundation/Logger.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/kinds/Finale.hpp"

using Core::Managers::LevelManager;
using PellucorGames::Jorbitt::LogOf;

FIELDS(NumberInputCellManager, answer)
FIELDS(OrderedInputCellManager, answer, numberBoxTemplate, hideText, hideRichText, finalTranstionStartTime,
       finalTranstionEndTime, finalTransitionObject, SetNumberOnObject)
FIELDS(WhoIsLyingCellManager, proofCount, CompleteProof, CorrectAnswer, WrongAnswer)
FIELDS(ShakeInputCellManager, effectedObjects)

void NumberInputCellManager::NextStepWithValues(const List<std::string>& values) {
  if (stepSize < questionStepSize) ++stepSize;
  int number;
  if (stepSize != questionStepSize || !TryGetInputValue(number, values)) return;
  if (number == answer) LevelManager::Success(0);
  else LevelManager::Failure(0);
}

// What already has a badge is not taken twice.
void OrderedInputCellManager::SetNumberOnObject(Ref<Button> button) {
  auto picked = button->object;
  if (picked->GetDown<PlainText>()) return;
  int32_t number = 0;
  if (!ParseInt(picked->name, number)) return Log::Error(LogName(), picked->name + " is no number");
  auto badge = Copy(numberBoxTemplate, picked);
  badge->SetActive(true);
  if (auto text = badge->GetDown<PlainText>()) text->text = std::to_string(++order);
  numberBoxList.push_back(badge);
  orderList.push_back(number);
  NextStep();
}

void OrderedInputCellManager::NextStep() {
  if (stepSize < questionStepSize) {
    if (stepSize >= orderList.Count() || stepSize >= answer.Count() || orderList[stepSize] != answer[stepSize])
      return StartOver();
    ++stepSize;
    if (HideText()) HideText()->SetActive(false);
  }
  if (stepSize != questionStepSize) return;
  if (answer == orderList) StartFinale(*this, finalTransitionObject, finalTranstionStartTime, finalTranstionEndTime);
  else StartOver();
}

void OrderedInputCellManager::StartOver() {
  constexpr float BadgeTime = 1;
  LaterScaled(this, BadgeTime, [badges = std::exchange(numberBoxList, {})] {
    for (auto& badge : badges) Destroy(badge);
  });
  orderList.clear();
  order = stepSize = 0;
  LevelManager::Failure(0);
  if (HideText()) HideText()->SetActive(true);
}

void WhoIsLyingCellManager::OnStarted() {
  BaseCellManager::OnStarted();
  proofCompletedList.assign(std::max(0, proofCount), false);
}

void WhoIsLyingCellManager::CompleteProof(int index) {
  if (index >= 0 && index < proofCompletedList.Count()) proofCompletedList[index] = true;
}

bool WhoIsLyingCellManager::IsAllProofShowed() const {
  return std::all_of(proofCompletedList.begin(), proofCompletedList.end(), [](bool isSeen) { return isSeen; });
}

void WhoIsLyingCellManager::CorrectAnswer() {
  if (IsAllProofShowed()) NextStep();
  else DisplayShowYourProofText();
}

void WhoIsLyingCellManager::WrongAnswer() {
  if (IsAllProofShowed()) Failure();
  else DisplayShowYourProofText();
}

void ShakeInputCellManager::NextStep() {
  if (stepSize < questionStepSize) ++stepSize;
  if (stepSize == questionStepSize) return LevelManager::Success(0);
  for (auto& hidden : effectedObjects) {
    if (!hidden || hidden->IsActiveInHierarchy()) continue;
    hidden->SetActive(true);
    Transitions::BeginSet(hidden);
  }
}
