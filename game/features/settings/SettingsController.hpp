/*
 * Declares the settings screen. The view holds just the language label; the controller holds the
 * buttons, ties them to private methods and managers, and keeps no copy of the settings
 * themselves, which live in the AudioManager and the stored preferences.
 */
#pragma once
#include "game/features/settings/SettingsButtons.hpp"
#include "game/ui/framework/Controller.hpp"
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

class SettingsView : public BaseEmptyPopupView {
 public:
  Ref<TextGraphic> LanguageText;  // the language in use

  COMPONENT(SettingsView, BaseEmptyPopupView)
};

// Sounds, language, legal pages, and what the player may do for the game. Any button may be missing.
class SettingsController : public ViewController<SettingsView> {
 public:
  // These names are the keys in the stored preferences. Under a changed name the old flag would
  // not be found, and a reward already taken could be offered again.
  static constexpr const char *PlayerPrefKeyFollowReward = "PlayerPrefKeyFollowReward",
                              *PlayerPrefKeyShareReward = "PlayerPrefKeyShareReward";
  // Paid for following and again for sharing, so 100 coins in all.
  static constexpr int CoinRewardAmount = 50;

  void Initialize() override;
  void AddHandlers() override;
  void Open() override;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void ListenToSwitches();
  void ListenToRewards();
  void ShowLanguage();
  void GoHome();
  void GoToShop();
  void ChooseLanguage();
  void RateUs();
  void OpenAdSettings();
  void Exit();

  Ref<SettingsCheckButtonController> musicCheckButton, sfxCheckButton, vibrationCheckButton;
  Ref<Button> homeButton, shopButton, languageButton, rateButton, privacyButton, termsOfServicesButton,
      adSettingsButton, exitButton;
  Ref<SceneObject> adUserInfo;  // for testers
  Ref<TextGraphic> adUserInfoText;
  Ref<SettingsRewardButtonController> followUsButton, shareButton;
  Ref<SceneObject> _footerPaddingArea;

  COMPONENT(SettingsController, ViewController<SettingsView>)
};

}  // namespace Core::UI
