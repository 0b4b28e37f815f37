#pragma once
#include "game/foundation/Module.hpp"

namespace Core::Models {

struct CrossPromoGameConfig {
  std::string Name, Code;
};

// The catalogue of promotable games: it decides which codes count.
class CrossPromoConfig : public Shared {
 public:
  static Ref<CrossPromoConfig> Instance() {
    return PellucorGames::Jorbitt::ConfigUtility::LoadConfig<CrossPromoConfig>();
  }

  List<CrossPromoGameConfig> Games;

  // The first one for an unknown code.
  const CrossPromoGameConfig& GetGame(const std::string& code) const;
  bool ValidateGameCode(const std::string& code) const { return Find(code); }

 private:
  const CrossPromoGameConfig* Find(const std::string& code) const;

  COMPONENT(CrossPromoConfig, Shared)
};

}  // namespace Core::Models
