/*
 * Declares what all hanging people share and what ladies and gentlemen add: an event for touching
 * the ground, and flags that pair them for a fight.
 */
#pragma once
#include "engine/animation/Skeleton.hpp"

// Who hangs on a rope.
class BaseCharacter : public Component {
 public:
  virtual void Initialize();
  // Has come down.
  virtual void FreedFromRope();
  void PlayAnim(const std::string& indexName, bool isLooping);
  void RestartCharacter();

  void OnCollided(Ref<Collider> other) override;

 protected:
  void Stand();

 private:
  void StepAside(Vector3 from);

  Ref<Skeleton> skeleton;
  Ref<SceneObject> shadow;  // on the ground
  // Local, as noted by Initialize.
  Vector3 _initialPos;

  COMPONENT(BaseCharacter, Component)
};

class FemaleCharacterBehaviour : public BaseCharacter {
 public:
  // Raised at every touch of the ground, so a listener that counts ladies must skip those it
  // already has.
  Event<Ref<FemaleCharacterBehaviour>> OnFemaleTouchedGround;
  bool IsSelected = false;  // by one who runs to her

  void FreedFromRope() override;
  void StartFightingAnim() { PlayAnim("stun", true); }

  COMPONENT(FemaleCharacterBehaviour, BaseCharacter)
};

class MaleCharacterBehaviour : public BaseCharacter {
 public:
  Event<Ref<MaleCharacterBehaviour>> OnMaleTouchedGround;
  Event<Ref<SceneObject>> OnMaleStartedFighting;
  // Set when a lady is found for him, so that he is not paired twice; cleared between attempts.
  bool IsEngagedInFight = false;

  void Initialize() override;
  void FreedFromRope() override;
  void RunTowardsBrideAndFight(Ref<FemaleCharacterBehaviour> female);

  COMPONENT(MaleCharacterBehaviour, BaseCharacter)
};
