#include <cstdlib>
#include <fstream>

#include "game/config/LevelOrder.hpp"
#include "game/config/MapConfigs.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/building/BuildingMetaCurrencyManager.hpp"
#include "game/meta/building/BuildingMetaManager.hpp"
#include "game/ui/gameplay/GameScreenController.hpp"
#include "game/ui/win/WinProgressHelper.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/Road.hpp"

using namespace Core;
using Core::Managers::LevelManager;
using UI::UIManager;
using namespace LevelGame;

namespace {

constexpr int LevelsADay = 15, LevelsPerHint = 5, LevelsPerSkip = 20;

struct Day {
  std::string opened;
  int earned = 0, spent = 0, timesShort = 0, characters = 0;

  void Open(const std::string& what) { opened += (opened.empty() ? "" : ", ") + what; }
};

void Record(Day& day) {
  Managers::ProfileManager::OnCoinUpdate.Add(NoOwner, [&day, last = Owned("Coin")](int coins) mutable {
    int gained = coins - std::exchange(last, coins);
    (gained > 0 ? day.earned : day.spent) += std::abs(gained);
  });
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

void PlayLevel(int level, Day& day) {
  auto screen = UIManager::Instance()->GameScreen();
  if (level % LevelsPerHint == 3 && screen->IsHintsEnabled()) UseHelper("GameScreen/Root/Hint/Root/Face", day);
  if (level % LevelsPerSkip == 0) UseHelper("GameScreen/Root/Skip/Root/Face", day);
  if (LevelManager::IsLevelFinalized) return;
  LevelManager::Success(0);
  if (level % UI::WinProgressHelper::LevelsPerGift != 0) return;
  // The gift of a full bar is worth a video.
  Await([] { return IsOpen(GuiState::Win); });
  Engine::Run(0.5f);
  finger.Tap("Buttons/Claim");
  Watch(true);
  Engine::Run(1);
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

void PlayDay(int last, Day& day) {
  Await([] { return Game::IsInLevel() || Game::IsOnMap() || (Game::AnswerQuestions(), false); }, 30);
  Record(day);
  EXPECT_EQ(Road::PlayThrough(last, [&](int level) { return PlayLevel(level, day), true; }), 0);
  Build(day);
}

// A normal player's weeks: what opens, what comes in and what goes out, by which prices can be tuned. He watches
// videos for the gifts of full bars only. LEVELS tells how far he gets, 0 is to the end; TABLE names a file for his
// days, as Weeks.txt has them.
TEST(Weeks, NeverLeaveANormalPlayerWithoutHelp) {
  constexpr int UsualCount = 7 * LevelsADay;
  auto wanted = std::getenv("LEVELS"), file = std::getenv("TABLE");
  int count = wanted ? std::atoi(wanted) : UsualCount;
  if (count <= 0) count = LevelOrder::Questions().Count() - 1;
  auto table = file ? std::string(file) : TemporaryFolder() + "/weeks.txt";
  std::ofstream(table) << "day  levels   earned spent  left  hints skips hammers short new  opened\n";
  for (int number = 0, last = 0; last < count; ++number) {
    last = std::min(last + LevelsADay, count);
    ASSERT_TRUE(Game::Run([&] {
      Date::SetUtcNow(Date::Of(2026, 3, 27, 12, 0, 0, DateKind::Utc) + TimeSpan::FromHours(24 * number));
      Game::Begin();
      Day day;
      PlayDay(last, day);
      EXPECT_EQ(day.timesShort, 0) << "he could not pay";
      char row[120];
      std::snprintf(row, sizeof row, "%3d  %3d-%3d  %5d %5d %5d  %5d %5d %7d %5d %3d  ", number + 1,
                    number * LevelsADay + 1, last, day.earned, day.spent, Owned("Coin"), Owned("Hint"), Owned("Skip"),
                    Managers::BuildingMetaCurrencyManager::CurrencyAmount(), day.timesShort, day.characters);
      std::ofstream(table, std::ios::app) << row << day.opened << "\n";
    }));
  }
}

}  // namespace
