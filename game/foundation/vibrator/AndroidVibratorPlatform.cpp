#include "game/foundation/vibrator/AndroidVibratorPlatform.hpp"

#include "services/haptics/AndroidVibrator.hpp"

namespace PellucorGames::VibratorModule {

ENUMERATION(VibrationEffectCompositionConstants, PRIMITIVE_CLICK, PRIMITIVE_THUD, PRIMITIVE_SPIN, PRIMITIVE_QUICK_RISE,
            PRIMITIVE_SLOW_RISE, PRIMITIVE_QUICK_FALL, PRIMITIVE_TICK, PRIMITIVE_LOW_TICK)

namespace {

constexpr int DefaultAmplitude = -1, LargestAmplitude = 255, IgnoreGlobalSetting = 2;

template <class F>
bool Try(const std::string& message, F call) {
  try {
    call(AndroidVibrator::Instance());
    return true;
  } catch (const std::exception& fault) {
    LogOf("Vibrator").Error(message, fault);
    return false;
  }
}

std::string FactoryFailure(const char* factory) { return std::string("Error occured while calling ") + factory + "."; }

void CheckAmplitude(int amplitude) {
  if (amplitude < DefaultAmplitude || amplitude > LargestAmplitude)
    throw InvalidArgument("amplitude must be between -1 and 255");
}

int ToAmplitude(float intensity) { return static_cast<int>(LargestAmplitude * Clamp(intensity, 0, 1)); }

}  // namespace

bool AndroidVibratorPlatform::TryInitialize() {
  canVibrate = false;
  return Try("Error occured while initializing AndroidVibratorPlatform",
             [this](AndroidVibrator& android) {
               if (!SDKVersion) SDKVersion = android.ApiLevel();
               SupportVibrationEffect = *SDKVersion >= 26, SupportPredefinedEffect = *SDKVersion >= 29;
               SupportVibrationCompositionEffect = *SDKVersion >= 30, SupportOverrideGlobalSetting = *SDKVersion <= 32;
               canVibrate = android.HasVibrator();
               HasAmplitudeControl = SupportVibrationEffect && android.HasAmplitudeControl();
             }) &&
         canVibrate;
}

bool AndroidVibratorPlatform::Tap(VibrationEffectConstants effect) {
  if (SupportPredefinedEffect) return VibrationEffect::VibratePredefined(effect);
  auto config = Vibrator::Config();
  if (HapticFeedback::Feedback(std::as_const(config->AndroidHapticFeedbackFallbacks)[effect],
                               SupportOverrideGlobalSetting))
    return true;
  auto duration = config->AndroidDefaultTransientVibrationDuration;
  return SupportVibrationEffect ? VibrationEffect::VibrateOneShot(duration, DefaultAmplitude)
                                : LegacyVibration::VibrateInternal(duration);
}

bool AndroidVibratorPlatform::VibrateTransient(float intensity, float) {
  auto config = Vibrator::Config();
  intensity = Clamp(intensity, 0, 1);
  if (HasAmplitudeControl && !config->AndroidUsePredefinedVibrationEffectsOnTransient)
    return VibrationEffect::VibrateOneShot(config->AndroidDefaultTransientVibrationDuration, ToAmplitude(intensity));
  return Tap(intensity >= config->EffectHeavyClickMinIntensity ? VibrationEffectConstants::EFFECT_HEAVY_CLICK
             : intensity >= config->EffectClickMinIntensity    ? VibrationEffectConstants::EFFECT_CLICK
                                                               : VibrationEffectConstants::EFFECT_TICK);
}

bool AndroidVibratorPlatform::VibrateContinuous(float intensity, float, float duration) {
  auto milliseconds = static_cast<int64_t>(duration * 1000);
  return SupportVibrationEffect ? VibrationEffect::VibrateOneShot(milliseconds, ToAmplitude(intensity))
                                : LegacyVibration::VibrateInternal(milliseconds);
}

bool AndroidVibratorPlatform::VibrateImpactFeedback(UIVibrationType type) {
  return Tap(std::as_const(Vibrator::Config()->AndroidVibrationEffectFallbacks)[type]);
}

bool AndroidVibratorPlatform::VibrateNotificationFeedback(UIVibrationPreset preset) {
  Vibrator::Vibrate(std::as_const(Vibrator::Config()->AndroidUIVibrationPresetFallbacks)[preset]);
  return true;
}

void AndroidVibratorPlatform::StopVibration() { VibrationEffect::Cancel(); }

bool VibrationEffect::VibratePredefined(VibrationEffectConstants effect) {
  return Try(FactoryFailure("createPredefined"), [&](auto& android) { android.Predefined(static_cast<int>(effect)); });
}

bool VibrationEffect::VibrateOneShot(int64_t milliseconds, int amplitude) {
  CheckAmplitude(amplitude);
  return Try(FactoryFailure("createOneShot"), [&](auto& android) { android.OneShot(milliseconds, amplitude); });
}

bool VibrationEffect::VibrateWaveform(const List<int64_t>& timings, int repeat) {
  return Try(FactoryFailure("createWaveform"), [&](auto& android) { android.Waveform(timings, repeat); });
}

bool VibrationEffect::VibrateWaveform(const List<int64_t>& timings, const List<int>& amplitudes, int repeat) {
  if (!AndroidVibratorPlatform::HasAmplitudeControl)
    return VibrateWaveform(timings, repeat) || LegacyVibration::VibrateInternal(timings, repeat);
  for (int amplitude : amplitudes) CheckAmplitude(amplitude);
  return Try(FactoryFailure("createWaveform"), [&](auto& android) { android.Waveform(timings, amplitudes, repeat); });
}

bool VibrationEffect::Cancel() {
  return Try(FactoryFailure("cancel"), [](auto& android) { android.Cancel(); });
}

bool LegacyVibration::VibrateInternal(int64_t milliseconds) {
  return Try("Error occurred while calling \"vibrate\"", [&](auto& android) { android.Legacy(milliseconds); });
}
bool LegacyVibration::VibrateInternal(const List<int64_t>& pattern, int repeat) {
  return Try("Error occurred while calling \"vibrate\"", [&](auto& android) { android.Legacy(pattern, repeat); });
}

bool HapticFeedback::Feedback(HapticFeedbackConstants key, bool overrideGlobalSetting) {
  bool works = false;
  return Try("Error occurred while calling \"performHapticFeedback\"",
             [&](auto& android) {
               works = android.HapticFeedback(
                   static_cast<int>(key), overrideGlobalSetting ? std::optional(IgnoreGlobalSetting) : std::nullopt);
             }) &&
         works;
}

bool VibrationEffectComposition::VibrateComposite(const List<CompositeVibration>& steps) {
  return Try("Error occured while calling \"VibrateComposite\"", [&](auto& android) {
    List<AndroidVibrator::Primitive> primitives;
    for (auto& step : steps)
      primitives.push_back({static_cast<int>(step.PrimitiveID), step.Scale, step.Scale ? step.Delay : std::nullopt});
    android.Composition(primitives);
  });
}

}  // namespace PellucorGames::VibratorModule
