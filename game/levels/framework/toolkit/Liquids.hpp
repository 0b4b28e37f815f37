#pragma once
#include "engine/physics2d/Collider.hpp"

enum class LiquidFillType { AllAtOnce, Faucet };

// Fills its rect with drops, or lets them flow from its middle.
class LiquidFiller : public Component {
 public:
  // Takes all drops away and fills anew.
  void ResetParticles();
  const List<Ref<SceneObject>>& Particles() const { return liquidParticles; }
  bool HasPouredAll() const { return liquidParticles.Count() >= particleCount; }
  int particleCount = 40;

  void OnStarted() override { ResetParticles(); }

 private:
  void FillAtOnce();
  void AddParticle(Vector2 place);
  Routine Flow();

  Ref<SceneObject> liquidTemplate;
  LiquidFillType FillType = LiquidFillType::AllAtOnce;
  List<Ref<SceneObject>> liquidParticles;
  Handle flow;

  COMPONENT(LiquidFiller, Component)
};

enum class CinderType { StaticColliding, StaticNotColliding, DynamicColliding };

// A drop of water or lava: where one meets the other, both turn to cinder.
class LiquidController : public Component {
 public:
  void OnCreated() override;
  void OnPhysicsStep() override;

 private:
  void Harden();

  Ref<Collider> liquidCollider;
  bool isCinder = false;
  uint32_t oppositeLayer = 0;
  CinderType cinderState = CinderType::StaticColliding;

  COMPONENT(LiquidController, Component)
};
