/*
 * Fills an object with copies of a template, all at once or in small bursts, and turns water and
 * lava that touch to cinder. A reset stops a running flow, destroys the old drops and starts anew;
 * the length of the drop list tells both ways of filling when to end. Each drop watches for the
 * opposite layer by itself and hardens in a later physics step.
 */
#include "game/levels/framework/toolkit/Liquids.hpp"

#include "engine/data/Random.hpp"
#include "engine/scene/Layers.hpp"

ENUMERATION(LiquidFillType, AllAtOnce, Faucet)
ENUMERATION(CinderType, StaticColliding, StaticNotColliding, DynamicColliding)
FIELDS(LiquidFiller, liquidTemplate, particleCount, FillType, ResetParticles)
FIELDS(LiquidController, cinderState)

void LiquidFiller::ResetParticles() {
  flow.Stop();
  for (auto& particle : std::exchange(liquidParticles, {})) Destroy(particle);
  if (FillType == LiquidFillType::Faucet) flow = Start(Flow());
  else FillAtOnce();
}

void LiquidFiller::AddParticle(Vector2 place) {
  auto particle = Copy(liquidTemplate, object);
  particle->SetLocalPosition(place);
  particle->SetActive(true);
  liquidParticles.Add(particle);
}

// In whole rows, so that there may be a few more.
void LiquidFiller::FillAtOnce() {
  Vector2 size = object->Size(), step = size / std::sqrt(static_cast<float>(particleCount));
  // With no width, x would never move on and the row would never end; the negated test also turns
  // away NaN.
  if (!(step.x > 0)) return;
  // For 40 drops the step is about 1/6.3 of the size, so a row takes 7 and the sixth row ends at
  // 42.
  for (float y = -size.y / 2; liquidParticles.Count() < particleCount; y += step.y)
    for (float x = -size.x / 2; x <= size.x / 2; x += step.x) AddParticle({x, y});
  LogOf(*this).InfoFormat("{0} liquid particles have been created.", liquidParticles.Count());
}

Routine LiquidFiller::Flow() {
  constexpr float Interval = 0.3f, Spread = 0.2f;
  while (liquidParticles.Count() < particleCount) {
    // The last burst is cut to what is still lacking, so the flow ends at exactly particleCount.
    int count = std::min(Random::Between(2, 3), particleCount - liquidParticles.Count());
    for (int i = 0; i < count; ++i) AddParticle({Random::Real(-Spread, Spread), Random::Real(-Spread, Spread)});
    co_await Seconds{Interval};
  }
}

namespace {
const int Lava = Layers::Number("LavaEffectLayer"), Water = Layers::Number("WaterEffectLayer"),
          Cinder = Layers::Number("CinderEffectLayer");
}  // namespace

void LiquidController::OnCreated() {
  liquidCollider = object->Get<Collider>();
  if (object->layer == Water) oppositeLayer = 1u << Lava;
  if (object->layer == Lava) oppositeLayer = 1u << Water;
}

// A step after the touch, so that both sides have noticed it.
void LiquidController::OnPhysicsStep() {
  if (!isCinder) isCinder = liquidCollider && liquidCollider->IsTouchingLayers(oppositeLayer);
  else if (object->layer != Cinder) Harden();
}

void LiquidController::Harden() {
  // The new layer also keeps OnPhysicsStep from hardening it a second time.
  object->layer = Cinder;
  if (cinderState == CinderType::DynamicColliding) return;
  if (auto body = object->Get<Body2D>()) body->type = BodyType::Static;
  if (cinderState == CinderType::StaticNotColliding) Destroy(liquidCollider);
}
