/*
 * Checks who decides where the content of a scroll view stands: code that writes its place, a
 * listener, a finger, a throw or the bounds. The fixture puts content of 3998.77 into a window of
 * 1200, so with the pivot in the middle anchoredPosition.y may run from -1399.385 to 1399.385.
 * Writes stand as they are until the next engine step, which applies the bounds and tells the
 * listeners.
 */
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Widgets.hpp"
#include "tests/support/Finger.hpp"

namespace {

// A map: its content is higher than the view and has its pivot in the middle.
struct ScrollViewTest : testing::Test {
  void SetUp() override {
    canvas = NewObject("canvas", nullptr);
    canvas->Add<Canvas>();
    auto window = NewObject("window", canvas);
    window->SetSize({1000, 1200});
    window->Add<RawImage>();
    view = window->Add<ScrollView>();
    content = NewObject("content", window);
    content->SetSize({1000, 3998.77f});
    view->content = content;
    view->changed.Add(view, [this](Vector2 place) { ++changes, normalized = place; });
    // The first step may report the place the content starts at, so the count begins after it.
    Engine::Step();
    changes = 0;
  }

  Ref<SceneObject> canvas, content;
  Ref<ScrollView> view;
  int changes = 0;
  Vector2 normalized;
};

TEST_F(ScrollViewTest, WrittenPlacesStandToTheLastBit) {
  float limit = (3998.77f - 1200) * 0.5f;
  // The four places differ, so each step tells one change, and idle steps tell none. The last one,
  // -limit, shows the upper end of the content, which is 1 when normalized.
  for (float place : {0.1f, 700.123f, limit, -limit}) {
    content->anchoredPosition.y = place;
    Engine::Step();
    EXPECT_EQ(content->anchoredPosition.y, place);
  }
  EXPECT_EQ(changes, 4);
  EXPECT_NEAR(normalized.y, 1, 1e-4);
  Engine::Step(5);
  EXPECT_EQ(changes, 4);
}

TEST_F(ScrollViewTest, OnlyTheLateStepKeepsTheBounds) {
  view->movement = ScrollMovement::Clamped;
  content->anchoredPosition.y = 5000;
  EXPECT_EQ(content->anchoredPosition.y, 5000);
  Engine::Step();
  EXPECT_NEAR(content->anchoredPosition.y, 1399.385, 0.01);
  view->movement = ScrollMovement::Elastic;
  content->anchoredPosition.y = 1600;
  Engine::Step();
  EXPECT_GT(content->anchoredPosition.y, 1500);
  Engine::Run(1);
  EXPECT_NEAR(content->anchoredPosition.y, 1399.385, 0.01);
}

TEST_F(ScrollViewTest, AListenerMayPutItBack) {
  // The drag asks for 900, but the listener allows 100. No throw may remain afterwards, or the
  // content would press against the listener in every later step.
  view->changed.Add(view, [this] { content->anchoredPosition.y = std::min(content->anchoredPosition.y, 100.0f); });
  finger.DragTo({540, 500}, {540, 1400}, 0.1f);
  EXPECT_EQ(content->anchoredPosition.y, 100);
  Engine::Run(1);
  EXPECT_EQ(content->anchoredPosition.y, 100);
  EXPECT_EQ(view->velocity, Vector2());
}

TEST_F(ScrollViewTest, AThrowRunsOutAndCodeStopsIt) {
  finger.Press({540, 700});
  finger.MoveTo({540, 1000}, 0.1f);
  EXPECT_NEAR(content->anchoredPosition.y, 300, 0.1);
  finger.Lift();
  float released = content->anchoredPosition.y;
  Engine::Run(0.2f);
  EXPECT_GT(content->anchoredPosition.y, released + 50);
  // A place written by code ends the throw, so not even a small rest of the speed may be added to
  // it.
  content->anchoredPosition.y = 200;
  Engine::Run(0.2f);
  EXPECT_EQ(content->anchoredPosition.y, 200);
}

TEST_F(ScrollViewTest, TheLatestFingerMovesIt) {
  ScriptedFinger first, second;
  first.Press({540, 960});
  first.MoveTo({540, 1060});
  second.Press({540, 600});
  second.MoveTo({540, 650});
  // The second finger took over at 100 and added 50. This move of 40 by the older finger must not
  // count, so the content stays at 150.
  first.MoveTo({540, 1100});
  EXPECT_NEAR(content->anchoredPosition.y, 150, 0.1);
  first.Lift();
  second.MoveTo({540, 700});
  EXPECT_NEAR(content->anchoredPosition.y, 200, 0.1);
  second.Lift();
}

TEST_F(ScrollViewTest, CaughtOnItsWayBackItStaysUnderTheFinger) {
  content->anchoredPosition.y = 1800;
  Engine::Step(3);
  finger.Press({540, 960});
  float caught = content->anchoredPosition.y;
  // The bound is 1399.385, so from above 1450 a jump back to it would be over 50 and could not
  // pass the tolerance of 30 below.
  ASSERT_GT(caught, 1450);
  finger.MoveTo({540, 950}, 0);
  EXPECT_NEAR(content->anchoredPosition.y, caught, 30);
  finger.Lift();
}

TEST_F(ScrollViewTest, ThePlaceWrittenLastIsRead) {
  view->SetVerticalNormalized(0);
  content->anchoredPosition.y = 0;
  EXPECT_NEAR(view->VerticalNormalized(), 0.5f, 1e-4);
}

TEST_F(ScrollViewTest, AListenerMayHideIt) {
  auto other = Copy(view, canvas);
  Engine::Step();
  int others = 0;
  // One view switches itself off while changes are being told. The other must still get its own in
  // the same step.
  view->changed.Add(view, [this] { view->SetEnabled(false); });
  other->changed.Add(other, [&] { ++others; });
  content->anchoredPosition.y = other->content->anchoredPosition.y = 10;
  Engine::Step();
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(others, 1);
}

TEST_F(ScrollViewTest, TheStartOfAListIsWrittenBeforeItsRows) {
  content->anchorMin = {0, 1}, content->anchorMax = {1, 1}, content->pivot = {0.5f, 1};
  content->SetSize({1000, 0});
  content->Add<LayoutGroup>();
  content->Add<SizeFitter>();
  // There is nothing to scroll yet, so the wish for the end has to be kept until the rows are laid
  // out: 20 * 100 - 1200 = 800.
  view->SetVerticalNormalized(0);
  for (int i = 0; i < 20; ++i) NewObject("row", content)->SetSize({900, 100});
  EXPECT_EQ(view->VerticalNormalized(), 0);
  Engine::Step();
  EXPECT_EQ(content->anchoredPosition.y, 800);

  for (int i = 0; i < 5; ++i) NewObject("late", content)->SetSize({900, 100});
  // With the canvas scaled to nothing, world places are of no use, so CenterOn has to work from
  // the layout, late rows included. Row 24 would need 2450 - 600 = 1850, but the content ends at
  // 2500 - 1200 = 1300.
  canvas->localScale = {};
  view->CenterOn(content->Child(12));
  EXPECT_EQ(content->anchoredPosition.y, 12 * 100 + 50 - 600);
  view->CenterOn(content->Child(24));
  EXPECT_EQ(content->anchoredPosition.y, 1300);
}

}  // namespace
