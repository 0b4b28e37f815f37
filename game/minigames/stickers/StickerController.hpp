#pragma once
#include "engine/animation/Tween.hpp"
#include "engine/touch/PointerTarget.hpp"
#include "game/levels/framework/toolkit/SkeletonTrackSpeedController.hpp"

// A sticker that comes off with the finger, from one end of its path to the other. Let go early, it rolls back, unless
// it hardly sticks any more.
class StickerController : public Component, public PointerTarget {
 public:
  Event<> StickerPeeled;

  // As if it had been dragged to the end.
  void CompletePeeling();
  // Shows how far the finger has come, and tells it as a share of the path.
  float CalculateProjection();
  Ref<Tween> RollTheStickerTween(float target);

  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnPointerClick(PointerEvent& event) override;
  void OnCreated() override;
  void OnDisabled() override;

 private:
  void RollBack();
  void Finish();

  float _pathToAnimationRatio = 1, _rollCompleteAnimationSpeedMultiplier = 2;
  Ref<SkeletonTrackSpeedController> _trackSpeedController;
  Ref<SceneObject> _startTransform, _endTransform;
  Vector2 _startDifference;  // from the path's start to the first touch
  Vector2 _mousePoint, _projectionPoint;
  Ref<Finger> _finger;  // that drags it
  bool _inputEnabled = true;
  Ref<Tween> _rollback;

  COMPONENT(StickerController, Component)
};
