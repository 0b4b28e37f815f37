#pragma once
#include "engine/text/Text.hpp"
#include "game/meta/FooterPanelController.hpp"
#include "game/meta/HeaderShopButtonController.hpp"
#include "game/player/UserModel.hpp"

namespace Core::UI {

// The bars around every screen: above the coins and the buttons that a screen asks for, below the tabs. They follow
// each change of screen.
class HeaderFooterController : public Component {
 public:
  static inline Event<bool> OnHeaderInUse;  // a screen has asked for coins or a button there
  Ref<SceneObject> IconMoveTarget;          // where flying icons go

  bool IsFooterActive() const;
  void SetIsFooterActive(bool on);
  // Locked tabs answer a tap only with a message.
  bool IsLocked() const { return _footerPanel && !_footerPanel->IsInteractable(); }
  void SetIsLocked(bool on);

  // A button shows while any screen asks for it, by its name.
  bool TrySetBackButtonActive(const std::string& uiName, bool isActive);
  bool TrySetShopButtonActive(const std::string& uiName, bool isActive, bool interactable);

  void RefreshHeaderAndFooter(HeadGuiState headState, GuiState state);
  // Before a screen opens: where the tabs stay in sight it ends at the same height.
  void Place(SceneObject& screen, HeadGuiState headState, GuiState state) const;
  void OnFooterButtonClick(FooterElementType element);
  void PerformHomeClick();
  void PerformMetaButtonClick();

  void OnCreated() override;

 private:
  void ListenToButtons();
  void OpenTab(FooterElementType element);
  void SetGuiState(GuiState state);
  void ShowCoins(const Models::UserModel& user);
  void TellIfInUse();
  static bool IsBuildingMetaOpen();

  Ref<FooterPanelController> _footerPanel;
  Ref<Button> _buildingMetaButton, _backButton;
  Ref<HeaderShopButtonController> _shopButton;
  Ref<TextGraphic> _coinText;
  float bannerRoom = 0;                               // as the tabs have found it: it may be changed from outside
  bool _innerGuiStateChangeLock = false;              // while a tapped tab opens its screen
  OrderedMap<std::string, bool> _isShopButtonActive;  // whether it may be tapped
  List<std::string> _isBackButtonActive;

  COMPONENT(HeaderFooterController, Component)
};

}  // namespace Core::UI
