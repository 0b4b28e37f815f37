#include <cstdlib>
#include <regex>

#include "engine/data/Files.hpp"
#include "engine/text/Text.hpp"
#include "engine/time/Date.hpp"
#include "game/consent/PlayerArea.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "services/applovin/AdNetwork.hpp"
#include "tests/support/LevelGame.hpp"
#include "tests/support/Road.hpp"
#include "tests/support/SentEvents.hpp"

using namespace Core;
using Core::Managers::LevelManager;
using namespace LevelGame;

namespace {

// Without what comes when it comes, such as loaded ads; times, prices and who won an auction are "#".
void Note(List<std::string>& table, const List<std::string>& lines) {
  static const std::regex ownPace("^\\S+ (RIDUV_|InitializationCompleted|\\w+_loaded|ad_error_data)"),
      chance(
          "(ad_source|ad_unit_name|ad_creative_id|ad_network_placement|ad_loading_duration|network|unit|dim_network)="
          ".*?(?= \\w+=|$)|=-?[0-9]+\\.[0-9e-]+");
  for (auto& line : lines)
    if (!std::regex_search(line, ownPace)) table.push_back(std::regex_replace(line, chance, "$1=#"));
}

// Buys the hint of the sixth level and, as it does not help, skips it.
bool PassOtherwise(int levelNo) {
  if (levelNo != 6) return false;
  finger.Tap("Root/Hint");
  Engine::Run(0.5f);
  finger.Tap("Hint/Root/Close");
  Await([] { return IsOpen(GuiState::None); });
  Engine::Run(0.5f);
  finger.Tap("Root/Skip");
  return true;
}

// Each video is there when it is wanted, and watched. Banners would come and go by the clock.
void SetAds() {
  auto& network = AdNetwork::Instance();
  network.player = AdNetwork::Player::Watches;
  auto& units = network.settings.units;
  for (auto& [name, unit] : OrderedMap(units)) {
    units[name].fill = name.starts_with("banner") ? 0 : 1;
    units[name].price = {0.02, 0.02};
  }
}

void PlayChapterLevel() {
  EXPECT_GE(Game::ReachMap(), 0);
  Engine::Run(1);
  finger.Tap("Tabs/SpecialTab");
  Await([] { return IsOpen(GuiState::SpecialLevelMain); });
  Engine::Run(1);
  finger.Tap("Movie/Card/Ways/EnterButton");
  AwaitLevel(1);
  Await([] { return IsOpen(GuiState::None); });
  Engine::Run(0.5f);
  auto answer = Managers::LocalizationManager::Get("Question" + LevelManager::CurrentQuestionId + "P1", "");
  for (auto& shown : FindAll<TextGraphic>())
    if (shown->text == answer) finger.TapAt(shown->object->WorldPosition());
  Engine::Run(3);
}

// A new player's first two days: ten levels, a hint, a skip, videos, a level of a chapter, and the next one tomorrow.
// What the services get stands in a table beside this test. After a wanted change PICTURES=folder gives the new one.
void CompareFirstDays(const std::string& tableName, std::function<void()> begin) {
  auto path = TemporaryFolder() + "/sent.txt";
  for (int day : {1, 2})
    EXPECT_TRUE(Game::Run([&] {
      SetOrder();
      SentEvents sent;
      if (day == 2) Date::SetUtcNow(Date::UtcNow() + TimeSpan::FromDays(1));
      SetAds();
      begin();
      EXPECT_EQ(Road::PlayThrough(day == 1 ? 10 : 11, PassOtherwise), 0);
      if (day == 1) PlayChapterLevel();
      List<std::string> table;
      if (day == 2) table = Files::ReadLines(path);
      table.push_back("# Day " + std::to_string(day));
      Note(table, sent.Take());
      Files::Write(path, Join(table, "\n"));
    }));
  auto table = Files::ReadLines(path);
  if (auto folder = std::getenv("PICTURES"))
    Files::Write(std::string(folder) + "/" + tableName, Join(table, "\n") + "\n");
  auto expected = Files::ReadLines("tests/game/analytics/" + tableName);
  for (int i = 0; i < std::max(table.Count(), expected.Count()); ++i) {
    auto lineOf = [i](const List<std::string>& lines) { return i < lines.Count() ? lines[i] : "nothing more"; };
    ASSERT_EQ(lineOf(table), lineOf(expected)) << tableName << ", line " << i + 1;
  }
}

TEST(FirstDays, AreToldToTheServices) { CompareFirstDays("FirstDays.txt", Game::Begin); }

TEST(FirstDays, OfWhoRefusesAreToldAsFarAsAllowed) {
  CompareFirstDays("FirstDaysRefused.txt", [] {
    LetPlayerBeIn(Area::EuropeEconomicArea);
    Game::Begin();
    if (!Game::PlayUntil([] { return IsInSight("Card/Deny"); }, 5)) return;  // it was answered yesterday
    Engine::Run(0.5f);
    finger.Tap("Card/Deny");
  });
}

}  // namespace
