#include "engine/animation/Transition.hpp"
#include "engine/touch/Gestures.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/DragAnswers.hpp"

struct TwistedRing {
  Ref<SceneObject> ring;             // has a TwistGesture
  Ref<SceneObject> transition;       // begins once it is upright
  bool looksRightEitherWay = false;  // let go upside down it turns over by itself
};
RECORD(TwistedRing, ring, transition, looksRightEitherWay)

// Rings are turned until all are upright. The ending calls NextStep.
class RingsCellManager : public BaseCellManager {
 public:
  void OnFrame() override {
    for (auto& [ring, transition, looksRightEitherWay] : rings) {
      auto twist = ring->Get<TwistGesture>();
      if (!twist) continue;
      TurnTheRest(ring, 0, looksRightEitherWay ? 180 : 360);
      if (!IsUpright(*ring)) continue;
      Destroy(twist);
      Tweens::KillAll(ring);
      Transitions::BeginSet(transition);
      if (++upright == rings.Count()) Transitions::BeginSet(finalTransitions);
    }
  }

 private:
  static bool IsUpright(const SceneObject& ring) {
    constexpr float Tolerance = 15;
    return std::fabs(std::remainder(ring.LocalAngles().z, 360.0f)) < Tolerance;
  }

  List<TwistedRing> rings;
  Ref<SceneObject> finalTransitions;
  int upright = 0;

  COMPONENT(RingsCellManager, BaseCellManager)
};
FIELDS(RingsCellManager, rings, finalTransitions)
