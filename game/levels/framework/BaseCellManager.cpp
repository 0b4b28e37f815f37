/*
 * Counts the solved steps of a level and reports its success or failure to LevelManager. Steps
 * come directly through NextStep, after a delay, or from staged transitions that OnStarted looks
 * up. Steps still on their way are counted ahead, so that the win can be announced before the last
 * one lands. From the announcement on, failures are ignored; a second flag lets the success itself
 * through once. Begin clears both flags when the same level object is played again.
 */
#include "game/levels/framework/BaseCellManager.hpp"

#include "engine/core/Table.hpp"
#include "engine/data/Format.hpp"
#include "engine/time/Time.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/glimmet/LocalizedViews.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"
#include "game/levels/framework/toolkit/FoundClues.hpp"
#include "game/levels/framework/toolkit/TapAnswers.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"

using Core::Managers::AudioManager, Core::Managers::LevelManager, Core::Managers::LocalizationManager;
using Core::UI::GameScreenController, Core::UI::UIManager;
using PellucorGames::GlimmetModule::Glimmet;

namespace Core {
ENUMERATION(HintType, None, Default, Puzzle, Hidden, DrawOne, DrawOneTutorial, Emoji, ScrewPin, Jigsaw, RopeChallenge,
            RopeZone, NumberChain, WordOrder, FillTheBottles, ReverseBlock, Blossom)
}
FIELDS(BaseCellManager, questionStepSize, _hintType, _skeletonAnimationController, _resetButton,
       _isSmallResetHomeButton, _isHomeButtonActive, LocalizedTextComponents, LocalizedRichTextComponents,
       successStaging, failureStaging, successTime, stepSize, ResetGame, NextStep, SetStepSize, NextStepWithValues,
       Failure, DelayedNextStep, PlaySkeletonAnimation, DisplayShowYourProofText)

void BaseCellManager::NextStep() {
  // At the full count further calls add nothing; they reach EndWithSuccess again, where isSolved
  // stops them.
  if (stepSize < questionStepSize) ++stepSize;
  if (stepSize == questionStepSize) EndWithSuccess();
}

void BaseCellManager::SetStepSize(int size) {
  // Adds to the count, and ignores a size that would overshoot: at 3 of 5, a size of 2 solves the
  // level and 3 changes nothing.
  if (stepSize + size <= questionStepSize) stepSize += size;
  if (stepSize == questionStepSize) EndWithSuccess();
}

void BaseCellManager::Failure() {
  // Must come before the count is cleared, because the steps still on their way need it to reach
  // the end.
  if (isAnnounced) return;
  stepSize = 0;
  EndWithFailure();
}

// With play 0 a level never counts as left, so one shown by itself can still end. Sample counts as
// left unless the current play has that same number.
bool BaseCellManager::IsLeft() const { return play != 0 && play != LevelManager::CurrentPlay(); }
void BaseCellManager::AnnounceSuccess() {
  // IsLeft is tested first, so a level that was left does not mark itself as announced.
  if (IsLeft() || std::exchange(isAnnounced, true)) return;
  LevelManager::SendLevelSuccessStart(true);
}
void BaseCellManager::EndWithSuccess(float delay) {
  if (IsLeft() || std::exchange(isSolved, true)) return;
  RemoveTicks(object);
  Transitions::BeginSet(successStaging);
  // The longer time wins: a delay of 0.5 with a successTime of 2 waits 2 seconds.
  LevelManager::Success(std::max(delay, successTime));
}
void BaseCellManager::EndWithFailure(float delay) {
  // LevelManager::Failure tests this too, but only after the failure staging would have started
  // over a win.
  if (IsLeft() || LevelManager::IsLevelFinalized) return;
  Transitions::BeginSet(failureStaging);
  LevelManager::Failure(delay);
}

void BaseCellManager::Begin() {
  // The exchange hands back the former play. It is 0 the first time, when there is nothing to put
  // back yet.
  if (std::exchange(play, LevelManager::CurrentPlay()) == 0) return;
  stepSize = 0;
  // Left standing, isAnnounced would swallow failures and isSolved would keep the new attempt from
  // ever being won.
  isAnnounced = isSolved = false;
  ResetGame();
  ShowHudButtons();
}

bool BaseCellManager::TryGetInputValue(int& result, const List<std::string>& values) {
  // Stays -1 whenever the answer is false, as the parser writes to a separate number.
  result = -1;
  if (values.Count() != 1) return false;
  int32_t number = 0;
  if (ParseInt(values[0], number)) return result = number, true;
  LogOf("BaseCellManager").Info("Parse error for given value: " + values[0] + "\nIt is no whole number.");
  return false;
}

void BaseCellManager::FindStagedSteps() {
  // Compares the method by its name as text, so renaming NextStep would silently end the counting
  // ahead.
  auto isStep = [this](auto& binding) { return binding->target == this && binding->operation->name == "NextStep"; };
  for (auto& staging : object->GetAllDown<Transition>(WithInactive)) {
    int before = stagedSteps.Count();
    for (int i = 0; i < staging->steps.Count(); ++i)
      for (auto& binding : staging->steps[i].call.Authored())
        if (isStep(binding)) stagedSteps.push_back({staging, i});
    // Only stagings that call NextStep get a listener. Each such binding has its own entry, so one
    // that calls it twice counts as two.
    if (stagedSteps.Count() == before) continue;
    staging->begins.Add(this, [this] { CountComingSteps(); });
  }
}

// With 4 steps needed, 2 solved, one staged and one delayed, 2 + 2 reaches 4 and the win is
// announced now.
void BaseCellManager::CountComingSteps(int others) {
  auto isToCome = [](auto& step) { return step.staging && step.staging->IsToCome(step.call); };
  auto staged = std::count_if(stagedSteps.begin(), stagedSteps.end(), isToCome);
  auto delayed = std::count_if(delayedSteps.begin(), delayedSteps.end(), [](double at) { return at > Time::now; });
  int coming = others + static_cast<int>(staged + delayed);
  // Without a step on its way, StepsOfEnding alone must not announce the win.
  if (coming > 0 && stepSize + coming + StepsOfEnding() >= questionStepSize) AnnounceSuccess();
}

void BaseCellManager::DelayedNextStep(float delay) {
  // Noted before the count, so that this step is included in it.
  delayedSteps.push_back(Time::now + delay);
  CountComingSteps();
  LaterScaled(this, delay, [this] { NextStep(); });
}

void BaseCellManager::DelayedAction(std::function<void()> callback, float delay) {
  // An empty function is dropped here, since calling it later would throw.
  if (callback) LaterScaled(NoOwner, delay, [self = Pin(this), callback = std::move(callback)] { callback(); });
}

bool BaseCellManager::PlaySkeletonAnimation(int index) {
  if (!_skeletonAnimationController) return false;
  _skeletonAnimationController->PlaySkeletonAnimation(index);
  return true;
}

void BaseCellManager::DisplayShowYourProofText() {
  if (auto screens = UIManager::Instance()) screens->GameScreen()->DisplayShowYourProofText();
}

void BaseCellManager::OnValidate() {
  if (auto texts = object->Get<AutoLocalizedView>())
    for (auto& item : texts->LocalizedTexts)
      if (item.Key.empty() || !item.Value)
        LogOf(object).Error(object->name + " has missing elements in AutoLocalizedView");
  auto complain = [&] { LogOf(object).Error(object->name + " has missing elements"); };
  for (auto& text : LocalizedTextComponents)
    if (!text) complain();
  for (auto& text : LocalizedRichTextComponents) {
    if (!text) {
      complain();
      continue;
    }
    // Texts that already size themselves keep their limits.
    if (std::exchange(text->autoSize, true)) continue;
    // A font size of 36 with a minimum of 40 gets 26; a font size of 8 gets 1, not -2.
    if (text->minSize >= text->fontSize) text->minSize = std::max(1.0f, text->fontSize - 10);
    text->maxSize = text->fontSize;
  }
}

void BaseCellManager::OnEnabled() {
  Glimmet::OnLanguageChange.Add(this, &BaseCellManager::OnLocalizationChanged);
  AudioManager::SoundFxEvent.Add(this, &BaseCellManager::SoundFxActions);
  // Catches up with a language change made while the level was disabled and not listening. An
  // override of OnLocalizationChanged has to call the base, or this stays unequal.
  if (activeLanguage != LocalizationManager::ActiveLanguageCode()) OnLocalizationChanged();
  if (_resetButton) GameScreenController::OnResetClick.Add(this, &BaseCellManager::ResetGame);
  // Hidden in its ending and shown again, the level is won all the same.
  if (isAnnounced && !isSolved)
    Later(this, 0, [this] {
      // Asked again because Begin may have cleared the flag since this was scheduled.
      if (isAnnounced) EndWithSuccess();
    });
}

void BaseCellManager::OnStarted() {
  AnswerDrags(object);
  StartleFigures(object);
  AnswerButtons(object);
  LetTouchesThrough(object);
  // Appends to stagedSteps and adds listeners, so a second run would count every staged step
  // twice.
  FindStagedSteps();
  SoundFxActions(AudioManager::Instance()->IsSfxOn());
  IsRichTextsEnabled = Core::Managers::RemoteConfigManager::AdmostConfig()->isRichTextEnabledInLevels;
  SetTextComponentsActive(!IsRichTextsEnabled);
  ShowHudButtons();
}

// The game screen's own reset button replaces the level's.
void BaseCellManager::ShowHudButtons() {
  auto screens = UIManager::Instance();
  if (!screens && play == 0) return;  // shown by itself, without the game around it
  if (!screens) return LogOf(object).Warn("UIManager should not be null.");
  bool isShown = screens->TrySetResetButton(_resetButton != nullptr, _isSmallResetHomeButton);
  // Hidden only when the game screen shows its own button; otherwise the level's button remains
  // the way to reset.
  if (isShown && _resetButton) _resetButton->object->SetActive(false);
  screens->TrySetHomeButton(_isHomeButtonActive, _isSmallResetHomeButton);
}

void BaseCellManager::OnDisabled() {
  Glimmet::OnLanguageChange.Remove(this, &BaseCellManager::OnLocalizationChanged);
  AudioManager::SoundFxEvent.Remove(this, &BaseCellManager::SoundFxActions);
  if (_resetButton) GameScreenController::OnResetClick.Remove(this, &BaseCellManager::ResetGame);
}

void BaseCellManager::OnLocalizationChanged() { activeLanguage = LocalizationManager::ActiveLanguageCode(); }

void BaseCellManager::SoundFxActions(bool enabled) {
  // Inactive sources are included, so that one shown later already has the right setting.
  for (auto& source : object->GetAllDown<SoundSource>(WithInactive)) source->mute = !enabled;
}

void BaseCellManager::SetTextComponentsActive(bool isTextComponentsEnabled) {
  for (auto& text : LocalizedTextComponents)
    if (text) text->object->SetActive(isTextComponentsEnabled);
  for (auto& text : LocalizedRichTextComponents)
    if (text) text->object->SetActive(!isTextComponentsEnabled);
}
