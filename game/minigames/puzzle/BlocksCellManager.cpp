#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/minigames/puzzle/PuzzleUIDragInput.hpp"
#include "game/minigames/worlds/Feel.hpp"

// A frame that is to be filled with shapes. Beside it they lie smaller and grow to its measure in the hand. One that
// fits snaps in; one that lies over the rim or over another flies back to where it was at first.
class BlocksCellManager : public BaseCellManager {
 public:
  void ResetGame() override {
    if (stepSize == questionStepSize) return;
    _held = nullptr;  // taken out of the hand, it isn't put down
    for (auto& [shape, place] : _homes) FlyHome(shape, place);
  }
  void OnCreated() override;
  void OnFrame() override;

 private:
  static constexpr float FlightTime = 0.12f;

  void FlyTo(const Ref<SceneObject>& shape, Vector2 place);
  void FlyHome(const Ref<SceneObject>& shape, Vector2 place);
  void OnGrabbed(Ref<SceneObject> shape);
  void OnReleased(Ref<SceneObject> shape);
  // Columns and rows, counted from the lower left, in parts.
  Vector2 PlaceInFrame(const SceneObject& cell) const;
  bool IsInFrame(Vector2 place) const;
  List<Vector2> CellsInFrame(const SceneObject& shape) const;
  // None if it lies over the rim or over another.
  List<Vector2> CellsWhereItFits(const SceneObject& shape) const;

  Ref<PuzzleUIDragInput> _input;
  Ref<SceneObject> _frame;  // as large as its holes, which are its children
  Ref<SceneObject> _held;
  float _scaleBeside = 1;
  Ref<SoundClip> _liftClip, _fitClip, _wrongClip;
  List<std::pair<Ref<SceneObject>, Vector2>> _homes;

  COMPONENT(BlocksCellManager, BaseCellManager)
};
FIELDS(BlocksCellManager, (_input, Needed()), (_frame, Needed()), _scaleBeside, _liftClip, _fitClip, _wrongClip)

namespace {

constexpr float CellSize = 100;

Vector2 Whole(Vector2 place) { return {std::round(place.x), std::round(place.y)}; }

}  // namespace

void BlocksCellManager::OnCreated() {
  BaseCellManager::OnCreated();
  for (auto& shape : _input->Shapes()) {
    _homes.push_back({shape, shape->LocalPosition()});
    shape->localScale = Vector3{_scaleBeside, _scaleBeside, 1};
  }
  _input->Grabbed.Add(this, &BlocksCellManager::OnGrabbed);
  _input->Released.Add(this, &BlocksCellManager::OnReleased);
}

void BlocksCellManager::FlyTo(const Ref<SceneObject>& shape, Vector2 place) {
  _input->Release(shape);
  Tweens::KillAll(shape);
  Tweens::MoveLocal(shape, place, FlightTime);
}

void BlocksCellManager::FlyHome(const Ref<SceneObject>& shape, Vector2 place) {
  FlyTo(shape, place);
  Feel::PutDown(shape, _scaleBeside);
}

void BlocksCellManager::OnGrabbed(Ref<SceneObject> shape) {
  constexpr float GrowTime = 0.1f;
  Tweens::KillAll(shape);
  Tweens::Scale(shape, 1, GrowTime);
  _held = shape;
  Feel::Vibrate(Feel::UIVibrationType::Selection);
  shape->SetSiblingIndex(shape->Parent()->ChildCount());
  Transitions::PlaySound(_liftClip);
}

Vector2 BlocksCellManager::PlaceInFrame(const SceneObject& cell) const {
  Vector2 corner = _frame->ToLocal(cell.WorldPosition()) + Vector3(_frame->Size() / 2);
  return corner / CellSize - Vector2{0.5f, 0.5f};
}

bool BlocksCellManager::IsInFrame(Vector2 place) const {
  Vector2 count = _frame->Size() / CellSize;
  return place.x >= 0 && place.y >= 0 && place.x < count.x && place.y < count.y;
}

List<Vector2> BlocksCellManager::CellsInFrame(const SceneObject& shape) const {
  List<Vector2> cells;
  for (auto& cell : shape.GetAllDown<BoxCollider>())
    if (Vector2 place = Whole(PlaceInFrame(*cell->object)); IsInFrame(place)) cells.push_back(place);
  return cells;
}

List<Vector2> BlocksCellManager::CellsWhereItFits(const SceneObject& shape) const {
  auto cells = CellsInFrame(shape);
  if (cells.Count() < shape.GetAllDown<BoxCollider>().Count()) return {};
  for (auto& [other, home] : _homes)
    if (other.Get() != &shape)
      for (auto cell : CellsInFrame(*other))
        if (cells.Contains(cell)) return {};
  return cells;
}

// The holes that the shape in the hand would fill are lit.
void BlocksCellManager::OnFrame() {
  constexpr Color Lit{0.72f, 1, 0.6f, 1};
  auto cells = _held ? CellsWhereItFits(*_held) : List<Vector2>();
  for (auto hole : _frame->Children())
    hole->Get<Image>()->color = cells.Contains(Whole(PlaceInFrame(*hole))) ? Lit : Color{1, 1, 1, 1};
}

void BlocksCellManager::OnReleased(Ref<SceneObject> shape) {
  if (!std::exchange(_held, nullptr)) return;
  Tweens::KillAll(shape);
  shape->localScale = {1, 1, 1};
  if (CellsInFrame(*shape).empty()) {  // beside the frame it may lie anywhere
    Transitions::PlaySound(_liftClip);
    return Feel::PutDown(shape, _scaleBeside);
  }
  if (CellsWhereItFits(*shape).empty()) {
    Transitions::PlaySound(_wrongClip);
    for (auto& [other, home] : _homes)
      if (other == shape) FlyHome(shape, home);
    return Feel::Vibrate(Feel::UIVibrationType::Rigid);
  }
  Vector2 place = PlaceInFrame(*shape->GetDown<BoxCollider>()->object), away = Whole(place) - place;
  FlyTo(shape, Vector2(shape->LocalPosition()) + away * CellSize);
  Transitions::PlaySound(_fitClip);
  Feel::Vibrate(Feel::UIVibrationType::Light);
  Feel::Sparkle(*shape);
  int filled = 0;
  for (auto& [other, home] : _homes) filled += CellsInFrame(*other).Count();
  if (filled == _frame->ChildCount()) NextStep();
}
