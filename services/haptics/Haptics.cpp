/*
 * Holds the one Haptics object, which is never deleted.
 */
#include "services/haptics/Haptics.hpp"

ENUMERATION(ImpactKind, Soft, Selection, Light, Medium, Rigid, Heavy)

Haptics& Haptics::Instance() {
  static auto& instance = *new Haptics;
  return instance;
}
