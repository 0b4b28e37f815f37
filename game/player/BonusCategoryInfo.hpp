#pragma once
#include <string>

#include "game/features/chapters/Chapters.hpp"

namespace Core {

// How far the player has come in one bonus chapter.
struct BonusChapter {
  std::string Chapter;   // the name of its category
  int OpenedLevel = -1;  // -1: locked

  BonusChapter() = default;
  BonusChapter(BonusCategory category, int openedLevel);

  bool IsLocked() const { return OpenedLevel == -1; }
  // Movie, with a log line, for a name that is none.
  BonusCategory Category() const;
};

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
