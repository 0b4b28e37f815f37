#pragma once
#include "engine/animation/Skeleton.hpp"

// Which clip of a character shows that it waits, and which how glad it is; characters name their clips differently.
class LevelCharacter : public Component {
 public:
  void SetIdle() { Play(idle, idleLoops); }
  void SetSuccess() { Play(success, successLoops); }

  void OnValidate() override;

 protected:
  void Play(const std::string& clip, bool loop);

  Ref<Skeleton> skeleton;
  std::string idle = "01_IDLE", success = "02_ANIMATION";
  bool idleLoops = true, successLoops = false;

  COMPONENT(LevelCharacter, Component)
};
