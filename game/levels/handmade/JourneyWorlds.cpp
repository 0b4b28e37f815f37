/*
 * Runs three levels on simulated drops and a rolling rock, and brings each back to its start after
 * a failed try. Two helpers carry the first two levels: one remembers where draggable things
 * began, the other opens a tank when its bar has been pulled away. They are made in OnStarted,
 * which therefore has to run before OnFrame or ResetGame. In these two levels a frame first looks
 * at the tanks and then at the drops, and a failure resets after a pause kept in a handle, so an
 * earlier reset can cancel it. The level with the rock goes from drawing to rolling to judging and
 * resets at once.
 */
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/scene/Layers.hpp"
#include "engine/time/Time.hpp"
#include "engine/touch/Drag.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/DrawLineController.hpp"
#include "game/levels/framework/toolkit/Liquids.hpp"
#include "game/levels/framework/toolkit/SwipeListener.hpp"
#include "game/levels/framework/toolkit/TouchQueue.hpp"

// Wembo's journey: episodes in which things flow, roll and fall.

namespace {

// What the player has pulled away, or moved: it goes back for the next try.
class LooseThings {
 public:
  // Has to be made while the things are still in their first places, for these are what Reset
  // returns to. Things and homes share their index.
  explicit LooseThings(const List<Ref<SceneObject>>& things) : things(things) {
    for (auto& thing : things) homes.Add(thing->anchoredPosition);
  }
  Vector2 Way(int index) const { return things[index]->anchoredPosition - homes[index]; }
  void Reset() {
    for (int i = 0; i < things.Count(); ++i) {
      // The drag is ended first, or a finger still holding the thing would carry it off again.
      // Each thing needs a Drag for this.
      things[i]->Get<Drag>()->EndDrag();
      things[i]->anchoredPosition = homes[i];
      things[i]->SetActive(true);
    }
  }

 private:
  List<Ref<SceneObject>> things;
  List<Vector2> homes;
};

// Tanks, each held by a bar. What is pulled a little comes off, and the picture of the liquid becomes drops that fall.
class Tanks {
 public:
  Tanks(const List<Ref<SceneObject>>& bars, const List<Ref<SceneObject>>& contents,
        const List<Ref<LiquidFiller>>& areas)
      : bars(bars), contents(contents), areas(areas), places(bars) {}
  void Watch() {
    constexpr float Loose = 15, DrainTime = 0.4f;
    for (int i = 0; i < bars.Count(); ++i) {
      // An inactive bar marks a tank that is already open, so each one opens once a try. A bar
      // pulled by 15 still holds, and beyond that it comes off.
      if (!bars[i]->IsActive() || places.Way(i).Length() <= Loose) continue;
      bars[i]->SetActive(false);
      areas[i]->object->SetActive(true);
      Tweens::ScaleAxis(contents[i], Axis::Y, 0, DrainTime);
    }
  }
  void Reset() {
    places.Reset();
    // The draining may still be running and would shrink the content again, so it is killed before
    // the scale is set. The contents are expected to have scale 1 when full.
    for (auto& content : contents) Tweens::KillAll(content), content->localScale = {1, 1, 1};
    for (auto& area : areas) area->object->SetActive(false), area->ResetParticles();
  }

 private:
  List<Ref<SceneObject>> bars, contents;
  List<Ref<LiquidFiller>> areas;
  LooseThings places;
};

}  // namespace

// Seven colours for a rainbow that was washed too hot: the innermost stripe comes first.
class WJLevel5CellManager : public BaseCellManager {
 public:
  // Stops a reset that is still waiting, so that one asked for earlier isn't followed by a second
  // in the middle of the new try.
  void ResetGame() override {
    constexpr float FadeTime = 0.5f;
    pendingReset.Stop();
    Transitions::BeginSet(beginning);
    tanks->Reset();
    for (auto& part : rainbowParts) Tweens::Field(part, &Image::fillAmount, 0, FadeTime)->SetEase(Ease::Linear);
    collected.assign(fillAreas.size(), 0);
    isOver = false;
  }

  void OnEnabled() override {
    BaseCellManager::OnEnabled();
    Start(ShowWhoseTurnItIs());
  }
  void OnStarted() override {
    BaseCellManager::OnStarted();
    tanks.emplace(bars, contents, fillAreas);
    collected.assign(fillAreas.size(), 0);
  }
  void OnFrame() override {
    tanks->Watch();
    float end = collector->WorldPosition().y;
    for (int i = 0; i < fillAreas.Count(); ++i)
      for (auto& drop : fillAreas[i]->Particles()) {
        if (!drop->IsActive() || drop->WorldPosition().y > end) continue;
        // Switched off so that a drop counts once. Drops that arrive after the end or a mistake
        // are still taken away, but no longer counted, so one mistake doesn't become several.
        drop->SetActive(false);
        if (!isOver) Collect(i);
      }
  }

 private:
  // The next stripe blinks now and then, until its colour is on the way: the smallest one first.
  Routine ShowWhoseTurnItIs() {
    constexpr float FirstPause = 0.8f, Pause = 2.5f;
    for (float pause = FirstPause;; pause = Pause) {
      co_await Seconds{pause};
      // Searches from the innermost stripe outwards for one without a drop. Before OnStarted the
      // list is empty, next is -1 and nothing blinks.
      int next = collected.Count() - 1;
      while (next >= 0 && collected[next] > 0) --next;
      if (next >= 0 && !isOver && bars[next]->IsActive()) Blink(whiteStripes[next]);
    }
  }
  static void Blink(const Ref<Image>& stripe) {
    constexpr Color Dark{0.6f, 0.65f, 0.74f, 1};
    constexpr float Time = 0.2f;
    constexpr int ThereAndBackThrice = 6;
    // Six runs of 0.2 seconds take 1.2, well within the pause of 2.5, and the even number brings
    // the stripe back to its own colour.
    Tweens::Tint(stripe, Dark, Time)->SetLoops(ThereAndBackThrice, LoopKind::BackAndForth);
  }
  void Collect(int liquid) {
    // A colour is in turn when each stripe further in has at least one drop; it needn't be full.
    // With 0, 0, 4 collected, a drop for stripe 1 is fine, but one for stripe 0 fails because
    // stripe 1 has none.
    bool isInTurn = std::find(collected.begin() + liquid + 1, collected.end(), 0) == collected.end();
    if (!isInTurn) return Fail();
    ++collected[liquid];
    // With 12 of 40 drops the stripe is filled to 0.3.
    rainbowParts[liquid]->fillAmount = static_cast<float>(collected[liquid]) / static_cast<float>(TotalOf(liquid));
    for (int i = 0; i < fillAreas.Count(); ++i)
      if (collected[i] < TotalOf(i)) return;
    isOver = true;
    Transitions::BeginSet(ending);
    EndWithSuccess(endingTime);
  }
  void Fail() {
    constexpr float Pause = 2;
    isOver = true;
    Transitions::BeginSet(mistake);
    EndWithFailure();
    pendingReset = Later(this, Pause, [this] { ResetGame(); });
  }
  // There are none before the tank is open.
  int TotalOf(int liquid) const { return std::max(1, fillAreas[liquid]->Particles().Count()); }

  List<Ref<LiquidFiller>> fillAreas;  // one for each stripe, from the outermost
  List<Ref<Image>> rainbowParts, whiteStripes;
  List<Ref<SceneObject>> bars, contents;
  Ref<SceneObject> collector, beginning, mistake, ending;  // the first of three puts back what the last one moves
  float endingTime = 1.8f;
  std::optional<Tanks> tanks;
  List<int> collected;
  Handle pendingReset;
  bool isOver = false;

  COMPONENT(WJLevel5CellManager, BaseCellManager)
};
FIELDS(WJLevel5CellManager, fillAreas, rainbowParts, whiteStripes, bars, contents, (collector, Needed()), beginning,
       mistake, ending, endingTime)

// Through the hot mountain: swipes send Wembo from place to place, floors can be taken away, and water makes a path of
// lava. A SwipeListener is on the same object.
class WJLevel9CellManager : public BaseCellManager {
 public:
  void ResetGame() override {
    pendingReset.Stop();
    swipes.clear();
    Transitions::BeginSet(beginning);
    tanks->Reset();
    floors->Reset();
    // Sink may still be pulling him down; its movement has to end before SetIndex puts him back on
    // his first place.
    Tweens::KillAll(wembo);
    SetIndex(0);
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    // Whoever pulls something does not swipe, not even when it has come off on the way.
    object->Get<SwipeListener>()->OnFingerSwipeEvent.Add(this, [this](char way, int) {
      if (!isPulling) swipes.Add(way);
    });
    // The mark is cleared by the next touch and not by the end of the drag, so a swipe reported
    // when the finger lifts is still ignored.
    Touch::FingerDown.Add(this, [this](Ref<Finger>) { isPulling = false; });
    for (auto& drag : object->GetAllDown<Drag>()) drag->begin.Add(this, [this] { isPulling = true; });
    // The order matters: the first bar and content belong to the lava, the second to the water.
    tanks.emplace(bars, contents, List<Ref<LiquidFiller>>{lava, water});
    floors.emplace(looseFloors);
    SetIndex(0);
  }
  void OnFrame() override {
    tanks->Watch();
    // Comes before the drops on him are counted, so what turns to stone in this frame no longer
    // burns him.
    Cool();
    while (currentWemboState == WemboState::Idle && !swipes.empty()) GoToDirection(swipes.TakeNext());
    // While he waits, sinks or has finished, neither drops nor floors can do anything to him.
    // Swipes made meanwhile stay in the queue; at rest, one that leads nowhere is used up and the
    // next is tried.
    if (currentWemboState != WemboState::Idle && currentWemboState != WemboState::Moving) return;
    if (IsWet(*lava, LavaFailureMin) || IsWet(*water, WaterFailureMin)) return WemboFailed();
    FallThroughFloors();
    if (currentWemboState == WemboState::Moving) Walk();
  }

 private:
  enum class WemboState { Waiting, Idle, Moving, Failure, Success };
  struct Way {
    int from;
    char direction;
    int to;
  };
  // Places 2 and 5 can't be reached by a swipe, just by falling. The way through is 0, fall to 2,
  // W to 4, fall to 5, E to 6, while E from 0 ends in the trap.
  static constexpr Way Ways[] = {{0, 'E', 1}, {2, 'E', 3}, {2, 'W', 4}, {3, 'W', 4}, {4, 'E', 3}, {5, 'E', 6}};
  static constexpr int Trap = 1, BeforePit = 5, Exit = 6;
  static constexpr int LavaFailureMin = 10, WaterFailureMin = 12;  // drops on him at the same time
  static constexpr float RestTime = 0.5f;

  // Puts him on a place at once and lets him rest for half a second before he obeys. Stopping the
  // old handle also cancels the failure that Sink has put off.
  void SetIndex(int node) {
    currentIndex = targetIndex = node;
    wembo->anchoredPosition = Nodes[node]->anchoredPosition;
    currentWemboState = WemboState::Waiting;
    rest.Stop();
    rest = Later(this, RestTime, [this] { currentWemboState = WemboState::Idle; });
  }
  void GoToDirection(char direction) {
    for (auto& way : Ways)
      if (way.from == currentIndex && way.direction == direction) return GoToIndex(way.to);
  }
  void GoToIndex(int node) {
    targetIndex = node;
    currentWemboState = WemboState::Moving;
  }
  void FallThroughFloors() {
    constexpr int Upper = 0, UnderUpper = 2, Lower = 4, UnderLower = 5;
    // No way leads to the upper place, so having it as target means he is standing there. The
    // lower one can be a target while he is still walking, so there currentIndex is asked too. The
    // new target keeps a fall from starting twice.
    if (targetIndex == Upper && IsGone(0)) GoToIndex(UnderUpper);
    if (targetIndex == Lower && currentIndex == Lower && IsGone(1)) GoToIndex(UnderLower);
  }
  // No longer under his feet.
  bool IsGone(int floor) const {
    constexpr float Beside = 110, Below = 40;
    Vector2 way = floors->Way(floor);
    // Moved by 100 sideways and 30 down a floor still carries him; 41 down alone is enough to lose
    // it.
    return std::fabs(way.x) > Beside || std::fabs(way.y) > Below;
  }
  void Walk() {
    Vector2 way = Nodes[targetIndex]->anchoredPosition - wembo->anchoredPosition;
    float step = speed * Time::dt, length = way.Length();
    // Asked on each frame of the last way, before the step, so he sinks where the pit begins and
    // not at its far side.
    if (currentIndex == BeforePit && targetIndex == Exit && IsOverPit() && !IsPitFilled()) return Sink();
    // At speed 500 a frame of 0.02 seconds gives a step of 10; with 200 to go he moves by a
    // twentieth of the way. When no more than a step is left he is put exactly on the place, which
    // also avoids dividing by a length of zero.
    if (length > step) {
      wembo->anchoredPosition += way * (step / length);
      return;
    }
    wembo->anchoredPosition = Nodes[targetIndex]->anchoredPosition;
    currentIndex = targetIndex;
    if (currentIndex == Trap) return WemboFailed();
    currentWemboState = currentIndex == Exit ? WemboState::Success : WemboState::Idle;
    if (currentIndex != Exit) return;
    Transitions::BeginSet(ending);
    EndWithSuccess(endingTime);
  }
  // What is not firm doesn't carry him.
  void Sink() {
    constexpr float Time = 0.35f, Depth = 36;
    // Set before the movement, so that OnFrame neither walks him on nor lets him fail a second
    // time while he sinks.
    currentWemboState = WemboState::Failure;
    Tweens::MoveAnchored(wembo, pit->anchoredPosition - Vector2{0, Depth}, Time);
    rest = Later(this, Time, [this] { WemboFailed(); });
  }
  void WemboFailed() {
    currentWemboState = WemboState::Failure;
    Transitions::BeginSet(mistake);
    EndWithFailure();
    pendingReset = Later(this, RestTime, [this] { ResetGame(); });
  }

  // Lava that meets water, or what has cooled already, turns to stone; the water is gone.
  void Cool() {
    constexpr float Touching = 1.15f;
    auto& drops = lava->Particles();
    if (drops.empty()) return;
    // World units, taken from the first drop for them all: a little more than one width between
    // centres counts as touching.
    float reach = Touching * drops[0]->Size().x * object->WorldScale().x;
    std::vector<Vector2> places;
    for (auto& drop : drops) places.push_back(drop->WorldPosition());
    auto hardenNear = [&](Vector2 place) {
      bool isNear = false;
      for (size_t i = 0; i < places.size(); ++i)
        if ((places[i] - place).Length() < reach) Harden(*drops[i]), isNear = true;
      return isNear;
    };
    // Stones remain among the lava drops, so water that reaches one of them is used up as well.
    for (auto& drop : water->Particles())
      if (drop->IsActive() && hardenNear(drop->WorldPosition())) drop->SetActive(false);
    // Stone passes its hardness on to its neighbours. A drop hardened here and later in the list
    // passes it on in the same frame, an earlier one in the next, so a connected puddle sets
    // within a few frames.
    for (size_t i = 0; i < places.size(); ++i)
      if (drops[i]->layer == Cinder) hardenNear(places[i]);
  }
  void Harden(SceneObject& drop) {
    // The layer is the mark of stone: the cooling, the filling of the pit and the count of burning
    // drops all go by it.
    drop.layer = Cinder;
    drop.Get<Image>()->color = stoneColor;
  }
  bool IsPitFilled() const {
    auto& drops = lava->Particles();
    auto stones = std::count_if(drops.begin(), drops.end(), [](auto& drop) { return drop->layer == Cinder; });
    // More than half of all the lava has to be stone, wherever it lies: of 40 drops, 21. Without
    // any drops 0 > 0 is false and the pit stays open.
    return stones * 2 > drops.Count();
  }
  bool IsOverPit() const { return std::fabs(wembo->anchoredPosition.x - pit->anchoredPosition.x) < pit->Size().x / 2; }
  bool IsWet(const LiquidFiller& liquid, int enough) const {
    constexpr float Feet = 20;
    Vector2 size = wembo->Size(), feet = wembo->WorldPosition();
    float scale = wembo->WorldScale().x;
    auto isOnHim = [&](auto& drop) {
      // Counted from his feet in his own units, so his scale doesn't matter. Drops lower than 20
      // merely lie on the ground around him and don't count.
      Vector2 place = (Vector2(drop->WorldPosition()) - feet) / scale;
      return drop->IsActive() && drop->layer != Cinder && std::fabs(place.x) < size.x / 2 && place.y > Feet &&
             place.y < size.y;
    };
    auto& drops = liquid.Particles();
    return std::count_if(drops.begin(), drops.end(), isOnHim) >= enough;
  }

  static inline const int Cinder = Layers::Number("CinderEffectLayer");

  Ref<LiquidFiller> water, lava;
  List<Ref<SceneObject>> Nodes, looseFloors, bars, contents;
  Ref<SceneObject> wembo, pit, beginning, mistake, ending;  // the first of three puts back what the last one moves
  Color stoneColor;
  float speed = 500, endingTime = 1.8f;
  std::optional<Tanks> tanks;
  std::optional<LooseThings> floors;
  int currentIndex = 0, targetIndex = 0;
  WemboState currentWemboState = WemboState::Waiting;
  TouchQueue<char> swipes;
  bool isPulling = false;
  Handle rest, pendingReset;

  COMPONENT(WJLevel9CellManager, BaseCellManager)
};
FIELDS(WJLevel9CellManager, (water, Needed()), (lava, Needed()), Nodes, looseFloors, bars, contents, (wembo, Needed()),
       (pit, Needed()), beginning, mistake, ending, stoneColor, speed, endingTime)

// A tired rock needs a slide to its bed: one line, which becomes solid when the finger lifts. A DrawLineController is
// on the same object.
class WJLevel13CellManager : public BaseCellManager {
 public:
  void ResetGame() override {
    // A solved level stays solved. Otherwise the rock is held still first and then put back, so
    // that it doesn't start with what is left of its motion.
    if (currentGameState == LoveBallGameState::Finalized) return;
    rock->type = BodyType::Static;
    rock->velocity = {}, rock->angularVelocity = 0;
    rock->object->anchoredPosition = rockInitialLocation;
    rock->object->SetLocalAngles({});
    ground->object->SetActive(false);
    Draw(true);
  }

  void OnStarted() override {
    BaseCellManager::OnStarted();
    rockInitialLocation = rock->object->anchoredPosition;
    pen = object->Get<DrawLineController>();
  }
  void OnFrame() override {
    // The finger going down leads from None to Drawing, and its lifting starts the rock, so there
    // is one line for each try.
    if (currentGameState == LoveBallGameState::Drawing && !pen->IsInputOn()) StartGame();
    else if (currentGameState == LoveBallGameState::None && pen->IsInputOn())
      currentGameState = LoveBallGameState::Drawing;
    else if (currentGameState == LoveBallGameState::BallsInMotion) Judge();
  }

 private:
  enum class LoveBallGameState { None, Drawing, BallsInMotion, Finalized };
  static constexpr float RestTime = 1;

  void Draw(bool on) {
    pen->SetEnabled(on);
    currentGameState = on ? LoveBallGameState::None : LoveBallGameState::BallsInMotion;
  }
  void StartGame() {
    constexpr float Push = 120;
    // The line is taken over before the pen is switched off. If it was too short the rock starts
    // all the same, and without ground it falls.
    BakeLine();
    Draw(false);
    rock->type = BodyType::Dynamic;
    rock->velocity = {Push, 0};
    FailTimer = RestTime;
  }
  // A tap leaves a dot, which holds nothing.
  void BakeLine() {
    constexpr float Shortest = 30;
    if (line->DrawingLength < Shortest) return;
    ground->points = line->points;
    // What follows expects the end near the rock to be the first point.
    if (WayToRock(ground->points.back()) < WayToRock(ground->points[0]))  // drawn from the bed up
      std::reverse(ground->points.begin(), ground->points.end());
    BeginBelowRock(ground->points);
    ground->object->Get<EdgeCollider>()->points = ground->points;
    ground->object->SetActive(true);
  }
  // Whoever pulls the line out of the rock itself, or begins beside it, means one from its feet: what lies higher would
  // only hold it.
  void BeginBelowRock(List<Vector2>& points) const {
    constexpr float Depth = 30;
    Vector2 middle = rock->object->anchoredPosition;
    // A rock of height 100 at (0, 0) gives radius 50, start -80 and edge 75. A line that begins
    // more than 150 away, or doesn't end at -80 or lower, is left as drawn.
    float radius = rock->object->Size().y / 2, start = middle.y - radius - Depth, edge = middle.x + 1.5f * radius;
    if (WayToRock(points[0]) > 3 * radius || points.back().y > start) return;
    while (points[1].y > start && points[1].x < edge) points.RemoveAt(0);
    for (auto& point : points) {
      if (point.y <= start) break;
      point.y = start;
    }
  }
  float WayToRock(Vector2 place) const { return (place - rock->object->anchoredPosition).Length(); }
  void Judge() {
    constexpr float Still = 10;
    Vector2 place = rock->object->anchoredPosition;
    bool isInBed = IsInBed(place);
    // Damping holds just inside the bed, so the rock rolls freely on the slide and comes to rest
    // once it is there.
    rock->damping = isInBed ? Softness : 0;
    if (place.y < lava->anchoredPosition.y) return Fail();
    // Compared with the last noted place, not with the last frame, so slow rolling adds up: at 0.5
    // a frame the 21st frame exceeds 10 and the timer starts anew. After a second without that,
    // the bed decides between success and failure.
    if ((place - rockLastLocation).Length() > Still) {
      rockLastLocation = place;
      FailTimer = RestTime;
    } else if ((FailTimer -= Time::dt) < 0) {
      if (!isInBed) return Fail();
      currentGameState = LoveBallGameState::Finalized;
      rock->type = BodyType::Static;
      Transitions::BeginSet(ending);
      EndWithSuccess(endingTime);
    }
  }
  bool IsInBed(Vector2 place) const {
    Vector2 way = place - target->anchoredPosition, size = target->Size();
    return std::fabs(way.x) < size.x / 2 && std::fabs(way.y) < size.y / 2;
  }
  void Fail() {
    EndWithFailure();
    ResetGame();
  }

  static constexpr float Softness = 5;
  Ref<Body2D> rock;
  Ref<SceneObject> lava, target, ending;
  Ref<AdditiveUILineRenderer> line;
  Ref<LineGraphic> ground;  // what the line becomes
  float endingTime = 1.5f;
  Ref<DrawLineController> pen;
  Vector2 rockInitialLocation, rockLastLocation;
  float FailTimer = RestTime;
  LoveBallGameState currentGameState = LoveBallGameState::None;

  COMPONENT(WJLevel13CellManager, BaseCellManager)
};
FIELDS(WJLevel13CellManager, (rock, Needed()), (lava, Needed()), (target, Needed()), ending, (line, Needed()),
       (ground, Needed()), endingTime)
