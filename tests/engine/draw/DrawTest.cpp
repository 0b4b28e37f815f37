/*
 * Draws with Painter, reads the resulting pixels back and compares them with colours worked out by
 * hand. Most tests set the screen size, enclose their draws between Begin and End, and look at
 * single pixels after End, since draws may be held back and joined until then. The later tests
 * cover shapes rendered into pictures, and sprites loaded from asset files, including how long
 * these stay loaded.
 */
#include "engine/app/Screen.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Random.hpp"
#include "engine/draw/DrawnTexture.hpp"
#include "engine/draw/Painter.hpp"
#include "engine/draw/Renderer.hpp"
#include "engine/draw/Shapes.hpp"
#include "engine/draw/Sprite.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/support/Test.hpp"

namespace {

// Reads the whole screen back on each call, so it sees what has been drawn up to then. Row 0 is
// the bottom one, matching Painter's upward y.
Pixel PixelAt(int x, int y) {
  auto screen = Painter::ScreenTexture();
  screen->ReadBack();
  return screen->pixels[static_cast<size_t>(x + y * screen->Width())];
}

// Allows a difference of 2 per channel, because blending halves such as 127.5 may round either
// way.
void ExpectColor(Pixel pixel, int r, int g, int b) {
  EXPECT_NEAR(pixel.r, r, 2);
  EXPECT_NEAR(pixel.g, g, 2);
  EXPECT_NEAR(pixel.b, b, 2);
}

TEST(Painter, DrawsUpFromTheBottomLeft) {
  Screen::width = 400, Screen::height = 300;
  auto texture = New<Texture>(2, 2);
  // The first row is the lower one: red and green below, blue and white above.
  texture->pixels = {{255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}, {255, 255, 255, 255}};
  Painter::Begin(nullptr, Color{0, 0, 0, 1});
  // The quad is a corner, an edge to the right and an edge upwards, followed by the part of the
  // texture to show. It covers 100 to 200 both ways, so (195, 105) falls on the green pixel.
  Painter::Quad(texture, {100, 100}, {100, 0}, {0, 100}, {0, 0, 1, 1}, {});
  Painter::PushClip({0, 0, 50, 50});
  // The quad reaches 100 but the clip ends at 50, so (60, 60) stays black. Inside, half of magenta
  // over black gives 128, 0, 128.
  Painter::Quad(nullptr, {0, 0}, {100, 0}, {0, 100}, {}, {1, 0, 1, 0.5f});
  Painter::PopClip();
  Painter::End();
  ExpectColor(PixelAt(105, 105), 255, 0, 0);
  ExpectColor(PixelAt(195, 105), 0, 255, 0);
  ExpectColor(PixelAt(105, 195), 0, 0, 255);
  ExpectColor(PixelAt(10, 10), 128, 0, 128);
  ExpectColor(PixelAt(60, 60), 0, 0, 0);
}

TEST(Painter, KeepsATextureUntilItIsDrawn) {
  Screen::width = 40, Screen::height = 30;
  auto unseen = New<Texture>(1, 1), seen = New<Texture>(1, 1);
  seen->pixels = {{255, 0, 0, 255}};
  Painter::Begin(nullptr, Color{0, 0, 0, 1});
  // A draw without any triangles must not disturb the one that follows it.
  Painter::Triangles(unseen, {}, {});
  Painter::Quad(seen, {}, {40, 0}, {0, 30}, {0, 0, 1, 1}, {});
  // This drops the test's own reference before End, so Painter has to hold the texture itself.
  seen = nullptr;
  Painter::End();
  ExpectColor(PixelAt(20, 15), 255, 0, 0);
}

// Half-transparent things look the same drawn directly and by way of a render texture.
TEST(Painter, RenderTexturesKeepTheirBrightness) {
  Screen::width = 400, Screen::height = 300;
  // A fractional size is cut, not rounded: 100.9 becomes 100.
  auto layer = New<RenderTexture>(100.9f, 100);
  EXPECT_EQ(layer->Width(), 100);
  Painter::Begin(layer, Color{0, 0, 0, 0});
  Painter::Quad(nullptr, {0, 0}, {100, 0}, {0, 100}, {}, {1, 1, 1, 0.5f});
  Painter::End();
  Painter::Begin(nullptr, Color{0, 0, 0, 1});
  // Half white over black is 128. If the opacity were applied again on the way out of the layer,
  // it would be 64, which is right for the second quad alone, as that one is drawn at half
  // opacity.
  Painter::Quad(layer, {0, 0}, {100, 0}, {0, 100}, {0, 0, 1, 1}, {});
  Painter::Quad(layer, {100, 0}, {100, 0}, {0, 100}, {0, 0, 1, 1}, {1, 1, 1, 0.5f});
  Painter::End();
  ExpectColor(PixelAt(50, 50), 128, 128, 128);
  ExpectColor(PixelAt(150, 50), 64, 64, 64);
  // Releasing a second time must do no harm.
  layer->Release(), layer->Release();
}

// A mask leaves only what lies below its opaque parts; light is added, and glass colours.
TEST(Painter, MasksLightAndGlass) {
  Screen::width = 400, Screen::height = 300;
  auto layer = New<RenderTexture>(100, 100);
  Painter::Begin(layer, Color{0, 1, 0, 1});
  // The mask's alpha counts and its red does not: the left half of the green keeps 0.5, the right
  // half nothing.
  Painter::Quad(nullptr, {0, 0}, {50, 0}, {0, 100}, {}, {1, 0, 0, 0.5f}, Blend::Mask);
  Painter::Quad(nullptr, {50, 0}, {50, 0}, {0, 100}, {}, {1, 0, 0, 0}, Blend::Mask);
  Painter::End();
  Painter::Begin(nullptr, Color{0, 0, 1, 1});
  Painter::Quad(layer, {0, 0}, {100, 0}, {0, 100}, {0, 0, 1, 1}, {});
  // Added light leaves the blue at 255 and puts 128 of green on top, where the normal draw before
  // it halves the blue.
  Painter::Quad(layer, {100, 0}, {100, 0}, {0, 100}, {0, 0, 1, 1}, {}, Blend::Add);
  // Half-opaque green glass lets through half of the blue, hence 128.
  Painter::Quad(layer, {200, 0}, {100, 0}, {0, 100}, {0, 0, 1, 1}, {}, Blend::Multiply);
  Painter::End();
  ExpectColor(PixelAt(25, 50), 0, 128, 128);
  ExpectColor(PixelAt(75, 50), 0, 0, 255);
  ExpectColor(PixelAt(125, 50), 0, 128, 255);
  ExpectColor(PixelAt(225, 50), 0, 0, 128);
}

TEST(Textures, KeepTheirPixelsThroughAFile) {
  // Screen and texture have the same size, so each pixel of the texture lands on exactly one of
  // the screen.
  Screen::width = 4, Screen::height = 2;
  auto texture = New<Texture>(4, 2);
  for (uint8_t i = 0; i < 8; ++i) texture->pixels[i] = {static_cast<uint8_t>(30 * i), i, 7, 255};
  for (int round = 0; round < 2; ++round) {  // the second time with one changed
    Painter::Begin(nullptr);
    Painter::Quad(texture, {}, {4, 0}, {0, 2}, {0, 0, 1, 1}, {});
    Painter::End();
    ASSERT_TRUE(Screen::Save(TemporaryFolder() + "/picture.png"));
    auto read = Texture::Decode(Files::Read(TemporaryFolder() + "/picture.png"));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->pixels, texture->pixels);
    texture->pixels[1] = {1, 2, 3, 255};
    // Changed pixels have to be applied before a draw can show them.
    texture->Apply();
  }
  EXPECT_FALSE(Texture::Decode("no picture"));
  EXPECT_FALSE(Texture::Decode(""));
  // The missing folder is not created. Saving reports failure instead.
  EXPECT_FALSE(Screen::Save(TemporaryFolder() + "/missing/picture.png"));
}

TEST(Sprites, AreDrawnFromShapes) {
  Assets::AddRoot("tests/assets");
  Screen::width = 600, Screen::height = 300;
  auto sprite = Assets::Load<Sprite>("Pictures/Badge");
  ASSERT_TRUE(sprite);
  EXPECT_EQ(sprite->name, "Badge");
  EXPECT_EQ(sprite->OpacityAt({0.5f, 0.5f}), 1);
  EXPECT_LT(sprite->OpacityAt({0, 0}), 0.1f);
  Painter::Begin(nullptr, Color{0.95f, 0.93f, 0.88f, 1});
  Painter::Quad(sprite->texture, {20, 20}, {260, 0}, {0, 260}, sprite->TexturePart(), {});
  auto garden = Assets::Load<Sprite>("Pictures/Garden");
  Painter::Quad(garden->texture, {310, 20}, {260, 0}, {0, 260}, garden->TexturePart(), {});
  Painter::End();
  // Its petals lie all around, its eyes on both sides.
  Pixel petal = PixelAt(310 + 130, 20 + 130 + 66), eye = PixelAt(310 + 130 - 17, 20 + 130 + 10);
  EXPECT_GT(petal.r, 220);
  EXPECT_LT(petal.g, 170);
  // The flower's middle is at (440, 150), so the petal 66 to the right must match the one 66
  // above.
  ExpectColor(PixelAt(310 + 130 + 66, 20 + 130), petal.r, petal.g, petal.b);
  ExpectColor(PixelAt(310 + 130 + 17, 20 + 130 + 10), eye.r, eye.g, eye.b);
  ExpectColor(eye, 0x4A, 0x2E, 0x20);
  SavePicture("shapes");
}

// Draws of one kind come together, but never past what they overlap.
TEST(Painter, KeepsTheOrderWhereItIsSeen) {
  auto green = New<Texture>(1, 1);
  green->pixels = {{0, 255, 0, 255}};
  auto fill = [](float x, Color color) { Painter::Quad(nullptr, {x, 0}, {100, 0}, {0, 100}, {}, color); };
  // The counter is shared by all drawing, so it starts from zero here.
  Renderer::draws = 0;
  Painter::Begin(nullptr, Color{0, 0, 0, 1});
  fill(0, {1, 0, 0, 1});
  Painter::Quad(green, {50, 0}, {100, 0}, {0, 100}, {0, 0, 1, 1}, {});
  fill(400, {1, 0, 0, 1});     // joins the first
  fill(120, {0, 0, 1, 0.5f});  // lies on the second
  Painter::End();
  // The two red quads count as one draw, then come green and blue. Moving blue ahead of green
  // would save nothing and change the pixel at 130, where half blue over green is expected.
  EXPECT_EQ(Renderer::draws, 3);
  ExpectColor(PixelAt(20, 10), 255, 0, 0);
  ExpectColor(PixelAt(80, 10), 0, 255, 0);
  ExpectColor(PixelAt(450, 10), 255, 0, 0);
  ExpectColor(PixelAt(130, 10), 0, 127, 128);
}

// Pictures are filled in squares, which nobody must see: moved by a few pixels every form looks the same.
TEST(Shapes, LookTheSameEverywhere) {
  constexpr int Side = 200, Room = 20;
  auto roll = [](float from, float to) { return Random::Real(from, to); };
  for (uint64_t round = 0; round < 60; ++round) {
    // The round is the seed, so a failure can be repeated from the number in its message.
    Random::Seed(round);
    Shape shape{.kind = static_cast<ShapeKind>(round % 5), .at = {roll(-20, 20), roll(-20, 20)}};
    shape.size = {roll(1, 160), roll(1, 160)}, shape.turn = roll(0, 360), shape.radius = roll(-5, 20);
    // Counting down to 0 inclusive gives one to eight points.
    for (int i = Random::Below(8); i >= 0; --i) shape.points.Add({roll(-50, 50), roll(-50, 50)});
    shape.smooth = round % 2, shape.mirror = round % 3 == 0, shape.copies = 1 + Random::Below(3);
    // The fill's opacity may go beyond 1 on purpose, and every fourth round has a very soft edge.
    shape.fill = {roll(0, 1), roll(0, 1), 0, roll(0.3f, 1.5f)}, shape.soft = round % 4 ? 1 : 30;
    shape.line = roll(0, 12), shape.shadow = round % 7 ? 0 : 15;
    if (shape.kind == ShapeKind::Star) shape.radius = 0.5f;
    // Turned around the middle of a larger picture, they all move together.
    auto one = DrawShapes(Side, Side, {shape}), other = DrawShapes(Side + 2 * Room, Side + 2 * Room, {shape});
    for (int y = 0; y < Side; ++y)
      for (int x = 0; x < Side; ++x) {
        Pixel a = one->pixels[static_cast<size_t>(x + y * Side)];
        // The larger picture has 20 more pixels on each side, so its (20, 20) is the other's (0,
        // 0).
        Pixel b = other->pixels[static_cast<size_t>(x + Room + (y + Room) * (Side + 2 * Room))];
        ASSERT_NEAR(a.a, b.a, 1) << "round " << round << " at " << x << ", " << y;
        // The colour of a faint pixel is known only coarsely, so the tolerance grows as alpha
        // falls: 4 at alpha 255, but 54 at alpha 5.
        if (a.a > 0 && b.a > 0) ASSERT_NEAR(a.r, b.r, 3 + 255 / a.a) << "round " << round << " at " << x << ", " << y;
      }
  }
}

TEST(Shapes, InsideStayOnWhatIsThere) {
  Color red{1, 0, 0, 1}, blue{0, 0, 1, 1};
  // The ellipse has a radius of 15 around (20, 20), and the blue box covers the lower half of the
  // picture. At (2, 2) there is box but no ellipse, so the pixel stays empty.
  auto glass = DrawShapes(40, 40,
                          {{.kind = ShapeKind::Ellipse, .size = {30, 30}, .fill = red},
                           {.at = {0, -10}, .size = {40, 20}, .fill = blue, .inside = true}});
  auto at = [&](size_t x, size_t y) { return glass->pixels[x + y * 40]; };
  EXPECT_EQ(at(20, 30), (Pixel{255, 0, 0, 255}));
  EXPECT_EQ(at(20, 10), (Pixel{0, 0, 255, 255}));
  EXPECT_EQ(at(2, 2).a, 0);
}

// A level's pictures are drawn while it is still hidden, and go with it.
TEST(Sprites, LiveAsLongAsTheirLevel) {
  Assets::AddRoot("tests/assets");
  Engine::draws = true;
  auto canvas = NewObject("canvas", nullptr);
  canvas->Add<Canvas>();
  auto kept = Assets::Load<Sprite>("Pictures/Badge");
  Ref<SceneObject> level;
  Assets::Make("Rabbit", canvas, [&](Ref<SceneObject> made) { level = made; });
  // The level is handed over by the callback during some later step, so the loop runs until then,
  // with a bound in case it never comes.
  for (int frame = 0; frame < 100000 && !level; ++frame) Engine::Step();
  ASSERT_TRUE(level);
  EXPECT_TRUE(DrawnTextures::AreReady());
  auto rabbit = Assets::Load<Sprite>("Pictures/Rabbit");
  EXPECT_TRUE(rabbit->texture->Uploaded());
  // The serial identifies the loaded object. The same number later means it was kept, another one
  // that it was loaded again.
  int64_t known = rabbit.Serial(), badge = kept.Serial();
  // From here on the test holds no reference to the rabbit's picture, so the level alone must keep
  // it.
  rabbit = nullptr;
  Engine::Step(100);
  EXPECT_EQ(Assets::Load<Sprite>("Pictures/Rabbit").Serial(), known);
  EXPECT_TRUE(Assets::Release(level));
  Engine::Step(100);
  EXPECT_NE(Assets::Load<Sprite>("Pictures/Rabbit").Serial(), known);
  // The badge is still held by kept, so releasing the level must not unload it.
  EXPECT_EQ(Assets::Load<Sprite>("Pictures/Badge").Serial(), badge);
}

// Stripes that are finer than the screen can show become their mean, not some of them.
TEST(Sprites, StaySmoothWhenTheyAreSmall) {
  Screen::width = Screen::height = 20;
  // The black stripes are 2 wide and repeat every 4 from the left edge, and the 80 wide picture is
  // shown on 20 pixels. Each of the first four screen pixels thus covers half black and half
  // white, a mean of 128, while picking single source pixels would give pure black or white.
  Files::Write(TemporaryFolder() + "/assets/Stripes.shapes",
               R"({"size": [80, 80], "shapes": [{"kind": "Box", "size": [80, 80], "fill": "#FFFFFF"}, )"
               R"({"kind": "Box", "size": [2, 80], "at": [-39, 0], "fill": "#000000"}, )"
               R"({"kind": "Box", "size": [2, 80], "at": [-35, 0], "fill": "#000000"}, )"
               R"({"kind": "Box", "size": [2, 80], "at": [-31, 0], "fill": "#000000"}, )"
               R"({"kind": "Box", "size": [2, 80], "at": [-27, 0], "fill": "#000000"}]})");
  Assets::AddRoot(TemporaryFolder() + "/assets");
  auto sprite = Assets::Load<Sprite>("Stripes");
  ASSERT_TRUE(sprite);
  Painter::Begin(nullptr, Color{0, 0, 0, 1});
  Painter::Quad(sprite->texture, {}, {20, 0}, {0, 20}, sprite->TexturePart(), {});
  Painter::End();
  for (int x = 0; x < 4; ++x) ExpectColor(PixelAt(x, 10), 128, 128, 128);
  ExpectColor(PixelAt(10, 10), 255, 255, 255);
}

}  // namespace
