/*
 * Lists the transition with which the player is asked for a proof.
 */
#include "game/levels/gameplay/ShowYourProofBehaviour.hpp"

namespace Core::UI {

FIELDS(ShowYourProofBehaviour, _transition)

}  // namespace Core::UI
