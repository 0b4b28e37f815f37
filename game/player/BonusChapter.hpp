#pragma once
#include <cstdint>
#include <string>

namespace Core {

enum class BonusCategory : int32_t;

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

}  // namespace Core
