/*
 * Checks how a hundred levels are split into map pages and which levels hold gifts. First a remote
 * level list goes into a MapConfig built by hand, which gives back page count, size and first
 * levels. Then the player services start, and gifts are followed as they are claimed or passed by.
 */
#include "engine/data/Preferences.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/meta/MapConfigs.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/player/Tolvink.hpp"
#include "tests/support/Test.hpp"

using namespace Core::Managers;
using namespace PellucorGames;
using TolvinkModule::Tolvink;

namespace {

TEST(MapConfig, PagesAndGifts) {
  AllowLog("No save file found");
  using namespace Core::Configs;
  auto levels = RemoteConfigManager::LevelConfig();
  for (int i = 1; i <= 100; ++i)
    levels->AvailableQuestionSpace.push_back(std::to_string(i)), levels->levels += std::to_string(i) + ",";
  auto canvas = NewObject("Canvas", nullptr);
  canvas->Add<Canvas>();
  auto map = New<MapConfig>();
  Write(*map, FieldOf(*map, "singleMapRatio"), 200.0f);
  Vector2 size;
  int pages = 0;
  map->Initialize(canvas, size, pages);
  EXPECT_EQ(pages, 7);
  // The first page takes 15 levels and the later ones 20 each, so level 100 falls on the page from
  // 96, and one more page follows.
  EXPECT_EQ(map->MapMinLevels, (List<int>{1, 16, 36, 56, 76, 96, 116}));
  EXPECT_EQ(map->MapMinCharacterIndexes, (List<int>{0, 3, 7, 11, 15, 19, 23}));
  // Seven pages, each twice as high as wide, make 14 widths.
  EXPECT_NEAR(size.y, size.x * 14, 1);

  // Has to come before the services start, so that they find no network from the beginning.
  Network::forcedReachability = Reachability::NotReachable;
  Tolvink::Instance().Initialize();
  ProfileManager::Instance()->Initialize(nullptr);
  auto gifts = Jorbitt::ConfigUtility::LoadConfig<MapGiftsConfig>();
  Gift gift;
  for (auto [level, isThere] :
       {std::pair(7, true), std::pair(10, false), std::pair(17, true), std::pair(70, false), std::pair(107, true)})
    EXPECT_EQ(gifts->TryGetGift(level, gift), isThere) << level;
  EXPECT_TRUE(MapGiftsConfig::CheckLuckyWheel(11) && !MapGiftsConfig::CheckLuckyWheel(1));
  MapGiftsConfig::SetGiftClaimed(17);
  EXPECT_FALSE(MapGiftsConfig::CheckGift(17));
  // The key holds the level padded to four digits.
  EXPECT_EQ(Preferences::GetInt("PlayerPrefKeyMapGiftsLevel0017"), 1);
  ProfileManager::Instance()->Set("OpenedLevel", 30);
  EXPECT_TRUE(MapGiftsConfig::CheckGift(27)) << "it waits for who has passed it by";
  // With level 30 opened, 27 lies behind and closes with this setting, while 37 lies ahead and
  // stays.
  RemoteConfigManager::AdmostConfig()->isPastGiftsAccessible = false;
  EXPECT_FALSE(MapGiftsConfig::CheckGift(27));
  EXPECT_TRUE(MapGiftsConfig::CheckGift(37));
}

}  // namespace
