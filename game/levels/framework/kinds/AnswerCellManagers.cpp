/*
 * Checks the player's answers for several kinds of question: an entered number, objects picked in
 * order, words read from a film, proofs to complete before an answer counts, and shakes. Input
 * moves stepSize toward questionStepSize, and the outcome is reported through calls such as
 * EndWithSuccess and EndWithFailure. The two kinds with an orderList record a pick there before
 * they call NextStep, which relies on that. A wrong pick ends in an empty list and a stepSize of
 * 0.
 */
#include "game/levels/framework/kinds/AnswerCellManagers.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Format.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/kinds/Finale.hpp"
#include "game/levels/framework/toolkit/FoundClues.hpp"

using Core::Managers::LevelManager;

FIELDS(NumberInputCellManager, answer)
FIELDS(OrderedInputCellManager, answer, numberBoxTemplate, hideText, hideRichText, finalTranstionStartTime,
       finalTranstionEndTime, finalTransitionObject, SetNumberOnObject)
FIELDS(LipReadingCellManager, answer, videoPlayer, (videoImage, Needed()), finalTranstionWaitTime, selectedImages,
       wrongImages, trueImages, wordTexts, (answerText, Needed()), finalSfx, TryAnswer)
FIELDS(WhoIsLyingCellManager, proofCount, CompleteProof, CorrectAnswer, WrongAnswer)
FIELDS(ShakeInputCellManager, effectedObjects)
FIELDS(Percent94CellManager)

void NumberInputCellManager::NextStepWithValues(const List<std::string>& values) {
  if (stepSize < questionStepSize) ++stepSize;
  int number;
  // Before the last step the input is not looked at, and what TryGetInputValue cannot read is
  // neither success nor failure.
  if (stepSize != questionStepSize || !TryGetInputValue(number, values)) return;
  if (number == answer) EndWithSuccess();
  else EndWithFailure();
}

// What already has a badge is not taken twice.
void OrderedInputCellManager::SetNumberOnObject(Ref<Button> button) {
  // The picked object's name must be its number, which is compared with answer; the badge shows
  // the place in the order instead. Picking the objects named 7 and then 3 gives them the badges 1
  // and 2.
  auto picked = button->object;
  if (picked->GetDown<PlainText>()) return;
  int32_t number = 0;
  if (!ParseInt(picked->name, number)) return LogOf(object).Error(picked->name + " is no number");
  auto badge = Copy(numberBoxTemplate, picked);
  badge->SetActive(true);
  if (auto text = badge->GetDown<PlainText>()) text->text = std::to_string(++order);
  numberBoxList.push_back(badge);
  // Must come before NextStep, which reads the newest pick at orderList[stepSize].
  orderList.push_back(number);
  NextStep();
}

void OrderedInputCellManager::NextStep() {
  if (stepSize < questionStepSize) {
    // With the answer 3, 1, 2 the picks 3 and 2 fail at stepSize 1, where 2 meets 1, without
    // waiting for a third.
    if (stepSize >= orderList.Count() || stepSize >= answer.Count() || orderList[stepSize] != answer[stepSize])
      return StartOver();
    ++stepSize;
    if (HideText()) HideText()->SetActive(false);
  }
  if (stepSize != questionStepSize) return;
  for (int i = 0; i < std::min(answer.Count(), orderList.Count()); ++i)
    LogOf(*this).InfoFormat("Expected: {0} Picked: {1}", answer[i], orderList[i]);
  // Whole lists are compared, so answer must hold exactly questionStepSize numbers; otherwise even
  // right picks start over.
  if (answer == orderList) StartFinale(*this, finalTransitionObject, finalTranstionStartTime, finalTranstionEndTime);
  else StartOver();
}

void OrderedInputCellManager::StartOver() {
  constexpr float BadgeTime = 1;
  // The exchange empties numberBoxList at once, so badges set during the wait are not destroyed
  // with the old ones. The old badges still block their objects until they go.
  LaterScaled(this, BadgeTime, [badges = std::exchange(numberBoxList, {})] {
    for (auto& badge : badges) Destroy(badge);
  });
  orderList.clear();
  order = stepSize = 0;
  EndWithFailure();
  if (HideText()) HideText()->SetActive(true);
}

void LipReadingCellManager::TryAnswer(int index) {
  // Clicks are ignored while Fail or Finish is being staged.
  if (protectFromClicking || index < 0 || index >= wordTexts.Count()) return;
  orderList.Add(index);
  if (index < selectedImages.Count()) selectedImages[index]->SetActive(true);
  NextStep();
}

void LipReadingCellManager::NextStep() {
  if (stepSize < questionStepSize) {
    bool isRight = stepSize < orderList.Count() && stepSize < answer.Count() && orderList[stepSize] == answer[stepSize];
    if (!isRight) return void(Start(Fail()));
    ++stepSize;
  }
  if (stepSize == questionStepSize) Start(answer == orderList ? Finish() : Fail());
}

void LipReadingCellManager::OnValidate() {
  BaseCellManager::OnValidate();
  if (videoPlayer && !videoPlayer->clip) LogOf(object).Error("Clip is not added in " + object->name);
}

// A staging ends when the level is hidden.
void LipReadingCellManager::OnEnabled() {
  BaseCellManager::OnEnabled();
  // A staging cut short by hiding would leave the clicks blocked, so the next showing starts from
  // scratch.
  if (protectFromClicking) ResetGame();
  Start(ShowFilm());
}

void LipReadingCellManager::OnDisabled() {
  BaseCellManager::OnDisabled();
  if (videoPlayer) videoPlayer->Pause();
}

Routine LipReadingCellManager::ShowFilm() {
  if (!videoPlayer || !videoPlayer->clip) co_return;
  videoPlayer->loop = true;
  videoPlayer->SetTrackVolume(0, 0);
  videoPlayer->Prepare();
  while (!videoPlayer->IsPrepared()) co_await NextFrame{};
  videoImage->texture = videoPlayer->target;
  videoPlayer->Play();
}

void LipReadingCellManager::ResetGame() {
  for (auto& marks : {selectedImages, wrongImages, trueImages})
    for (auto& mark : marks) mark->SetActive(false);
  orderList.clear();
  stepSize = 0;
  protectFromClicking = false;
  ShowPhrase();
}

void LipReadingCellManager::ShowPhrase() {
  std::string phrase;
  for (int word : orderList) phrase += (phrase.empty() ? "" : " ") + wordTexts[word]->text;
  answerText->text = phrase.empty() ? "? ? ?" : phrase;
  // The first word decides the direction of the whole phrase; the check for an empty list keeps
  // orderList[0] from being read without picks.
  answerText->rightToLeft = !orderList.empty() && wordTexts[orderList[0]]->rightToLeft;
}

void LipReadingCellManager::Mark(const List<Ref<SceneObject>>& marks) {
  for (int word : orderList)
    if (word < marks.Count()) marks[word]->SetActive(true);
}

Routine LipReadingCellManager::Fail() {
  ShowPhrase();
  // Blocks clicks until ResetGame, 1.5 seconds later: 0.2 + 0.2 + 0.8 + 0.3. The failure itself is
  // reported after 0.4.
  protectFromClicking = true;
  co_await Seconds{0.2f};
  Mark(wrongImages);
  co_await Seconds{0.2f};
  EndWithFailure();
  co_await Seconds{0.8f};
  for (auto& marks : {selectedImages, wrongImages})
    for (auto& mark : marks) mark->SetActive(false);
  co_await Seconds{0.3f};
  ResetGame();
}

Routine LipReadingCellManager::Finish() {
  AnnounceSuccess();
  if (finalSfx) finalSfx->Play();
  ShowPhrase();
  // Stays on after success; OnEnabled lifts it when the level is shown again.
  protectFromClicking = true;
  co_await Seconds{0.2f};
  Mark(trueImages);
  EndWithSuccess(finalTranstionWaitTime);
}

void WhoIsLyingCellManager::OnStarted() {
  BaseCellManager::OnStarted();
  // A negative count becomes an empty list. With no proofs IsAllProofShowed is true, so answers
  // count at once.
  proofCompletedList.assign(std::max(0, proofCount), false);
}

void WhoIsLyingCellManager::CompleteProof(int index) {
  // A proof completed before is ignored, so repeating it does not tick the clue again.
  if (index < 0 || index >= proofCompletedList.Count() || proofCompletedList[index]) return;
  proofCompletedList[index] = true;
  auto found = std::count(proofCompletedList.begin(), proofCompletedList.end(), true);
  TickClue(this, "CompleteProof", index, static_cast<int>(found), proofCount);
}

bool WhoIsLyingCellManager::IsAllProofShowed() const {
  return std::all_of(proofCompletedList.begin(), proofCompletedList.end(), [](bool isSeen) { return isSeen; });
}

void WhoIsLyingCellManager::CorrectAnswer() {
  // Until the proofs are complete, right and wrong answers both just show the reminder, so neither
  // moves the level on nor fails it.
  if (IsAllProofShowed()) NextStep();
  else DisplayShowYourProofText();
}

void WhoIsLyingCellManager::WrongAnswer() {
  if (IsAllProofShowed()) Failure();
  else DisplayShowYourProofText();
}

void ShakeInputCellManager::NextStep() {
  if (stepSize < questionStepSize) ++stepSize;
  // Tested before the reveal, so with a questionStepSize of 1 nothing hidden is shown. With more,
  // the first shake already goes through the whole list.
  if (stepSize == questionStepSize) return EndWithSuccess();
  for (auto& hidden : effectedObjects) {
    if (!hidden || hidden->IsActiveInHierarchy()) continue;
    hidden->SetActive(true);
    Transitions::BeginSet(hidden);
  }
}
