#pragma once
#include "game/minigames/ropes/NodeBase.hpp"

// Which ropes a level has. It ties them anew for each attempt.
class RopeAuthor : public Component {
 public:
  struct Connection {
    Ref<NodeBase> A, B;
    float sag = 0;               // visual only
    float overrideDistance = 0;  // the rope's length; nothing: as far as both are from each other
    int hintOrder = 0;           // above 0: the hint shows it, lower ones first
  };

  RopeStyle style;
  Ref<SceneObject> ropeParent;  // none: the own object
  List<Connection> connections;

  List<Ref<RopeEdge2D>> BuildAndReturnEdges();

  COMPONENT(RopeAuthor, Component)
};
