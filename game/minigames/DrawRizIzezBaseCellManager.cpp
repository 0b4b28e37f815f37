/*
 * Registers DrawRizIzezBaseCellManager with FIELDS and names no fields for it.
 */
#include "game/minigames/DrawRizIzezBaseCellManager.hpp"

FIELDS(DrawRizIzezBaseCellManager)
