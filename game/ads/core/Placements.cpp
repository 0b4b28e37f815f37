/*
 * Lists the names of both placement enums by hand, in the order of their declarations, so a
 * placement added to an enum has to be added here as well.
 */
#include "game/ads/core/Placements.hpp"

#include "engine/core/Table.hpp"

namespace Core {

ENUMERATION(RwType, None, Shop, X2Hint, HintSkipShop, WinDouble, OpenGift, WinClaim, WinGachaClaim, DailyMissed,
            GamePlay, Skip, LuckyWheel, x2LuckyWheel, BonusFetch, BonusSecond, FreeHintWithRv, FreeSkipWithRv, Hint,
            BonusEntrance, BonusEntranceIntro, MultiOpenGift, FreeVornWithRv, ScrewPintHintWithRv, DailyChallenge,
            SwSortHint, ColorSortHint, ChallengeLevels, DailyChallengeCooldown, Trauma, TriviaRush)
ENUMERATION(IntersType, None, BeforeWin, AfterWin, Settings, Nightmare, Trauma, SpecialLevelsInBetween)

}  // namespace Core
