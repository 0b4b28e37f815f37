/*
 * Plays lists, buttons, locks and drags with scripted fingers and compares what the listeners were
 * told. The first test loads its list from assets, the others build a canvas in code, where a
 * RawImage on each thing gives the finger something to meet. Presses, moves and lifts come one
 * after another, so the order of these calls is the order of events under test.
 */
#include <gtest/gtest-spi.h>

#include "engine/app/Screen.hpp"
#include "engine/text/Text.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Widgets.hpp"
#include "tests/support/Finger.hpp"

namespace {

struct UiTest : testing::Test {
  void SetUp() override { Assets::AddRoot("tests/assets"); }
};

TEST_F(UiTest, AListScrollsAndItsRowsAreButtons) {
  auto scene = Copy(Assets::Load<SceneObject>("Scenes/List"), nullptr);
  auto rows = Find("Rows");
  int clicks = 0;
  for (int i = 0; i < 20; ++i) {
    auto row = Copy(Assets::Load<SceneObject>("Templates/Row"), rows);
    // The finger looks for its target by name, so the copies of one template need names of their
    // own.
    row->name = "Row" + std::to_string(i);
    row->GetDown<RichText>()->text = "Level " + std::to_string(i + 1);
    row->Get<Button>()->click.Add(row, [&clicks] { ++clicks; });
  }
  auto view = Find("Window")->Get<ScrollView>();
  Engine::Step();
  // Each row counts 160 with its gap, the last gap of 20 falls away and 40 of padding is added,
  // which makes 3220.
  EXPECT_EQ(rows->Size().y, 20 * 160 - 20 + 40);
  EXPECT_EQ(view->VerticalNormalized(), 1);
  finger.Tap("Row1");
  EXPECT_EQ(clicks, 1);
  LookAt("list-top");

  // The press starts on a button but becomes a scroll of three rows, about 480, so it must not
  // click.
  finger.Drag("Row4", "Row1");
  EXPECT_EQ(clicks, 1);
  EXPECT_GT(rows->anchoredPosition.y, 400);
  Engine::Run(3);
  EXPECT_EQ(view->velocity, Vector2());
  float rest = rows->anchoredPosition.y;
  Engine::Run(1);
  EXPECT_EQ(rows->anchoredPosition.y, rest);

  view->SetVerticalNormalized(0);
  Engine::Step();
  // At the lower end the place is the height of the content less that of the window: 3220 - 900 =
  // 2320.
  EXPECT_NEAR(rows->anchoredPosition.y, rows->Size().y - 900, 0.01);
  finger.DragTo({540, 600}, {540, 1200});
  EXPECT_TRUE(Find("Row19"));
  Engine::Run(2);
  EXPECT_GE(view->VerticalNormalized(), 0);
  LookAt("list-end");
}

TEST_F(UiTest, TwoButtonsAreHeldByTwoFingers) {
  auto canvas = NewObject("canvas", nullptr);
  canvas->Add<Canvas>();
  std::string told;
  for (std::string name : {"a", "b"}) {
    auto button = NewObject(name, canvas);
    button->SetSize({200, 200});
    button->SetLocalPosition({name == "a" ? -200.0f : 200.0f, 0});
    button->Add<RawImage>();
    // The text records the order of events: + for pressed, - for released, ! for a click. The name
    // is captured by value because it changes with the loop.
    button->Add<Button>()->pressed.Add(button, [&told, name] { told += name + "+"; });
    button->Get<Button>()->released.Add(button, [&told, name] { told += name + "-"; });
    button->Get<Button>()->click.Add(button, [&told, name] { told += name + "!"; });
  }
  ScriptedFinger first, second;
  first.Press(MiddleOf("a"));
  second.Press(MiddleOf("b"));
  EXPECT_EQ(told, "a+b+");
  // Leaving the button before the lift gives a release without a click, hence a- with no a! after
  // it. For b the release is told before the click.
  first.MoveTo({10, 10});
  first.Lift();
  second.Lift();
  EXPECT_EQ(told, "a+b+a-b-b!");
}

// Popups are hidden and shown again with the next question.
TEST_F(UiTest, OneQuestionsAnswerIsNotTheNextOnes) {
  auto canvas = NewObject("canvas", nullptr);
  canvas->Add<Canvas>();
  auto button = NewObject("button", canvas);
  button->SetSize({200, 200});
  button->Add<RawImage>();
  int clicks = 0;
  // Going off and on again has to forget the fingers that are down. Both press before the first
  // lift, and the click of that lift hides the button, so the second lift belongs to the old
  // question and must not click.
  auto hide = [&] { button->SetActive(false), button->SetActive(true); };
  button->Add<Button>()->click.Add(button, [&] { ++clicks, hide(), hide(); });
  ScriptedFinger first, second;
  first.Press({540, 960}), second.Press({550, 960});
  first.Lift(), second.Lift();
  EXPECT_EQ(clicks, 1);
  second.TapAt({540, 960});
  EXPECT_EQ(clicks, 2);
}

TEST_F(UiTest, ALockStopsFingersBelowIt) {
  auto canvas = NewObject("canvas", nullptr);
  canvas->Add<Canvas>();
  auto button = NewObject("button", canvas);
  button->SetSize({200, 200});
  button->Add<RawImage>();
  int clicks = 0, downs = 0;
  button->Add<Button>()->click.Add(button, [&] { ++clicks; });
  Touch::FingerDown.Add(button, [&] { ++downs; });
  auto lock = NewObject("lock", canvas);
  lock->SetSize({2000, 4000});
  // A thing that blocks fingers also silences the general FingerDown, not just the button under
  // it. That is why both counts are added up: 0 under the lock, one of each without it.
  lock->Add<RawImage>()->blocksFingers = true;
  finger.Tap("button");
  EXPECT_EQ(clicks + downs, 0);
  lock->SetActive(false);
  finger.Tap("button");
  EXPECT_EQ(clicks + downs, 2);
}

TEST_F(UiTest, AFingerTellsWhatIsInItsWay) {
  auto canvas = NewObject("canvas", nullptr);
  canvas->Add<Canvas>();
  int clicks = 0;
  auto add = [&](const std::string& name, float width) {
    auto thing = NewObject(name, canvas);
    thing->SetSize({width, 200});
    thing->Add<RawImage>();
    return thing;
  };
  add("button", 200)->Add<Button>()->click.Add(canvas, [&] { ++clicks; });
  auto curtain = add("curtain", 100);
  finger.Tap("button");  // beside the curtain
  EXPECT_EQ(clicks, 1);
  // Now no part of the button is free, so Tap has to report a failure and click nothing. The macro
  // catches that failure and passes only if its text contains these words.
  curtain->SetSize({200, 200});
  EXPECT_NONFATAL_FAILURE(finger.Tap("button"), "\"canvas/curtain\" lies over \"button\"");
  EXPECT_EQ(clicks, 1);
}

TEST_F(UiTest, ADragFollowsTheFingerExactly) {
  auto canvas = NewObject("canvas", nullptr);
  canvas->Add<Canvas>();
  auto thing = NewObject("thing", canvas);
  thing->SetSize({200, 200});
  thing->Add<RawImage>();
  auto drag = thing->Add<Drag>();
  bool wasDraggingAtEnd = true;
  int ends = 0;
  // The listener notes the state at the moment it is called: isDragging has to be false already
  // when the end is told.
  drag->end.Add(thing, [&] { wasDraggingAtEnd = drag->isDragging, ++ends; });
  finger.Press({540, 960});
  finger.MoveTo({700, 1100});
  EXPECT_TRUE(drag->isDragging);
  EXPECT_NEAR(thing->WorldPosition().x, 700, 0.01);
  EXPECT_NEAR(thing->WorldPosition().y, 1100, 0.01);
  drag->EndDrag();
  EXPECT_FALSE(wasDraggingAtEnd);
  // The finger is still down after EndDrag, but its moves no longer carry the thing, and its lift
  // must not tell the end a second time.
  finger.MoveTo({100, 100});
  finger.Lift();
  EXPECT_EQ(ends, 1);
  EXPECT_NEAR(thing->WorldPosition().x, 700, 0.01);
}

}  // namespace
