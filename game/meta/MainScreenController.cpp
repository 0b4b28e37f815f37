/*
 * Runs the home screen on top of the map. The view keeps the coins, the level text and the side
 * buttons current, while the controller passes button clicks on through its own events, opens and
 * closes the map and decides which buttons show. Changes of profile, language, footer and remote
 * values arrive through subscriptions and lead back to a few refresh methods. Button visibility
 * goes through MainScreenView::Show, which also schedules a new arrangement of the side columns.
 * The play button and the level text both ask ChapterAfterRoad, so the label and the tap agree.
 */
#include "game/meta/MainScreenController.hpp"

#include "game/config/Chapters.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/config/TraumaRemoteConfig.hpp"
#include "game/features/FeatureManager.hpp"
#include "game/features/selftest/TraumaTestData.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/meta/FooterHelper.hpp"
#include "game/meta/HeaderFooterController.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/ui/LocalizationManager.hpp"
#include "game/ui/UIManager.hpp"
#include "game/ui/widgets/RunningNumber.hpp"

namespace Core::UI {

FIELDS(MainScreenView, playButton, settingsButton, shopButton, headerShopButton, _specialLevelsButton,
       ChallengeLevelsButton, _luckyWheelButton, _nightmareLevelsButton, _dailyMissedRewardButton,
       _dailyChallengeButton, _buildingMetaButton, _traumaTestButton, VerticalTraumaBar, TriviaRushButton,
       FreeItemButton, _rightSideLayoutGroup, _leftSideLayoutGroup, _layoutGroupLimit, _specialEventButtons, _coinText,
       levelText)
FIELDS(MainScreenController, _map, miniCrossPromo)

using Managers::FeatureManager;
using Managers::GameManager;
using Managers::LevelManager;
using Managers::LocalizationManager;
using Managers::ProfileManager;
using Managers::RemoteConfigManager;

namespace {

// Whoever has solved the whole road goes on beside it.
BonusCategory ChapterAfterRoad() {
  // None tells the callers to go by the next level number. The unfinished chapters are not
  // searched until the road is solved.
  return ProfileManager::Instance()->IsRoadSolved() ? LevelManager::FindUnfinishedChapter() : BonusCategory::None;
}

// Gives the text for what the play button leads to, so its branches must match those of
// OnPlayButtonClick.
std::string WhatIsNext() {
  auto chapter = ChapterAfterRoad();
  if (chapter == BonusCategory::None)
    return LocalizationManager::Instance()->LocalizedLevelText(std::to_string(ProfileManager::Instance()->NextLevel()));
  auto list = LevelManager::ListOf(chapter);
  // The enum name itself is the localization key, so renaming an enumerator changes which text is
  // looked up. The default list goes under the key Special instead.
  return LocalizationManager::Get(list == BonusMainCategory::Default ? "Special" : EnumName(list), "");
}

}  // namespace

// The view.

void MainScreenView::OnCreated() {
  ModelView::OnCreated();
  ProfileManager::OnUserUpdate.Add(this, &MainScreenView::ShowUser);
  // A language change brings no user along, so ShowProfile fetches the current one and the level
  // text is built anew in the new language.
  LocalizationManager::OnLanguageChange.Add(this, &MainScreenView::ShowProfile);
  // Two counters would disagree until the last coin has landed, and the arrow needs the room.
  HeaderFooterController::OnHeaderInUse.Add(this, [this](bool on) {
    if (headerShopButton) headerShopButton->object->SetActive(!on);
  });
  // The profile may become ready much later, so the callback holds a Ref and tests it instead of
  // relying on a bare this.
  ProfileManager::Instance()->WhenReady([self = Ref<MainScreenView>(this)] {
    if (self) self->ShowProfile();
  });
}

void MainScreenView::AddHandlers() {
  Model().Subscribe(MainScreenModel::IsDailyMissedRewardReady, this, &MainScreenView::OnIsDailyMissedRewardReadyUpdate);
}
void MainScreenView::RemoveHandlers() {
  // Without a model there is no subscription to undo, and Model() must not be asked for one.
  if (!anyModel) return;
  Model().Unsubscribe(MainScreenModel::IsDailyMissedRewardReady, this,
                      &MainScreenView::OnIsDailyMissedRewardReadyUpdate);
}
// The unnamed flag, init in the header, is ignored, so a first value and a later change are
// handled alike.
void MainScreenView::OnIsDailyMissedRewardReadyUpdate(bool, const Value& isReady) {
  Show(_dailyMissedRewardButton, isReady.Get<bool>());
}

void MainScreenView::ShowProfile() {
  auto profile = ProfileManager::Instance();
  // The language can change before the profile is there. Nothing is drawn then, and the WhenReady
  // callback from OnCreated does it later.
  if (profile->IsReady()) ShowUser(profile->CurrentUser());
}
void MainScreenView::ShowUser(const Models::UserModel& user) {
  RunningNumber::Show(_coinText, user.Coin);
  if (levelText) levelText->SetText(WhatIsNext());
}

// Each call replaces the pending layout update. A run of calls in one frame, as
// UpdateButtonElements makes, therefore ends in one rearrangement instead of a dozen. A null
// button changes nothing and schedules nothing.
void MainScreenView::Show(Ref<SceneObject> button, bool on) {
  if (!button) return;
  button->SetActive(on);
  _layoutUpdateHandle.Stop();
  _layoutUpdateHandle = Routines::Start(UpdateLayoutInNextFrame(), object, Bind::Life);
}

Routine MainScreenView::UpdateLayoutInNextFrame() {
  // By the next frame the other Show calls of this one are done, so the columns are sorted by the
  // final active states.
  co_await NextFrame{};
  UpdateSpecialEventButtonLayout();
}

// Deals the shown buttons out in list order, right column first. With a limit of 5 and seven
// shown, the counts 0 to 4 go right, and 5 and 6 go left. Hidden buttons use up no place and stay
// under the parent they have.
void MainScreenView::UpdateSpecialEventButtonLayout() {
  if (!_rightSideLayoutGroup || !_leftSideLayoutGroup) return;
  int shown = 0;
  for (auto& button : _specialEventButtons) {
    if (!button || !button->IsActive()) continue;
    auto column = (shown++ < _layoutGroupLimit ? _rightSideLayoutGroup : _leftSideLayoutGroup)->object;
    // A button already in its column is not attached again; one that moves is placed by the
    // rebuild below.
    if (button->Parent() != column) button->SetParent(column, Keep::Local);
  }
  // Both are rebuilt, because a button that changes sides leaves a gap in one column and needs
  // room in the other.
  _rightSideLayoutGroup->RebuildNow();
  _leftSideLayoutGroup->RebuildNow();
}

// The controller.

void MainScreenController::Initialize() {
  // A map that is already set wins over the one from UIManager. It is settled before the base
  // class initializes, since AddHandlers and OpenMap use _map without a check.
  if (!_map) _map = UIManager::Instance()->Map;
  ModelController::Initialize();
  if (miniCrossPromo) miniCrossPromo->Initialize();
  // Which buttons are needed depends on the footer's tabs as well as on the remote values, so a
  // change in either runs the same update.
  FooterHelper::OnFooterEnabledChanged.Add(this, [this](bool) { UpdateRemoteParameters(); });
  RemoteConfigManager::Instance()->NowAndWhenReady([self = Ref<MainScreenController>(this)] {
    if (self) self->UpdateRemoteParameters();
  });
  // UpdateButtonElements leaves this button out, so its state is set here.
  view->Show(view->_luckyWheelButton, false);
}

void MainScreenController::AddHandlers() {
  // Ties an event of a widget to one of the controller's own and skips a missing widget. The
  // lambda keeps a reference to own, so pass members of this controller, not a local event.
  auto relay = [this](auto button, auto event, Event<>& own) {
    if (button) ((*button).*event).Add(this, [&own] { own.Raise(); });
  };
  relay(view->settingsButton, &Button::click, OnSettingsButtonClick);
  relay(view->shopButton, &Button::click, OnShopButtonClick);
  // Raises the same event as the shop button, so listeners cannot tell which of the two was
  // tapped.
  relay(view->headerShopButton, &HeaderShopButtonController::OnClick, OnShopButtonClick);
  relay(view->_specialLevelsButton, &Button::click, OnSpecialLevelButtonClick);
  relay(view->_nightmareLevelsButton, &Button::click, OnNightmareSpecialLevelButtonClick);
  // These buttons are heard through their own OnButtonClick instead of the raw click, because they
  // hold a tap back while the feature is level locked.
  auto feature = &MainScreenFeatureButtonBehaviour::OnButtonClick;
  relay(view->ChallengeLevelsButton, feature, OnChallengeLevelButtonClick);
  relay(view->_dailyChallengeButton, &DailyChallengeButtonController::OnButtonClick, OnDailyChallengeLevelButtonClick);
  relay(view->TriviaRushButton, feature, OnTriviaRushButtonClick);
  // This one is not relayed, since the model has to be looked at again after the listeners have
  // run.
  if (view->_dailyMissedRewardButton)
    view->_dailyMissedRewardButton->click.Add(this, &MainScreenController::OnMissedRewardClick);
  if (view->playButton) view->playButton->click.Add(this, &MainScreenController::OnPlayButtonClick);
  // The button is both subscriber and target here, so it opens its offer without the controller.
  if (auto free = view->FreeItemButton) free->OnButtonClick.Add(free, &FreeItemButtonController::OpenMapOffer);
  UIManager::OnReturnToMap.Add(this, [this] {
    SetFreeMapButton();
    if (miniCrossPromo) miniCrossPromo->RefreshPromoImage();
  });
  ProfileManager::OnRoadReplaced.Add(this, &MainScreenController::UpdateMap);
  _map->OnMapButtonClick.Add(this, &MainScreenController::OnMapButtonClick);
  _map->OnCharacterButtonClick.Add(this, &MainScreenController::OnCharacterButtonClick);
}

void MainScreenController::RemoveHandlers() {
  if (auto screens = UIManager::Instance()) screens->TryUnsubscribeToHeaderShopButton(TypeName());
}

void MainScreenController::Open() {
  ModelController::Open();
  OpenMap();
  ShowSelfTest();
  // Asked anew at each opening. The value travels through the model to the view's subscription,
  // which shows or hides the button.
  Model().Set(MainScreenModel::IsDailyMissedRewardReady, GameManager::DailyHelper().IsDailyMissedRewardAvailable());
}

void MainScreenController::OpenMap() {
  // exchange reads the flag and sets it in one step, so the map is configured at the first opening
  // and merely opened at later ones.
  if (!std::exchange(_isMapInitialized, true)) {
    _map->object->SetActive(true);
    _map->ConfigureMap();
  }
  _map->Open();
}

void MainScreenController::Close() {
  ModelController::Close();
  _map->Close();
}

// Which buttons there are. What has a tab of its own needs none.

void MainScreenController::UpdateRemoteParameters() {
  if (miniCrossPromo)
    miniCrossPromo->object->SetActive(RemoteConfigManager::FirebaseConfig()->IsCrossPromoMapButtonEnabled);
  UpdateButtonElements();
}

// Can run as often as needed, since it derives each state afresh from footer, features and remote
// values.
void MainScreenController::UpdateButtonElements() {
  using Configs::FooterElementType;
  auto hasNoTab = [](FooterElementType element) { return !FooterHelper::FooterHasElement(element); };
  auto isOn = [](FeatureType feature) { return FeatureManager::Instance()->IsActive(feature); };
  bool needsShop = hasNoTab(FooterElementType::Shop);
  view->Show(view->shopButton, needsShop);
  // The header coins stay in view even with a shop tab. They just lose the tap and the plus:
  // needsShop false gives SetIsInteractable(false) and HidePlus(true).
  if (auto coins = view->headerShopButton) coins->SetIsInteractable(needsShop), coins->HidePlus(!needsShop);
  view->Show(view->settingsButton, hasNoTab(FooterElementType::Settings));
  view->Show(view->_specialLevelsButton, hasNoTab(FooterElementType::Special));
  view->Show(view->_buildingMetaButton, RemoteConfigManager::AdmostConfig()->isBuildingMetaEnabled);
  view->Show(view->_dailyChallengeButton,
             isOn(FeatureType::DailyChallenge) && hasNoTab(FooterElementType::DailyChallenge));
  view->Show(view->ChallengeLevelsButton, isOn(FeatureType::ChallengeLevels) && hasNoTab(FooterElementType::Challenge));
  view->Show(view->TriviaRushButton, isOn(FeatureType::TriviaRush) && hasNoTab(FooterElementType::TriviaRush));
  // This one follows a remote flag of its own and not the FeatureManager.
  view->Show(view->_nightmareLevelsButton, RemoteConfigManager::NightmareLevelConfig()->nightmareLevelsEnabled &&
                                               hasNoTab(FooterElementType::Nightmare));
  ShowSelfTest();
  SetFreeMapButton();
}

// Its bar leads to the result and then goes; its button stays a little longer.
void MainScreenController::ShowSelfTest() {
  // Variant 0 means no test button. The bar asks TraumaTestData alone, so button and bar can
  // differ. Open calls this too, as the test can end without any change of remote values.
  int variant = RemoteConfigManager::TraumaTestConfig()->traumaTestVariant;
  view->Show(view->_traumaTestButton, variant != 0 && !TraumaTestData::IsTestOver());
  if (view->VerticalTraumaBar) view->VerticalTraumaBar->SetActive(TraumaTestData::HasBar());
}

void MainScreenController::SetFreeMapButton() {
  auto free = view->FreeItemButton;
  if (!free) return;
  free->ShowMapOffer();
  // ShowMapOffer has already settled whether the button is active. Passing the same state to Show
  // is done for the layout update it starts.
  view->Show(free, free->object->IsActive());
}

// Ways.

void MainScreenController::OnMissedRewardClick() {
  // The listeners come first, so a reward they have taken by the time Raise returns hides the
  // button. If it is still available, the button stays for another tap.
  OnDailyMissedRewardButtonClick.Raise();
  if (!GameManager::DailyHelper().IsDailyMissedRewardAvailable())
    Model().Set(MainScreenModel::IsDailyMissedRewardReady, false);
}

void MainScreenController::OnPlayButtonClick() {
  auto profile = ProfileManager::Instance();
  // Before the profile is ready neither the next level nor the chapter is known, so the tap does
  // nothing.
  if (!profile->IsReady()) return;
  auto chapter = ChapterAfterRoad();
  // On the unsolved road this takes the same path as a tap on the map's own button for that level.
  if (chapter == BonusCategory::None) OnMapButtonClick(profile->NextLevel());
  else UIManager::Instance()->SetSpecialLevelsMain(LevelManager::ListOf(chapter));
}

void MainScreenController::OnMapButtonClick(int levelNo) {
  // The chosen level is stored and the map moved to it before GameManager takes over.
  ProfileManager::Instance()->Set("LevelIndex", levelNo);
  _map->FocusOnLevel(levelNo, 0);
  GameManager::OnMapButtonClick(levelNo);
}

void MainScreenController::OnCharacterButtonClick(Ref<Sprite> sprite, const std::string& info) {
  auto popup = UIManager::Instance()->SetGuiState(GuiState::Prodigy);
  // The cast gives null for a popup that cannot show a character, and then nothing is filled in.
  if (auto card = popup.As<IProdigyInfo>()) card->SetProdigy(false, sprite, info);
}

// Takes no flag from the caller but asks LevelManager again, so call it after the gift's state has
// changed. A level the map has no button for is skipped.
void MainScreenController::RefreshButtonGift(int levelId) {
  if (Ref<MapButtonController> button; _map->TryGetButton(levelId, button))
    button->SetIsGiftActive(LevelManager::CheckGift(levelId));
}
// Works like RefreshButtonGift, with the lucky wheel's own check and marker.
void MainScreenController::RefreshButtonLuckyWheel(int levelId) {
  if (Ref<MapButtonController> button; _map->TryGetButton(levelId, button))
    button->SetIsLuckyWheelActive(LevelManager::CheckLuckyWheel(levelId));
}

}  // namespace Core::UI
