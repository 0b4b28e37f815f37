#pragma once
#include "engine/scene/Component.hpp"
#include "engine/time/Date.hpp"
#include "game/startup/profile/ProfileManager.hpp"

namespace Core::Managers {

// Drives the phases of the map scene.
class GameManager : public Component {
 public:
  static inline bool DEBUG_MODE_ENABLED = false;

  // The game's present local date and time.
  static Date Now();
  static inline bool IsReady = false;  // from the first map scene on
  static inline Event<> OnReady;
  // The map takes it over when it next moves on.
  static void OnUserImportFromCloud(std::shared_ptr<UserModel> importedUser);

  // Opens the level that the player has chosen on the map.
  static void OnMapButtonClick(int levelNo);

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  ProfileUpdateHelper profileUpdateHelper;
  static inline Ref<GameManager> instance;

  COMPONENT(GameManager, Component)
};

}  // namespace Core::Managers
