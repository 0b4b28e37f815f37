/*
 * Gives FeatureManager its FIELDS entry, which lists no members.
 */
#include "game/levels/framework/FeatureManager.hpp"

namespace Core::Managers {

FIELDS(FeatureManager)

}  // namespace Core::Managers
