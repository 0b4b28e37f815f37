#pragma once
#include "engine/ui/Widgets.hpp"

namespace engine {

// Shows only what lies within the shape of its object's image: water in a glass, a face in a round frame.
class ImageMask : public RectMask {
 public:
  void OnBeforeDraw(DrawState& state) override;

  COMPONENT(ImageMask, RectMask)
};

}  // namespace engine
