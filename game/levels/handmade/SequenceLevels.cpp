/*
 * Small puzzle levels where input changes state, a check judges it, and the outcome goes to the
 * base manager as a next step, a success or a failure, or begins a transition. Several run on
 * their own, but the falling stone is shared out: FirstPinController releases the rock, and
 * TrapController tells Level181CellManager when a Target enters. The methods named in FIELDS can
 * be called from the level's own data, so some have no caller here. Flags such as hasEnded,
 * isFinished and solved keep a level from being decided twice.
 */
#include <limits>

#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "game/features/appstore/RateManager.hpp"
#include "game/foundation/UtilityExtensions.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/levels/framework/kinds/DropCellManagers.hpp"

using Core::Managers::AudioManager, Core::Managers::LevelManager, Core::Managers::RateManager;

// One thing after another: milk before the jump, all cats before the check, the pin before the rock.

class Level189CellManager : public CollisionInputCellManager {
 public:
  // The milk counts at once, while the growing still takes time. Grow holds the jump button off
  // meanwhile, so that no jump starts from a half-grown kid.
  void OnMilkGiven() {
    isMilkGiven = true;
    Start(Grow());
  }
  void OnJumpButtonClick() {
    if (_jumpButton->interactable) Start(Jump());
  }
  // Moves kid only; Jump settles the outcome and plays the animation without calling this or
  // FailJump.
  void SuccesJump() {
    Sequence::Make(this)->Append(JumpTo({-227, 556}, 150, 1))->Append(JumpTo({385, 454}, 300, 1.5f));
  }
  // The last, straight move sets kid down at {-430, 466}, because Jump hands the button back after
  // a failure and another try may follow.
  void FailJump() {
    Sequence::Make(this)
        ->Append(JumpTo({-227, 524}, 150, 1))
        ->Append(JumpTo({118, -305}, 400, 1.5f))
        ->Append(Tweens::MoveAnchored(kid, {-430, 466}, 1));
  }

 private:
  // The button stays off for 0.5 + 1.8 = 2.3 seconds. The milk box goes last, once the grown kid's
  // animation 2 has begun.
  Routine Grow() {
    _jumpButton->interactable = false;
    Transitions::BeginOnly(_graphicColorTransition);
    co_await Seconds{0.5f};
    PlayOnce(_childGrowUp);
    PlaySkeletonAnimation(1);
    co_await Seconds{1.8f};
    PlaySkeletonAnimation(2);
    _jumpButton->interactable = true;
    _milkBox->SetActive(false);
  }
  // Switching the button off first stops a second click from starting another jump. Only the
  // failing way switches it on again, after going back to animation 0; success leaves it off.
  Routine Jump() {
    _jumpButton->interactable = false;
    PlayOnce(_jump);
    if (isMilkGiven) {
      AnnounceSuccess();
      PlaySkeletonAnimation(3);
      co_await Seconds{4};
      EndWithSuccess();
    } else {
      LevelManager::SendLevelFailStart();
      PlaySkeletonAnimation(4);
      co_await Seconds{2.5f};
      EndWithFailure();
      PlaySkeletonAnimation(0);
      _jumpButton->interactable = true;
    }
  }
  // The source and the clips aren't marked Needed, so a level without them stays silent here.
  void PlayOnce(const Ref<SoundClip>& clip) {
    if (_audioSource && clip && AudioManager::Instance()->IsSfxOn()) _audioSource->PlayOneShot(clip);
  }
  // Of the anchored position, in an arc.
  Ref<Tween> JumpTo(Vector2 place, float height, float time) {
    // Shared by the tween's callbacks, which outlive this call. The start is read when the tween
    // first runs, not here: a sequence is built in one go, and its second jump has to begin where
    // the first one landed.
    auto from = std::make_shared<Vector2>();
    auto share = std::make_shared<float>(0.0f);
    return Tweens::Value(
               this, [share] { return *share; },
               [this, from, share, place, height](float now) {
                 if (*share == 0) *from = kid->anchoredPosition;
                 *share = now;
                 // The added height is 0 at both ends and equals height halfway. With height 150,
                 // a quarter of the way gives 4 * 150 * 0.25 * 0.75 = 112.5, and half gives 150.
                 kid->anchoredPosition = Lerp(*from, place, now) + Vector2{0, 4 * height * now * (1 - now)};
               },
               1.0f, time)
        ->SetEase(Ease::Linear);
  }

  Ref<SoundSource> _audioSource;
  Ref<Transition> _graphicColorTransition;
  Ref<SoundClip> _childGrowUp, _jump;
  Ref<Button> _jumpButton;
  Ref<SceneObject> _milkBox, kid;
  bool isMilkGiven = false;

  COMPONENT(Level189CellManager, CollisionInputCellManager)
};
FIELDS(Level189CellManager, _audioSource, _graphicColorTransition, _childGrowUp, _jump, (_jumpButton, Needed()),
       (_milkBox, Needed()), (kid, Needed()), OnMilkGiven, OnJumpButtonClick, SuccesJump, FailJump)

// Every answer is right; the best one may lead to the store.
class Level5CellManager : public BaseCellManager {
 public:
  // Each click is passed to RateManager first. The level then moves on by one of three ways: after
  // the popup, after a delay of 1 if there is a skeleton, or at once.
  void RateButton(int rate) {
    RateManager::OnRateClickInGame(rate);
    if (rate == Best && !RateManager::IsRateUsClicked()) {
      LogOf(*this).Info("Requesting rate..");
      // The answer can come after the level is gone, hence the Ref that is tested before use.
      // NextStep is left to this callback, so the method returns without taking the step itself.
      RateManager::CallNativePopup([self = Ref<Level5CellManager>(this)] {
        if (self) self->NextStep();
      });
      return ShowRate(rate);
    }
    ShowRate(rate);
    if (_skeletonAnimationController) DelayedNextStep(1);
    else NextStep();
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    if (_skeletonAnimationController) LaterScaled(this, 0.75f, [this] { PlaySkeletonAnimation(1); });
  }

 private:
  static constexpr int Best = 5;

  // A level may use either kind of text; whichever is set shows the number.
  void ShowRate(int rate) {
    for (auto& text : {Ref<TextGraphic>(targetText), Ref<TextGraphic>(tmpTargetText)})
      if (text) text->text = std::to_string(rate);
  }

  Ref<PlainText> targetText;
  Ref<RichText> tmpTargetText;

  COMPONENT(Level5CellManager, BaseCellManager)
};
FIELDS(Level5CellManager, targetText, tmpTargetText, RateButton)

// Three cats on one newspaper. The scene's last transition solves the level.
class Level121CellManager : public BaseCellManager {
 public:
  void NextThing() {
    // Both leftX and leftY are bounds on x, and the bounds themselves are outside: with -250 and
    // 50, a cat at x = 49 is in place and one at 50 is not.
    auto isInPlace = [this](const Ref<SceneObject>& cat) {
      auto place = cat->anchoredPosition;
      return place.x > leftX && place.x < leftY && place.y < top;
    };
    if (isInPlace(catFirst) && isInPlace(catSecond) && isInPlace(catThird)) Transitions::BeginOnly(transition);
    else Failure();
  }

 private:
  Ref<SceneObject> catFirst, catSecond, catThird;
  Ref<Transition> transition;
  float leftX = -250, leftY = 50;  // from, to
  // By default there is no limit upwards; a level sets one only if height matters.
  float top = std::numeric_limits<float>::max();

  COMPONENT(Level121CellManager, BaseCellManager)
};
FIELDS(Level121CellManager, catFirst, catSecond, catThird, transition, leftX, leftY, top, NextThing)

// A stone in love falls when the pin is out.
class Level181CellManager : public BaseCellManager {
 public:
  // TrapController calls this on each entry of a Target, so everything after the first call is
  // ignored.
  void OnSuccess() {
    if (std::exchange(hasEnded, true)) return;
    AnnounceSuccess();
    if (_skeletonAnimationController) {
      LaterScaled(this, 0.5f, [this] { PlaySkeletonAnimation(1), DelayedNextStep(2); });
    } else {
      // Without a skeleton nothing has to be waited for, so the hearts, the transition and the
      // ending all start together.
      HeartSpawner->SetActive(true);
      Transitions::BeginSet(object);
      EndWithSuccess();
    }
  }

 private:
  Ref<SceneObject> HeartSpawner;
  bool hasEnded = false;

  COMPONENT(Level181CellManager, BaseCellManager)
};
FIELDS(Level181CellManager, (HeartSpawner, Needed()))

class FirstPinController : public Component {
 public:
  // Kinematic bodies ignore gravity, which keeps the rock up until the pin is out.
  void OnCreated() override { rockObject->Get<Body2D>()->type = BodyType::Kinematic; }
  void OnFrame() override {
    constexpr float End = 400, SlideTime = 0.15f;
    auto place = object->LocalPosition();
    // The flag makes the release happen once; the pin stays above out afterwards and would
    // otherwise trigger it every frame.
    if (!isMovementAllowed || place.y < out) return;
    isMovementAllowed = false;
    // The drag goes off before the slide, or the finger and the tween would both set the pin's
    // position.
    if (auto drag = object->Get<Drag>()) drag->SetEnabled(false);
    Tweens::MoveLocal(object, {place.x, End, 0}, SlideTime);
    // Under the pin's parent, the rock no longer follows the pin's slide. Only then is it made
    // Dynamic and left to fall.
    rockObject->SetParent(object->Parent());
    rockObject->Get<Body2D>()->type = BodyType::Dynamic;
  }

 private:
  Ref<SceneObject> rockObject;
  float out = 395;  // so high it is clear of the ground, and slides on by itself
  bool isMovementAllowed = true;

  COMPONENT(FirstPinController, Component)
};
FIELDS(FirstPinController, (rockObject, Needed()), out)

class SecondPinController : public Component {
 public:
  void StartMove(Vector2 targetDistance, float duration) { Start(Move(targetDistance, duration)); }
  void Pull() { StartMove(way, time); }  // for calls written in the level

 private:
  // Positions are worked out from the start, not added up, so uneven frames cause no drift. With a
  // duration of 0.5 and frames of 0.2, the shares are 0, 0.4 and 0.8.
  Routine Move(Vector2 way, float duration) {
    Vector2 from = object->LocalPosition();
    for (float t = 0; t < duration; t += Time::dt) {
      object->SetLocalPosition(from + way * (t / duration));
      co_await NextFrame{};
    }
    // The loop stops short of the full share, so the end is set exactly. A duration of 0 skips the
    // loop, and its division, and lands here directly.
    object->SetLocalPosition(from + way);
  }

  Vector2 way;
  float time = 0.5f;

  COMPONENT(SecondPinController, Component)
};
FIELDS(SecondPinController, way, time, Pull)

class TrapController : public Component {
 public:
  // Only objects tagged Target count. CellObject has to carry the Level181CellManager that is
  // told.
  void OnTriggerEntered(Ref<Collider> other) override {
    constexpr float Stuck = 100;
    if (other->object->tag != Core::Tag::Target) return;
    // Strong damping soon stops the spin of what has fallen in.
    if (auto body = other->object->Get<Body2D>()) body->angularDamping = Stuck;
    CellObject->Get<Level181CellManager>()->OnSuccess();
  }

 private:
  Ref<SceneObject> CellObject;

  COMPONENT(TrapController, Component)
};
FIELDS(TrapController, (CellObject, Needed()))

// Hearts rise left and right.
class HeartSpawnController : public Component {
 public:
  void OnFrame() override {
    constexpr float Aside = 20;
    spawnTimer -= Time::dt;
    if (spawnTimer >= 0) return;
    // Starts afresh instead of carrying the overshoot over, so a long frame yields one heart and
    // not a burst of them.
    spawnTimer = spawnInterval;
    auto heart = Copy(HeartGo, object);
    heart->SetActive(true);
    // The first heart goes to x = -20, the next to 20, and so on in turn.
    heart->SetLocalPosition({lastSpawnOnRight ? Aside : -Aside, 0, 0});
    lastSpawnOnRight = !lastSpawnOnRight;
    Tweens::MoveLocalAxis(heart, Axis::Y, targetHeight, duration)->SetEase(Ease::Linear);
    if (auto image = heart->Get<Image>()) Tweens::Fade(image, 0, duration)->SetEase(Ease::Linear);
    // Removed just as the rise and the fade end. With a duration of 1 and an interval of 0.2,
    // about five hearts exist at a time.
    Destroy(heart, duration);
  }

 private:
  Ref<SceneObject> HeartGo;
  float targetHeight = 100, duration = 1, spawnInterval = 0.2f, spawnTimer = 0.2f;
  bool lastSpawnOnRight = false;

  COMPONENT(HeartSpawnController, Component)
};
FIELDS(HeartSpawnController, HeartGo, targetHeight, duration, spawnInterval, spawnTimer)

// Sticks slide between lanes until they read the right number. Horizontal ones slide up and down, upright ones
// sideways.
class Level13CellManager : public BaseCellManager {
 public:
  // Has to run before the bar is moved, as Slide sends a refused bar back to this position.
  void SaveStartPosition(Ref<SceneObject> rect) { starts[rect] = rect->anchoredPosition; }
  void HorizontalPick(Ref<SceneObject> rect) {
    Slide(rect, Axis::Y, LaneOf(rect->anchoredPosition.y, horizontalLocations), HorizontalPlace(*rect), horizontalList,
          horizontalLocations);
  }
  void VerticalPick(Ref<SceneObject> rect) {
    Slide(rect, Axis::X, LaneOf(rect->anchoredPosition.x, verticalLocations), VerticalPlace(*rect), verticalList,
          verticalLocations);
  }
  // The horizontal bars must match in either case. An empty otherVerticalList matches nothing,
  // since verticalList has eight entries after OnStarted.
  bool CheckCorrectAnswer() const {
    bool isRight = verticalList == finalVerticalList || verticalList == otherVerticalList;
    return isRight && horizontalList == finalHorizontalList;
  }
  // Once the base step brings stepSize to questionStepSize, further calls do nothing, whether they
  // come from a slide or from a typed number.
  void NextStep() override {
    if (isFinished) return;
    BaseCellManager::NextStep();
    isFinished = stepSize == questionStepSize;
  }
  void NextStepWithValues(const List<std::string>& values) override {
    int number;
    // Input that gives no number is neither right nor wrong.
    if (!TryGetInputValue(number, values)) return;
    if (number == answer || number == otherAnswer) NextStep();
    else Failure();
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    RefreshLocations();
  }

 private:
  static constexpr int HorizontalLanes = 3, VerticalLanes = 4, Nowhere = -1;

  // Takes the first lane closer than offsetPos. Lanes at least twice that apart, 200 by default,
  // can't both fit.
  int LaneOf(float place, const List<float>& lanes) const {
    for (int i = 0; i < lanes.Count(); ++i)
      if (std::abs(lanes[i] - place) < offsetPos) return i;
    return Nowhere;
  }
  // Places 0 to 2 are the lanes at x <= 0, and 3 to 5 the same lanes at x > 0: lane 1 at x = 40
  // gives 1 + 3 = 4. The lane limit keeps the index inside horizontalList.
  int HorizontalPlace(const SceneObject& bar) const {
    int lane = LaneOf(bar.anchoredPosition.y, horizontalLocations);
    if (lane == Nowhere || lane >= HorizontalLanes) return Nowhere;
    return bar.anchoredPosition.x <= 0 ? lane : lane + HorizontalLanes;
  }
  // Here y > 0 comes first: lane 2 at y = -50 gives 2 + 4 = 6.
  int VerticalPlace(const SceneObject& bar) const {
    int lane = LaneOf(bar.anchoredPosition.x, verticalLocations);
    if (lane == Nowhere || lane >= VerticalLanes) return Nowhere;
    return bar.anchoredPosition.y > 0 ? lane : lane + VerticalLanes;
  }
  void RefreshLocations() {
    verticalList = List<int>(2 * VerticalLanes, 0), horizontalList = List<int>(2 * HorizontalLanes, 0);
    for (auto& bar : horizontalObjects)
      if (int place = HorizontalPlace(*bar); place != Nowhere) horizontalList[place] = 1;
    for (auto& bar : verticalObjects)
      if (int place = VerticalPlace(*bar); place != Nowhere) verticalList[place] = 1;
  }
  // Into its lane, or back if another bar is there. Its own place from before the drag counts as taken, too.
  void Slide(const Ref<SceneObject>& bar, Axis axis, int lane, int place, const List<int>& taken,
             const List<float>& lanes) {
    constexpr float Time = 0.5f;
    // The list still shows the state before this drag, as it is refreshed only further down. A bar
    // dropped outside the lanes has no place, so it stays where it is and fills none.
    if (place != Nowhere && taken[place])
      Tweens::MoveAnchoredAxis(bar, axis, axis == Axis::X ? starts[bar].x : starts[bar].y, Time)->OnComplete([this] {
        // The refresh below sees a refused bar where it was dropped, so the lists are read again
        // once it is back.
        RefreshLocations();
      });
    else if (place != Nowhere) Tweens::MoveAnchoredAxis(bar, axis, lanes[lane], Time);
    // An accepted bar is already within offsetPos of its lane, so it counts before its slide is
    // over.
    RefreshLocations();
    if (CheckCorrectAnswer()) NextStep();
  }

  int answer = 0, otherAnswer = -1;
  List<float> horizontalLocations, verticalLocations;
  List<Ref<SceneObject>> horizontalObjects, verticalObjects;
  List<int> verticalList, horizontalList;
  // Read by place: the vertical one wants lanes 0, 1 and 2 at y > 0, and lanes 1 and 3 at the
  // other half.
  List<int> finalVerticalList{1, 1, 1, 0, 0, 1, 0, 1}, finalHorizontalList{1, 1, 1, 1, 1, 1};
  List<int> otherVerticalList;  // is as good, and reads otherAnswer
  float offsetPos = 100;
  OrderedMap<Ref<SceneObject>, Vector2> starts;  // of those that are dragged, perhaps by several fingers
  bool isFinished = false;

  COMPONENT(Level13CellManager, BaseCellManager)
};
FIELDS(Level13CellManager, answer, otherAnswer, horizontalLocations, verticalLocations, horizontalObjects,
       verticalObjects, finalVerticalList, finalHorizontalList, otherVerticalList, offsetPos, SaveStartPosition,
       HorizontalPick, VerticalPick)

// A code of four digits, judged when the panel is closed.
class Level555CellManager : public BaseCellManager {
 public:
  // Fills the first empty input, so inputs must not be empty and are filled in list order.
  void Write(int digit) {
    if (solved) return;
    // A digit typed after a full entry starts a new one: 1, 2, 3, 4 and then 5 leaves just 5.
    if (!inputs.back()->text.empty()) Clear();
    for (auto& input : inputs) {
      if (!input->text.empty()) continue;
      input->text = std::to_string(digit);
      break;
    }
    if (!inputs.back()->text.empty()) Transitions::BeginSet(fullTransition);
  }
  // A short entry is judged like any other and is wrong. Wrong entries are wiped for the next try,
  // while the right one stays and locks both methods.
  void CloseWindow() {
    if (solved) return;
    std::string entry;
    for (auto& input : inputs) entry += input->text;
    solved = entry == "7358";
    Transitions::BeginSet(solved ? finalTransition : wrongTransition);
    if (!solved) Clear();
  }

 private:
  void Clear() {
    for (auto& input : inputs) input->text.clear();
  }

  List<Ref<RichText>> inputs;
  Ref<SceneObject> finalTransition, wrongTransition;
  Ref<SceneObject> fullTransition;  // once all is typed: the panel asks to be closed
  bool solved = false;

  COMPONENT(Level555CellManager, BaseCellManager)
};
FIELDS(Level555CellManager, inputs, finalTransition, wrongTransition, fullTransition, Write, CloseWindow)
