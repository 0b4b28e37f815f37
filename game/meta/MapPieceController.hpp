#pragma once
#include "engine/draw/Sprite.hpp"
#include "game/meta/SubContentFitter.hpp"

namespace Core::Configs {
struct MapCharacterInfo;
}

namespace Core::UI {

// One level on the map.
class MapButtonController : public Component {
  COMPONENT(MapButtonController, Component)
};

// A figure that stands beside the map's path.
class MapCharacterController : public Component {
 public:
  Ref<Sprite> InfoImage;
  List<std::string> InfoCardKeys;

  COMPONENT(MapCharacterController, Component)
};

// One page of the map.
class MapPieceController : public Component {
 public:
  List<Ref<SceneObject>> MapCharacterButtons;

  virtual void InitializeSubElements(int minLevelIndex, int maxPossibleLevelIndex,
                                     const List<Configs::MapCharacterInfo*>& characters,
                                     Ref<SceneObject> scrollableContainer) {
    (void)minLevelIndex, (void)maxPossibleLevelIndex, (void)characters, (void)scrollableContainer;
  }

  COMPONENT(MapPieceController, Component)
};

// Promotes another game above the last level.
class TopCrossPromoController : public Component {
 public:
  Ref<Utility::SubContentFitter> Fitter;
  float Spacing = 0, ActiveHeight = 0;

  COMPONENT(TopCrossPromoController, Component)
};

}  // namespace Core::UI
