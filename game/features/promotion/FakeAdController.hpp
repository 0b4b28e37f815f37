#pragma once
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/config/ContentConfigs.hpp"

namespace Core::UI {

class OfflineAdUnitController;

// Promotes another of the maker's games where no ad can be had: a film, then an end card. The exit skips the film, and
// leaves the end card; each time it comes late.
class FakeAdController : public Component {
 public:
  // The callback comes when the player has closed the ad. Without such a film the last one of the game is shown.
  void SetAd(Ref<Canvas> canvas, Configs::PromoGameType id, int currentIndex, std::function<void()> callback);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  enum Phase { Film = 0, EndCard = 1 };

  void ReadExitDelays();
  void DisplayAd(int currentIndex);
  void OnAdLoaded(Ref<SceneObject> unit, const std::string& address, int index);
  void OnVideoDisplayReturn(bool success, double clipLength);
  void DisplayEndCard();
  void DisplayExitButton() { _exitButton->object->SetActive(true); }
  void DisplayExitButtonAfter(float seconds);
  void OnExitButtonClick();
  void OnStoreButtonClick();
  void OpenStore();
  void OnBack(const std::string& activeUi);

  Ref<Button> _exitButton, _storeButton;
  Ref<SceneObject> _root;
  Ref<OfflineAdUnitController> _adUnit;
  Ref<Configs::FakeAdConfig> _config;
  std::optional<Configs::FakeAdInfo> _data;
  Configs::PromoGameType _promoGameType = Configs::PromoGameType::None;
  std::function<void()> _callbackAction;
  Phase _phaseIndex = Film;
  Ref<Canvas> _canvas;
  int _exitButtonDelay = 5, _endCardExitButtonDelay = 3;  // seconds
  Ref<SceneObject> _handle;                               // the copy that was loaded
  Handle exitButtonCall, endCardCall;

  COMPONENT(FakeAdController, Component)
};

}  // namespace Core::UI
