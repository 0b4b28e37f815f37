/*
 * Goes through a range of levels without anyone playing and logs what each is given. Begin copies
 * the template and starts the routine on it, which waits for the profile and the remote
 * configuration, may replace the values for the dynamic order, and then makes each level current,
 * reads its question, and records it as won.
 */
#include "game/debug/DynamicLevelOrderTestRunner.hpp"

#include "engine/assets/Assets.hpp"
#include "engine/scene/Scene.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/player/ProfileManager.hpp"

namespace Core::DebugTools {

FIELDS(DynamicLevelOrderTestRunner, startLevel, levelCount, delaySeconds, overrideDynamicConfig, dynamicLevelOrder,
       dynamicLevelFrequency, hintUsedLevels)

using Managers::LevelManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

namespace {

template <class... A>
void Print(const char* text, const A&... values) {
  LogOf("DynamicLevelOrderTestRunner").InfoFormat(text, values...);
}

}  // namespace

void DynamicLevelOrderTestRunner::Begin() {
  auto object = Copy(Assets::Load<SceneObject>("Wexmoor/DynamicLevelOrderTest"), nullptr);
  auto runner = object->Get<DynamicLevelOrderTestRunner>();
  runner->Start(runner->RunSequence());
}

Routine DynamicLevelOrderTestRunner::RunSequence() {
  co_await Until{[] { return ProfileManager::Instance()->IsReady() && RemoteConfigManager::Instance()->IsReady(); }};
  auto config = RemoteConfigManager::AdmostConfig();
  if (overrideDynamicConfig) {
    Print("overriding dynamic config to {0} :: {1}", dynamicLevelOrder, dynamicLevelFrequency);
    // Written into the configuration in use, and not put back when the sequence ends.
    config->dynamicLevelOrder = dynamicLevelOrder, config->dynamicLevelFrequency = dynamicLevelFrequency;
  }
  Print("Sequence started. :: dynamicLevelOrder:{0} :: dynamicLevelFrequency:{1}", config->dynamicLevelOrder,
        config->dynamicLevelFrequency);
  Print("Levels {0}", RemoteConfigManager::LevelConfig()->hardLevels);
  // With the defaults this runs from level 1 to 20.
  for (int level = startLevel; level < startLevel + levelCount; ++level) {
    // Has to come first: the hard flag and the question read below belong to the current level.
    LevelManager::UpdateCurrentLevel(level);
    bool isHintUsed = hintUsedLevels.Contains(level), isHard = LevelManager::CurrentLevelIsHardInjected;
    UI::GameScreenController::SetIsHintUsedInThisLevel(isHintUsed);
    // Read before the progress is saved, so that the log and the profile get the question this
    // level had when it began.
    auto question = LevelManager::CurrentQuestionId;
    Print("Level {0} -> Q:{1} hardInjected:{2} hintUsedSim:{3}", level, question, isHard, isHintUsed);
    ProfileManager::Instance()->SaveLevelProgress(level, question, true);
    ProfileManager::Instance()->UpdateDynamicNoHintStreak(isHintUsed, isHard);
    co_await Seconds{delaySeconds};
  }
  Print("Sequence finished.");
  Destroy(object);
}

}  // namespace Core::DebugTools
