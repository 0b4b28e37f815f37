#pragma once
#include "engine/core/Table.hpp"

namespace engine {

// How a surface or a font is drawn. A copy may be shared by many: one write recolours all.
class Material : public Shared {
 public:
  Color _Color;

  COMPONENT(Material, Shared)
};

}  // namespace engine
