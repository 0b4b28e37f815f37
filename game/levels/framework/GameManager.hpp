#pragma once
#include "engine/core/Event.hpp"
#include "engine/time/Date.hpp"

namespace Core::Managers {

// Drives the phases of the map scene.
class GameManager {
 public:
  // The game's present local date and time.
  static Date Now();
  static inline bool IsReady = true;
  static inline Event<> OnReady;
};

}  // namespace Core::Managers
