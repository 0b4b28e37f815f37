#pragma once
#include "game/levels/framework/toolkit/ThreeDimWorldBaseCellManager.hpp"

// A game whose world is seen through a picture of two to three, as wide as the phone.
class TallWorldController : public ThreeDimWorldControllerBase {
 public:
  void OnCreated() override;
  void TranslateInput(Vector2 fingerPosition) override;
  bool IsOnlyTapped() const override { return true; }
  // Half of what the camera shows.
  Vector2 HalfView() const { return ViewportLimits * scale; }

 protected:
  float cameraWidth = 5;
  Vector2 scale{1.33f, 2};  // from the limits to the picture's borders

  // Taps count again after so many seconds.
  void StartCooldown(float seconds);
  bool IsCoolDownEnded() const;

 private:
  double _cooldownEndTimeStamp = 0;

  COMPONENT(TallWorldController, ThreeDimWorldControllerBase)
};

// Its level. The world stands at the origin, beside the level.
class TallWorldCellManager : public ThreeDimWorldBaseCellManager {
 public:
  virtual void Reset() {}
  void ResetGame() override { Reset(); }
  // Gives the picture's memory back.
  void ReleaseResources();

  void OnCreated() override;
  void OnDestroyed() override { ReleaseResources(); }

 private:
  Ref<RenderTexture> renderTexture;

  COMPONENT(TallWorldCellManager, ThreeDimWorldBaseCellManager)
};
