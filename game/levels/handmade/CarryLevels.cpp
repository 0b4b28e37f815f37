/*
 * Turns the position of dragged objects into the end of a level. Where a starting position matters
 * it is read in OnStarted; OnFrame then watches the drag, and once the condition holds it begins a
 * final set of transitions, with a flag or a disabled Drag to keep that from happening twice.
 * WeighedThings has no frame loop: it lives on the begin and end events of its Drags and raises
 * the click of an answer button instead of ending the level itself.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/text/Text.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"
#include "game/levels/framework/toolkit/GyroUtility.hpp"

// It matters how something is dragged: without a stop, apart, to and fro, or better not at all.

namespace {

Vector2 MiddleOf(const SceneObject& thing) { return thing.ToWorld(thing.LocalCorner() + thing.Size() / 2); }

}  // namespace

// Past all stops in one go: whoever lets go begins anew. The ending calls NextStep.
class OneGoLevelManager : public BaseCellManager {
 public:
  void OnStarted() override {
    BaseCellManager::OnStarted();
    home = traveller->anchoredPosition;
    passed.assign(stops.size(), false);
    auto drag = traveller->Get<Drag>();
    drag->begin.Add(this, [this] { Tweens::KillAll(traveller); });
    drag->end.Add(this, [this] { OnLetGo(); });
  }
  // Stops are checked against the position of this frame while the drag lasts. With isInOrder a
  // stop counts once the one before it is passed; as the loop goes upwards, overlapping stops can
  // be passed in one frame. An empty list is done on the first dragged frame.
  void OnFrame() override {
    auto drag = traveller->Get<Drag>();
    if (hasArrived || !drag->isDragging) return;
    for (int i = 0; i < stops.Count(); ++i)
      if (!passed[i] && (!isInOrder || i == 0 || passed[i - 1]) && IsAt(*stops[i])) {
        passed[i] = true;
        if (i < transitions.Count()) Transitions::BeginSet(transitions[i]);
      }
    if (passed.Contains(false)) return;
    // Set before EndDrag, so that an end event raised by it finds OnLetGo returning at once.
    hasArrived = true;
    drag->EndDrag();
    drag->SetEnabled(false);
    Transitions::BeginSet(finalTransitions);
  }

 private:
  // Measured in the space of the stop. Its edges belong to it: on a stop of 100 by 60, a middle 50
  // to the side and 30 up still counts.
  bool IsAt(const SceneObject& stop) const {
    Vector2 way = stop.ToLocal(MiddleOf(*traveller)), half = stop.Size() / 2;
    Vector2 middle = stop.LocalCorner() + half;
    return std::fabs(way.x - middle.x) <= half.x && std::fabs(way.y - middle.y) <= half.y;
  }
  void OnLetGo() {
    if (hasArrived) return;
    FlyHome(traveller, home);
    if (passed.Contains(true)) Transitions::BeginSet(undone);
    passed.assign(stops.size(), false);
  }

  Ref<SceneObject> traveller;  // has a Drag
  List<Ref<SceneObject>> stops;
  bool isInOrder = false;
  List<Ref<SceneObject>> transitions;  // at each stop
  Ref<SceneObject> undone, finalTransitions;
  List<bool> passed;
  Vector2 home;
  bool hasArrived = false;

  COMPONENT(OneGoLevelManager, BaseCellManager)
};
FIELDS(OneGoLevelManager, (traveller, Needed()), stops, isInOrder, transitions, undone, finalTransitions)

// Umbrellas want room. The ending calls NextStep.
class Level852CellManager : public BaseCellManager {
 public:
  void OnFrame() override {
    if (solved || !HaveRoom()) return;
    solved = true;
    Transitions::BeginSet(finalTransitions);
  }

 private:
  // Compares each pair once, by x alone. The distance itself is enough: with 250, people at 0, 250
  // and 500 have room, at 0 and 249 they don't. Fewer than two always have room.
  bool HaveRoom() const {
    for (int i = 0; i < people.Count(); ++i)
      for (int k = 0; k < i; ++k)
        if (std::fabs(people[i]->anchoredPosition.x - people[k]->anchoredPosition.x) < socialDistance) return false;
    return true;
  }

  List<Ref<SceneObject>> people;
  float socialDistance = 250;
  Ref<SceneObject> finalTransitions;
  bool solved = false;

  COMPONENT(Level852CellManager, BaseCellManager)
};
FIELDS(Level852CellManager, people, socialDistance, finalTransitions)

// Something rattles inside. The ending calls NextStep.
class Level2000CellManager : public BaseCellManager {
 public:
  void OnFrame() override {
    float x = mainImage->LocalPosition().x;
    // Follows the farthest point reached in the present direction. Coming back by 2 * shakeOffset
    // is a turn: with 4, going right as far as 30 and back to 22 is one, and the way left is then
    // followed from 22.
    turningPoint = goesRight ? std::max(turningPoint, x) : std::min(turningPoint, x);
    if (isSuccess || std::fabs(x - turningPoint) < 2 * shakeOffset || !mainImage->Get<Drag>()->isDragging) return;
    goesRight = !goesRight;
    turningPoint = x;
    // A turn within shakeInterval of the last adds to the row, a later one starts it at 0. With
    // shakeCount 3, four quick turns must follow that one, since currentShake has to reach 4.
    currentShake = Time::now - currentTime < shakeInterval ? currentShake + 1 : 0;
    currentTime = Time::now;
    if (currentShake <= shakeCount) return;
    isSuccess = true;
    mainImage->Get<Drag>()->SetEnabled(false);
    Transitions::BeginSet(finalTransitions);
  }
  void OnStarted() override {
    BaseCellManager::OnStarted();
    // Without this, an image lying well to the right of 0 would have its first touch counted as a
    // turn.
    turningPoint = mainImage->LocalPosition().x;
  }

 private:
  Ref<SceneObject> mainImage, finalTransitions;
  int shakeCount = 3, currentShake = 0;
  float shakeInterval = 0.25f, shakeOffset = 4, turningPoint = 0;  // wherever it is shaken
  double currentTime = -1;
  bool goesRight = false, isSuccess = false;

  COMPONENT(Level2000CellManager, BaseCellManager)
};
FIELDS(Level2000CellManager, mainImage, finalTransitions, shakeCount, shakeInterval, shakeOffset)

// A fever is pulled down. The ending calls NextStep.
class Level356CellManager : public BaseCellManager {
 public:
  void OnStarted() override {
    BaseCellManager::OnStarted();
    start = draggableObject->anchoredPosition.y;
  }
  void OnFrame() override {
    constexpr float Healthy = 0.5f;
    auto drag = draggableObject->Get<Drag>();
    if (!drag->isDragging) return;
    // Half the distance counts. With maxPosition 200 a pull of 200 gives 100 and a fill of 0.5,
    // which isn't below Healthy yet; a little more ends it. A pull upwards is held at maxAmount.
    float way = (start - draggableObject->anchoredPosition.y) / 2;
    termHeat->fillAmount = Clamp(1 - way / maxPosition, minAmount, maxAmount);
    if (termHeat->fillAmount >= Healthy) return;
    drag->EndDrag();
    drag->SetEnabled(false);
    Transitions::BeginSet(finalTransition);
  }

 private:
  Ref<SceneObject> draggableObject, finalTransition;
  Ref<Image> termHeat;
  float maxPosition = 200, minAmount = 0, maxAmount = 1, start = 0;

  COMPONENT(Level356CellManager, BaseCellManager)
};
FIELDS(Level356CellManager, (draggableObject, Needed()), finalTransition, (termHeat, Needed()), maxPosition, minAmount,
       maxAmount)

// Who is chased keeps his distance; who stands on wheels rolls where the phone is tilted. The ending calls NextStep.
class Level805CellManager : public BaseCellManager {
 public:
  void OnStarted() override {
    BaseCellManager::OnStarted();
    policeStartPos = police->anchoredPosition, thiefStartPos = thief->anchoredPosition;
  }
  void OnFrame() override {
    if (rolled) return;
    if (wasUpright && GyroUtility::IsRolledRight(0)) return Roll(transition);
    if (wasUpright && GyroUtility::IsRolledLeft(0)) return Roll(toPolice);
    // Comes after the two questions above, so a tilt that is there from the start doesn't count
    // until this has been true in an earlier frame.
    wasUpright |= GyroUtility::IsHeldOtherwise(Orientation::Right, Orientation::Left);
    float chased = police->anchoredPosition.x - policeStartPos.x;
    // The thief is pushed on but not drawn back. If he starts at 100 and the police moves from
    // -200 to -150 he stands at 150, and stays there when the police turns round.
    thief->anchoredPosition.x = std::max(thief->anchoredPosition.x, thiefStartPos.x + chased);
    if (thief->anchoredPosition.x > maxX) Escape();
  }

 private:
  void Roll(const Ref<SceneObject>& where) {
    rolled = true;
    police->Get<Drag>()->EndDrag();
    AnnounceSuccess();
    Transitions::BeginSet(where);
  }
  void Escape() {
    police->Get<Drag>()->EndDrag();
    police->anchoredPosition = policeStartPos, thief->anchoredPosition = thiefStartPos;
    Failure();
  }

  Ref<SceneObject> police, thief, transition, toPolice;  // what is seen when the right side is down, or the left
  float maxX = 300;
  Vector2 policeStartPos, thiefStartPos;
  bool rolled = false, wasUpright = false;

  COMPONENT(Level805CellManager, BaseCellManager)
};
FIELDS(Level805CellManager, (police, Needed()), (thief, Needed()), transition, toPolice, maxX)

// A scale shows the weight of what was put on it. One thing has room on it, another sends it back.
class WeighedThings : public Component {
 public:
  void OnStarted() override {
    // -1 is an empty scale. on and displays go by the index of a scale; weights, homes and answers
    // by that of a thing.
    on.assign(scales.size(), -1);
    for (int i = 0; i < things.Count(); ++i) {
      homes.push_back(things[i]->anchoredPosition);
      auto drag = things[i]->Get<Drag>();
      // A flight still under way is stopped so that it doesn't pull against the finger, and the
      // thing leaves its scale before it is put down anew.
      drag->begin.Add(this, [this, i] { Tweens::KillAll(things[i]), TakeOff(i); });
      drag->end.Add(this, [this, i] { PutDown(i); });
    }
    if (auto drag = choice ? choice->Get<Drag>() : nullptr) {
      drag->begin.Add(this, [this] { Tweens::KillAll(choice); });
      drag->end.Add(this, [this, home = choice->anchoredPosition] { BringChoice(home); });
    }
  }

 private:
  // As good as putting a thing there.
  void BringChoice(Vector2 home) {
    FlyHome(choice, home);
    for (int i = 0; i < things.Count(); ++i)
      if (IsIn(*things[i], *choice)) return answers[i]->click.RaiseGuarded();
  }
  void TakeOff(int thing) {
    for (int i = 0; i < scales.Count(); ++i)
      if (on[i] == thing) on[i] = -1, displays[i]->text = "0";
  }
  // The choice is asked first, then the scales in turn, and the first that fits takes the thing.
  // On a scale 200 wide and 60 high its middle may be up to 100 to the side and less than 90 above
  // or below. What fits nowhere flies home.
  void PutDown(int thing) {
    if (choice && IsIn(*things[thing], *choice)) {
      SendHome(thing);
      return answers[thing]->click.RaiseGuarded();
    }
    for (int i = 0; i < scales.Count(); ++i) {
      float width = scales[i]->Size().x;
      if (std::fabs(scales[i]->ToLocal(MiddleOf(*things[thing])).x) > width / 2 || !IsLow(*things[thing], *scales[i]))
        continue;
      // Whatever lay here goes home. It can't be the same thing, as TakeOff cleared that when the
      // drag began.
      if (on[i] >= 0) SendHome(on[i]);
      on[i] = thing, displays[i]->text = std::to_string(weights[thing]);
      return static_cast<void>(Tweens::MoveAnchored(things[thing], scales[i]->anchoredPosition + standing, 0.15f));
    }
    SendHome(thing);
  }
  // Its middle lies there, or it stands in it.
  static bool IsIn(const SceneObject& thing, const SceneObject& nest) {
    // Both points are measured from the origin of the nest. The foot is the thing's own origin and
    // must lie within the rectangle; the middle must lie in a circle of half the width.
    Vector2 foot = nest.ToLocal(thing.ToWorld({})), half = nest.Size() / 2;
    bool stands = std::fabs(foot.x) < half.x && std::fabs(foot.y) < half.y;
    return stands || nest.ToLocal(MiddleOf(thing)).Length() < half.x;
  }
  static bool IsLow(const SceneObject& thing, const SceneObject& scale) {
    return std::fabs(scale.ToLocal(MiddleOf(thing)).y) < scale.Size().y * 1.5f;
  }
  void SendHome(int thing) { FlyHome(things[thing], homes[thing]); }

  List<Ref<SceneObject>> things;  // each has a Drag
  List<int> weights;
  List<Ref<SceneObject>> scales;
  List<Ref<TextGraphic>> displays;
  Vector2 standing;           // from the middle of a scale
  Ref<SceneObject> choice;    // what is put there is the answer; with a Drag it can also be brought
  List<Ref<Button>> answers;  // as if this had been tapped
  List<Vector2> homes;
  List<int> on;  // what lies on each scale

  COMPONENT(WeighedThings, Component)
};
FIELDS(WeighedThings, things, weights, scales, displays, standing, choice, answers)
