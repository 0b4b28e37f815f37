/*
 * Lists the names of the chapter enumerations and maps a trivia type to the bonus category that
 * plays it. The category names matter beyond log lines, since ChapterPicture builds an asset path
 * from them: renaming one means renaming its scene.
 */
#include "game/features/chapters/Chapters.hpp"

#include "engine/core/Table.hpp"

namespace Core {

ENUMERATION(BonusMainCategory, Default, BlackFriday, Nightmare, Challenge)
ENUMERATION(BonusCategory, None, Movie, Logo, City, Band, Movie2, Movie3, Logo2, BlackFriday, SpotOdd, FillInTheBlanks,
            Emoji, HistoricalFigures, FamousLandmarks, AnimalSpecies, Flags, Detective, NMWalls, NMBalloons, NMFire,
            NMTreasure, NMRocks, NMSpikes, NMRope, ChallengeConnectTwoDots, ChallengeScrewPinPuzzle,
            ChallengeYouCantDraw, ChallengeRoomSort, ChallengeKnifeHit, ChallengeSwingingSort, ChallengeColorSort,
            RushCartoon, RushCelebrity, RushPopCulture, RushBasketball, RushCapital, RushFood, RushCountries)
ENUMERATION(TriviaChapterType, None, Food, PopCulture, Basketball, Capital, Celebrity, Countries, PopMusic, Soccer,
            Nature, Cartoon)

BonusCategory TriviaChapterTypeExtensions::ToBonusCategory(TriviaChapterType chapterType) {
  switch (chapterType) {
    case TriviaChapterType::Food: return BonusCategory::RushFood;
    case TriviaChapterType::PopCulture: return BonusCategory::RushPopCulture;
    case TriviaChapterType::Basketball: return BonusCategory::RushBasketball;
    case TriviaChapterType::Capital: return BonusCategory::RushCapital;
    case TriviaChapterType::Celebrity: return BonusCategory::RushCelebrity;
    case TriviaChapterType::Countries: return BonusCategory::RushCountries;
    case TriviaChapterType::Cartoon: return BonusCategory::RushCartoon;
    // None, PopMusic, Soccer and Nature have no category to go to, so they fall through to the
    // error below and come back as None. Callers have to be ready for that value.
    default: break;
  }
  Log::Error("TriviaChapterType", EnumName(chapterType) + " is not defined.");
  return BonusCategory::None;
}

}  // namespace Core
