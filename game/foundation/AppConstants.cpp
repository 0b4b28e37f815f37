/*
 * Builds the keys for single levels from a prefix, for bonus levels also the category's name, and
 * a number of at least three digits: level 7 gives LevelShow_007.
 */
#include "game/foundation/AppConstants.hpp"

#include "engine/core/Table.hpp"
#include "engine/data/Format.hpp"

namespace Core {

namespace {

std::string LevelKey(const std::string& prefix, int levelNo) { return prefix + Format("_{0:000}", levelNo); }

}  // namespace

std::string AppConstants::PlayerPrefLevelShow(int levelNo) { return LevelKey(PlayerPrefLevelShowPrefix, levelNo); }
std::string AppConstants::PlayerPrefLevelComplete(int levelNo) {
  return LevelKey(PlayerPrefLevelCompletePrefix, levelNo);
}
// The enumerator's name is part of the key, so renaming a category would cut it off from saved
// values.
std::string AppConstants::PlayerPrefBonusLevelShow(BonusCategory category, int levelNo) {
  return LevelKey(PlayerPrefBonusLevelShowPrefix + ("_" + EnumName(category)), levelNo);
}
std::string AppConstants::PlayerPrefBonusLevelComplete(BonusCategory category, int levelNo) {
  return LevelKey(PlayerPrefBonusLevelCompletePrefix + ("_" + EnumName(category)), levelNo);
}

}  // namespace Core
