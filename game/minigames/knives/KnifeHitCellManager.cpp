/*
 * Ties the knife game to its level and leads a hand through two gestures on a tutorial round. The
 * tutorial starts on creation and again with each hint. Tutorial runs under tutorialHandle and
 * awaits one ShowGesture after the other under hintHandle, so the two handles are stopped
 * separately.
 */
#include "game/minigames/knives/KnifeHitCellManager.hpp"

#include "engine/animation/Tween.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"

using Core::UI::GameScreenController;

FIELDS(KnifeHitCellManager, hintPoints, hintPoints2, tutorialHand, isTutorialRound, transparentColor)

bool KnifeHitCellManager::IsTutorialPlayed() {
  return Core::Utility::PrefsExt::GetBool(PlayerPrefKeyDrawSarnixTutorialPlayed, false);
}

void KnifeHitCellManager::OnCreated() {
  TallWorldCellManager::OnCreated();
  knifeHitController = worldController.As<KnifeHitController>();
  // The controller announces success and asks for the next step through this manager, so it must
  // have it before the last knife sticks.
  knifeHitController->SetCellManager(this);
  if (!isTutorialRound) return;
  // The field first marks a level that has a tutorial; from here on it also means that the
  // tutorial is still wanted, which HintPressed relies on.
  isTutorialRound = !IsTutorialPlayed();
  if (isTutorialRound) PlayTutorial();
}

void KnifeHitCellManager::OnEnabled() {
  TallWorldCellManager::OnEnabled();
  GameScreenController::OnCustomHint.Add(this, &KnifeHitCellManager::HintPressed);
}

void KnifeHitCellManager::OnDisabled() {
  TallWorldCellManager::OnDisabled();
  GameScreenController::OnCustomHint.Remove(this, &KnifeHitCellManager::HintPressed);
}

void KnifeHitCellManager::OnDestroyed() {
  hintHandle.Stop(), tutorialHandle.Stop();
  TallWorldCellManager::OnDestroyed();
}

void KnifeHitCellManager::HintPressed() {
  if (isTutorialRound) PlayTutorial();
}

void KnifeHitCellManager::PlayTutorial() {
  tutorialHandle.Stop();
  tutorialHandle = Routines::Start(Tutorial(), object, Bind::Life);
}

Routine KnifeHitCellManager::Tutorial() {
  constexpr float FadeTime = 0.25f;
  bool wasShowing = isGestureShowing;
  if (wasShowing) FadeGestureAway();
  // The new gesture waits as long as the old hand needs to fade. With no hand showing it starts at
  // once.
  hintHandle = Routines::Start(ShowGesture(hintPoints, wasShowing ? FadeTime : 0), object, Bind::Life);
  co_await hintHandle;
  hintHandle = Routines::Start(ShowGesture(hintPoints2, 0), object, Bind::Life);
  co_await hintHandle;
}

void KnifeHitCellManager::FadeGestureAway() {
  constexpr float FadeTime = 0.25f;
  hintHandle.Stop();
  isGestureShowing = false;
  Tweens::Tint(tutorialHand, transparentColor, FadeTime);
}

// Three points take 0.5 to fade in, 2 * (0.5 + 0.25) to move and 0.5 to fade out, 2.5 seconds in
// all. The points come by value, since the routine runs on after the call.
Routine KnifeHitCellManager::ShowGesture(List<Ref<SceneObject>> points, float delay) {
  constexpr int Fewest = 2;
  constexpr float FadeTime = 0.5f, MoveTime = 0.5f, Rest = 0.25f;
  // A list that is too short ends the routine before the hand is shown, and Tutorial goes on with
  // the next one.
  if (points.Count() < Fewest) {
    LogOf(object).ErrorFormat("Need at least {0} points for hint sequence", Fewest);
    co_return;
  }
  if (delay > 0) co_await Seconds{delay};
  isGestureShowing = true;
  tutorialHand->color = transparentColor;
  tutorialHand->object->SetWorldPosition(points[0]->WorldPosition());
  Tweens::Tint(tutorialHand, {}, FadeTime);
  co_await Seconds{FadeTime};
  for (int i = 1; i < points.Count(); ++i) {
    Tweens::Move(tutorialHand->object, points[i]->WorldPosition(), MoveTime)->SetEase(Ease::Linear);
    co_await Seconds{MoveTime + Rest};
  }
  Tweens::Tint(tutorialHand, transparentColor, FadeTime);
  co_await Seconds{FadeTime};
  isGestureShowing = false;
}
