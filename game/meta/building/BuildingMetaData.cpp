/*
 * Looks up maps in their row and stores what the player has built. A place in the row leads to a
 * map id and the id to its record, whereas progress lies in Preferences under the place, not the
 * id. The stored current index joins the two, as it selects both the record and the progress that
 * belong to the map being built.
 */
#include "game/meta/building/BuildingMetaData.hpp"

#include "engine/data/Format.hpp"
#include "engine/data/Preferences.hpp"

namespace Core {

namespace Configs {

RECORD(MetaMapInformation, Name, Music, Cost, TaskCount, MapReady)
FIELDS(BuildingMetaMapData, MetaMapInformations, MapOrder)

using namespace Managers::BuildingMetaProgressData;

const MetaMapInformation* BuildingMetaMapData::GetMetaMapInformation(int targetMapIndex) const {
  // If MapOrder holds 7 at place 0, place 0 gives the record with id 7. Either lookup can miss,
  // and callers get null in both cases.
  auto id = MapOrder.Find(targetMapIndex);
  return id ? MetaMapInformations.Find(*id) : nullptr;
}
const MetaMapInformation* BuildingMetaMapData::CurrentMap() const { return GetMetaMapInformation(CurrentMapIndex()); }
bool BuildingMetaMapData::IsMapAvailable(int nextMapIndex) const {
  auto map = GetMetaMapInformation(nextMapIndex);
  return map && map->MapReady;
}
bool BuildingMetaMapData::IsNextMapAvailable() const { return IsMapAvailable(CurrentMapIndex() + 1); }
// Turns false again once the data gains a ready map behind the last completed one.
bool BuildingMetaMapData::IsAllBuilt() const { return GetMapCompleted(CurrentMapIndex()) && !IsNextMapAvailable(); }

}  // namespace Configs

namespace Managers {

namespace {

// Players' saved values lie under these exact spellings. A changed letter would make the game lose
// sight of them.
constexpr const char *MapIndexKey = "MetaCurentMapIndex", *TokenLevelKey = "LastTokenGainedLevel";

std::string MapCompletedKey(int mapIndex) { return Format("MetaMapCompleted_{0}", mapIndex); }
// Task 4 of the map at place 1 is kept under "MetaTaskProgress_1_4". As the place is part of the
// key, a reordered MapOrder would tie saved steps to other maps.
std::string TaskProgressKey(int mapIndex, int taskId) { return Format("MetaTaskProgress_{0}_{1}", mapIndex, taskId); }

}  // namespace

int BuildingMetaProgressData::CurrentMapIndex() { return Preferences::GetInt(MapIndexKey); }
void BuildingMetaProgressData::SetCurrentMapIndex(int mapIndex) { Preferences::SetInt(MapIndexKey, mapIndex); }
int BuildingMetaProgressData::LastTokenGainedLevel() { return Preferences::GetInt(TokenLevelKey); }
void BuildingMetaProgressData::SetLastTokenGainedLevel(int level) { Preferences::SetInt(TokenLevelKey, level); }
bool BuildingMetaProgressData::GetMapCompleted(int mapIndex) {
  return Preferences::GetInt(MapCompletedKey(mapIndex)) == 1;
}
void BuildingMetaProgressData::SetMapCompleted(int mapIndex, bool completed) {
  // The bool is stored as 1 or 0, which is why the getter compares with 1.
  Preferences::SetInt(MapCompletedKey(mapIndex), completed);
}
int BuildingMetaProgressData::GetTaskProgress(int mapIndex, int taskId) {
  return Preferences::GetInt(TaskProgressKey(mapIndex, taskId));
}
void BuildingMetaProgressData::SetTaskProgress(int mapIndex, int taskId, int progress) {
  Preferences::SetInt(TaskProgressKey(mapIndex, taskId), progress);
}
int BuildingMetaProgressData::GetMetaMapProgress(int mapIndex, int taskCount) {
  int sum = 0;
  // Relies on task ids running from 0 without gaps. Steps of 3, 3, 1, 0 and 0 give 7, and five
  // finished buildings give 15, the default TaskCount.
  for (int task = 0; task < taskCount; ++task) sum += GetTaskProgress(mapIndex, task);
  return sum;
}

void SendBuildingEvent(const std::string& name, const PellucorGames::NimbrelModule::EventParameters& parameters) {
  using namespace PellucorGames::NimbrelModule;
  Nimbrel::SendCustom<IFirebaseAnalyticsService>(name, parameters);
}

}  // namespace Managers

}  // namespace Core
