#pragma once
#include "engine/animation/Skeleton.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/draw/WorldGraphics.hpp"

// Takes a wolf to a rabbit: gone in a puff, there again beside it, and at it.
class WolfMover : public Component {
 public:
  void Move(Ref<SceneObject> rabbit, Vector3 initScale, std::function<void()> onComplete);
  void StopMove();

 private:
  Routine MoveCo(std::function<void()> onComplete);

  Ref<Particles> _teleportParticle;
  float _arrivalDistance = 0.3f;  // from the rabbit
  Ref<SceneObject> _rabbit;
  Vector3 _initScale;
  Ref<Tween> _currentTween;
  Handle move;

  COMPONENT(WolfMover, Component)
};

class Wolf : public Component {
 public:
  void Init();
  void StartMoving(Ref<SceneObject> desiredRabbit, std::function<void()> onComplete);
  void ResetPosition();
  // One of its animations, over and over.
  void Play(const std::string& animation);

 private:
  Ref<Skeleton> _animation;
  Ref<WolfMover> _wolfMover;
  Vector3 _initPosition, _initScale;

  COMPONENT(Wolf, Component)
};
