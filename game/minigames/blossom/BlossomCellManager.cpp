/*
 * Runs a level where letters under movable pieces are tapped to spell an answer. A LetterGridCell
 * reports its tap to LetterGridController, which drops the answers that no longer fit and raises
 * SequenceComplete or SequenceFailed. BlossomCellManager turns these into a win or a failure,
 * plays hints by moving the pieces, and resets pieces and letters together. Once the level is won,
 * it ignores resets and hints.
 */
#include <algorithm>

#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/levels/framework/kinds/GameCellManager.hpp"
#include "game/minigames/blossom/BlossomDraggable.hpp"

RECORD(HintStep, draggable, targetLocalPosition, hintTravelDuration, hintHoldDuration)

// A tile with a letter, or a few.
class LetterGridCell : public Component {
 public:
  enum class CellVisualState { Normal, Correct, Wrong };

  Event<Ref<LetterGridCell>> Selected;
  void Select() { Selected.Raise(this); }
  void SetVisualState(CellVisualState state) {
    constexpr float FadeTime = 0.4f;
    // A fade still running would go on tinting over the color that is set next.
    if (_fading) _fading->Kill();
    // Only the way back to normal is gradual; right and wrong show at once.
    if (state == CellVisualState::Normal) _fading = Tweens::Tint(_background, normalColor, FadeTime);
    else _background->color = state == CellVisualState::Correct ? correctColor : wrongColor;
  }

 private:
  Color normalColor{1, 1, 1}, correctColor{0, 1, 0}, wrongColor{1, 0, 0};
  Ref<Image> _background;
  Ref<Tween> _fading;

  COMPONENT(LetterGridCell, Component)
};
FIELDS(LetterGridCell, normalColor, correctColor, wrongColor, (_background, Needed()), Select)

// Letters that spell an answer when they are tapped in turn, or in any order.
class LetterGridController : public Component {
 public:
  Event<> SequenceComplete, SequenceFailed;

  // Forgets the taps and makes all usable answers possible again. _lastCell and _lastTime are kept
  // on purpose of the double tap rule: after a wrong letter, a quick second tap on it is still
  // known as one and does not fail again.
  void ResetSequence() {
    isComplete = false;
    _tappedCells.clear();
    _activeSequences.clear();
    // An answer that is empty or has an unset cell is left out. OnCellSelected reads the first
    // entry without a check, so an empty one must not get in.
    for (auto* sequence : {&correctSequence, &alternativeSequence})
      if (!sequence->empty() && !sequence->Contains(nullptr)) _activeSequences.Add(*sequence);
    for (auto& cell : Cells()) cell->SetVisualState(LetterGridCell::CellVisualState::Normal);
  }
  List<Ref<LetterGridCell>> Cells() const { return object->GetAllDown<LetterGridCell>(WithInactive); }
  const List<Ref<LetterGridCell>>& Answer() const { return _tappedCells; }

  void OnCreated() override {
    for (auto& cell : Cells()) cell->Selected.Add(this, &LetterGridController::OnCellSelected);
    // Fills _activeSequences; without it the first tap would fit nothing and fail.
    ResetSequence();
  }

 private:
  // With two answers, a tap that fits only one of them decides for it. A letter that is quickly tapped twice is meant
  // once, unless it comes twice.
  void OnCellSelected(Ref<LetterGridCell> cell) {
    constexpr double DoubleTap = 0.35;
    int index = _tappedCells.Count();
    if (isComplete || (orderless && _tappedCells.Contains(cell))) return;
    List<List<Ref<LetterGridCell>>> remaining;
    for (auto& sequence : _activeSequences)
      if (orderless ? sequence.Contains(cell) : sequence[index] == cell) remaining.Add(sequence);
    // Has to be worked out before the next line overwrites the last tap. For the answer A, B, a
    // second A after 0.2 seconds does not fit and is ignored; after 0.5 seconds it fails. For A, A
    // it fits and counts either way.
    bool isTappedTwice = cell == _lastCell && Time::now - _lastTime < DoubleTap;
    _lastCell = cell, _lastTime = Time::now;
    if (remaining.empty()) {
      if (isTappedTwice) return;
      cell->SetVisualState(LetterGridCell::CellVisualState::Wrong);
      // Raised before the reset, so listeners can still read the taps from Answer. The reset then
      // fades the wrong color away.
      SequenceFailed.Raise();
      return ResetSequence();
    }
    cell->SetVisualState(LetterGridCell::CellVisualState::Correct);
    _activeSequences = remaining;
    _tappedCells.Add(cell);
    Transitions::PlaySound(_rightSound);
    // The first answer to be full decides. If one of three letters begins another of five, the
    // third letter completes the sequence.
    isComplete = std::any_of(remaining.begin(), remaining.end(),
                             [&](auto& sequence) { return sequence.Count() == _tappedCells.Count(); });
    if (isComplete) SequenceComplete.Raise();
  }

  List<Ref<LetterGridCell>> correctSequence, alternativeSequence;
  bool orderless = false;
  Ref<SoundClip> _rightSound;
  List<List<Ref<LetterGridCell>>> _activeSequences;  // that fit the taps so far
  List<Ref<LetterGridCell>> _tappedCells;
  Ref<LetterGridCell> _lastCell;
  double _lastTime = 0;
  bool isComplete = false;

  COMPONENT(LetterGridController, Component)
};
FIELDS(LetterGridController, correctSequence, alternativeSequence, orderless, _rightSound)

// Petals hide the letters of an answer.
class BlossomCellManager : public GameCellManager {
 public:
  void ResetGame() override {
    if (HasWon()) return;
    GameCellManager::ResetGame();
    // The hint goes first, or it would carry on with its next step and move a piece that has just
    // been put back.
    _hintRoutine.Stop();
    for (auto& piece : _draggables) piece->ResetToOrigin();
    _grid->ResetSequence();
  }

  void HintPressed(const std::string&) override { PlayHint(); }
  void PlayHint() {
    if (HasWon()) return;
    _hintRoutine.Stop();
    _hintRoutine = Start(ShowHint());
  }

  void OnValidate() override {
    GameCellManager::OnValidate();
    ExpectHintType(Core::HintType::Blossom, "blossom");
  }

  void OnCreated() override {
    GameCellManager::OnCreated();
    // Inactive pieces are included, so that a reset reaches them too.
    _draggables = object->GetAllDown<BlossomDraggable>(WithInactive);
    _grid = object->GetDown<LetterGridController>(WithInactive);
    _grid->SequenceComplete.Add(this, &BlossomCellManager::OnSequenceComplete);
    _grid->SequenceFailed.Add(this, &BlossomCellManager::OnSequenceFailed);
  }

 private:
  void OnSequenceComplete() {
    constexpr float Scene = 0.5f, Interval = 0.08f;
    List<Ref<SceneObject>> cells;
    // In the order of the taps, which need not be that of the configured answer when orderless is
    // set.
    for (auto& cell : _grid->Answer()) cells.Add(cell->object);
    WinAtOnce(Scene);
    Start(JumpInTurn(cells, Interval));
  }
  void OnSequenceFailed() { Failure(); }

  // Pieces glide aside one after another, then all go home.
  Routine ShowHint() {
    for (auto& step : hintSteps)
      if (step.draggable) co_await step.draggable->PlayHintStep(step);
    for (auto& step : hintSteps)
      if (step.draggable) step.draggable->ReturnToOrigin(returnBackDuration);
  }

  List<HintStep> hintSteps;
  float returnBackDuration = 0.6f;
  List<Ref<BlossomDraggable>> _draggables;
  Ref<LetterGridController> _grid;
  Handle _hintRoutine;

  COMPONENT(BlossomCellManager, GameCellManager)
};
FIELDS(BlossomCellManager, hintSteps, returnBackDuration)
