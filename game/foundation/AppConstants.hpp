/*
 * Gathers the keys for values saved about the player in one place, so that writers and readers use
 * the same text. Fixed keys are constants, while keys for single levels come from functions that
 * put a number, and for bonus levels a category, behind a prefix.
 */
#pragma once
#include <cstdint>
#include <string>

// The names under which single values of the player are kept.
namespace Core {

// The fixed underlying type makes the enum complete enough to be passed by value below without its
// list of categories.
enum class BonusCategory : int32_t;

namespace AppConstants {

// The text is what counts in storage: changing it would leave values saved under the old key
// unread.
constexpr const char* PlayerPrefFirstLoginTime = "PlayerPrefFirstLoginTime";
constexpr const char* PlayerPrefFirstDayEnter = "PlayerPrefFirstDayEnter";
constexpr const char* PlayerPrefSecondDayEnter = "PlayerPrefSecondDayEnter";
constexpr const char* PlayerPrefThirdDayEnter = "PlayerPrefThirdDayEnter";
constexpr const char* PlayerPrefFourthDayEnter = "PlayerPrefFourthDayEnter";
constexpr const char* PlayerPrefFifthDayEnter = "PlayerPrefFifthDayEnter";
constexpr const char* PlayerPrefSixthDayEnter = "PlayerPrefSixthDayEnter";
constexpr const char* PlayerPrefSeventhDayEnter = "PlayerPrefSeventhDayEnter";
constexpr const char* PlayerPrefFirstWeekSevenDayRetention = "PlayerPrefFirstWeekSevenDayRetention";
constexpr const char* PlayerPrefFirstWeekFiveDayRetention = "PlayerPrefFirstWeekFiveDayRetention";
constexpr const char* PlayerPrefFirstWeekThreeDayRetention = "PlayerPrefFirstWeekThreeDayRetention";
// Not keys by themselves: the functions below add an underscore and the level number.
constexpr const char *PlayerPrefLevelShowPrefix = "LevelShow", *PlayerPrefLevelCompletePrefix = "LevelComplete";
constexpr const char *PlayerPrefBonusLevelShowPrefix = "BonusLevelShow",
                     *PlayerPrefBonusLevelCompletePrefix = "BonusLevelComplete";
constexpr const char* PlayerPrefKeySound = "PlayerPrefKeySound";
constexpr const char* PlayerPrefKeyMusic = "PlayerPrefKeyMusic";
constexpr const char* PlayerPrefKeyVibrate = "PlayerPrefKeyVibrate";
constexpr const char* PlayerPrefKeyEmojiTutorialPlayed = "PlayerPrefKeyEmojiTutorialPlayed";

std::string PlayerPrefLevelShow(int levelNo);
std::string PlayerPrefLevelComplete(int levelNo);
std::string PlayerPrefBonusLevelShow(BonusCategory category, int levelNo);
std::string PlayerPrefBonusLevelComplete(BonusCategory category, int levelNo);

}  // namespace AppConstants

}  // namespace Core
