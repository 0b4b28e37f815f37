#pragma once
#include "engine/animation/Transition.hpp"

namespace Core::UI {

// Tells the player that an answer needs its proof.
class ShowYourProofBehaviour : public Component {
 public:
  void StartTransitions() { Transitions::BeginSet(_transition->object); }

 private:
  Ref<Transition> _transition;

  COMPONENT(ShowYourProofBehaviour, Component)
};

}  // namespace Core::UI
