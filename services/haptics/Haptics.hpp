/*
 * Turns a tap into a record of its kind; nothing moves and no failure is reported.
 */
#pragma once
#include "services/StandIn.hpp"

// Short taps that the hand feels.
enum class ImpactKind { Soft = 0, Selection = 1, Light = 2, Medium = 3, Rigid = 4, Heavy = 5 };

class Haptics : public StandIn {
 public:
  static Haptics& Instance();
  void Impact(ImpactKind kind) { Record("Impact", kind); }

 private:
  Haptics() : StandIn("Haptics") {}
};
