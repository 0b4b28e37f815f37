#pragma once
#include "engine/scene/Component.hpp"

// What reaches the foot of the home screen stands above the place of the banner from the start, whether one lies there
// or not: nothing moves when it comes or goes, and no finger that was meant for a tab meets it. Where too little height
// is left, as on a short phone, all of it shrinks alike.
class AboveBanner : public Component {
 public:
  void OnCreated() override;
  // The same for a screen that comes and goes. Without room for a banner it reaches the edge.
  static void Place(SceneObject& part, float room);

  COMPONENT(AboveBanner, Component)
};
