/*
 * Lists the two touch flags of Graphic for the FIELDS macro.
 */
#include "engine/ui/Graphic.hpp"

namespace engine {

FIELDS(Graphic, takesTouches, blocksFingers)

}  // namespace engine
