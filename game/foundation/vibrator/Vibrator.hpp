/*
 * Offers static calls for vibrations in front of a replaceable platform object, with a
 * configuration that holds the fallback tables. A request can be an intensity with a sharpness, a
 * type, a preset or a list of timed steps. The calls share static state: the platform pointer, an
 * optional on/off switch and a counter that ends running sequences. Platform has to be set before
 * CanVibrate can answer true.
 */
#pragma once
#include <optional>

#include "game/foundation/Module.hpp"
#include "game/foundation/vibrator/UIVibrationType.hpp"

namespace PellucorGames::VibratorModule {

enum class UIVibrationPreset : int32_t { Warning = 0, Error = 1, Success = 2 };

struct UIVibrationSequence {
  UIVibrationType Type = UIVibrationType::Soft;
  float Delay = 0;  // seconds before this step
};

// The platform's own numbers.
enum class VibrationEffectConstants : int32_t {
  EFFECT_CLICK = 0,
  EFFECT_DOUBLE_CLICK = 1,
  EFFECT_TICK = 2,
  EFFECT_HEAVY_CLICK = 5
};
enum class HapticFeedbackConstants : int32_t {
  LONG_PRESS = 0,
  VIRTUAL_KEY = 1,
  CONTEXT_CLICK = 2,
  KEYBOARD_PRESS = 3,
  // Same number as KEYBOARD_PRESS, so the two compare equal and one switch cannot have a case for
  // both.
  KEYBOARD_TAP = 3,
  CLOCK_TICK = 4,
  KEYBOARD_RELEASE = 7,
  VIRTUAL_KEY_RELEASE = 8,
  TEXT_HANDLE_MOVE = 9,
  GESTURE_START = 12,
  GESTURE_END = 13,
  CONFIRM = 16,
  REJECT = 17
};

class VibratorConfig : public Jorbitt::OfflineModuleConfig {
 public:
  using Type = UIVibrationType;
  using Effect = VibrationEffectConstants;

  // Each delay is a wait before its own step, so they add up: Error plays at 0, 0.125, 0.25 and
  // 0.375 seconds.
  OrderedMap<UIVibrationPreset, List<UIVibrationSequence>> AndroidUIVibrationPresetFallbacks{
      {UIVibrationPreset::Success, {{Type::Medium, 0}, {Type::Heavy, 0.15f}}},
      {UIVibrationPreset::Warning, {{Type::Heavy, 0}, {Type::Medium, 0.175f}}},
      {UIVibrationPreset::Error,
       {{Type::Medium, 0}, {Type::Medium, 0.125f}, {Type::Heavy, 0.125f}, {Type::Soft, 0.125f}}}};
  // Six types share three effects; EFFECT_DOUBLE_CLICK is not reached from this table.
  OrderedMap<UIVibrationType, VibrationEffectConstants> AndroidVibrationEffectFallbacks{
      {Type::Soft, Effect::EFFECT_TICK},         {Type::Selection, Effect::EFFECT_TICK},
      {Type::Light, Effect::EFFECT_TICK},        {Type::Medium, Effect::EFFECT_CLICK},
      {Type::Rigid, Effect::EFFECT_HEAVY_CLICK}, {Type::Heavy, Effect::EFFECT_HEAVY_CLICK}};
  bool AndroidUsePredefinedVibrationEffectsOnTransient = true;
  // Keep 0 <= click <= heavy click <= 1, or the ranges built from them below run backwards.
  float EffectClickMinIntensity = 0.33f, EffectHeavyClickMinIntensity = 0.66f;
  OrderedMap<VibrationEffectConstants, HapticFeedbackConstants> AndroidHapticFeedbackFallbacks{
      {Effect::EFFECT_TICK, HapticFeedbackConstants::LONG_PRESS},
      {Effect::EFFECT_DOUBLE_CLICK, HapticFeedbackConstants::VIRTUAL_KEY},
      {Effect::EFFECT_CLICK, HapticFeedbackConstants::VIRTUAL_KEY},
      {Effect::EFFECT_HEAVY_CLICK, HapticFeedbackConstants::VIRTUAL_KEY}};
  // An integer in milliseconds, while the delays of sequences are floats in seconds.
  int64_t AndroidDefaultTransientVibrationDuration = 40;  // milliseconds

  // The three ranges meet without a gap: by default 0 to 0.33, 0.33 to 0.66 and 0.66 to 1.
  Vector2 EffectTick() const { return {0, EffectClickMinIntensity}; }
  Vector2 EffectClick() const { return {EffectClickMinIntensity, EffectHeavyClickMinIntensity}; }
  Vector2 EffectHeavyClick() const { return {EffectHeavyClickMinIntensity, 1}; }

  COMPONENT(VibratorConfig, Jorbitt::OfflineModuleConfig)
};

struct IVibratorPlatform {
  virtual ~IVibratorPlatform() = default;
  virtual bool TryInitialize() = 0;
  virtual bool CanVibrate() const = 0;
  virtual bool VibrateTransient(float intensity, float sharpness) = 0;
  virtual bool VibrateContinuous(float intensity, float sharpness, float duration) = 0;
  virtual bool VibrateImpactFeedback(UIVibrationType type) = 0;
  virtual bool VibrateNotificationFeedback(UIVibrationPreset preset) = 0;
  virtual void StopVibration() = 0;
};

class VibratorDebugger;

// The one place to ask for vibrations. Without a vibrator every request is logged and answers false.
class Vibrator : public Jorbitt::Module<Vibrator, VibratorConfig, VibratorDebugger> {
 public:
  // The switch of this run; first that of the configuration.
  static bool Enabled();
  // Fills the optional even when on is false, so switched off stays different from not chosen yet.
  static void SetEnabled(bool on) { isOn = on; }
  static inline IVibratorPlatform* Platform = nullptr;
  // The null test comes first, which allows the question before a platform is set.
  static bool CanVibrate() { return Platform && Platform->CanVibrate(); }
  static bool CanRunVibration();

  static bool Vibrate(float intensity, float sharpness);
  // Duration comes first here. Leaving out one argument still compiles, but picks the overload
  // without a duration.
  static bool Vibrate(float duration, float intensity, float sharpness);
  static bool Vibrate(UIVibrationType type);
  static bool Vibrate(UIVibrationPreset preset);
  // The first step without a delay comes inside this call.
  static void Vibrate(const List<UIVibrationSequence>& steps);
  static void Cancel();

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override;

 private:
  void OnPaused(bool init, bool isPaused);
  static void StopAll();
  // Takes the list by value: a coroutine outlives the call, and a reference could dangle after its
  // first wait.
  static Routine Play(List<UIVibrationSequence> steps, int started);

  static inline std::optional<bool> isOn;
  // A sequence started at 3 ends once this is 4, while one started at 4 plays on. A plain flag
  // could not tell them apart.
  static inline int cancels = 0;  // a sequence ends when this has grown since its start
};

class VibratorDebugger : public Jorbitt::ModuleDebugger<VibratorDebugger, Vibrator, VibratorConfig> {
 protected:
  void InitializeOptionalParameters() override;

 private:
  void AddFloat(const std::string& name, float& value);

  float duration = 0, intensity = 0, sharpness = 0, scale = 1;
  int delay = 0;
};

}  // namespace PellucorGames::VibratorModule
