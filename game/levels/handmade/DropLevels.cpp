/*
 * Solves levels by dragging one thing onto another. A drop arrives as a list with the dragged
 * object first and its target second; the level usually freezes the dragged one, plays its
 * transition and counts a step. DropLevelManager holds the common path, with Drop and End as the
 * places where its levels differ, while the others count or end in their own way. stepSize runs up
 * to questionStepSize, and flags guard endings that must not start twice. Some endings are short
 * timelines, and some wait for a call from the scene.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/touch/Drag.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/kinds/DropCellManagers.hpp"
#include "game/levels/framework/toolkit/ShakeListener.hpp"

using Core::Managers::AudioManager, Core::Managers::LevelManager;

// Something is dropped where nobody would think of it.

// Each drop stays and counts; the last one ends the level.
class DropLevelManager : public BaseCellManager {
 public:
  // With questionStepSize 2 the first drop counts to 1 and the second to 2, which calls End in the
  // same go. A list without exactly two objects still counts but moves nothing.
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    if (stepSize < questionStepSize) {
      // Drop runs before the count goes up, so inside it stepSize is the number of earlier steps.
      // Level287CellManager tells its first drop by that.
      if (gos.Count() == 2) Drop(gos[0], gos[1]);
      ++stepSize;
    }
    if (stepSize == questionStepSize && !std::exchange(hasEnded, true)) End();
  }
  // Only counts: the ending belongs to the drops.
  void NextStep() override {
    if (stepSize < questionStepSize) ++stepSize;
  }

 protected:
  // Derived levels that replace this must freeze the dragged object themselves or call this
  // version.
  virtual void Drop(Ref<SceneObject> dragged, Ref<SceneObject> target) {
    (void)target;
    Freeze(dragged);
    Transitions::BeginSet(dragged);
  }
  // Only starts the last transition and sets the wait; the caller makes sure that it comes once.
  virtual void End() {
    Transitions::BeginSet(finalTransition);
    EndWithSuccess(finalTransitionWaitTime);
  }

  Ref<SceneObject> finalTransition;
  float finalTransitionWaitTime = 1;

 private:
  bool hasEnded = false;

  COMPONENT(DropLevelManager, BaseCellManager)
};
FIELDS(DropLevelManager, finalTransition, finalTransitionWaitTime)

// The giraffe hides behind a bush and a cloud.
class Level290CellManager : public DropLevelManager {
  COMPONENT(Level290CellManager, DropLevelManager)
};
FIELDS(Level290CellManager)

// The radio wants batteries; until then there is no music at all.
class Level292CellManager : public DropLevelManager {
 public:
  static constexpr const char* MUSIC_BLOCK_TAG = "292";

  void OnEnabled() override {
    DropLevelManager::OnEnabled();
    // The block is tied to the component being enabled and is lifted under the same tag when it is
    // disabled, so it doesn't follow the player out of the level.
    AudioManager::Instance()->SetMusicBlock(MUSIC_BLOCK_TAG);
  }
  void OnDisabled() override {
    DropLevelManager::OnDisabled();
    AudioManager::Instance()->RemoveMusicBlock(MUSIC_BLOCK_TAG);
  }

  COMPONENT(Level292CellManager, DropLevelManager)
};
FIELDS(Level292CellManager)

// The snail gets rockets.
class Level310CellManager : public DropLevelManager {
  COMPONENT(Level310CellManager, DropLevelManager)
};
FIELDS(Level310CellManager)

// The key lies under the mat.
class Level293CellManager : public DropLevelManager {
 public:
  void NextStep() override {
    // The key shows itself at this step, which is counted but never ends the level by itself.
    Transitions::BeginSet(keyTransition);
    DropLevelManager::NextStep();
  }
  void OpenDoor() {
    // The door takes a step of its own. With questionStepSize 3 and two steps made, this call
    // counts to 3 and ends the level; a further one goes past it and does nothing.
    if (++stepSize == questionStepSize) End();
  }

 private:
  // The dragged object just stays where it was dropped; no transition of its own is started.
  void Drop(Ref<SceneObject> dragged, Ref<SceneObject>) override { Freeze(dragged); }

  Ref<SceneObject> keyTransition;

  COMPONENT(Level293CellManager, DropLevelManager)
};
FIELDS(Level293CellManager, keyTransition, OpenDoor)

// Somebody pops up out of each hole.
class Level283CellManager : public DropLevelManager {
  void Drop(Ref<SceneObject> dragged, Ref<SceneObject> target) override {
    DropLevelManager::Drop(dragged, target);
    Freeze(target);  // one is enough for each
    Transitions::BeginSetOnChild(target, 0);
  }
  // No final transition is started here; the wait only leaves time for the last one to pop up.
  void End() override { EndWithSuccess(finalTranstionEndTime); }

  float finalTranstionEndTime = 1;

  COMPONENT(Level283CellManager, DropLevelManager)
};
FIELDS(Level283CellManager, finalTranstionEndTime)

// Two halves of an apple make a home.
class Level287CellManager : public DropLevelManager {
  // The first drop of something with transitions plays them and lays out the half apple at the
  // target, to be dragged on. A later one flies to the target instead. Things without transitions
  // are only frozen.
  void Drop(Ref<SceneObject> dragged, Ref<SceneObject> target) override {
    constexpr float FlightTime = 0.4f;
    // Has to be worked out from the count before this drop, so 0 means that nothing was dropped
    // yet.
    bool mayDragOn = Transitions::HasTransitions(dragged) && stepSize <= 0;
    Freeze(dragged);
    if (mayDragOn) {
      halfApple->SetActive(true);
      halfApple->SetWorldPosition(target->WorldPosition());
      Transitions::BeginSet(dragged);
    } else if (Transitions::HasTransitions(dragged)) {
      // While it flies and afterwards it should catch no finger meant for what lies beneath.
      if (auto image = dragged->Get<Image>()) image->takesTouches = false;
      Tweens::Move(dragged, target->WorldPosition(), FlightTime);
    }
  }
  void End() override { EndWithSuccess(finalTransitionWaitTime); }

  Ref<SceneObject> halfApple;

  COMPONENT(Level287CellManager, DropLevelManager)
};
FIELDS(Level287CellManager, (halfApple, Needed()))

// A word of the riddle is worth more than it says.
class Level276BalloonCheck : public Component {
 public:
  // Set by Level276CellManager when the word is dropped on this balloon, and read when the balloon
  // is chosen.
  bool selectedOne = false;
  void CheckGameWin() {
    // The level is looked for upwards from the balloon, so the balloon has to sit somewhere below
    // it in the scene.
    auto level = object->GetUp<BaseCellManager>();
    if (selectedOne) level->EndWithSuccess();
    else level->EndWithFailure();
  }

  COMPONENT(Level276BalloonCheck, Component)
};
FIELDS(Level276BalloonCheck, CheckGameWin)

class Level276CellManager : public DropLevelManager {
 public:
  // Shortens the inherited wait of one second, as End here has no final transition to show.
  Level276CellManager() { finalTransitionWaitTime = 0.3f; }

 private:
  void Drop(Ref<SceneObject> dragged, Ref<SceneObject> target) override {
    Freeze(dragged);
    // The word lies on the balloon from now on and must not take the taps meant for it.
    if (auto text = dragged->Get<TextGraphic>()) text->takesTouches = false;
    if (auto balloon = target->Get<Level276BalloonCheck>()) balloon->selectedOne = true;
    Transitions::BeginSetOnChild(target, 0);
  }
  void End() override { EndWithSuccess(finalTransitionWaitTime); }

  COMPONENT(Level276CellManager, DropLevelManager)
};
FIELDS(Level276CellManager)

// Somebody in the garden is thirsty. The scene's last transition solves the level.
class Level2CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>&) override {
    if (stepSize < questionStepSize) ++stepSize;
    // What was dropped doesn't matter, only the count: steps after the first start nothing here.
    if (stepSize != 1) return;
    if (flowerSfx) flowerSfx->Play();
    Transitions::BeginOnly(finalTransitions);
  }

 private:
  Ref<SoundSource> flowerSfx;
  Ref<Transition> finalTransitions;

  COMPONENT(Level2CellManager, BaseCellManager)
};
FIELDS(Level2CellManager, flowerSfx, finalTransitions)

// The baby is quiet; it is the parrot who cries.
class Level19CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    if (stepSize < questionStepSize)
      for (auto& thing : gos) Freeze(thing);
    NextStep();
  }
  void NextStep() override {
    if (stepSize < questionStepSize) ++stepSize;
    // Drops and plain steps meet here, and the flag starts the ending routine once whichever comes
    // last.
    if (stepSize == questionStepSize && !std::exchange(hasEnded, true)) Start(End());
  }
  void OnFingerTap() { LogOf(*this).Info("Finger tapped."); }

  void OnStarted() override {
    constexpr float Pause = 1;
    BaseCellManager::OnStarted();
    LaterScaled(this, Pause, [this] {
      // The window can't be tapped during the first second. The gesture is optional.
      if (windowFingerTap) windowFingerTap->SetEnabled(true);
    });
  }

 private:
  // Success is announced at once and the crying stops. With the default times the transitions
  // start after 3 seconds, the happy sound after 3.5, and the level ends after 6.5.
  Routine End() {
    AnnounceSuccess();
    if (babyCryAudioClip) babyCryAudioClip->SetActive(false);
    // The parrot is silenced by its volume, while the baby's sounds are objects that are switched
    // on and off.
    if (parrotSfx) parrotSfx->volume = 0;
    co_await Seconds{finalTranstionStartTime};
    Transitions::BeginSet(finalTransitions);
    co_await Seconds{0.5f};
    if (babyHappyAudioClip) babyHappyAudioClip->SetActive(true);
    co_await Seconds{finalTranstionEndTime};
    EndWithSuccess();
    if (babyHappyAudioClip) babyHappyAudioClip->SetActive(false);
  }

  float finalTranstionStartTime = 3, finalTranstionEndTime = 3;
  Ref<SceneObject> finalTransitions;
  Ref<TapGesture> windowFingerTap;
  Ref<SoundSource> parrotSfx;
  Ref<SceneObject> babyCryAudioClip, babyHappyAudioClip;
  bool hasEnded = false;

  COMPONENT(Level19CellManager, BaseCellManager)
};
FIELDS(Level19CellManager, finalTranstionStartTime, finalTranstionEndTime, finalTransitions, windowFingerTap, parrotSfx,
       babyCryAudioClip, babyHappyAudioClip, OnFingerTap)

// The lamp is what keeps the boy awake. It comes down on him as a nightcap.
class Level23CellManager : public BaseCellManager {
 public:
  void NextStep() override {
    if (stepSize < questionStepSize) ++stepSize;
    if (stepSize == questionStepSize && !std::exchange(hasEnded, true)) End();
  }
  void Woof() {}

 private:
  // The lamp falls for half a second and vanishes, then the boy tips over for 0.7 seconds and is
  // swapped for the lying one. The level ends with the last step, after 1.2 seconds.
  void End() {
    constexpr float FallTime = 0.5f, TiltTime = 0.7f;
    AnnounceSuccess();
    if (dropStrretlamp) dropStrretlamp->Play();
    // Appended parts wait for those before them. The joined move runs together with the turn, so
    // the boy arrives lying down.
    Sequence::Make(this)
        ->Append(Tweens::MoveLocalAxis(lamp, Axis::Y, angryKidUp->LocalPosition().y / 3, FallTime))
        ->AppendCallback([this] { lamp->SetActive(false); })
        ->Append(Tweens::Rotate(angryKidUp, {0, 0, -90}, TiltTime))
        ->Join(Tweens::Move(angryKidUp, angryKidDown->WorldPosition(), TiltTime))
        ->AppendCallback([this] { angryKidUp->SetActive(false), angryKidDown->SetActive(true); })
        ->OnComplete([this] { EndWithSuccess(); })
        ->Unscaled();
  }

  Ref<SceneObject> angryKidUp, angryKidDown, lamp;
  Ref<SoundSource> dropStrretlamp;
  bool hasEnded = false;

  COMPONENT(Level23CellManager, BaseCellManager)
};
FIELDS(Level23CellManager, (angryKidUp, Needed()), (angryKidDown, Needed()), (lamp, Needed()), dropStrretlamp, Woof)

// Fruit goes into the mixer, then somebody has to start it. The scene's last transition solves the level.
class MixerLevelManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    // A full mixer takes no more fruit. Filling it never ends the level; that is left to Mix.
    if (stepSize >= questionStepSize) return;
    if (gos.Count() == 2) {
      Freeze(gos[0]);
      if (auto fruit = gos[0]->Get<Image>()) fruit->takesTouches = false;  // a finger on it now means the mixer
      Transitions::BeginSet(gos[0]);
    }
    ++stepSize;
  }
  // Registered as a field so that the scene can call it when the mixing has been shown.
  void Success() { EndWithSuccess(); }

 protected:
  void Mix() {
    // Starting the mixer before all the fruit is in does nothing and costs nothing.
    if (stepSize != questionStepSize) return;
    AnnounceSuccess();
    Transitions::BeginSet(finalTransitionObjects);
  }

 private:
  Ref<SceneObject> finalTransitionObjects;

  COMPONENT(MixerLevelManager, BaseCellManager)
};
FIELDS(MixerLevelManager, finalTransitionObjects, Success)

class Level266CellManager : public MixerLevelManager {
 public:
  void RunMixer() { Mix(); }

  COMPONENT(Level266CellManager, MixerLevelManager)
};
FIELDS(Level266CellManager, RunMixer)

// There is no power, so the phone is shaken.
class Level267CellManager : public MixerLevelManager {
 public:
  // A plain step starts the mixer here instead of being counted, so stepSize grows only by fruit.
  void NextStep() override { Mix(); }

  COMPONENT(Level267CellManager, MixerLevelManager)
};
FIELDS(Level267CellManager)

class Level267ShakeListener : public ShakeListener {
 public:
  Level267ShakeListener() { shakeCount = -1; }

  COMPONENT(Level267ShakeListener, ShakeListener)
};
FIELDS(Level267ShakeListener)

// The owl turns her head before the last mouse is home.
class Level306CellManager : public DragTargetCollisionCellManager {
 public:
  void OnFrame() override {
    // Looked at in each frame instead of at each drop. With four mice the head turns as soon as
    // three are home.
    if (hasTurned || stepSize + 1 < questionStepSize) return;  // the last two may come at once
    hasTurned = true;
    Transitions::BeginOnly(headTransition);
  }

 private:
  Ref<Transition> headTransition;
  bool hasTurned = false;

  COMPONENT(Level306CellManager, DragTargetCollisionCellManager)
};
FIELDS(Level306CellManager, headTransition)

// Both sides are right, and so is who sits between them: whoever gets it may have a transition, too. The scene's last
// one solves the level.
class Level330CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    if (stepSize < questionStepSize && gos.Count() == 2) {
      // Played at the first drop only, while nothing has been counted yet.
      if (stepSize == 0) Transitions::BeginOnly(enableDisableTransitions);
      // The side is told by the target's object name, so renaming "Left" in the scene would send
      // its drops to the right.
      Transitions::BeginOnly(gos[1]->name == "Left" ? leftTransitions : rightTransitions);
      Transitions::BeginOnly(gos[1]->Get<Transition>());
    }
    // stepSize is read but not raised here. The last transition starts while one step is still to
    // go: with questionStepSize 3, at stepSize 2.
    if (questionStepSize == stepSize + 1) Transitions::BeginOnly(finalTransitions);
  }

 private:
  Ref<Transition> leftTransitions, rightTransitions, enableDisableTransitions, finalTransitions;

  COMPONENT(Level330CellManager, BaseCellManager)
};
FIELDS(Level330CellManager, leftTransitions, rightTransitions, enableDisableTransitions, finalTransitions)

// The dinosaur can't reach its own back.
class Level836CellManager : public BaseCellManager {
 public:
  void NextStepWithInteraction(const List<Ref<SceneObject>>& gos) override {
    // The first drop already ends the level, and the flag turns away whatever follows during the
    // ending.
    if (stepSize >= questionStepSize || std::exchange(hasEnded, true)) return;
    if (gos.Count() == 2) {
      Freeze(gos[0]);
      Transitions::BeginSet(gos[0]);
    }
    Start(End());
  }

 private:
  // Success is announced first, the last transition follows after one second, and the level ends
  // one second after that.
  Routine End() {
    AnnounceSuccess();
    co_await Seconds{1};
    Transitions::BeginOnly(final);
    co_await Seconds{1};
    EndWithSuccess();
  }

  Ref<Transition> final;
  bool hasEnded = false;

  COMPONENT(Level836CellManager, BaseCellManager)
};
FIELDS(Level836CellManager, final)
