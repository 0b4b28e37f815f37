#pragma once
#include "engine/draw/Camera.hpp"

// On the root of a world that a level shows through a picture. It gets the player's fingers in places of the picture,
// -0.5 to 0.5 on both axes, and raises one of its delegates when the game in it is over.
class ThreeDimWorldControllerBase : public Component {
 public:
  Ref<Camera> cam;
  List<Ref<SceneObject>> ReflectionObjects;  // each follows the object of the same number on the picture
  Vector2 ViewportLimits{5, 5};              // half of what the picture shows
  Vector2 TablePosition{-20, 0};             // two depths, for games on a table
  Vector2 ViewportTouchPosition;             // 0 to 1 across the picture
  Vector3 TranslatedTouchPosition;           // as seen from the world's root
  bool IsTouchOn = false;
  bool IsInputInsideLimits = false;
  // With the delay in seconds after which the level ends.
  Event<float> OnSuccessDelegate, OnFailureDelegate;
  // Success is certain, but something is to be seen before.
  Event<> OnDecided;

  virtual void OnFingerDown(Vector2 fingerPosition) { IsTouchOn = true, TranslateInput(fingerPosition); }
  virtual void OnFingerUp() { IsTouchOn = false; }
  virtual void OnFingerDrag(Vector2 fingerPosition) { TranslateInput(fingerPosition); }
  virtual void OnFingerTap(Vector2 fingerPosition) { TranslateInput(fingerPosition); }
  virtual void OnFingerSwipe(char swipeDirection) { (void)swipeDirection; }  // as a SwipeListener names it
  virtual void TranslateInput(Vector2 fingerPosition);
  virtual bool IsObjectInsideLimits(Vector3 objectLocalPosition, float borderScale) const;
  // Where nothing is drawn or dragged, no finger can spoil what another one does.
  virtual bool IsOnlyTapped() const { return false; }
  // The picture is gone.
  virtual void Dispose() {}

  void ReflectPosition(int reflectionObjectIndex, Vector2 newPosition);
  Vector2 GetReflectedPosition(int reflectionObjectIndex) const;

  COMPONENT(ThreeDimWorldControllerBase, Component)
};
