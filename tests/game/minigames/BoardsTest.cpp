/*
 * Plays whole levels of several board games with scripted fingers and checks what the boards hold
 * afterwards. Each test opens a level by its id, which also hooks two counters to the static
 * success and failure events of LevelManager. Strokes then alternate with Engine::Run, which gives
 * animations, timers and delayed endings their time before anything is compared. Settings such as
 * the screen size, the timer flag or the tutorial flag are made before the level is opened. Many
 * tests break into a move on purpose, with a reset, a hint, a second finger or a level switched
 * off.
 */
#include "engine/app/Screen.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/ui/LineGraphic.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/minigames/emoji/EmojiTutorialController.hpp"
#include "game/minigames/fruitsort/Awning.hpp"
#include "game/minigames/numberchain/NumberChainDrawWorld.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/Finger.hpp"
#include "tests/support/Game.hpp"

using Core::Managers::LevelManager;

namespace {

struct BoardsTest : testing::Test {
  // Each test gets a fixture of its own, so both start at zero. ResetGame does not clear them:
  // later expectations count from the beginning of the test.
  int successes = 0, failures = 0;
  Ref<BaseCellManager> level;

  // Listens before the level is shown, so that no ending is missed. A second call within a test
  // would add a second pair of listeners and count each ending twice.
  void Open(const std::string& id) {
    AllowLog("UIManager should not be null");
    PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
    LevelManager::OnLevelSuccessStart.Add(NoOwner, [this] { ++successes; });
    LevelManager::OnLevelFailStart.Add(NoOwner, [this] { ++failures; });
    level = ShowLevel(id)->Get<BaseCellManager>();
    Engine::Run(0.3f);
  }
  static void AskForHint() { Core::UI::GameScreenController::OnCustomHint.Raise(""); }
  static void MoveTo(const std::string& name) { finger.MoveTo(MiddleOf(name), 0.1f); }
  // One stroke around the middle of the board.
  static void Draw(std::initializer_list<Vector2> way) {
    // The places are offsets from the board's position in the space of its parent, so the board's
    // own scale is not applied to them. The finger stays down at the last place; the caller lifts
    // it.
    auto board = Find("Board")->Parent();
    finger.Press(board->ToWorld(Vector2(Find("Board")->LocalPosition()) + *way.begin()));
    for (auto place : way) finger.MoveTo(board->ToWorld(Vector2(Find("Board")->LocalPosition()) + place), 0.1f);
  }
};

// Number2 goes to 16 row by row, and its 7 and 10 are fixed.
struct NumbersTest : BoardsTest {
  Ref<NumberChainDrawWorld> board;

  // Leaves the finger down on Block1, so the chain already holds the 1 and counting goes on from
  // 2.
  void Begin() {
    Open("Number2");
    board = FindFirst<NumberChainDrawWorld>();
    finger.Press(MiddleOf("Block1"));
  }
  // Both ends are included: Count(6, 6) is a single move, to Block6.
  void Count(int from, int to) {
    for (int i = from; i <= to; ++i) MoveTo("Block" + std::to_string(i));
  }
  int Length() const { return board->Chain().Count(); }
};

TEST_F(NumbersTest, FixedNumbersWaitForTheirTurn) {
  Begin();
  Count(2, 3);
  // The chain is 1, 2, 3 and wants a 4, so the fixed 7 must not join it.
  MoveTo("Block7");
  EXPECT_EQ(Length(), 3);
  MoveTo("Block8");
  EXPECT_EQ(Length(), 3) << "it cannot go on from there";
  // Going back to a number in the chain cuts off what came after it: back on the 2, the 3 is
  // dropped.
  MoveTo("Block7"), MoveTo("Block2");
  EXPECT_EQ(Length(), 2);
  Count(3, 15);
  EXPECT_EQ(Length(), 15);
  // With 15 numbers joined only the 16 is missing, and the second finger is right on it. Lifting
  // the first must still empty the chain.
  ScriptedFinger second;
  second.Press(MiddleOf("Block16"));
  finger.Lift();
  EXPECT_EQ(Length(), 0) << "another finger does not go on with it";
  second.Lift();

  finger.Press(MiddleOf("Block1"));
  Count(2, 16);
  finger.Lift();
  // A finished chain has to withstand a tap, a hint and a reset in the time before the success is
  // counted.
  finger.Tap("Block1");
  AskForHint();
  level->ResetGame();
  EXPECT_EQ(Length(), 16) << "it is done";
  Engine::Run(2);
  EXPECT_EQ(successes, 1);
}

TEST_F(NumbersTest, TheTimeMayRunOut) {
  Core::Managers::RemoteConfigManager::AdmostConfig()->isNumberChainTimerActive = true;
  Begin();
  Count(2, 5);
  // The opening and four moves take about 0.7 seconds, so this reaches about 98.7 without a
  // failure, and the next two seconds go past 100.
  Engine::Run(98);
  EXPECT_EQ(failures, 0);
  Engine::Run(2);
  EXPECT_EQ(failures, 1);
  Count(6, 6);
  EXPECT_EQ(Length(), 5) << "no more input";
  // The chain outlives the failure for a moment and is then cleared, though the finger is still
  // down.
  Engine::Run(1);
  EXPECT_EQ(Length(), 0);
  finger.Lift();
  finger.Press(MiddleOf("Block1"));
  Count(2, 16);
  // Longer than the whole time allowed: a level that is solved must not fail afterwards.
  Engine::Run(101);
  EXPECT_EQ(failures, 1);
  EXPECT_EQ(successes, 1);
}

TEST_F(BoardsTest, TheFenceHoldsAllAroundTheYard) {
  Open("Slide1");
  Vector2 pig = MiddleOf("Shape_4");
  finger.Press(pig);
  finger.MoveTo(pig + Vector2{200, 0});
  finger.LiftAt(pig + Vector2{200, 500});
  Engine::Run(0.5f);
  // The finger let go 500 above its start, but the shape may get no higher than this.
  EXPECT_EQ(Find("Shape_4")->anchoredPosition.y, 200);

  finger.Press(MiddleOf("Shape_2"));
  finger.MoveTo(MiddleOf("Shape_3") - Vector2{0, 220});
  finger.LiftAt(MiddleOf("Shape_3"));  // against the bale that stands before the gate
  // As long as a shape needs to vanish through the gate in the next test, so one still in sight
  // has not left.
  Engine::Run(1.5f);
  EXPECT_TRUE(IsInSight("Shape_2"));
}

TEST_F(BoardsTest, WhatIsOnItsWayOutOfTheYardComesBack) {
  Open("Slide1");
  auto small = Find("Shape_2");
  auto place = small->anchoredPosition;
  // Moves Shape_3 aside, then takes Shape_2 along the cleared way and quickly to the gate. The
  // finger stays down, so each caller chooses how the move is broken off.
  auto throwOut = [&] {
    finger.Press(MiddleOf("Shape_3"));
    // The offsets grow with the board: at a world scale of 1.34 the 134 stands for 100 units of
    // the board, at 0.67 it becomes 67.
    finger.MoveTo(MiddleOf("Shape_3") + Vector2{-134, 0} * small->WorldScale().x / 1.34f);
    finger.Lift();
    finger.Press(MiddleOf("Shape_2"));
    Vector2 way = Vector2{402, 0} * small->WorldScale().x / 1.34f;
    finger.MoveTo(MiddleOf("Shape_2") + way, 0.2f);
    finger.MoveTo(MiddleOf("Gate"), 0.03f);
  };
  throwOut();
  EXPECT_GT(small->anchoredPosition.x, 250);
  finger.Lift();
  Vector2 now = MiddleOf("Shape_2");
  // Once let go at the gate, the shape must not be caught again by a drag.
  finger.DragTo(now, now - Vector2{300, 0}, 0.1f);
  Engine::Run(1.5f);
  EXPECT_FALSE(small->IsActive()) << "nobody holds it back";

  level->ResetGame();
  throwOut();
  finger.Lift();
  // Comes while the shape is leaving. The wait after it shows that nothing of the old exit hides
  // or moves the shape later.
  level->ResetGame();
  Engine::Run(1.5f);
  EXPECT_EQ(small->anchoredPosition, place);
  throwOut();
  finger.Lift();
  level->object->SetActive(false), Engine::Run(0.2f), level->object->SetActive(true);
  EXPECT_EQ(small->anchoredPosition, place);
  ScriptedFinger second;
  finger.Press(MiddleOf("Shape_2")), finger.MoveTo(MiddleOf("Gate"));
  // The first finger still holds the shape at the gate when the second one resets the level.
  second.Tap("Reset");
  EXPECT_EQ(small->anchoredPosition, place) << "out of a finger, too";
  finger.Lift();
  throwOut();
  finger.Lift();
  Engine::Run(1.5f);
  EXPECT_FALSE(small->IsActive());
}

TEST_F(BoardsTest, OneHandHoldsFruitsAtATime) {
  Screen::width = 2160, Screen::height = 3840;
  Open("Sort3");
  auto awnings = level->object->GetAllDown<Awning>();
  auto count = [&] {
    int fruits = 0;
    for (auto& awning : awnings) fruits += awning->Fruits().Count();
    return fruits;
  };
  ScriptedFinger second;
  finger.Press(MiddleOf("Grape1"));
  second.Press(MiddleOf("Carrot1"));
  second.MoveTo(MiddleOf("Awning4")), second.Lift();
  // Three of the twelve fruits are in the first finger's hand; the second finger must have changed
  // nothing.
  EXPECT_EQ(count(), 9);
  finger.MoveTo(MiddleOf("Awning5"));
  finger.Lift();
  Engine::Run(0.3f);
  EXPECT_EQ(count(), 12);
  EXPECT_EQ(awnings[0]->Fruits().Count(), 4) << "the last stall is locked";

  finger.Press(MiddleOf("Grape1"));
  // The fruits are still held here. Lifting afterwards must neither lose them nor add them twice.
  level->ResetGame();
  finger.Lift();
  EXPECT_EQ(count(), 12);

  Ads::Begin();
  finger.Tap("Awning5/Lock");
  EXPECT_TRUE(Game::PlayUntil(Ads::AreShowing));
  // The level begins anew while the ad is showing, yet the stall has to be unlocked once the ad
  // was watched.
  level->ResetGame();
  Ads::Watch();
  Engine::Run(1);
  EXPECT_FALSE(awnings[4]->IsLocked);
  // 0.45 of the way from Awning5 to Awning4 is just short of the middle, so Awning5 is a little
  // nearer.
  finger.DragTo(MiddleOf("Grape1"), Lerp(MiddleOf("Awning5"), MiddleOf("Awning4"), 0.45f));
  EXPECT_EQ(awnings[4]->Fruits().Count(), 3) << "it is the nearest";
}

TEST_F(BoardsTest, ALetterTooManyIsNoFault) {
  Open("Flower1");
  auto piece = Find("Piece1");
  auto place = piece->anchoredPosition;
  // Remembered because the piece has to return to its old drawing order as well as to its place.
  int layer = piece->SiblingIndex();
  AskForHint();
  Engine::Run(0.8f);
  EXPECT_NE(piece->anchoredPosition, place);
  auto aside = piece->anchoredPosition;
  finger.DragTo(MiddleOf("Piece1"), MiddleOf("Piece1") - Vector2{0, 200}, 0.1f);
  EXPECT_EQ(piece->anchoredPosition, aside) << "the hint holds it";
  Engine::Run(4);
  EXPECT_EQ(piece->anchoredPosition, place);
  EXPECT_EQ(piece->SiblingIndex(), layer) << "under its neighbour again";

  AskForHint();
  Engine::Run(3.2f);
  finger.Tap("Cell2"), finger.Tap("Cell4"), finger.Tap("Cell7"), finger.Tap("Cell5");
  Engine::Run(1);
  EXPECT_EQ(successes, 1);
  EXPECT_EQ(failures, 0);
}

TEST_F(BoardsTest, LettersKeepTheirSizeWhoeverDrumsOnThem) {
  Open("Flower1");
  finger.Tap("Cell6"), finger.Tap("Cell3");
  Engine::Run(1);
  EXPECT_EQ(Find("Cell6")->localScale.x, 1);
}

TEST_F(BoardsTest, ALostMatchCanBePlayedAgain) {
  EmojiTutorialController::SetIsTutorialPlayed(true);
  Open("Emoji1");
  auto join = [](const std::string& left, const std::string& right) { finger.Tap(left), finger.Tap(right); };
  // The joins that win further down are 1 with 2, 2 with 3 and 3 with 1, so these three are all
  // wrong.
  join("Left1", "Right1"), join("Left2", "Right2"), join("Left3", "Right3");
  Engine::Run(0.3f);
  EXPECT_EQ(failures, 1);
  Engine::Run(0.5f);
  finger.Drag("Right2", "Left1"), finger.Drag("Left2", "Right3");
  finger.Tap("Left3"), finger.Tap("Left2");  // takes its line away, while another one is chosen
  finger.Tap("Right1");
  EXPECT_EQ(successes, 0);
  finger.Drag("Left1", "Right2");  // once more the same
  join("Right3", "Left2");
  finger.Tap("Left2"), join("Left2", "Right3");
  Engine::Run(1.5f);
  EXPECT_EQ(successes, 1);
  EXPECT_EQ(failures, 1);
}

TEST_F(BoardsTest, ALineEndsWhereTheFingerLifts) {
  EmojiTutorialController::SetIsTutorialPlayed(true);
  Open("Emoji1");
  // The tap leaves Left1 chosen. The drag must join its own two ends and not start from Left1.
  finger.Tap("Left1"), finger.Drag("Right3", "Left2");  // not where a tap began another one
  finger.Drag("Left1", "Right1");
  finger.Press(MiddleOf("Left3"));
  MoveTo("Right2"), Engine::Run(0.5f);  // only rests there, though no other picture is free
  MoveTo("Right1"), finger.Lift();      // takes it over
  Engine::Run(1);
  // Right1 went over to Left3, so Left1 has lost its line and the board is not complete enough to
  // be judged.
  EXPECT_EQ(failures, 0);
  finger.Tap("Left1"), finger.Drag("Left1", "Right2");  // a tap had chosen it before
  Engine::Run(1.5f);
  EXPECT_EQ(successes, 1);
  EXPECT_EQ(failures, 0);
}

TEST_F(BoardsTest, TheGuidingHandReturnsWithItsLevel) {
  Open("Emoji1");
  auto hand = Find("Tutorial/Hand")->Get<Image>();
  Engine::Run(2.8f);
  EXPECT_GT(hand->color.a, 0) << "the first one is explained";
  level->object->SetActive(false), Engine::Run(0.2f), level->object->SetActive(true);
  EXPECT_EQ(hand->color.a, 0);
  AskForHint();  // waits until all is prepared
  Engine::Run(2.8f);
  EXPECT_GT(hand->color.a, 0);
}

// A house: its last line is drawn from corner to corner.
TEST_F(BoardsTest, AStrokeIsWonAtItsEndOnly) {
  Open("Stroke2");
  // Draw does not apply the board's scale, so the corners are scaled here.
  float unit = Find("Board")->localScale.x;
  Vector2 a = Vector2{-2, -2.6f} * unit, b = Vector2{2, -2.6f} * unit, c = Vector2{2, 0.9f} * unit,
          d = Vector2{-2, 0.9f} * unit, e = Vector2{0, 2.9f} * unit;
  finger.TapAt(MiddleOf("Board"));
  EXPECT_EQ(failures, 0) << "nothing was drawn";
  // Draws seven of the eight lines and leaves out the one from b to a. The last place is 95
  // percent of the way from c back to b.
  Draw({b, d, e, c, d, a, c, b, c + (b - c) * 0.95f});
  finger.Lift();  // back on what has just been drawn, with one line left
  EXPECT_EQ(successes, 0);
  EXPECT_EQ(failures, 1);
  for (bool beginsAnew : {false, true}) {
    Draw({b, d, e});
    // Either one comes in the middle of a stroke. The rest of that stroke and its lifting must not
    // count as a failure.
    beginsAnew ? level->ResetGame() : AskForHint();
    finger.MoveTo(MiddleOf("Board"));
    finger.Lift();
  }
  // Three lines meet at a and at b, an even number at the other corners, so a single stroke has to
  // run between a and b.
  Draw({b, d, e, c, d, a, c, b, a});
  finger.Lift();
  Engine::Run(1);
  EXPECT_EQ(successes, 1);
  EXPECT_EQ(failures, 1);
}

TEST_F(BoardsTest, ALineOfTwinsOutlivesTheMarkBeforeIt) {
  Open("Dots2");
  Draw({{100, 175}, {325, 100}});  // to somebody else's twin
  finger.Lift();
  level->ResetGame();
  Draw({{100, 175}, {0, 110}});
  auto lines = [] { return Find("Board")->GetAllDown<LineGraphic>().Count(); };
  int drawn = lines();
  // Gives the mark of the wrong line time to go; it must not take the new line, which is still
  // being drawn, with it.
  Engine::Run(1);
  EXPECT_EQ(lines(), drawn);
  finger.Lift();
  Engine::Step();
  EXPECT_LT(lines(), drawn);
}

TEST_F(BoardsTest, ALineOfTwinsIsForgivenMuch) {
  Open("Dots2");
  auto isJoined = [] { return IsInSight("Red1/Happy") && IsInSight("Red2/Happy"); };
  // The piece from (50, -50) to (0, 200) cuts the first one near (12, 142).
  Draw({{100, 175}, {-100, 100}, {-220, 50}, {-150, -80}, {50, -50}, {0, 200}, {-350, -25}}), finger.Lift();
  EXPECT_FALSE(isJoined()) << "it crosses itself";
  // Ends 120 below the point where the other strokes take hold of this twin.
  Draw({{-350, -25}, {-100, 100}, {100, 55}}), finger.Lift();
  EXPECT_TRUE(isJoined()) << "it ends at the twin's feet";
  auto lines = [] { return Find("Board")->GetAllDown<LineGraphic>().Count(); };
  int drawn = lines();
  Draw({{-350, -25}, {-200, 100}});
  EXPECT_EQ(lines(), drawn) << "twins that are joined begin no line";
  finger.Lift();
  level->ResetGame();
  Draw({{100, 175}, {0, 0}, {100, -100}, {10, 10}, {-100, 0}, {-350, -25}}), finger.Lift();  // goes back on its way
  EXPECT_TRUE(isJoined());
}

}  // namespace
