#pragma once
#include "engine/scene/Component.hpp"
#include "game/features/chapters/Chapters.hpp"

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
