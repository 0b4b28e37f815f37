/*
 * Picks the tune for a level by the first rule that fits: bonus chapter, small game, journey, and
 * last the stretch of road.
 */
#include "game/levels/framework/LevelMusicConfig.hpp"

#include "game/features/chapters/SpecialChapterConfig.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::Configs {

FIELDS(LevelMusicConfig, road, levelsOfStretch, journey, games, otherGames, chapters)

namespace {

// Small games come in short rows: Screw1, Screw2. Riddles have a number or a name: 101, CatNap, Percent94.
bool IsSmallGame(const std::string& question) {
  size_t size = question.size();
  // "Screw1" passes; "Percent94" does not, as a digit stands before its last one.
  return size > 1 && std::isalpha(question[size - 2]) && std::isdigit(question[size - 1]);
}

}  // namespace

std::string LevelMusicConfig::TuneOf(const std::string& question, int levelNo, BonusCategory chapter) const {
  if (chapter != BonusCategory::None) return chapters.Get(EnumName(UI::UIManager::FamilyOf(chapter)), otherGames);
  if (IsSmallGame(question)) return games.Get(question.substr(0, question.size() - 1), otherGames);
  int episode = 0;
  if (SpecialChapterConfig::IsRazovuJourneyLevel(question, episode)) return journey;
  if (road.empty()) return "";
  // With 20 levels a stretch and three tunes, level 21 gives 20 / 20 = 1, and level 61 gives 3 % 3
  // = 0, the first again.
  return road[std::max(levelNo - 1, 0) / std::max(levelsOfStretch, 1) % road.Count()];
}

}  // namespace Core::Configs
