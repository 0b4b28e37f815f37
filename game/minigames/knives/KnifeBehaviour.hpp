#pragma once
#include "engine/draw/WorldGraphics.hpp"
#include "engine/physics2d/Collider.hpp"

class KnifeHitController;

namespace KnifeHit {
inline const std::string LogTag = "KnifeHit_Log", KnifeTag = "KnifeHit_Knife";
}

// A knife: waits, flies, and sticks in the log or bounces off another one. Its first contact decides.
class KnifeBehaviour : public Component {
 public:
  void Throw();
  void SetGameController(Ref<KnifeHitController> controller) { GameController = controller; }
  void OnCollided(Ref<Collider> other) override;

 private:
  void StickIn(Ref<SceneObject> log);

  Vector2 throwForce{0, 40};
  Ref<Particles> splinters;
  Ref<KnifeHitController> GameController;
  bool isActive = true;

  COMPONENT(KnifeBehaviour, Component)
};
