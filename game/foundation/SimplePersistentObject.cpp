#include "engine/scene/Scene.hpp"

namespace PellucorGames::Jorbitt {

// Lets its object survive every scene.
class SimplePersistentObject : public Component {
 public:
  void OnCreated() override { Scenes::KeepAcrossScenes(object); }

  COMPONENT(SimplePersistentObject, Component)
};
FIELDS(SimplePersistentObject)

}  // namespace PellucorGames::Jorbitt
