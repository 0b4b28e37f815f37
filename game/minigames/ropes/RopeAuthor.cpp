/*
 * Turns the level's list of connections into ropes, skipping those that lack an end.
 */
#include "game/minigames/ropes/RopeAuthor.hpp"

RECORD(RopeAuthor::Connection, A, B, sag, overrideDistance, hintOrder)
FIELDS(RopeAuthor, style, ropeParent, connections)

List<Ref<RopeEdge2D>> RopeAuthor::BuildAndReturnEdges() {
  List<Ref<RopeEdge2D>> edges;
  for (int i = 0; i < connections.Count(); ++i) {
    auto& connection = connections[i];
    if (!connection.A || !connection.B) continue;
    auto length = connection.overrideDistance > 0 ? std::optional(connection.overrideDistance) : std::nullopt;
    auto edge = connection.A->ConnectTo(connection.B, style, connection.sag, length, ropeParent ? ropeParent : object);
    // The place in connections, not in edges: if entry 0 is skipped, the first rope returned
    // carries 1.
    edge->connectionIndex = i;
    edges.push_back(edge);
  }
  return edges;
}
