/*
 * Builds one row for each entry of the level data and connects the drag and tap events of its word
 * to Drop and Send. Both put the word into a box and then call CheckLevelCompeleted, which judges
 * nothing until no box is empty. A word and its box point at each other, and both ends of that
 * link have to be kept in step. Unless everything is shown at once, taking a word from its
 * sentence also reveals the next row.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/levels/framework/kinds/GameCellManager.hpp"
#include "game/minigames/wordorder/WordOrderRow.hpp"
#include "game/minigames/worlds/Feel.hpp"

// Words are dragged out of their sentences into the order that was asked for. Once all boxes are full, the right ones
// stay and the others go home.
class WordOrderCellManager : public GameCellManager {
 public:
  void ResetGame() override {
    if (HasWon()) return;
    GameCellManager::ResetGame();
    _hint.Stop();
    // The label drops its link to the box, and the box its link to the label; neither call does
    // both. Sentences that have been revealed stay so, as _currentStep is not set back.
    for (auto& row : _rows) row->Label()->ReturnInitPosition(), row->Box()->Reset();
  }

  void HintPressed(const std::string&) override {
    if (HasWon()) return;
    // A hint sends every placed word home, even the right ones, and stops a hint that is still
    // running, so two never overlap.
    ResetGame();
    _hint = Start(ShowHint());
  }

  void OnValidate() override {
    GameCellManager::OnValidate();
    ExpectHintType(Core::HintType::WordOrder, "word order");
  }

  void OnCreated() override {
    GameCellManager::OnCreated();
    // Has to be read before CreateLevel, which decides by it which rows are shown.
    _instantShow = Core::Managers::RemoteConfigManager::AdmostConfig()->wordOrderInstantShow;
    CreateLevel();
  }

  void OnDisabled() override {
    GameCellManager::OnDisabled();
    ResetGame();
  }

 private:
  enum class LevelCompleteStates { Success, Fail, NotCompleted };

  void CreateLevel() {
    auto& rows = _wordOrderLevelData->_levelDatasContainer.RowDatasList;
    auto& colors = *_wordOrderLevelData->_wordOrderColorData;
    for (auto& data : rows) {
      auto row = Copy(_rowTemplate, _rowParent);
      row->Init(_rows.Count(), data, colors.GetColor(data.Color));
      row->Label()->Dropped.Add(this, &WordOrderCellManager::Drop);
      row->Label()->Tapped.Add(this, &WordOrderCellManager::Send);
      row->SetShown(_instantShow || _rows.empty());
      _rows.Add(row);
    }
    // A second pass, because a word's box may belong to a later row: row 0 with AnswerCorrectBoxId
    // 2 needs _rows[2]. The ids must be 0 to the number of rows less one, each used once, or the
    // level cannot be won.
    for (auto& row : _rows) {
      row->Label()->object->SetParent(_labelParent, Keep::World);
      _rows[row->Data().AnswerCorrectBoxId]->Box()->PrepareHint(row->Data(), colors.GetColor(row->Data().Color));
    }
  }

  // The one that the word covers most; its end is enough.
  Ref<AnswerBox> BoxBelow(const AnswerLabel& label) const {
    float most = 0;
    Ref<AnswerBox> chosen;
    for (auto& row : _rows) {
      auto& box = *row->Box()->object;
      // Half of both sizes together is the distance at which the two just touch. With heights of
      // 60 and 50 room.y is 55, so a word 20 off the middle covers 35. Sideways any overlap will
      // do; at equal cover the earlier row wins.
      Vector2 way = box.ToLocal(label.object->WorldPosition()), room = (box.Size() + label.Size()) / 2;
      float covered = room.y - std::fabs(way.y);
      if (std::fabs(way.x) < room.x && covered > most) most = covered, chosen = row->Box();
    }
    return chosen;
  }

  bool AreAllMarked() const {
    return std::all_of(_rows.begin(), _rows.end(), [](auto& row) { return row->Box()->IsMarked(); });
  }

  // OnLifted has already emptied the box the word came from and kept it in FormerBox. A word
  // without one comes from its sentence, and only then is the next row revealed.
  void Drop(Ref<AnswerLabel> label) {
    auto box = BoxBelow(*label), former = label->FormerBox;
    if (box && !former) RevealNext();
    // Another finger may have filled it meanwhile.
    if (former && former->IsMarked()) former = nullptr;
    // Beside all boxes means home. On a finished box the word goes back to where it was, if that
    // is still free.
    if (!box || box->IsDone) return PutBack(label, box ? former : nullptr);
    // The two words change places: one carried from box 1 onto box 3 sends the other to box 1. If
    // the carried word came from its sentence, the other goes home.
    if (auto other = box->AssignedAnswer) PutBack(other, former);
    label->Snap(box);
    CheckLevelCompeleted();
  }

  // A tapped word goes to the first free box, or home from there.
  void Send(Ref<AnswerLabel> label) {
    Feel::Sound("Drop");
    if (auto box = label->AssignedBox) {
      // The box is emptied here because ReturnInitPosition clears only the label's side.
      if (!box->IsDone) box->AssignedAnswer = nullptr, label->ReturnInitPosition();
      return;
    }
    auto free = std::find_if(_rows.begin(), _rows.end(), [](auto& row) { return !row->Box()->IsMarked(); });
    if (free == _rows.end()) return;
    // Comes before Snap, while the free box still counts as empty; filling the last one first
    // would keep RevealNext from doing anything.
    RevealNext();
    label->Snap((*free)->Box());
    CheckLevelCompeleted();
  }

  static void PutBack(const Ref<AnswerLabel>& label, const Ref<AnswerBox>& box) {
    if (box) label->Snap(box);
    else label->ReturnInitPosition();
  }

  void RevealNext() {
    // Row 0 is shown from the start, so the first word taken reveals row 1. Words taken again
    // after a failed try go on counting, hence the comparison with the number of rows.
    if (!_instantShow && !AreAllMarked() && ++_currentStep < _rows.Count()) _rows[_currentStep]->SetShown(true);
  }

  LevelCompleteStates CheckLevelCompeleted() {
    if (!AreAllMarked()) return LogOf(*this).Info("All boxes are not marked"), LevelCompleteStates::NotCompleted;
    constexpr float Width = 24;  // a box says no to a word that isn't its own
    constexpr float ShakeTime = 0.4f;
    constexpr int Swings = 6;
    bool isComplete = true;
    for (auto& row : _rows) {
      auto box = row->Box();
      auto answer = box->AssignedAnswer;
      if (box->Id == answer->CorrectBoxId) {
        // A box that was right in an earlier try doesn't play its check mark again.
        if (!box->IsDone) box->CheckIsDone();
        // Also stops the timer that Snap started, which would make the word draggable again after
        // its glide.
        answer->Lock();
      } else {
        isComplete = false;
        answer->ReturnInitPosition();
        // Wrong boxes become free, so the next verdict falls only once they are filled again. If
        // boxes 0, 1 and 2 hold the words for 0, 2 and 1, box 0 is done and the other two are
        // emptied.
        box->AssignedAnswer = nullptr;
        Tweens::PunchPosition(box->object, {Width, 0}, ShakeTime, Swings);
      }
    }
    Transitions::PlaySound(isComplete ? _rightSound : _wrongSound);
    Feel::Vibrate(isComplete ? Feel::UIVibrationType::Light : Feel::UIVibrationType::Rigid);
    LogOf(*this).Info(isComplete ? "Level Completed" : "Level Failed");
    if (!isComplete) return LevelCompleteStates::Fail;
    Win(EndTime);
    Start(Celebrate());
    return LevelCompleteStates::Success;
  }

  // As soon as the last word has come to rest.
  Routine Celebrate() {
    // The pause outlasts the 0.12 seconds of the glide in Snap, which moves the same objects.
    constexpr float Pause = 0.15f, Interval = 0.1f;
    co_await Seconds{Pause};
    List<Ref<SceneObject>> answers;
    for (auto& row : _rows) answers.Add(row->Box()->AssignedAnswer->object);
    Start(JumpInTurn(answers, Interval));
  }

  Routine ShowHint() {
    constexpr float Interval = 0.1f, ShownTime = 1;
    // Boxes light up and go dark in the same order, so each hint is seen equally long: with five
    // rows 5 × 0.1 + 1 = 1.5 seconds.
    for (auto& row : _rows) {
      row->Box()->ShowHintText();
      co_await Seconds{Interval};
    }
    co_await Seconds{ShownTime};
    for (auto& row : _rows) {
      row->Box()->HideHintText();
      co_await Seconds{Interval};
    }
  }

  static constexpr float EndTime = 1;

  bool _instantShow = true;  // off: each word that is taken shows the next sentence
  Ref<WordOrderLevelData> _wordOrderLevelData;
  Ref<WordOrderRow> _rowTemplate;
  Ref<SceneObject> _rowParent, _labelParent;
  Ref<SoundClip> _rightSound, _wrongSound;
  List<Ref<WordOrderRow>> _rows;
  // Counts the words taken from their sentences while rows are revealed one by one; it may run
  // past the last row.
  int _currentStep = 0;
  Handle _hint;

  COMPONENT(WordOrderCellManager, GameCellManager)
};
FIELDS(WordOrderCellManager, (_wordOrderLevelData, Needed()), _rowTemplate, _rowParent, _labelParent, _rightSound,
       _wrongSound)
