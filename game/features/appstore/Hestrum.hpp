#pragma once
#include "engine/time/Date.hpp"
#include "game/foundation/Module.hpp"

namespace PellucorGames::HestrumModule {

class HestrumConfig : public Jorbitt::ModuleConfig {
 public:
  bool InternetRequired() const override { return true; }
  void OnValidate() override;

  bool forceUpdate = false;
  std::string minimumVersion;                   // older ones see the popup
  Ref<engine::SceneObject> hestrumPopupPrefab;  // has an UpdateRequiredPopup
  std::string appStoreLink, playStoreLink;      // the game's pages
  bool _androidSystemBackButtonEnabled = true;  // skips a version that may be skipped

  COMPONENT(HestrumConfig, Jorbitt::ModuleConfig)
};

class HestrumDebugger;

// The update gate: whether this version may still be played. A forced update never lets the start end.
class Hestrum : public Jorbitt::Module<Hestrum, HestrumConfig, HestrumDebugger>, public Jorbitt::IUserResponseHandler {
 public:
  static void Inject();

  double UserResponseDuration() const override { return userResponseDuration; }

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override;

 private:
  void CheckVersion();
  void OnUpdateRequiredPopupClosed();

  Jorbitt::ResultCallback _setResult;
  Date _userResponseStart;
  double userResponseDuration = 0;
};

class HestrumDebugger : public Jorbitt::ModuleDebugger<HestrumDebugger, Hestrum, HestrumConfig> {
 protected:
  void InitializeRequiredParameters() override;
};

}  // namespace PellucorGames::HestrumModule
