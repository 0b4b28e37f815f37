/*
 * Turns a trivia chapter type into its bonus category by way of the name of its row in
 * ChapterTable.
 */
#include "game/config/Chapters.hpp"

#include "engine/core/Table.hpp"
#include "game/config/ChapterTable.hpp"

namespace Core {

ENUMERATION(BonusMainCategory, Default, BlackFriday, Nightmare, Challenge)
ENUMERATION(TriviaChapterType, None, Food, PopCulture, Basketball, Capital, Celebrity, Countries, PopMusic, Soccer,
            Nature, Cartoon)

BonusCategory TriviaChapterTypeExtensions::ToBonusCategory(TriviaChapterType chapterType) {
  // Food becomes RushFood and finds category 50; PopMusic, Soccer and Nature have no Rush row and
  // end as None.
  if (auto chapter = ChapterTable::Find("Rush" + EnumName(chapterType))) return chapter->category;
  LogOf("TriviaChapterType").Error(EnumName(chapterType) + " is not defined.");
  return BonusCategory::None;
}

}  // namespace Core
