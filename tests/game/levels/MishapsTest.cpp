/*
 * Plays levels the way they are not meant to be played and checks that they neither lock up nor
 * give themselves away. The table of mishaps feeds one parameterized test, which shows the level,
 * takes away what the row names and plays its steps. Two further tests do without the table: one
 * holds the phone in odd positions from the start, the other throws knives in a steady beat, and
 * neither may win. All of them share the static flag IsLevelFinalized, which outlives a level and
 * so has to be put back by hand wherever one test shows several levels.
 */
#include "engine/touch/Device.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "tests/support/Finger.hpp"
#include "tests/support/Solution.hpp"
#include "tests/support/Test.hpp"

namespace {

// One row of the table and one test case. Many rows first do something wrong, check that the level
// is still open or has failed, and then go on to solve it in the same level. PinchedTheWrongWay,
// for example, pinches the star by 0.2, waits 1.5 s, expects the level to be open, then pinches by
// 9 and expects it solved. Other rows end with the mishap itself, where it is enough that the
// level stays open or fails.
struct Mishap {
  // The steps are a small script with one command to a line, each beginning with its verb.
  // Literals that stand side by side are joined by the compiler without anything between them, so
  // a line break has to be written out at the end of each piece. The level may occur in several
  // rows, the name in only one.
  const char *name, *level, *steps;
  // Names with a single blank between them, so a name that itself contains a blank can't be
  // listed. Rows that leave this out get the empty string and lose nothing.
  const char* missing = "";  // things that are taken away before
};

// Too early, too late, too often or too far: nobody gets stuck in a level by it, or loses it in its ending.
constexpr Mishap Mishaps[] = {
    {"ShakenBeforeTheSuitcaseIsIn", "65",
     "tap StartButton\n wait 1.3\n shake\n expect open\n drag Bin PressArea\n expect solved"},
    {"AccusedInTheEndingOfTheBalloons", "1025", "tap Bag3\n wait 0.8\n tap Pig\n tap Bear\n wait 3\n expect solved"},
    {"AccusedInTheEndingOfTheSwimmers", "1026", "tap Bag\n wait 0.8\n tap Pirate\n tap Duck\n wait 3\n expect solved"},
    {"AnsweredBeforeTheNextSumIsThere", "54",
     "tap Right\n tap Right\n tap Wrong\n wait 1.2\n tap Right\n wait 1.4\n expect open\n tap Right\n expect solved"},
    {"ShotWithoutAnArrow", "847",
     "tap ShootButton\n tap ShootButton\n tap ShootButton\n wait 1\n tapping 0.55 ShootButton\n expect solved"},
    {"PinchedTheWrongWay", "89", "pinch MainStar 0.2\n wait 1.5\n expect open\n pinch MainStar 9\n expect solved"},
    {"PinchedBeforeItHasLookedUp", "55", "pinch Shield 3\n wait 2\n expect open\n pinch Shield 3\n expect solved"},
    {"StackedInTheWrongOrder", "66",
     "drag HatLeft HatRight\n wait 0.5\n drag Hat HatPlace\n wait 0.5\n drag Head HeadPlace\n expect solved"},
    {"HalvesOfAHatOnAHead", "66",
     "drag Head Tummy\n wait 0.5\n drag HatLeft Head\n wait 0.5\n tap HalfOnLeft\n wait 0.5\n"
     "drag HatRight Head\n wait 0.5\n drag HatLeft Head\n expect solved"},
    {"RocksThatFallPastTheRoof", "174", "choose Ten buckets\n wait 6\n choose Wet\n expect open",
     "RockHolder Rock1 Rock2 Rock3 Stop"},
    {"TheSameLampLitTwice", "303",
     "drag MatchStick MatchBox\n wait 0.3\n drag MatchStick Candle\n wait 0.3\n drag Candle GasLamp\n wait 0.3\n"
     "draw Candle 0 0 0 450\n drag Candle GasLamp\n wait 2\n expect open\n drag Candle GasStove\n expect solved"},
    {"ALimpBalloonTappedInTheEnding", "276", "drag Word Balloon2\n tap Balloon1\n wait 2\n expect solved"},
    {"ABagPulledWhileSheRuns", "1214",
     "wait 3.5\n expect failed\n tap StartButton\n wait 0.5\n swipe Backpack -300 0\n expect open\n wait 3\n"
     "expect failed\n swipe Backpack -300 0\n expect solved"},
    {"WaterThatWaitsInTheLift", "180",
     "wait 5\n swipe Ramp2 -165 300\n wait 1.8\n swipe Ramp1 0 -150\n wait 30\n swipe Lift 0 514\n wait 4\n"
     "expect solved"},
    {"TwoRampsHeldAtOnce", "180",
     "press Ramp1\n move UnderTank\n drag Ramp2 UnderTank\n move Aside\n wait 12\n lift\n drag Lift Upstairs 1\n"
     "expect solved"},
    {"AStonePhotographedOnce", "390", "drag Object2Camera Target1\n expect failed\n wait 4\n expect open"},
    {"TheSameWrongDoorTwice", "387",
     "drag Key1 Handle1\n expect failed\n wait 1\n drag Key1 Handle1\n expect open\n wait 1\n"
     "drag Key1 Handle2\n expect failed"},
    {"AnOpenDoorTriedWithTheOtherKey", "387",
     "drag Key0 Handle2\n wait 1\n drag Key1 Handle2\n expect open\n wait 1\n drag Key1 Handle0\n expect solved"},
    {"AMirrorPassedOnTheWay", "520",
     "drag Duck CowInMirror\n wait 2.1\n expect failed\n wait 3\n expect open\n drag Duck DuckInMirror 0.6\n"
     "wait 0.5\n drag Cow CowInMirror 0.6\n drag Fox FoxInMirror 0.6\n expect solved"},
    {"ColoursPutBackBeforeTheyComeBack", "505",
     "swipe Bar1 0 -90\n wait 1.2\n expect failed\n tap Reset\n wait 0.6\n swipe Bar7 0 -90\n wait 1.5\n"
     "swipe Bar6 0 -90\n wait 1.5\n swipe Bar5 0 -90\n wait 1.5\n swipe Bar4 0 -90\n wait 1.5\n"
     "swipe Bar3 0 -90\n wait 1.5\n swipe Bar2 0 -90\n wait 1.5\n swipe Bar1 0 -90\n expect solved"},
    {"ARockInAHollow", "513",
     "draw Air -150 130 0 -100 150 130\n wait 12\n expect failed\n tap Reset\n wait 0.3\n"
     "draw Air -150 130 -60 0 40 -130 130 -240\n expect solved"},
    {"ARockPulledToItsBed", "513", "draw Rock 0 0 500 -500\n wait 4\n expect solved"},
    {"ASlideThatBeginsLevelBelowTheRock", "513", "draw Air -300 90 -150 90 40 -130 130 -240\n wait 5\n expect solved"},
    {"ASlideDrawnFromTheBedUp", "513", "draw Air 110 -230 -140 150\n wait 5\n expect solved"},
    {"WaterBeforeTheLava", "509",
     "drag LooseFloor1 Aside1\n wait 1\n swipe Area -300 0\n wait 1\n drag LooseFloor2 Aside2\n wait 1\n"
     "swipe WaterBar 0 -90\n wait 2\n swipe LavaBar 0 -90\n wait 4\n swipe Area 300 0\n expect solved"},
    {"ARockShakenWhereItWasPutDown", "RattlingRock",
     "drag MainImage Snake 1\n wait 0.5\n draw MainImage 0 0 -200 0 200 0 -200 0 200 0 -200 0 200 0 -200 0\n"
     "expect solved"},
    {"AnHourglassTurnedByFingers", "382",
     "twist Hourglass 45\n wait 1\n expect open\n twist Hourglass 90\n wait 3\n expect solved"},
    {"ABubbleTappedWhenItIsAlmostSmallEnough", "701",
     "pinch Bubble 0.85\n wait 0.5\n tap Bubble\n wait 1\n expect open"},
    {"PinchedWhileAThumbHoldsThePhone", "701", "press Hedgehog\n wait 2.2\n pinch Bubble 0.5\n expect solved"},
    {"DraggedWhileAThumbHoldsThePhone", "810",
     "press Cat\n wait 2.2\n drag Borrowed ClosedDoor\n wait 1.6\n expect open\n pinch Shield 1.7\n expect solved"},
    {"ASwipeBesideTheBlanket", "328", "swipe Drum 300 0\n wait 2\n expect open\n swipe Blanket 300 0\n expect solved"},
    {"ASwipeBesideTheRobot", "811",
     "drag Key Keyhole\n wait 0.5\n twist Keyhole 197\n wait 0.5\n swipe Bread 200 0\n wait 1\n expect open\n"
     "swipe Robot 200 0\n expect solved"},
    {"ToysLetGoBesideTheirOutlines", "Shapes1",
     "swipe Robot -710 910 0.3\n wait 1\n swipe Anchor 106 1078 0.3\n wait 1\n swipe Plane 320 450 0.3\n"
     "expect solved"},
    {"AWalkPastTheLionAndBack", "DrawCircular", "draw Ring 170 300 170 -300 170 300\n wait 1\n expect failed"},
    {"AWalkFromTheMouseRoundTheLion", "DrawCircular",
     "draw Mouse 0 0 0 250 60 500 -60 800 -330 900 -600 800 -700 500 -600 200 -330 100 -30 300\n wait 2\n expect "
     "solved"},
    {"ALetterBroughtToItsNumber", "56",
     "tap Bubble1\n drag Envelope1 Door\n tap Bubble2\n wait 1\n expect open\n drag Envelope3 Door\n expect solved"},
    {"BiscuitsBroughtToWhoeverTheyName", "420",
     "tap Note\n tap Drawer\n tap Letter4\n tap Letter1\n tap Letter6\n tap Letter5\n wait 1.5\n"
     "drag Letter4 Option2Nora\n expect solved"},
    {"APencilBelowTheRedLine", "801", "drag Pencil Target\n wait 2.5\n expect solved"},
    {"ABucketFilledNextToTheFarmer", "779",
     "swipe Bucket -130 570 0.5\n wait 2\n expect open\n drag Bucket Farmer\n wait 1\n expect solved"},
    {"AClothLetGoBesideTheBaby", "19",
     "swipe Cloth -225 370\n wait 1.5\n expect open\n drag Cloth Cage\n expect solved"},
    {"AFruitCarriedALittlePastTheMixer", "266",
     "draw Strawberry 0 0 640 503 825 503\n wait 1\n drag Apple Mixer\n wait 1\n drag Melon Mixer\n wait 1\n"
     "tap MixerButton\n expect solved"},
    {"AMouseLetGoBetweenTwoHoles", "306",
     "swipe Mouse1 238 310 0.5\n wait 1\n drag Mouse2 Hole3\n wait 3\n expect open\n drag Mouse3 Hole2\n wait 2\n"
     "expect solved"},
    {"TheLargerOfTwoTablesBroughtToTheOther", "358", "drag TableBig TableSmall\n wait 3\n expect solved"},
    {"APieceThatFliesHomePastItsSlot", "Puzzle",
     "draw Circle 0 0 20 870 -300 870\n wait 2\n expect failed\n drag Square SlotSquare\n wait 2.5\n"
     "drag Triangle SlotTriangle\n wait 2.5\n expect open\n drag Circle SlotCircle\n expect solved"},
    {"TheLastFieldPaintedWhileTwoOthersClash", "ColorMap",
     "drag Red Area0\n wait 0.7\n drag Green Area1\n wait 0.7\n drag Blue Area3\n wait 0.7\n press Green\n"
     "move Area4\n drag Red Area2\n lift\n wait 2\n expect failed"},
    {"TwoBarsMovedAtOnce", "13",
     "press Horizontal6\n move Horizontal5\n drag Horizontal1 Horizontal2\n wait 0.6\n lift\n wait 0.6\n"
     "swipe Vertical3 -540 0\n expect solved"},
    {"TwoOnOnePlace", "268",
     "drag 2 Podium/1\n wait 0.5\n drag 1 Podium/1\n wait 0.5\n drag 3 Podium/2\n wait 0.5\n drag 1 Podium/3\n"
     "expect solved"},
    {"TheNextOneTakenWhileTheRowStillMoves", "832", "drag 4 Place4 0.1\n drag 2 Place2 0.1\n expect solved"},
    {"OneLetGoWhileAnotherIsHeld", "832",
     "press 1\n move Bubble2\n drag 4 Place4\n wait 0.5\n move Place1\n lift\n expect solved"},
    {"AMousePutOnTheCatThatSitsOnTheDog", "NestingBoxes",
     "drag Cat Dog\n wait 0.5\n swipe Mouse 495 380\n wait 0.5\n drag Coat Dog\n wait 4.4\n expect solved"},
    {"AccusedBeforeTheProofs", "WhoIsLying", "tap Suspect1\n wait 1\n expect open"},
    {"EvidenceLookedAtTwice", "415",
     "tap Album\n wait 0.5\n tap PhotoPanel\n wait 0.5\n tap Album\n wait 0.5\n tap PhotoPanel\n wait 0.5\n"
     "tap Option1Granny\n expect solved"},
    {"ALetterTappedTwice", "Flower1",
     "draw Piece1 0 0 0 300\n tap Cell2\n tap Cell2\n wait 0.2\n expect open\n draw Piece2 0 0 -230 0\n tap Cell4\n"
     "draw Piece3 0 0 -200 -330\n tap Cell7\n expect solved"},
    {"PouredInAHurry", "WaterSort1",
     "tap Place1\n tap Place3\n tap Place2\n tap Place1\n tap Place2\n tap Place3\n tap Place1\n tap Place2\n"
     "tap Place1\n tap Place3\n tap Place2\n tap Place1\n tap Place2\n tap Place3\n expect solved"},
};

// Empty on purpose: it only gives the test its parameter, and the level is shown in the test's
// body.
struct MishapsTest : testing::TestWithParam<Mishap> {};

TEST_P(MishapsTest, LeaveNobodyStuck) {
  AllowLog("UIManager should not be null");
  PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
  // Ends the case here if there is no such level, as the lines below would otherwise look for
  // things and play steps in nothing.
  ASSERT_TRUE(ShowLevel(GetParam().level));
  // The level runs for half a second before anything is taken away, so its things are there to be
  // found and have begun their work.
  Engine::Run(0.5f);
  // Splitting an empty string may still give one empty piece. The check below skips it, so that no
  // thing without a name is looked up.
  for (auto& thing : Split(GetParam().missing, " "))
    if (!thing.empty()) Find(thing)->SetActive(false);
  // There is no check after this line: what has to come out is written as expect lines within the
  // steps, so a row without one would prove next to nothing.
  PlaySteps(GetParam().level, GetParam().steps);
}

// Whoever plays lying in bed has turned nothing yet.
TEST(Positions, CountOnceThePhoneIsTurned) {
  AllowLog("UIManager should not be null");
  PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
  // Eleven levels in five positions make 55 rounds. Upright is left out, as it is the position
  // from which a player would turn the phone.
  for (auto level : {"14", "63", "185", "514", "524", "636", "741", "805", "814", "833", "Sand1"})
    for (auto held :
         {Orientation::Left, Orientation::Right, Orientation::UpsideDown, Orientation::FaceUp, Orientation::FaceDown}) {
      // Held like this before the level is shown, so the level never sees a change from one
      // position to another. In the other order this would be a turn, which may rightly solve it.
      Device::Hold(held);
      auto shown = ShowLevel(level);
      // Four seconds without a touch, so a level that takes the position itself for the answer has
      // time to end.
      Engine::Run(4);
      // An expectation rather than an assertion, so the remaining positions are tried as well; the
      // message tells which level and position went wrong. The position is printed as its number.
      EXPECT_FALSE(Core::Managers::LevelManager::IsLevelFinalized) << level << ", held " << static_cast<int>(held);
      // A win would otherwise stay noted and be blamed on each round after it.
      Core::Managers::LevelManager::IsLevelFinalized = false;
      // The level hangs below a canvas made for showing it, so the parent is destroyed and not
      // just the level.
      Destroy(shown->Parent());
      Engine::Step();
    }
}

// Knives thrown in an even beat, whatever it is, meet each other.
TEST(Positions, NobodyWinsByDrumming) {
  AllowLog("UIManager should not be null");
  PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
  // Pauses from none at all to just under half a second, in steps of 0.05 s, each with a level of
  // its own. Knives that stick from one beat can't get in the way of the next.
  for (float pause = 0; pause < 0.5f; pause += 0.05f) {
    auto shown = ShowLevel("Knives2");
    // The level gets 1.2 s to begin before the first knife.
    Engine::Run(1.2f);
    // The 0.1 s added for each knife also keeps the loop finite: without it, a pause of 0 would
    // never bring the time forward. As it is, that beat ends after about 200 taps, and a pause of
    // 0.4 s after about 40.
    for (float time = 0; time < 20; time += pause + 0.1f) finger.Tap("Log"), Engine::Run(pause);
    // Looked at only after the whole drumming, so it relies on the flag staying set once a level
    // was won.
    EXPECT_FALSE(Core::Managers::LevelManager::IsLevelFinalized) << "a knife every " << pause << " s";
    // Put back for the next pause, which would otherwise fail for a win that wasn't its own.
    Core::Managers::LevelManager::IsLevelFinalized = false;
    Destroy(shown->Parent());
  }
}

// The row's name becomes the end of the test's name, as in
// Levels/MishapsTest.LeaveNobodyStuck/ShotWithoutAnArrow, and can be used to run one mishap alone.
// GoogleTest accepts only letters, digits and underscores there and wants each name once, so new
// rows need names without blanks or dashes.
INSTANTIATE_TEST_SUITE_P(Levels, MishapsTest, testing::ValuesIn(Mishaps),
                         [](auto& mishap) { return mishap.param.name; });

}  // namespace
