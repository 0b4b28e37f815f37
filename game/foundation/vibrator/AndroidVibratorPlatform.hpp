#pragma once
#include "game/foundation/Singletons.hpp"
#include "game/foundation/vibrator/Vibrator.hpp"

namespace PellucorGames::VibratorModule {

enum class VibrationEffectCompositionConstants : int32_t {
  PRIMITIVE_CLICK = 1,
  PRIMITIVE_THUD = 2,
  PRIMITIVE_SPIN = 3,
  PRIMITIVE_QUICK_RISE = 4,
  PRIMITIVE_SLOW_RISE = 5,
  PRIMITIVE_QUICK_FALL = 6,
  PRIMITIVE_TICK = 7,
  PRIMITIVE_LOW_TICK = 8
};
using Primitive = VibrationEffectCompositionConstants;

// Decides once what the phone can do, and turns each request into the best it has.
class AndroidVibratorPlatform : public Jorbitt::Singleton<AndroidVibratorPlatform>, public IVibratorPlatform {
 public:
  static inline std::optional<int> SDKVersion;
  static inline bool SupportVibrationEffect = false, SupportPredefinedEffect = false,
                     SupportVibrationCompositionEffect = false, SupportOverrideGlobalSetting = false,
                     HasAmplitudeControl = false;

  bool TryInitialize() override;
  bool CanVibrate() const override { return canVibrate; }
  bool VibrateTransient(float intensity, float sharpness) override;
  bool VibrateContinuous(float intensity, float sharpness, float duration) override;
  bool VibrateImpactFeedback(UIVibrationType type) override;
  bool VibrateNotificationFeedback(UIVibrationPreset preset) override;
  void StopVibration() override;

 private:
  bool Tap(VibrationEffectConstants effect);

  bool canVibrate = false;
};

// Each answers false after logging what went wrong.
namespace VibrationEffect {
bool VibratePredefined(VibrationEffectConstants effect);
bool VibrateOneShot(int64_t milliseconds, int amplitude);  // refuses amplitudes outside -1 to 255
bool VibrateWaveform(const List<int64_t>& timings, int repeat);
bool VibrateWaveform(const List<int64_t>& timings, const List<int>& amplitudes, int repeat);
bool Cancel();
}  // namespace VibrationEffect

namespace LegacyVibration {
bool VibrateInternal(int64_t milliseconds);
bool VibrateInternal(const List<int64_t>& pattern, int repeat);
}  // namespace LegacyVibration

namespace HapticFeedback {
bool Feedback(HapticFeedbackConstants key, bool overrideGlobalSetting);
}

namespace VibrationEffectComposition {
struct CompositeVibration {
  VibrationEffectCompositionConstants PrimitiveID;
  std::optional<float> Scale;
  std::optional<int> Delay;  // milliseconds; needs a scale
};
bool VibrateComposite(const List<CompositeVibration>& steps);
}  // namespace VibrationEffectComposition

}  // namespace PellucorGames::VibratorModule
