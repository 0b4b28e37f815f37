#pragma once
#include "game/foundation/BaseModel.hpp"

namespace Core::UI {

// The hint page's text, and how the hint of the level in play is treated.
class HintModel : public PellucorGames::WexmoorCore::BaseModel {
 public:
  void Initialize() override { Set("Hint", std::string()); }

  static bool IsHintEnabled();
  static bool IsTutorialLevel();                   // free
  static bool IsSpecialHint();                     // drawn by the level, each press costs
  static bool IsSpecialHintWithOneCostPerLevel();  // drawn by the level, only the first press costs
  static bool IsDrawnByLevel() { return IsSpecialHint() || IsTutorialLevel() || IsSpecialHintWithOneCostPerLevel(); }
};

}  // namespace Core::UI
