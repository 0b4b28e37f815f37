#include "game/minigames/drawing/DrawRizIzezBaseCellManager.hpp"

FIELDS(DrawRizIzezBaseCellManager)
