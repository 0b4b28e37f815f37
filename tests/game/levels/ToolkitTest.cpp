/*
 * Plays small scenes and some whole levels by scripted touches and checks what the toolkit makes
 * of them: worlds seen through a picture, gestures, drawn lines, rubbing, typing, springs, mesh
 * colliders, liquids, and things that fidget or answer a tap. The fixture registers the test
 * assets and counts successes and failures from LevelManager's events. A typical test shows its
 * scene with Play or ShowLevel, touches it, lets time pass through Engine::Run or Step, and then
 * reads the counters, poses or child objects. StarWorld supplies the winning rule for the first of
 * them.
 */
#include "engine/animation/Skeleton.hpp"
#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/text/RtlText.hpp"
#include "engine/touch/Device.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/touch/Gestures.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/InputField.hpp"
#include "engine/ui/Layout.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/toolkit/CanvasCellController.hpp"
#include "game/levels/framework/toolkit/DrawLineController.hpp"
#include "game/levels/framework/toolkit/LifeSystemController.hpp"
#include "game/levels/framework/toolkit/Liquids.hpp"
#include "game/levels/framework/toolkit/MeshColliderUtils.hpp"
#include "game/levels/framework/toolkit/SecondOrderDynamics.hpp"
#include "game/levels/framework/toolkit/SwipeListener.hpp"
#include "game/levels/framework/toolkit/TapAnswers.hpp"
#include "game/levels/framework/toolkit/ThreeDimWorldBaseCellManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "tests/support/Finger.hpp"

using Core::Managers::LevelManager;

// A star that wants to be reached through the picture.
class StarWorld : public ThreeDimWorldControllerBase {
 public:
  // The base handles the drag first, then the circle takes TranslatedTouchPosition. The distance
  // to the star is measured in x and y alone, as Vector2 drops the depth. Success is raised again
  // on each further drag within 0.7, so one approach can count several times.
  void OnFingerDrag(Vector2 fingerPosition) override {
    ThreeDimWorldControllerBase::OnFingerDrag(fingerPosition);
    circle->SetLocalPosition(TranslatedTouchPosition);
    if (Vector2(circle->LocalPosition() - star->LocalPosition()).Length() < 0.7f) OnSuccessDelegate.Raise(0);
  }

 private:
  // OnFingerDrag uses both without a check, so they must be set before the first drag.
  Ref<SceneObject> circle, star;

  COMPONENT(StarWorld, ThreeDimWorldControllerBase)
};
FIELDS(StarWorld, circle, star)

namespace {

struct ToolkitTest : testing::Test {
  // GoogleTest makes a new fixture for each test, so both start at zero.
  int successes = 0, failures = 0;

  // Runs before each test's body, so the asset root is known before Play asks for a scene and the
  // counters listen before a level can end.
  void SetUp() override {
    Assets::AddRoot("tests/assets");
    AllowLog("UIManager should not be null");
    PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
    LevelManager::OnLevelSuccessStart.Add(NoOwner, [this] { ++successes; });
    LevelManager::OnLevelFailStart.Add(NoOwner, [this] { ++failures; });
  }
  // Names a scene below "Toolkit/" and gives it 0.2 seconds before the first touch. The returned
  // object is the root whose children some tests look up.
  Ref<SceneObject> Play(const std::string& name) {
    auto shown = Engine::Show("Toolkit/" + name);
    Engine::Run(0.2f);
    return shown;
  }
  // From an object's middle, in units of the canvas.
  Vector2 Beside(const std::string& name, float x, float y) { return MiddleOf(name) + Vector2{x, y}; }
};

TEST_F(ToolkitTest, AWorldIsPlayedThroughItsPicture) {
  Play("Star");
  // The first drag ends at the middle, still too far from the star; the second goes on to (240,
  // 240) and comes within its reach. The count is only compared with zero because StarWorld may
  // raise success on several drags in a row.
  finger.DragTo(Beside("Picture", -300, -300), Beside("Picture", 0, 0));
  EXPECT_EQ(successes, 0);
  LookAt("star");
  finger.DragTo(Beside("Picture", 0, 0), Beside("Picture", 240, 240));
  EXPECT_GT(successes, 0);
}

TEST_F(ToolkitTest, AWorldSeenFromAboveFollowsThePointer) {
  Play("Ground");
  auto world = FindFirst<WorldToCanvasModule::WorldController>();
  finger.Press(Beside("Picture", 400, 200));
  EXPECT_TRUE(world->IsTouchOn);
  // The picture shows 40 canvas units for one unit of the world: 400 / 40 = 10 and 200 / 40 = 5.
  // Seen from above, the picture's height becomes z, not y.
  EXPECT_NEAR(world->TranslatedTouchPosition.x, 10, 0.01f);
  EXPECT_NEAR(world->TranslatedTouchPosition.z, 5, 0.01f);
  EXPECT_FALSE(world->IsInputInsideLimits) << "the edge is outside";
  finger.Lift();
  // The lifted finger needs a frame to reach the world.
  Engine::Step();
  EXPECT_FALSE(world->IsTouchOn);
  // Begun anew, the old world is gone.
  FindFirst<WorldToCanvasModule::CanvasCellController>()->Initialize();
  // The count has to find the new world alone, so two frames pass for the old one to go.
  Engine::Step(2);
  EXPECT_EQ(FindAll<WorldToCanvasModule::WorldController>().Count(), 1);
}

// A diagonal lies between two directions, and the table fixes which one wins: up beats both sides,
// right beats down, and down beats left. No movement counts as 'N', and a direction that is not a
// number gives 'U'.
TEST_F(ToolkitTest, SwipesHaveADirectionAndAnArea) {
  for (auto [way, letter] : std::initializer_list<std::pair<Vector2, char>>{{{1, 1}, 'N'},
                                                                            {{-1, 1}, 'N'},
                                                                            {{1, -1}, 'E'},
                                                                            {{-1, -1}, 'S'},
                                                                            {{-1, 0}, 'W'},
                                                                            {{0, 0}, 'N'},
                                                                            {{NAN, 0}, 'U'}})
    EXPECT_EQ(SwipeListener::GetSwipeDirection(way), letter) << way.x << ", " << way.y;
  Play("Gestures");
  std::string heard;
  auto swipes = FindFirst<SwipeListener>();
  swipes->OnFingerSwipeEvent.Add(NoOwner, [&](char way, int area) { heard += way + std::to_string(area); });
  // Both drags cover the same stretch, but only the first begins at the door's middle. The way
  // back starts 200 units above it and must not be heard, so one event with area 0 remains.
  finger.DragTo(Beside("Door", 0, 0), Beside("Door", 0, 200), 0.8f);
  finger.DragTo(Beside("Door", 0, 200), Beside("Door", 0, 0));
  EXPECT_EQ(heard, "N0");
  // Two that overlap leave the setting as it was.
  auto second = swipes->object->Add<SwipeListener>();
  // They are disabled in the order in which they were enabled, not in reverse. If each merely put
  // back the value it had found, the second could restore what the first had set.
  swipes->SetEnabled(false), second->SetEnabled(false);
  EXPECT_EQ(Touch::tapTime, 0.5f);
}

TEST_F(ToolkitTest, TwoFingersPinchTwistAndSwipe) {
  Play("Gestures");
  auto shield = Find("Shield");
  shield->Get<TwistGesture>()->stillMiddle = 50;
  finger.DragTo(Beside("Shield", -90, 0), Beside("Shield", 90, 0), 0);
  EXPECT_EQ(shield->LocalAngles().z, 0) << "a wipe across in one frame";
  ScriptedFinger left, right;
  left.Press(Beside("Shield", -100, 0));
  right.Press(Beside("Shield", 100, 0));
  // The fingers were 200 units apart and are now 400, so the scale doubles, while the line between
  // them keeps its direction and nothing turns.
  right.MoveTo(Beside("Shield", 300, 0));
  EXPECT_NEAR(shield->localScale.x, 2, 0.01f);
  EXPECT_NEAR(shield->LocalAngles().z, 0, 0.01f);
  // Seen from the left finger, the right one goes from (400, 0) to (0, 400): a quarter turn at the
  // same distance, hence 90 degrees.
  right.MoveTo(Beside("Shield", -100, 400), 1);
  EXPECT_NEAR(shield->LocalAngles().z, 90, 0.5f);
  left.Lift(), right.Lift();
  // Read after the twist, so that the half is measured from the scale as it really is by then.
  float scale = shield->localScale.x;
  Gestures::Pinch(MiddleOf("Shield"), 0.5f);
  Engine::Step(2);
  EXPECT_NEAR(shield->localScale.x, scale / 2, 0.01f);
  EXPECT_FALSE(Find("Things")->Child("Swiped")->IsActive());
  // "Swiped" was still off after the pinch and the twist, so it must be this pair that turns it
  // on. Both fingers are down before either moves up by 200 units.
  left.Press({300, 300}), right.Press({600, 300});
  left.MoveTo({300, 500}, 0.1f), right.MoveTo({600, 500}, 0.1f);
  left.Lift(), right.Lift();
  Engine::Step(2);
  EXPECT_TRUE(Find("Things")->Child("Swiped")->IsActive());
}

// Without points the centre and the radius are zero. The five points give 100 + 100 + 100 + 50 =
// 350 units, and the last lies 50 from the first. A gap of 50 therefore closes the circle and 49
// does not, while an allowance as long as the whole line is refused.
TEST_F(ToolkitTest, ADrawnLineKnowsItsShape) {
  auto line = NewObject("line", nullptr)->Add<AdditiveUILineRenderer>();
  EXPECT_EQ(line->GetCenterOfPoints(), Vector2());
  EXPECT_EQ(line->GetRadius({}), 0);
  for (Vector2 point : {Vector2{0, 0}, {100, 0}, {100, 100}, {0, 100}, {0, 50}}) line->AddNewPoint(point);
  EXPECT_EQ(line->DrawingLength, 350);
  EXPECT_TRUE(line->IsLineFormsCircle(50));
  EXPECT_FALSE(line->IsLineFormsCircle(49));
  EXPECT_FALSE(line->IsLineFormsCircle(350));
}

TEST_F(ToolkitTest, APictureIsRubbedAway) {
  Play("Scratch");
  // One level stroke from x 300 to 780, at a height measured from 960.
  auto rub = [](float y) { finger.DragTo({300, 960 + y}, {780, 960 + y}); };
  rub(0), rub(0), rub(0);
  EXPECT_FALSE(Find("Things")->Child("Done")->IsActive()) << "the same place counts once";
  LookAt("scratch");
  // Six strokes, from -200 to 200 in steps of 80, cover enough of the picture to finish it.
  for (float y = -200; y <= 200; y += 80) rub(y);
  EXPECT_TRUE(Find("Things")->Child("Done")->IsActive());
}

TEST_F(ToolkitTest, APictureIsRubbedAwayWithASponge) {
  Play("Sponge");
  auto picture = Find("Cover")->Get<Image>();
  finger.DragTo(MiddleOf("Sponge"), Beside("Cover", -200, 0));
  LookAt("sponge");
  // Takes a place in parts of the picture, from 0 to 1, and asks for the sprite anew on each call,
  // so it sees the picture as it is after the last rub. The finger stopped 200 units left of the
  // middle, which is the 1/6 asked for below.
  auto opacity = [&](float x, float y) { return picture->sprite->OpacityAt({x, y}); };
  EXPECT_EQ(opacity(1 / 6.0f, 0.5f), 0) << "under the finger";
  EXPECT_EQ(opacity(0.9f, 0.5f), 1) << "far from it";
  // The sponge is taken up wherever it lies by now, then wipes the right side as well.
  finger.DragTo(MiddleOf("Sponge"), Beside("Cover", 200, 0));
  EXPECT_TRUE(Find("Things")->Child("Done")->IsActive());
}

TEST_F(ToolkitTest, EverythingOnTheWorkbenchWorks) {
  auto things = Play("Workbench");
  finger.DragTo(MiddleOf("Bird"), Beside("Bird", 500, 0));
  EXPECT_EQ(Find("Cage")->Get<BaseCellManager>()->stepSize, 1) << "the bird has left its nest";

  finger.Tap("Field");
  InputField::Active()->Type("12");
  finger.Tap("Submit");
  EXPECT_EQ(successes, 1);
  EXPECT_EQ(Find("Field")->Get<InputField>()->text, "");

  EXPECT_EQ(Find("Number")->WorldPosition(), Find("HudNumber")->WorldPosition());
  EXPECT_EQ(Find("Number")->Size().x, 240);
  EXPECT_EQ(Find("Shield")->Size(), Find("Panel")->Size());
  // The wheel turns 90 degrees a second. The remainder by 360 keeps the comparison right when it
  // passes a full turn: from 300 it goes to 390, which reads as 30.
  float before = Find("Wheel")->LocalAngles().z;
  Engine::Run(1);
  EXPECT_NEAR(Find("Wheel")->LocalAngles().z, std::fmod(before + 90, 360), 0.1f);

  // Calls an operation by its name in the type's table. The number is the component's place among
  // all those on the object, and the kind must be that component's own type, since the call gets a
  // bare pointer. Whoever reorders the components of "Fonts" or "Bear" must change the numbers
  // here.
  auto call = [](const char* object, int component, const char* kind, const char* operation) {
    Table::Named(kind)->Find(operation)->call(Find(object)->GetAll<Component>()[component].Get(), nullptr);
  };
  // Announced before Fill runs, which has to log it.
  ExpectLog("xx missing");
  call("Fonts", 0, "FontCoverageTester", "Fill");
  auto figure = Find("Bear")->Get<Skeleton>();
  call("Bear", 2, "SkeletonAnimationTester", "Test");
  EXPECT_EQ(figure->Entry(1)->name, "walk");
  // The states are filled first, because PlaySkeletonAnimation picks one by its index. Index 1
  // must then play the second of the skeleton's own names; the 1 given to Entry is a track.
  call("Bear", 1, "SkeletonAnimationController", "FillStates");
  Find("Bear")->Get<SkeletonAnimationController>()->PlaySkeletonAnimation(1);
  EXPECT_EQ(figure->Entry(1)->name, figure->AnimationNames()[1]);
  LookAt("workbench");
}

TEST_F(ToolkitTest, AnswersAreTyped) {
  Play("Typing");
  finger.Tap("Field");
  auto field = InputField::Active();
  ASSERT_TRUE(field);
  // The x is refused and the Arabic two is kept as a plain 2; the 3 is typed and erased again,
  // which leaves "12".
  field->Type("1x\u0662"), field->Type("3"), field->Erase();  // the second on an Arabic keyboard
  EXPECT_EQ(field->text, "12");
  finger.Tap("Submit");
  EXPECT_EQ(successes, 1);
  EXPECT_FALSE(InputField::Active());
}

TEST_F(ToolkitTest, HandlesStayOnTheirWay) {
  Play("Handles");
  // Pulled 200 units, the dial stays on its circle of 150. The lever, pulled 900 to the side,
  // stops at the end of its way.
  finger.DragTo(MiddleOf("Dial"), Beside("Dial", 200, 0));
  EXPECT_NEAR(Find("Dial")->anchoredPosition.Length(), 150, 0.1f);
  finger.DragTo(MiddleOf("Lever"), Beside("Lever", 900, 0));
  EXPECT_EQ(Find("Lever")->anchoredPosition, Vector2(200, 100));
  EXPECT_NEAR(Find("Grid")->Get<LayoutGroup>()->cellSize.x, 96.67f, 0.01f);
  EXPECT_NEAR(Find("Grid")->Get<LayoutGroup>()->cellSize.y, 96.67f, 0.01f);
}

TEST_F(ToolkitTest, LivesGoOut) {
  Play("Lives");
  auto lives = FindFirst<LifeSystemController>();
  // Writes the row as text, 'o' for a lit heart and '-' for one that is out. Children that are
  // leaving are passed over, since Initialize may have replaced them while they are still in the
  // list.
  auto shown = [&] {
    std::string row;
    for (auto child : lives->object->Children())
      if (!child->IsLeaving()) row += child->Child("Heart")->IsActive() ? 'o' : '-';
    return row;
  };
  lives->Initialize(3);
  EXPECT_EQ(shown(), "ooo");
  lives->SetCount(1);
  EXPECT_EQ(shown(), "o--");
  // A count below zero puts out all hearts, as zero would.
  lives->SetCount(-1);
  EXPECT_EQ(shown(), "---");
  lives->Initialize(2);
  EXPECT_EQ(shown(), "oo");
}

TEST_F(ToolkitTest, ASpringFollowsItsTarget) {
  using namespace SecondOrderDynamics;
  // Before Initialize the parameters are not usable, so Update stores the input and leaves the
  // position alone.
  SODParameters spring;
  SODV1State state(0);
  SODFunctions::Update<float>(1, {}, spring, state, 0.1f);
  EXPECT_EQ(state.Position, 0) << "without parameters it only remembers";
  EXPECT_EQ(state.PreviousInput, 1);
  spring.Initialize();
  // 0.3183 is 1 / pi.
  EXPECT_NEAR(spring.K1, 0.3183f, 1e-4f);
  EXPECT_NEAR(spring.CriticalDeltaTime, 0.1055f, 1e-4f);
  // A step of 0.25 is more than twice CriticalDeltaTime. Twenty of them make five seconds, after
  // which the spring must rest near 1 instead of swinging ever wider.
  for (int i = 0; i < 20; ++i) SODFunctions::Update<float>(1, {}, spring, state, 0.25f);
  EXPECT_NEAR(state.Position, 1, 0.01f);
}

TEST_F(ToolkitTest, AMeshCollidesByItsOutline) {
  auto world = NewObject("world", nullptr);
  world->Add<PhysicsSpace2D>();
  auto object = NewObject("frame", world);
  // A square ring: the outer corners, then the inner ones.
  Mesh ring;
  ring.vertices = {{0, 0}, {3, 0}, {3, 3}, {0, 3}, {1, 1}, {1, 2}, {2, 2}, {2, 1}};
  // Two triangles for each side of the frame. An edge such as 1-7 belongs to two triangles and
  // lies inside; 0-1 and 4-7 belong to one and are outline. Such edges form two closed paths, the
  // outer border and the hole.
  ring.triangles = {0, 1, 7, 0, 7, 4, 1, 2, 6, 1, 6, 7, 2, 3, 5, 2, 5, 6, 3, 0, 4, 3, 4, 5};
  MeshColliderUtils::CreateColliderFromMesh(object, ring);
  EXPECT_EQ(object->Get<PolygonCollider>()->Paths().Count(), 2);
  auto isHit = [&](Vector2 point) { return static_cast<bool>(PhysicsSpace2D::Of(object)->ColliderAt(point)); };
  EXPECT_TRUE(isHit({0.5f, 1.5f}));
  EXPECT_FALSE(isHit({1.5f, 1.5f}));
  // A ball lies on it.
  auto ball = NewObject("ball", world);
  // It falls onto the frame's upper edge at y = 3 and rests with its middle one radius higher, at
  // 3.5.
  ball->SetWorldPosition({1.5f, 5});
  ball->Add<CircleCollider>()->radius = 0.5f;
  ball->Add<Body2D>();
  Engine::Run(2);
  EXPECT_NEAR(ball->WorldPosition().y, 3.5f, 0.05f);
  // A mesh without triangles has no outline, so the place that was hit before is free.
  MeshColliderUtils::UpdateColliderOfMesh(object, Mesh(), 0);
  EXPECT_FALSE(isHit({0.5f, 1.5f}));
}

TEST_F(ToolkitTest, WaterAndLavaTurnToCinder) {
  Play("Basin");
  EXPECT_EQ(FindFirst<LiquidFiller>()->Particles().Count(), 42);
  Engine::Run(3);
  int cinders = 0;
  // The comparison adds 1 for each drop whose object is in layer 13.
  for (auto& drop : FindAll<LiquidController>()) cinders += drop->object->layer == 13;
  EXPECT_GE(cinders, 10);
  LookAt("basin");
}

TEST_F(ToolkitTest, ThingsAnswerWhatIsDoneToThem) {
  auto things = Play("Listeners");
  auto isOn = [&](const char* name) { return things->Child(name)->IsActive(); };
  finger.DragTo(Beside("Menu", 0, 0), Beside("Menu", 16, 0), 0.1f);
  EXPECT_FALSE(isOn("Clicked")) << "too far for a tap";
  finger.Tap("Menu");
  EXPECT_TRUE(isOn("Clicked"));

  // Chosen by one finger, pinched by its own two only.
  auto level = things->Get<BaseCellManager>();
  ScriptedFinger elsewhere, second;
  // This finger is down first but not on the cat, so its moves must neither choose nor scale it.
  elsewhere.Press({200, 300});
  finger.Press(Beside("Cat", -50, 0));
  Engine::Step();
  EXPECT_EQ(level->stepSize, 1);
  elsewhere.MoveTo({300, 200});
  EXPECT_EQ(Find("Cat")->localScale.x, 1);
  second.Press(Beside("Cat", 50, 0));
  // The two fingers on the cat were 100 units apart and are now 140, enough for a scale above 1.2.
  second.MoveTo(Beside("Cat", 90, 0));
  EXPECT_GT(Find("Cat")->localScale.x, 1.2f);
  EXPECT_EQ(level->stepSize, 2) << "only the first pinch counts";
  finger.Lift(), second.Lift(), elsewhere.Lift();

  finger.TapAt(Beside("Needle", 0, -200));
  EXPECT_NEAR(Find("Needle")->LocalAngles().z, 90, 0.1f);
  finger.DragTo(Beside("Safe", 0, 0), Beside("Safe", 60, 0));
  EXPECT_GT(Find("Safe")->LocalAngles().z, 10);

  EXPECT_EQ(level->LevelHintType(), Core::HintType::Puzzle);
  Core::UI::GameScreenController::OnCustomHint.Raise("");
  EXPECT_TRUE(isOn("Hinted"));
}

TEST_F(ToolkitTest, APhraseIsTakenOutOfItsRiddle) {
  Play("Listeners");
  auto riddle = Find("Riddle")->Get<RichText>();
  auto call = [](const char* operation) {
    auto swap = Find("Swap")->GetAll<Component>()[0];
    auto& table = *Table::Named("SwapTextControls");
    table.Find(operation)->call(swap.Get(), nullptr);
  };
  // Each word of the phrase becomes as many underscores as it has letters: three, two and two. The
  // "one" before "soul" is hidden too, though the rest of the phrase does not follow it.
  call("SwapText");
  EXPECT_EQ(riddle->text,
            "find <color=white>___</color> <color=white>__</color> <color=white>__</color>, or "
            "<color=white>___</color> soul");
  call("SwapTextToInitial");
  EXPECT_EQ(riddle->text, "find one of us, or one soul");

  auto swap = Find("Swap")->GetAll<Component>()[0];
  // Phrase and riddle both go through Shape, so that the one can be found in the other. The blanks
  // keep the order of the words, four letters and then three.
  Write(*swap, FieldOf(*swap, "fallbackPlayerText"), RtlText::Shape("واحد منا"));
  riddle->SetText(RtlText::Shape("ابحث عن واحد منا"));
  call("SwapText");
  EXPECT_TRUE(riddle->text.ends_with(" <color=white>____</color> <color=white>___</color>")) << riddle->text;
}

TEST_F(ToolkitTest, WhoeverLooksOnAnswersATap) {
  ShowLevel("688");
  Engine::Run(0.2f);
  auto girl = Find("Girl")->Get<Skeleton>();
  finger.Tap("Girl");
  // Stops the test here if nothing plays, as the next line reads the entry's name.
  ASSERT_TRUE(girl->Entry(AnswerTrack));
  EXPECT_EQ(girl->Entry(AnswerTrack)->name, "surprised");
  Engine::Run(2);
  EXPECT_FALSE(girl->Entry(AnswerTrack)) << "and looks on as before";
}

TEST_F(ToolkitTest, ATappedLooseThingTiltsAndLiesStraightAgain) {
  ShowLevel("1063");
  Engine::Run(0.2f);
  auto cushion = Find("Cushion");
  finger.Tap("Cushion");
  Engine::Run(0.1f);
  EXPECT_NE(cushion->LocalAngles().z, 0);
  finger.Drag("Cushion", "Child");
  EXPECT_EQ(cushion->LocalAngles().z, 0) << "lifted while it still tilted";
  ShowLevel("1046");
  Engine::Run(0.2f);
  finger.Press(MiddleOf("Goat"));
  // Measured from Touch::tapTime, so the press stays too long for a tap even if that setting
  // changes.
  Engine::Run(Touch::tapTime + 0.2f);
  finger.Lift();
  Engine::Run(0.1f);
  EXPECT_NE(Find("Goat")->LocalAngles().z, 0) << "held for too long to be sent to the door";
  ShowLevel("401");
  Engine::Run(0.2f);
  finger.Tap("Magnifier");
  Engine::Run(0.1f);
  EXPECT_NE(Find("Magnifier")->LocalAngles().z, 0) << "only the screen's edges hold it";
}

TEST_F(ToolkitTest, APlaceForgetsWhatWasCarriedPastWhenItIsHidden) {
  auto level = ShowLevel("306")->Get<BaseCellManager>();
  Engine::Run(0.2f);
  finger.Press(MiddleOf("Mouse1"));
  auto hole = Find("Hole1");
  // The mouse is held 90 units below the hole's middle when the hole is hidden, and let go only
  // then. Shown again, the hole must not count it as arrived, so no step is made.
  finger.MoveTo(MiddleOf("Hole1") - Vector2{0, 90});
  hole->SetActive(false);
  finger.Lift();
  Engine::Run(1);
  hole->SetActive(true);
  Engine::Run(0.1f);
  EXPECT_EQ(level->stepSize, 0);
}

TEST_F(ToolkitTest, APictureIsInTheWayOnlyWhereItIsSeen) {
  ShowLevel("625");
  Engine::Run(0.2f);
  finger.TapAt(MiddleOf("Mother"));  // above the cliffs, within their rect
  EXPECT_TRUE(Find("Mother")->Get<Skeleton>()->Entry(AnswerTrack));
}

TEST_F(ToolkitTest, PlaythingsAndAnswersCanBePulled) {
  ShowLevel("391");
  Engine::Run(0.2f);
  auto key = Find("Key4");
  auto home = key->anchoredPosition;
  finger.Drag("Key4", "Lock");
  EXPECT_NE(key->anchoredPosition, home) << "it tries the lock by itself";
  Engine::Run(2);
  EXPECT_EQ(key->anchoredPosition, home);
  ShowLevel("675");
  Engine::Run(0.2f);
  // The same two things are tried both ways: red onto grey is one failure, grey onto red wins.
  finger.Drag("Red", "Grey");
  EXPECT_EQ(successes, 0);
  EXPECT_EQ(failures, 1);
  finger.Drag("Grey", "Red");
  EXPECT_GT(successes, 0);
}

TEST_F(ToolkitTest, OnlyTwoFidgetAtOnce) {
  constexpr int HalfAMinute = 1800;
  auto pictures = ShowLevel("Dots6")->GetAllDown<Image>();
  // A frame passes before the resting angles are read; later each picture is compared with its
  // own.
  Engine::Step();
  List<float> rest;
  for (auto& picture : pictures) rest.push_back(picture->object->LocalAngles().z);
  int most = 0;
  for (int frame = 0; frame < HalfAMinute; ++frame) {
    Engine::Step();
    int tilted = 0;
    // The comparison is exact, so a picture counts as tilted until it is back at its very angle.
    // The highest count must be 2: fewer would mean that they don't fidget together.
    for (int i = 0; i < pictures.Count(); ++i) tilted += pictures[i]->object->LocalAngles().z != rest[i];
    most = std::max(most, tilted);
  }
  EXPECT_EQ(most, 2);
}

TEST_F(ToolkitTest, WhoeverFidgetsEndsWhereItIsTurned) {
  constexpr float Tilt = 6;
  ShowLevel("108");
  auto piggy = Find("Piggy");
  for (int turn = 1; turn <= 40; ++turn) {
    // Odd turns go to 180 degrees, even ones back to 0.
    float angle = turn % 2 * 180;
    Tweens::Rotate(piggy, {0, 0, angle}, 1);
    Engine::Run(2);
    // The remainder brings the difference between -180 and 180, so 357 against 0 is -3. A fidget
    // may be under way when the angle is read, hence the allowance of Tilt.
    EXPECT_LE(std::fabs(std::remainder(piggy->LocalAngles().z - angle, 360)), Tilt);
  }
}

}  // namespace
