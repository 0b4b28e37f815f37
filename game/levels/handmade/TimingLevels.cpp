/*
 * Runs three puzzles in which the moment of a touch decides. In the first, one routine per target
 * moves it between free holes, while taps raise or clear a shared count. In the second, a
 * countdown must run out untouched. In the third, a flag set through two public methods tells
 * whether a try succeeds. Once its goal is reached, a manager takes no more input, so its ending
 * starts a single time.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Random.hpp"
#include "engine/text/Text.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

// All depends on the moment.

// Somebody who looks out of one of several holes. Its parent masks it.
class Level58Target : public Component {
 public:
  bool isTrue = true;  // off: whoever wakes it begins anew
  // -1 while it is in no hole; FreePlace reads it to see which holes are taken.
  int currentPositionIndex = -1;

  void Show(int index) {
    currentPositionIndex = index;
    button->interactable = true, image->color.a = 1;
  }
  void Hide() { currentPositionIndex = -1; }
  void Tapped() {
    // A second tap in the same appearance must not count. The hole stays taken until PopUp calls
    // Hide.
    button->interactable = false;
    Tweens::Fade(image, 0, 0.3f);
  }

  void OnCreated() override { image = object->Get<Image>(), button = object->Get<Button>(); }

 private:
  Ref<Image> image;
  Ref<Button> button;

  COMPONENT(Level58Target, Component)
};
FIELDS(Level58Target, isTrue)

// They have the hiccups; he sleeps. The ending calls NextStep.
class Level58CellManager : public BaseCellManager {
 public:
  void Hit(Ref<Level58Target> target) {
    if (hits >= hitsNeeded) return;
    // One false target costs the whole count: with 5 of 6 hits it falls to 0, and the text goes
    // from 1 back to 6.
    hits = target->isTrue ? hits + 1 : 0;
    stepText->text = std::to_string(hitsNeeded - hits);
    target->Tapped();
    if (!target->isTrue) Transitions::BeginSet(mistake);
    if (hits == hitsNeeded) Transitions::BeginSet(finalTransitions);
  }
  void OnStarted() override {
    BaseCellManager::OnStarted();
    for (auto& target : targets) Start(PopUp(target));
  }

 private:
  Routine PopUp(Ref<Level58Target> target) {
    constexpr float Up = -100, Down = -450;
    co_await Seconds{Random::Real01()};
    // Checked between appearances, so a target that is up at the last hit still goes down.
    while (hits < hitsNeeded) {
      int place = FreePlace();
      if (place >= 0) {
        target->object->Parent()->anchoredPosition = positions[place];
        // Nothing is awaited between FreePlace and this, so no other routine can take the same
        // hole.
        target->Show(place);
        Tweens::MoveAnchoredAxis(target->object, Axis::Y, Up, 0.5f)->SetEase(Ease::InOutSine);
        co_await Seconds{1 + Random::Real01()};
        Tweens::MoveAnchoredAxis(target->object, Axis::Y, Down, 0.3f)->SetEase(Ease::InOutSine);
        // As long as the way down takes; hidden sooner, its hole could be given away while it
        // still moves.
        co_await Seconds{0.3f};
        target->Hide();
      }
      co_await Seconds{Random::Real01() * 1.5f};
    }
  }
  // -1: none.
  int FreePlace() const {
    // A random start, then once round: with 4 holes and 3 drawn, the order is 3, 0, 1, 2. An empty
    // list skips the draw and gives -1.
    int first = positions.empty() ? 0 : Random::Below(positions.Count());
    for (int i = 0; i < positions.Count(); ++i) {
      int place = (first + i) % positions.Count();
      bool isTaken = std::any_of(targets.begin(), targets.end(),
                                 [&](auto& target) { return target->currentPositionIndex == place; });
      if (!isTaken) return place;
    }
    return -1;
  }

  List<Ref<Level58Target>> targets;
  List<Vector2> positions;  // of the holes
  int hitsNeeded = 6, hits = 0;
  Ref<TextGraphic> stepText;
  Ref<SceneObject> mistake, finalTransitions;

  COMPONENT(Level58CellManager, BaseCellManager)
};
FIELDS(Level58CellManager, targets, positions, hitsNeeded, (stepText, Needed()), mistake, finalTransitions, Hit)

// Hands off. The ending calls NextStep.
class Level84CellManager : public BaseCellManager {
 public:
  void OnFrame() override {
    if (success) return;
    if (Touch::AnyDown()) {
      // The timer is full only before any time has passed, so a touch in the first frame disturbs
      // nobody. Later, a touch with 3 seconds left brings back all 8.
      if (timer < Patience) Transitions::BeginSet(disturbed);
      timer = Patience;
    }
    timer -= Time::dt;
    if (timer >= 0) return;
    success = true;
    Transitions::BeginSet(effectedObjects);
  }

 private:
  static constexpr float Patience = 8;
  Ref<SceneObject> disturbed, effectedObjects;
  float timer = Patience;
  bool success = false;

  COMPONENT(Level84CellManager, BaseCellManager)
};
FIELDS(Level84CellManager, disturbed, effectedObjects)

// Something opens for a moment, again and again. The ending calls NextStep.
class Level85CellManager : public BaseCellManager {
 public:
  void AcceptFinalInput() { acceptFinish = true; }
  void RejectFinalInput() { acceptFinish = false; }
  void Try() {
    if (isFinished) return;
    // A try at the wrong moment leaves this false, so the player may try again.
    isFinished = acceptFinish;
    Transitions::BeginSet(isFinished ? successTransitions : failTransitions);
  }

 private:
  Ref<SceneObject> successTransitions, failTransitions;
  bool acceptFinish = false, isFinished = false;

  COMPONENT(Level85CellManager, BaseCellManager)
};
FIELDS(Level85CellManager, successTransitions, failTransitions, AcceptFinalInput, RejectFinalInput, Try)
