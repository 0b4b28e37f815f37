/*
 * Lets coloured pieces be dragged to targets of the same ColorID, with a step of the level for
 * each match. Beginning a drag slides the targets into view, and ending it looks for the nearest
 * unsolved one below the piece, which then solves, refuses or merely puts it down. A tap only
 * shows the targets for a moment. The targets go away again when no piece is held. OnValidate
 * collects pieces and targets, and OnCreated connects their events, so the lists have to be filled
 * by then.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/minigames/worlds/Feel.hpp"

// What is brought to the target of its colour.
class DraggableColorObject : public Component, public PointerTarget {
 public:
  int ColorID = 0;
  Ref<Drag> drag;
  Event<> tapped;

  void OnPointerClick(PointerEvent&) override {
    if (!drag->isDragging) tapped.Raise();
  }
  void OnValidate() override { drag = object->Get<Drag>(); }

  COMPONENT(DraggableColorObject, Component)
};
FIELDS(DraggableColorObject, ColorID, drag)

// It comes into view while something is dragged.
class DraggableColorTarget : public Component {
 public:
  int ColorID = 0;

  bool IsSolved() const { return _solved; }
  void Show() { Slide(_centerPosition); }
  void Hide() { Slide(_hiddenPosition); }
  // Hide has to come first, since Slide does nothing once _solved is set. For the same reason
  // later calls of Show leave the target away.
  void Solve() { Hide(), _solved = true; }
  // From where it comes to stand, even while it is on its way: a quick finger knows the place.
  Vector2 WayTo(const SceneObject& piece) const {
    // Adds how far the target still is from its centre. Unscaled, with the target at x 300 on its
    // way to 100, a piece at 100 is -200 from it, and -200 + 200 = 0 counts as exactly on it.
    return object->ToLocal(piece.WorldPosition()) + Vector3(object->anchoredPosition - _centerPosition);
  }
  // What only reaches into it is meant for it, too.
  bool IsBelow(const SceneObject& piece) const {
    // Only the height is widened by the piece: a target of 200 by 100 and a piece 60 high allow
    // 100 to either side, but 50 + 30 = 80 up or down.
    Vector2 way = WayTo(piece), room = object->Size() / 2 + Vector2{0, piece.Size().y / 2};
    return std::fabs(way.x) <= room.x && std::fabs(way.y) <= room.y;
  }

  void OnCreated() override { object->anchoredPosition = _hiddenPosition; }

 private:
  void Slide(Vector2 place) {
    constexpr float SlideTime = 0.25f;
    if (!_solved) Tweens::MoveAnchored(object, place, SlideTime);
  }

  Vector2 _centerPosition, _hiddenPosition;
  bool _solved = false;

  COMPONENT(DraggableColorTarget, Component)
};
FIELDS(DraggableColorTarget, ColorID, _centerPosition, _hiddenPosition)

// Beside the level's script: each thing that reaches its colour is a step.
class ColorMatchController : public Component {
 public:
  void OnValidate() override {
    _baseCellManager = object->Get<BaseCellManager>();
    _draggableColorObjects = object->GetAllDown<DraggableColorObject>(WithInactive);
    _draggableColorTargets = object->GetAllDown<DraggableColorTarget>(WithInactive);
  }
  void OnCreated() override {
    for (auto& piece : _draggableColorObjects) {
      piece->drag->begin.Add(this, [this, piece] { OnColorObjectDragStarted(piece); });
      piece->drag->end.Add(this, [this, piece] { OnColorObjectDragEnded(piece); });
      piece->tapped.Add(this, &ColorMatchController::GlanceAtTargets);
    }
  }
  // A drag that is cut off ends without a word.
  void OnDisabled() override { HideTargets(); }

 private:
  void OnColorObjectDragStarted(Ref<DraggableColorObject> piece) {
    piece->object->SetSiblingIndex(piece->object->Parent()->ChildCount());
    Feel::Lift(piece->object);
    for (auto& target : _draggableColorTargets) target->Show();
  }

  void OnColorObjectDragEnded(Ref<DraggableColorObject> piece) {
    auto target = TargetUnder(*piece);
    if (target && target->ColorID == piece->ColorID) {
      Solve(piece, target);
    } else {
      Feel::PutDown(piece->object);
      // Dropped beside the targets, a piece is put down without the sound and sign of a mistake.
      if (target) Refuse(piece);
    }
    HideUnneededTargets();
  }

  // A tap shows where things are to be brought.
  void GlanceAtTargets() {
    constexpr float Glance = 0.8f;
    for (auto& target : _draggableColorTargets) target->Show();
    // A drag may have begun during the glance, so the targets are hidden only if nothing is held
    // by then.
    LaterScaled(this, Glance, [this] { HideUnneededTargets(); });
  }
  void HideUnneededTargets() {
    // Solved pieces are destroyed but remain in the list, hence the test before the drag is read.
    bool isAnyHeld = std::any_of(_draggableColorObjects.begin(), _draggableColorObjects.end(),
                                 [](auto& other) { return other && other->drag->isDragging; });
    if (!isAnyHeld) HideTargets();
  }

  // The nearest, where two are below it.
  Ref<DraggableColorTarget> TargetUnder(const DraggableColorObject& piece) const {
    auto& thing = *piece.object;
    Ref<DraggableColorTarget> nearest;
    for (auto& target : _draggableColorTargets) {
      // A solved target is still sliding away for a moment and must not catch another piece.
      if (target->IsSolved() || !target->IsBelow(thing)) continue;
      if (!nearest || target->WayTo(thing).Length() < nearest->WayTo(thing).Length()) nearest = target;
    }
    return nearest;
  }

  void Refuse(Ref<DraggableColorObject> piece) {
    Transitions::PlaySound(_wrongClip);
    Feel::Refuse(piece->object);
  }

  // It leaves with its target.
  void Solve(Ref<DraggableColorObject> piece, Ref<DraggableColorTarget> target) {
    constexpr float WayIn = 0.12f, WayOut = 0.25f, UntilTheStep = 1, ScaleInside = 0.8f;
    Transitions::PlaySound(_rightClip);
    Feel::Vibrate(Feel::UIVibrationType::Light);
    Feel::Sparkle(*target->object);
    // The piece lives on for WayOut and must not be picked up again in that time.
    piece->drag->SetEnabled(false);
    // As a child of the target it is carried along when that slides out. Both take 0.25 seconds,
    // so it is destroyed about when the target is gone, well before the step after 1 second.
    piece->object->SetParent(target->object);
    Tweens::MoveLocal(piece->object, {}, WayIn);
    Tweens::Scale(piece->object, ScaleInside, WayIn);
    target->Solve();
    Destroy(piece->object, WayOut);
    _baseCellManager->DelayedNextStep(UntilTheStep);
  }

  void HideTargets() {
    for (auto& target : _draggableColorTargets) target->Hide();
  }

  Ref<BaseCellManager> _baseCellManager;
  List<Ref<DraggableColorObject>> _draggableColorObjects;
  List<Ref<DraggableColorTarget>> _draggableColorTargets;
  Ref<SoundClip> _rightClip, _wrongClip;

  COMPONENT(ColorMatchController, Component)
};
FIELDS(ColorMatchController, _baseCellManager, _draggableColorObjects, _draggableColorTargets, _rightClip, _wrongClip)
