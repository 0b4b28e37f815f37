/*
 * Plays levels of many small games with scripted fingers and checks their endings, their counters
 * and the places of their objects. SetUp registers the test assets and listens for success and
 * failure; Play then shows a scene and keeps its cell manager, through which tests reset it or
 * switch it off. Much of what is checked happens at awkward moments: a reset during a move, a
 * second finger, an animation cut short, a level left before its last step. The waits are
 * therefore part of the tests, and changing one can move an action to the other side of the event
 * it is meant to meet.
 */
#include "engine/animation/Skeleton.hpp"
#include "engine/physics3d/Collider3D.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/touch/Device.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/framework/toolkit/TapAnswers.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/minigames/loveballs/LoveBallGameController.hpp"
#include "game/minigames/stickers/StickerController.hpp"
#include "game/minigames/tapaway/TapAwayCellManager.hpp"
#include "tests/support/Finger.hpp"
#include "tests/support/Solution.hpp"

using Core::Managers::LevelManager;

namespace {

struct GamesTest : testing::Test {
  int successes = 0, failures = 0;
  Ref<BaseCellManager> script;

  void SetUp() override {
    Assets::AddRoot("tests/assets");
    AllowLog("UIManager should not be null");
    PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
    LevelManager::OnLevelSuccessStart.Add(NoOwner, [this] { ++successes; });
    LevelManager::OnLevelFailStart.Add(NoOwner, [this] { ++failures; });
    // One test turns the device to the left, so each one begins by holding it upright.
    Device::Hold(Orientation::Portrait);
  }
  // The default wait lets a level finish its opening. Tests that look at the opening itself pass a
  // shorter one.
  void Play(const std::string& path, float seconds = 1.2f) {
    script = Engine::Show(path)->Get<BaseCellManager>();
    Engine::Run(seconds);
  }
  // Counts colliders and not objects, so an object without a collider does not count, whatever its
  // name.
  static int CountOf(const std::string& name) {
    int count = 0;
    for (auto& collider : FindAll<Collider>()) count += collider->object->name == name;
    return count;
  }
};

TEST_F(GamesTest, ARollEndsHoweverLongAFrameTakes) {
  Play("Levels/Rollers1/Level");
  finger.Tap("RollerMower");
  Engine::Run(0.8f);
  auto roll = [](Vector2 way) {
    finger.DragTo(MiddleOf("Road"), MiddleOf("Road") + way, 0.1f);
    // Twenty frames of a tenth of a second each: two seconds in very long steps, in which a roll
    // could overshoot its end.
    for (int i = 0; i < 20; ++i) Engine::Frame(Time::TicksPerSecond / 10);
  };
  roll({0, -260}), roll({260, 0});
  EXPECT_EQ(Find("Strip1")->Get<Image>()->fillAmount, 0);
  EXPECT_EQ(Find("Strip2")->Get<Image>()->fillAmount, 0);
  EXPECT_EQ(successes, 0);
  roll({0, 260});
  EXPECT_EQ(successes, 1);
}

// The last step of a game comes a while after the winning move. It must not be taken in the next level.
TEST_F(GamesTest, AStepEndsWithItsLevel) {
  struct {
    const char *level, *thing;
    Vector2 way;
    bool isLeft;
  } winningMoves[] = {{"Cork1", "Cork1", {0, 480}, true},
                      {"EvenHeight1", "HandleLeft", {0, -220}, true},
                      {"EvenHeight1", "HandleLeft", {0, -200}, false},  // almost level
                      {"Cork1", "Cork1", {0, 480}, false}};
  int solved = LevelManager::LevelProgressionIndex();
  // The rows that leave their level come first. The index is compared with its value before the
  // loop, so once a later row has raised it, a row that expects 0 could not pass.
  for (auto& [level, thing, way, isLeft] : winningMoves) {
    SCOPED_TRACE(level);
    // The flag is static and would otherwise carry over from the row before.
    LevelManager::IsLevelFinalized = false;
    Play("Levels/" + std::string(level) + "/Level");
    finger.DragTo(MiddleOf(thing), MiddleOf(thing) + way);
    Engine::Run(0.5f);
    // Half a second after the winning move the last step is still to come. The five seconds that
    // follow give it time to happen wrongly.
    if (isLeft) Destroy(script->object->Parent());
    Engine::Run(5);
    EXPECT_EQ(LevelManager::LevelProgressionIndex() - solved, isLeft ? 0 : 1);
  }
}

TEST_F(GamesTest, APlankPulledAtBothEndsLetsGoOfBothHandles) {
  Play("Levels/EvenHeight1/Level");
  ScriptedFinger other;
  auto pull = [](ScriptedFinger& hand, float end) {
    // The place is given in the plank's own space: 200 to either side of its middle, wherever the
    // plank lies.
    Vector2 place = Find("Plank")->ToWorld({end, 0});
    hand.Press(place), hand.MoveTo(place + Vector2{0, 20});
  };
  pull(finger, -200), pull(other, 200);
  finger.Lift(), other.Lift();
  Engine::Run(0.5f);
  for (auto handle : {"HandleLeft", "HandleRight"}) EXPECT_EQ(Find(handle)->localScale.x, 1);
}

TEST_F(GamesTest, ADiscGoesIntoTheNearestTray) {
  Play("Levels/ColourMatch3/Level");
  auto disc = Find("DiscYellow");
  constexpr Vector2 LowInItsTray{-340, -565};  // which stands right above another one
  // Drags by the difference between goal and present position, so the disc itself, and not the
  // finger, arrives at the place named.
  finger.DragTo(MiddleOf("DiscYellow"), MiddleOf("DiscYellow") + LowInItsTray - disc->anchoredPosition);
  Engine::Run(1);
  // That the disc is destroyed is the sign that a tray has accepted it.
  EXPECT_TRUE(disc.WasDestroyed());
}

TEST_F(GamesTest, OnlookersFeelWithThePlayer) {
  Play("Levels/ColourMatch1/Level");
  auto child = Find("Child/Figure");
  auto ground = child->anchoredPosition;
  auto mood = [&] { return child->Get<Skeleton>()->Entry(0)->name; };
  // A feeling has to show within 0.2 seconds and give way to idle within another two, with the
  // figure back on its ground.
  auto expect = [&](const std::string& feeling) {
    Engine::Run(0.2f);
    EXPECT_EQ(mood(), feeling);
    Engine::Run(2);
    EXPECT_EQ(mood(), "idle");
    EXPECT_EQ(child->anchoredPosition, ground);
  };
  finger.Tap("Child/Figure");
  // The answer to a tap plays on a track of its own, beside track 0, where the mood is read.
  EXPECT_TRUE(child->Get<Skeleton>()->Entry(AnswerTrack));
  script->NextStep();
  expect("happy");
  script->Failure();
  expect("sad");
}

TEST_F(GamesTest, AHandShowsTheWayUntilSomebodyTouches) {
  // The short opening catches the hand while it cannot be seen yet.
  Play("Levels/Cork1/Level", 0.5f);
  auto hand = Find("GuidingHand");
  auto start = hand->anchoredPosition;
  EXPECT_EQ(hand->Get<Image>()->color.a, 0);
  Engine::Run(2.4f);
  EXPECT_EQ(hand->Get<Image>()->color.a, 1);
  EXPECT_GT(hand->anchoredPosition.y, start.y);
  finger.Tap("Cork1");
  EXPECT_FALSE(hand->IsActive());
}

TEST_F(GamesTest, AShapeFollowsOneFingerAndKeepsItsSize) {
  Play("Levels/Blocks1/Level");
  auto shape = Find("Shape_1"), other = Find("Shape_2");
  auto size = shape->GetDown<BoxCollider>()->size;
  Vector2 cell = MiddleOf("Shape_1/BoxCell"), place = other->LocalPosition();
  ScriptedFinger second;
  finger.Press(cell);
  finger.MoveTo(cell + Vector2{0, 200});
  // The second finger tries another shape first and then the one already held. Both points are
  // worked out before either attempt.
  for (Vector2 point : {MiddleOf("Shape_2/BoxCell"), MiddleOf("Shape_1/BoxCell")}) {
    second.Press(point);
    second.MoveTo(point + Vector2{100, 0});
    second.Lift();
  }
  EXPECT_EQ(Vector2(other->LocalPosition()), place);
  finger.Lift();
  EXPECT_EQ(shape->GetDown<BoxCollider>()->size, size);

  finger.Press(MiddleOf("Shape_1/BoxCell"));
  // The level goes off while the shape is held and no lift has come. Size and body type must be
  // restored all the same.
  script->object->SetActive(false);
  Engine::Step();
  // The shape is inactive now, so the search has to include inactive objects.
  EXPECT_EQ(shape->GetDown<BoxCollider>(WithInactive)->size, size);
  EXPECT_EQ(shape->Get<Body2D>()->type, BodyType::Kinematic);
  finger.Lift();
}

TEST_F(GamesTest, WhoBeginsAnewPutsNoShapeDown) {
  Play("Levels/Blocks1/Level");
  PlaySteps("Blocks1", "swipe Shape_1/BoxCell 75 440\ndrag Shape_2/BoxCell Hole3\ndrag Shape_3/BoxCell Hole6");
  finger.Press(MiddleOf("Shape_4/BoxCell"));
  finger.MoveTo(MiddleOf("Hole9"));
  // The fourth shape hovers over its hole here. If the lift still put it down, the board would be
  // full and won.
  script->ResetGame();
  finger.Lift();
  EXPECT_EQ(successes, 0);
  Engine::Run(0.3f);
  // Solving the level from the start shows that the reset left nothing behind in the holes.
  PlaySolution("Blocks1");
}

TEST_F(GamesTest, AJigsawIsWholeWhenEveryPieceLiesInIt) {
  Play("Levels/Jigsaw1/Level");
  finger.Tap("Piece1");
  Engine::Run(0.1f);
  // Interrupts the piece a tenth of a second after the tap; no part of a turn may remain.
  script->ResetGame();
  EXPECT_EQ(Find("Piece1")->LocalAngles(), Vector3());
  auto drag = [](const std::string& piece, const std::string& place) {
    finger.Drag(piece, place);
    Engine::Run(0.3f);
  };
  drag("Piece1", "Slot1"), drag("Piece2", "Slot2"), drag("Piece3", "Slot3");
  drag("Piece1", "Slot4");  // out of its place again, loose
  drag("Piece4", "Slot4");  // sends it away
  Engine::Run(2);
  // Slot1 is empty again, so three pieces lie in their places and the fourth is loose.
  EXPECT_EQ(successes, 0);
  auto whole = Find("Hint")->Get<OpacityGroup>();
  Core::UI::GameScreenController::OnCustomHint.Raise("");
  Engine::Run(0.5f);
  EXPECT_EQ(whole->opacity, 1);
  Engine::Run(1.5f);
  EXPECT_EQ(whole->opacity, 0);
  // The hint is still showing when the last piece goes in. Its fading out must not take the
  // finished picture away.
  Core::UI::GameScreenController::OnCustomHint.Raise("");
  drag("Piece1", "Slot1");
  EXPECT_EQ(successes, 1);
  Engine::Run(2);
  EXPECT_EQ(whole->opacity, 1);  // it stays whole
}

TEST_F(GamesTest, WhoBeginsAnewThrowsNoKnife) {
  Play("Levels/Knives1/Level");
  int knives = CountOf("Knife");
  finger.Press(MiddleOf("Reset"));
  // The finger rests on the button during this time, so the press alone is tested, before any
  // lift.
  Engine::Run(0.5f);
  EXPECT_EQ(CountOf("Knife"), knives);
  finger.Lift();
}

// It couldn't be taken up again.
TEST_F(GamesTest, AShapeLeftOutOfReachComesBack) {
  Play("Levels/Shapes3/Level");
  auto shape = Find("Lifebuoy");
  constexpr Vector2 Rim{75, 0};  // where the finger holds it
  // Only the first place can be reached again. The others lie under the button made below and
  // outside the edge.
  Vector2 home = shape->anchoredPosition, free{-100, -560}, covered{-350, -890}, beyondTheEdge{-600, -560};
  auto button = NewObject("Hint", script->object->Parent());
  button->anchoredPosition = covered;
  button->SetSize({324, 112});
  button->Add<Image>();
  for (Vector2 place : {free, covered, beyondTheEdge}) {
    Vector2 held = MiddleOf("Lifebuoy") + Rim;
    finger.DragTo(held, held + place - shape->anchoredPosition);
    Engine::Run(1);
    // After the covered place the shape returns to its first home and not to the free place where
    // it lay last.
    EXPECT_EQ(shape->anchoredPosition, place == free ? free : home);
  }
}

TEST_F(GamesTest, AKnifeGameThatWasWonCanStillBeBegunAnew) {
  Play("Games/OneKnife", 0.3f);
  auto place = Find("Knife")->WorldPosition();
  finger.Tap("Knife");  // too early: one has to look first
  EXPECT_EQ(Find("Knife")->WorldPosition(), place);
  Engine::Run(0.8f);

  auto fish = Find("Fish")->WorldPosition();
  finger.Tap("Knife");
  Engine::Run(1);
  EXPECT_NE(Find("Fish")->WorldPosition(), fish);
  // Comes one second into the throw. The four seconds after it would bring out any step left over
  // from it.
  script->ResetGame();
  Engine::Run(4);
  EXPECT_EQ(Find("Fish")->WorldPosition(), fish);

  finger.Tap("Knife");
  Engine::Run(1);
  script->object->SetActive(false);  // it begins anew, too
  // Time goes on while the level is off, so a step that was not cancelled would show up as a
  // stepSize above 0.
  Engine::Run(4);
  script->object->SetActive(true);
  Engine::Run(1.1f);
  EXPECT_EQ(script->stepSize, 0);
  finger.Tap("Knife");
  Engine::Run(4);
  EXPECT_EQ(script->stepSize, 1);
}

TEST_F(GamesTest, MovesSpentOnAMotorEndTheAttempt) {
  Play("Levels/ArrowBlocks6/Level");
  auto game = script.As<TapAwayCellManager>()->GetController();
  int moves = game->GetRemainingTapCount();
  finger.TapAt(MiddleOf("Motor1") + Vector2{0, -700});  // nothing is there
  EXPECT_EQ(game->GetRemainingTapCount(), moves);
  ScriptedFinger thumb;  // holds the phone, and has slipped
  // This finger stays down for the rest of the test and must not keep the other one from tapping.
  thumb.Press(MiddleOf("Motor1") + Vector2{0, -700});
  thumb.MoveTo(MiddleOf("Motor1") + Vector2{30, -700});
  // Spends all moves but one: with five moves, four taps leave 1.
  for (int i = 1; i < moves; ++i) finger.Tap("Motor1");
  EXPECT_EQ(game->GetRemainingTapCount(), 1);
  finger.Tap("Motor1");
  // The last move fails the attempt, and the counter is full again at once.
  EXPECT_EQ(game->GetRemainingTapCount(), moves);
  EXPECT_EQ(failures, 1);
  EXPECT_EQ(successes, 0);
}

TEST_F(GamesTest, WhatStillFliesAfterTheLastMoveCounts) {
  for (float pause : {0.3f, 0.24f}) {  // as fast as taps count
    // Both passes share one fixture, so the successes of the first are cleared. Failures are not,
    // as none may happen in either.
    LevelManager::IsLevelFinalized = false, successes = 0;
    Play("Levels/ArrowBlocks4/Level");
    auto game = script.As<TapAwayCellManager>()->GetController();
    // Sixteen blocks follow, so these two taps use up the moves to spare and leave none for a
    // mistake.
    finger.Tap("Motor1"), finger.Tap("Motor1");  // now there is a move for each block
    for (int block : {1, 3, 9, 16, 7, 12, 15, 8, 11, 6, 5, 13, 14, 10, 2, 4}) {
      finger.Tap("Block" + std::to_string(block));
      Engine::Run(pause);
    }
    // No move is left while blocks are still flying. That must count neither as a failure nor,
    // yet, as a success.
    EXPECT_EQ(game->GetRemainingTapCount(), 0);
    EXPECT_EQ(successes, 0);
    Engine::Run(4);
    EXPECT_EQ(successes, 1);
    EXPECT_EQ(failures, 0);
    Destroy(script->object->Parent());
    Engine::Step();
  }
}

TEST_F(GamesTest, BlocksThatMeetInFlightKeepToTheirRowsAndColumns) {
  Play("Levels/ArrowBlocks2/Level");
  // Leaves just the two blocks whose paths meet, so no other one can stop them.
  for (auto& item : FindAll<TapItemBehaviour>())
    item->object->SetActive(item->object->name == "Block3" || item->object->name == "Block11");
  finger.Tap("Block11"), finger.Tap("Block3");
  Engine::Run(1);
  // Compared exactly: meeting in flight must not push a block off its row or column by even a
  // fraction.
  EXPECT_EQ(Vector2(Find("Block11")->LocalPosition()), Vector2(0, 0));
  EXPECT_EQ(Vector2(Find("Block3")->LocalPosition()), Vector2(2.3f, 2));
}

TEST_F(GamesTest, BallsAreLetGoOnceAndComeBack) {
  Play("Levels/LoveBalls1/Level");
  auto place = Find("Blue")->WorldPosition();
  finger.TapAt(MiddleOf("Picture"));
  EXPECT_EQ(CountOf("MeshControlObject"), 0);  // a dot is no ground
  ScriptedFinger second;
  finger.Press(MiddleOf("Picture"));
  finger.MoveTo(MiddleOf("Picture") + Vector2{100, 0});
  second.TapAt(MiddleOf("Picture") + Vector2{0, 200});  // spoils no stroke
  finger.LiftAt(MiddleOf("Picture") + Vector2{200, 0});
  EXPECT_EQ(CountOf("MeshControlObject"), 1);
  // The second tap follows at once and must not let go a second pair of balls.
  finger.Tap("LetGo"), finger.Tap("LetGo");
  EXPECT_EQ(CountOf("Blue"), 1);
  Engine::Run(0.5f);
  EXPECT_LT(Find("Blue")->WorldPosition().y, place.y);
  finger.Tap("LetGo");  // as when they have come to rest apart
  // The balls are put back and fall again at once, hence the tolerance. The ground drawn before
  // stays.
  EXPECT_NEAR(Find("Blue")->WorldPosition().y, place.y, 0.3f);
  EXPECT_EQ(CountOf("MeshControlObject"), 1);
  script->ResetGame();
  Engine::Run(0.5f);
  EXPECT_EQ(Find("Blue")->WorldPosition(), place);
  // A reset takes away the drawn ground and also the colliders the balls had got when they were
  // let go.
  EXPECT_EQ(CountOf("Blue") + CountOf("MeshControlObject"), 0);
}

TEST_F(GamesTest, BallsThatAreLetGoTwiceNeedAGround) {
  Play("Levels/LoveBalls1/Level");
  finger.Tap("LetGo");
  Engine::Run(0.3f);
  finger.Tap("LetGo");
  Engine::Run(3);
  EXPECT_EQ(successes, 0);
  // Two falls without a ground still make a single failure.
  EXPECT_EQ(failures, 1);
}

TEST_F(GamesTest, AStickerComesOffOnceAndRollsBackIfItIsLetGo) {
  Play("Levels/Stickers1/Level");
  auto sticker = Find("Sticker1");
  auto track = sticker->GetDown<SkeletonTrackSpeedController>();
  Vector2 middle = MiddleOf("Sticker1");
  finger.Press(middle);
  finger.MoveTo(middle + Vector2{0, 150});  // across the way
  EXPECT_NEAR(track->TrackTime(), 0, 0.1f);
  finger.MoveTo(middle + Vector2{-180, 0});
  float time = track->TrackTime();
  EXPECT_NEAR(time, 0.6f, 0.12f);
  finger.Lift();
  // It rolls back at twice the speed: from 0.6 it is at 0.3 after 0.15 seconds and at 0 after 0.3.
  Engine::Run(time / 4);
  EXPECT_NEAR(track->TrackTime(), time / 2, 0.06f);
  Engine::Run(time / 4 + 0.05f);
  EXPECT_EQ(track->TrackTime(), 0);

  // The peeling is completed three times over, but the sticker may count as one step only.
  for (int i = 0; i < 3; ++i) sticker->Get<StickerController>()->CompletePeeling(), Engine::Run(0.7f);
  Engine::Run(1);
  EXPECT_EQ(script->stepSize, 1);
  EXPECT_FALSE(sticker->IsActive());
  middle = MiddleOf("Sticker2");
  // The point of no return lies between the two ways: after 245 the sticker rolls back, after 265
  // it comes off.
  for (float way : {245, 265}) {
    finger.Press(middle), finger.MoveTo(middle - Vector2{way, 0}), finger.Lift();
    Engine::Run(1);
    EXPECT_EQ(IsInSight("Sticker2"), way < 255) << "it hardly sticks any more";
  }
}

TEST_F(GamesTest, AStrawGoesInWhileThePinIsInTheBand) {
  Play("Levels/Straw1/Level");
  auto tapAt = [](float height) {
    // Sets the pin by hand just before the press, so that its height is exact: 60 is still in the
    // band, 60.1 is not.
    Find("Pin")->anchoredPosition.y = height;
    finger.Press(MiddleOf("TouchArea"));
    finger.Lift();
  };
  tapAt(60.1f);
  tapAt(0);  // the hand is on its way back
  Engine::Run(3);
  EXPECT_EQ(successes, 0);
  auto rim = Find("Glass")->SiblingIndex();
  EXPECT_LT(rim, Find("Hand")->SiblingIndex());
  tapAt(60);
  EXPECT_EQ(successes, 1);
}

TEST_F(GamesTest, OnlyWhatIsBroughtStaysInTheBox) {
  Play("Levels/TablePairs1/Level", 2);
  auto item = Find("item_0_1");
  float table = item->WorldPosition().z;
  // Falls into it by itself.
  item->SetWorldPosition(Find("Box")->WorldPosition() + Vector3{0.5f, 0.2f, -1.5f});
  Engine::Run(2);
  // Nobody brought the item, so the box has to throw it out, back to about the depth it had on the
  // table.
  EXPECT_NEAR(item->WorldPosition().z, table, 1.6f);
  EXPECT_GT(item->WorldPosition().y, Find("Box")->WorldPosition().y + 1);

  // The last character of the name chooses the side: item_0_1 is set down at x = -3 and item_0_2
  // at x = 3, so they cannot push each other.
  auto bring = [](const std::string& name) {
    Find(name)->SetWorldPosition({name.back() == '1' ? -3.0f : 3.0f, 6, 14});  // apart from the others
    Engine::Run(1);
    finger.Drag(name, "Box");
    Engine::Run(0.7f);
  };
  bring("item_0_1");
  EXPECT_NEAR(item->WorldPosition().z, Find("Box")->WorldPosition().z, 0.01f);
  finger.TapAt(MiddleOf("item_0_1"));  // out again
  Engine::Run(1.5f);
  EXPECT_GT(item->WorldPosition().z, Find("Box")->WorldPosition().z + 1);

  // Items 0 and 1 are no pair: one failure, and the box gives them back.
  bring("item_0_1"), bring("item_1_2");
  EXPECT_EQ(failures, 1);
  Engine::Run(2);
  EXPECT_GT(item->WorldPosition().z, Find("Box")->WorldPosition().z + 1);
  // A true pair vanishes, but others are still on the table, so the level is not won yet.
  bring("item_0_2"), bring("item_0_1");
  Engine::Run(1.2f);
  EXPECT_FALSE(item->IsActive());
  EXPECT_EQ(successes, 0);
}

TEST_F(GamesTest, SandGivesWayOnceInAPlace) {
  Play("Levels/Sand1/Level");
  auto holes = [] {
    int count = 0;
    for (auto& line : FindAll<LineRenderer>()) count += line->object->name == "Inside";
    return count;
  };
  Vector2 middle = MiddleOf("Mirror");
  int sand = CountOf("Sand");
  // The second tap finds the sand already gone and must not add another hole.
  finger.TapAt(middle), finger.TapAt(middle);
  EXPECT_EQ(holes(), 1);
  EXPECT_LT(CountOf("Sand"), sand);
  finger.DragTo(middle, middle + Vector2{300, 0});
  EXPECT_GT(holes(), 3);
  Device::Hold(Orientation::Left);
  Engine::Run(0.3f);
  EXPECT_EQ(successes, 0);
}

TEST_F(GamesTest, AModelOfAMazeHasItsPictureAsAPlan) {
  Engine::Show("Games/MazeModel");
  Engine::Step(3);
  auto map = Assets::Load<Texture>("Levels/MazeCandy1/Map");
  // Each pure white pixel of the picture stands for one tile.
  int tiles = static_cast<int>(std::count(map->pixels.begin(), map->pixels.end(), Pixel{255, 255, 255, 255}));
  // Without this an empty picture would agree with a model that has no tiles.
  EXPECT_GT(tiles, 0);
  EXPECT_EQ(CountOf("Tile"), tiles);
  EXPECT_EQ(CountOf("Ball"), 1);
  // Lying on a tile, the ball must clear exactly that one.
  Find("Ball")->SetWorldPosition(Find("Tile")->WorldPosition());
  Engine::Step(3);
  EXPECT_EQ(CountOf("Tile"), tiles - 1);
}

}  // namespace
