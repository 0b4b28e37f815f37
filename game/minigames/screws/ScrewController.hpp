#pragma once
#include "engine/animation/Animator.hpp"
#include "engine/draw/WorldGraphics.hpp"
#include "engine/physics2d/Collider.hpp"
#include "game/minigames/worlds/Feel.hpp"

// One screw. What it holds and what falls on it meet its collider; what is seen of it may still be on its way.
class ScrewController : public Component {
 public:
  Ref<Collider> ColliderComp;

  void StartUnscrewAnim() { staysOpen = true, SetOpen(true); }
  void StartScrewAnim() { SetOpen(false); }
  void CarryScrew(Vector3 targetPosition);
  void Shake() { Feel::Refuse(_animatorComp->object); }
  void ShakeHead() {
    Feel::Sound("PlaceWrong");
    Shake();
  }
  // Screws of one board have colours of their own.
  void SetLook(int number);

  void OnCreated() override;
  void OnEnabled() override;

 private:
  void SetOpen(bool isOpen);
  Routine Carry(Vector3 targetPosition);

  Ref<Animator> _animatorComp;
  Ref<SpriteRenderer> _head, _pin;
  List<Ref<Sprite>> _headLooks, _pinLooks;
  Handle _screwRoutine;
  bool isCarried = false;
  bool staysOpen = false;  // the player has lifted it again on its way

  COMPONENT(ScrewController, Component)
};
