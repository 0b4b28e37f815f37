#pragma once
#include <cmath>
#include <optional>
#include <utility>

#include "engine/core/Vectors.hpp"

// Lets a value follow another as if a damped spring joined them. Keep the parameters and a state, and take what Update
// gives in every frame.
namespace SecondOrderDynamics {

struct SODParameters {
  float Fr = 1;     // swings a second
  float SetCf = 1;  // damping: 0 swings for ever, from 1 on it does not swing over
  float AcF = 0;    // beginning: 0 slow, 1 at once, above 1 too far, below 0 backwards first
  float K1 = 0, K2 = 0, K3 = 0, CriticalDeltaTime = 0;

  void Initialize() {
    constexpr float Pi = 3.1415927f;
    K1 = SetCf / (Pi * Fr);
    K2 = 1 / ((2 * Pi * Fr) * (2 * Pi * Fr));
    K3 = AcF * SetCf / (2 * Pi * Fr);
    CriticalDeltaTime = 0.8f * (std::sqrt(K1 * K1 + 4 * K2) - K1);
  }
};

template <class T>
struct SODState {
  SODState() = default;
  explicit SODState(T position) : PreviousInput(position), Position(position) {}
  T PreviousInput{}, Position{}, Velocity{};
};
using SODV1State = SODState<float>;
using SODV2State = SODState<engine::Vector2>;
using SODV3State = SODState<engine::Vector3>;

namespace SODFunctions {

// The step is cut into parts that are small enough for the spring.
template <class T>
SODState<T> Update(T input, std::optional<T> inputVelocity, const SODParameters& parameters, SODState<T>& state,
                   float deltaTime) {
  constexpr float MostSteps = 10000;
  T previous = std::exchange(state.PreviousInput, input);
  float steps = std::ceil(deltaTime / parameters.CriticalDeltaTime);
  if (!(parameters.CriticalDeltaTime > 0) || !(steps >= 1 && steps <= MostSteps)) return state;
  T velocity = inputVelocity ? *inputVelocity : (input - previous) / deltaTime;
  float step = deltaTime / steps;
  for (int i = 0; i < static_cast<int>(steps); ++i) {
    state.Position = state.Position + state.Velocity * step;
    T pull = input + velocity * parameters.K3 - state.Position - state.Velocity * parameters.K1;
    state.Velocity = state.Velocity + pull * (step / parameters.K2);
  }
  return state;
}

}  // namespace SODFunctions

}  // namespace SecondOrderDynamics
