#pragma once
#include "game/minigames/ropes/RopeEdge2D.hpp"

// What ropes are tied to.
class NodeBase : public Component {
 public:
  Ref<Body2D> Body;
  List<Ref<RopeEdge2D>> edges;  // each once

  virtual bool IsAnchor() const = 0;
  virtual void AddEdge(Ref<RopeEdge2D> edge);
  virtual void RemoveEdge(Ref<RopeEdge2D> edge) { edges.Remove(edge); }
  virtual void Initialize();
  // Without a length the rope is as long as the way.
  Ref<RopeEdge2D> ConnectTo(Ref<NodeBase> other, const RopeStyle& style, float sag, std::optional<float> length,
                            Ref<SceneObject> parent);

  COMPONENT(NodeBase, Component)
};

// Stays where it is.
class AnchorNode : public NodeBase {
 public:
  bool IsAnchor() const override { return true; }
  void Initialize() override;

  COMPONENT(AnchorNode, NodeBase)
};

// Hangs, and falls.
class CharacterNode : public NodeBase {
 public:
  bool IsAnchor() const override { return false; }
  void Initialize() override;
  using NodeBase::ConnectTo;
  Ref<RopeEdge2D> ConnectTo(Ref<NodeBase> other, const RopeStyle& style, std::optional<float> length) {
    return ConnectTo(other, style, defaultSag, length, nullptr);
  }

 private:
  float defaultSag = 0;  // Optional default visual sag amount per edge

  COMPONENT(CharacterNode, NodeBase)
};
