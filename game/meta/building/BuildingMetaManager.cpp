/*
 * Loads the table of maps, then the current map's template and, once that map is complete, the
 * next one ahead of time. The manager first counts as initialized when the current template has
 * arrived. AdvanceMapReference takes the preloaded template or waits for it, and raises
 * MapReferenceAdvanced at the end. The stored index moves only with a next template at hand, so
 * index and template change together.
 */
#include "game/meta/building/BuildingMetaManager.hpp"

#include "engine/assets/Assets.hpp"
#include "engine/data/Format.hpp"

namespace Core::Managers {

FIELDS(BuildingMetaManager)

using Configs::BuildingMetaMapData;
using UI::BuildingMap;
using namespace BuildingMetaProgressData;

void BuildingMetaManager::Initialize(int startLevel) {
  MetaStartLevel = startLevel;
  Assets::LoadAsync<BuildingMetaMapData>(std::string("Config/") + AddressableLabel,
                                         [self = Ref<BuildingMetaManager>(this)](Ref<BuildingMetaMapData> data) {
                                           if (!self) return;
                                           if (!data) return LogOf(*self).Error("There is no data of the maps.");
                                           self->MapData = data;
                                           // Both loads read MapData, so it has to be set first.
                                           // The second does nothing unless the current map is
                                           // already marked as completed and a ready one follows.
                                           self->LoadCurrentMapReference();
                                           self->LoadNextMapReference();
                                         });
}

void BuildingMetaManager::LoadMap(int mapIndex, OnLoaded onLoaded) {
  if (!MapData->GetMetaMapInformation(mapIndex)) {
    LogOf(*this).ErrorFormat("There is no map {0} in the row.", mapIndex);
    return onLoaded(nullptr);
  }
  // The number is the map id plus one, padded to four digits: id 7 gives "MetaMap_0008". The check
  // above ensures that MapOrder has an entry for this place.
  auto address = Format("MetaMap_{0:0000}", MapData->MapOrder[mapIndex] + 1);
  Assets::LoadAsync<BuildingMap>("Maps/" + address,
                                 [self = Ref<BuildingMetaManager>(this), address, onLoaded](Ref<BuildingMap> map) {
                                   if (!self) return;
                                   if (!map) LogOf(*self).Error(address + " not found");
                                   // Null is passed on too, since the receiver may have a state to
                                   // clear, such as _loadingNextMap.
                                   onLoaded(map);
                                 });
}

// An answer counts only as long as its map is still the current one.
void BuildingMetaManager::LoadCurrentMapReference() {
  LoadMap(CurrentMapIndex(), [this, index = CurrentMapIndex()](Ref<BuildingMap> map) {
    if (!map || index != CurrentMapIndex()) return;
    _currentMapReference = map;
    IsMapReferenceLoaded = true;
    SetManagerInitialized();
  });
}

void BuildingMetaManager::LoadNextMapReference() {
  int index = CurrentMapIndex();
  if (_loadingNextMap || !GetMapCompleted(index) || !MapData->IsNextMapAvailable()) return;
  _loadingNextMap = true;
  LoadMap(index + 1, [this, index](Ref<BuildingMap> map) {
    // Reset before the index is compared, even for a failed or outdated load, because AwaitNextMap
    // waits for this flag alone.
    _loadingNextMap = false;
    if (index == CurrentMapIndex()) _nextMapReference = map;
  });
}

void BuildingMetaManager::AdvanceMapReference() {
  // With a preloaded template the event is raised within this very call, so listeners must be
  // added beforehand.
  if (_nextMapReference) return OnNextMapReady();
  IsMapReferenceLoaded = false;
  // If a load is already under way, this starts no second one and the routine waits for the first.
  // If there is nothing to load, the wait ends with the old map kept.
  LoadNextMapReference();
  Start(AwaitNextMap());
}
Routine BuildingMetaManager::AwaitNextMap() {
  co_await Until{[this] { return !_loadingNextMap; }};
  OnNextMapReady();
}

void BuildingMetaManager::OnNextMapReady() {
  if (_nextMapReference) {
    SetCurrentMapIndex(CurrentMapIndex() + 1);
    // Emptying the slot keeps the next advance from taking the same template again.
    _currentMapReference = std::exchange(_nextMapReference, nullptr);
  }
  IsMapReferenceLoaded = true;
  MapReferenceAdvanced.Raise();
}

}  // namespace Core::Managers
