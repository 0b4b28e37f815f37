#pragma once
#include "engine/animation/Skeleton.hpp"

// Beside the skeleton of whoever watches a game: chats now and then, jumps when it is won, is sorry when it is lost.
class Onlooker : public Component {
 public:
  // All who watch this level.
  static void Cheer(const Ref<SceneObject>& level);
  static void Sigh(const Ref<SceneObject>& level);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine Chat();
  Routine Jump();
  Routine HangHead();
  void Begin(Routine routine);

  Ref<Skeleton> figure;
  Handle doing;
  bool isGlad = false;

  COMPONENT(Onlooker, Component)
};
