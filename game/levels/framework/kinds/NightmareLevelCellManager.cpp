/*
 * Runs a quiz of two-answer questions in which right and wrong answers are counted apart and
 * stepSize is the question on the screen. A click or a skip goes to OnAnswerClick, which locks the
 * level and either ends the game or plays an animation sequence. After the first state of that
 * sequence the lock is lifted and the next question appears. A reset or a second chance goes
 * through GoOn, which sets all counts anew. A sample outside the game screen's level root plays
 * the same way but touches neither screen, progress nor advertisements.
 */
#include "game/levels/framework/kinds/NightmareLevelCellManager.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Random.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/ads/core/Zandor.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/chapters/BonusSecondChanceController.hpp"
#include "game/features/settings/SettingsButtons.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/levels/gameplay/SubButtonController.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/UIExtensions.hpp"

using Core::Managers::AdsManager, Core::Managers::AudioManager, Core::Managers::LevelManager;
using Core::Managers::LocalizationManager, Core::Managers::RemoteConfigManager;
using Core::UI::GameScreenController, Core::UI::UIManager;
using PellucorGames::GameUtilities::Models::NightmareLevelRemoteConfig;
using PellucorGames::ZandorModule::Zandor;

RECORD(SingleSequence, Sequence)
RECORD(NightmareAnimationSequence, IdleIndex, WinIndex, FailIndex, Sequences)
FIELDS(NightmareLevelCellManager, _animationSequence, (_animatedMan, Needed()), _nightmareLevelIndex,
       (_questionText, Needed()), _answerTexts, _answerButtons, _lifeSystem, _vibrationCheckButton, _music, _lock,
       _slipStaging, _failStaging, _winStaging, _againStaging)

namespace {

constexpr const char* MUSIC_BLOCK_TAG = "Nightmare";
constexpr int MostMistakes = 5, MostQuestions = 10, FirstQuestionId = 170;
constexpr float SampleRestSeconds = 4;
constexpr Color White{1, 1, 1, 1}, Black{0, 0, 0, 1}, Red{1, 0, 0, 1}, Green{0, 1, 0, 1},
    Yellow{1, 235 / 255.0f, 4 / 255.0f, 1};

}  // namespace

void NightmareLevelQuestion::SetQuestion(int index) {
  if (index > MAX_POSSIBLE_INDEX) {
    LogOf("NightmareLevelQuestion").ErrorFormat("Max index cannot be more than {0}", MAX_POSSIBLE_INDEX);
    index %= MAX_POSSIBLE_INDEX;
  }
  QuestionIndex = index;
  QuestionKey = Format("QuestionNM{0}", index);
  AnswerKey0 = Format("Answer1NM{0}", index), AnswerKey1 = Format("Answer2NM{0}", index);
  // The first answer key belongs to the right answer. In half of the cases the two change sides,
  // and CorrectIndex follows. This is drawn once, when the level is created, so a reset keeps the
  // sides.
  IsAnswerRightIndex = Random::Fraction() >= 0.5f;
  if (IsAnswerRightIndex) std::swap(AnswerKey0, AnswerKey1);
}

void NightmareLevelCellManager::OnValidate() {
  int32_t id = 0;
  // The object's name should be the level index plus 170, such as 173 for index 3. A name that is
  // no number is not checked.
  if (ParseInt(object->name, id) && id != _nightmareLevelIndex + FirstQuestionId)
    LogOf(object).Error("Question Id is not consistent with level index, is this intentional?");
  if (!_lifeSystem) _lifeSystem = object->GetDown<LifeSystemController>(WithInactive);
}

void NightmareLevelCellManager::OnCreated() {
  for (int i = 0; i < _answerButtons.Count(); ++i)
    _answerButtons[i]->click.Add(this, [this, i] { OnAnswerClick(i, false); });
  if (_vibrationCheckButton)
    _vibrationCheckButton->Initialize(&AudioManager::IsVibrationOn, &AudioManager::SetIsVibrationOn);
  if (_resetButton) {
    _resetButton->click.Add(this, [this] { ResetGame(); });
    _resetButton->object->SetActive(false);
  }
  _questionFalseStepSize = Limited(&Config::nmMistakeCount, "nmMistakeCount", MostMistakes);
  _lifeSystem->Initialize(_questionFalseStepSize);
  questionStepSize = Limited(&Config::nmQuestionSize, "nmQuestionSize", MostQuestions);
  for (int i = 0; i < questionStepSize; ++i) {
    _questions.Add({});
    // Each level takes its own run of questions: with 10 for each level, index 2 asks numbers 21
    // to 30. Another question count therefore shifts the questions of all levels but the first.
    _questions.back().SetQuestion(questionStepSize * _nightmareLevelIndex + i + 1);
  }
  Core::UI::BonusSecondChanceController::OnSecondChanceGranted.Add(this, &NightmareLevelCellManager::OnSecondChance);
  GameScreenController::OnCustomSkip.Add(this, &NightmareLevelCellManager::OnSkip);
}

int NightmareLevelCellManager::Limited(int Config::*setting, const char* name, int limit) {
  int value = (*RemoteConfigManager::NightmareLevelConfig()).*setting;
  if (value > limit) LogOf(object).ErrorFormat("{0} cannot be more than {1}", name, limit);
  // A value below 1 is raised without a message, so 0 becomes 1, while 12 with a limit of 10 is
  // logged and becomes 10. The lower bound also keeps UsedLives from dividing by zero.
  return std::clamp(value, 1, limit);
}

void NightmareLevelCellManager::OnEnabled() {
  BaseCellManager::OnEnabled();
  AudioManager::Instance()->SetMusicBlock(MUSIC_BLOCK_TAG);
  AudioManager::BgFxEvent.Add(this, &NightmareLevelCellManager::OnBgMusicChanged);
  // The event tells only of changes, so the present state is applied by hand.
  OnBgMusicChanged(AudioManager::Instance()->IsBgMusicOn());
  // What was being played out when the level was hidden does not go on.
  if (!hasEnded) Lock(false), UpdateQuestion();
}

void NightmareLevelCellManager::OnDisabled() {
  BaseCellManager::OnDisabled();
  AudioManager::Instance()->RemoveMusicBlock(MUSIC_BLOCK_TAG);
  AudioManager::BgFxEvent.Remove(this, &NightmareLevelCellManager::OnBgMusicChanged);
  if (_music) _music->Stop();
}

void NightmareLevelCellManager::OnBgMusicChanged(bool isOn) {
  if (!_music) return;
  if (isOn) AudioManager::PlaySoftly(_music);
  else if (!AudioManager::Instance()->IsBgMusicOn()) _music->Stop();  // below an advertisement it only sleeps
}

// A sample of the level can be tried out. It leaves the game screen alone.
bool NightmareLevelCellManager::IsBehindIntro() const {
  auto screens = UIManager::Instance();
  // Without a UIManager this is false, so whoever needs the screens must test for them as well.
  return screens && !object->IsBelow(*screens->GameScreen()->LevelRoot());
}

void NightmareLevelCellManager::OnLocalizationChanged() {
  BaseCellManager::OnLocalizationChanged();
  // UpdateQuestion also comes through here, so this is the one place where the texts of a question
  // are set.
  if (stepSize >= _questions.Count()) return LogOf(object).Error("Current step is more than questions length.");
  auto& question = _questions[stepSize];
  _questionText->SetText(LocalizationManager::Get(question.QuestionKey, ""));
  _answerTexts[0]->SetText(LocalizationManager::Get(question.AnswerKey0, ""));
  _answerTexts[1]->SetText(LocalizationManager::Get(question.AnswerKey1, ""));
  auto screens = UIManager::Instance();
  if (screens && !IsBehindIntro())
    screens->GameScreen()->UpdateLevelTitle(Format("{0} / {1}", stepSize + 1, questionStepSize));
}

void NightmareLevelCellManager::UpdateQuestion() {
  OnLocalizationChanged();
  // The red or green of the last answer is still on the buttons.
  for (int i = 0; i < _answerButtons.Count(); ++i) Mark(i, White, Black);
  // Testers see which answer is right.
  if (Zandor::IsTesterDevice && stepSize < _questions.Count()) Mark(_questions[stepSize].CorrectIndex(), Yellow, Black);
}

void NightmareLevelCellManager::Mark(int button, Color image, Color text) {
  if (auto picture = _answerButtons[button]->object->Get<Image>()) picture->color = image;
  _answerTexts[button]->color = text;
}

void NightmareLevelCellManager::OnAnswerClick(int index, bool skip) {
  if (hasEnded || stepSize >= questionStepSize) return;
  // A skip counts as a right answer whatever the index, but without sound or colour.
  bool isRight = skip || index == _questions[stepSize].CorrectIndex();
  ++(isRight ? _trueStepSize : _falseStepSize);
  if (!skip) Transitions::PlaySound(Assets::Load<SoundClip>(isRight ? "Sounds/PlaceRight" : "Sounds/PlaceWrong"));
  if (!isRight) {
    Mark(index, Red, White);
    _lifeSystem->SetCount(_questionFalseStepSize - _falseStepSize);
  } else if (!skip) {
    Mark(index, Green, Black);
  }
  // This must come before stepSize rises, since IsGameOver asks whether the present question is
  // the last: of 10 questions that is stepSize 9. Lock, in turn, reads hasEnded.
  hasEnded = IsGameOver() || IsFail();
  Lock(true);
  if (hasEnded) {
    OnGameOver();
    if (IsBehindIntro()) LaterScaled(this, SampleRestSeconds, [this] { OnResetGame(); });
    return;
  }
  isRight ? OnTrueClick() : OnFalseClick();
  // OnAnimationComplete, which runs after the wait in Play, relies on this to show the next
  // question. When the game has ended, stepSize stays on the last question answered.
  ++stepSize;
}

void NightmareLevelCellManager::OnTrueClick() {
  if (!IsBehindIntro()) LevelManager::SetLevelProgressionIndex(LevelManager::LevelProgressionIndex() + 1);
  PlaySequence(true, 0);
}

void NightmareLevelCellManager::OnFalseClick() {
  // The wrong answer that takes the last life does not come here; OnFail stages that one.
  Transitions::BeginSet(_slipStaging);
  PlaySequence(false, _falseStepSize);
}

void NightmareLevelCellManager::PlaySequence(bool isTrue, int index) {
  // The rest of the previous sequence may still be playing under this question.
  _handle.Stop();
  auto& sequences = _animationSequence.Sequences;
  // Further mistakes repeat the last sequence: with three in the list, the second and the third
  // mistake both play number 2. An empty list gives -1, and the default sequence is played so that
  // the lock is still lifted.
  int played = std::min(isTrue ? 0 : index, sequences.Count() - 1);
  _handle = Start(Play(played < 0 ? SingleSequence() : sequences[played]));
}

// What follows the first state goes on under the next question.
Routine NightmareLevelCellManager::Play(SingleSequence sequence) {
  for (int i = 0; i < sequence.Sequence.Count(); ++i) {
    co_await Seconds{PlayState(sequence.Sequence[i])};
    // A sequence needs at least one state, because this is what lifts the lock.
    if (i == 0) OnAnimationComplete();
  }
}

// Gives how long it takes.
float NightmareLevelCellManager::PlayState(int index) {
  auto entry = _animatedMan->PlaySkeletonAnimationAndReturnTrack(index);
  OnPlayAnimation(index);
  // Without a track the length is 0, and nobody waits for it.
  return entry ? entry->animationEnd - entry->animationStart : 0;
}

void NightmareLevelCellManager::OnAnimationComplete() {
  Lock(false);
  if (!IsBehindIntro()) AdsManager::Instance()->WatchInterstitial(Core::IntersType::Nightmare);
  UpdateQuestion();
  Core::UI::UIExtensions::Shield(object);  // whoever taps on and on has not read it yet
}

// Whoever has lost can skip nothing any more.
void NightmareLevelCellManager::Lock(bool on) {
  if (_lock) _lock->SetActive(on);
  auto screens = UIManager::Instance();
  if (!screens || IsBehindIntro()) return;
  // The whole screen is blocked only after a defeat. Between questions and after a win, _lock and
  // the disabled skip button do the work.
  screens->GameScreen()->SetInputLock(on && hasEnded && IsFail());
  screens->GameScreen()->View()->SkipButton->SetIsInteractable(!on);  // one question for each skip
}

void NightmareLevelCellManager::OnGameOver() {
  // Otherwise a later state of the running sequence would replace the closing animation.
  _handle.Stop();
  // Lives decide, not the last answer: a wrong answer to the last question still wins if a life is
  // left.
  IsFail() ? OnFail() : OnSuccess();
}

float NightmareLevelCellManager::OnSuccess() {
  Transitions::BeginSet(_winStaging);
  float duration = PlayState(_animationSequence.WinIndex);
  EndWithSuccess(duration + 1);
  return duration;
}

float NightmareLevelCellManager::OnFail(std::function<void()> callback) {
  Transitions::BeginSet(_failStaging);
  float duration = PlayState(_animationSequence.FailIndex);
  // The callback runs after the animation and before the failure is reported.
  LaterScaled(this, duration, [this, callback] {
    if (callback) callback();
    Failure();
  });
  return duration;
}

void NightmareLevelCellManager::GoOn(int trueStepCount, int falseStepCount) {
  _handle.Stop();
  Transitions::BeginSet(_againStaging);
  hasEnded = false;
  _trueStepSize = trueStepCount, _falseStepSize = falseStepCount;
  // Each answered question is in exactly one of the two counts, so their sum is the next question.
  // If the third of three lives is lost after 3 right answers, a second chance passes 3 and 2, and
  // stepSize 5 asks the same question again.
  stepSize = trueStepCount + falseStepCount;
  PlayState(_animationSequence.IdleIndex);
  _lifeSystem->SetCount(_questionFalseStepSize - falseStepCount);
  Lock(false);
  UpdateQuestion();
}

void NightmareLevelCellManager::ResetGame(int trueStepCount, int falseStepCount) {
  GoOn(trueStepCount, falseStepCount);
}
void NightmareLevelCellManager::OnResetGame() { GoOn(0, 0); }

void NightmareLevelCellManager::ResetGame() {
  BaseCellManager::ResetGame();
  // A sample restarts through OnResetGame alone, so whatever a derived level must put back belongs
  // there.
  OnResetGame();
}
