/*
 * Launches copies of random pictures along a line, moves them each frame and counts those that are
 * hit or caught. FlyingLevelManager owns the flying list and the count of hits; the two levels
 * derived from it run its OnFrame first, then test the moved things against their arrows or glove
 * and report through Count. Count begins the transitions, and reaching hitsNeeded also stops new
 * launches, while things already in the air fly on.
 */
#include "engine/animation/Transition.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Random.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

// Things fly past, and some of them have to be hit or caught.

struct FlyingKind {
  Ref<SceneObject> picture;  // copied for each; its first child, if any, is how it bursts
  bool counts = true;
};
RECORD(FlyingKind, picture, counts)

// The ending calls NextStep.
class FlyingLevelManager : public BaseCellManager {
 public:
  void OnFrame() override {
    // untilNext starts at 0, so the first thing appears in the first frame.
    if (hits < hitsNeeded && (untilNext -= Time::dt) <= 0) Launch();
    // Backwards, so that erasing an entry doesn't shift those still to be visited.
    for (int i = flying.Count(); i-- > 0;)
      if (!Advance(flying[i].thing, flying[i].speed)) flying.erase(flying.begin() + i);
  }

 protected:
  struct Flying {
    Ref<SceneObject> thing;
    Vector2 speed;
    bool counts;
  };

  // False once it has left the screen.
  static bool Advance(const Ref<SceneObject>& thing, Vector2 speed) {
    // Measured from the anchor on both axes. The object is destroyed here, so on false the caller
    // must drop its entry.
    constexpr float Edge = 1500;
    thing->anchoredPosition += speed * Time::dt;
    if (std::fabs(thing->anchoredPosition.x) < Edge && std::fabs(thing->anchoredPosition.y) < Edge) return true;
    Destroy(thing);
    return false;
  }
  static bool Touch(const SceneObject& a, const SceneObject& b, float distance) {
    return (a.anchoredPosition - b.anchoredPosition).Length() < distance;
  }
  // A wrong one costs no hits. The transition is picked by the count before this hit, and there
  // may be fewer of them than hits: with three and hitsNeeded at 5, the fourth hit begins none and
  // the fifth only the final one.
  void Count(bool isRight) {
    if (hits >= hitsNeeded) return;
    if (!isRight) return Transitions::BeginSet(wrongTransitions);
    if (hits < hitTransitions.Count()) Transitions::BeginSet(hitTransitions[hits]);
    if (++hits == hitsNeeded) Transitions::BeginSet(finalTransitions);
  }

  List<Flying> flying;

 private:
  void Launch() {
    untilNext = interval;
    auto& kind = kinds[Random::Below(kinds.Count())];
    auto thing = Copy(kind.picture, object);
    // The copy takes its pattern's place among the siblings, which keeps the drawing order of the
    // scene.
    thing->SetSiblingIndex(kind.picture->SiblingIndex());
    thing->anchoredPosition = Lerp(lineFrom, lineTo, Random::Real01());
    thing->SetActive(true);
    flying.push_back({thing, way * Random::Real(slowest, fastest), kind.counts});
  }

  List<FlyingKind> kinds;
  Vector2 lineFrom, lineTo;  // where they appear
  Vector2 way{0, -1};
  float slowest = 750, fastest = 1500, interval = 0.5f, untilNext = 0;
  int hitsNeeded = 5, hits = 0;
  List<Ref<SceneObject>> hitTransitions;
  Ref<SceneObject> wrongTransitions, finalTransitions;

  COMPONENT(FlyingLevelManager, BaseCellManager)
};
FIELDS(FlyingLevelManager, kinds, lineFrom, lineTo, way, slowest, fastest, interval, hitsNeeded, hitTransitions,
       wrongTransitions, finalTransitions)

// One arrow at a time; the next one comes a moment after the shot.
class ArrowLevelManager : public FlyingLevelManager {
 public:
  void ShootButton() {
    // currentArrow is empty from the shot until Reload, so clicks in between do nothing.
    if (!currentArrow) return;
    arrows.Add(std::exchange(currentArrow, nullptr));
    LaterScaled(this, reloadTime, [this] { Reload(); });
  }
  void OnStarted() override {
    FlyingLevelManager::OnStarted();
    Reload();
  }
  void OnFrame() override {
    FlyingLevelManager::OnFrame();
    // An arrow that has left the screen is already destroyed, so Advance has to be asked before
    // HasHit.
    for (int i = arrows.Count(); i-- > 0;)
      if (!Advance(arrows[i], arrowSpeed) || HasHit(arrows[i])) arrows.erase(arrows.begin() + i);
  }

 private:
  static constexpr float Reach = 120;

  void Reload() {
    currentArrow = Copy(arrow, object);
    currentArrow->SetActive(true);
  }
  bool HasHit(const Ref<SceneObject>& shot) {
    for (int i = 0; i < flying.Count(); ++i) {
      if (!Touch(*shot, *flying[i].thing, Reach)) continue;
      // Count and Burst still read the entry, so it is erased after them. Returning at once limits
      // an arrow to one hit.
      Count(flying[i].counts);
      Burst(flying[i].thing);
      flying.erase(flying.begin() + i);
      Destroy(shot);
      return true;
    }
    return false;
  }
  static void Burst(const Ref<SceneObject>& balloon) {
    constexpr float Time = 0.5f;
    Transitions::PlaySound(Assets::Load<SoundClip>("Sounds/Pop"));
    // Only hidden, because the bursting child needs its parent for another half second. Without a
    // child it goes with no delay.
    balloon->Get<Image>()->color.a = 0;
    if (balloon->ChildCount() > 0) balloon->Child(0)->SetActive(true);
    Destroy(balloon, balloon->ChildCount() > 0 ? Time : 0);
  }

  Ref<SceneObject> arrow, currentArrow;
  Vector2 arrowSpeed{1500, 0};
  float reloadTime = 0.5f;
  List<Ref<SceneObject>> arrows;

  COMPONENT(ArrowLevelManager, FlyingLevelManager)
};
FIELDS(ArrowLevelManager, arrow, arrowSpeed, reloadTime, ShootButton)

// What the glove stops drops down.
class Level845CellManager : public FlyingLevelManager {
 public:
  void OnFrame() override {
    FlyingLevelManager::OnFrame();
    for (auto& ball : flying) {
      // A caught ball has no sideways speed left, which keeps it from being counted again in later
      // frames.
      if (ball.speed.x == 0 || !Touch(*ball.thing, *glove, Reach)) continue;
      // The sideways speed becomes the vertical one, so a ball flying at {-900, 0} drops at {0,
      // -900}.
      ball.speed = {0, ball.speed.x};
      Count(ball.counts);
    }
  }

 private:
  static constexpr float Reach = 130;
  Ref<SceneObject> glove;

  COMPONENT(Level845CellManager, FlyingLevelManager)
};
FIELDS(Level845CellManager, glove)
