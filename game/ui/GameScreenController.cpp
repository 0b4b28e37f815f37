/*
 * Lists the fields of the game screen's view and controller; levelContainer is the one named.
 */
#include "game/ui/GameScreenController.hpp"

namespace Core::UI {

FIELDS(GameScreenView, levelContainer)
FIELDS(GameScreenController)

}  // namespace Core::UI
