#include "engine/animation/Skeleton.hpp"
#include "engine/animation/Transition.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Random.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/levels/framework/toolkit/GyroUtility.hpp"
#include "game/levels/framework/toolkit/Liquids.hpp"
#include "game/levels/framework/toolkit/SwipeListener.hpp"
#include "game/levels/framework/toolkit/ThreeDimWorldBaseCellManager.hpp"
#include "game/levels/framework/toolkit/TouchQueue.hpp"

namespace Tag = Core::Tag;

// Worlds of water behind the picture of a level, and a way through three doors.

namespace {

void FillAgain(const List<Ref<LiquidFiller>>& fillers) {
  for (auto& filler : fillers) filler->ResetParticles();
}

// Water that has run past its goal is gone: the tanks fill again a while after the last drop.
class Refill {
 public:
  void Watch(const List<Ref<LiquidFiller>>& fillers) {
    constexpr float Pause = 4;
    bool isEmpty = std::all_of(fillers.begin(), fillers.end(), [](auto& filler) { return filler->HasPouredAll(); });
    emptyFor = isEmpty ? emptyFor + Time::dt : 0;
    if (emptyFor > Pause) emptyFor = 0, FillAgain(fillers);
  }
  void Wait() { emptyFor = 0; }

 private:
  float emptyFor = 0;
};

}  // namespace

// Drops that reach it count; too long a pause between two is one drop too few.
class Level180TargetController : public Component {
 public:
  Event<> OnWatered, OnDriedUp;

  void Reset(int limit) {
    totalWaterEntered = 0, successLimit = limit;
    isSuccess = false;
    Grow();
  }
  int Limit() const { return successLimit; }

  void OnTriggerEntered(Ref<Collider> other) override {
    if (isSuccess || other->object->tag != Tag::Water) return;
    ++totalWaterEntered;
    finishTimer = timeToFinishEpisode;
    Grow();
    isSuccess = totalWaterEntered >= successLimit;
    if (!isSuccess) return;
    Bud->SetActive(false), Bloom->SetActive(true);
    OnWatered.RaiseGuarded();
  }
  void OnFrame() override {
    if (isSuccess || totalWaterEntered == 0 || (finishTimer -= Time::dt) >= 0) return;
    OnDriedUp.RaiseGuarded();
  }

 private:
  void Grow() {
    float share = static_cast<float>(totalWaterEntered) / static_cast<float>(successLimit);
    Flower->localScale = {share, share, 1};
  }

  Ref<SceneObject> Flower, Bud, Bloom;
  float timeToFinishEpisode = 1, finishTimer = 0;  // seconds
  int totalWaterEntered = 0, successLimit = 1;
  bool isSuccess = false;

  COMPONENT(Level180TargetController, Component)
};
FIELDS(Level180TargetController, (Flower, Needed()), (Bud, Needed()), (Bloom, Needed()), timeToFinishEpisode)

// Where water is lost.
class Level180FalseTargetController : public Component {
 public:
  Event<> OnFlooded;

  void Reset(int limit) { totalWaterEntered = 0, failLimit = limit; }

  void OnTriggerEntered(Ref<Collider> other) override {
    if (other->object->tag == Tag::Water && ++totalWaterEntered == failLimit) OnFlooded.RaiseGuarded();
  }

 private:
  int totalWaterEntered = 0, failLimit = 0;

  COMPONENT(Level180FalseTargetController, Component)
};
FIELDS(Level180FalseTargetController)

// What lies in it rides with it.
class Level180LiftController : public Component {
 public:
  void OnTriggerEntered(Ref<Collider> other) override {
    if (IsLiquid(*other->object)) other->object->SetParent(object);
  }
  void OnTriggerLeft(Ref<Collider> other) override {
    if (IsLiquid(*other->object) && other->object->IsActive()) other->object->SetParent(object->Parent());
  }

 private:
  static bool IsLiquid(const SceneObject& thing) { return thing.tag == Tag::Water || thing.tag == Tag::Poison; }

  COMPONENT(Level180LiftController, Component)
};
FIELDS(Level180LiftController)

// Water is carried upstairs to a flower.
class Level180GameController : public ThreeDimWorldControllerBase {
 public:
  void OnFailure() {
    if (hasSucceeded) return;  // what still runs down the drain does no harm any more
    OnFailureDelegate.Raise(0);
    FillAgain(fillAreas);
    ResetTargets();
  }

  void OnCreated() override {
    ViewportLimits = {10, 10};
    Target->OnWatered.Add(this, [this] {
      hasSucceeded = true;
      OnSuccessDelegate.Raise(0);
    });
    Target->OnDriedUp.Add(this, &Level180GameController::OnFailure);
    FalseTarget->OnFlooded.Add(this, &Level180GameController::OnFailure);
  }
  void OnStarted() override { ResetTargets(); }
  void OnFrame() override {
    bool isLifting = std::exchange(liftHeight, Lift->LocalPosition().y) != Lift->LocalPosition().y;
    if (isLifting || LiftHoldsEnough()) refill.Wait();
    else refill.Watch(fillAreas);
  }

 private:
  // What is gathered waits for the player, unless it is too little for the flower: some is always spilt.
  bool LiftHoldsEnough() const {
    constexpr int WithSpilt = 2;
    auto& things = Lift->Children();
    return std::count_if(things.begin(), things.end(), [](auto thing) { return thing->tag == Tag::Water; }) >=
           WithSpilt * Target->Limit();
  }
  void ResetTargets() {
    constexpr float ForDrain = 0.4f;
    int total = 0;
    for (auto& filler : fillAreas) total += filler->particleCount;
    auto share = [total](float part) { return std::max(1, static_cast<int>(static_cast<float>(total) * part)); };
    Target->Reset(share(thirst));
    FalseTarget->Reset(share(ForDrain));
  }

  List<Ref<LiquidFiller>> fillAreas;
  Ref<Level180TargetController> Target;
  Ref<Level180FalseTargetController> FalseTarget;
  Ref<SceneObject> Lift;
  float thirst = 0.4f;  // the share of all water that the flower needs
  Refill refill;
  float liftHeight = 0;
  bool hasSucceeded = false;

  COMPONENT(Level180GameController, ThreeDimWorldControllerBase)
};
FIELDS(Level180GameController, fillAreas, (Target, Needed()), (FalseTarget, Needed()), (Lift, Needed()), thirst)

// Drinks water, but no poison.
class Level182TargetController : public Component {
 public:
  Event<bool> OnFinalized;  // whether all was well

  void Reset() {
    totalWaterEntered = totalPoisonEntered = 0;
    isFinalized = false;
  }

  void OnTriggerEntered(Ref<Collider> other) override {
    constexpr int SuccessLimit = 50, FailLimit = 2;
    if (isFinalized) return;
    if (other->object->tag == Tag::Water) ++totalWaterEntered, Destroy(other->object);
    if (other->object->tag == Tag::Poison) ++totalPoisonEntered;
    bool isPoisoned = totalPoisonEntered >= FailLimit;
    isFinalized = isPoisoned || totalWaterEntered >= SuccessLimit;
    if (isFinalized) OnFinalized.RaiseGuarded(!isPoisoned);
  }

 private:
  int totalWaterEntered = 0, totalPoisonEntered = 0;
  bool isFinalized = false;

  COMPONENT(Level182TargetController, Component)
};
FIELDS(Level182TargetController)

// Two tanks, one cup.
class Level182GameController : public ThreeDimWorldControllerBase {
 public:
  void OnCreated() override {
    ViewportLimits = {10, 10};
    Target->OnFinalized.Add(this, &Level182GameController::End);
  }
  // This level stays for the whole run, and begins anew each time.
  void OnEnabled() override {
    if (std::exchange(hasBegun, true)) Reset();
  }
  void OnFrame() override { refill.Watch(fillAreas); }

 private:
  void End(bool isWell) {
    constexpr float ResetTime = 2;
    if (isWell) return OnSuccessDelegate.Raise(0);
    OnFailureDelegate.Raise(1);
    LaterScaled(this, ResetTime, [this] { Reset(); });
  }
  void Reset() {
    FillAgain(fillAreas);
    Target->Reset();
  }

  List<Ref<LiquidFiller>> fillAreas;  // water, then poison
  Ref<Level182TargetController> Target;
  bool hasBegun = false;
  Refill refill;

  COMPONENT(Level182GameController, ThreeDimWorldControllerBase)
};
FIELDS(Level182GameController, fillAreas, (Target, Needed()))

// Open while nothing stands in it.
class Level183DoorController : public Component {
 public:
  bool IsOpen = false;

  void OnTriggerEntered(Ref<Collider> other) override {
    if (other->object->tag != Tag::Target) return;
    crates.Add(other);
    IsOpen = false;
  }
  void OnTriggerLeft(Ref<Collider> other) override {
    if (crates.Remove(other)) IsOpen = crates.empty();
  }
  void OnDisabled() override { crates.clear(); }  // shown again, it is told of them anew

 private:
  List<Ref<Collider>> crates;  // in the way

  COMPONENT(Level183DoorController, Component)
};
FIELDS(Level183DoorController)

// Somebody must run, urgently: through three doors, the way that is swiped.
class Level183CellManager : public BaseCellManager {
 public:
  void OnFingerSwipe(char direction) {
    if (IsMovingThings()) return;
    if (!IsWaiting() || !earlySwipes.empty()) return earlySwipes.Add(direction);
    if (IsRight(direction)) return RunToDoor();
    Failure();
  }
  // Whoever draws the whole way with one stroke; a wrong turn is no mistake.
  void OnFingerTurn(Ref<Finger> finger) {
    if (!IsMovingThings()) earlySwipes.Add(SwipeListener::GetSwipeDirection(finger->Travel()));
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    SwipeListenerObject->Get<SwipeListener>()->OnFingerSwipeEvent.Add(
        this, [this](char direction, int) { OnFingerSwipe(direction); });
  }
  void OnFrame() override {
    constexpr float Near = 5, ReturningShare = 1.0f / 3;
    while (IsWaiting() && !earlySwipes.empty())
      if (IsRight(earlySwipes.TakeNext())) RunToDoor();  // a wrong one was only too early
    if (state != RunState::Running && state != RunState::Returning) return;
    Vector2 way = Positions[targetStage] - Boy->anchoredPosition;
    float step = Speed * Time::dt * (state == RunState::Returning ? ReturningShare : 1), length = way.Length();
    if (length > step) Boy->anchoredPosition += way * (step / length);
    if (length - step >= Near) return;
    Boy->anchoredPosition = Positions[targetStage];
    Arrive(targetStage);
  }

 private:
  enum class RunState { None, Running, Returning, Finalized };
  static constexpr int Goal = 6;

  bool IsWaiting() const { return state == RunState::None || state == RunState::Returning; }
  bool IsRight(char direction) const { return direction == "NNEESS"[currentStage]; }
  void RunToDoor() {
    targetStage = currentStage | 1;
    Run(RunState::Running);
  }
  void Run(RunState next) {
    state = next;
    if (BoyAnimator) BoyAnimator->Play(next == RunState::Running ? "walk" : "surprised");
  }
  void Arrive(int stage) {
    currentStage = stage;
    if (stage == Goal) {
      state = RunState::Finalized;
      Transitions::BeginSet(ending);
      EndWithSuccess();
    } else if (stage % 2 == 0) {
      Run(RunState::None);
    } else if (Doors[stage / 2]->IsOpen) {
      ++targetStage;
    } else {
      --targetStage;
      Run(RunState::Returning);
    }
  }
  // Whoever drags something does not swipe.
  bool IsMovingThings() const {
    auto drags = object->GetAllDown<Drag>();
    return std::any_of(drags.begin(), drags.end(), [](auto& drag) { return drag->isDragging; });
  }

  List<Vector2> Positions;  // rest, door, rest, door, rest, door, goal
  Ref<SceneObject> Boy, SwipeListenerObject, ending;
  Ref<Skeleton> BoyAnimator;
  float Speed = 900;  // units a second
  List<Ref<Level183DoorController>> Doors;
  int currentStage = 0, targetStage = 0;
  RunState state = RunState::None;
  TouchQueue<char> earlySwipes;

  COMPONENT(Level183CellManager, BaseCellManager)
};
FIELDS(Level183CellManager, Positions, (Boy, Needed()), (SwipeListenerObject, Needed()), ending, BoyAnimator, Speed,
       Doors, OnFingerTurn)

// Waves, as long as a hand holds the phone. It may lie on either side.
class Level185GameController : public ThreeDimWorldControllerBase {
 public:
  void OnFrame() override {
    constexpr float Trembling = 1.5f;
    auto held = Device::acceleration;
    Vector2 tremble{Random::Real(-Trembling, Trembling), 0};
    object->Get<PhysicsSpace2D>()->gravity = Vector2(held) * 9.81f + (IsLying() ? Vector2() : tremble);
    wasInHand |= GyroUtility::IsHeldOtherwise(Orientation::FaceUp, Orientation::FaceDown);
    if (hasSucceeded || !wasInHand || !IsLying()) return;
    hasSucceeded = true;
    OnSuccessDelegate.Raise(0);
  }

 private:
  static bool IsLying() { return !GyroUtility::IsFacedToTheSide(0); }

  bool wasInHand = false, hasSucceeded = false;

  COMPONENT(Level185GameController, ThreeDimWorldControllerBase)
};
FIELDS(Level185GameController)
