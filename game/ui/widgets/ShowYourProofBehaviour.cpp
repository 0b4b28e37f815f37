/*
 * Names _transition in the FIELDS list of ShowYourProofBehaviour, and nothing more.
 */
#include "game/ui/widgets/ShowYourProofBehaviour.hpp"

namespace Core::UI {

FIELDS(ShowYourProofBehaviour, _transition)

}  // namespace Core::UI
