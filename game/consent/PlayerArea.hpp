#pragma once
#include "game/consent/Area.hpp"

// For tests and trials, before the start: what the regulation look-up and the consent platform say of the player's
// place.
void LetPlayerBeIn(Core::Area area);
