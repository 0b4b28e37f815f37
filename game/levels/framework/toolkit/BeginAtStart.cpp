#include "engine/animation/Transition.hpp"
#include "engine/core/Needed.hpp"

// Something in the scene moves by itself from the beginning.
class BeginAtStart : public Component {
 public:
  void OnStarted() override { transition->Begin(); }

 private:
  Ref<Transition> transition;

  COMPONENT(BeginAtStart, Component)
};
FIELDS(BeginAtStart, (transition, Needed()))
