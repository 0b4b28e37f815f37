#include <limits>

#include "engine/animation/Transition.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/touch/Gestures.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"
#include "game/levels/framework/toolkit/FoundClues.hpp"

// What proves an answer: something that is tapped, moved aside, brought somewhere, pinched larger, or turned.
struct DetectiveClue {
  Ref<SceneObject> moved;       // counts when it is so far from its place; none: a tap calls FindClue
  Ref<SceneObject> under;       // or when it lies on this
  float distance = 0;           // 0: half the height of what it must lie on
  float largerThan = 0;         // or when it is scaled to more
  float turnedTo = 0;           // or when it is turned to this angle
  bool afterPrevious = false;   // only once the clue before it is found
  bool isOptional = false;      // not needed for an answer
  bool whenLetGo = false;       // not while it is only carried past
  Ref<SceneObject> transition;  // what is then seen
};
RECORD(DetectiveClue, moved, under, distance, largerThan, turnedTo, afterPrevious, isOptional, whenLetGo, transition)

// The wrong place for a thing: what is brought there fails the level, unless it is forgiven, and flies home. The same
// mistake twice running fails it only once.
struct DetectiveMistake {
  Ref<SceneObject> moved, under;
  float distance = 0;           // as a clue has it
  bool isForgiven = false;      // it is only answered, and only when it is let go there
  Ref<SceneObject> transition;  // what is then seen
};
RECORD(DetectiveMistake, moved, under, distance, isForgiven, transition)

// Somebody did it, but an answer counts only for who has found the clues. Where nothing is asked, things only have to
// be brought where they belong: there the level answers itself.
class DetectiveCellManager : public BaseCellManager {
 public:
  void FindClue(int index) {
    if (index < 0 || index >= clues.Count() || isFinalized) return;
    if (IsPutAway(index)) return BeginWithSound({clues[index].transition}, "PlaceRight");
    if (!MayFind(index)) return;
    found[index] = true;
    if (answersAfter <= 0) Tick(index);
    BeginWithSound({clues[index].transition}, "PlaceRight");
    if (!IsProven()) return;
    Transitions::BeginSet(proofTransitions);
    if (answersAfter <= 0) return;
    AnnounceSuccess();
    LaterScaled(this, answersAfter, [this] { OnOptionButtonClick(rightOption); });
  }
  void OnOptionButtonClick(int index) {
    if (isFinalized) return;
    if (!IsProven() && index == rightOption) Transitions::BeginSet(earlyTransitions);
    if (!IsProven()) return DisplayShowYourProofText();
    if (index != rightOption) return EndWithFailure();
    isFinalized = true;
    Transitions::BeginSet(finalTransitions);
    EndWithSuccess(finalTransitionTime);
  }
  // Somebody who only reminds of the clues.
  void ShowClueText() {
    if (!IsProven()) DisplayShowYourProofText();
  }
  // The answer is a number that is typed: a wrong one is a guess and fails at once.
  void NextStepWithValues(const List<std::string>& values) override {
    int number;
    if (isFinalized || !TryGetInputValue(number, values)) return;
    if (number != rightOption && !isProofAskedFirst) return EndWithFailure();
    OnOptionButtonClick(number);
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    found.assign(clues.size(), false);
    leftToTurn.assign(clues.size(), 0);
    for (auto& clue : clues) {
      places.Add(clue.moved ? clue.moved->LocalPosition() : Vector3());
      if (clue.under) ReturnInVain(clue.moved);
    }
    for (auto& mistake : mistakes) ReturnInVain(mistake.moved);
  }
  void OnFrame() override {
    for (int i = 0; i < clues.Count(); ++i)
      if (clues[i].moved && MayFind(i) && IsMoved(i)) {
        FindClue(i);
        Settle(i);
      }
    for (auto& mistake : mistakes) {
      auto drag = mistake.moved->Get<Drag>();
      if (!drag->isDragging || mistake.isForgiven || HasGotItsOwn(mistake.under) || WayTo(mistake) > 0) continue;
      drag->EndDrag();
      Transitions::BeginSet(mistake.transition);
      if (std::exchange(loose[mistake.moved].lastTried, mistake.under) != mistake.under) EndWithFailure();
    }
  }

 private:
  struct Loose {
    Vector2 home;                // where it was lifted
    Ref<Tween> flight;           // back there
    Ref<SceneObject> lastTried;  // the place of its last mistake
  };

  bool IsProven() const {
    for (int i = 0; i < clues.Count(); ++i)
      if (!found[i] && !clues[i].isOptional) return false;
    return true;
  }
  void Tick(int index) {
    int known = 0, count = 0;
    for (int i = 0; i < clues.Count(); ++i)
      if (!clues[i].isOptional) ++count, known += found[i];
    if (!clues[index].isOptional) TickClue(this, "FindClue", index, known, count);
  }
  // What was found may be looked at again once its panel is closed.
  bool IsPutAway(int index) const {
    auto& clue = clues[index];
    if (!found[index] || clue.moved || !clue.transition) return false;
    for (auto& staging : clue.transition->GetAllDown<Transition>())
      for (auto& step : staging->steps)
        if (step.kind == StepKind::Activate && step.target && !step.target->IsActive() && step.target->Get<Button>())
          return true;
    return false;
  }
  bool MayFind(int index) const {
    return !found[index] && (!clues[index].afterPrevious || index == 0 || found[index - 1]);
  }
  bool IsMoved(int index) {
    auto& clue = clues[index];
    if (clue.turnedTo != 0) return IsTurned(index);
    if (clue.largerThan > 0) return clue.moved->localScale.x > clue.largerThan;
    if (!clue.under) return (Vector2(clue.moved->LocalPosition()) - Vector2(places[index])).Length() > clue.distance;
    return !clue.whenLetGo && WayTo(clue) <= 0;
  }
  // A quick finger turns it past the angle from one frame to the next.
  bool IsTurned(int index) {
    constexpr float Near = 10, LargestTurn = 90;
    TurnTheRest(clues[index].moved, clues[index].turnedTo);
    float left = std::remainder(clues[index].turnedTo - clues[index].moved->LocalAngles().z, 360.0f);
    float before = std::exchange(leftToTurn[index], left);
    return std::fabs(left) < Near || (left * before < 0 && std::fabs(left - before) < LargestTurn);
  }
  // From the middle of what is moved to the place's reach; 0 or less within that.
  template <class T>
  float WayTo(const T& place) const {
    if (!place.under->IsActiveInHierarchy()) return std::numeric_limits<float>::max();
    float reach = place.distance > 0 ? place.distance : place.under->Size().y / 2;
    return (MiddleOf(*place.moved) - MiddleOf(*place.under)).Length() - reach;
  }
  // What has to be brought somewhere goes back when it is let go elsewhere.
  void ReturnInVain(Ref<SceneObject> thing) {
    auto drag = thing->Get<Drag>();
    if (!drag || loose.Has(thing)) return;
    loose[thing].home = thing->anchoredPosition;
    drag->begin.Add(this, [this, thing] { OnLifted(thing); });
    drag->end.Add(this, [this, thing] { OnLetGo(thing); });
  }
  void OnLifted(Ref<SceneObject> thing) {
    auto& [home, flight, lastTried] = loose[thing];
    if (flight && flight->IsPlaying()) flight->Kill();
    else home = thing->anchoredPosition;
  }
  void OnLetGo(Ref<SceneObject> thing) {
    bool isRefused = false;
    float nearest = std::min(InnerHalf(*thing), (thing->anchoredPosition - loose[thing].home).Length());
    for (auto& mistake : mistakes) {
      if (mistake.moved != thing || IsWanted(thing, mistake.under)) continue;
      float way = WayTo(mistake);
      nearest = std::min(nearest, way);
      if (!mistake.isForgiven || way > 0) continue;
      isRefused = true;
      Transitions::BeginSet(mistake.transition);
    }
    for (int i = 0; i < clues.Count(); ++i)  // where it lies already
      if (clues[i].moved == thing && clues[i].under && !MayFind(i)) nearest = std::min(nearest, WayTo(clues[i]));
    for (int i = 0; i < clues.Count(); ++i)
      if (clues[i].moved == thing && clues[i].under && MayFind(i) && WayTo(clues[i]) < nearest) {
        FindClue(i);
        return Settle(i);
      }
    auto& [home, flight, lastTried] = loose[thing];
    if (isRefused || !IsTooEarly(thing)) flight = FlyHome(thing, home);
  }
  bool HasGotItsOwn(const Ref<SceneObject>& place) const {
    for (int i = 0; i < clues.Count(); ++i)
      if (found[i] && clues[i].under == place) return true;
    return false;
  }
  // What was a mistake there no longer is one.
  bool IsWanted(const Ref<SceneObject>& thing, const Ref<SceneObject>& place) const {
    for (int i = 0; i < clues.Count(); ++i)
      if (clues[i].moved == thing && clues[i].under == place && MayFind(i)) return true;
    return false;
  }
  // It waits where it belongs.
  bool IsTooEarly(Ref<SceneObject> thing) const {
    return std::any_of(clues.begin(), clues.end(),
                       [&](auto& clue) { return clue.moved == thing && clue.under && WayTo(clue) <= 0; });
  }
  Vector2 MiddleOf(const SceneObject& thing) const {
    return object->ToLocal(thing.ToWorld(thing.LocalCorner() + thing.Size() / 2));
  }
  // It stays where and as large as it is, unless it is needed for another clue. What was only moved aside may go on.
  void Settle(int index) {
    auto& clue = clues[index];
    Tweens::KillAll(clue.moved);
    if (auto pinch = clue.moved->Get<PinchGesture>()) Destroy(pinch);
    if (auto twist = clue.moved->Get<TwistGesture>()) Destroy(twist);
    for (int i = 0; i < clues.Count(); ++i)
      if (!found[i] && clues[i].moved == clue.moved) return;
    auto drag = clue.under ? clue.moved->Get<Drag>() : nullptr;
    if (!drag) return;
    drag->SetEnabled(false);
    // Whoever taps it now means what it was brought to.
    if (auto picture = clue.moved->Get<Image>(); picture && !clue.moved->Get<Button>()) picture->takesTouches = false;
  }

  List<DetectiveClue> clues;
  List<DetectiveMistake> mistakes;
  int rightOption = 0;
  bool isProofAskedFirst = false;     // also of a wrong number
  Ref<SceneObject> proofTransitions;  // begin once all is proven
  float answersAfter = 0;             // seconds after that; 0: somebody has to answer
  Ref<SceneObject> earlyTransitions;  // at the right answer without proof
  Ref<SceneObject> finalTransitions;
  float finalTransitionTime = 1.5f;
  List<bool> found;
  List<Vector3> places;    // where each moved thing was at first
  List<float> leftToTurn;  // degrees, of each clue in the frame before
  OrderedMap<Ref<SceneObject>, Loose> loose;
  bool isFinalized = false;

  COMPONENT(DetectiveCellManager, BaseCellManager)
};
FIELDS(DetectiveCellManager, clues, mistakes, rightOption, isProofAskedFirst, proofTransitions, answersAfter,
       earlyTransitions, finalTransitions, finalTransitionTime, FindClue, OnOptionButtonClick, ShowClueText)
