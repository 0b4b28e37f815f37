/*
 * Counts the ropes tied in the draw world, shows how many are left, and ends the level once the
 * count reaches the total. The draw world's OnMove runs OnLevelFinished, which raises the count
 * and, at the total, asks CheckLevelComplete. A failure starts a routine that resets the level
 * after a pause, while a hint resets it at once. The count changes through SetCount, which also
 * tells the view.
 */
#include "engine/core/Needed.hpp"
#include "engine/text/Text.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/foundation/glimmet/LocalizedViews.hpp"
#include "game/levels/framework/toolkit/CanvasCellController.hpp"
#include "game/minigames/zones/RopeZoneDrawWorld.hpp"

// How many ropes are left.
class RopeZoneUi : public Component {
 public:
  void PopulateView(int count) {
    _label->text = "x" + std::to_string(count);
    // Marks go on from the front as ropes are used: with 5 marks and 3 ropes left, marks 0 and 1
    // are on.
    for (int i = 0; i < _usedMarks.Count(); ++i) _usedMarks[i]->SetActive(i < _usedMarks.Count() - count);
  }

 private:
  Ref<TextGraphic> _label;
  List<Ref<SceneObject>> _usedMarks;  // one a rope

  COMPONENT(RopeZoneUi, Component)
};
FIELDS(RopeZoneUi, (_label, Needed()), _usedMarks)

// The last rope decides: all rabbits have to be fenced in, and no wolf.
class RopeZoneCellManager : public WorldToCanvasModule::CanvasCellController {
 public:
  Event<int> OnCountChanged;  // ropes that are left

  void OnLevelFinished() {
    SetCount(_currentMoveCount + 1);
    LogOf(*this).Info("move count = " + std::to_string(_currentMoveCount));
    if (_currentMoveCount < _totalMoveCount) return;
    // This is more than a question: it also blocks further drawing and starts the closing
    // animations, so it waits for the last rope.
    if (_ropeZoneDrawWorld->CheckLevelComplete()) {
      constexpr float EndPause = 1;
      Win(EndPause);
      return LogOf(*this).Info("Level Completed");
    }
    Failure();
    _currentResetRoutine = Start(ResetGameCo());
    LogOf(*this).Info("Level Failed");
  }

  void ResetGame() override {
    if (HasWon() || !_ropeZoneDrawWorld) return;
    // A reset by hand during the pause after a failure would otherwise be followed by the delayed
    // one, which would wipe the ropes drawn since.
    _currentResetRoutine.Stop();
    CanvasCellController::ResetGame();
    _ropeZoneDrawWorld->ResetLevel();
    SetCount(0);
  }

  void HintPressed(const std::string&) override {
    if (HasWon()) return;
    ResetGame();
    _ropeZoneDrawWorld->DrawHint();
  }

  // Called by levels whose riddle stands lower.
  void ReposQuestion() {
    constexpr float Height = -100;
    auto texts = object->Get<AutoLocalizedView>();
    if (!texts || texts->LocalizedTexts.empty()) return;
    auto text = texts->LocalizedTexts[0].Value->object;
    Vector3 place = text->LocalPosition();
    text->SetLocalPosition({place.x, Height, place.z});
  }

  void OnValidate() override {
    CanvasCellController::OnValidate();
    ExpectHintType(Core::HintType::RopeZone, "rope zone");
  }
  void OnStarted() override {
    CanvasCellController::OnStarted();
    _ropeZoneDrawWorld = worldController.As<RopeZoneDrawWorld>();
    _ropeZoneDrawWorld->OnMove.Add(this, &RopeZoneCellManager::OnLevelFinished);
    OnCountChanged.Add(_ropeZoneUi, &RopeZoneUi::PopulateView);
    // Comes after the view has subscribed, so that it shows the full number from the start.
    SetCount(0);
    LogOf(*this).Info("start");
  }
  // What was to follow the last rope does not go on while the level is hidden.
  void OnEnabled() override {
    CanvasCellController::OnEnabled();
    // A level hidden before its last rope keeps its ropes, and after a win ResetGame returns
    // without touching anything.
    if (_currentMoveCount > 0 && _currentMoveCount >= _totalMoveCount) ResetGame();
  }

 private:
  void SetCount(int moves) {
    _currentMoveCount = moves;
    OnCountChanged.Raise(_totalMoveCount - moves);
  }
  Routine ResetGameCo() {
    constexpr float Pause = 3;
    co_await Seconds{Pause};
    ResetGame();
  }

  int _totalMoveCount = 0, _currentMoveCount = 0;
  Ref<RopeZoneUi> _ropeZoneUi;
  Ref<RopeZoneDrawWorld> _ropeZoneDrawWorld;
  Handle _currentResetRoutine;

  COMPONENT(RopeZoneCellManager, CanvasCellController)
};
FIELDS(RopeZoneCellManager, _totalMoveCount, _ropeZoneUi, ReposQuestion)
