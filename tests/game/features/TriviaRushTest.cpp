/*
 * Plays the trivia wheel in two settings: in the whole game, from the map through a spin and ten
 * quiz levels, and on its screen alone, where a spin is stepped frame by frame. Progress written
 * through ProfileManager marks chapters as finished and so narrows what the wheel can draw.
 * TriviaWheel notes the chapter of a started level in played, which the tests compare with the
 * sign and the wheel's angle. Open has to come before a spin, since it clears played, and Leave
 * after it, so that the screen can be opened anew.
 */
#include "engine/data/Format.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/text/Text.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/trivia/WheelBehaviour.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/ScreenTest.hpp"

using namespace Core;
using namespace Core::UI;
using namespace LevelGame;
using Managers::LevelManager;
using Managers::LocalizationManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

namespace {

using enum BonusCategory;
// BelowPointer relies on this order: it takes the pictures on the wheel to follow it, one seventh
// of a turn apart.
const List<BonusCategory> Chapters{RushCartoon, RushCelebrity, RushPopCulture, RushBasketball,
                                   RushCapital, RushFood,      RushCountries};

// A run has ten levels, so a progress of 10 marks a chapter as done without playing it.
void Finish(const List<BonusCategory>& chapters) {
  for (auto chapter : chapters) ProfileManager::Instance()->SaveBonusProgress(chapter, 10);
}

// Waits for the state and then half a second more, so that callers find the screen settled before
// they tap.
void Enter() {
  finger.Tap("MainScreen/Root/RightSide/TriviaRush");
  Await([] { return IsOpen(GuiState::TriviaRush); });
  Engine::Run(0.5f);
}

struct TriviaTopics : testing::TestWithParam<BonusCategory> {};
INSTANTIATE_TEST_SUITE_P(Families, TriviaTopics, testing::ValuesIn(Chapters),
                         [](auto& info) { return EnumName(info.param); });

// With all others finished the wheel can only find this one.
TEST_P(TriviaTopics, AreDrawnPlayedAndWon) {
  auto chapter = GetParam();
  OnMap(17, [chapter] {
    // The chapter under test is taken out of a copy; Chapters itself stays whole for the other
    // tests.
    auto others = Chapters;
    others.Remove(chapter);
    Finish(others);
    Enter();
    LookAt("trivia-" + EnumName(chapter));
    finger.Tap("SpinButton");
    Engine::Run(1);
    LookAt("trivia-turns");
    Await([] { return IsInSight("Sign/Topic"); }, 20);
    Engine::Run(0.5f);
    LookAt("trivia-won-" + EnumName(chapter));
    EXPECT_EQ(Find("Sign/Topic")->Get<TextGraphic>()->text, LocalizationManager::Get(EnumName(chapter), ""));
    Await([] { return IsInSight("Answer2"); });
    finger.TapAt(MiddleOf("Answer2"));  // in vain: it was meant for the wheel
    for (int level = 1; level <= 10; ++level) {
      AwaitQuiz(level);
      EXPECT_EQ(LevelManager::CurrentBonusCategory, chapter);
      // The answer is found by its text, for question 12 the one under Question12P1, so it doesn't
      // matter which button shows it.
      TapText(LocalizationManager::Get(Format("Question{0}P1", LevelManager::CurrentQuestionId), ""));
    }
    Await([] { return IsOpen(GuiState::SpecialLevelSuccess); });
    Engine::Run(1);
    finger.Tap("ContinueButton");
    Await(Game::IsOnMap);
    Engine::Run(2);
    // Now all seven are done, six by Finish and this one by playing, so a final text takes the
    // place of the spin.
    Enter();
    LookAt("trivia-done");
    EXPECT_FALSE(IsInSight("SpinButton"));
    EXPECT_TRUE(IsInSight("FinalText"));
    finger.Tap("Header/Back");
    Engine::Run(1);
    EXPECT_TRUE(IsOpen(GuiState::None));
  });
}

TEST(TriviaRush, APaidSpinOutlivesTheRun) {
  // The order counts: the video watched in the first pass is what makes the plain SpinButton
  // appear in the second.
  for (bool isPaid : {false, true})
    OnMap(17, [isPaid] {
      RemoteConfigManager::LevelConfig()->triviaRushSpinVariant = 1;
      Enter();
      EXPECT_EQ(IsInSight("SpinButton"), isPaid);
      if (isPaid) return;
      finger.Tap("SpinWithVideoButton");
      Watch(true);
      Engine::Run(1);
    });
}

// The screen alone, with its spins watched frame by frame.
struct TriviaWheel : ScreenTest {
  void SetUp() override {
    ScreenTest::SetUp();
    LevelManager::OnPlayLevel.Add(NoOwner, [this](int, BonusCategory chapter) { played = chapter; });
  }
  void Open() {
    // Otherwise a level started by the spin before could pass for the result of this one.
    played = None;
    ui()->SetGuiState(GuiState::TriviaRush);
    Engine::Run(0.5f);
  }
  // Until it stands and has told where.
  void SpinAt(int framesPerSecond, int longFrame = -1) {
    // Twelve seconds are the limit, so a wheel that doesn't stop fails in the caller's checks
    // instead of hanging here. The frame with the index longFrame lasts two seconds, like a stall:
    // at 10 frames a second, 40 puts it four seconds into the spin. With -1 no frame is long.
    finger.Tap("SpinButton");
    for (int i = 0; !IsInSight("Sign/Topic") && i < 12 * framesPerSecond; ++i)
      Engine::Frame(i == longFrame ? 2 * Time::TicksPerSecond : Time::TicksPerSecond / framesPerSecond);
  }
  // The chapter whose picture stands below the pointer; None if it stands askew.
  BonusCategory BelowPointer() {
    // One chapter is a seventh of a turn: about 102.9 degrees give 2, which is RushPopCulture. A
    // full turn gives 7, and the remainder takes it back to the first. The tolerance of 0.01 is
    // about half a degree.
    float angle = Find("RotatingWheel")->LocalAngles().z / 360 * 7;
    int nearest = static_cast<int>(std::lround(angle));
    return std::abs(angle - static_cast<float>(nearest)) < 0.01f ? Chapters[nearest % 7] : None;
  }
  void ExpectRestOn(const List<BonusCategory>& finished) {
    auto announced = BelowPointer();
    // Without a chapter below the pointer there is nothing to compare with, so the check ends
    // here.
    ASSERT_NE(announced, None);
    EXPECT_FALSE(finished.Contains(announced));
    EXPECT_EQ(Find("Sign/Topic")->Get<TextGraphic>()->text, LocalizationManager::Get(EnumName(announced), ""));
    // No tap is needed: the level starts by itself within this time.
    Engine::Run(2.5f);
    EXPECT_EQ(played, announced);
    EXPECT_EQ(LevelManager::CurrentLevelNo, 1);
  }
  void Leave() {
    ui()->ReturnToMap();
    Engine::Run(1);
  }

  BonusCategory played = None;
};

TEST_F(TriviaWheel, RestsOnWhatItAnnounces) {
  List<BonusCategory> finished;
  // Again and again, with fewer and fewer chapters left.
  for (auto chapter : {RushCartoon, RushFood, RushCountries, RushCelebrity, RushCapital, RushPopCulture}) {
    // Twelve spins, four frame rates with three kinds of stall, come before each Finish. The last
    // round has five chapters finished and two left to draw, RushPopCulture and RushBasketball.
    for (int framesPerSecond : {10, 20, 60, 120})
      for (int longFrame : {-1, framesPerSecond * 4, framesPerSecond * 6}) {
        SCOPED_TRACE(Format("{0} finished, {1} frames a second, {2}", finished.Count(), framesPerSecond, longFrame));
        Open();
        SpinAt(framesPerSecond, longFrame);
        ExpectRestOn(finished);
        Leave();
      }
    Finish({chapter});
    finished.push_back(chapter);
  }
}

// Also when the video comes after the player has been told that there is none.
TEST_F(TriviaWheel, HasNoWayOutWhileItTurns) {
  Ads::Begin();
  for (bool isLate : {false, true}) {
    SCOPED_TRACE(isLate);
    // The flag doubles as the variant: 0 lets the wheel spin at once, 1 asks for a video first.
    RemoteConfigManager::LevelConfig()->triviaRushSpinVariant = isLate;
    Open();
    if (isLate) {
      MaxSdk::Instance().mode = ServiceMode::Slow;
      finger.Tap("SpinWithVideoButton");
      Engine::Run(11);
      Watch(true);
    } else {
      finger.Tap("SpinButton");
    }
    Engine::Run(1);
    // Back key and home tab are both tried while the wheel turns. Neither may change the state,
    // and the footer must be free again once the level has started.
    Touch::Back();
    finger.TapAt(MiddleOf("HomeTab/Button"));
    Engine::Run(0.5f);
    EXPECT_EQ(UIManager::CurrentState(), GuiState::TriviaRush);
    EXPECT_TRUE(ui()->IsFooterLocked());
    Engine::Run(12);
    EXPECT_NE(played, None);
    EXPECT_FALSE(ui()->IsFooterLocked());
    Leave();
  }
}

// What a spin costs, by the remote value: at first, and after one.
TEST_F(TriviaWheel, AsksForVideosWhereItShould) {
  Ads::Begin();
  struct Case {
    int variant;
    bool needsVideoFirst, needsVideoThen;
  };
  // Variant 2 gives the first spin for nothing and asks for a video from then on; 7 acts like 0.
  for (auto [variant, first, then] : {Case{0, false, false}, {1, true, true}, {2, false, true}, {7, false, false}}) {
    SCOPED_TRACE(variant);
    // Preferences outlast a pass of this loop, so each case has to start without the mark of an
    // earlier spin.
    Preferences::Delete("PlayerPrefIsFreeSpinGiven");
    RemoteConfigManager::LevelConfig()->triviaRushSpinVariant = variant;
    Open();
    EXPECT_EQ(IsInSight("SpinWithVideoButton"), first);
    EXPECT_EQ(IsInSight("SpinButton"), !first);
    if (first) {
      finger.Tap("SpinWithVideoButton");
      finger.TapAt(MiddleOf("RotatingWheel"));
      // A video that fails must leave the offer standing: once the message is closed, the same
      // button works again.
      Watch(false);
      Engine::Run(1);
      finger.Tap("AdFailMessageBox/Root/Paper/Sheet/OK");
      Engine::Run(0.5f);
      LookAt("trivia-video");
      finger.Tap("SpinWithVideoButton");
      Watch(true);
    } else {
      finger.Tap("SpinButton");
    }
    Engine::Run(12);
    EXPECT_NE(played, None);
    Leave();
    Open();
    EXPECT_EQ(IsInSight("SpinWithVideoButton"), then);
    ui()->ReturnToMap();
    Engine::Run(0.5f);
  }
}

}  // namespace
