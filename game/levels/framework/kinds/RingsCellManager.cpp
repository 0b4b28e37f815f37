#include "engine/animation/Transition.hpp"
#include "engine/touch/Gestures.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

struct TwistedRing {
  Ref<SceneObject> ring;        // has a TwistGesture
  Ref<SceneObject> transition;  // begins once it is upright
};
RECORD(TwistedRing, ring, transition)

// Rings are turned until all are upright. The ending calls NextStep.
class RingsCellManager : public BaseCellManager {
 public:
  void OnFrame() override {
    for (auto& [ring, transition] : rings) {
      auto twist = ring->Get<TwistGesture>();
      if (!twist || !IsUpright(*ring)) continue;
      Destroy(twist);
      Transitions::BeginSet(transition);
      if (++upright == rings.Count()) Transitions::BeginSet(finalTransitions);
    }
  }

 private:
  static constexpr float Tolerance = 15;
  static bool IsUpright(const SceneObject& ring) {
    return std::fabs(std::remainder(ring.LocalAngles().z, 360.0f)) < Tolerance;
  }

  List<TwistedRing> rings;
  Ref<SceneObject> finalTransitions;
  int upright = 0;

  COMPONENT(RingsCellManager, BaseCellManager)
};
FIELDS(RingsCellManager, rings, finalTransitions)
