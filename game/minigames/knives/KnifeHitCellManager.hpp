/*
 * Declares the level manager of the knife game, which passes a reset on to the controller and
 * answers hints with the tutorial hand.
 */
#pragma once
#include "game/minigames/knives/KnifeHitController.hpp"

// The level around the turning log. Where it is new, a hand shows what to do.
class KnifeHitCellManager : public TallWorldCellManager {
 public:
  static constexpr const char* PlayerPrefKeyDrawSarnixTutorialPlayed = "PlayerPrefKeyDrawSarnixTutorialPlayed";

  static bool IsTutorialPlayed();
  void Reset() override { knifeHitController->ReStart(); }
  void HintPressed();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void PlayTutorial();
  Routine Tutorial();
  Routine ShowGesture(List<Ref<SceneObject>> points, float delay);
  void FadeGestureAway();

  List<Ref<SceneObject>> hintPoints, hintPoints2;  // two gestures
  Ref<Image> tutorialHand;
  bool isTutorialRound = false;
  Color transparentColor{1, 1, 1, 0};
  // True from the start of the fade in to the end of the fade out, so that Tutorial knows whether
  // a hand must go first.
  bool isGestureShowing = false;
  Handle hintHandle, tutorialHandle;
  // Taken from worldController in OnCreated; Reset relies on it.
  Ref<KnifeHitController> knifeHitController;

  COMPONENT(KnifeHitCellManager, TallWorldCellManager)
};
