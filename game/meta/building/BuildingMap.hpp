#pragma once
#include "engine/draw/WorldGraphics.hpp"
#include "engine/text/Text.hpp"

namespace Core::UI {

// One building. Each of its three steps is paid with hammers.
class BuildingTaskController : public Component {
 public:
  Event<int> TaskCompleted;  // the steps that it has now
  Event<> TaskFailed;        // too few hammers
  std::string DoneText;      // what the builder says in the end

  void Initialize(int cost);
  void TryDoingTask();
  bool IsBuilding() const { return isBuilding; }

  void OnDisabled() override;

 private:
  Routine Build(int progress);
  Ref<SceneObject> Stage(int progress) const;
  void ShowStage(int progress);
  void ShowButton(int progress);

  int ID = 0;  // 0 to 4
  Ref<SceneObject> ruin, button;
  List<Ref<SceneObject>> Objects;  // how it looks after each step
  List<Ref<SceneObject>> dots;
  Ref<TextGraphic> costText;
  Ref<Particles> effect;

  int cost = 1;
  bool isBuilding = false;

  COMPONENT(BuildingTaskController, Component)
};

// A place with its buildings.
class BuildingMap : public Component {
 public:
  Event<> MapCompleted, TaskFailed;
  Event<std::string> BuilderSpeaks;  // a text's key

  void PrepareMap(int cost, int taskCount);

 private:
  void OnTaskCompleted(const BuildingTaskController& task, int progress);
  bool IsAnyBuilding() const;

  List<Ref<BuildingTaskController>> _taskControllers;
  std::string DoneText;
  int _taskCount = 0;

  COMPONENT(BuildingMap, Component)
};

}  // namespace Core::UI
