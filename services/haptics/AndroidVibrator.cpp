/*
 * Imitates Android's vibrator: requests are handed to Do, and the device's abilities are plain
 * settings that Reset puts back.
 */
#include "services/haptics/AndroidVibrator.hpp"

AndroidVibrator& AndroidVibrator::Instance() {
  static auto& instance = *new AndroidVibrator;
  return instance;
}

int AndroidVibrator::ApiLevel() {
  // Without a level set there is no Android device to ask.
  if (!apiLevel || Fails()) throw NotSupported("there is no such vibrator here");
  return *apiLevel;
}

void AndroidVibrator::Composition(const List<Primitive>& steps) {
  for (auto& step : steps) {
    // A delay counts only together with a scale; a step with a delay alone is passed on by its id.
    if (step.scale && step.delay) Do("Primitive", step.id, *step.scale, *step.delay);
    else if (step.scale) Do("Primitive", step.id, *step.scale);
    else Do("Primitive", step.id);
  }
  Do("Compose");
}

bool AndroidVibrator::HapticFeedback(int constant, std::optional<int> flags) {
  if (flags) Do("HapticFeedback", constant, *flags);
  else Do("HapticFeedback", constant);
  // The answer is the preset one, whatever the constant or flags.
  return feedbackWorks;
}

void AndroidVibrator::Reset() {
  StandIn::Reset();
  apiLevel.reset();
  hasVibrator = hasAmplitudeControl = false;
  feedbackWorks = true;
}
