#pragma once
#include "game/minigames/ropes/NodeBase.hpp"

// Unties those who no longer hang from any anchor, so that each falls alone.
class RopeIslandCleaner : public Component {
 public:
  // The anchors of the attempt that begins.
  void Initialize(const List<Ref<AnchorNode>>& live);
  void RegisterEdge(Ref<RopeEdge2D> edge);
  void HandleCut(Ref<RopeEdge2D> cut);
  void CleanFrom(Ref<NodeBase> seed);

 private:
  List<Ref<AnchorNode>> anchors;

  COMPONENT(RopeIslandCleaner, Component)
};
