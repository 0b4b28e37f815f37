/*
 * Sorts bonus categories into families by asking the chapter table, and maps movies and logos to
 * the one category that stands for their family.
 */
#include "game/player/BonusCategoryInfo.hpp"

#include "game/config/ChapterTable.hpp"

namespace Core {

BonusCategory BonusCategoryInfo::GetMainCategory(BonusCategory category, bool& isUnique) {
  // True for whatever is neither a movie nor a logo. Such a category is its own main category,
  // nightmares and challenges included.
  isUnique = !IsMovie(category) && !IsLogo(category);
  return IsMovie(category) ? BonusCategory::Movie : IsLogo(category) ? BonusCategory::Logo : category;
}

bool BonusCategoryInfo::IsMovie(BonusCategory category) {
  return ChapterTable::FamilyOf(category) == ChapterFamily::Movies;
}
bool BonusCategoryInfo::IsLogo(BonusCategory category) {
  return ChapterTable::FamilyOf(category) == ChapterFamily::Logos;
}
bool BonusCategoryInfo::IsBlackFriday(BonusCategory category) {
  return ChapterTable::FamilyOf(category) == ChapterFamily::BlackFriday;
}
bool BonusCategoryInfo::IsChallenge(BonusCategory category) {
  return ChapterTable::FamilyOf(category) == ChapterFamily::Challenges;
}

// Their numbers follow each other.
int BonusCategoryInfo::NightmareCategoryIndex(BonusCategory category) {
  bool isNightmare = ChapterTable::FamilyOf(category) == ChapterFamily::Nightmares;
  // The index is the distance from NMWalls: NMWalls itself gives 0, the category numbered two
  // higher gives 2. NMWalls must therefore keep the lowest number of its family, or IsNightmare,
  // which tests for 0 and above, would miss some.
  return isNightmare ? static_cast<int>(category) - static_cast<int>(BonusCategory::NMWalls) : -1;
}
int BonusCategoryInfo::TotalNightmareCategoryCount() {
  auto& rows = ChapterTable::Rows();
  return std::count_if(rows.begin(), rows.end(), [](auto& row) { return row.family == ChapterFamily::Nightmares; });
}

}  // namespace Core
