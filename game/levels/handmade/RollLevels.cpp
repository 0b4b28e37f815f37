#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/SingleTouchController.hpp"
#include "game/levels/framework/toolkit/SwipeListener.hpp"
#include "game/levels/framework/toolkit/TouchQueue.hpp"

// Something rolls along strips and takes them off, each with a swipe in its direction. A SwipeGesture beside it calls
// OnFingerSwipe, the ending NextStep.

struct RolledStrip {
  Ref<Image> strip;
  std::string direction = "E";  // N, E, S or W
};
RECORD(RolledStrip, strip, direction)

class StripLevelManager : public BaseCellManager {
 public:
  void OnStarted() override {
    BaseCellManager::OnStarted();
    for (auto& [strip, direction] : strips) {
      strip->type = ImageType::Filled;
      strip->fillMethod = direction == "E" || direction == "W" ? FillMethod::Horizontal : FillMethod::Vertical;
      strip->fillOrigin = direction == "E" || direction == "N" ? 1 : 0;
    }
    roller->SetLocalPosition(EndOf(0, -1));
    Face();
  }
  void OnEnabled() override {
    BaseCellManager::OnEnabled();
    longTaps.Allow();
  }
  void OnDisabled() override {
    longTaps.Forbid();
    BaseCellManager::OnDisabled();
  }
  void OnFrame() override {
    while (IsWaiting() && !earlySwipes.empty())
      if (IsRight(earlySwipes.TakeNext())) Roll();  // a wrong one was only too early
    if (!isRolling) return;
    time += Time::dt;
    float share = std::min(1.0f, time / TimeOf(current));
    roller->SetLocalPosition(Lerp(EndOf(current, -1), EndOf(current, 1), share));
    strips[current].strip->fillAmount = 1 - share;
    OnRolling(current, share);
    if (share == 1) OnRolled();
  }
  void OnFingerSwipe(Ref<Finger> finger) {
    if (ScreenLocationUtility::IsCovered(*object, finger->startPosition)) return;
    char way = SwipeListener::GetSwipeDirection(finger->Travel());
    if (!IsWaiting() || !earlySwipes.empty()) return earlySwipes.Add(way);
    if (IsRight(way)) return Roll();
    Transitions::BeginSet(failTransitions);
    Failure();
  }
  // Whoever follows the strips with one stroke; a wrong turn is no mistake.
  void OnFingerTurn(Ref<Finger> finger) { earlySwipes.Add(SwipeListener::GetSwipeDirection(finger->Travel())); }

 protected:
  virtual void OnRolling(int strip, float share) { (void)strip, (void)share; }
  Ref<SceneObject> roller;  // beside the strips

 private:
  static Vector2 WayOf(const std::string& direction) {
    if (direction == "E") return {1, 0};
    if (direction == "W") return {-1, 0};
    return {0, direction == "N" ? 1.0f : -1.0f};
  }
  // Its begin (-1) or its end (1).
  Vector3 EndOf(int strip, float side) const {
    auto& [image, direction] = strips[strip];
    Vector2 half = image->object->Size() / 2, way = WayOf(direction);
    return image->object->LocalPosition() + Vector3(way.x * half.x, way.y * half.y, 0) * side;
  }
  float TimeOf(int strip) const { return rollDuration * (EndOf(strip, 1) - EndOf(strip, -1)).Length() / unitLength; }
  bool IsWaiting() const { return !isRolling && !isDriving && current < strips.Count(); }
  bool IsRight(char way) const { return std::string(1, way) == strips[current].direction; }
  void Roll() {
    if (current + 1 == strips.Count()) ExpectStep();
    takePositionAfterRoll || current == 0 ? SetRolling(true) : TakePosition();
  }
  void SetRolling(bool on) {
    isRolling = on;
    time = 0;
    if (effect) effect->SetActive(on);
  }
  void OnRolled() {
    SetRolling(false);
    if (++current == strips.Count()) return Transitions::BeginSet(finalTransitions);
    if (takePositionAfterRoll) TakePosition();
  }
  void TakePosition() {
    constexpr float WayToNext = 0.5f;
    Face();
    isDriving = true;
    Tweens::MoveLocal(roller, EndOf(current, -1), WayToNext)->OnComplete([this] {
      isDriving = false;
      if (!takePositionAfterRoll) SetRolling(true);
    });
  }
  // It looks where it has to go.
  void Face() {
    auto& direction = strips[current].direction;
    if (turns && (direction == "E" || direction == "W"))
      roller->localScale.x = std::copysign(roller->localScale.x, direction == "E" ? 1.0f : -1.0f);
  }

  List<RolledStrip> strips;
  bool turns = false;
  bool takePositionAfterRoll = true;         // off: it drives to the next strip only when that is swiped
  float rollDuration = 1, unitLength = 420;  // seconds for so many units
  Ref<SceneObject> effect;                   // seen and heard only while it rolls
  Ref<SceneObject> failTransitions, finalTransitions;
  LongTaps longTaps;
  int current = 0;
  float time = 0;
  bool isRolling = false, isDriving = false;
  TouchQueue<char> earlySwipes;

  COMPONENT(StripLevelManager, BaseCellManager)
};
FIELDS(StripLevelManager, (roller, Needed()), strips, turns, takePositionAfterRoll, rollDuration, unitLength, effect,
       failTransitions, finalTransitions, OnFingerSwipe, OnFingerTurn)

// Mown, the lawn shows what lay under it.
class Level803CellManager : public StripLevelManager {
  COMPONENT(Level803CellManager, StripLevelManager)
};
FIELDS(Level803CellManager)

// A ball of wool grows as it is wound; on the first strip it also fills, in three stages.
class Level370CellManager : public StripLevelManager {
 public:
  void OnStarted() override {
    StripLevelManager::OnStarted();
    for (auto& stage : stages) stage->type = ImageType::Filled, stage->fillAmount = 0;
    scale = roller->localScale;
  }

 private:
  void OnRolling(int strip, float share) override {
    constexpr Vector2 Filled[] = {{0, 0.34f}, {0.2f, 0.7f}, {0.5f, 1}};  // from and to
    float before = std::pow(1 + IncreaseInSizeAtRoll, static_cast<float>(strip));
    roller->localScale = scale * before * (1 + IncreaseInSizeAtRoll * share);
    if (strip > 0 || stages.Count() != 3) return;
    int stage = std::min(2, static_cast<int>(share * 3));
    auto [from, to] = Filled[stage];
    stages[stage]->fillAmount = from + (to - from) * (share * 3 - static_cast<float>(stage));
  }

  List<Ref<Image>> stages;
  float IncreaseInSizeAtRoll = 0.15f;
  Vector3 scale;

  COMPONENT(Level370CellManager, StripLevelManager)
};
FIELDS(Level370CellManager, stages, IncreaseInSizeAtRoll)
