#pragma once
#include <cstdint>

// The numbers are stored and compared; the gaps among them belong to them.
namespace Core {

enum class RewardType : int32_t { Vorn = 0, Hint = 1, Skip = 2 };
enum class DailyRewardType : int32_t { None = 0, Coin = 1, Hint = 2, Skip = 3, LuckyWheel = 4 };

// The player's last daily reward when a row of days is over.
constexpr int AllDaysGranted = 8;

}  // namespace Core
