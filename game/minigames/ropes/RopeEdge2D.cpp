/*
 * Ties two nodes with a distance joint and redraws the rope between them every late frame as a
 * sagging curve, shared by the line and the query-only collider. Initialize has to come first,
 * since it makes the components that Shape fills. CutAt and CutMid both end in Cut, where isCut
 * lets only the first call through. OnCut is raised while A and B are still set, so that listeners
 * can walk on from both ends.
 */
#include "game/minigames/ropes/RopeEdge2D.hpp"

#include <limits>
#include <numbers>

#include "game/minigames/ropes/NodeBase.hpp"
#include "game/minigames/ropes/VisualRopeSplit.hpp"

RECORD(RopeStyle, material, width, capVertices, samples, layerIndex, sortingLayerName, sortingOrder)
FIELDS(RopeEdge2D)

int RopeStyle::PointCount() const {
  constexpr int Usual = 8, Fewest = 2;
  // Below 1 counts as unset and gives 8 points; 1 is raised to 2, because Shape divides by samples
  // - 1.
  return samples < 1 ? Usual : std::max(samples, Fewest);
}

void RopeEdge2D::Initialize(Ref<NodeBase> a, Ref<NodeBase> b, float length, float sag, const RopeStyle& ropeStyle) {
  constexpr float Thinnest = 0.001f;
  A = a, B = b;
  restLength = length, visualSag = sag;
  style = ropeStyle, samples = style.PointCount();

  line = object->Add<LineRenderer>();
  line->useWorldSpace = false;
  if (style.material) line->pattern = style.material;
  line->startWidth = line->endWidth = std::max(style.width, Thinnest);
  line->roundCaps = style.capVertices > 0;
  if (!style.sortingLayerName.empty()) ParseEnum(style.sortingLayerName, line->sortingLayer);
  line->sortingOrder = style.sortingOrder;
  if (style.layerIndex >= 0) object->layer = style.layerIndex;
  edge = object->Add<EdgeCollider>();
  edge->queryOnly = true;

  // With a an anchor and b free, the joint sits on b and is connected to a's body. In every other
  // pairing, two anchors included, it sits on a.
  bool isOnlyBFree = a->IsAnchor() && !b->IsAnchor();
  jointOnDynamic = (isOnlyBFree ? b : a)->object->Add<DistanceJoint2D>();
  jointOnDynamic->connectedBody = (isOnlyBFree ? a : b)->Body;
  jointOnDynamic->distance = restLength;
  a->AddEdge(this), b->AddEdge(this);
  Shape();
}

// The rope's own object lies at the world's origin, so that places are the same for both.
void RopeEdge2D::Shape() {
  if (!A || !B || isCut) return;
  Vector2 from = A->Body->object->WorldPosition(), to = B->Body->object->WorldPosition();
  line->points.clear(), edge->points.clear();
  for (int i = 0; i < samples; ++i) {
    float t = static_cast<float>(i) / static_cast<float>(samples - 1);
    // The sine is 0 at both ends, which keeps them on the nodes. With 5 samples and a sag of 1 the
    // points drop by 0, 0.71, 1, 0.71 and 0.
    Vector2 point = Lerp(from, to, t) - Vector2{0, visualSag * std::sin(t * std::numbers::pi_v<float>)};
    line->points.push_back(point), edge->points.push_back(point);
  }
}

RopeEdge2D::Place RopeEdge2D::FindClosestSegment(const List<Vector3>& pts, Vector2 p) {
  constexpr float NoLength = 0.000001f;
  Place best;
  float bestSquare = std::numeric_limits<float>::infinity();
  for (int k = 0; k + 1 < pts.Count(); ++k) {
    Vector2 start = pts[k], d = Vector2(pts[k + 1]) - start, there = p - start;
    float square = d.x * d.x + d.y * d.y;
    // Two points in the same place would divide by zero, so such a segment counts as its start.
    float t = square > NoLength ? Clamp((there.x * d.x + there.y * d.y) / square, 0, 1) : 0;
    Vector2 away = there - d * t;
    float distance = away.x * away.x + away.y * away.y;
    if (distance < bestSquare) bestSquare = distance, best = {k, t};
  }
  return best;
}

void RopeEdge2D::CutAt(Vector2 worldPoint) {
  if (isCut) return;
  if (A && B) {
    auto [index, t] = FindClosestSegment(line->points, worldPoint);
    // Has to come before Cut, which destroys the object that carries the line. The halves go under
    // the rope's parent and so outlive it.
    VisualRopeSplit::SpawnFrom(line, line->points, index, t, object->Parent());
  }
  Cut();
}

void RopeEdge2D::CutMid() {
  if (A && B) CutAt(Lerp(A->Body->object->WorldPosition(), B->Body->object->WorldPosition(), 0.5f));
  else Cut();
}

// What is untied by it may want to cut it again.
void RopeEdge2D::Cut() {
  // The flag is set before OnCut is raised, so a listener that cuts this rope again returns here.
  if (std::exchange(isCut, true)) return;
  if (A && B) {
    A->RemoveEdge(this), B->RemoveEdge(this);
    OnCut.Raise(this);
  }
  TakeAway();
}

void RopeEdge2D::DetachAndDestroy() {
  isCut = true;
  LeaveNodes();
  TakeAway();
}

void RopeEdge2D::LeaveNodes() {
  // Each end is emptied before its node is told, so a second call, as from OnDestroyed, finds
  // nothing left to do.
  for (auto node : {&A, &B})
    if (auto left = std::exchange(*node, nullptr)) left->RemoveEdge(this);
}

void RopeEdge2D::TakeAway() {
  if (jointOnDynamic) Destroy(jointOnDynamic);
  Destroy(object);
}
