/*
 * After a cut, walks the ropes from both of its ends and cuts every rope of a group that reaches
 * no anchor. A rope's cut is noticed only if RegisterEdge was called for it; the walk goes by the
 * nodes' own edges, not by the anchors list.
 */
#include "game/minigames/ropes/RopeIslandCleaner.hpp"

#include "game/foundation/UtilityExtensions.hpp"

FIELDS(RopeIslandCleaner)

void RopeIslandCleaner::Initialize(const List<Ref<AnchorNode>>& live) {
  anchors = live;
  std::erase(anchors, nullptr);
}

void RopeIslandCleaner::RegisterEdge(Ref<RopeEdge2D> edge) {
  LogOf(*this).Info("Edge registered");
  edge->OnCut.Add(this, &RopeIslandCleaner::HandleCut);
}

void RopeIslandCleaner::HandleCut(Ref<RopeEdge2D> cut) {
  CleanFrom(cut->A);
  CleanFrom(cut->B);
}

void RopeIslandCleaner::CleanFrom(Ref<NodeBase> seed) {
  if (!seed) return;
  List<Ref<NodeBase>> group{seed};
  List<Ref<RopeEdge2D>> ropes;
  // The group grows while it is walked, and Contains keeps a loop of ropes from going round for
  // ever.
  for (int i = 0; i < group.Count(); ++i) {
    auto node = group[i];
    // One anchor holds the whole group. Cutting waits until the walk is over, so nothing has been
    // cut yet.
    if (node->IsAnchor()) return;
    for (auto& edge : node->edges) {
      auto neighbour = edge->A == node ? edge->B : edge->A;
      if (!neighbour) continue;
      if (!ropes.Contains(edge)) ropes.push_back(edge);
      if (!group.Contains(neighbour)) group.push_back(neighbour);
    }
  }
  // Each cut cleans again; a rope that is cut already takes no notice.
  for (auto& edge : ropes)
    if (edge) edge->CutMid();
}
