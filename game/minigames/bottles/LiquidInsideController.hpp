#pragma once
#include "engine/draw/WorldGraphics.hpp"

// What a liquid looks like at the moment.
struct LiquidLook {
  float _Fill = 0;     // 0 to 1 of what it is in
  float _WaveAmp = 0;  // share of its height
  float _WaveFreq = 0;
  float _PourTurbulence = 0;
  Vector3 _GravityDir{0, 1, 0};  // up, as seen from the object
};

// Fills its picture up to a surface that stays level and makes waves.
class LiquidRenderer : public SpriteRenderer {
 public:
  LiquidLook look;
  Rect inside{-1, -1, 2, 2};  // from the floor to where it is full, in local units

  void DrawInWorld(const WorldView& view) override;

 private:
  float WaveAt(float place) const;

  COMPONENT(LiquidRenderer, SpriteRenderer)
};

// The liquid in a bottle: it rises and falls, and is stirred by whatever is done to the bottle.
class LiquidInsideController : public Component {
 public:
  float fill = 0.6f;

  void AnimateFillTo(float targetFill, float duration, bool animateWave);
  void StopFillAnimation() { _fillRoutine.Stop(), _isAnimatingWave = false; }

  void OnCreated() override;
  void OnFrame() override;

 private:
  Routine Fill(float targetFill, float duration);
  float PourOf(float tilt);
  Vector3 GravityDirection() const;

  Ref<LiquidRenderer> targetRenderer;
  float baseWaveAmp = 0.04f, baseWaveFreq = 20;
  float pourTurbulence = 0;                      // at least
  float pourAngleStart = 25, pourAngleMax = 90;  // between them it grows to that of the full tilt
  float turbulenceAtMax = 1;
  bool autoGravity = true;
  Vector3 manualGravityDir{0, 1, 0};
  float waveDampingSpeed = 1.5f;                                   // a second
  float fillWaveAmpMultiplier = 2, fillWaveFreqMultiplier = 1.5f;  // while it rises or falls

  float _prevAngle = 0, _angularSpeed = 0;  // degrees, and a second
  Handle _fillRoutine;
  float _waveFactor = 0;
  bool _isAnimatingWave = false;

  COMPONENT(LiquidInsideController, Component)
};
