/*
 * Keeps one hint type for the whole program, tells listeners when it changes and hands out texts
 * through static calls.
 */
#pragma once
#include <string>

#include "engine/core/Event.hpp"
#include "game/levels/framework/LevelInfo.hpp"

namespace Core::Managers {

// Hint and praise of the level in play.
class LevelTexts {
 public:
  // Raised after the new type is stored, so listeners can read it from CurrentHintType.
  static inline Event<HintType> OnHintTypeChange;
  static HintType CurrentHintType() { return currentHintType; }
  static void SetCurrentHintType(HintType type);
  static std::string GetHint();
  static std::string GetCongratulation();
  static std::string GetFallbackCongratulation();

 private:
  static inline HintType currentHintType = HintType::Default;
};

}  // namespace Core::Managers
