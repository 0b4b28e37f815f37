/*
 * Keeps the header and the footer in step with the states of UIManager. Both of its state events
 * end in RefreshHeaderAndFooter, which works out again what shows. Screens ask for the header
 * buttons by name, and those requests are kept here. A tapped tab goes the other way:
 * OnFooterButtonClick goes to the main head state, lets OpenTab choose the screen and refreshes
 * once at the end, with the refreshes in between held back by a flag.
 */
#include "game/meta/HeaderFooterController.hpp"

#include "game/ads/core/AboveBanner.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/Chapters.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/meta/FooterHelper.hpp"
#include "game/meta/MainScreenController.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/RunningNumber.hpp"

namespace Core::UI {

FIELDS(HeaderFooterController, IconMoveTarget, _footerPanel, _buildingMetaButton, _shopButton, _backButton, _coinText)

using Managers::ProfileManager;
using Managers::RemoteConfigManager;

namespace {

constexpr float ScrollHomeSeconds = 0.5f;

bool HidesFooter(HeadGuiState headState, GuiState state) {
  if (headState == HeadGuiState::GamePlay || headState == HeadGuiState::Loading) return true;
  switch (state) {
    case GuiState::DailyBonus:
    case GuiState::DailyMissedBonus:
    case GuiState::FreeHintWithRv:
    case GuiState::FreeSkipWithRv:
    case GuiState::FreeVornWithRv: return true;
    // This is a range in the order of the enum, so a state inserted between these two hides the
    // tabs as well.
    default: return state >= GuiState::TraumaTest && state <= GuiState::TraumaTestIntro;
  }
}

// On the bare home screen, and where a level's token flies to.
bool ShowsBuildingMeta(HeadGuiState headState, GuiState state) {
  if (headState == HeadGuiState::GamePlay) return state == GuiState::Win || state == GuiState::RewardAnimation;
  return headState == HeadGuiState::Main && state == GuiState::None;
}

// Holds a flag up for the length of a scope, so that it comes down on an early return or an
// exception too. It ends at false, not at the former value, so a second one on the same flag
// inside the first would lower it too early.
struct Raised {
  explicit Raised(bool& flag) : flag(flag) { flag = true; }
  ~Raised() { flag = false; }
  bool& flag;
};

}  // namespace

void HeaderFooterController::OnCreated() {
  bannerRoom = Managers::AdsManager::BannerRoom();
  ListenToButtons();
  // Withdrawing a request also updates the button, so both start hidden unless a screen has
  // already asked.
  TrySetBackButtonActive("", false);
  TrySetShopButtonActive("", false, false);
  UIManager::OnGuiStateChange.Add(this, &HeaderFooterController::RefreshHeaderAndFooter);
  UIManager::OnHeadGuiStateChange.Add(
      this, [this](HeadGuiState headState) { RefreshHeaderAndFooter(headState, UIManager::CurrentState()); });
  // The events tell only of later changes, so the states reached by now are applied by hand.
  RefreshHeaderAndFooter(UIManager::CurrentHeadState(), UIManager::CurrentState());
  ProfileManager::OnUserUpdate.Add(this, &HeaderFooterController::ShowCoins);
  // OnUserUpdate brings later changes, this the first amount. The profile may be ready only after
  // this object is gone, hence the check.
  ProfileManager::Instance()->WhenReady([self = Ref<HeaderFooterController>(this)] {
    if (self) self->ShowCoins(ProfileManager::Instance()->CurrentUser());
  });
}

void HeaderFooterController::ListenToButtons() {
  if (_footerPanel) _footerPanel->OnFooterButtonClick.Add(this, &HeaderFooterController::OnFooterButtonClick);
  if (_backButton) _backButton->click.Add(this, [] { UIManager::SimulateBackButtonClick(); });
  if (_shopButton)
    _shopButton->OnClick.Add(this, [this] {
      // This must be asked before the shop opens, as the current state is no longer Win
      // afterwards.
      if (UIManager::CurrentState() == GuiState::Win)
        Managers::AnalyticsManager::OnShopButtonClick(Models::Analytics::Variants::Shop::CompScreen);
      SetGuiState(GuiState::Shop);
    });
  if (_buildingMetaButton)
    _buildingMetaButton->click.Add(this, [this] {
      if (UIManager::CurrentState() == GuiState::None) PerformMetaButtonClick();
    });
}

void HeaderFooterController::ShowCoins(const Models::UserModel& user) { RunningNumber::Show(_coinText, user.Coin); }

// What shows.

bool HeaderFooterController::IsFooterActive() const {
  return _footerPanel && _footerPanel->object->IsActive() && FooterHelper::IsFooterEnabled();
}
void HeaderFooterController::SetIsFooterActive(bool on) {
  if (_footerPanel) _footerPanel->object->SetActive(on);
}
void HeaderFooterController::SetIsLocked(bool on) {
  if (_footerPanel) _footerPanel->SetIsInteractable(!on);
}

bool HeaderFooterController::TrySetBackButtonActive(const std::string& uiName, bool isActive) {
  // Removing first keeps each name in the list at most once, so a screen that asks twice still
  // needs to withdraw only once.
  _isBackButtonActive.Remove(uiName);
  if (isActive) _isBackButtonActive.push_back(uiName);
  if (_backButton) _backButton->object->SetActive(!_isBackButtonActive.empty());
  TellIfInUse();
  return true;
}

// Listeners hear the answer each time, even if it is the same as before. One request for either
// button is enough for true.
void HeaderFooterController::TellIfInUse() {
  OnHeaderInUse.Raise(!_isBackButtonActive.empty() || _isShopButtonActive.Count() > 0);
}

bool HeaderFooterController::TrySetShopButtonActive(const std::string& uiName, bool isActive, bool interactable) {
  if (isActive) _isShopButtonActive.Set(uiName, interactable);
  else _isShopButtonActive.Remove(uiName);
  if (!_shopButton) return true;
  auto& requests = _isShopButtonActive;
  _shopButton->object->SetActive(requests.Count() > 0);
  TellIfInUse();
  // One request with false locks the button for all. With one screen at true and another at false
  // it shows but can't be tapped, and it opens up when the second withdraws. With no requests the
  // result is true, but then the button is hidden.
  _shopButton->SetIsInteractable(
      std::all_of(requests.begin(), requests.end(), [](auto& entry) { return entry.second; }));
  return true;
}

bool HeaderFooterController::IsBuildingMetaOpen() {
  auto profile = ProfileManager::Instance();
  // IsReady stands before CurrentUser, so the user is read only once the profile is there. With a
  // start level of 10, an opened level of 9 is too low and 10 is enough.
  return RemoteConfigManager::AdmostConfig()->isBuildingMetaEnabled && profile->IsReady() &&
         profile->CurrentUser().OpenedLevel >= RemoteConfigManager::LevelConfig()->buildingMetaStartLevel;
}

void HeaderFooterController::RefreshHeaderAndFooter(HeadGuiState headState, GuiState state) {
  // While a tab opens its screen, the states pass through steps that would make the bars flicker
  // or move the marker for nothing. OnFooterButtonClick refreshes when they have settled.
  if (_innerGuiStateChangeLock) return;
  SetIsFooterActive(!HidesFooter(headState, state));
  if (_buildingMetaButton)
    _buildingMetaButton->object->SetActive(ShowsBuildingMeta(headState, state) && IsBuildingMetaOpen());
  auto screens = UIManager::Instance();
  // The category comes from the UIManager instance, which may be absent here, and then the default
  // one is used.
  if (_footerPanel)
    _footerPanel->RefreshButtons(state, screens ? screens->BonusMainCategory : BonusMainCategory::Default);
}

void HeaderFooterController::Place(SceneObject& screen, HeadGuiState headState, GuiState state) const {
  // Only a screen stretched over its whole parent is placed. One with other anchors keeps its own
  // layout. Where the tabs are hidden, the room passed on is 0.
  bool fills = screen.anchorMin == Vector2{0, 0} && screen.anchorMax == Vector2{1, 1};
  if (fills) AboveBanner::Place(screen, HidesFooter(headState, state) ? 0 : bannerRoom);
}

// Ways.

void HeaderFooterController::OnFooterButtonClick(FooterElementType element) {
  if (_innerGuiStateChangeLock || IsLocked()) return;
  auto screens = UIManager::Instance();
  // This has to be read before the head state is set below, since that call changes the very
  // states it compares.
  bool wasElsewhere =
      UIManager::CurrentHeadState() != HeadGuiState::Main || UIManager::CurrentState() != GuiState::None;
  {
    // The inner braces matter: the flag must be down before the refresh that follows them, or that
    // refresh would return at once.
    Raised lock(_innerGuiStateChangeLock);
    screens->SetHeadGuiState(HeadGuiState::Main, true);
    // What was closed may have locked the screens until its end.
    if (wasElsewhere) screens->MainScreen()->SetInputLock(false), screens->GameScreen()->SetInputLock(false);
    OpenTab(element);
  }
  // Now for the screen that is there in the end. If none has opened, the marker goes home.
  RefreshHeaderAndFooter(UIManager::CurrentHeadState(), UIManager::CurrentState());
}

void HeaderFooterController::OpenTab(FooterElementType element) {
  auto screens = UIManager::Instance();
  switch (element) {
    case FooterElementType::Shop: return SetGuiState(GuiState::Shop);
    case FooterElementType::Home:
    case FooterElementType::None: return PerformHomeClick();
    case FooterElementType::Special: screens->SetSpecialLevelsMain(BonusMainCategory::Default); return;
    case FooterElementType::Settings: return SetGuiState(GuiState::Settings);
    case FooterElementType::Nightmare: screens->SetSpecialLevelsMain(BonusMainCategory::Nightmare); return;
    case FooterElementType::DailyChallenge: return SetGuiState(GuiState::DailyChallenge);
    case FooterElementType::Challenge: screens->SetSpecialLevelsMain(BonusMainCategory::Challenge); return;
    case FooterElementType::TriviaRush: return SetGuiState(GuiState::TriviaRush);
  }
  // Each case above returns, so only a value without a case gets here, and no screen is opened for
  // it.
  LogOf(*this).Error("Unhandled case on footer.");
}

// Away from the bare map this only returns there, and on it the map scrolls to the last opened
// level. When a tab leads here, the head state has already been set to Main, so the check sees
// where that has led and not where the tap was made.
void HeaderFooterController::PerformHomeClick() {
  auto screens = UIManager::Instance();
  if (UIManager::CurrentState() != GuiState::None || UIManager::CurrentHeadState() != HeadGuiState::Main)
    return screens->ReturnToMap();
  // The tab may have closed the panel of an old level, which was only a visit.
  if (auto profile = ProfileManager::Instance(); profile->IsReady()) profile->Set("LevelIndex", profile->NextLevel());
  screens->Map->ScrollToLastOpenedLevel(ScrollHomeSeconds);
}

// The level is checked again at the tap, and too low a level or a profile that isn't ready makes
// it do nothing.
void HeaderFooterController::PerformMetaButtonClick() {
  auto profile = ProfileManager::Instance();
  if (profile->IsReady() &&
      profile->CurrentUser().OpenedLevel >= RemoteConfigManager::LevelConfig()->buildingMetaStartLevel)
    SetGuiState(GuiState::BuildingMeta);
}

// Asking for the state that is already current does nothing.
void HeaderFooterController::SetGuiState(GuiState state) {
  if (state != UIManager::CurrentState()) UIManager::Instance()->SetGuiState(state);
}

}  // namespace Core::UI
