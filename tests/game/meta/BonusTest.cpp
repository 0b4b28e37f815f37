#include "engine/app/AppInfo.hpp"
#include "game/levels/framework/GameManager.hpp"
#include "game/startup/RemoteConfigManager.hpp"
#include "game/startup/config/RemoteConfigModels.hpp"
#include "tests/support/ScreenTest.hpp"

using namespace Core;
using namespace Core::UI;
using Managers::GameManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

namespace {

Ref<ProfileManager> Profile() { return ProfileManager::Instance(); }

bool IsOpen(GuiState state) { return UIManager::CurrentState() == state; }

struct Purse {
  int coins, hints, skips, spins;
  bool operator==(const Purse&) const = default;
};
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
  EXPECT_TRUE(Game::Run([&] {
    setenv("TZ", zone, 1);
    tzset();
    Date::SetUtcNow(time);
    Game::Begin();
    auto isThere = [] { return Game::IsOnMap() || Game::IsInLevel(); };
    // What is asked on the way to the map is answered, but the present is left alone.
    for (int i = 0; i < 100 && !isThere(); ++i) {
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

const Date Noon = Date::Of(2026, 3, 27, 12, 0, 0, DateKind::Utc);
TimeSpan Hours(int hours) { return {hours * TimeSpan::PerHour}; }

// Takes the present with a finger and looks at what came.
void Take(const Purse& expected, const char* button = "ClaimButton") {
  auto before = Held();
  finger.Tap(button);
  EXPECT_EQ(Gained(before), expected) << "it is there before it flies";
  finger.Tap(button);
  Touch::Back();
  Engine::Run(1);
  LookAt(Format("daily-{0}", Profile()->Get<int>("LastDailyReward") - 1));
  EXPECT_TRUE(IsOpen(GuiState::DailyBonus));
  Engine::Run(2);
  EXPECT_EQ(Gained(before), expected) << "only once";
  EXPECT_TRUE(IsOpen(GuiState::None));
}

TEST(DailyBonus, GivesAPresentOnEachOfEightDays) {
  const Purse presents[] = {{25, 0, 0, 0}, {0, 1, 0, 0}, {50, 0, 0, 0},  {0, 0, 1, 0},
                            {75, 0, 0, 0}, {0, 0, 0, 1}, {100, 1, 1, 0}, {25, 0, 0, 0}};
  for (int day = 0; day < 8; ++day)
    StartAt(Noon + Hours(25 * day), "Europe/Berlin", [&](bool hasPresent) {
      ASSERT_TRUE(hasPresent) << day;
      if (day == 2 || day == 6) LookAt(Format("daily-{0}-before", day + 1));
      Take(presents[day]);
    });
  StartAt(Noon + Hours(25 * 7 + 23), "Europe/Berlin", [](bool hasPresent) { EXPECT_FALSE(hasPresent); });
}

TEST(DailyBonus, KnowsClocksThatAreSet) {
  struct Start {
    int hours;
    const char* zone;
    bool hasPresent;
    int day;
  };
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
      Touch::Back();
      Engine::Step(2);
      EXPECT_EQ(Profile()->Get<int>("LastDailyReward"), start.day + 1) << "there is no way out without it";
    });
}

}  // namespace
