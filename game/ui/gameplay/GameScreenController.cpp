#include "game/ui/gameplay/GameScreenController.hpp"

namespace Core::UI {

FIELDS(GameScreenView, levelContainer)
FIELDS(GameScreenController)

}  // namespace Core::UI
