/*
 * Plays the game with a simulated finger and clock to check daily presents, the lucky wheel, gift
 * boxes and the cards of new characters. StartAt and OnMap play one start of the game through
 * Game::Run, and many tests chain several starts to see what the store has kept. A body that
 * raises SIGKILL makes Game::Run give false while the test goes on, so nothing it changed in
 * memory reaches the next start. Amounts are compared as differences: Held is read before a tap
 * and Gained after it. Remote settings are put in place before a run, since the game begins inside
 * it.
 */
#include <csignal>

#include "engine/animation/Skeleton.hpp"
#include "engine/app/App.hpp"
#include "engine/core/MainThread.hpp"
#include "engine/data/Preferences.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/player/Tolvink.hpp"
#include "services/admost/Admost.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/ScreenTest.hpp"
#include "tests/support/Solution.hpp"

using namespace Core;
using namespace Core::UI;
using Managers::GameManager;
using Managers::LevelManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

namespace {

Ref<ProfileManager> Profile() { return ProfileManager::Instance(); }

bool IsOpen(GuiState state) { return UIManager::CurrentState() == state; }

// The same type holds a balance and a difference, so a field may be negative: a used ticket shows
// as -1 spins.
struct Purse {
  int coins, hints, skips, spins;
  bool operator==(const Purse&) const = default;
};
// Lets gtest print the four amounts when two purses differ, where it would otherwise show raw
// bytes.
std::ostream& operator<<(std::ostream& out, const Purse& purse) {
  return out << purse.coins << " coins, " << purse.hints << " hints, " << purse.skips << " skips, " << purse.spins
             << " spins";
}
Purse Held() {
  return {Profile()->Get<int>("Coin"), Profile()->Get<int>("Hint"), Profile()->Get<int>("Skip"),
          Profile()->Get<int>("LuckyWheel")};
}
Purse Gained(const Purse& before) {
  auto now = Held();
  return {now.coins - before.coins, now.hints - before.hints, now.skips - before.skips, now.spins - before.spins};
}

// A start of the game at some time of the phone's clock. Gives false if no present waits.
void StartAt(const Date& time, const char* zone, std::function<void(bool hasPresent)> play) {
  // What play notes in captured variables must not be counted on afterwards; stored data is what
  // carries over to the next StartAt.
  EXPECT_TRUE(Game::Run([&] {
    // Zone and clock are set before Game::Begin, so that the start already reckons with them.
    // tzset makes the C library take up the changed TZ; localtime_r, for one, need not look at it
    // again by itself.
    setenv("TZ", zone, 1);
    tzset();
    Date::SetUtcNow(time);
    Game::Begin();
    // A level counts as arrival too, and the way back from there follows below. The loop gives up
    // after 100 rounds of half a second, 50 seconds of play, so a start that gets stuck doesn't
    // hang the test.
    auto isThere = [] { return Game::IsOnMap() || Game::IsInLevel(); };
    // What is asked on the way to the map is answered, but the present is left alone.
    for (int i = 0; i < 100 && !isThere(); ++i) {
      // Each button is looked for below the active roots of all scenes and tapped only where it
      // exists, as neither question has to come up.
      for (auto button : {"Panel/Confirm", "Card/Accept"})
        for (auto scene : Scenes::All())
          for (auto root : scene->roots)
            if (root->IsActiveInHierarchy() && root->Child(button)) finger.Tap(button);
      Engine::Run(0.5f);
    }
    if (Game::IsInLevel()) UIManager::Instance()->ReturnToMap();
    Engine::Run(0.5f);
    play(IsOpen(GuiState::DailyBonus));
  }));
}

// This is 13:00 in Berlin, two days before summer time begins there, so a row of days that starts
// here also crosses the change of clocks.
const Date Noon = Date::Of(2026, 3, 27, 12, 0, 0, DateKind::Utc);
TimeSpan Hours(int hours) { return {hours * TimeSpan::PerHour}; }

// Takes the present with a finger and looks at what came.
void Take(const Purse& expected, const char* button = "ClaimButton") {
  // No engine step lies between the tap and the comparison, so the present must be booked at once
  // and not when its animation ends. The second tap and Back try to claim again during the
  // celebration. The page is still open after one second and gone after three.
  auto before = Held();
  finger.Tap(button);
  EXPECT_EQ(Gained(before), expected) << "it is there before it flies";
  finger.Tap(button);
  Touch::Back();
  Engine::Run(1);
  // After a claim this key holds the number of the next present: 2 after the first, whose picture
  // is thus named daily-1.
  LookAt(Format("daily-{0}", Profile()->Get<int>("LastDailyReward") - 1));
  EXPECT_TRUE(IsOpen(GuiState::DailyBonus));
  Engine::Run(2);
  EXPECT_EQ(Gained(before), expected) << "only once";
  EXPECT_FALSE(IsOpen(GuiState::DailyBonus));
}

// Indexed by day from 0, so Presents[6] belongs to the seventh day: 250 coins, one hint and the
// only spin of the row.
const Purse Presents[] = {{0, 2, 0, 0},   {200, 0, 0, 0}, {200, 0, 0, 0}, {0, 2, 0, 0},
                          {200, 0, 0, 0}, {200, 0, 0, 0}, {250, 1, 0, 1}, {0, 2, 0, 0}};

// The starts lie 25 hours apart, so each comes more than a full day after the claim before it, and
// the row moves on by one present.
TEST(DailyBonus, GivesAPresentOnEachOfEightDays) {
  for (int day = 0; day < 8; ++day)
    StartAt(Noon + Hours(25 * day), "Europe/Berlin", [&](bool hasPresent) {
      ASSERT_TRUE(hasPresent) << day;
      if (day == 2 || day == 6) LookAt(Format("daily-{0}-before", day + 1));
      Take(Presents[day]);
    });
  // This is 23 hours after the eighth present and already the next date in Berlin: that one was
  // taken at 21:00, and now it is 20:00 on the evening after. A new date alone therefore brings
  // nothing.
  StartAt(Noon + Hours(25 * 7 + 23), "Europe/Berlin", [](bool hasPresent) { EXPECT_FALSE(hasPresent); });
}

// Whoever leaves the game open, or only looks elsewhere for a day, misses nothing and keeps his row.
TEST(DailyBonus, ComesWhileTheGameStaysOpen) {
  // The second present is noticed when the focus comes back, the third on the way back to the map.
  // Both happen within one start, so neither may depend on Game::Begin.
  StartAt(Noon, "Europe/Berlin", [](bool) {
    Take(Presents[0]);
    UIManager::Instance()->ReturnToMap();
    Date::SetUtcNow(Noon + Hours(25));
    App::SetFocus(false);
    App::SetFocus(true);
    Engine::Run(0.5f);
    ASSERT_TRUE(IsOpen(GuiState::DailyBonus));
    Take(Presents[1]);
    Date::SetUtcNow(Noon + Hours(50));
    UIManager::Instance()->ReturnToMap();
    Engine::Run(0.5f);
    ASSERT_TRUE(IsOpen(GuiState::DailyBonus));
    Take(Presents[2]);
  });
}

// Many open the game only for the present, and put the phone away while it is still celebrated.
TEST(DailyBonus, MayBeTakenInPassing) {
  // One second after the tap the page is still celebrating, and the clock then jumps by 25 hours.
  // The old page has to give way to a new one with the second present, which also shows that the
  // first was counted.
  StartAt(Noon, "Europe/Berlin", [](bool) {
    finger.Tap("ClaimButton");
    Engine::Run(1);
    App::SetFocus(false), App::SetPaused(true);
    Date::SetUtcNow(Noon + Hours(25));
    App::SetPaused(false), App::SetFocus(true);
    Engine::Run(3);
    ASSERT_TRUE(IsOpen(GuiState::DailyBonus));
    Take(Presents[1]);
  });
}

TEST(DailyBonus, KnowsClocksThatAreSet) {
  struct Start {
    int hours;
    const char* zone;
    bool hasPresent;
    int day;
  };
  // The rows build on one another, as claims stay stored. Hours count from Noon, but what matters
  // is the distance to the last claim: after the one at 25, the starts at 24 and 26 are an hour
  // off and give nothing, while 1 lies a whole day back and gives the third present. From 1 to 241
  // it is ten days ahead, from there to 25 nine days back, and both begin again at day 1.
  const Start starts[] = {{0, "Europe/Berlin", true, 1},
                          {2, "Pacific/Auckland", false, 0},      // another time zone is no other day
                          {25, "America/Los_Angeles", true, 2},   // nor does it hold a present back
                          {24, "America/Los_Angeles", false, 0},  // set back a little
                          {26, "America/Los_Angeles", false, 0},
                          {25 - 24, "Europe/Berlin", true, 3},      // set back by a day counts like a day
                          {25 + 24 * 9, "Europe/Berlin", true, 1},  // a long way off the row begins anew
                          {25, "Europe/Berlin", true, 1}};
  for (auto& start : starts)
    StartAt(Noon + Hours(start.hours), start.zone, [&](bool hasPresent) {
      EXPECT_EQ(hasPresent, start.hasPresent) << start.hours << " " << start.zone;
      if (!hasPresent) return;
      EXPECT_EQ(GameManager::DailyHelper().LastReward, start.day) << start.hours;
      // Back claims the present here instead of refusing it: the stored number moves one past the
      // day that was offered.
      Touch::Back();
      Engine::Step(2);
      EXPECT_EQ(Profile()->Get<int>("LastDailyReward"), start.day + 1) << "there is no way out without it";
    });
}

// Else its present could never be taken, and nothing lies behind it.
TEST(DailyBonus, ADayThatCannotBeBeginsTheRowAnew) {
  StartAt(Noon, "Europe/Berlin", [](bool) {
    Take(Presents[0]);
    // Stored after the claim, so that it is the last value when this run ends and the next start
    // finds it.
    Profile()->Set("LastDailyReward", -5);
  });
  StartAt(Noon + Hours(25), "Europe/Berlin", [](bool hasPresent) {
    ASSERT_TRUE(hasPresent);
    Take(Presents[0]);
  });
}

// From the map on, with the day's present taken.
void OnMap(std::function<void()> play) {
  // An ASSERT returns from the lambda it stands in, so play is not called when ReachMap gives a
  // negative number.
  EXPECT_TRUE(Game::Run([&] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    play();
  }));
}
// With toTheEnd false the video is broken off, and the tests then close a message box before they
// try again. The half second at the end lets the outcome take effect before balances are compared.
void WatchVideo(const char* button, bool toTheEnd = true) {
  finger.Tap(button);
  Ads::Watch(toTheEnd);
  Engine::Run(0.5f);
}

TEST(DailyBonus, GivesAMissedDayForAVideo) {
  RemoteConfigManager::AdmostConfig()->missedDailyRewardRV = true;
  for (int day = 0; day < 2; ++day)
    StartAt(Noon + Hours(25 * day), "Europe/Berlin", [](bool) { finger.Tap("ClaimButton"), Engine::Run(3); });
  // Presents were claimed at 0 and 25 hours, and this start comes at 100, which is 75 hours after
  // the last one. The ordinary present stays away and the missed one is offered in its place.
  StartAt(Noon + Hours(25 * 4), "Europe/Berlin", [](bool hasPresent) {
    EXPECT_FALSE(hasPresent);
    EXPECT_TRUE(Game::PlayUntil([] { return Managers::AdsManager::IsAdReady("REWARDED"); }));
    UIManager::Instance()->ReturnToMap();
    Engine::Run(0.5f);
    ASSERT_TRUE(IsOpen(GuiState::DailyMissedBonus));
    LookAt("missed");
    auto before = Held();
    WatchVideo("ClaimButton", false);
    // A broken-off video pays nothing and leaves the offer standing, so the same button works
    // again once the message is closed.
    EXPECT_EQ(Gained(before), Purse{});
    finger.Tap("AdFailMessageBox/Root/Paper/Sheet/OK");
    Engine::Run(0.5f);
    WatchVideo("ClaimButton");
    EXPECT_EQ(Gained(before), Presents[2]) << "the third day";
    Engine::Run(0.5f);
    LookAt("missed-claimed");
    Engine::Run(2);
    EXPECT_FALSE(IsOpen(GuiState::DailyMissedBonus));
  });
}

// By the slice that stops below the pointer.
Purse PrizeOf(int slice) {
  // Some slices hold the same, such as 3 and 7 with 25 coins, so the tests compare amounts and not
  // slices. None is empty, which the test with the killed game relies on. The index is not checked
  // here and must lie between 0 and 7.
  const Purse prizes[] = {{100, 1, 1, 0}, {0, 1, 0, 0},   {0, 2, 0, 0}, {25, 0, 0, 0},
                          {50, 0, 0, 0},  {100, 0, 0, 0}, {0, 0, 1, 0}, {25, 0, 0, 0}};
  return prizes[slice];
}
// Eight slices of 45 degrees each. The mask folds full turns and negative angles into 0 to 7: 359
// degrees round to 8 and become slice 0, -45 degrees give -1 and become slice 7.
int SliceBelowPointer() { return static_cast<int>(std::lround(Find("Wheel")->LocalAngles().z / 45)) & 7; }

// The event comes first, and the way back to the map then brings up the page. The ASSERT returns
// only from this helper, so the caller goes on even when the wheel has not opened.
void OpenWheel() {
  LevelManager::OnLuckyWheelUnlocked.Raise(21);
  UIManager::Instance()->ReturnToMap();
  Engine::Run(0.7f);
  ASSERT_TRUE(IsOpen(GuiState::LuckyWheel));
}

TEST(LuckyWheel, PaysWhatItShowsAndOnceMoreForAVideo) {
  OnMap([] {
    Profile()->AddLuckyWheel(1);
    OpenWheel();
    auto before = Held();
    Touch::Back();
    finger.Tap("SpinButton");
    EXPECT_FALSE(LevelManager::CheckLuckyWheel(21)) << "spun is spun";
    auto won = Gained(before);
    // The spin used up the ticket, so the difference holds -1 spins; adding one makes it
    // comparable with a prize, which never contains spins.
    ++won.spins;  // the ticket
    Engine::Run(1);
    LookAt("wheel-turns");
    Engine::Run(2.5f);
    LookAt("wheel-stands");
    auto prize = PrizeOf(SliceBelowPointer());
    EXPECT_EQ(won, prize) << "it is there at once";
    // A fresh balance, because the first prize is already booked: the claim button on its page
    // must add nothing more.
    before = Held();
    Touch::Back();
    finger.Tap("Claim/Root/ClaimButton");
    EXPECT_EQ(Gained(before), Purse{});
    Engine::Run(0.5f);
    LookAt("second-reward");
    Touch::Back();  // too early for a no
    // Counted from before the video, so that the second payment has to equal the first prize
    // exactly.
    before = Held();
    WatchVideo("OfferPanel/ClaimButton");
    Engine::Run(0.5f);
    LookAt("wheel-again");
    finger.Tap("Claim/Root/ClaimButton");
    EXPECT_EQ(Gained(before), prize);
    Engine::Run(0.5f);
    EXPECT_FALSE(IsOpen(GuiState::LuckyWheel));
  });
}

// Whoever taps the page before it twice wants no video.
TEST(LuckyWheel, IsNotSpunByAHastyFinger) {
  OnMap([] {
    // Without a loaded video the last check would prove nothing, as none could be shown anyway.
    EXPECT_TRUE(Game::PlayUntil([] { return Managers::AdsManager::IsAdReady("REWARDED"); }));
    LevelManager::OnProdigyUnlocked.Raise(LevelManager::GetCharacterByIndex(0));
    // Both pages are due at once, the character's first. Its button leads to the wheel, and the
    // tap 0.4 seconds later falls where the video button has just appeared.
    LevelManager::OnLuckyWheelUnlocked.Raise(21);
    UIManager::Instance()->ReturnToMap();
    Engine::Run(1);
    finger.Tap("ContinueButton");
    Engine::Run(0.4f);
    ASSERT_TRUE(IsOpen(GuiState::LuckyWheel));
    finger.TapAt(MiddleOf("SpinVideoButton"));
    Engine::Run(0.5f);
    EXPECT_FALSE(Ads::AreShowing());
  });
}

TEST(LuckyWheel, LosesNoPrizeWhenItIsLeft) {
  OnMap([] {
    OpenWheel();
    auto before = Held();
    WatchVideo("SpinVideoButton", false);
    finger.Tap("AdFailMessageBox/Root/Paper/Sheet/OK");
    Engine::Run(0.5f);
    WatchVideo("SpinVideoButton");
    // A tab of the footer closes everything.
    UIManager::Instance()->SetHeadGuiState(HeadGuiState::Main, true);
    Engine::Run(0.5f);
    // Which prize it was cannot be read from a closed wheel, so any gain will do.
    EXPECT_NE(Gained(before), Purse{});
    before = Held();
    OpenWheel();
    Engine::Run(3.5f);
    finger.Tap("NoThanksButton");
    EXPECT_FALSE(IsOpen(GuiState::LuckyWheel));
    EXPECT_EQ(Gained(before), Purse{});
  });
}

TEST(LuckyWheel, PaysThoughTheGameIsKilledWhileItTurns) {
  EXPECT_FALSE(Game::Run([] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    // Carries the old balances over to the second start, as no variable of this run survives the
    // kill.
    for (auto item : {"Coin", "Hint", "Skip"}) Preferences::SetInt(item, Profile()->Get<int>(item));
    Profile()->AddLuckyWheel(1);
    OpenWheel();
    finger.Tap("SpinButton");
    Engine::Run(1);
    // SIGKILL cannot be caught, so no code for a tidy end gets to run. The wheel needs longer than
    // this one second to stop.
    raise(SIGKILL);
  }));
  OnMap([] {
    int gained = 0;
    // The prize is not known here, but any slice raises at least one of the three counts, so the
    // sum must be above zero.
    for (auto item : {"Coin", "Hint", "Skip"}) gained += Profile()->Get<int>(item) - Preferences::GetInt(item);
    EXPECT_GT(gained, 0);
    EXPECT_EQ(Held().spins, 0);
  });
}

// One setting of the gift box and what it should give. A replayed level is imitated by an
// OpenedLevel one higher, such as 48 for level 47.
struct GiftCase {
  int level;
  const char* version;
  bool isFirstTime;
  int free, forVideo;  // how often the gift comes
};

TEST(GiftBox, OpensForFreeOrForAVideo) {
  const GiftCase cases[] = {
      {17, "0", true, 1, 0}, {27, "2", true, 1, 1}, {37, "3", true, 0, 1}, {47, "0", false, 0, 1}};
  for (auto& gift : cases) {
    SCOPED_TRACE(Format("version {0}, first time {1}", gift.version, gift.isFirstTime));
    Admost::Instance().remote = {{"newmapGiftboxVersion", gift.version}};
    OnMap([&] {
      Profile()->Set("OpenedLevel", gift.level + !gift.isFirstTime);
      auto before = Held();
      LevelManager::OnGiftUnlocked.Raise({30, 0}, gift.level);
      UIManager::Instance()->ReturnToMap();
      // Checked before any time passes: the free share is booked on the way to the map, not by a
      // tap. With free and forVideo both 1 it is 30 now and 60 after the video.
      EXPECT_EQ(Gained(before).coins, 30 * gift.free);
      Engine::Run(1.5f);
      LookAt(Format("gift-{0}", gift.level));
      if (gift.free) finger.Tap("ContinueButton");
      if (gift.forVideo) {
        Engine::Run(4);
        LookAt(Format("gift-{0}-offer", gift.level));
        WatchVideo("VideoGift/ClaimButton");
        EXPECT_EQ(Gained(before).coins, 30 * (gift.free + gift.forVideo));
        Engine::Run(1);
        finger.Tap("ContinueButton");
      }
      Engine::Run(0.5f);
      EXPECT_FALSE(IsOpen(GuiState::GiftBox));
      EXPECT_FALSE(LevelManager::CheckGift(gift.level));
    });
  }
}

// The phone ends the game between the first write after a claim and the next one.
TEST(GiftBox, IsTakenAndPaidInOneWrite) {
  EXPECT_FALSE(Game::Run([] {
    Game::Begin();
    ASSERT_GE(Game::ReachMap(), 0);
    Profile()->Set("OpenedLevel", 17);
    Engine::Run(1);
    Preferences::SetInt("CoinsBefore", Held().coins);
    LevelManager::OnGiftUnlocked.Raise({30, 0}, 17);
    UIManager::Instance()->ReturnToMap();
    // The kill is posted after the gift has been handled and strikes within the Engine::Run below.
    MainThread::Post([] { raise(SIGKILL); });
    Engine::Run(1);
  }));
  OnMap([] {
    // Both have to hold together. A gift that still waits could be paid twice, and one that is
    // gone without its 30 coins would be lost.
    EXPECT_FALSE(LevelManager::CheckGift(17));
    EXPECT_EQ(Held().coins, Preferences::GetInt("CoinsBefore") + 30);
  });
}

// Solved by fingers, and at once the phone ends the game: what the level had opened waits at the next start, and pages
// that come once don't come again.
TEST(Rewards, OfALevelOutliveTheGame) {
  int hammers = 0;
  for (auto [level, page] : {std::pair(6, GuiState::GiftBox),
                             {9, GuiState::SpecialLevelIntro},
                             {10, GuiState::Prodigy},
                             {29, GuiState::TraumaTestIntro}}) {
    SCOPED_TRACE(level);
    // The init capture copies the structured binding, which not every compiler lets a lambda
    // capture by name.
    EXPECT_FALSE(Game::Run([level = level] {
      Game::Begin();
      ASSERT_GE(Game::ReachMap(), 0);
      Profile()->Set("OpenedLevel", level);
      LevelManager::PlayLevel(level);
      LevelGame::AwaitLevel(level);
      PlaySolution(LevelManager::CurrentQuestionId);
      LevelGame::Await([level] { return Profile()->Get<int>("OpenedLevel") > level; });
      Engine::Step(2);
      raise(SIGKILL);
    }));
    // Counted out here because the level was solved in a run that got killed. Each solved level
    // brings one, so the sum grows from 1 to 4 over the loop.
    ++hammers;
    OnMap([&, page = page] {
      LevelGame::Await([page] { return IsOpen(page); }, 3);
      EXPECT_EQ(PellucorGames::TolvinkModule::Tolvink::GetOwnedQuantity("it-meta-token"), hammers);
      Engine::Run(1);
      // Level 10 opens two pages, and the wheel follows once the character's card is closed.
      if (page != GuiState::Prodigy) return;
      finger.Tap("ContinueButton");
      LevelGame::Await([] { return IsOpen(GuiState::LuckyWheel); }, 3);
      Engine::Run(1);
    });
  }
  OnMap([] {
    Engine::Run(3);
    EXPECT_TRUE(IsOpen(GuiState::None));
  });
}

TEST(GiftBox, LetsThePlayerGoWhenGiftsHaveBeenSwitchedOff) {
  // With this setting the gift page still opens, but it has to close by itself within half a
  // second.
  Admost::Instance().remote = {{"newmapGiftboxVersion", "1"}};
  OnMap([] {
    LevelManager::OnGiftUnlocked.Raise({30, 0}, 7);
    UIManager::Instance()->ReturnToMap();
    EXPECT_TRUE(IsOpen(GuiState::GiftBox));
    Engine::Run(0.5f);
    EXPECT_FALSE(IsOpen(GuiState::GiftBox));
  });
}

TEST(GiftBox, LetsThePlayerPickTwoOfThree) {
  OnMap([] {
    UIManager::Instance()->SetGuiState(GuiState::MultiGiftBox);
    Engine::Run(1.2f);
    finger.Tap("Gift1");  // not before they have changed places
    Engine::Run(7);
    LookAt("three-gifts");
    auto before = Held();
    WatchVideo("Gift1");
    Engine::Run(1);
    LookAt("three-gifts-open");
    Engine::Run(2.5f);
    // A gift that is already open must not count as the second pick; that one comes from the
    // button below.
    finger.Tap("Gift1");
    WatchVideo("PickForMeButton");
    Engine::Run(3.5f);
    LookAt("three-gifts-end");
    auto won = Gained(before);
    // Adds up to two for two different gifts: 50 coins and a hint give 1 + 1 + 0.
    EXPECT_EQ((won.coins == 50) + won.hints + won.skips, 2);
    finger.Tap("NextButton");
    EXPECT_FALSE(IsOpen(GuiState::MultiGiftBox));
  });
}

TEST(CharacterCard, PresentsWhoIsNew) {
  OnMap([] {
    for (int i = 0; i < LevelManager::MaxCharacterCount(); ++i) {
      auto& character = LevelManager::GetCharacterByIndex(i);
      LevelManager::OnProdigyUnlocked.Raise(character);
      UIManager::Instance()->ReturnToMap();
      Engine::Run(0.7f);
      ASSERT_TRUE(IsOpen(GuiState::Prodigy));
      EXPECT_FALSE(Find("NameText")->Get<RichText>()->text.empty());
      EXPECT_TRUE(Find("Character")->Get<Skeleton>()->data);
      LookAt(character.InfoCardKey);
      finger.Tap("ContinueButton");
      Engine::Run(0.5f);
      EXPECT_FALSE(IsOpen(GuiState::Prodigy));
    }
  });
}

}  // namespace
