/*
 * Checks how a canvas fits the screen, how anchors and layout groups place things, and that
 * touches meet what is seen. The tests build or load objects, run a layout or an engine step, and
 * compare places, hits or pixels with worked numbers. Points for hits are screen pixels from the
 * lower left, while local places count from the parent's pivot, so {100, 0} on a canvas of 1080 by
 * 1920 is {640, 960}. Tests that read pixels set Engine::draws before the step that makes the
 * picture.
 */
#include "engine/app/Screen.hpp"
#include "engine/data/Random.hpp"
#include "engine/draw/Shapes.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Layout.hpp"
#include "engine/ui/Widgets.hpp"
#include "tests/support/Finger.hpp"

namespace {

struct CanvasTest : testing::Test {
  void SetUp() override { Assets::AddRoot("tests/assets"); }
};

Ref<SceneObject> MakeCanvas() {
  auto canvas = NewObject("canvas", nullptr);
  canvas->Add<Canvas>();
  return canvas;
}

Ref<SceneObject> MakeImage(const std::string& name, Ref<SceneObject> parent, Vector2 place, Vector2 size) {
  auto object = NewObject(name, parent);
  object->SetSize(size);
  object->SetLocalPosition(place);
  object->Add<RawImage>();
  return object;
}

// The first hit is the thing in front. An empty name stands for nothing touched, so both cases can
// be compared in the same way.
std::string FrontAt(Vector2 point) {
  auto hits = HitTest(point);
  return hits.empty() ? "" : hits[0]->object->name;
}

void ExpectAt(const SceneObject& object, float x, float y) {
  Vector2 place = object.LocalPosition();
  EXPECT_NEAR(place.x, x, 0.01) << object.name;
  EXPECT_NEAR(place.y, y, 0.01) << object.name;
}

// The scale is the smaller of width / 1080 and height / 1920, and the canvas covers the whole
// screen in its own units: 1440 by 1920 gives min(1.33, 1) = 1 and keeps 1440 by 1920, while 540
// by 960 gives 0.5 and 1080 by 1920.
TEST_F(CanvasTest, TheReferenceAreaAlwaysFits) {
  struct Case {
    int width, height;
    float scale;
    Vector2 size;
  };
  auto canvas = MakeCanvas();
  // A file that was written for exactly this screen needs its place as well.
  canvas->SetSize({1080, 1920});
  auto corner = NewObject("corner", canvas);
  corner->anchorMin = corner->anchorMax = {1, 1};
  for (auto& [width, height, scale, size] : {Case{1080, 1920, 1, {1080, 1920}},
                                             {1080, 2400, 1, {1080, 2400}},
                                             {1440, 1920, 1, {1440, 1920}},
                                             {540, 960, 0.5f, {1080, 1920}}}) {
    Screen::width = width, Screen::height = height;
    canvas->Get<Canvas>()->LayoutNow();
    EXPECT_EQ(canvas->Get<Canvas>()->ScaleFactor(), scale);
    EXPECT_EQ(canvas->Size(), size);
    EXPECT_EQ(canvas->LocalPosition(), Vector3(static_cast<float>(width) / 2, static_cast<float>(height) / 2));
    EXPECT_EQ(corner->WorldPosition(), Vector3(static_cast<float>(width), static_cast<float>(height)));
  }
  // The last case left the width at 540. A canvas that was off while the screen changed has to lay
  // itself out on its return, without LayoutNow: the middle goes from 270 to 540.
  canvas->SetActive(false);
  Screen::width = 1080;
  canvas->SetActive(true);
  EXPECT_EQ(canvas->WorldPosition().x, 540);
}

TEST_F(CanvasTest, RectsFollowTheirAnchors) {
  auto canvas = MakeCanvas();
  auto panel = MakeImage("panel", canvas, {}, {400, 300});
  auto child = NewObject("child", panel);
  // The anchors span one panel width beyond the right edge, so with no offset the child is as
  // large as the panel and its middle lies at 1.5 * 400 - 200 = 400.
  child->anchorMin = {1, 0}, child->anchorMax = {2, 1};
  child->sizeOffset = {}, child->anchoredPosition = {};
  EXPECT_EQ(child->Size(), Vector2(400, 300));
  EXPECT_EQ(child->LocalPosition(), Vector3(400, 0));
  child->SetWidth(100);
  EXPECT_EQ(child->sizeOffset, Vector2(-300, 0));
  // A new pivot keeps anchoredPosition, so the rect moves instead. The local place is the pivot's,
  // now at the upper left of the span: 400 - 200 = 200 and 300 - 150 = 150.
  child->pivot = {0, 1};
  EXPECT_EQ(child->anchoredPosition, Vector2());
  EXPECT_EQ(child->LocalPosition(), Vector3(200, 150));
  // The upper corner has to stay while the lower one moves, so size and place both change: the
  // width offset becomes -310 and the place 10, and 10 - 310 is still -300.
  child->SetLowerOffset({10, 20});
  EXPECT_EQ(child->LowerOffset(), Vector2(10, 20));
  EXPECT_EQ(child->UpperOffset(), Vector2(-300, 0));
  // The size that was asked for, to the last bit.
  child->anchorMin = child->anchorMax = {0.5f, 0.5f};
  child->sizeOffset = {0.1f, 12345.67f};
  // With both anchors in one point the size is the offset itself. Adding a difference to the old
  // 12345.67 would round away the last bits of 7.1.
  child->SetSize({0.3f, 7.1f});
  EXPECT_EQ(child->Size(), Vector2(0.3f, 7.1f));
}

TEST_F(CanvasTest, PointsAreFoundInTurnedRects) {
  auto canvas = MakeCanvas();
  auto panel = MakeImage("panel", canvas, {100, 0}, {200, 100});
  // The panel's middle is at {640, 960}. After this turn its own x axis points up, so a point 90
  // above the middle is {90, 0} in the panel.
  panel->SetLocalAngles({0, 0, 90});
  Vector2 local;
  Vector3 world;
  ASSERT_TRUE(ScreenToLocal(*panel, {640, 1050}, local));
  EXPECT_NEAR(local.x, 90, 0.01);
  EXPECT_NEAR(local.y, 0, 0.01);
  ASSERT_TRUE(ScreenToWorld(*panel, {640, 1050}, world));
  EXPECT_NEAR(world.y, 1050, 0.01);
  // This point is {90, -40} in the panel, within the half size of 100 by 50. The next is {140,
  // -80}, which is 40 and 30 outside and so 50 away.
  EXPECT_EQ(Distance(*panel, {680, 1050}), 0);
  EXPECT_NEAR(Distance(*panel, {720, 1100}), 50, 0.01);
  panel->localScale = {1, 0, 1};
  EXPECT_FALSE(ScreenToLocal(*panel, {640, 960}, local));
  EXPECT_EQ(FrontAt({640, 960}), "");
  // A depth of 0 takes nothing from the rect on the screen, so it is still touched, unlike the
  // height of 0 above. The later image would lie in front but has no area to meet.
  panel->localScale = {1, 1, 0};
  MakeImage("without a size", canvas, {100, 0}, {});
  EXPECT_EQ(FrontAt({640, 960}), "panel");
}

TEST_F(CanvasTest, WhatIsSeenInFrontIsTouchedFirst) {
  auto scene = Copy(Assets::Load<SceneObject>("Scenes/Widgets"), nullptr);
  Engine::Step();
  LookAt("widgets");
  EXPECT_EQ(FrontAt(MiddleOf("Lifted")), "Lifted");
  EXPECT_EQ(FrontAt(MiddleOf("Plain")), "Cover");
  auto stage = Find("Stage");
  EXPECT_EQ(stage->GetUp<Canvas>()->HitTest(MiddleOf("Lifted"))[0]->object->name, "Cover");
  // What a mask cuts off is not there, nor what lies above a lifted thing.
  Vector2 sticking = MiddleOf("Sticking");
  EXPECT_EQ(FrontAt(sticking - Vector2{60, 60}), "Sticking");
  EXPECT_EQ(FrontAt(sticking + Vector2{60, 60}), "Back");
  stage->Add<RectMask>();
  stage->SetSize({10, 10});
  EXPECT_EQ(FrontAt(MiddleOf("Lifted")), "Back");
  // A touch must meet the picture itself.
  EXPECT_EQ(FrontAt(MiddleOf("Shaped")), "Shaped");
  EXPECT_EQ(FrontAt(MiddleOf("Shaped") + Vector2{80, 0}), "Back");
  EXPECT_EQ(FrontAt(MiddleOf("Stretched") + Vector2{80, 0}), "Stretched");
}

TEST_F(CanvasTest, ASlicedPictureIsTouchedWhereItIsSeen) {
  auto texture = New<Texture>(30, 30);
  for (int i = 0; i < 900; ++i) texture->pixels[static_cast<size_t>(i)].a = i / 30 < 10 && i % 30 < 10 ? 0 : 255;
  auto image = NewObject("button", MakeCanvas())->Add<Image>();
  image->object->SetSize({300, 300});
  image->sprite = Sprite::Create(texture, {0, 0, 30, 30}, {});
  image->sprite->border = {10, 10, 10, 10};
  // The lower left 10 by 10 pixels are clear. With borders of 10 the corners keep their size, so
  // {9, 9} falls on a clear pixel and {11, 9} just beside them. In a picture simply stretched
  // tenfold, {50, 50} would be pixel {5, 5} and clear too.
  image->type = ImageType::Sliced, image->alphaHitMinimum = 0.5f;
  Vector2 corner{540 - 150, 960 - 150};
  EXPECT_EQ(FrontAt(corner + Vector2{9, 9}), "");
  for (Vector2 place : {Vector2{11, 9}, {9, 11}, {50, 50}, {299, 299}}) EXPECT_EQ(FrontAt(corner + place), "button");
}

TEST_F(CanvasTest, ATurnedMaskStillShowsWhatIsInIt) {
  auto mask = NewObject("mask", MakeCanvas());
  mask->SetSize({400, 400});
  mask->Add<RectMask>();
  MakeImage("inside", mask, {}, {300, 300});
  mask->SetLocalAngles({0, 0, 45});
  Engine::draws = true;
  Engine::Step();
  auto screen = Painter::ScreenTexture();
  screen->ReadBack();
  // Turned by 45 degrees the image reaches 150 * 1.41 = 212 from the middle along this row, and
  // the mask 283, so a point 190 out has to be white. Unturned, the image would end at 150.
  for (int x : {540, 540 + 190}) EXPECT_EQ(screen->pixels[static_cast<size_t>(x + 960 * Screen::width)].r, 255);
}

TEST_F(CanvasTest, APictureCutsWhatLiesInIt) {
  Screen::width = 400, Screen::height = 400;
  auto canvas = MakeCanvas();
  canvas->Get<Canvas>()->LayoutNow();
  // The layout has to run first so that the scale fits the new screen: 400 / 1920 is about 0.208
  // and unit 4.8, so a size times unit can be read in screen pixels.
  float unit = 1 / canvas->Get<Canvas>()->ScaleFactor();
  MakeImage("behind", canvas, {}, Vector2{400, 400} * unit)->Get<RawImage>()->color = {0, 0, 1, 1};
  auto mask = NewObject("mask", canvas);
  mask->SetSize(Vector2{200, 200} * unit);
  // On the mask of 200 pixels this ellipse has a radius of 96, and on the inner one of 20 pixels a
  // radius of 9.6. So the fish shows at {200, 200} but not 15 higher.
  auto texture = DrawShapes(100, 100, {{.kind = ShapeKind::Ellipse, .size = {96, 96}}});
  mask->Add<PictureMask>()->sprite = Sprite::Create(texture, {0, 0, 100, 100}, {});
  MakeImage("water", mask, Vector2{0, -100} * unit, Vector2{300, 200} * unit)->Get<RawImage>()->color = {0, 1, 0, 1};
  auto inner = NewObject("inner", mask);
  inner->SetSize(Vector2{20, 20} * unit);
  inner->Add<PictureMask>()->sprite = mask->Get<PictureMask>()->sprite;
  MakeImage("fish", inner, {}, Vector2{100, 100} * unit)->Get<RawImage>()->color = {1, 0, 0, 1};
  Engine::draws = true;
  Engine::Step();
  auto screen = Painter::ScreenTexture();
  screen->ReadBack();
  auto at = [&](int x, int y) { return screen->pixels[static_cast<size_t>(x + y * 400)]; };
  EXPECT_EQ(at(200, 150), (Pixel{0, 255, 0, 255}));  // in the glass
  EXPECT_EQ(at(200, 250), (Pixel{0, 0, 255, 255}));  // above the water
  EXPECT_EQ(at(110, 110), (Pixel{0, 0, 255, 255}));  // in the corner of the rect
  EXPECT_EQ(at(200, 90), (Pixel{0, 0, 255, 255}));   // below the glass
  EXPECT_EQ(at(200, 200), (Pixel{255, 0, 0, 255}));
  EXPECT_EQ(at(200, 215), (Pixel{0, 0, 255, 255}));
  mask->SetLocalAngles({0, 0, 45});
  Engine::Step();
  screen->ReadBack();
  // A corner of the turned rect now reaches 141 below the middle, but the ellipse still ends at
  // 96, so 120 below stays blue.
  EXPECT_EQ(at(200, 80), (Pixel{0, 0, 255, 255}));
  EXPECT_EQ(at(250, 150), (Pixel{0, 255, 0, 255}));
}

// Each thing has a colour of its own, so that the picture tells what is in front.
TEST_F(CanvasTest, WhatIsDrawnIsWhatIsTouched) {
  Screen::width = 270, Screen::height = 480;
  Engine::draws = true;
  for (uint64_t round = 0; round < 20; ++round) {
    Random::Seed(round);
    List<Ref<SceneObject>> roots, places;
    auto roll = [](float from, float to) { return Random::Real(from, to); };
    for (int i = 0; i < 3; ++i) {
      roots.Add(MakeCanvas());
      roots.back()->Get<Canvas>()->sortingOrder = Random::Below(3);
      places.Add(roots.back());
    }
    // Numbers start at 1 because red 0 stands for a place where nothing lies. The parent is drawn
    // from everything made before, so canvases, masks and images nest.
    for (int i = 1; i < 30; ++i) {
      auto area = MakeImage(std::to_string(i), places[Random::Below(places.Count())],
                            {roll(-300, 300), roll(-500, 500)}, {roll(0, 700), roll(0, 900)});
      // Neighbouring numbers are about 8 steps of red apart, so the byte leads back to the name: 5
      // / 32 is stored as 40, and 40 * 32 / 255 rounds to 5.
      area->Get<RawImage>()->color = {static_cast<float>(i) / 32, 0, 0, 1};
      area->localScale = {roll(-1, 2), roll(0.3f, 2), 0};
      area->pivot = {roll(0, 1), roll(0, 1)};
      int kind = Random::Below(8);
      // A rect mask is added only where the world angles are zero. Otherwise kind 0 falls through
      // to the branch that turns the image.
      bool isMask = kind == 0 && area->WorldAngles() == Vector3();
      if (isMask) area->Add<RectMask>();
      else if (kind == 1) area->Add<Canvas>()->sortingOrder = Random::Below(3);
      else if (kind < 4) area->SetLocalAngles({roll(-60, 60), roll(0, 360), roll(0, 360)});
      else if (kind == 4) area->SetWidth(0);
      else if (kind == 5) area->Get<RawImage>()->SetEnabled(false);
      places.Add(area);
    }
    Engine::Step();
    auto screen = Painter::ScreenTexture();
    screen->ReadBack();
    for (int y = 3; y < Screen::height; y += 7)
      for (int x = 3; x < Screen::width; x += 7) {
        auto at = [&](int dx, int dy) {
          return FrontAt({static_cast<float>(x + dx) + 0.5f, static_cast<float>(y + dy) + 0.5f});
        };
        auto front = at(0, 0);
        // Touch and picture may differ by a pixel at an edge, so a point counts only if its four
        // diagonal neighbours have the same thing in front.
        if (at(1, 1) != front || at(1, -1) != front || at(-1, 1) != front || at(-1, -1) != front) continue;  // an edge
        int seen = screen->pixels[static_cast<size_t>(x + y * Screen::width)].r;
        ASSERT_EQ(front, seen ? std::to_string(std::lround(static_cast<float>(seen) * 32 / 255)) : "")
            << "round " << round << " at " << x << ", " << y;
      }
    for (auto& root : roots) Destroy(root);
    Engine::Step();
  }
}

TEST_F(CanvasTest, GroupsPlaceTheirChildren) {
  auto canvas = MakeCanvas();
  auto row = NewObject("row", canvas);
  row->SetSize({500, 200});
  auto group = row->Add<LayoutGroup>();
  group->kind = LayoutKind::Horizontal;
  group->padding = {10, 20, 30, 40}, group->spacing = {5, 5};
  auto a = MakeImage("a", row, {}, {100, 50}), hidden = MakeImage("hidden", row, {}, {100, 50});
  auto free = MakeImage("free", row, {7, 7}, {100, 50}), b = MakeImage("b", row, {0, 33}, {60, 80});
  // A child that is off or ignores the layout takes no room, so b comes right after a: its left
  // edge is 10 + 100 + 5 from the row's.
  hidden->SetActive(false);
  free->Add<LayoutElement>()->ignoreLayout = true;
  group->RebuildNow();
  ExpectAt(*a, -250 + 10 + 50, 100 - 20 - 25);
  ExpectAt(*b, -250 + 10 + 100 + 5 + 30, 100 - 20 - 40);
  ExpectAt(*free, 7, 7);

  group->childAlignment = Alignment::LowerRight;
  b->localScale = {2, 2, 2};  // a pulse moves nobody
  Engine::Step();
  ExpectAt(*b, 250 - 30 - 30, -100 + 40 + 40);
  ExpectAt(*a, 250 - 30 - 60 - 5 - 50, -100 + 40 + 25);
  group->alignCross = false;
  b->SetLocalPosition({0, 33});
  Engine::Step();
  ExpectAt(*b, 250 - 30 - 30, 33);

  group->kind = LayoutKind::Grid;
  group->padding = {}, group->cellSize = {100, 40}, group->childAlignment = Alignment::UpperLeft;
  // Three children in two rows make two columns, filled row by row: hidden is second in the upper
  // row, b first in the lower one. The cell size replaces b's own 60 by 80.
  group->constraint = GridConstraint::FixedRows, group->constraintCount = 2;
  hidden->SetActive(true);
  Engine::Step();
  EXPECT_EQ(b->Size(), Vector2(100, 40));
  ExpectAt(*hidden, -250 + 100 + 5 + 50, 100 - 20);
  ExpectAt(*b, -250 + 50, 100 - 40 - 5 - 20);
}

TEST_F(CanvasTest, ListsInListsGrowInsideTheCall) {
  auto canvas = MakeCanvas();
  auto outer = NewObject("outer", canvas);
  outer->Add<LayoutGroup>();
  outer->Add<SizeFitter>();
  for (int i = 0; i < 2; ++i) {
    auto inner = NewObject("inner", outer);
    inner->Add<LayoutGroup>()->spacing = {0, 10};
    inner->Add<SizeFitter>();
    for (int row = 0; row < 3; ++row) MakeImage("row", inner, {}, {50, 20});
  }
  // The inner lists need their sizes before the outer one can add them up: 3 * 20 + 2 * 10 = 80
  // for each, 160 together, and the second one's middle is 40 below the centre.
  outer->Get<LayoutGroup>()->RebuildNow();
  EXPECT_EQ(outer->Size().y, 2 * 80);
  ExpectAt(*outer->Child(1), 0, -40);
}

}  // namespace
