/*
 * Prepares the bodies that ropes are tied to and creates a rope between two of them. Both nodes
 * must be initialized before ConnectTo, which measures through their bodies.
 */
#include "game/minigames/ropes/NodeBase.hpp"

FIELDS(NodeBase)
FIELDS(AnchorNode)
FIELDS(CharacterNode, defaultSag)

void NodeBase::AddEdge(Ref<RopeEdge2D> edge) {
  if (!edges.Contains(edge)) edges.push_back(edge);
}

void NodeBase::Initialize() {
  Body = object->Get<Body2D>();
  if (!Body) Body = object->Add<Body2D>();
}

Ref<RopeEdge2D> NodeBase::ConnectTo(Ref<NodeBase> other, const RopeStyle& style, float sag, std::optional<float> length,
                                    Ref<SceneObject> parent) {
  auto edge = NewObject("Rope_" + object->name + "_to_" + other->object->name, parent)->Add<RopeEdge2D>();
  // Bodies at (0, 3) and (0, 1) give a rope of length 2, unless the caller sets another one.
  float way = (other->Body->object->WorldPosition() - Body->object->WorldPosition()).Length();
  edge->Initialize(this, other, length.value_or(way), sag, style);
  return edge;
}

void AnchorNode::Initialize() {
  NodeBase::Initialize();
  Body->type = BodyType::Kinematic;
  Body->gravityScale = 0;
}

void CharacterNode::Initialize() {
  NodeBase::Initialize();
  Body->type = BodyType::Dynamic;
  // A weight set in the level is kept; only 0 is replaced, as the person would not fall with it.
  if (Body->gravityScale == 0) Body->gravityScale = 1;
}
