#pragma once
#include "game/meta/building/BuildingMap.hpp"
#include "game/meta/building/BuildingMetaData.hpp"
#include "game/meta/building/SingletonManager.hpp"

namespace Core::Managers {

// Has the data of all maps at hand, the current map as a template, and the next one in time.
class BuildingMetaManager : public SingletonManager<BuildingMetaManager> {
 public:
  static constexpr const char* AddressableLabel = "BuildingMetaMapData";
  static inline int MetaStartLevel = 3;

  Event<> MapReferenceAdvanced;  // also when the next map could not be loaded and the old one stays
  Event<> CompletionAsked;       // by a tester: the shown map counts as built
  bool IsMapReferenceLoaded = false;
  Ref<Configs::BuildingMetaMapData> MapData;

  // Again when newer settings arrive.
  void Initialize(int startLevel);
  Ref<UI::BuildingMap> GetCurrentMapReference() const { return _currentMapReference; }
  // Once the current map is complete.
  void LoadNextMapReference();
  void AdvanceMapReference();

 private:
  using OnLoaded = std::function<void(Ref<UI::BuildingMap>)>;
  void LoadCurrentMapReference();
  // None, and logged, for a map that there is not.
  void LoadMap(int mapIndex, OnLoaded onLoaded);
  Routine AwaitNextMap();
  void OnNextMapReady();

  Ref<UI::BuildingMap> _currentMapReference, _nextMapReference;
  bool _loadingNextMap = false;

  COMPONENT(BuildingMetaManager, SingletonManager<BuildingMetaManager>)
};

}  // namespace Core::Managers
