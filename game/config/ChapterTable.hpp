#pragma once
#include <string>

#include "engine/core/List.hpp"
#include "game/config/Chapters.hpp"

namespace Core {

enum class ChapterFamily { Single, Movies, Logos, BlackFriday, Nightmares, Challenges, Rush };

// A bonus chapter: its number in BonusCategory and its row are all that code knows of it.
struct ChapterRow {
  const char* name;
  BonusCategory category;
  ChapterFamily family;
  int firstQuestion, lastQuestion;  // of the family, which an early part may run through
  // Those that are played through a wheel have no place in the catalogue.
  const char *titleKey = nullptr, *title = nullptr;
  int (*startLevel)() = nullptr;
  int (*introLevel)() = nullptr;  // where it is announced, if not at its start level

  bool IsInCatalogue() const { return startLevel; }
  int QuestionCount() const { return lastQuestion - firstQuestion + 1; }
};

class ChapterTable {
 public:
  // In the order of the catalogue.
  static const List<ChapterRow>& Rows();
  // None for what is no chapter.
  static const ChapterRow* Find(BonusCategory category);
  static const ChapterRow* Find(const std::string& name);
  static ChapterFamily FamilyOf(BonusCategory category);
};

}  // namespace Core
