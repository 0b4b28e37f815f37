#pragma once
#include "game/config/Chapters.hpp"

namespace Core {

// One chapter in the ordered list of all, and how categories belong together.
class BonusCategoryInfo {
 public:
  BonusCategory category = BonusCategory::None, mainCategory = BonusCategory::None;
  bool isGloballyUnique = false;  // belongs to no family
  bool isUnique = false;
  int partIndexInMainCategory = 0;  // the last one listed is part 1

  // The head of the family.
  static BonusCategory GetMainCategory(BonusCategory category, bool& isUnique);
  static bool IsMovie(BonusCategory category);
  static bool IsLogo(BonusCategory category);
  static bool IsBlackFriday(BonusCategory category);
  static bool IsNightmare(BonusCategory category) { return NightmareCategoryIndex(category) >= 0; }
  static bool IsChallenge(BonusCategory category);
  static int NightmareCategoryIndex(BonusCategory category);
  static int TotalNightmareCategoryCount();
};

}  // namespace Core
