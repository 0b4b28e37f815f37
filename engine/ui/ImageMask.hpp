#pragma once
#include "engine/ui/Widgets.hpp"

namespace engine {

// Shows what lies below its object only where the image there is opaque.
class ImageMask : public Component {
 public:
  void OnBeforeDraw(DrawState& state) override;

  COMPONENT(ImageMask, Component)
};

}  // namespace engine
