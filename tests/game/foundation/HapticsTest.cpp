/*
 * Checks which vibration call a phone gets for a wish of the game. Phone turns the single
 * AndroidVibrator into a device with a given API level and abilities and sets the platform up on
 * it again. The tests then wish for something through Vibrator and read the recorded calls. What
 * Phone returns is the same object each time, so a later call changes what an earlier reference
 * sees.
 */
#include "engine/app/App.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/foundation/vibrator/AndroidVibratorPlatform.hpp"
#include "services/haptics/AndroidVibrator.hpp"
#include "tests/support/Test.hpp"

using namespace PellucorGames::VibratorModule;
using Impact = UIVibrationType;

namespace {

AndroidVibrator& Phone(int apiLevel, bool hasAmplitudeControl = true, bool feedbackWorks = true) {
  auto& phone = AndroidVibrator::Instance();
  phone.Reset();
  phone.apiLevel = apiLevel, phone.hasVibrator = true;
  phone.hasAmplitudeControl = hasAmplitudeControl, phone.feedbackWorks = feedbackWorks;
  // The version is remembered from the phone before, so it has to be forgotten before
  // TryInitialize looks at the new one.
  AndroidVibratorPlatform::SDKVersion.reset();
  AndroidVibratorPlatform::Instance().TryInitialize();
  Vibrator::Platform = &AndroidVibratorPlatform::Instance();
  return phone;
}

// What the phone was last asked for.
std::string Last(AndroidVibrator& phone) {
  // A call reads like \"OneShot 40 127\": the operation, then its arguments in order.
  if (phone.Calls().empty()) return "";
  auto& call = phone.Calls().back();
  auto text = call.operation;
  for (auto& value : call.arguments) text += " " + value.ToText();
  return text;
}

TEST(Haptics, EachPhoneGivesItsBest) {
  struct Case {
    int api;
    bool feedbackWorks;
    const char* impact;
  };
  // From best to plainest: a predefined effect, the system's feedback, a one-shot where that
  // feedback fails, and the old call below API level 26, which has no VibrationEffect.
  for (auto& one : {Case{33, true, "Predefined 5"}, Case{28, true, "HapticFeedback"}, Case{28, false, "OneShot 40 -1"},
                    Case{25, false, "Legacy 40"}}) {
    auto& phone = Phone(one.api, true, one.feedbackWorks);
    EXPECT_TRUE(Vibrator::Vibrate(Impact::Heavy));
    EXPECT_TRUE(Last(phone).starts_with(one.impact)) << one.api << Last(phone);
  }
  auto& phone = Phone(33);
  for (auto [intensity, effect] :
       {std::pair(0.329f, "Predefined 2"), std::pair(0.5f, "Predefined 0"), std::pair(0.66f, "Predefined 5")}) {
    Vibrator::Vibrate(intensity, 0.0f);
    EXPECT_EQ(Last(phone), effect);
  }
  Vibrator::Config()->AndroidUsePredefinedVibrationEffectsOnTransient = false;
  Vibrator::Vibrate(0.5f, 0.0f);
  // Half of 255 is 127.5, cut down to 127.
  EXPECT_EQ(Last(phone), "OneShot 40 127");
  Vibrator::Vibrate(0.25f, 1.0f, 0.0f);
  // With three values the first is the duration: 0.25 seconds are 250 milliseconds, at the full
  // strength of 255.
  EXPECT_EQ(Last(phone), "OneShot 250 255");
  EXPECT_THROW(VibrationEffect::VibrateOneShot(5, 256), InvalidArgument);
}

TEST(Haptics, SequencesEndWithThePause) {
  auto& phone = Phone(33);
  // It has to exist before the focus changes, or nobody would tell the vibrator of the pause.
  PellucorGames::Jorbitt::PauseStateManager::Instance();
  Vibrator::Instance().Initialize();
  Vibrator::Vibrate(UIVibrationPreset::Error);
  Engine::Step();
  auto count = [&] {
    int taps = 0;
    for (auto& call : phone.Calls()) taps += call.operation == "Predefined";
    return taps;
  };
  EXPECT_EQ(count(), 1);
  Engine::Run(0.15f);
  EXPECT_EQ(count(), 2);
  App::SetFocus(false);
  Engine::Run(1);
  // The sequence is dropped and not merely held up: a whole second adds no tap.
  EXPECT_EQ(count(), 2);
  EXPECT_FALSE(Vibrator::Vibrate(Impact::Heavy));
  App::SetFocus(true);
  EXPECT_TRUE(Vibrator::Vibrate(Impact::Heavy));
  Vibrator::SetEnabled(false);
  EXPECT_FALSE(Vibrator::Vibrate(Impact::Heavy));
}

}  // namespace
