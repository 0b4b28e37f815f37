/*
 * Checks how touches reach the scene: which object is told what and in which order, how locks,
 * pauses and lost focus cut a touch short, and how drags, lists, taps and swipes follow the
 * finger. The fixture gives each test a canvas and builds areas on it, placed from the middle of a
 * 1080 by 1920 screen. Scripted fingers then press, move and lift in screen pixels. Tellers append
 * what they hear to one shared string, which Told returns and empties, so an expectation covers
 * what happened since the last call.
 */
#include "engine/app/App.hpp"
#include "engine/app/Screen.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Widgets.hpp"
#include "tests/support/Finger.hpp"

namespace {

// Shared by all Tellers, so it shows the order between objects too; SetUp clears it for each test.
std::string told;

// Writes down all that it is told.
class Teller : public Component, public PointerTarget {
 public:
  void OnPointerEnter(PointerEvent&) override { Say("enter"); }
  void OnPointerExit(PointerEvent&) override { Say("exit"); }
  void OnPointerDown(PointerEvent&) override { Say("down"); }
  void OnPointerUp(PointerEvent&) override { Say("up"); }
  void OnPointerClick(PointerEvent&) override { Say("click"); }
  void OnBeginDrag(PointerEvent&) override { Say("begin"); }
  // Rounded to whole pixels, so that a float's last digits can't upset the compared text.
  void OnDrag(PointerEvent& event) override { Say("drag" + std::to_string(std::lround(event.delta.x))); }
  void OnEndDrag(PointerEvent&) override { Say("end"); }

 private:
  void Say(const std::string& what) { told += object->name + "." + what + " "; }
  COMPONENT(Teller, Component)
};
FIELDS(Teller)

// Turns with each movement and cares for nothing else.
class Knob : public Component, public PointerTarget {
 public:
  // The sum of the steps is the whole way, however many frames a movement is spread over.
  void OnDrag(PointerEvent& event) override { turned += event.delta.x; }
  float turned = 0;
  COMPONENT(Knob, Component)
};
FIELDS(Knob, turned)

class SwipeLevel : public Component {
 public:
  void OnFingerSwipe(Ref<Finger> finger) { swipes += finger->Travel().x > 0 ? "right " : "left "; }
  void OnTap() { swipes += "tap "; }
  std::string swipes;
  COMPONENT(SwipeLevel, Component)
};
// The two handlers are listed so that an asset can bind them by name.
FIELDS(SwipeLevel, OnFingerSwipe, OnTap)

struct TouchTest : testing::Test {
  Ref<SceneObject> canvas = NewObject("canvas", nullptr);
  void SetUp() override {
    canvas->Add<Canvas>();
    told.clear();
  }
  void TearDown() override {
    Destroy(canvas);
    // Lets the destroyed canvas leave the scene before the next test builds its own.
    Engine::Step();
  }
  // Places are screen pixels from the middle.
  Ref<SceneObject> Area(const std::string& name, Vector2 at, Vector2 size, Ref<SceneObject> parent = nullptr) {
    // The RawImage added below is what a finger hits; without a parent the area goes right on the
    // canvas.
    auto area = NewObject(name, parent ? parent : canvas);
    area->SetSize(size);
    area->SetLocalPosition(at);
    area->Add<RawImage>();
    return area;
  }
  Ref<SceneObject> Lock() {
    auto lock = Area("lock", {}, {1080, 1920});
    lock->Get<RawImage>()->blocksFingers = true;
    return lock;
  }
  // Reading empties the record, so calling it without using the result skips what has happened so
  // far.
  std::string Told() { return std::exchange(told, ""); }
};

constexpr Vector2 Middle{540, 960};

TEST_F(TouchTest, ATouchIsToldInOrder) {
  auto left = Area("left", {}, {200, 200});
  left->Add<Teller>();
  Area("right", {300, 0}, {200, 200})->Add<Teller>();
  finger.Press(Middle);
  EXPECT_EQ(Told(), "left.enter left.down ");
  finger.Lift();
  EXPECT_EQ(Told(), "left.up left.click left.exit ");

  finger.Press(Middle);
  Told();
  // Nine pixels are too few to begin a drag, but they aren't lost: the first drag below reports
  // the full 300 from the press.
  finger.MoveTo(Middle + Vector2{9, 0}, 0);
  EXPECT_EQ(Told(), "");
  finger.MoveTo(Middle + Vector2{300, 0}, 0);
  EXPECT_EQ(Told(), "left.begin left.drag300 left.exit right.enter ");
  // What holds the finger keeps it: left gets its drag and end though it takes no new touches.
  // There is no click, since the finger lifts away from it.
  left->Get<RawImage>()->takesTouches = false;
  finger.MoveTo(Middle + Vector2{310, 0}, 0);
  finger.Lift();
  EXPECT_EQ(Told(), "left.drag10 left.up left.end right.exit ");
}

TEST_F(TouchTest, WhatIsNotTakenGoesToTheParent) {
  auto panel = Area("panel", {}, {600, 600});
  panel->Add<Teller>();
  auto piece = Area("piece", {}, {200, 200}, panel);
  auto drag = piece->Add<Drag>();
  // A Drag that isn't interactable declines the touch, so the panel behind it gets the whole
  // sequence. It is even clicked, because the finger is still over it when it lifts.
  drag->interactable = false;
  finger.DragTo(Middle, Middle + Vector2{50, 0}, 0);
  EXPECT_EQ(Told(), "panel.enter panel.down panel.begin panel.drag50 panel.up panel.click panel.end panel.exit ");
  drag->interactable = true;
  finger.DragTo(Middle, Middle + Vector2{50, 0}, 0);
  EXPECT_EQ(Told().find("drag"), std::string::npos);
  EXPECT_EQ(piece->anchoredPosition, Vector2(50, 0));

  auto knob = piece->Add<Knob>();
  // The piece now lies 50 to the right but still covers the middle. With Drag disabled, the Knob
  // on the same object gets the movement.
  drag->SetEnabled(false);
  finger.DragTo(Middle, Middle + Vector2{-70, 0});
  EXPECT_NEAR(knob->turned, -70, 0.01);
}

TEST_F(TouchTest, ALockKeepsItsOwnButton) {
  Area("below", {}, {1080, 1920})->Add<Teller>();
  auto lock = Lock();
  int closed = 0, fingers = 0;
  lock->Add<Button>()->click.Add(lock, [&] { ++closed; });
  // None of these may be raised by a finger that comes down on a lock, not even when it ends
  // outside.
  for (auto event : {&Touch::FingerDown, &Touch::FingerUpdate, &Touch::FingerUp, &Touch::FingerTap})
    event->Add(lock, [&] { ++fingers; });
  finger.Press(Middle);
  EXPECT_TRUE(Touch::AnyDown());
  // The finger counts as down, yet the game's Pointer doesn't see it.
  EXPECT_FALSE(Pointer::isHeld);
  finger.Lift();
  EXPECT_EQ(closed, 1);

  // The press still hits the smaller lock, but the lift at (10, 10) is outside: no click, and
  // nothing for what lies below.
  lock->SetSize({400, 400});
  finger.DragTo(Middle, {10, 10});
  EXPECT_EQ(closed, 1);
  EXPECT_EQ(fingers, 0);
  EXPECT_EQ(Told(), "");
}

TEST_F(TouchTest, ALockThatAppearsStopsListsButNoPieces) {
  auto back = Lock();  // a popup's own one
  auto window = Area("window", {0, 300}, {800, 400});
  auto view = window->Add<ScrollView>();
  view->content = Area("rows", {}, {800, 3000}, window);
  auto row = Area("row", {0, 1400}, {800, 200}, view->content);
  auto piece = Area("piece", {0, -300}, {200, 200});
  piece->Add<Drag>();
  Engine::Step();

  ScriptedFinger scrolling, dragging;
  // The window reaches from y 1060 to 1460 on the screen, so this lands on the list; 660 is the
  // middle of the piece.
  scrolling.Press({540, 1300});
  dragging.Press({540, 660});
  scrolling.MoveTo({540, 1900});  // out of the window, over the popup's own lock
  float before = view->content->anchoredPosition.y;
  scrolling.MoveTo({540, 1400}, 0);
  EXPECT_LT(view->content->anchoredPosition.y, before);
  Destroy(row);  // lists drop rows while they move
  scrolling.MoveTo({540, 1800}, 0);
  // From 1900 down to 1400 and up to 1800 leaves the finger 100 lower than when before was read.
  // The lost row must not disturb that sum.
  EXPECT_FLOAT_EQ(view->content->anchoredPosition.y, before - 100);

  auto lock = Lock();
  // Lets the list come to rest, so that any later change could come only from the finger.
  Engine::Run(5);
  float rest = view->content->anchoredPosition.y;
  lock->SetActive(false);
  // The lock has ended the scroll for good: its going away doesn't hand the list back to the
  // finger. The piece kept its finger and follows from 540 to 640.
  scrolling.MoveTo({540, 1300});
  dragging.MoveTo({640, 660});
  EXPECT_EQ(view->content->anchoredPosition.y, rest);
  EXPECT_NEAR(piece->anchoredPosition.x, 100, 0.01);
  Touch::ReleaseAll();
}

TEST_F(TouchTest, AListGoesOnWhateverItsRowsDo) {
  auto window = Area("window", {}, {800, 800});
  auto view = window->Add<ScrollView>();
  auto rows = view->content = Area("rows", {}, {800, 4000}, window);
  auto row = Area("row", {}, {800, 200}, rows);
  row->Add<Button>();
  finger.Press(Middle);
  // The finger came down on this row's button; the list must keep following it without the row.
  Destroy(row);
  finger.MoveTo(Middle + Vector2{0, 100}, 0);
  EXPECT_EQ(rows->anchoredPosition.y, 100);
  // Another popup opens behind it.
  auto lock = Lock();
  // First among its siblings, the lock lies behind the window and so must not stop the list.
  lock->SetSiblingIndex(0);
  finger.MoveTo(Middle + Vector2{0, 200}, 0);
  EXPECT_EQ(rows->anchoredPosition.y, 200);

  finger.Lift();
  Engine::Step(10);
  // The finger left it at 200; getting past 250 shows that it glides on after the lift.
  EXPECT_GT(rows->anchoredPosition.y, 250);
  finger.Press(Middle);  // halts it
  float halted = rows->anchoredPosition.y;
  Engine::Step(10);
  EXPECT_EQ(rows->anchoredPosition.y, halted);
  finger.Lift();
}

TEST_F(TouchTest, WhatTheFirstRemovesIsToldNothing) {
  auto piece = Area("piece", {}, {200, 200});
  // Added before the Teller and therefore told first, so its click removes the Teller before that
  // hears of the click or the exit.
  auto button = piece->Add<Button>();
  auto teller = piece->Add<Teller>();
  button->click.Add(piece, [&] { Destroy(teller); });
  finger.TapAt(Middle);
  EXPECT_EQ(Told(), "piece.enter piece.down piece.up ");
}

TEST_F(TouchTest, LostFocusLiftsAllFingersAtOnce) {
  Area("a", {}, {200, 200})->Add<Teller>();
  int taps = 0, ups = 0;
  Touch::FingerTap.Add(canvas, [&] { ++taps; });
  Touch::FingerSwipe.Add(canvas, [&] { ++taps; });
  Touch::FingerUp.Add(canvas, [&] { ++ups; });
  ScriptedFinger first, second;
  first.Press(Middle);
  // Sixty quick pixels would make a swipe on a real lift, and the second finger's still touch a
  // tap. A forced release must raise neither.
  first.MoveTo(Middle + Vector2{60, 0}, 0);
  second.Press({10, 10});
  Told();
  Touch::ReleaseAll();
  // No click either, although the finger is still over the area.
  EXPECT_EQ(Told(), "a.up a.end a.exit ");
  EXPECT_FALSE(Touch::AnyDown());
  EXPECT_EQ(ups, 2);
  Engine::Step();
  // FingerUp is raised at once, but Pointer shows the lift only in the next frame.
  EXPECT_TRUE(Pointer::wentUp);
  first.Lift();  // the real one comes too late
  EXPECT_EQ(ups, 2);
  EXPECT_EQ(taps, 0);
  EXPECT_EQ(Told(), "");
  first.Press(Middle);
  EXPECT_EQ(Told(), "a.enter a.down ");
  first.Lift();
}

TEST_F(TouchTest, QuickTouchesAreNeverLostAndFingersAreReused) {
  std::string seen;
  auto say = [&](const char* what) {
    // Takes what by value, as the returned handler outlives this call; seen lives as long as the
    // test.
    return [&seen, what](Ref<Finger> finger) {
      seen += what + std::to_string(finger->index) + "@" + std::to_string(std::lround(finger->position.x)) + " ";
    };
  };
  Touch::FingerDown.Add(canvas, say("down"));
  Touch::FingerUpdate.Add(canvas, say("at"));
  Touch::FingerUp.Add(canvas, say("up"));
  // All within one frame: a thumb flicks, then the other one touches.
  Touch::Down(2000, {100, 100}), Touch::Move(2000, {130, 100}), Touch::Up(2000);
  // One frame's input is spread over three: the down at 100, then the move to 130, then the up.
  Engine::Step();
  EXPECT_EQ(std::exchange(seen, ""), "down0@100 at0@100 ");
  EXPECT_TRUE(Pointer::wentDown);
  auto first = Touch::Fingers()[0];
  // Finger 0 is still busy with the first touch, so this one waits and begins at 300 after the
  // first has ended.
  Touch::Down(2001, {300, 100}), Touch::Up(2001);
  Engine::Step();
  EXPECT_EQ(std::exchange(seen, ""), "at0@130 ") << "nobody misses how far it came";
  Engine::Step();
  EXPECT_EQ(std::exchange(seen, ""), "up0@130 ");
  EXPECT_TRUE(Pointer::wentUp);
  EXPECT_EQ(first->startPosition.x, 100);
  Engine::Step();
  EXPECT_EQ(std::exchange(seen, ""), "down0@300 at0@300 ");
  // The same Finger object serves again, so a kept reference now describes another touch.
  EXPECT_EQ(Touch::Fingers()[0], first);

  Touch::Down(2002, {500, 100});
  Engine::Step();
  EXPECT_EQ(std::exchange(seen, ""), "up0@300 ");
  Engine::Step();
  Touch::Down(2003, {600, 100});
  Engine::Step();
  // Covers two steps, as seen wasn't emptied between them. Finger 0 is still held, so the newcomer
  // gets index 1.
  EXPECT_EQ(std::exchange(seen, ""), "down0@500 at0@500 at0@500 down1@600 at1@600 ");
  EXPECT_EQ(Pointer::Touches().Count(), 2);
  Touch::ReleaseAll();
}

TEST_F(TouchTest, TapsAndSwipesHaveLimits) {
  std::string seen;
  Touch::FingerTap.Add(canvas, [&] { seen = "tap"; });
  Touch::FingerSwipe.Add(canvas, [&] { seen = "swipe"; });
  // A tap travels less than 16 pixels, a swipe at least 50, and what lies between is neither. Both
  // must end within tapTime: at 60 frames a second, half a second allows 30 frames but not 31.
  struct {
    float travel;
    int frames;
    float tapTime;
    const char* expected;
  } cases[] = {
      {15, 5, 0.5f, "tap"}, {16, 5, 0.5f, ""}, {49, 5, 0.5f, ""},  {50, 5, 0.5f, "swipe"},
      {0, 30, 0.5f, "tap"}, {0, 31, 0.5f, ""}, {80, 31, 0.5f, ""}, {80, 60, 1, "swipe"},
  };
  for (auto& test : cases) {
    Touch::tapTime = test.tapTime;
    seen = "";
    finger.Press({100, 100});
    // One frame less than the case names, since the touch takes one more besides the movement: 30
    // frames make a move of 29/60 seconds.
    finger.MoveTo({100 + test.travel, 100}, static_cast<float>(test.frames - 1) / 60);
    finger.Lift();
    EXPECT_EQ(seen, test.expected) << test.travel << " pixels in " << test.frames << " frames";
  }
  // It is shared by all tests, so the usual value is put back.
  Touch::tapTime = 0.5f;
}

TEST_F(TouchTest, AStrokeSwipesAgainAtItsCorners) {
  auto gesture = canvas->Add<SwipeGesture>();
  std::string seen;
  auto tell = [&](const Ref<Finger>& finger) {
    Vector2 way = finger->Travel();
    // Names the direction by the longer axis: E and W across, N and S up and down.
    seen += std::fabs(way.x) > std::fabs(way.y) ? way.x > 0 ? 'E' : 'W' : way.y > 0 ? 'N' : 'S';
  };
  gesture->swiped.Add(canvas, tell);
  // Each corner adds a '>' and the new direction. Travel has to count from the corner here: in the
  // first case the finger never gets above its start, yet the last letter is N.
  gesture->turned.Add(canvas, [&](Ref<Finger> finger) { seen += '>', tell(finger); });
  Engine::Step();
  struct {
    const char* what;
    List<Vector2> way;  // from the middle
    const char* expected;
  } cases[] = {
      {"round two corners", {{0, -500}, {400, -500}, {400, 0}}, "S>E>N"},
      {"there and back", {{400, 0}, {0, 0}}, "E>W"},
      {"a slight bend", {{0, 200}, {100, 400}, {400, 700}}, "N"},
      {"a trembling hand", {{20, 100}, {-20, 120}, {20, 200}, {-20, 220}, {0, 400}}, "N"},
      {"a hook at its end", {{0, 400}, {50, 390}}, "N"},
      {"too short", {{30, 0}, {0, 0}}, ""},
  };
  for (auto& test : cases)
    for (float seconds : {0.05f, 0.8f}) {
      seen = "";
      finger.Press(Middle);
      for (auto& place : test.way) finger.MoveTo(Middle + place, seconds);
      finger.Lift();
      EXPECT_EQ(seen, test.expected) << test.what << ", " << seconds;
    }
}

TEST_F(TouchTest, ADragHoldsItsLimitsUnderATurnedParent) {
  auto board = Area("board", {}, {800, 800});
  board->SetLocalAngles({0, 0, 90});
  board->localScale = {2, 2, 1};
  auto piece = Area("piece", {}, {100, 100}, board);
  auto drag = piece->Add<Drag>();
  drag->clampX = true, drag->minX = -20, drag->maxX = 30;
  finger.Press(Middle);
  // Turned by 90 degrees and doubled, the board makes 200 up into 100 along its x, which the limit
  // cuts to 30, and 40 to the right into -20 along its y.
  finger.MoveTo(Middle + Vector2{40, 200});  // the board's x points up
  EXPECT_NEAR(piece->anchoredPosition.x, 30, 0.01);
  EXPECT_NEAR(piece->anchoredPosition.y, -20, 0.01);
  finger.MoveTo(Middle + Vector2{40, 50});
  // 50 / 2 = 25 is within the limits again. The piece follows the finger's true place at once,
  // without first making up for what was cut off.
  EXPECT_NEAR(piece->anchoredPosition.x, 25, 0.01);
  finger.Lift();
}

TEST_F(TouchTest, OnlyTheFingerOrCodeRaisesADragsEnd) {
  auto piece = Area("piece", {}, {200, 200});
  auto drag = piece->Add<Drag>();
  int ends = 0;
  // Starts over with the piece 20 to the right in a fresh drag. The count is reset last, because
  // lifting an earlier finger may have raised an end.
  auto grab = [&] {
    finger.Lift();
    piece->anchoredPosition = {};
    finger.Press(Middle);
    finger.MoveTo(Middle + Vector2{20, 0});
    EXPECT_TRUE(drag->isDragging);
    ends = 0;
  };
  drag->end.Add(piece, [&] { ++ends; });
  grab();
  // Disabling ends the drag silently, and enabling doesn't resume it: the piece stays at 20 when
  // the finger moves back.
  drag->SetEnabled(false), drag->SetEnabled(true);
  EXPECT_FALSE(drag->isDragging);
  finger.MoveTo(Middle);
  EXPECT_EQ(piece->anchoredPosition.x, 20);
  grab();
  piece->SetActive(false), piece->SetActive(true);
  EXPECT_FALSE(drag->isDragging);
  grab();
  Freeze(piece);
  EXPECT_FALSE(drag->isDragging);
  finger.MoveTo(Middle);
  finger.Lift();
  EXPECT_EQ(piece->anchoredPosition.x, 20);
  EXPECT_EQ(ends, 0);
}

TEST_F(TouchTest, APieceFollowsOneFingerAtATime) {
  auto piece = Area("piece", {}, {400, 400});
  auto drag = piece->Add<Drag>();
  ScriptedFinger first, second;
  auto moveBoth = [&](float x) {
    first.MoveTo(Middle + Vector2{x - 50, 0}, 0);
    second.MoveTo(Middle + Vector2{x + 50, 0}, 0);
  };
  first.Press(Middle - Vector2{50, 0});
  second.Press(Middle + Vector2{50, 0});
  // Both fingers travel 100, and the piece must go 100 as well, not 200.
  moveBoth(20), moveBoth(100);
  EXPECT_NEAR(piece->anchoredPosition.x, 100, 0.01);
  second.Lift();
  EXPECT_TRUE(drag->isDragging);

  // The level takes it from the first finger, the second one picks it up.
  drag->EndDrag();
  // The piece is at 100 here. The second finger goes on from 150 to 200 and takes it to 150, while
  // the first, whose drag was ended, no longer moves it.
  second.Press(Middle + Vector2{150, 0});
  moveBoth(150);
  first.Lift();
  EXPECT_TRUE(drag->isDragging);
  EXPECT_NEAR(piece->anchoredPosition.x, 150, 0.01);
  second.Lift();
  EXPECT_FALSE(drag->isDragging);

  // What the first one has taken away doesn't go with the second, which could push it off the screen.
  first.Press(Middle + Vector2{100, 0}), second.Press(Middle + Vector2{200, 0});
  // The first goes from 100 to -300 and takes the piece from 150 to -250. The second's 500 pixels
  // must not be added.
  first.LiftAt(Middle - Vector2{300, 0});
  second.LiftAt(Middle - Vector2{300, 0});
  EXPECT_NEAR(piece->anchoredPosition.x, -250, 0.01);
}

// As when the time runs out and a panel asks whether to go on.
TEST_F(TouchTest, WhatFallsAsleepInTheHandStaysWhereItIs) {
  auto piece = Area("piece", {}, {200, 200});
  auto drag = piece->Add<Drag>();
  // Once with the finger merely resting on the piece, once in the middle of a drag: sleep must
  // neither let a drag begin nor let one go on.
  for (Vector2 way : {Vector2{}, Vector2{50, 0}}) {
    finger.Press(Middle + piece->anchoredPosition);
    finger.MoveTo(Middle + piece->anchoredPosition + way);
    auto place = piece->anchoredPosition;
    canvas->SetAsleep(true);
    finger.MoveTo(Middle + Vector2{0, 300});
    EXPECT_EQ(piece->anchoredPosition, place);
    finger.Lift();
    EXPECT_FALSE(drag->isDragging);
    canvas->SetAsleep(false);
  }
}

TEST_F(TouchTest, AHandleStaysWhenWhatItMovesHasGone) {
  auto handle = Area("handle", {}, {200, 200}), lid = Area("lid", {0, 400}, {200, 200});
  handle->Add<Drag>()->target = lid;
  finger.Press(Middle);
  finger.MoveTo(Middle + Vector2{100, 0});
  EXPECT_NEAR(lid->anchoredPosition.x, 100, 0.01);
  Destroy(lid);
  finger.MoveTo(Middle + Vector2{200, 0});
  // With its target gone the Drag moves nothing; it must not turn to the handle instead.
  EXPECT_EQ(handle->anchoredPosition, Vector2());
  finger.Lift();
}

TEST_F(TouchTest, GesturesCallWhatTheAssetBinds) {
  Assets::AddRoot("tests/assets");
  auto level = Copy(Assets::Load<SceneObject>("Scenes/Gestures"), nullptr)->Get<SwipeLevel>();
  Engine::Step();
  finger.Tap("Bell");
  finger.Drag("Bell", "Door");
  // The drag from Bell to Door counts as a swipe to the right and adds no second tap.
  EXPECT_EQ(level->swipes, "tap right ");
}

// An ad covers the game, which stands still until it is closed.
TEST(Touch, WhatCoversAPausedGameCanBeClosed) {
  auto addButton = [](const std::string& name, Vector2 place) {
    auto canvas = NewObject(name + "Canvas", nullptr);
    canvas->Add<Canvas>();
    auto button = NewObject(name, canvas);
    button->SetSize({200, 200}), button->anchoredPosition = place;
    button->Add<RawImage>();
    return button->Add<Button>();
  };
  int played = 0, seen = 0;
  auto play = addButton("Play", {0, 300}), close = addButton("Close", {0, -300});
  play->click.Add(play, [&] { ++played; });
  Touch::FingerDown.Add(NoOwner, [&] { ++seen; });
  auto ad = close->object->Parent();
  // Play stays in the game, which the pause stops; Close is on the overlay and must still be
  // reachable.
  Scenes::KeepOnOverlay(ad);
  close->click.Add(close, [&] { Destroy(ad), App::SetPaused(false); });
  Engine::Step();

  App::SetPaused(true);
  auto frame = Time::frame;
  ScriptedFinger finger;
  finger.Tap("Play");
  EXPECT_EQ(played, 0);
  finger.Tap("Close");
  EXPECT_FALSE(App::IsPaused());
  // Touches on the overlay were handled without a single frame of the game going by, and without
  // FingerDown being raised.
  EXPECT_EQ(Time::frame, frame);
  EXPECT_EQ(seen, 0);
  Engine::Step();
  EXPECT_FALSE(ad);
  finger.Tap("Play");
  EXPECT_EQ(played, 1);
  EXPECT_EQ(seen, 1);
}

TEST_F(TouchTest, WhatCoversTheGameEndsItsDrags) {
  Area("piece", {}, {400, 400})->Add<Teller>();
  auto ad = NewObject("ad", nullptr);
  Scenes::KeepOnOverlay(ad);
  auto show = Area("show", {0, 500}, {200, 200})->Add<Button>();
  // Runs inside the other finger's click, so all fingers are released while a touch is still being
  // handled.
  show->click.Add(show, [] { App::SetFocus(false), App::SetPaused(true); });
  int updates = 0;
  Touch::FingerUpdate.Add(canvas, [&] { ++updates; });
  ScriptedFinger other;
  finger.Press(Middle);
  finger.MoveTo(Middle + Vector2{50, 0}, 0);
  Told();
  other.Tap("show");
  // The held piece is let go without a click, though its finger is still over it.
  EXPECT_EQ(Told(), "piece.up piece.end piece.exit ");
  EXPECT_FALSE(Touch::AnyDown());
  updates = 0;
  // The finger is still on the glass, but its touch has ended: nothing it does now may reach the
  // game.
  finger.MoveTo(Middle + Vector2{100, 0});
  finger.Lift();
  EXPECT_EQ(Told(), "");
  EXPECT_EQ(updates, 0);
  App::SetPaused(false), App::SetFocus(true);
  Engine::Step();
  // The lift happened as the game stopped, so Pointer reports it in the first frame after the
  // return.
  EXPECT_TRUE(Pointer::wentUp);
}

TEST(Touch, FingersFindWhatCoversTheGameFirst) {
  auto ad = NewObject("Close", nullptr);
  Scenes::KeepOnOverlay(ad);
  // Shares its name with the one on the overlay, which a search by name must find first.
  NewObject("Close", nullptr);
  EXPECT_EQ(Find("Close"), ad);
}

}  // namespace
