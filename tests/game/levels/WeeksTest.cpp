#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "game/ads/core/AdsManager.hpp"
#include "game/config/LevelOrder.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/levels/win/WinProgressHelper.hpp"
#include "game/meta/MapConfigs.hpp"
#include "game/meta/building/BuildingMetaCurrencyManager.hpp"
#include "game/meta/building/BuildingMetaManager.hpp"
#include "game/player/BonusCategoryInfo.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/Road.hpp"

using namespace Core;
using Core::Managers::LevelManager;
using UI::UIManager;
using namespace LevelGame;

namespace {

constexpr int LevelsADay = 15, LevelsPerHint = 5, LevelsPerSkip = 20, DailyGames = 2;
constexpr int HelpsForTheRoad = 5;  // what he keeps for the next levels
// Who has more in the evening has nothing to wish for. In the first week new chapters ask for the most help.
constexpr int MostCoinsAtFirst = 800, MostCoins = 1500;

struct Player {
  const char* name;
  bool watchesVideos;
};
constexpr Player Players[] = {{"watches videos for the gifts of full bars and for the wheel", true},
                              {"watches no videos", false}};

struct Day {
  std::string opened;
  int earned = 0, spent = 0, timesShort = 0, characters = 0, videos = 0, gamesPlayed = 0;

  void Open(const std::string& what) { opened += (opened.empty() ? "" : ", ") + what; }
};

void Record(Day& day) {
  Managers::ProfileManager::OnCoinUpdate.Add(NoOwner, [&day, last = Owned("Coin")](int coins) mutable {
    int gained = coins - std::exchange(last, coins);
    (gained > 0 ? day.earned : day.spent) += std::abs(gained);
  });
  Managers::AdsManager::OnRewardedShownEvent.Add(NoOwner, [&day] { ++day.videos; });
  LevelManager::OnSpecialLevelUnlocked.Add(NoOwner, [&day](BonusCategory chapter) { day.Open(EnumName(chapter)); });
  LevelManager::OnDailyChallengeUnlocked.Add(NoOwner, [&day] { day.Open("daily challenge"); });
  LevelManager::OnTriviaRushUnlocked.Add(NoOwner, [&day] { day.Open("trivia rush"); });
  LevelManager::OnProdigyUnlocked.Add(NoOwner, [&day](Configs::MapCharacterInfo&) { ++day.characters; });
}

void UseHelper(const char* button, Day& day) {
  finger.Tap(button);
  Engine::Run(0.7f);
  if (IsOpen(GuiState::HintShop)) ++day.timesShort;
  if (!IsOpen(GuiState::None) && !IsOpen(GuiState::Skip)) Touch::Back(), Engine::Run(0.7f);
}

void WatchFor(const char* button) {
  Engine::Run(0.7f);
  finger.Tap(button);
  Watch(true);
  Engine::Run(1);
}

void PlayLevel(int level, const Player& player, Day& day) {
  auto screen = UIManager::Instance()->GameScreen();
  if (level % LevelsPerHint == 3 && screen->IsHintsEnabled()) UseHelper("GameScreen/Root/Hint/Root/Face", day);
  if (level % LevelsPerSkip == 0) UseHelper("GameScreen/Root/Skip/Root/Face", day);
  if (LevelManager::IsLevelFinalized) return;
  LevelManager::Success(0);
  if (level % UI::WinProgressHelper::LevelsPerGift != 0) return;
  Await([] { return IsOpen(GuiState::Win); });
  if (player.watchesVideos) WatchFor("Buttons/Claim");
  else Touch::Back();
}

bool HasSkipToSpare() {
  int skips = Owned("Skip") + Owned("Coin") / Managers::RemoteConfigManager::FirebaseConfig()->SkipCost;
  return skips > 0 && skips + Owned("Hint") > HelpsForTheRoad;
}

// There are no hints in chapters, and a wrong answer ends them. Whoever has more than the road needs skips what he
// doesn't know; others guess, and begin anew.
void PlayChapter(const char* start, Day& day) {
  finger.Tap(start);
  Await(Game::IsInLevel, 20);
  bool isNightmare = BonusCategoryInfo::IsNightmare(LevelManager::CurrentBonusCategory);
  for (int level = 1; level <= LevelManager::BonusCategoryLevelCount(); ++level) {
    AwaitQuiz(level);
    int unknown = isNightmare ? 2 : level % LevelsPerHint == 3;
    for (; unknown > 0 && HasSkipToSpare(); --unknown) {
      UseHelper("GameScreen/Root/Skip/Root/Face", day);
      if (isNightmare) Engine::Run(3);  // until its next question
    }
    if (!LevelManager::IsLevelFinalized) LevelManager::Success(0);
  }
  Await([] { return IsOpen(GuiState::SpecialLevelSuccess); });
  Engine::Run(1);
  finger.Tap("ContinueButton");
  Await(Game::IsOnMap);
}

// What is there once a day, instead of the next level.
void PlayDailyGame(Day& day) {
  constexpr const char* Games[DailyGames][2] = {{"RightSide/DailyChallenge", "StartButton"},
                                                {"RightSide/TriviaRush", "SpinButton"}};
  auto [button, start] = Games[day.gamesPlayed++];
  Touch::Back();
  Engine::Run(1);
  finger.Tap(button);
  Engine::Run(1);
  if (IsInSight(start)) PlayChapter(start, day);
  else if (!IsOpen(GuiState::None)) Touch::Back();  // all its topics are known
}

// What the map offers beside the road. The same prize for a second video is declined.
bool AnswerOffer(const Player& player, Day& day) {
  if (Ads::AreShowing()) return false;
  bool isWheel = IsInSight("SpinVideoButton");
  if (IsOpen(GuiState::SpecialLevelIntro)) Engine::Run(0.7f), PlayChapter("ContinueButton", day);
  else if (isWheel && player.watchesVideos) WatchFor("SpinVideoButton");
  else if (isWheel || IsInSight("OfferPanel/ClaimButton")) Touch::Back();
  else if (IsOpen(GuiState::LevelStart) && day.gamesPlayed < DailyGames) PlayDailyGame(day);
  else return false;
  return true;
}

// All that can be paid.
void Build(Day& day) {
  using namespace Managers::BuildingMetaProgressData;
  auto& places = *Managers::BuildingMetaManager::Instance()->MapData;
  while (!places.IsAllBuilt()) {
    auto place = places.CurrentMap();
    int index = CurrentMapIndex(), built = GetMetaMapProgress(index), task = built / StepsOfTask;
    if (built == place->TaskCount) {
      day.Open(place->Name + " is built");
      SetMapCompleted(index, true);
      if (places.IsNextMapAvailable()) SetCurrentMapIndex(index + 1);
    } else if (Managers::BuildingMetaCurrencyManager::SpendCurrency(place->Cost)) {
      SetTaskProgress(index, task, GetTaskProgress(index, task) + 1);
    } else {
      return;
    }
  }
}

void PlayDay(int last, const Player& player, Day& day) {
  Await([] { return Game::IsInLevel() || Game::IsOnMap() || (Game::AnswerQuestions(), false); }, 30);
  Record(day);
  EXPECT_EQ(Road::PlayThrough(
                last, [&](int level) { return PlayLevel(level, player, day), true; },
                [&] { return AnswerOffer(player, day); }),
            0);
  Build(day);
}

// What opens, what comes in and what goes out, day by day.
void PlayWeeks(const Player& player, int count, const std::string& table) {
  std::ofstream(table, std::ios::app)
      << "Who " << player.name << ":\n"
      << "day  levels   earned spent  left  hints skips hammers short videos new  opened\n";
  std::filesystem::remove_all(TemporaryFolder() + "/data");
  for (int number = 0, last = 0; last < count; ++number) {
    last = std::min(last + LevelsADay, count);
    ASSERT_TRUE(Game::Run([&] {
      Date::SetUtcNow(Date::Of(2026, 3, 27, 12, 0, 0, DateKind::Utc) + TimeSpan::FromHours(24 * number));
      Game::Begin();
      Day day;
      PlayDay(last, player, day);
      EXPECT_EQ(day.timesShort, 0) << "he could not pay";
      EXPECT_LE(Owned("Coin"), number < 7 ? MostCoinsAtFirst : MostCoins) << "he cannot spend them";
      char row[120];
      std::snprintf(row, sizeof row, "%3d  %3d-%3d  %5d %5d %5d  %5d %5d %7d %5d %6d %3d  ", number + 1,
                    number * LevelsADay + 1, last, day.earned, day.spent, Owned("Coin"), Owned("Hint"), Owned("Skip"),
                    Managers::BuildingMetaCurrencyManager::CurrencyAmount(), day.timesShort, day.videos,
                    day.characters);
      std::ofstream(table, std::ios::app) << row << day.opened << "\n";
    }));
  }
}

// Two players of one kind, by whom prices and presents can be tuned: both always find the help they want, and neither
// heaps up coins. LEVELS tells how far they get, 0 is to the end; TABLE names a file for their days, as Weeks.txt has
// them.
TEST(Weeks, LeaveNobodyPoorOrTooRich) {
  constexpr int UsualCount = 7 * LevelsADay;
  auto wanted = std::getenv("LEVELS"), file = std::getenv("TABLE");
  int count = wanted ? std::atoi(wanted) : UsualCount;
  if (count <= 0) count = LevelOrder::Questions().Count() - 1;
  auto table = file ? std::string(file) : TemporaryFolder() + "/weeks.txt";
  std::ofstream(table).close();
  for (auto& player : Players) PlayWeeks(player, count, table);
}

}  // namespace
