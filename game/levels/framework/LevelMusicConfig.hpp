#pragma once
#include "engine/core/Table.hpp"

namespace Core {
enum class BonusCategory : int32_t;
}

namespace Core::Configs {

// Which tune belongs to a level, by the names of files in Sounds/.
class LevelMusicConfig : public Shared {
 public:
  std::string TuneOf(const std::string& question, int levelNo, BonusCategory chapter) const;

 private:
  List<std::string> road;  // riddles, stretch by stretch, and then from the beginning
  int levelsOfStretch = 20;
  std::string journey;
  OrderedMap<std::string, std::string> games;  // small games by their name without its number
  std::string otherGames;
  OrderedMap<std::string, std::string> chapters;  // by the name of their family

  COMPONENT(LevelMusicConfig, Shared)
};

}  // namespace Core::Configs
