#include "engine/animation/Transition.hpp"
#include "engine/touch/Gestures.hpp"
#include "game/levels/framework/BaseCellManager.hpp"

struct TwistedRing {
  Ref<SceneObject> ring;             // has a TwistGesture
  Ref<SceneObject> transition;       // begins once it is upright
  bool looksRightEitherWay = false;  // upside down it counts, too; the transition turns it over
};
RECORD(TwistedRing, ring, transition, looksRightEitherWay)

// Rings are turned until all are upright. The ending calls NextStep.
class RingsCellManager : public BaseCellManager {
 public:
  void OnFrame() override {
    for (auto& [ring, transition, looksRightEitherWay] : rings) {
      auto twist = ring->Get<TwistGesture>();
      if (!twist || !IsUpright(*ring, looksRightEitherWay ? 180 : 360)) continue;
      Destroy(twist);
      Transitions::BeginSet(transition);
      if (++upright == rings.Count()) Transitions::BeginSet(finalTransitions);
    }
  }

 private:
  static constexpr float Tolerance = 25;
  static bool IsUpright(const SceneObject& ring, float round) {
    return std::fabs(std::remainder(ring.LocalAngles().z, round)) < Tolerance;
  }

  List<TwistedRing> rings;
  Ref<SceneObject> finalTransitions;
  int upright = 0;

  COMPONENT(RingsCellManager, BaseCellManager)
};
FIELDS(RingsCellManager, rings, finalTransitions)
