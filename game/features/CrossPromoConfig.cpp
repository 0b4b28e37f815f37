/*
 * Finds promotable games by their code, with a substitute for codes that are unknown.
 */
#include "game/features/CrossPromoConfig.hpp"

namespace Core::Models {

RECORD(CrossPromoGameConfig, Name, Code)
FIELDS(CrossPromoConfig, Games)

const CrossPromoGameConfig* CrossPromoConfig::Find(const std::string& code) const {
  for (auto& game : Games)
    if (game.Code == code) return &game;
  return nullptr;
}

const CrossPromoGameConfig& CrossPromoConfig::GetGame(const std::string& code) const {
  static const CrossPromoGameConfig none;
  auto found = Find(code);
  // Without any games an empty record is returned, which is static so that the reference stays
  // valid.
  return found ? *found : Games.empty() ? none : Games[0];
}

}  // namespace Core::Models
