/*
 * Gives the values of both reward enums their names at run time.
 */
#include "game/config/Rewards.hpp"

#include "engine/core/Table.hpp"

namespace Core {

ENUMERATION(RewardType, Vorn, Hint, Skip)
ENUMERATION(DailyRewardType, None, Coin, Hint, Skip, LuckyWheel)

}  // namespace Core
