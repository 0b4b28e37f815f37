#include "engine/draw/Colored.hpp"

namespace engine {

FIELDS(Colored, color, visible)

}  // namespace engine
