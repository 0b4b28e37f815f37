#include "game/meta/TopCrossPromoController.hpp"

namespace Core::UI {

FIELDS(TopCrossPromoController, Fitter, Spacing)

}  // namespace Core::UI
