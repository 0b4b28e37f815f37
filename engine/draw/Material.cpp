#include "engine/draw/Material.hpp"

namespace engine {

FIELDS(Material, _Color)

}  // namespace engine
