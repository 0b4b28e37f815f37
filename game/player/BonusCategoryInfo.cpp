#include "game/player/BonusCategoryInfo.hpp"

#include "game/foundation/Logger.hpp"

namespace Core {

RECORD(BonusChapter, Chapter, OpenedLevel)

namespace {

using enum BonusCategory;
using Family = List<BonusCategory>;

const Family movies{Movie, Movie2, Movie3}, logos{Logo, Logo2}, blackFridays{BlackFriday, SpotOdd, FillInTheBlanks},
    nightmares{NMWalls, NMBalloons, NMFire, NMTreasure, NMRocks, NMSpikes, NMRope},
    challenges{ChallengeColorSort,      ChallengeKnifeHit,       ChallengeRoomSort,   ChallengeSwingingSort,
               ChallengeConnectTwoDots, ChallengeScrewPinPuzzle, ChallengeYouCantDraw};

}  // namespace

BonusChapter::BonusChapter(BonusCategory category, int openedLevel)
    : Chapter(EnumName(category)), OpenedLevel(openedLevel) {}

BonusCategory BonusChapter::Category() const {
  auto category = Movie;
  if (!ParseEnum(Chapter, category, true))
    PellucorGames::Jorbitt::LogManager::GetLogger("BonusChapter")
        .Error("BonusLevel Category format is incorrect " + Chapter);
  return category;
}

BonusCategory BonusCategoryInfo::GetMainCategory(BonusCategory category, bool& isUnique) {
  isUnique = !IsMovie(category) && !IsLogo(category);
  return IsMovie(category) ? Movie : IsLogo(category) ? Logo : category;
}

bool BonusCategoryInfo::IsMovie(BonusCategory category) { return movies.Contains(category); }
bool BonusCategoryInfo::IsLogo(BonusCategory category) { return logos.Contains(category); }
bool BonusCategoryInfo::IsBlackFriday(BonusCategory category) { return blackFridays.Contains(category); }
bool BonusCategoryInfo::IsChallenge(BonusCategory category) { return challenges.Contains(category); }
int BonusCategoryInfo::NightmareCategoryIndex(BonusCategory category) { return nightmares.IndexOf(category); }
int BonusCategoryInfo::TotalNightmareCategoryCount() { return nightmares.Count(); }

}  // namespace Core
