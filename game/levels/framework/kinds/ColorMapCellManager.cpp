/*
 * Lets the player colour a map with boxes of colour, by dragging or by tapping, and takes the next
 * step once each area has a colour and none clashes. Both kinds of input end in OnBoxDrop, which
 * finds the area, hands it to CheckArea and sends the box home. What counts is _currentColoring,
 * which runs parallel to _areas; the copies that grow in the areas are only what is seen. Fail and
 * ShowHint are routines that switch the lock on while they run, and a drop during that time
 * colours nothing.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/data/Random.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"

using Core::UI::GameScreenController;

struct ColorBoxInfo {
  Ref<Image> image;
  Ref<Collider> collider;
  Ref<Drag> boxDrag, potDrag;  // whoever pulls the pot pulls the colour out of it
  Color color;
  Vector2 initialPosition;
};
RECORD(ColorBoxInfo, image, collider, boxDrag, potDrag, color, initialPosition)

struct AreaInfo {
  Ref<Image> image;
  Ref<Collider> collider;  // tagged "Target"
  // IsClash reads only the list of the area coloured last. If area 0 named 1 but 1 did not name 0,
  // colouring 1 after 0 would let the clash through.
  List<int> neighbors;     // written on both sides
  Ref<SceneObject> child;  // the colour that grows in it
  Handle currentHandle;    // of its growing
};
RECORD(AreaInfo, image, collider, neighbors)

// Boxes of colour are dragged onto the areas of a map; no two neighbours may be alike.
class ColorMapCellManager : public BaseCellManager {
 public:
  void OnBoxDrop1() { OnBoxDrop(0); }
  void OnBoxDrop2() { OnBoxDrop(1); }
  void OnBoxDrop3() { OnBoxDrop(2); }
  void OnBoxDrop4() { OnBoxDrop(3); }
  // Who taps a colour means the areas that are tapped next.
  void ChooseBox(int index) { _chosenBox = index; }
  void TapArea();
  void HintPressed() {
    // An earlier hint has to stop first, or its end would wipe the new one and open the lock too
    // soon.
    _hintHandle.Stop();
    GameScreenController::RunningHint = _hintHandle = Start(ShowHint());
  }
  void ResetGame() override { ResetEverything(); }

  void OnValidate() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static constexpr int None = -1;
  static constexpr float FullScale = 50;  // of a colour that fills its area

  void OnBoxDrop(int index);
  int FindArea(const ColorBoxInfo& box) const;
  void CheckArea(int areaIndex, int colorIndex);
  void ColorArea(int areaIndex, int colorIndex);
  void EmptyArea(AreaInfo& area);
  void ResetEverything();
  bool IsClash(int areaIndex) const;
  Routine Grow(Ref<SceneObject> blob);
  Routine Fail();
  Routine ShowHint();
  void Lock(bool on) {
    if (_lock) _lock->SetActive(on);
  }

  List<ColorBoxInfo> _boxes;
  List<AreaInfo> _areas;
  List<int> _hint;  // a right colouring
  // That it is active is also the sign of a running staging, which OnBoxDrop and OnEnabled ask
  // for.
  Ref<SceneObject> _lock;
  List<int> _currentColoring;  // the box of each area
  int _chosenBox = None;
  Ref<Transition> _noneChosen;  // answers whoever taps an area first
  Handle _hintHandle;

  COMPONENT(ColorMapCellManager, BaseCellManager)
};
FIELDS(ColorMapCellManager, _boxes, _areas, _hint, _lock, _noneChosen, OnBoxDrop1, OnBoxDrop2, OnBoxDrop3, OnBoxDrop4,
       ChooseBox, TapArea, HintPressed)

void ColorMapCellManager::OnValidate() {
  BaseCellManager::OnValidate();
  for (auto& area : _areas)
    if (!area.collider && area.image) area.collider = area.image->object->Get<Collider>();
  for (auto& box : _boxes) {
    if (!box.image) continue;
    auto& object = box.image->object;
    box.image->color = box.color;
    if (!box.collider) box.collider = object->Get<Collider>();
    if (!box.boxDrag) box.boxDrag = object->Get<Drag>();
    // Taken anew at each validation, unlike the collider and the drag, which are only filled in
    // where they are empty.
    box.initialPosition = object->LocalPosition();
  }
}

void ColorMapCellManager::OnCreated() {
  OnLocalizationChanged();
  _currentColoring.assign(_areas.size(), None);
  for (auto& box : _boxes)
    if (box.potDrag)
      box.potDrag->begin.Add(this, [colour = box.image->object, pot = box.potDrag->object] {
        // A flight home that is still under way would go on pulling the colour away from the pot.
        Tweens::KillAll(colour);
        // Local positions are copied, so the colour and its pot need parents with the same frame.
        colour->SetLocalPosition(pot->LocalPosition());
      });
}

// A staging ends when the level is hidden, but no lock may stay.
void ColorMapCellManager::OnEnabled() {
  BaseCellManager::OnEnabled();
  if (_lock && _lock->IsActive()) ResetEverything(), Lock(false);
  GameScreenController::OnCustomHint.Add(this, &ColorMapCellManager::HintPressed);
}

void ColorMapCellManager::OnDisabled() {
  BaseCellManager::OnDisabled();
  GameScreenController::OnCustomHint.Remove(this, &ColorMapCellManager::HintPressed);
}

void ColorMapCellManager::OnBoxDrop(int index) {
  constexpr float WayHome = 0.5f;
  if (index >= _boxes.Count()) return LogOf(object).Error("There is no such box of colour");
  auto& box = _boxes[index];
  _chosenBox = None;
  // What another finger still held colours neither a map that is being cleared nor the finished one.
  bool isOver = stepSize == questionStepSize || (_lock && _lock->IsActive());
  // This comes before the flight home, because ColorArea lets the colour grow from where the box
  // lies now.
  if (int area = FindArea(box); area != None && !isOver) CheckArea(area, index);
  // The box cannot be grabbed in flight; the end of the tween gives the drag back.
  box.boxDrag->SetEnabled(false);
  Tweens::MoveLocal(box.image->object, box.initialPosition, WayHome)
      ->SetEase(Ease::Linear)
      ->OnComplete([drag = box.boxDrag] { drag->SetEnabled(true); });
}

// The colour jumps there, as if it had been dropped.
void ColorMapCellManager::TapArea() {
  int chosen = _chosenBox;
  if (chosen == None) return Transitions::BeginOnly(_noneChosen);
  auto& colour = *_boxes[chosen].image->object;
  Vector3 place;
  if (!ScreenToWorld(colour, Pointer::position, place)) return;
  colour.SetWorldPosition(place);
  OnBoxDrop(chosen);
  // OnBoxDrop has cleared the choice. Setting it again lets one chosen colour fill several areas,
  // tap after tap.
  _chosenBox = chosen;
}

// Returns the index of the area under the box, or None. A collider that is really touched wins,
// the first hit that is both tagged as a target and known to _areas; only without one is
// PlaceBeside asked.
int ColorMapCellManager::FindArea(const ColorBoxInfo& box) const {
  auto hits = PhysicsSpace2D::Of(box.collider->object)->OverlapCollider(box.collider);
  if (!hits.empty()) LogOf(*this).DebugFormat("Found collisions: {0}", hits.Count());
  for (auto& hit : hits) LogOf(*this).Debug("Collided with: " + hit->object->name);
  for (auto& hit : hits)
    for (int i = 0; i < _areas.Count(); ++i)
      if (hit->object->tag == Core::Tag::Target && _areas[i].collider == hit) return i;
  // It keeps the order of _areas, so an index found in it is the index of the area.
  List<Ref<Collider>> areas;
  for (auto& area : _areas) areas.push_back(area.collider);
  auto beside = PlaceBeside(*box.collider, box.initialPosition, areas);
  return beside ? areas.IndexOf(beside) : None;
}

void ColorMapCellManager::CheckArea(int areaIndex, int colorIndex) {
  // Without this, dropping the same colour again would start its growth anew and check the map
  // once more.
  if (_currentColoring[areaIndex] == colorIndex) return LogOf(*this).DebugFormat("Same color {0}", colorIndex);
  LogOf(*this).DebugFormat("Coloring to {0}", colorIndex);
  _currentColoring[areaIndex] = colorIndex;
  ColorArea(areaIndex, colorIndex);
  if (IsClash(areaIndex)) GameScreenController::RunningHint = Start(Fail());  // nobody pays for one that is wiped away
  else if (!_currentColoring.Contains(None)) NextStep();
}

// Compares one area with its neighbours only. With the colouring {2, None, 0, 2} and neighbours
// {1, 3}, area 0 clashes with area 3. An uncoloured neighbour cannot match, as the area itself has
// just got a colour, and indices outside the map are skipped.
bool ColorMapCellManager::IsClash(int areaIndex) const {
  auto& neighbors = _areas[areaIndex].neighbors;
  return std::any_of(neighbors.begin(), neighbors.end(), [&](int other) {
    return other >= 0 && other < _areas.Count() && _currentColoring[other] == _currentColoring[areaIndex];
  });
}

// The colour spreads from where the box was dropped.
void ColorMapCellManager::ColorArea(int areaIndex, int colorIndex) {
  auto& area = _areas[areaIndex];
  auto& box = *_boxes[colorIndex].image->object;
  EmptyArea(area);
  area.child = CopyAt(&box, area.image->object, box.WorldPosition());
  Freeze(area.child);
  // The copy lies over the area and must not catch the taps meant for it.
  area.child->Get<Image>()->takesTouches = false;
  area.currentHandle = Start(Grow(area.child));
}

void ColorMapCellManager::EmptyArea(AreaInfo& area) {
  // The growth is stopped before its blob is destroyed, so that it does not go on scaling it.
  area.currentHandle.Stop();
  if (area.child) Destroy(area.child);
}

// Scales evenly with time: after half a second t / GrowingTime is 0.5 and the scale 25. It ends
// early when the blob is gone.
Routine ColorMapCellManager::Grow(Ref<SceneObject> blob) {
  constexpr float GrowingTime = 1;
  for (float t = 0; t < GrowingTime && blob; t += Time::dt) {
    float scale = t / GrowingTime * FullScale;
    blob->localScale = {scale, scale, 0};
    co_await NextFrame{};
  }
}

// The clash stays visible for half a second before the failure and for another half after it, then
// the whole map is emptied, not just the last area.
Routine ColorMapCellManager::Fail() {
  constexpr float Pause = 0.5f;
  Lock(true);
  co_await Seconds{Pause};
  Failure();
  co_await Seconds{Pause};
  ResetEverything();
  Lock(false);
}

void ColorMapCellManager::ResetEverything() {
  for (auto& area : _areas) EmptyArea(area);
  _currentColoring.assign(_areas.size(), None);
}

// It wipes what the player has coloured.
Routine ColorMapCellManager::ShowHint() {
  constexpr float ShownTime = 1;
  if (_boxes.empty()) co_return;
  Lock(true);
  ResetEverything();
  // A random shift varies the colours from hint to hint. With four boxes and first = 3, the
  // entries 0, 1, 2 become boxes 3, 0, 1. Since all entries shift alike, different ones below the
  // number of boxes stay different.
  int first = Random::Below(_boxes.Count());
  for (int i = 0; i < std::min(_hint.Count(), _areas.Count()); ++i) {
    ColorArea(i, (first + _hint[i]) % _boxes.Count());
    // ColorArea has started the growth; it is stopped so that the full size and the middle of the
    // area set below last.
    _areas[i].currentHandle.Stop();
    _areas[i].child->SetWorldPosition(_areas[i].image->object->WorldPosition());
    _areas[i].child->localScale = {FullScale, FullScale, 0};
  }
  co_await Seconds{ShownTime};
  // The hint never wrote to _currentColoring, so it cannot complete the level; the player begins
  // again with an empty map.
  ResetEverything();
  Lock(false);
}
