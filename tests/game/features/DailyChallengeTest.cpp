/*
 * Plays the daily challenge through simulated taps: from the map into its screen, through the run
 * of the strip that picks a game, into the levels and back. Enter, Draw and Solve are the building
 * blocks; StartAt adds a clock and a time zone, on which the rest between two plays depends. The
 * rest is asked from DailyChallengeCooldown and compared with the buttons and timers on the
 * screen. What one start of the game records is found by a later start in the same test, so the
 * order of the starts matters. The last tests open the screen without the map and watch the strip
 * itself.
 */
#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"
#include "engine/text/Text.hpp"
#include "game/config/Chapters.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/daily/DailyChallengeCooldown.hpp"
#include "game/features/daily/DailyChallengeGameSelectionSpinner.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/player/ProfileManager.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/ScreenTest.hpp"
#include "tests/support/Solution.hpp"

using namespace Core;
using namespace Core::UI;
using namespace LevelGame;
using Managers::LevelManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;
namespace DailyChallengeCooldown = Managers::DailyChallengeCooldown;

namespace {

constexpr float StopWay = 600;  // units from the tap to the rest

// The half second after the state has changed lets the opening screen settle before the next tap.
void Enter() {
  finger.Tap("MainScreen/Root/RightSide/DailyChallenge");
  Await([] { return IsOpen(GuiState::DailyChallenge); });
  Engine::Run(0.5f);
}

// Gives the first option that carries the game, or null when the strip does not hold it; Draw
// turns that null into a failure.
Ref<ChallengeOptionController> OnStrip(BonusCategory game) {
  for (auto& option : Find("Window/Games")->GetAllDown<ChallengeOptionController>())
    if (option->CurrentType == game) return option;
  return nullptr;
}

// Whoever has an eye for it gets the game he wants.
void Draw(BonusCategory game, const char* button = "StartButton") {
  // A failed ASSERT_TRUE leaves Draw alone; the test that called it goes on with its next line.
  auto option = OnStrip(game);
  ASSERT_TRUE(option);
  // The chosen game comes to rest at x = 0 and the strip runs on for StopWay after the tap, so the
  // tap has to fall while the game is between 580 and 620 units away. If the spinner's way to the
  // rest changes, StopWay must change with it.
  Await([&] { return std::abs(option->object->LocalPosition().x - StopWay) < 20; }, 10);
  finger.Tap(button);
}

// Needs a level that is already there, since both the solution's path and the steps go by
// CurrentQuestionId; that is why the callers wait with AwaitQuiz first.
void Solve() {
  auto steps = Files::Read(Assets::Find("Levels/" + LevelManager::CurrentQuestionId + "/Solution", {".txt"}));
  // On the blackboard only the time can be lost.
  if (LevelManager::CurrentBonusCategory == BonusCategory::ChallengeYouCantDraw)
    steps = Replaced(steps, "expect failed", "");
  // Set for the time of the steps and cleared after them, so that nothing later works with the
  // root of a finished level.
  playground = UIManager::Instance()->GameScreen()->LevelRoot();
  PlaySteps(LevelManager::CurrentQuestionId, steps);
  playground = nullptr;
}

struct DailyGames : testing::TestWithParam<BonusCategory> {};
// The last argument names each run after its game, so a failure tells which one broke. GoogleTest
// wants these names unique and made of letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Families, DailyGames,
                         testing::Values(BonusCategory::ChallengeConnectTwoDots, BonusCategory::ChallengeScrewPinPuzzle,
                                         BonusCategory::ChallengeYouCantDraw, BonusCategory::ChallengeRoomSort,
                                         BonusCategory::ChallengeKnifeHit, BonusCategory::ChallengeSwingingSort,
                                         BonusCategory::ChallengeColorSort),
                         [](auto& info) { return EnumName(info.param); });

TEST_P(DailyGames, AreDrawnPlayedAndWon) {
  auto game = GetParam();
  OnMap(10, [game] {
    Enter();
    LookAt("daily-" + EnumName(game));
    Draw(game);
    // One draw brings three levels in a row, all of the drawn category, and the success screen
    // follows the third.
    for (int level = 1; level <= 3; ++level) {
      AwaitQuiz(level);
      EXPECT_EQ(LevelManager::CurrentBonusCategory, game);
      Solve();
    }
    Await([] { return IsOpen(GuiState::SpecialLevelSuccess); });
    Engine::Run(1);
    finger.Tap("ContinueButton");
    Await(Game::IsOnMap);
    Engine::Run(2);
    LookAt("home-resting");
    // The game just won has begun the rest, so the second visit shows the screen in its resting
    // state.
    Enter();
    LookAt("daily-resting");
  });
}

// 13:00 in Berlin, which is still one hour ahead of UTC on this day and the next, and 21:00 in
// Tokyo. Nine in the morning in Berlin is therefore 8:00 UTC on the 28th.
const Date Noon = Date::Of(2026, 3, 27, 12, 0, 0, DateKind::Utc);

// A start at some time of the phone's clock.
void StartAt(const Date& utc, const char* zone, std::function<void()> play) {
  // The C library takes over a changed TZ for certain only with tzset. Zone and clock come before
  // OnMap, so that the starting game already reckons with them. TZ belongs to the whole process
  // and stays set afterwards, so each start names its own.
  setenv("TZ", zone, 1);
  tzset();
  Date::SetUtcNow(utc);
  OnMap(10, std::move(play));
}
std::string Shown(const char* field) { return Find(field)->Get<TextGraphic>()->text; }
// The remaining time is dropped here; only the answer whether there is any counts.
bool IsResting() {
  TimeSpan rest;
  return DailyChallengeCooldown::TryGetRemainingTimeForCooldown(rest);
}

// The first start plays at Noon, and the later ones look at what is left of the rest at other
// hours and in other zones.
TEST(DailyChallenge, ComesOnceADayWhateverTheClockSays) {
  StartAt(Noon, "Europe/Berlin", [] {
    EXPECT_FALSE(IsResting());
    Enter();
    finger.Tap("StartButton");
    AwaitLevel(1);
    EXPECT_TRUE(IsResting()) << "it counts as soon as it is played";
  });
  // The hours count from Noon. One hour later it is 14:00 in Berlin, 19 hours before nine, and
  // 22:00 in Tokyo, 11 hours before nine. The expected text ends at the minutes and lies just
  // under the full hour, as some seconds have run by when it is read: 18:59 for 19 hours.
  struct Start {
    int hours;
    const char* zone;
    bool rests;
    const char* left;
  };
  // Until nine in the morning, wherever the player is then.
  const Start starts[] = {
      {1, "Europe/Berlin", true, "18:59:"}, {1, "Asia/Tokyo", true, "10:59:"},
      {18, "Europe/Berlin", true, "1:59:"}, {20, "Europe/Berlin", false, ""},
      {18, "Asia/Tokyo", false, ""},        {-1, "Europe/Berlin", true, "20:59:"},  // set back a little
      {-24, "Europe/Berlin", false, ""},                                            // by a day: it was never played
      {48, "Europe/Berlin", false, ""}};
  // None of these starts plays, so any rest they find comes from the one play at Noon.
  for (auto& start : starts) {
    SCOPED_TRACE(Format("{0} {1}", start.hours, start.zone));
    StartAt(Noon + TimeSpan::FromHours(start.hours), start.zone, [&] {
      EXPECT_EQ(IsResting(), start.rests);
      EXPECT_EQ(IsInSight("DailyChallenge/Cooldown/Timer"), start.rests);
      if (start.rests) {
        EXPECT_TRUE(Shown("Cooldown/Timer").starts_with(start.left)) << Shown("Cooldown/Timer");
      }
      Enter();
      // The two buttons exclude each other: a rested challenge offers the start, a resting one the
      // way to play again.
      EXPECT_EQ(IsInSight("StartButton"), !start.rests);
      EXPECT_EQ(IsInSight("PlayAgainButton"), start.rests);
    });
  }
}

TEST(DailyChallenge, IsThereAgainWhenItsHourComes) {
  StartAt(Noon, "Europe/Berlin", [] {
    // Records a play without playing one, which is enough to begin the rest.
    DailyChallengeCooldown::SetDailyPlayDateTime();
    Enter();
    // Two seconds before nine in Berlin. After 1.1 seconds the countdown shows one, and after 3.3
    // in all the hour has passed. The start button has to appear while the screen stays open,
    // without a new Enter.
    Date::SetUtcNow(Date::Of(2026, 3, 28, 7, 59, 58, DateKind::Utc));
    Engine::Run(1.1f);
    EXPECT_EQ(Shown("Sign/Countdown"), "0:00:01");
    Engine::Run(2.2f);
    EXPECT_TRUE(IsInSight("StartButton"));
    finger.Tap("StartButton");
    AwaitLevel(1);
  });
}

TEST(DailyChallenge, OneVideoEndsTheRestAndPlays) {
  StartAt(Noon, "Europe/Berlin", [] {
    DailyChallengeCooldown::SetDailyPlayDateTime();
    Enter();
    finger.Tap("PlayAgainButton");
    // The video ends without its reward: a message has to be closed and the rest goes on.
    Watch(false);
    Engine::Run(1);
    finger.Tap("AdFailMessageBox/Root/Paper/Sheet/OK");
    Engine::Run(0.5f);
    EXPECT_TRUE(IsResting());
    Draw(BonusCategory::ChallengeKnifeHit, "PlayAgainButton");
    Watch(true);
    Engine::Run(1);
    // The reward has ended the rest, but no level has begun yet; the rest returns only with the
    // level below.
    EXPECT_FALSE(IsResting());
    // Others may ask meanwhile: the strip comes to rest all the same.
    DailyChallengeCooldown::CheckLastDailyChallengePlayDateTime();
    // Taps the place of the button and not the button itself, as the strip is already choosing.
    // This tap must not keep the level from coming.
    finger.TapAt(MiddleOf("StartButton"));
    LookAt("daily-choosing");
    AwaitLevel(1);
    EXPECT_TRUE(IsResting());
  });
}

TEST(DailyChallenge, MayCostAVideo) {
  StartAt(Noon, "Europe/Berlin", [] {
    // Version 1 makes the start cost a video. It is set before Enter, so that the screen opens
    // with the right button, and again in the second start.
    RemoteConfigManager::ChallengeLevelConfig()->dailyChallengeSpinVersion = 1;
    Enter();
    LookAt("daily-for-video");
    EXPECT_FALSE(IsInSight("StartButton"));
    finger.Tap("StartWithVideoButton");
    Watch(true);
    Engine::Run(1);
  });
  // Ended before a game was found.
  StartAt(Noon, "Europe/Berlin", [] {
    RemoteConfigManager::ChallengeLevelConfig()->dailyChallengeSpinVersion = 1;
    Enter();
    EXPECT_FALSE(IsInSight("StartWithVideoButton")) << "it has been paid";
    finger.Tap("StartButton");
    AwaitLevel(1);
    // Without this the level just begun would leave the challenge resting, and the screen would
    // offer PlayAgainButton instead of showing whether the video is used up.
    DailyChallengeCooldown::ResetCooldown();
    UIManager::Instance()->ReturnToMap();
    Engine::Run(1);
    Enter();
    EXPECT_TRUE(IsInSight("StartWithVideoButton")) << "one video, one game";
  });
}

TEST(DailyChallenge, IsNotPlayedByWhoHasLeft) {
  StartAt(Noon, "Europe/Berlin", [] {
    Enter();
    finger.Tap("StartButton");
    // The strip is still choosing at this moment. The two seconds after the way back give a start
    // that was not cancelled time to show itself as a level or a rest.
    Engine::Run(1.9f);
    finger.Tap("Header/Back");
    Engine::Run(2);
    EXPECT_TRUE(IsOpen(GuiState::None));
    EXPECT_TRUE(Game::IsOnMap());
    EXPECT_FALSE(IsResting());
  });
}

TEST(DailyChallenge, WaitsForItsLevel) {
  OnMap(9, [] {
    EXPECT_EQ(Shown("DailyChallenge/Locked/UnlocksAt"), "Unlocks at Level 10");
    finger.Tap("RightSide/DailyChallenge");
    Engine::Run(0.5f);
    EXPECT_TRUE(IsOpen(GuiState::None));
    // The tile has to follow the profile at once, without a new start of the game.
    ProfileManager::Instance()->Set("OpenedLevel", 10);
    EXPECT_TRUE(IsInSight("DailyChallenge/Active"));
    EXPECT_FALSE(IsInSight("DailyChallenge/Locked"));
    Enter();
    finger.Tap("Header/Back");
    Engine::Run(0.5f);
    EXPECT_TRUE(IsOpen(GuiState::None));
  });
}

// Both modes may open by themselves when the player has come so far, and lead back.
TEST(DailyChallenge, IsShownWhenItsLevelIsReached) {
  RemoteConfigManager::ChallengeLevelConfig()->dailyChallengeIntroForced = true;
  RemoteConfigManager::LevelConfig()->triviaRushForcedIntroEnabled = true;
  OnMap(20, [] {
    for (auto [event, state] : {std::pair(&LevelManager::OnDailyChallengeUnlocked, GuiState::DailyChallenge),
                                {&LevelManager::OnTriviaRushUnlocked, GuiState::TriviaRush}}) {
      // The event tells that the mode is unlocked, and the return to the map is where its screen
      // is expected to open.
      event->Raise();
      UIManager::Instance()->ReturnToMap();
      EXPECT_TRUE(IsOpen(state));
      Engine::Run(1);
      finger.Tap("Header/Back");
      Engine::Run(1);
      EXPECT_FALSE(IsOpen(state));
      UIManager::Instance()->ReturnToMap();
      Engine::Run(1);
    }
    // An ordinary visit at the end shows that the map still takes taps after both forced ones.
    Enter();
  });
}

struct DailyStrip : ScreenTest {};

TEST_F(DailyStrip, RestsOnWhatItAnnounces) {
  auto config = Assets::Load<Configs::DailyChallengeConfig>("Config/DailyChallengeConfig");
  // Each rate runs without a long frame (-1), with one of two seconds after the first second, and
  // with one just before the second is over: at 60 frames these are frames 60 and 119. The choice
  // must not depend on how time is cut into frames.
  for (int framesPerSecond : {10, 20, 60, 120})
    for (int longFrame : {-1, framesPerSecond, framesPerSecond * 2 - 1}) {
      SCOPED_TRACE(Format("{0} frames a second, {1}", framesPerSecond, longFrame));
      DailyChallengeCooldown::ResetCooldown();
      ui()->SetGuiState(GuiState::DailyChallenge);
      // Varies where the strip stands at the tap: 0.8 seconds at 10 frames, 1.1 at 20, 0.9 at 60
      // and 0.6 at 120.
      Engine::Run(0.5f + 0.1f * static_cast<float>(framesPerSecond % 7));
      auto strip = Find("Strip")->Get<DailyChallengeGameSelectionSpinner>();
      auto selected = BonusCategory::None, nearest = BonusCategory::None;
      float distance = 1000;
      // Measures in the very moment of the announcement which game lies nearest to x = 0, so a
      // strip that moves on or jumps afterwards cannot hide a wrong choice.
      strip->OnItemSelected.Add(NoOwner, [&](BonusCategory game) {
        selected = game;
        for (auto& option : Find("Window/Games")->GetAllDown<ChallengeOptionController>())
          if (float x = std::abs(option->object->LocalPosition().x); x < distance)
            distance = x, nearest = option->CurrentType;
        EXPECT_EQ(Find("CurrentGame/Icon")->Get<Image>()->sprite, config->GetItem(game)->LargeIcon);
      });
      finger.Tap("StartButton");
      for (int i = 0; selected == BonusCategory::None && i < 4 * framesPerSecond; ++i)
        Engine::Frame(i == longFrame ? 2 * Time::TicksPerSecond : Time::TicksPerSecond / framesPerSecond);
      EXPECT_NE(selected, BonusCategory::None);
      EXPECT_EQ(selected, nearest);
      EXPECT_EQ(LevelManager::CurrentBonusCategory, selected);
      Engine::Run(0.5f);
      ui()->ReturnToMap();
      Engine::Run(0.5f);
    }
}

TEST_F(DailyStrip, ItsGamesLieEvenly) {
  DailyChallengeCooldown::ResetCooldown();
  ui()->SetGuiState(GuiState::DailyChallenge);
  Engine::Run(0.5f);
  std::vector<float> places;
  for (auto& option : Find("Window/Games")->GetAllDown<ChallengeOptionController>())
    places.push_back(option->object->LocalPosition().x);
  // The order in the tree need not be the order on the strip. Two gaps are needed for a
  // comparison, hence at least three games.
  std::sort(places.begin(), places.end());
  ASSERT_GT(places.size(), 2u);
  for (size_t i = 2; i < places.size(); ++i) EXPECT_NEAR(places[i] - places[i - 1], places[1] - places[0], 0.1f) << i;
}

// Hours run from 0 to 23, so 24 is reported and replaced by nine. From noon to nine the next
// morning are 21 hours; the tolerance of 0.01 hours is 36 seconds.
TEST_F(DailyStrip, AnImpossibleHourIsNine) {
  ExpectLog("There is no hour 24");
  setenv("TZ", "UTC", 1);
  tzset();
  Date::SetUtcNow(Noon);
  RemoteConfigManager::ChallengeLevelConfig()->dailyChallengeCountdownResetHour = 24;
  for (int i = 0; i < 2; ++i) DailyChallengeCooldown::SetDailyPlayDateTime();
  TimeSpan rest;
  EXPECT_TRUE(DailyChallengeCooldown::TryGetRemainingTimeForCooldown(rest));
  EXPECT_NEAR(rest.TotalHours(), 21, 0.01);
}

}  // namespace
