#include "engine/animation/Transition.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/touch/Gestures.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

// What proves an answer: something that is tapped, moved aside, brought somewhere, or pinched larger.
struct DetectiveClue {
  Ref<SceneObject> moved;       // counts when it is so far from its place; none: a tap calls FindClue
  Ref<SceneObject> under;       // or when it lies on this
  float distance = 0;           // 0: half the height of what it must lie on
  float largerThan = 0;         // or when it is scaled to more
  bool afterPrevious = false;   // only once the clue before it is found
  bool isOptional = false;      // not needed for an answer
  Ref<SceneObject> transition;  // what is then seen
};
RECORD(DetectiveClue, moved, under, distance, largerThan, afterPrevious, isOptional, transition)

// Somebody did it, but an answer counts only for who has found the clues.
class DetectiveCellManager : public BaseCellManager {
 public:
  void FindClue(int index) {
    if (index < 0 || index >= clues.Count() || found[index]) return;
    auto& clue = clues[index];
    if (clue.afterPrevious && index > 0 && !found[index - 1]) return;
    found[index] = true;
    Transitions::BeginSet(clue.transition);
    if (IsProven()) Transitions::BeginSet(proofTransitions);
  }
  void OnOptionButtonClick(int index) {
    if (isFinalized) return;
    if (!IsProven()) return DisplayShowYourProofText();
    if (index != rightOption) return EndWithFailure();
    isFinalized = true;
    Transitions::BeginSet(finalTransitions);
    EndWithSuccess(finalTransitionTime);
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    found.assign(clues.size(), false);
    for (auto& clue : clues) places.Add(clue.moved ? clue.moved->LocalPosition() : Vector3());
  }
  void OnFrame() override {
    for (int i = 0; i < clues.Count(); ++i)
      if (clues[i].moved && !found[i] && IsMoved(i)) {
        auto drag = clues[i].under ? clues[i].moved->Get<Drag>() : nullptr;
        if (drag) drag->SetEnabled(false);
        if (auto pinch = clues[i].moved->Get<PinchGesture>()) Destroy(pinch);
        FindClue(i);
      }
  }

 private:
  bool IsProven() const {
    for (int i = 0; i < clues.Count(); ++i)
      if (!found[i] && !clues[i].isOptional) return false;
    return true;
  }
  bool IsMoved(int index) const {
    auto& clue = clues[index];
    if (clue.largerThan > 0) return clue.moved->localScale.x > clue.largerThan;
    Vector2 place = clue.moved->LocalPosition();
    if (!clue.under) return (place - Vector2(places[index])).Length() > clue.distance;
    float radius = clue.distance > 0 ? clue.distance : clue.under->Size().y / 2;
    return (place - Vector2(clue.under->LocalPosition())).Length() <= radius;
  }

  List<DetectiveClue> clues;
  int rightOption = 0;
  Ref<SceneObject> proofTransitions;  // begin once all is proven
  Ref<SceneObject> finalTransitions;
  float finalTransitionTime = 1.5f;
  List<bool> found;
  List<Vector3> places;  // where each moved thing was at first
  bool isFinalized = false;

  COMPONENT(DetectiveCellManager, BaseCellManager)
};
FIELDS(DetectiveCellManager, clues, rightOption, proofTransitions, finalTransitions, finalTransitionTime, FindClue,
       OnOptionButtonClick)
