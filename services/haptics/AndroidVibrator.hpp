/*
 * The vibration calls whose bodies stand here all pass through Do, which records the call and then
 * may fail it. The capability queries only return the public fields, and no call checks those
 * fields, so a OneShot is recorded even while hasVibrator is false.
 */
#pragma once
#include <optional>

#include "services/StandIn.hpp"

// The phone's vibrator and its view's haptic feedback. A desktop has neither; tests set what a phone would have.
class AndroidVibrator : public StandIn {
 public:
  static AndroidVibrator& Instance();

  struct Primitive {
    int id;
    std::optional<float> scale;
    std::optional<int> delay;  // milliseconds
  };

  std::optional<int> apiLevel;  // none: this is no such phone
  bool hasVibrator = false, hasAmplitudeControl = false, feedbackWorks = true;

  int ApiLevel();
  bool HasVibrator() { return hasVibrator; }
  bool HasAmplitudeControl() { return hasAmplitudeControl; }
  void Predefined(int effect) { Do("Predefined", effect); }
  void OneShot(int64_t milliseconds, int amplitude) { Do("OneShot", milliseconds, amplitude); }
  void Waveform(const List<int64_t>& timings, int repeat) { Do("Waveform", timings, repeat); }
  void Waveform(const List<int64_t>& timings, const List<int>& amplitudes, int repeat) {
    Do("Waveform", timings, amplitudes, repeat);
  }
  void Composition(const List<Primitive>& steps);
  void Legacy(int64_t milliseconds) { Do("Legacy", milliseconds); }
  // Recorded under a name of its own, unlike the two forms of Waveform, which share one name and
  // differ in the record only by their arguments.
  void Legacy(const List<int64_t>& pattern, int repeat) { Do("LegacyPattern", pattern, repeat); }
  void Cancel() { Do("Cancel"); }
  bool HapticFeedback(int constant, std::optional<int> flags);

  void Reset() override;

 private:
  AndroidVibrator() : StandIn("Vibrator") {}
  template <class... A>
  void Do(const std::string& operation, const A&... arguments) {
    // The record comes first, so a call that then throws can still be found in it.
    Record(operation, arguments...);
    if (Fails()) throw Fault("the vibrator does not answer");
  }
};
