#include "game/foundation/vibrator/Vibrator.hpp"

#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/MainThreadDispatcher.hpp"
#include "game/foundation/vibrator/AndroidVibratorPlatform.hpp"

namespace PellucorGames::VibratorModule {

using Jorbitt::InitializationResult;

ENUMERATION(UIVibrationType, Soft, Selection, Light, Medium, Rigid, Heavy)
ENUMERATION(UIVibrationPreset, Warning, Error, Success)
ENUMERATION(VibrationEffectConstants, EFFECT_CLICK, EFFECT_DOUBLE_CLICK, EFFECT_TICK, EFFECT_HEAVY_CLICK)
ENUMERATION(HapticFeedbackConstants, LONG_PRESS, VIRTUAL_KEY, CONTEXT_CLICK, KEYBOARD_PRESS, KEYBOARD_TAP, CLOCK_TICK,
            KEYBOARD_RELEASE, VIRTUAL_KEY_RELEASE, TEXT_HANDLE_MOVE, GESTURE_START, GESTURE_END, CONFIRM, REJECT)
RECORD(UIVibrationSequence, Type, Delay)
FIELDS(VibratorConfig, AndroidUIVibrationPresetFallbacks, AndroidVibrationEffectFallbacks,
       AndroidUsePredefinedVibrationEffectsOnTransient, EffectClickMinIntensity, EffectHeavyClickMinIntensity,
       AndroidHapticFeedbackFallbacks, AndroidDefaultTransientVibrationDuration)

bool Vibrator::Enabled() {
  if (!isOn) {
    auto config = Config();
    isOn = config && config->Enabled();
  }
  return *isOn;
}

bool Vibrator::CanRunVibration() { return Enabled() && !Jorbitt::PauseStateManager::Paused.Value(); }

bool Vibrator::Vibrate(float intensity, float sharpness) {
  if (!CanRunVibration()) return false;
  if (Platform) return Platform->VibrateTransient(intensity, sharpness);
  LogOf("Vibrator").DebugFormat("Vibrated with intensity {0}, sharpness {1}", intensity, sharpness);
  return false;
}

bool Vibrator::Vibrate(float duration, float intensity, float sharpness) {
  if (!CanRunVibration()) return false;
  if (Platform) return Platform->VibrateContinuous(intensity, sharpness, duration);
  LogOf("Vibrator")
      .DebugFormat("Vibrated: {0} seconds, with intensity {1} and sharpness {2}", duration, intensity, sharpness);
  return false;
}

bool Vibrator::Vibrate(UIVibrationType type) {
  if (!CanRunVibration()) return false;
  if (Platform) return Platform->VibrateImpactFeedback(type);
  LogOf("Vibrator").DebugFormat("Vibrated: {0}", type);
  return false;
}

bool Vibrator::Vibrate(UIVibrationPreset preset) {
  if (!CanRunVibration()) return false;
  if (Platform) return Platform->VibrateNotificationFeedback(preset);
  LogOf("Vibrator").DebugFormat("Vibration preset: {0}", preset);
  return false;
}

void Vibrator::Vibrate(const List<UIVibrationSequence>& steps) {
  if (CanRunVibration()) Jorbitt::RoutineExtensions::Start(Play(steps, cancels));
}

Routine Vibrator::Play(List<UIVibrationSequence> steps, int started) {
  for (auto& step : steps) {
    if (step.Delay > 0) co_await RealSeconds{step.Delay};
    if (cancels != started || !CanRunVibration()) co_return;
    Vibrate(step.Type);
  }
}

void Vibrator::Cancel() {
  if (Enabled()) StopAll();
}

void Vibrator::StopAll() {
  ++cancels;
  if (Platform) Platform->StopVibration();
  LogOf("Vibrator").Debug("Vibrations are cancelled");
}

void Vibrator::OnInitialize(Jorbitt::ResultCallback setResult) {
  auto& android = AndroidVibratorPlatform::Instance();
  bool works = android.TryInitialize();
  Platform = works ? &android : nullptr;
  SetFailureReason(works ? Jorbitt::FailureReason::Unknown : Jorbitt::FailureReason::ThirdParty);
  Jorbitt::PauseStateManager::Paused.Unsubscribe(this, &Vibrator::OnPaused);
  Jorbitt::PauseStateManager::Paused.Subscribe(this, &Vibrator::OnPaused);
  setResult(works ? InitializationResult::Initialized : InitializationResult::FailedToInitialize);
}

void Vibrator::OnPaused(bool, bool isPaused) {
  if (isPaused) StopAll();
}

void VibratorDebugger::AddFloat(const std::string& name, float& value) {
  AddOptionalView(
      name, [&value] { return Value(value); }, [&value](const Value& next) { value = next.Get<float>(); });
}

void VibratorDebugger::InitializeOptionalParameters() {
  using Android = AndroidVibratorPlatform;
  AddOptionalView("CanVibrate", [] { return Value(Vibrator::CanVibrate()); });
  for (auto [name, flag] : {std::pair{"SupportVibrationEffect", &Android::SupportVibrationEffect},
                            {"SupportPredefinedEffect", &Android::SupportPredefinedEffect},
                            {"HasAmplitudeControl", &Android::HasAmplitudeControl},
                            {"SupportVibrationCompositionEffect", &Android::SupportVibrationCompositionEffect},
                            {"SupportOverrideGlobalSetting", &Android::SupportOverrideGlobalSetting}})
    AddOptionalView(name, [flag = flag] { return Value(*flag); });
  AddFloat("Duration", duration), AddFloat("Intensity", intensity), AddFloat("Sharpness", sharpness);
  AddOptionalButton("Transient", [this] { Vibrator::Vibrate(intensity, sharpness); });
  AddOptionalButton("Continuous", [this] { Vibrator::Vibrate(duration, intensity, sharpness); });
  for (auto [name, type] : {std::pair{"SOFT", UIVibrationType::Soft},
                            {"SELECTION", UIVibrationType::Selection},
                            {"LIGHT", UIVibrationType::Light},
                            {"MEDIUM", UIVibrationType::Medium},
                            {"RIGID", UIVibrationType::Rigid},
                            {"HEAVY", UIVibrationType::Heavy}})
    AddOptionalButton(name, [type = type] { Vibrator::Vibrate(type); });
  for (auto [name, preset] : {std::pair{"SUCCESS", UIVibrationPreset::Success},
                              {"WARNING", UIVibrationPreset::Warning},
                              {"ERROR", UIVibrationPreset::Error}})
    AddOptionalButton(name, [preset = preset] { Vibrator::Vibrate(preset); });
  AddFloat("Scale", scale);
  AddOptionalView(
      "Delay", [this] { return Value(delay); }, [this](const Value& next) { delay = next.Get<int>(); });
  for (auto primitive : {Primitive::PRIMITIVE_CLICK, Primitive::PRIMITIVE_LOW_TICK, Primitive::PRIMITIVE_QUICK_FALL,
                         Primitive::PRIMITIVE_QUICK_RISE, Primitive::PRIMITIVE_SLOW_RISE, Primitive::PRIMITIVE_SPIN,
                         Primitive::PRIMITIVE_THUD, Primitive::PRIMITIVE_TICK})
    AddOptionalButton(EnumName(primitive), [this, primitive] {
      VibrationEffectComposition::VibrateComposite({{primitive, scale >= 0 ? std::optional(scale) : std::nullopt,
                                                     delay >= 0 ? std::optional(delay) : std::nullopt}});
    });
  for (auto effect : {VibrationEffectConstants::EFFECT_CLICK, VibrationEffectConstants::EFFECT_TICK,
                      VibrationEffectConstants::EFFECT_HEAVY_CLICK, VibrationEffectConstants::EFFECT_DOUBLE_CLICK})
    AddOptionalButton(EnumName(effect), [effect] { VibrationEffect::VibratePredefined(effect); });
  using Key = HapticFeedbackConstants;
  for (auto [name, key] : {std::pair{"LONG_PRESS", Key::LONG_PRESS},
                           {"VIRTUAL_KEY", Key::VIRTUAL_KEY},
                           {"CONTEXT_CLICK", Key::CONTEXT_CLICK},
                           {"KEYBOARD_TAP", Key::KEYBOARD_PRESS},
                           {"CLOCK_TICK", Key::CLOCK_TICK},
                           {"KEYBOARD_RELEASE", Key::KEYBOARD_RELEASE},
                           {"TEXT_HANDLE_MOVE", Key::TEXT_HANDLE_MOVE},
                           {"GESTURE_START", Key::GESTURE_START},
                           {"GESTURE_END", Key::GESTURE_END},
                           {"CONFIRM", Key::CONFIRM},
                           {"REJECT", Key::REJECT},
                           {"VIRTUAL_KEY_RELEASE", Key::VIRTUAL_KEY_RELEASE}})
    AddOptionalButton(std::string("HF_") + name, [key = key] { HapticFeedback::Feedback(key, false); });
}

}  // namespace PellucorGames::VibratorModule
