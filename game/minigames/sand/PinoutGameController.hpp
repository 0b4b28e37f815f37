#pragma once
#include "engine/touch/Device.hpp"
#include "game/levels/framework/toolkit/Liquids.hpp"
#include "game/levels/framework/toolkit/ThreeDimWorldControllerBase.hpp"
#include "game/minigames/sand/DeformablePlane.hpp"

// Sand to dig in with a finger, so that water runs through. Won with water in the jar, by turning the phone the way
// that is asked for.
class PinoutGameController : public ThreeDimWorldControllerBase {
 public:
  Orientation targetOrientation = Orientation::Portrait;

  // Fills all that is to be full.
  void Reset();

  void OnStarted() override;
  void OnFrame() override;
  void OnFingerDown(Vector2 position) override;
  void OnFingerDrag(Vector2 position) override;

 private:
  void Dig(Vector2 place);
  bool HasWaterInJar() const;

  List<Ref<LiquidFiller>> fillAreas;
  Ref<DeformablePlane> deformableWall;
  Ref<SceneObject> jar;
  float minDrawDistance = 10;
  Vector2 lastDrawLocation, lastPlace;
  float timer = 10;
  bool isWon = false, isJarFilled = false, wasHeldOtherwise = false;

  COMPONENT(PinoutGameController, ThreeDimWorldControllerBase)
};
