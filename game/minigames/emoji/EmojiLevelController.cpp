#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/levels/framework/kinds/GameCellManager.hpp"
#include "game/minigames/emoji/EmojiTutorialController.hpp"

// Each picture on the left belongs to one on the right. The player draws a line between them, or taps both.
class EmojiLevelController : public GameCellManager {
 public:
  void NextStep() override { WinAtOnce(EndTime); }
  void Failure() override {
    stepSize = 0;
    EndWithFailure(FailTime);
  }

  void ResetGame() override {
    if (HasWon()) return;
    GameCellManager::ResetGame();
    failing.Stop();
    Clear();
  }

  void HintPressed(const std::string&) override {
    if (!HasWon()) _tutorialController->TryStartHint(true);
  }

  void OnValidate() override {
    GameCellManager::OnValidate();
    if (leftButtons.Count() != rightButtons.Count()) LogOf(object).Error("Inconsistency.");
    for (auto& button : leftButtons) button->IsRightAligned = false;
    for (auto& button : rightButtons) button->IsRightAligned = true;
    _hintType = Core::HintType::Emoji;
  }

  void OnCreated() override {
    GameCellManager::OnCreated();
    currentChoices.assign(static_cast<size_t>(leftButtons.Count()), -1);
    for (auto* column : {&leftButtons, &rightButtons})
      for (int i = 0; i < column->Count(); ++i) {
        auto button = (*column)[i];
        button->OnPointerDownEvent = [this, button, i](auto& presser) { finger = presser, OnButtonClick(button, i); };
        button->OnPointerEnterEvent = [this, button, i](auto& passer) {
          if (passer == finger) OnSecondButtonSelected(button, i, true);
        };
      }
  }

  void OnEnabled() override {
    GameCellManager::OnEnabled();
    Start(StartTutorial());
  }

  void OnDisabled() override {
    GameCellManager::OnDisabled();
    if (!HasWon()) Clear();
  }

  void OnFrame() override {
    if ((finger && finger->isDown) || !std::exchange(isHolding, false)) return;
    EndLine();
    if (selected) selected->ResetLine();
    if (!std::exchange(isRedrawn, false) || !selected) return;
    Deselect();
    if (waiting) Select(waiting, waitingIndex), isHolding = false;
  }
  void OnLateFrame() override {
    if (selected && isHolding) selected->SetLine(finger->position, false);
  }

 private:
  static constexpr float EndTime = 1, FailTime = 0.5f;

  // A tap enters a picture and presses it in one frame: only the first counts.
  bool IsSameTouch() {
    bool isSame = Time::now - inputTimeStamp < Time::dt;
    if (!isSame) inputTimeStamp = Time::now;
    return isSame;
  }

  void OnButtonClick(const Ref<EmojiButtonController>& button, int index) {
    if (IsSameTouch() || HasWon() || failing.IsActive()) return;
    if (button->IsActive()) {
      RemoveLineOf(*button, index);
      if (selected) selected->ResetLine();
      waiting = selected == button ? nullptr : selected, waitingIndex = buttonIndex;
      isRedrawn = true;
      return Select(button, index);
    }
    if (selected && selected->IsRightAligned != button->IsRightAligned)
      return OnSecondButtonSelected(button, index, false);
    if (selected) selected->ResetLine();
    Select(button, index);
  }

  // The finger's last place counts: what the line has passed doesn't, and a picture gives up the line it had.
  void EndLine() {
    if (HasWon() || failing.IsActive()) return;
    auto& others = first->IsRightAligned ? leftButtons : rightButtons;
    int end = NearestOf(others);
    if (end >= 0 && !IsJoinedTo(end)) {
      RemoveLineOf(*others[end], end);
      GoOnFromFirst();
      UpdateConnections();
      return OnSecondButtonSelected(others[end], end, false);
    }
    if (currentChoices.Contains(-1)) return;
    if (end >= 0) return CheckSuccess();
    RemoveLineOf(*first, buttonIndex);
    UpdateConnections();
  }
  // Under the finger or just beside it; -1: none.
  int NearestOf(const List<Ref<EmojiButtonController>>& column) const {
    float least = 40;
    int nearest = -1;
    for (int i = 0; i < column.Count(); ++i)
      if (float distance = Distance(*column[i]->object, finger->position); distance < least)
        least = distance, nearest = i;
    return nearest;
  }
  bool IsJoinedTo(int end) const {
    return first->IsRightAligned ? currentChoices[end] == buttonIndex : currentChoices[buttonIndex] == end;
  }

  void Select(const Ref<EmojiButtonController>& button, int index) {
    selected = first = button, buttonIndex = index;
    isHolding = true;
    UpdateConnections();
  }

  void OnSecondButtonSelected(const Ref<EmojiButtonController>& button, int index, bool checksTime) {
    bool goesOn = isHolding && !selected && !button->IsActive() && !failing.IsActive() && !HasWon();
    if (goesOn && button->IsRightAligned != first->IsRightAligned) GoOnFromFirst();
    if (!selected || HasWon() || button->IsActive() || button->IsRightAligned == selected->IsRightAligned) return;
    if (checksTime && IsSameTouch()) return;
    bool startsLeft = !selected->IsRightAligned;
    int left = startsLeft ? buttonIndex : index, right = startsLeft ? index : buttonIndex;
    selected->ResetLine();
    selected = nullptr;
    currentChoices[left] = right;
    _tutorialController->SetCompleted(left, right, true);
    UpdateConnections();
    if (currentChoices == correctChoices || (!isHolding && !currentChoices.Contains(-1))) CheckSuccess();
    if (!isHolding) first = button, buttonIndex = index, isHolding = true;  // it may begin a line of its own
  }

  // A finger that goes on to another picture has only passed the one before.
  void GoOnFromFirst() {
    RemoveLineOf(*first, buttonIndex);
    selected = first;
  }

  void RemoveLineOf(const EmojiButtonController& button, int index) {
    int left = button.IsRightAligned ? currentChoices.IndexOf(index) : index;
    if (left >= 0 && currentChoices[left] >= 0) OnConnectionRemoved(left);
  }

  void Deselect() {
    if (!selected) return;
    selected->SetActive(false);
    selected = nullptr;
  }

  void OnConnectionRemoved(int left) {
    _tutorialController->SetCompleted(left, currentChoices[left], false);
    currentChoices[left] = -1;
  }

  void UpdateConnections() {
    for (int i = 0; i < leftButtons.Count(); ++i) {
      int right = currentChoices[i];
      if (right >= 0) {
        leftButtons[i]->SetLine(rightButtons[right]->LinePivot()->WorldPosition(), true);
        rightButtons[right]->ResetLine();
      }
      leftButtons[i]->SetActive(right >= 0 || leftButtons[i] == selected);
      rightButtons[i]->SetActive(currentChoices.Contains(i) || rightButtons[i] == selected);
    }
  }

  void CheckSuccess() {
    if (currentChoices != correctChoices) failing = Start(ShowFailure());
    else NextStep(), Start(JumpInTurn(Icons(), 0.06f));
  }

  List<Ref<SceneObject>> Icons() const {
    List<Ref<SceneObject>> icons;
    for (int i = 0; i < leftButtons.Count(); ++i)
      icons.Add(leftButtons[i]->object), icons.Add(rightButtons[currentChoices[i]]->object);
    return icons;
  }

  Routine ShowFailure() {
    levelLockOverlay->SetActive(true);
    Failure();
    for (auto* column : {&leftButtons, &rightButtons})
      for (auto& button : *column) button->Fail(FailTime / 2);
    co_await Seconds{FailTime};
    Clear();
  }

  // The attempt that follows a lost one is played in the same level.
  void Clear() {
    Deselect();
    for (int left = 0; left < leftButtons.Count(); ++left) OnConnectionRemoved(left);
    for (auto* column : {&leftButtons, &rightButtons})
      for (auto& button : *column) button->SetActive(false), button->SetIsInWarningState(false);
    levelLockOverlay->SetActive(false);
  }

  Routine StartTutorial() {
    co_await Seconds{1};
    _tutorialController->Initialize(leftButtons, rightButtons, correctChoices);
  }

  List<Ref<EmojiButtonController>> leftButtons, rightButtons;  // top first
  List<int> correctChoices;                                    // for each on the left its partner on the right
  Ref<SceneObject> levelLockOverlay;
  Ref<EmojiTutorialController> _tutorialController;

  List<int> currentChoices;             // as drawn; -1: none
  Ref<EmojiButtonController> selected;  // the first end of a line that has no second one
  Ref<EmojiButtonController> first;     // of the last line
  int buttonIndex = 0;                  // of that
  Ref<Finger> finger;                   // that pressed a picture last; another one may hold the phone
  bool isHolding = false;               // by the finger that chose it
  bool isRedrawn = false;               // it was chosen already or had a line: a mere tap only takes that back
  double inputTimeStamp = -1;
  Ref<EmojiButtonController> waiting;  // was chosen before another one's line was touched
  int waitingIndex = 0;
  Handle failing;

  COMPONENT(EmojiLevelController, GameCellManager)
};
FIELDS(EmojiLevelController, leftButtons, rightButtons, correctChoices, (levelLockOverlay, Needed()),
       (_tutorialController, Needed()))
