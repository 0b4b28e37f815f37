/*
 * Runs a sliding puzzle that is won when as many shapes have left through the gate as there are
 * markers. OnCreated notes where each body stands and subscribes to the drag input and the gate.
 * Grabbing lifts a shape and letting go snaps it to the grid; one that the gate has thrown out is
 * counted in OnExitCompleted, which ends the level with the last. The places in homes serve both
 * the grid and the reset, so they must be noted before anything moves.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/framework/kinds/GameCellManager.hpp"
#include "game/minigames/reverseblocks/ExitGateBehaviour.hpp"
#include "game/minigames/worlds/Feel.hpp"

using Core::Utility::PrefsExt::GetBool, Core::Utility::PrefsExt::SetBool;

// On each shape that has to leave.
class ShapePointMarker : public Component {
  COMPONENT(ShapePointMarker, Component)
};
FIELDS(ShapePointMarker)

// A yard with one gate. The big ones are in the way of the small ones.
class ReverseBlockLevelExitSuccess : public GameCellManager {
 public:
  void ResetGame() override {
    if (HasWon()) return;
    GameCellManager::ResetGame();
    _countedExitIds.clear();
    // Comes before the shapes are put back, so that no routine of the gate goes on pushing one
    // that stands at home again.
    _exitGateBehaviour->Reset();
    for (auto& one : _free) one->SetActive(false);
    for (auto& [shape, place] : homes) {
      _input->Release(shape);
      shape->Get<Body2D>()->type = BodyType::Kinematic;
      // Release may just have started the snap in OnReleased; left alive, it would carry the shape
      // away from home.
      Tweens::KillAll(shape);
      shape->anchoredPosition = place;
      shape->SetActive(true);
    }
  }

  void OnValidate() override {
    GameCellManager::OnValidate();
    _hintType = Core::HintType::ReverseBlock;
  }

  void OnCreated() override {
    GameCellManager::OnCreated();
    _exitGateBehaviour = object->GetDown<ExitGateBehaviour>(WithInactive);
    _input = object->GetDown<PuzzleUIDragInput>(WithInactive);
    // The gate goes by the tag of a cell, the win by this number of markers, so both have to be
    // set on the same shapes.
    _totalExitCount = object->GetAllDown<ShapePointMarker>(WithInactive).Count();
    for (auto& body : _input->object->GetAllDown<Body2D>(WithInactive))
      homes.push_back({body->object, body->object->anchoredPosition});
    _exitGateBehaviour->Caught.Add(this, &ReverseBlockLevelExitSuccess::OnCaught);
    _exitGateBehaviour->Exited.Add(this, &ReverseBlockLevelExitSuccess::OnExitCompleted);
    _input->Grabbed.Add(this, &ReverseBlockLevelExitSuccess::OnGrabbed);
    _input->Released.Add(this, &ReverseBlockLevelExitSuccess::OnReleased);
    if (_tutorial) _tutorial->SetActive(!IsTutorialShowed());
  }

  // What was on its way out begins anew.
  void OnDisabled() override {
    GameCellManager::OnDisabled();
    ResetGame();
  }

 private:
  // The saved flag is found by exactly this text. With another spelling, whoever has already won
  // would be shown the tutorial again.
  static constexpr const char* PrefsKey = "ReverseBlockTutorilaIsShowed";
  static bool IsTutorialShowed() { return GetBool(PrefsKey); }

  void OnGrabbed(Ref<SceneObject> shape) {
    // Stops a snap that is still running, which would pull the shape away from the finger.
    Tweens::KillAll(shape);
    if (_tutorial) _tutorial->SetActive(false);
    Lift(shape, true);
    Transitions::PlaySound(_liftSound);
    Feel::Vibrate(Feel::UIVibrationType::Selection);
  }

  // Only what is seen of it: its cells still have to fit between the others.
  static void Lift(const Ref<SceneObject>& shape, bool on) {
    constexpr float Growth = 1.05f, Time = 0.1f;
    Tweens::Scale(shape->Child(0), on ? Growth : 1, Time);
    if (on) shape->SetSiblingIndex(shape->Parent()->ChildCount());
  }

  // Into the cells that it covers most.
  void OnReleased(Ref<SceneObject> shape) {
    Lift(shape, false);
    constexpr float CellSize = 100, Time = 0.1f;
    for (auto& [other, home] : homes) {
      if (other != shape) continue;
      // Counted from the shape's own home, so the origin of the yard doesn't matter. Home at (150,
      // 250) and let go at (370, 240) make 2.2 and -0.1 cells, rounded to 2 and 0: it slides to
      // (350, 250).
      Vector2 way = (shape->anchoredPosition - home) / CellSize;
      Tweens::MoveAnchored(shape, home + Vector2{std::round(way.x), std::round(way.y)} * CellSize, Time);
    }
    Transitions::PlaySound(_dropSound);
  }

  void OnCaught(Ref<SceneObject>) { Transitions::PlaySound(_exitSound); }

  void OnExitCompleted(Ref<SceneObject> exitObject) {
    if (HasWon() || _countedExitIds.Contains(exitObject->Serial())) return;
    // Read before the serial is added, so the first exit shows _free[0]. If there are fewer
    // pictures than exits, the later exits show none.
    if (int count = _countedExitIds.Count(); count < _free.Count()) _free[count]->SetActive(true);
    _countedExitIds.Add(exitObject->Serial());
    if (_countedExitIds.Count() != _totalExitCount) return;
    constexpr float Scene = 0.8f, Interval = 0.08f;
    SetBool(PrefsKey, true);
    WinAtOnce(Scene);
    Start(JumpInTurn(AnimalsLeft(), Interval));
  }

  // Bales of hay stay where they are.
  List<Ref<SceneObject>> AnimalsLeft() const {
    List<Ref<SceneObject>> animals;
    for (auto& [shape, place] : homes)
      if (auto picture = shape->Child("Picture"); picture && shape->IsActive()) animals.Add(picture);
    return animals;
  }

  Ref<SceneObject> _tutorial;
  List<Ref<SceneObject>> _free;  // one after another they are seen again outside
  Ref<SoundClip> _liftSound, _dropSound, _exitSound;
  Ref<ExitGateBehaviour> _exitGateBehaviour;
  Ref<PuzzleUIDragInput> _input;
  int _totalExitCount = 0;
  List<int64_t> _countedExitIds;
  std::vector<std::pair<Ref<SceneObject>, Vector2>> homes;

  COMPONENT(ReverseBlockLevelExitSuccess, GameCellManager)
};
FIELDS(ReverseBlockLevelExitSuccess, _tutorial, _free, _liftSound, _dropSound, _exitSound)
