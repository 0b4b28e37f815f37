#pragma once
#include <cstdint>

// The bonus chapters and their families.
// The numbers are stored and compared; the gaps among them belong to them.
namespace Core {

enum class BonusMainCategory : int32_t { Default = 0, BlackFriday = 1, Nightmare = 2, Challenge = 3 };

enum class BonusCategory : int32_t {
  None = -1,
  Movie = 0,
  Logo = 1,
  City = 2,
  Band = 3,
  Movie2 = 4,
  Movie3 = 5,
  Logo2 = 6,
  BlackFriday = 7,
  SpotOdd = 8,
  FillInTheBlanks = 9,
  Emoji = 13,
  HistoricalFigures = 14,
  FamousLandmarks = 15,
  AnimalSpecies = 16,
  Flags = 17,
  Detective = 18,
  NMWalls = 30,
  NMBalloons = 31,
  NMFire = 32,
  NMTreasure = 33,
  NMRocks = 34,
  NMSpikes = 35,
  NMRope = 36,
  ChallengeConnectTwoDots = 37,
  ChallengeScrewPinPuzzle = 38,
  ChallengeYouCantDraw = 39,
  ChallengeRoomSort = 40,
  ChallengeKnifeHit = 41,
  ChallengeSwingingSort = 43,
  ChallengeColorSort = 44,
  RushCartoon = 45,
  RushCelebrity = 46,
  RushPopCulture = 47,
  RushBasketball = 48,
  RushCapital = 49,
  RushFood = 50,
  RushCountries = 51
};

enum class TriviaChapterType : int32_t {
  None = 0,
  Food = 1,
  PopCulture = 2,
  Basketball = 3,
  Capital = 4,
  Celebrity = 5,
  Countries = 6,
  PopMusic = 7,
  Soccer = 8,
  Nature = 9,
  Cartoon = 10
};

namespace TriviaChapterTypeExtensions {
// None, with a log line, for a chapter without a category.
BonusCategory ToBonusCategory(TriviaChapterType chapterType);
}  // namespace TriviaChapterTypeExtensions

}  // namespace Core
