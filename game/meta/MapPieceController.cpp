#include "game/meta/MapPieceController.hpp"

namespace Core::UI {

FIELDS(MapButtonController)
FIELDS(MapCharacterController, InfoImage, InfoCardKeys)
FIELDS(MapPieceController, MapCharacterButtons)
FIELDS(TopCrossPromoController, Fitter, Spacing)

}  // namespace Core::UI
