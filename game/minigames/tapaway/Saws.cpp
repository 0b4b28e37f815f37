#include "engine/core/Needed.hpp"
#include "engine/scene/Component.hpp"

// Turns without end. A block that meets it is gone.
class SawItemBehaviour : public Component {
 public:
  void OnFrame() override {
    constexpr float Turn = 5;  // degrees a frame
    rollingImage->SetLocalAngles(rollingImage->LocalAngles() + Vector3{0, 0, Turn});
  }

 private:
  Ref<SceneObject> rollingImage;

  COMPONENT(SawItemBehaviour, Component)
};
FIELDS(SawItemBehaviour, (rollingImage, Needed()))

// The motor between some saws: it stops blocks, and swallows a tap.
class SawControllerBehaviour : public Component {
  Ref<SceneObject> leftSaw, rightSaw, upSaw, downSaw;
  int sawCount = 0;

  COMPONENT(SawControllerBehaviour, Component)
};
FIELDS(SawControllerBehaviour, leftSaw, rightSaw, upSaw, downSaw, sawCount)
