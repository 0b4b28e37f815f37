#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/draw/WorldGraphics.hpp"
#include "engine/time/Time.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/minigames/cork/CorkDragger.hpp"
#include "game/minigames/worlds/Feel.hpp"

// A bottle that foams over when its cork pops, which is a step of its level.
class BottlePoppingController : public Component {
 public:
  void OnValidate() override {
    if (!_baseCellManager) _baseCellManager = object->GetUp<BaseCellManager>();
  }
  void OnCreated() override { _corkDragger->CorkPopped.Add(this, &BottlePoppingController::OnCorkPopped); }

  // The harder the cork is pulled, the more the bottle trembles.
  void OnFrame() override {
    constexpr float Angle = 1.6f, Speed = 55;
    float strain = _corkDragger->Strain();
    float swing = std::sin(static_cast<float>(std::fmod(Time::now, 60.0)) * Speed);
    _glass->SetLocalAngles({0, 0, Angle * strain * strain * swing});
  }

  // Strong at first; what is left bubbles on.
  void ChampaigneFlow() {
    constexpr float FallTime = 1, EndTime = 3, LastRate = 0.2f;
    _spray->object->SetActive(true);
    Tweens::Field(_spray, &Particles::startSpeed, _spray->startSpeed / 3, FallTime);
    Tweens::Field(_spray, &Particles::rate, _spray->rate * LastRate, EndTime);
  }

 private:
  void OnCorkPopped() {
    constexpr float UntilTheStep = 3.5f;
    Feel::Vibrate(Feel::UIVibrationType::Heavy);
    ChampaigneFlow();
    Transitions::BeginSet(_poppedTransitions);
    _baseCellManager->DelayedNextStep(UntilTheStep);
  }

  Ref<BaseCellManager> _baseCellManager;
  Ref<CorkDragger> _corkDragger;
  Ref<Particles> _spray;
  Ref<SceneObject> _poppedTransitions, _glass;

  COMPONENT(BottlePoppingController, Component)
};
FIELDS(BottlePoppingController, _baseCellManager, (_corkDragger, Needed()), (_spray, Needed()), _poppedTransitions,
       (_glass, Needed()), ChampaigneFlow)
