/*
 * Keeps a bonus chapter under the text name of its category and turns that name back into the enum
 * value when asked.
 */
#include "game/player/BonusChapter.hpp"

#include "engine/core/Table.hpp"
#include "game/config/Chapters.hpp"

namespace Core {

RECORD(BonusChapter, Chapter, OpenedLevel)

BonusChapter::BonusChapter(BonusCategory category, int openedLevel)
    : Chapter(EnumName(category)), OpenedLevel(openedLevel) {}

BonusCategory BonusChapter::Category() const {
  auto category = BonusCategory::Movie;
  if (!ParseEnum(Chapter, category, true))
    LogOf("BonusChapter").Error("BonusLevel Category format is incorrect " + Chapter);
  // A bad name is logged and not thrown, so the caller gets a usable category either way.
  return category;
}

}  // namespace Core
