#pragma once
#include "engine/core/Table.hpp"
#include "game/analytics/Nimbrel.hpp"

// The building game beside the levels: places with five buildings each, which are built one after another.
namespace Core::Configs {

struct MetaMapInformation {
  std::string Name;   // the text's key
  std::string Music;  // a file in Sounds/
  int Cost = 1;       // of one step, in hammers
  int TaskCount = 15;
  bool MapReady = false;  // else it is still to come
};

class BuildingMetaMapData : public Shared {
 public:
  OrderedMap<int, MetaMapInformation> MetaMapInformations;  // by map id
  OrderedMap<int, int> MapOrder;                            // the map id at each place of the row

  // None for a place that the data does not have.
  const MetaMapInformation* GetMetaMapInformation(int targetMapIndex) const;
  const MetaMapInformation* CurrentMap() const;
  bool IsMapAvailable(int nextMapIndex) const;
  bool IsNextMapAvailable() const;
  bool IsAllBuilt() const;

  COMPONENT(BuildingMetaMapData, Shared)
};

}  // namespace Core::Configs

namespace Core::Managers {

// What the player has built, by the map's place in the row.
namespace BuildingMetaProgressData {

constexpr int TasksOfMap = 5, StepsOfTask = 3;

int CurrentMapIndex();
void SetCurrentMapIndex(int mapIndex);
int LastTokenGainedLevel();
void SetLastTokenGainedLevel(int level);
bool GetMapCompleted(int mapIndex);
void SetMapCompleted(int mapIndex, bool completed);
int GetTaskProgress(int mapIndex, int taskId);
void SetTaskProgress(int mapIndex, int taskId, int progress);
// All steps together.
int GetMetaMapProgress(int mapIndex, int taskCount = TasksOfMap);

}  // namespace BuildingMetaProgressData

// To the maker's own figures, without a detour.
void SendBuildingEvent(const std::string& name, const PellucorGames::NimbrelModule::EventParameters& parameters = {});

}  // namespace Core::Managers
