#pragma once
#include "engine/draw/WorldGraphics.hpp"
#include "engine/physics2d/Joint2D.hpp"

class NodeBase;

// How ropes look.
struct RopeStyle {
  Ref<Sprite> material;  // none keeps the line's own
  float width = 0.1f;
  int capVertices = 0;  // of the rounded ends
  int samples = 0;      // How many points for the line/collider
  int layerIndex = -1;  // of the rope's object; negative leaves it
  std::string sortingLayerName;
  int sortingOrder = 0;

  int PointCount() const;
};

// A rope between two nodes: it keeps them apart as a rod would, and hangs through as it is drawn.
class RopeEdge2D : public Component {
 public:
  Ref<NodeBase> A, B;
  int connectionIndex = -1;  // among the author's
  Event<Ref<RopeEdge2D>> OnCut;

  void Initialize(Ref<NodeBase> a, Ref<NodeBase> b, float length, float sag, const RopeStyle& ropeStyle);
  void CutAt(Vector2 worldPoint);
  void CutMid();
  void Cut();  // without being seen to fall apart
  // Nobody is told, and nothing is seen.
  void DetachAndDestroy();
  const Ref<LineRenderer>& Line() const { return line; }
  const Ref<DistanceJoint2D>& Joint() const { return jointOnDynamic; }

  struct Place {
    int bestIndex = 0;  // of the point before it
    float bestT = 0;    // on the way to the next one
  };
  static Place FindClosestSegment(const List<Vector3>& pts, Vector2 p);

  void OnLateFrame() override { Shape(); }
  void OnDestroyed() override { LeaveNodes(); }

 private:
  void Shape();
  void LeaveNodes();
  void TakeAway();

  Ref<LineRenderer> line;
  Ref<EdgeCollider> edge;
  Ref<DistanceJoint2D> jointOnDynamic;
  float restLength = 0, visualSag = 0;
  int samples = 0;
  RopeStyle style;
  bool isCut = false;

  COMPONENT(RopeEdge2D, Component)
};
