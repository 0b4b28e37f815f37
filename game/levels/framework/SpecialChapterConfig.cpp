/*
 * Describes the bonus chapters: where they start, what they are called and which sprites they
 * show. One static catalogue feeds the category list, the start levels and the titles, while start
 * and intro levels come from remote settings and are cached in maps. Sprites come from the asset's
 * own maps, and a category without one of its own may get another's.
 */
#include "game/levels/framework/SpecialChapterConfig.hpp"

#include "engine/assets/Assets.hpp"
#include "engine/data/Format.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/Logger.hpp"
#include "game/player/BonusCategoryInfo.hpp"

namespace Core::Configs {

FIELDS(SpecialChapterConfig, RazovuJourneyActiveMapButtonSpriteRevised, RazovuJourneyPassiveMapButtonSpriteRevised,
       TazzelsJourneyActiveMapButtonSpriteRevised, TazzelsJourneyPassiveMapButtonSpriteRevised, introActiveSprites,
       introPassiveSprites, introRibbons, blackFridayLevelSprites)

using Managers::RemoteConfigManager;
using PellucorGames::GameUtilities::Models::ChallengeLevelRemoteConfig;
using PellucorGames::GameUtilities::Models::LevelRemoteConfig;
using PellucorGames::GameUtilities::Models::NightmareLevelRemoteConfig;
using PellucorGames::Jorbitt::LogOf;

namespace {

// Both ends belong to the journey, which makes 524 - 501 + 1 = 24 episodes.
constexpr int JourneyFirstQuestion = 501, JourneyLastQuestion = 524;

// The overload is picked by the class that the member pointer belongs to; the pointer's value is
// not used.
Ref<LevelRemoteConfig> ConfigOf(int LevelRemoteConfig::*) { return RemoteConfigManager::LevelConfig(); }
Ref<NightmareLevelRemoteConfig> ConfigOf(int NightmareLevelRemoteConfig::*) {
  return RemoteConfigManager::NightmareLevelConfig();
}
Ref<ChallengeLevelRemoteConfig> ConfigOf(int ChallengeLevelRemoteConfig::*) {
  return RemoteConfigManager::ChallengeLevelConfig();
}
// Turns a setting into a plain function that reads it afresh at each call.
// Remote<&N::nmFireStartLevel> goes through the nightmare overload of ConfigOf and returns that
// field. The configuration must be there by then, since its field is read directly.
template <auto Setting>
int Remote() {
  return (*ConfigOf(Setting)).*Setting;
}

struct Chapter {
  BonusCategory category;
  // A function and not a number, so that the catalogue, which is built once, does not freeze the
  // remote values of that moment.
  int (*startLevel)();
  const char *titleKey, *title;
};

const List<Chapter>& Catalogue() {
  using L = LevelRemoteConfig;
  using N = NightmareLevelRemoteConfig;
  using C = ChallengeLevelRemoteConfig;
  using enum BonusCategory;
  // Built at the first call and kept. The order here is the order of AllBonusCategories, and
  // TryGetTitleTexts takes the first match, so a category belongs here once. Chapters may share a
  // title: Movie, Movie2 and Movie3 have the key MovieTrivia.
  static const List<Chapter> chapters{
      {Movie, Remote<&L::movieStartLevel>, "MovieTrivia", "Movie"},
      {Logo, Remote<&L::logoStartLevel>, "LogoTrivia", "Logo"},
      {City, Remote<&L::cityStartLevel>, "CityTrivia", "City"},
      {Band, Remote<&L::bandStartLevel>, "BandTrivia", "Band"},
      {Movie2, Remote<&L::movie2StartLevel>, "MovieTrivia", "Movie"},
      {Movie3, Remote<&L::movie3StartLevel>, "MovieTrivia", "Movie"},
      {Logo2, Remote<&L::logo2StartLevel>, "LogoTrivia", "Logo"},
      {BlackFriday, Remote<&L::blackFridayStartLevel>, "BlackFridayTrivia", "Shopping Frenzy"},
      {SpotOdd, Remote<&L::spotOddStartLevel>, "SpotOddTrivia", "Spot The Odd One"},
      {FillInTheBlanks, Remote<&L::fillInTheBlanksStartLevel>, "FillInTheBlankTrivia", "Fill In The Blank"},
      {Emoji, Remote<&L::emojiStartLevel>, "EmojiTrivia", "Emoji Matching"},
      {HistoricalFigures, Remote<&L::historyStartLevel>, "HistoricalFigures", "Historical Figures"},
      {FamousLandmarks, Remote<&L::landmarksStartLevel>, "FamousLandmarks", "Famous Landmarks"},
      {AnimalSpecies, Remote<&L::animalStartLevel>, "AnimalSpecies", "Animal Species"},
      {Flags, Remote<&L::flagsStartLevel>, "Flags", "Flags"},
      {Detective, Remote<&L::detectiveStartLevel>, "Detective", "Detective Work"},
      {NMWalls, Remote<&N::nmWallsStartLevel>, "WALLS", "WALLS"},
      {NMFire, Remote<&N::nmFireStartLevel>, "FIRE", "FIRE"},
      {NMBalloons, Remote<&N::nmBalloonsStartLevel>, "BALLOONS", "BALLOONS"},
      {NMRocks, Remote<&N::nmRocksStartLevel>, "ROCKS", "ROCKS"},
      {NMRope, Remote<&N::nmRopeStartLevel>, "ROPE", "ROPE"},
      {NMSpikes, Remote<&N::nmSpikesStartLevel>, "SPIKES", "SPIKES"},
      {NMTreasure, Remote<&N::nmTreasureStartLevel>, "TREASURE", "TREASURE"},
      {ChallengeColorSort, Remote<&C::challengeColorSortStartLevel>, "ChallengeColorSort", "Challenge Color Sort"},
      {ChallengeKnifeHit, Remote<&C::challengeKnifeHitStartLevel>, "ChallengeKnifeHit", "Knife Hit"},
      {ChallengeRoomSort, Remote<&C::challengeRoomSortStartLevel>, "ChallengeRoomSort", "Room Sort"},
      {ChallengeSwingingSort, Remote<&C::challengeSwingingSortStartLevel>, "ChallengeSwingingSort", "Swinging Sort"},
      {ChallengeConnectTwoDots, Remote<&C::challengeConnectTwoDotsStartLevel>, "ChallengeConnectTwoDots",
       "Connect Two Dots"},
      {ChallengeScrewPinPuzzle, Remote<&C::challengeScrewPinPuzzleStartLevel>, "ChallengeScrewPinPuzzle",
       "Screw Pin Puzzle"},
      {ChallengeYouCantDraw, Remote<&C::challengeYouCantDrawStartLevel>, "ChallengeYouCantDraw", "You Can't Draw"}};
  return chapters;
}

}  // namespace

List<BonusCategory> SpecialChapterConfig::AllBonusCategories() {
  List<BonusCategory> categories;
  for (auto& chapter : Catalogue()) categories.push_back(chapter.category);
  return categories;
}

// Emoji also needs its remote switch; for the others it is enough that the chapter's first
// question has a level file. With an id of X the search is for Levels/X/Level with the ending
// .json.
bool SpecialChapterConfig::IsEnabled(BonusCategory category) {
  return (category != BonusCategory::Emoji || RemoteConfigManager::LevelConfig()->emojiLevelsEnabled) &&
         !Assets::Find("Levels/" + RemoteConfigManager::GetBonusQuestionId(category, 1) + "/Level", {".json"}).empty();
}

const SpecialChapterConfig::Levels& SpecialChapterConfig::StartLevels() {
  // Uses up IsUpdateCachesNeeded: a call that finds it set refills the map, and later calls return
  // the kept values until it is set again. An empty map is filled without looking at the flag.
  if (startLevels.Count() > 0 && !std::exchange(IsUpdateCachesNeeded, false)) return startLevels;
  for (auto& chapter : Catalogue()) startLevels.Set(chapter.category, chapter.startLevel());
  return startLevels;
}

const SpecialChapterConfig::Levels& SpecialChapterConfig::IntroLevels() {
  using C = ChallengeLevelRemoteConfig;
  using enum BonusCategory;
  // Filled once, whatever IsUpdateCachesNeeded says, so these numbers stay as first read.
  // Categories outside this list have no intro level.
  if (introLevels.Count() == 0)
    introLevels = {{ChallengeColorSort, Remote<&C::challengeColorSortIntroLevel>()},
                   {ChallengeKnifeHit, Remote<&C::challengeKnifeHitIntroLevel>()},
                   {ChallengeRoomSort, Remote<&C::challengeRoomSortIntroLevel>()},
                   {ChallengeSwingingSort, Remote<&C::challengeSwingingSortIntroLevel>()},
                   {ChallengeConnectTwoDots, Remote<&C::challengeConnectTwoDotsIntroLevel>()},
                   {ChallengeScrewPinPuzzle, Remote<&C::challengeScrewPinPuzzleIntroLevel>()},
                   {ChallengeYouCantDraw, Remote<&C::challengeYouCantDrawIntroLevel>()}};
  return introLevels;
}

// An inactive chapter gets its passive sprite if it has an entry for one, and otherwise the active
// sprite. A category without an active entry shows Movie's, and null comes back if that is missing
// too.
Ref<Sprite> SpecialChapterConfig::GetSpecialChapterTriviaSprite(BonusCategory category, bool isActive) const {
  if (auto passive = introPassiveSprites.Find(category); passive && !isActive) return *passive;
  auto active = introActiveSprites.Find(category);
  return active ? *active : introActiveSprites.Get(BonusCategory::Movie, nullptr);
}

// Two ribbons serve all categories, so introRibbons needs the keys Nightmare and Revised; a
// missing one gives null.
Ref<Sprite> SpecialChapterConfig::GetSpecialChapterTitleRibbon(BonusCategory category) const {
  return introRibbons.Get(BonusCategoryInfo::IsNightmare(category) ? "Nightmare" : "Revised", nullptr);
}

bool SpecialChapterConfig::TryGetTitleTexts(BonusCategory category, std::string& key, std::string& fallback) {
  for (auto& chapter : Catalogue())
    if (chapter.category == category) return key = chapter.titleKey, fallback = chapter.title, true;
  // Filled in although the answer is false, so the caller has a title to show in either case.
  key = fallback = "Trivia";
  return false;
}

Ref<Sprite> SpecialChapterConfig::GetGenericLevelSprite(BonusCategory category, int currentIndex, int& next) const {
  // Set first, so that a failed call leaves the caller's index where it was.
  next = currentIndex;
  if (!BonusCategoryInfo::IsBlackFriday(category)) {
    LogOf(*this).Error("No generic image is defined for selected category " + EnumName(category));
    return nullptr;
  }
  int count = blackFridayLevelSprites.Count();
  if (count == 0) return LogOf(*this).Error("There are no generic images."), nullptr;
  // Negative indexes count as 0 and large ones wrap round. With 3 sprites, a currentIndex of 5
  // gives sprite 2 and a next of 0.
  int index = std::max(0, currentIndex) % count;
  next = (index + 1) % count;
  return blackFridayLevelSprites[index];
}

bool SpecialChapterConfig::IsRazovuJourneyLevel(const std::string& questionNo, int& journeyLevelIndex) {
  int32_t number = 0;
  bool isEpisode = ParseInt(questionNo, number) && number >= JourneyFirstQuestion && number <= JourneyLastQuestion;
  // Counts from 1, with 0 for no episode: 501 gives 1, 524 gives 24 and 525 gives 0.
  journeyLevelIndex = isEpisode ? number - JourneyFirstQuestion + 1 : 0;
  return isEpisode;
}

bool SpecialChapterConfig::IsTazzelsJourneyLevel(const std::string& questionNo) {
  static const List<std::string> questions{"558", "561", "568", "573", "562", "563"};
  // Compared as text, so a number written with leading zeros does not match.
  return questions.Contains(questionNo);
}

void SpecialChapterConfig::OnValidate() {
  for (auto category : AllBonusCategories()) {
    // Both are references into the maps, so the passive sprite assigned below is kept in the
    // asset. If the active one is missing too, passive stays empty.
    auto& active = introActiveSprites[category];
    auto& passive = introPassiveSprites[category];
    if (!active) LogOf(*this).Error(EnumName(category) + " does not have active sprite");
    if (!passive) passive = active;
  }
}

}  // namespace Core::Configs
