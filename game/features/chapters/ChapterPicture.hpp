#pragma once
#include "engine/scene/Component.hpp"

namespace Core {
enum class BonusCategory : int32_t;
}

namespace Core::UI {

// The small moving scene that stands for a chapter.
class ChapterPicture : public Component {
 public:
  void Show(BonusCategory category);

 private:
  Ref<SceneObject> scene;

  COMPONENT(ChapterPicture, Component)
};

}  // namespace Core::UI
