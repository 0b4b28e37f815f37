/*
 * Runs a level in which a figure is drawn in one stroke, standing between the drawer that judges
 * the stroke and the base class that ends the level. The drawer's four events are hooked up on
 * creation and lead to a win, a failure or another showing of the tutorial hand. One routine at a
 * time moves and fades the hand, held in tutorialHandle. While isTutorialRound holds, a hint
 * replays the hand; otherwise it goes to the drawer.
 */
#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/kinds/GameCellManager.hpp"
#include "game/minigames/drawing/SingleStrokeDrawer.hpp"
#include "game/minigames/worlds/Feel.hpp"

using Core::HintType, Core::Managers::LevelManager;
using Core::Utility::PrefsExt::GetBool, Core::Utility::PrefsExt::SetBool;

namespace {
// Levels of this class share the key, so a win in one tutorial round keeps the hand away from
// those created later.
constexpr const char* TutorialKey = "PlayerPrefKeyDrawSarnixTutorialPlayed";
}

// A figure to draw in one stroke. The first one is shown by a hand until somebody has drawn it.
class DrawRizIzezBaseCellManager : public GameCellManager {
 public:
  void ResetGame() override {
    if (HasWon()) return;
    GameCellManager::ResetGame();
    _drawer->ResetGame();
  }
  void HintPressed(const std::string&) override { GiveHint(); }
  void GiveHint() {
    if (HasWon()) return;
    isTutorialRound ? PlayTutorial() : _drawer->ShowHint();
  }

  void OnValidate() override {
    GameCellManager::OnValidate();
    if (_hintType != HintType::DrawOne && _hintType != HintType::DrawOneTutorial)
      LogOf(object).Error(object->name + " should set to be draw one level.");
  }

  void OnCreated() override {
    GameCellManager::OnCreated();
    _drawer->Begun.Add(this, &DrawRizIzezBaseCellManager::OnStartedDrawing);
    _drawer->Dropped.Add(this, &DrawRizIzezBaseCellManager::OnDropped);
    _drawer->OnSuccess.Add(this, &DrawRizIzezBaseCellManager::OnSuccess);
    _drawer->OnFailure.Add(this, &DrawRizIzezBaseCellManager::OnFailure);
    // The round needs both the flag set on the level and a key that isn't saved yet.
    isTutorialRound = isTutorialRound && !GetBool(TutorialKey);
  }

  void OnEnabled() override {
    GameCellManager::OnEnabled();
    if (isTutorialRound && !HasWon()) PlayTutorial();
  }

  void OnDisabled() override {
    GameCellManager::OnDisabled();
    tutorialHandle.Stop();
    tutorialHand->color.a = 0;
    // ShowFailMark keeps no handle, so the mark is hidden here in case its half second was cut
    // short.
    _failMark->SetActive(false);
  }

 private:
  void PlayTutorial() { ShowHand(TutorialSequence()); }
  void ShowHand(Routine routine) {
    // Two routines at once would both write the hand's opacity and place.
    tutorialHandle.Stop();
    tutorialHandle = Start(std::move(routine));
  }
  void OnStartedDrawing() { ShowHand(FadeHand(0, 0.25f)); }
  void OnDropped() {
    if (isTutorialRound) PlayTutorial();
  }

  void OnSuccess() {
    constexpr float Scene = 0.9f, AnimatedScene = 4;
    // A failure leaves the key unsaved, so the tutorial comes again; the exchange ends the round
    // together with the win.
    if (std::exchange(isTutorialRound, false)) SetBool(TutorialKey, true);
    bool isAnimated = static_cast<bool>(_skeletonAnimationController);
    WinAtOnce(isAnimated ? AnimatedScene : Scene);
    Feel::Sound("Sparkle");
    if (!isAnimated) return;
    // The drawer is in RejectInput by now, so its OnDisabled leaves the finished stroke as it is.
    _drawer->object->SetActive(false);
    _skeletonAnimationController->object->SetActive(true);
    PlaySkeletonAnimation(1);
  }

  // In bonus chapters the player simply draws again.
  void OnFailure(Vector2 place) {
    if (!LevelManager::IsBonusLevelsActive) Failure();
    else Start(ShowFailMark(place));
    if (isTutorialRound) PlayTutorial();
  }

  Routine ShowFailMark(Vector2 place) {
    constexpr float Time = 0.5f;
    _failMark->anchoredPosition = place;
    _failMark->SetActive(true);
    co_await Seconds{Time};
    _failMark->SetActive(false);
  }

  Routine FadeHand(float opacity, float time) {
    // Read at the start, so a fade that cuts off another goes on from the opacity reached. With a
    // time of 0 the loop and its division are skipped and the opacity is set at once.
    float from = tutorialHand->color.a;
    for (float t = 0; t < time; t += Time::dt) {
      tutorialHand->color.a = Lerp(from, opacity, t / time);
      co_await NextFrame{};
    }
    tutorialHand->color.a = opacity;
  }

  // Glides over the points once, and over the second ones, if there are any.
  Routine TutorialSequence() {
    constexpr float FadeTime = 0.5f, WayTime = 0.5f, Rest = 0.25f;
    auto& hand = *tutorialHand->object;
    for (auto way : {&hintPoints, &hintPoints2}) {
      auto& points = *way;
      if (points.Count() == 1) LogOf(object).Error("Need at least 2 points for hint sequence");
      if (points.Count() < 2) continue;
      // The hand has to be invisible before it jumps to the first point; if it already is, this
      // takes no time.
      co_await FadeHand(0, tutorialHand->color.a > 0 ? Rest : 0);
      hand.SetWorldPosition(points[0]->WorldPosition());
      co_await FadeHand(1, FadeTime);
      for (int i = 1; i < points.Count(); ++i) {
        for (float t = 0; t < WayTime; t += Time::dt) {
          hand.SetWorldPosition(Lerp(points[i - 1]->WorldPosition(), points[i]->WorldPosition(), t / WayTime));
          co_await NextFrame{};
        }
        hand.SetWorldPosition(points[i]->WorldPosition());
        co_await Seconds{Rest};
      }
      co_await FadeHand(0, FadeTime);
    }
  }

  Ref<SingleStrokeDrawer> _drawer;
  Ref<SceneObject> _failMark;
  bool isTutorialRound = false;
  List<Ref<SceneObject>> hintPoints, hintPoints2;
  Ref<Image> tutorialHand;
  Handle tutorialHandle;

  COMPONENT(DrawRizIzezBaseCellManager, GameCellManager)
};
FIELDS(DrawRizIzezBaseCellManager, (_drawer, Needed()), (_failMark, Needed()), isTutorialRound, hintPoints, hintPoints2,
       (tutorialHand, Needed()), GiveHint)
