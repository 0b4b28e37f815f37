/*
 * Runs the settings screen: it decides which buttons show, ties them to the managers behind them
 * and keeps the language label current. Initialize reads two stored flags to learn whether the
 * rewards for following and sharing are still due, and ListenToRewards sets the same flags at a
 * tap. Open trades the home and shop buttons for padding when the footer is there. OnEnabled and
 * OnDisabled add and remove the language listener as a pair.
 */
#include "game/features/settings/SettingsController.hpp"

#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/consent/DataUsageConsentManager.hpp"
#include "game/features/appstore/RateManager.hpp"
#include "game/features/settings/DataConsentManager.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/startup/GameInitializeManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/Relay.hpp"

namespace Core::UI {

FIELDS(SettingsView, LanguageText)
FIELDS(SettingsController, musicCheckButton, sfxCheckButton, vibrationCheckButton, homeButton, shopButton,
       languageButton, rateButton, privacyButton, termsOfServicesButton, adSettingsButton, exitButton, adUserInfo,
       adUserInfoText, followUsButton, shareButton, _footerPaddingArea)

using Core::Utility::PrefsExt::GetBool;
using Core::Utility::PrefsExt::SetBool;
using Managers::AudioManager;
using Managers::DataConsentManager;
using Managers::LocalizationManager;
using PellucorGames::DataUsageConsentModule::DataUsageConsentManager;

void SettingsController::Initialize() {
  ViewController::Initialize();
  SetToUnmountOnClose = true;
  // The flag says the reward was taken, so it is negated: a stored true makes the reward invalid,
  // and the button keeps its action but shows no coins.
  if (followUsButton) followUsButton->Initialize(!GetBool(PlayerPrefKeyFollowReward), CoinRewardAmount, "Coin");
  if (shareButton) shareButton->Initialize(!GetBool(PlayerPrefKeyShareReward), CoinRewardAmount, "Coin");
  Show(adUserInfo, PellucorGames::Startup::GameInitializeManager::IsAdTestUser);
  if (adUserInfoText) adUserInfoText->SetText(Managers::ProfileManager::Instance()->CurrentUser().UserId);
  // Where the consent platform requires no consent, there is no form to reach and the button is
  // hidden.
  Show(adSettingsButton, DataUsageConsentManager::IsConsentRequiredInThisLocationFromCmp());
}

// The tabs below lead home and to the shop as well.
void SettingsController::Open() {
  bool hasFooter = UIManager::Instance()->IsFooterActive();
  // These are settled before the base opens the screen, so it does not appear with the wrong
  // buttons.
  Show(_footerPaddingArea, hasFooter);
  Show(homeButton, !hasFooter);
  Show(shopButton, !hasFooter);
  ViewController::Open();
}

void SettingsController::AddHandlers() {
  ListenToSwitches();
  ListenToRewards();
  // Skips a missing button. The action's type is left open, so methods of this class and plain
  // lambdas both fit.
  auto listen = [this](Ref<Button> button, auto action) {
    if (button) button->click.Add(this, action);
  };
  listen(homeButton, &SettingsController::GoHome);
  listen(shopButton, &SettingsController::GoToShop);
  listen(languageButton, &SettingsController::ChooseLanguage);
  listen(rateButton, &SettingsController::RateUs);
  listen(privacyButton, [] { DataConsentManager::OpenPrivacyPolicy(); });
  listen(termsOfServicesButton, [] { DataConsentManager::OpenTermsOfServices(); });
  listen(adSettingsButton, &SettingsController::OpenAdSettings);
  listen(exitButton, &SettingsController::Exit);
  UIManager::WhenBackIsPressed(this, &SettingsController::Exit);
}

void SettingsController::ListenToSwitches() {
  // Initialize also reads the current setting, so the switches show the right state from here on,
  // before a tap.
  if (musicCheckButton) musicCheckButton->Initialize(&AudioManager::IsBgMusicOn, &AudioManager::SetIsBgMusicOn);
  if (sfxCheckButton) sfxCheckButton->Initialize(&AudioManager::IsSfxOn, &AudioManager::SetIsSfxOn);
  if (vibrationCheckButton)
    vibrationCheckButton->Initialize(&AudioManager::IsVibrationOn, &AudioManager::SetIsVibrationOn);
}

void SettingsController::ListenToRewards() {
  auto listen = [this](Ref<SettingsRewardButtonController> button, const char* key, void (*action)()) {
    // The flag is stored first, before the action leads out of the game; the button pays after
    // this event. The key and the action are copied, because the parameters are gone by the time
    // of the tap.
    if (button) button->OnButtonClick.Add(this, [=] { SetBool(key, true), action(); });
  };
  listen(followUsButton, PlayerPrefKeyFollowReward, DataConsentManager::FollowUs);
  listen(shareButton, PlayerPrefKeyShareReward, DataConsentManager::Share);
}

void SettingsController::OnEnabled() {
  LocalizationManager::OnLanguageChange.Add(this, &SettingsController::ShowLanguage);
  // The language may have changed while nobody listened, so the label is refreshed at once.
  ShowLanguage();
}
void SettingsController::OnDisabled() {
  LocalizationManager::OnLanguageChange.Remove(this, &SettingsController::ShowLanguage);
}
void SettingsController::ShowLanguage() {
  auto& code = LocalizationManager::ActiveLanguageCode();
  // The code serves as its own fallback: a language missing from the list is shown by its code.
  if (view->LanguageText)
    view->LanguageText->SetText(
        LocalizationManager::FixRtl(LocalizationManager::Instance()->GetLanguageList().Get(code, code)));
}

void SettingsController::GoHome() {
  // The ad is asked for before the way back to the map begins.
  Managers::AdsManager::Instance()->WatchInterstitial(IntersType::Settings);
  UIManager::Instance()->ReturnToMap();
}
void SettingsController::GoToShop() {
  using Models::Analytics::Variants::Shop;
  // The shop can be reached from a level or from the map, and analytics keeps the two apart. The
  // state is read before the switch to the shop.
  bool isInLevel = UIManager::CurrentHeadState() == HeadGuiState::GamePlay;
  Managers::AnalyticsManager::OnShopButtonClick(isInLevel ? Shop::GameSettings : Shop::MapSettings);
  UIManager::Instance()->SetGuiState(GuiState::Shop);
}

void SettingsController::ChooseLanguage() {
  // Without a loaded localization there would be no list to build rows from, so the player stays
  // here and the error is logged.
  if (LocalizationManager::IsReady()) UIManager::Instance()->SetGuiState(GuiState::Language);
  else LogOf(*this).Error("Language change is not possible when localization module is not ready.");
}

void SettingsController::RateUs() {
  // The click is noted before the player leaves for the store.
  Managers::RateManager::SetIsRateUsClicked(true);
  Managers::RateManager::NavigateToStore();
}

void SettingsController::OpenAdSettings() {
  // Initialize hides the button by the same test; asking again covers an answer that has changed
  // since.
  if (DataUsageConsentManager::IsConsentRequiredInThisLocationFromCmp())
    DataUsageConsentManager::ShowAdvancedConsentForm();
}

void SettingsController::Exit() {
  // Finishing waits until the view has wrapped up. The callback holds a Ref to the controller,
  // since it may run after this method has returned.
  view->WrapUpAndFinish([self = Ref<Controller>(this)] { UIManager::Finish(self); });
}

}  // namespace Core::UI
