/*
 * Runs the buildings of one map: a tap pays for a step, saves it at once and then plays the change
 * from the old look to the new one. The saved progress is what counts, and the animation only
 * follows it. The buildings report to their map, which turns the events into speech and, after the
 * last step has been shown, into the completion of the map. PrepareMap has to come before the
 * first tap, since it sets the prices and connects the events.
 */
#include "game/meta/building/BuildingMap.hpp"

#include "engine/animation/Tween.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/dreskel/ClipNames.hpp"
#include "game/meta/building/BuildingMetaCurrencyManager.hpp"
#include "game/meta/building/BuildingMetaData.hpp"

namespace Core::UI {

FIELDS(BuildingTaskController, ID, ruin, button, Objects, dots, costText, effect, DoneText, TryDoingTask)
FIELDS(BuildingMap, _taskControllers, DoneText)

using Managers::AudioManager;
using Managers::BuildingMetaCurrencyManager;
using namespace Managers::BuildingMetaProgressData;
using PellucorGames::VibratorModule::UIVibrationType;

namespace {

// From the tap to TaskCompleted a step takes 0.3 + 0.1 + 0.875 = 1.275 seconds. The growing runs
// within the 0.875, so about 0.375 remain to look at the result.
constexpr float DustSeconds = 0.3f, TearDownSeconds = 0.1f, GrowSeconds = 0.5f, AdmireSeconds = 0.875f,
                ButtonLeavesSeconds = 0.35f, SpeechSeconds = 4;

}  // namespace

void BuildingTaskController::Initialize(int stepCost) {
  cost = stepCost;
  costText->text = std::to_string(cost);
  ShowStage(GetTaskProgress(CurrentMapIndex(), ID));
}

// Turns a number of steps into a look. With three objects, 0 gives the ruin, 2 gives Objects[1]
// and 4 gives null.
Ref<SceneObject> BuildingTaskController::Stage(int progress) const {
  if (progress <= 0) return ruin;
  return progress <= Objects.Count() ? Objects[progress - 1] : nullptr;
}
void BuildingTaskController::ShowStage(int progress) {
  for (int stage = 0; stage <= Objects.Count(); ++stage) Stage(stage)->SetActive(stage == progress);
  // A build that was broken off can leave a look at scale 0 or somewhere between, so the scale is
  // restored as well.
  if (auto shown = Stage(progress)) shown->localScale = {1, 1, 1};
  ShowButton(progress);
  button->SetActive(progress < StepsOfTask);
}
void BuildingTaskController::ShowButton(int progress) {
  for (int i = 0; i < dots.Count(); ++i) dots[i]->SetActive(i < progress);
}

void BuildingTaskController::TryDoingTask() {
  Managers::SendBuildingEvent("buildingMeta_buildClick");
  int map = CurrentMapIndex(), progress = GetTaskProgress(map, ID);
  // Comes before the payment, so a tap during the animation or on a finished building costs
  // nothing.
  if (isBuilding || progress >= StepsOfTask) return;
  auto audio = AudioManager::Instance();
  if (!BuildingMetaCurrencyManager::SpendCurrency(cost)) {
    audio->PlaySfx(ClipNames::Click);
    audio->Vibrate(UIVibrationType::Heavy);
    return TaskFailed.Raise();
  }
  // Together with the payment: whatever ends the game or the screen now, the step is built.
  SetTaskProgress(map, ID, progress + 1);
  // The step is already saved here, so the sum sent with the event includes it.
  if (progress + 1 == StepsOfTask)
    Managers::SendBuildingEvent("buildingMeta_built", {{"BuildingCount", GetMetaMapProgress(map)}});
  audio->PlaySfx(ClipNames::BuildingTaskDone);
  audio->Vibrate(UIVibrationType::Soft);
  Start(Build(progress));
}

Routine BuildingTaskController::Build(int progress) {
  isBuilding = true;
  effect->Play();
  co_await Seconds{DustSeconds};
  Tweens::Scale(Stage(progress), 0, TearDownSeconds);
  co_await Seconds{TearDownSeconds};
  // From here on progress is the new number of steps: the lines above deal with the look that
  // goes, those below with the one that comes.
  Stage(progress++)->SetActive(false);
  ShowButton(progress);
  if (progress >= StepsOfTask)
    Tweens::Scale(button, 0, ButtonLeavesSeconds)->SetEase(Ease::InBack)->OnComplete([button = button] {
      button->SetActive(false);
    });
  auto stage = Stage(progress);
  stage->SetActive(true);
  stage->localScale = {};
  Tweens::Scale(stage, 1, GrowSeconds)->SetEase(Ease::OutBack);
  co_await Seconds{AdmireSeconds};
  // Cleared before the event, because OnTaskCompleted asks IsAnyBuilding, and this building would
  // otherwise still count as busy and hold back the completion of the map.
  isBuilding = false;
  TaskCompleted.Raise(progress);
}

// What was under way is there when it is seen again.
void BuildingTaskController::OnDisabled() {
  // The flag is cleared here because a Build that was cut short does not reach its own reset, and
  // TryDoingTask refuses taps while it is set.
  if (std::exchange(isBuilding, false)) ShowStage(GetTaskProgress(CurrentMapIndex(), ID));
}

void BuildingMap::PrepareMap(int cost, int taskCount) {
  _taskCount = taskCount;
  for (auto& task : _taskControllers) {
    task->TaskCompleted.Add(this, [this, task](int progress) { OnTaskCompleted(*task, progress); });
    task->TaskFailed.Add(this, [this] { TaskFailed.Raise(); });
    task->Initialize(cost);
  }
}

bool BuildingMap::IsAnyBuilding() const {
  return std::any_of(_taskControllers.begin(), _taskControllers.end(), [](auto& task) { return task->IsBuilding(); });
}
void BuildingMap::OnTaskCompleted(const BuildingTaskController& task, int progress) {
  if (progress < StepsOfTask) return;
  // Steps count from the tap on, so the last one to be seen completes the place.
  bool isComplete = GetMetaMapProgress(CurrentMapIndex()) == _taskCount && !IsAnyBuilding();
  BuilderSpeaks.Raise(task.DoneText);
  // If two buildings play their final steps at once, the sum is already full when the first ends,
  // but the other is still building. Only the second one gets past this line.
  if (!isComplete) return;
  // The delay leaves the building's own text, raised just above, on show before the map's text
  // replaces it.
  Later(this, SpeechSeconds, [this] { BuilderSpeaks.Raise(DoneText); });
  MapCompleted.Raise();
}

}  // namespace Core::UI
