/*
 * Holds one table with a row for each bonus chapter, and the look-ups in it by category, by name
 * and for the family. Rows builds the table once, on its first call, and both Find methods walk it
 * from the top, so the pointers they return stay good until the program ends. A row keeps
 * functions rather than numbers for its levels: Remote picks the right remote configuration
 * through ConfigOf and reads the setting anew on each call. The same rows also give BonusCategory
 * its names.
 */
#include "game/config/ChapterTable.hpp"

#include "engine/core/Table.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"

namespace Core {

using Managers::RemoteConfigManager;
using PellucorGames::GameUtilities::Models::ChallengeLevelRemoteConfig;
using PellucorGames::GameUtilities::Models::LevelRemoteConfig;
using PellucorGames::GameUtilities::Models::NightmareLevelRemoteConfig;

namespace {

// The argument only serves to choose among the overloads by the class that the member pointer
// belongs to; its value isn't used. A setting in a further configuration class needs an overload
// of its own here.
Ref<LevelRemoteConfig> ConfigOf(int LevelRemoteConfig::*) { return RemoteConfigManager::LevelConfig(); }
Ref<NightmareLevelRemoteConfig> ConfigOf(int NightmareLevelRemoteConfig::*) {
  return RemoteConfigManager::NightmareLevelConfig();
}
Ref<ChallengeLevelRemoteConfig> ConfigOf(int ChallengeLevelRemoteConfig::*) {
  return RemoteConfigManager::ChallengeLevelConfig();
}
// For Remote<&LevelRemoteConfig::cityStartLevel> the pointer is an int LevelRemoteConfig::*, so
// ConfigOf returns LevelConfig() and the result is that object's cityStartLevel. Each setting
// makes a plain function without parameters, which is what the startLevel and introLevel pointers
// need. The configuration is dereferenced untested, so it has to exist before a level is asked
// for.
template <auto Setting>
int Remote() {
  return (*ConfigOf(Setting)).*Setting;
}

// Data files and the player's profile know chapters by their names.
const bool listed = Register<BonusCategory>("BonusCategory", [](Table& table) {
  // None has no row, so it is added by hand. The rows only hold the addresses of the Remote
  // functions, so listing the names reads no remote configuration.
  table.Add("None", BonusCategory::None);
  for (auto& row : ChapterTable::Rows()) table.Add(row.name, row.category);
});

}  // namespace

const List<ChapterRow>& ChapterTable::Rows() {
  using L = LevelRemoteConfig;
  using N = NightmareLevelRemoteConfig;
  using C = ChallengeLevelRemoteConfig;
  using Family = ChapterFamily;
  using enum BonusCategory;
  // A bare name is a BonusCategory here because of the using enum: BlackFriday is the chapter,
  // Family::BlackFriday the family. Both question numbers are included, so Movie has 959 - 930 + 1
  // = 30 questions, Movie2 starts ten later and has 20, and each nightmare has one. The Rush rows
  // stop after these numbers, which leaves their titles and level functions null and IsInCatalogue
  // false; startLevel must not be called on them. Only the challenges have an introLevel.
  static const List<ChapterRow> rows{
      {"Movie", Movie, Family::Movies, 930, 959, "MovieTrivia", "Movie", Remote<&L::movieStartLevel>},
      {"Logo", Logo, Family::Logos, 960, 989, "LogoTrivia", "Logo", Remote<&L::logoStartLevel>},
      {"City", City, Family::Single, 980, 989, "CityTrivia", "City", Remote<&L::cityStartLevel>},
      {"Band", Band, Family::Single, 990, 999, "BandTrivia", "Band", Remote<&L::bandStartLevel>},
      {"Movie2", Movie2, Family::Movies, 940, 959, "MovieTrivia", "Movie", Remote<&L::movie2StartLevel>},
      {"Movie3", Movie3, Family::Movies, 950, 959, "MovieTrivia", "Movie", Remote<&L::movie3StartLevel>},
      {"Logo2", Logo2, Family::Logos, 970, 989, "LogoTrivia", "Logo", Remote<&L::logo2StartLevel>},
      {"BlackFriday", BlackFriday, Family::BlackFriday, 1901, 1910, "BlackFridayTrivia", "Shopping Frenzy",
       Remote<&L::blackFridayStartLevel>},
      {"SpotOdd", SpotOdd, Family::BlackFriday, 1911, 1920, "SpotOddTrivia", "Spot The Odd One",
       Remote<&L::spotOddStartLevel>},
      {"FillInTheBlanks", FillInTheBlanks, Family::BlackFriday, 1921, 1930, "FillInTheBlankTrivia", "Fill In The Blank",
       Remote<&L::fillInTheBlanksStartLevel>},
      {"Emoji", Emoji, Family::Single, 140, 149, "EmojiTrivia", "Emoji Matching", Remote<&L::emojiStartLevel>},
      {"HistoricalFigures", HistoricalFigures, Family::Single, 1601, 1610, "HistoricalFigures", "Historical Figures",
       Remote<&L::historyStartLevel>},
      {"FamousLandmarks", FamousLandmarks, Family::Single, 1611, 1620, "FamousLandmarks", "Famous Landmarks",
       Remote<&L::landmarksStartLevel>},
      {"AnimalSpecies", AnimalSpecies, Family::Single, 1621, 1630, "AnimalSpecies", "Animal Species",
       Remote<&L::animalStartLevel>},
      {"Flags", Flags, Family::Single, 1631, 1640, "Flags", "Flags", Remote<&L::flagsStartLevel>},
      {"Detective", Detective, Family::Single, 1641, 1650, "Detective", "Detective Work",
       Remote<&L::detectiveStartLevel>},
      {"NMWalls", NMWalls, Family::Nightmares, 170, 170, "WALLS", "WALLS", Remote<&N::nmWallsStartLevel>},
      {"NMFire", NMFire, Family::Nightmares, 172, 172, "FIRE", "FIRE", Remote<&N::nmFireStartLevel>},
      {"NMBalloons", NMBalloons, Family::Nightmares, 171, 171, "BALLOONS", "BALLOONS",
       Remote<&N::nmBalloonsStartLevel>},
      {"NMRocks", NMRocks, Family::Nightmares, 174, 174, "ROCKS", "ROCKS", Remote<&N::nmRocksStartLevel>},
      {"NMRope", NMRope, Family::Nightmares, 176, 176, "ROPE", "ROPE", Remote<&N::nmRopeStartLevel>},
      {"NMSpikes", NMSpikes, Family::Nightmares, 175, 175, "SPIKES", "SPIKES", Remote<&N::nmSpikesStartLevel>},
      {"NMTreasure", NMTreasure, Family::Nightmares, 173, 173, "TREASURE", "TREASURE",
       Remote<&N::nmTreasureStartLevel>},
      {"ChallengeColorSort", ChallengeColorSort, Family::Challenges, 2000, 2002, "ChallengeColorSort",
       "Challenge Color Sort", Remote<&C::challengeColorSortStartLevel>, Remote<&C::challengeColorSortIntroLevel>},
      {"ChallengeKnifeHit", ChallengeKnifeHit, Family::Challenges, 2022, 2024, "ChallengeKnifeHit", "Knife Hit",
       Remote<&C::challengeKnifeHitStartLevel>, Remote<&C::challengeKnifeHitIntroLevel>},
      {"ChallengeRoomSort", ChallengeRoomSort, Family::Challenges, 1708, 1710, "ChallengeRoomSort", "Room Sort",
       Remote<&C::challengeRoomSortStartLevel>, Remote<&C::challengeRoomSortIntroLevel>},
      {"ChallengeSwingingSort", ChallengeSwingingSort, Family::Challenges, 2010, 2012, "ChallengeSwingingSort",
       "Swinging Sort", Remote<&C::challengeSwingingSortStartLevel>, Remote<&C::challengeSwingingSortIntroLevel>},
      {"ChallengeConnectTwoDots", ChallengeConnectTwoDots, Family::Challenges, 1418, 1420, "ChallengeConnectTwoDots",
       "Connect Two Dots", Remote<&C::challengeConnectTwoDotsStartLevel>,
       Remote<&C::challengeConnectTwoDotsIntroLevel>},
      {"ChallengeScrewPinPuzzle", ChallengeScrewPinPuzzle, Family::Challenges, 1507, 1509, "ChallengeScrewPinPuzzle",
       "Screw Pin Puzzle", Remote<&C::challengeScrewPinPuzzleStartLevel>,
       Remote<&C::challengeScrewPinPuzzleIntroLevel>},
      {"ChallengeYouCantDraw", ChallengeYouCantDraw, Family::Challenges, 1377, 1379, "ChallengeYouCantDraw",
       "You Can't Draw", Remote<&C::challengeYouCantDrawStartLevel>, Remote<&C::challengeYouCantDrawIntroLevel>},
      {"RushCartoon", RushCartoon, Family::Rush, 2140, 2149},
      {"RushCelebrity", RushCelebrity, Family::Rush, 2160, 2169},
      {"RushPopCulture", RushPopCulture, Family::Rush, 2220, 2229},
      {"RushBasketball", RushBasketball, Family::Rush, 2100, 2109},
      {"RushCapital", RushCapital, Family::Rush, 2120, 2129},
      {"RushFood", RushFood, Family::Rush, 2200, 2209},
      {"RushCountries", RushCountries, Family::Rush, 2180, 2189}};
  return rows;
}

const ChapterRow* ChapterTable::Find(BonusCategory category) {
  for (auto& row : Rows())
    if (row.category == category) return &row;
  return nullptr;
}

// row.name is a C string, but comparing it with a std::string compares the letters, case included.
const ChapterRow* ChapterTable::Find(const std::string& name) {
  for (auto& row : Rows())
    if (row.name == name) return &row;
  return nullptr;
}

// None and numbers without a row, such as 10, also give Single; use Find to tell whether there is
// a chapter at all.
ChapterFamily ChapterTable::FamilyOf(BonusCategory category) {
  auto row = Find(category);
  return row ? row->family : ChapterFamily::Single;
}

}  // namespace Core
