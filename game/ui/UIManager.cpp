/*
 * Turns a state or name into an open screen and keeps track of what lies on top. SetGuiState finds
 * the name, OpenScreen reads from the loaded source how it opens, and OpenAsset mounts and opens
 * it. Each of the two head screens is the base of its own stack, and idlePopups remembers what was
 * opened over them. Finish goes the way back: it uncovers the entry below or closes a popup. The
 * name of the active screen is updated along the way, since the back key is answered by that name.
 * OnCreated must have filled both stacks before a head state is set.
 */
#include "game/ui/UIManager.hpp"

#include "engine/assets/Assets.hpp"
#include "engine/ui/Canvas.hpp"
#include "game/analytics/AnalyticsManager.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/foundation/GlobalEventsManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/levels/gameplay/SuccessFailController.hpp"
#include "game/meta/HeaderFooterController.hpp"
#include "game/meta/MainScreenController.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/player/BonusCategoryInfo.hpp"
#include "game/ui/popups/SystemPopups.hpp"
#include "game/ui/widgets/UIExtensions.hpp"

namespace Core::UI {

FIELDS(UIManager, AdCanvas, MapCanvas, TopCanvas, MainCanvas, GameCanvas, HeaderFooterCanvas, headerFooter, Map)

using Managers::AnalyticsManager;
using Managers::RemoteConfigManager;
using PellucorGames::Jorbitt::GlobalEventsManager;

namespace {

// The head screens are registered and get the back key under these names, though the files they
// are mounted from end in "Revised".
constexpr const char *MainScreenName = "MainScreenController", *GameScreenName = "GameScreenController",
                     *Placeholder = "PlaceHolderController";

// The files of the screens that have a number.
const OrderedMap<GuiState, std::string>& Names() {
  using enum GuiState;
  // States may share a file: Fail, Success and Skip open the same one, and so do Message and
  // Error. SpecialLevelIntro and SpecialLevelMain are absent because NameOf works out their names;
  // Missing is absent and so ends at the placeholder.
  static const OrderedMap<GuiState, std::string> names{
      {Settings, "SettingsControllerRevised"},
      {Shop, "ShopControllerRevised"},
      {AdSettings, "AdSettingsController"},
      {Hint, "HintControllerRevised"},
      {HintShop, "HintSkipShopControllerRevised"},
      {DailyBonus, "DailyBonusControllerRevised"},
      {DailyMissedBonus, "DailyMissedBonusController"},
      {Fail, "SuccessFailController"},
      {Success, "SuccessFailController"},
      {Skip, "SuccessFailController"},
      {Win, "WinPanelControllerRevised"},
      {Prodigy, "ProdigyInfoControllerRevised"},
      {LevelStart, "LevelStartPanelControllerRevised"},
      {GiftBox, "GiftBoxPanelControllerRevised"},
      {MultiGiftBox, "MultiGiftBoxPanelController"},
      {LuckyWheel, "LuckyWheelControllerRevised"},
      {EndGameCrossPromo, "EndGameCrossPromoControllerRevised"},
      {LeaderBoard, "LeaderBoardController"},
      {SpecialLevelFetchProgress, "BonusFetchProgressControllerRevised"},
      {SpecialLevelSecondChance, "BonusSecondChanceControllerRevised"},
      {SpecialLevelSuccess, "BonusSuccessControllerRevised"},
      {VideoAdWaiting, "AdFailMessageBoxControllerRevised"},
      {RazovuJourney, "RazovuJourneyIntroController"},
      {Language, "LanguageControllerRevised"},
      {RewardAnimation, "RewardAnimationControllerRevised"},
      {FreeHintWithRv, "FreeHintSkipControllerRevised"},
      {FreeSkipWithRv, "FreeHintSkipControllerRevised"},
      {FreeVornWithRv, "FreeHintSkipControllerRevised"},
      {QuitGame, "LeavingGameConfirmationController"},
      {ImageHint, "ImageHintController"},
      {DailyChallenge, "DailyChallengeController"},
      {ChallengeSecondChance, "ChallengeSecondChanceControllerRevised"},
      {BuildingMeta, "BuildingMetaUI"},
      {TraumaTest, "TraumaTestController"},
      {PartialTraumaTest, "TraumaScrollMenuController"},
      {TraumaTestComplete, "TraumaCompletePanel"},
      {TraumaTestResult, "TraumaTestResultController"},
      {TraumaTestIntro, "TraumaTestIntroController"},
      {AttTrackingWarning, "AttTrackingWarningController"},
      {TriviaRush, "TriviaRushWheelController"},
      {Message, "MessageBoxController"},
      {Error, "MessageBoxController"}};
  return names;
}

}  // namespace

// Any state without a screen of its own shows the placeholder.
std::string UIManager::NameOf(GuiState state) const {
  using Family = Core::BonusMainCategory;
  // The answer depends on the stored family, so that has to be set before a special level state is
  // asked for.
  bool isNightmare = BonusMainCategory == Family::Nightmare;
  if (state == GuiState::SpecialLevelIntro) {
    auto nightmare = RemoteConfigManager::NightmareLevelConfig();
    // Without a config, or with variant 0, a nightmare intro falls through to the file with the
    // "Nightmare" ending.
    if (isNightmare && nightmare && nightmare->nmIntroVariant != 0) return "BonusNightmareIntroController";
    return isNightmare ? "BonusIntroControllerRevisedNightmare" : "BonusIntroControllerRevised";
  }
  if (state == GuiState::SpecialLevelMain) {
    // The shopping chapters stand among the others.
    bool isOwn = isNightmare || BonusMainCategory == Family::Challenge;
    // Challenge gives "BonusMainControllerRevisedChallenge", while BlackFriday gets the plain
    // name.
    return "BonusMainControllerRevised" + (isOwn ? EnumName(BonusMainCategory) : "");
  }
  // The state stays RazovuJourney even when the level start panel stands in for it.
  if (state == GuiState::RazovuJourney && !HasAsset("RazovuJourneyIntroController"))
    return "LevelStartPanelControllerRevised";
  return Names().Get(state, Placeholder);
}

bool UIManager::HasAsset(const std::string& assetName) {
  return !Assets::Find("Wexmoor/" + assetName, {".json"}).empty();
}

bool UIManager::HasScreen(GuiState state) const {
  auto name = NameOf(state);
  // The placeholder counts as no screen. OpenIfThere therefore stays quiet where SetGuiState would
  // show it.
  return name != Placeholder && HasAsset(name);
}

// Start.

void UIManager::OnCreated() {
  Wexmoor::OnCreated();
  // Set before the head screens are mounted, so that what they run on mounting can reach the
  // manager.
  instance = this;
  // Both states are static and would otherwise keep their values from an earlier manager.
  currentState = GuiState::None, currentHeadState = HeadGuiState::Loading;
  for (Ref<Controller> screen : {Ref<Controller>(MainScreen()), Ref<Controller>(GameScreen())})
    if (screen) screen->object->SetActive(true);
  // Each stack starts with its head screen. Clear and FinishHere stop at one entry, so this one
  // stays.
  mainStack.emplace(mainScreen);
  gamePlayStack.emplace(gameScreen);
  Register(MainScreenName, mainScreen);
  Register(GameScreenName, gameScreen);
  GlobalEventsManager::OnSystemBackButtonClickedOnAndroid.Add(
      this, [](const std::string& name) { OnBackButtonClicked.Raise(name); });
}

Ref<MainScreenController> UIManager::MainScreen() {
  if (!mainScreen) {
    mainScreen = Mount<MainScreenController>("MainScreenControllerRevised", MainCanvas ? MainCanvas->object : nullptr);
    // The screen is stored before the event is raised, so a listener that calls MainScreen gets it
    // and doesn't mount a second one. If mounting fails, nothing is raised and the next call tries
    // again.
    if (mainScreen) OnMainScreenCreated.RaiseGuarded(mainScreen);
  }
  return mainScreen;
}

Ref<GameScreenController> UIManager::GameScreen() {
  if (!gameScreen)
    gameScreen = Mount<GameScreenController>("GameScreenControllerRevised", GameCanvas ? GameCanvas->object : nullptr);
  return gameScreen;
}

void UIManager::WhenMainScreenCreated(std::function<void(Ref<MainScreenController>)> callback) {
  // Asking for the screen also tries to mount it, so the callback often runs before this method
  // returns.
  if (auto screen = MainScreen()) return callback(screen);
  // The number of the subscription is known only after Add returns, but the handler needs it to
  // take itself off. Both share it through this pointer.
  auto token = std::make_shared<int>();
  *token = OnMainScreenCreated.Add(this, [this, token, callback](Ref<MainScreenController> screen) {
    OnMainScreenCreated.Remove(*token);
    callback(screen);
  });
}

bool UIManager::IsCovered() const { return AdCanvas && TopCanvas && TopCanvas->object->IsSleeper(); }

const List<Ref<Canvas>>& UIManager::AllCanvases() {
  // Filled at the first call and kept. A canvas that isn't set then stays in the list as null.
  if (allCanvases.empty()) allCanvases = {AdCanvas, MapCanvas, TopCanvas, MainCanvas, GameCanvas, HeaderFooterCanvas};
  return allCanvases;
}

// The buttons and bars around the screens.

bool UIManager::TrySetResetButton(bool active, bool small) { return GameScreen()->TrySetResetButton(active, small); }
bool UIManager::TrySetHomeButton(bool active, bool small) { return GameScreen()->TrySetHomeButton(active, small); }
// From here to SetIsFooterLocked a missing header is allowed: questions answer false or null, and
// requests have no effect.
bool UIManager::IsFooterActive() const { return headerFooter && headerFooter->IsFooterActive(); }
bool UIManager::IsFooterLocked() const { return headerFooter && headerFooter->IsLocked(); }
Ref<SceneObject> UIManager::HeaderIconMoveTarget() const {
  return headerFooter ? headerFooter->IconMoveTarget : nullptr;
}
bool UIManager::TrySubscribeToHeaderBackButton(const std::string& name) {
  return headerFooter && headerFooter->TrySetBackButtonActive(name, true);
}
bool UIManager::TryUnsubscribeToHeaderBackButton(const std::string& name) {
  return headerFooter && headerFooter->TrySetBackButtonActive(name, false);
}
bool UIManager::TrySubscribeToHeaderShopButton(const std::string& name, bool interactable) {
  return headerFooter && headerFooter->TrySetShopButtonActive(name, true, interactable);
}
bool UIManager::TryUnsubscribeToHeaderShopButton(const std::string& name) {
  return headerFooter && headerFooter->TrySetShopButtonActive(name, false, false);
}
void UIManager::SetIsFooterLocked(bool on) {
  if (headerFooter) headerFooter->SetIsLocked(on);
}

// States.

void UIManager::SetCurrentHeadState(HeadGuiState state) {
  if (state != currentHeadState) OnHeadGuiStateChange.RaiseGuarded(state);
  currentHeadState = state;
}

// Setting the current state again raises no event and places no shield, but it is logged.
void UIManager::SetCurrentState(GuiState state) {
  if (state != currentState) {
    ShieldLastTap();
    OnGuiStateChange.RaiseGuarded(currentHeadState, state);
  }
  currentState = state;
  LogOf(*this).InfoFormat("{0}/{1}", EnumName(currentHeadState), EnumName(state));
}

// Null while loading, so callers have to test it before they push or peek.
StackController* UIManager::ActiveStack() {
  if (currentHeadState == HeadGuiState::GamePlay && gamePlayStack) return &*gamePlayStack;
  if (currentHeadState == HeadGuiState::Main && mainStack) return &*mainStack;
  return nullptr;
}

// Each entry is taken out before it is closed: closing may open screens.
void UIManager::Clear(StackController& stack) {
  while (stack.Count() > 1) stack.Pop()->CloseAndUnmount();
}
// Runs until the list is empty, so popups that open while others close are closed too. Result
// popups wait in a list of their own; left in place, they would keep the loop from ending.
void UIManager::ClearPopups(bool keepsResult) {
  List<Ref<Controller>> kept;
  while (!idlePopups.empty()) {
    auto popup = idlePopups.back();
    idlePopups.pop_back();
    if (!popup) continue;
    if (keepsResult && popup.As<SuccessFailController>()) {
      kept.push_back(popup);
      continue;
    }
    // The flag must be set before Close, which is where it takes effect.
    popup->SetToUnmountOnClose = true;
    popup->Close();
  }
  idlePopups = kept;
}

Ref<Controller> UIManager::SetHeadGuiState(HeadGuiState newState, bool forceSet) {
  bool isGamePlay = newState == HeadGuiState::GamePlay;
  // Without force the same head state changes nothing: popups, stack and state stay as they are.
  if (newState == currentHeadState && !forceSet)
    return isGamePlay ? Ref<Controller>(GameScreen()) : Ref<Controller>(MainScreen());
  bool isNew = newState != currentHeadState;
  // A forced repeat of the same head state isn't counted as a new entry.
  if (isNew) ++HeadGuiSessionIndex[newState];
  SetCurrentHeadState(newState);
  // Both stacks are emptied, also that of the head being left, so no old screen waits there when
  // it is entered again.
  Clear(*gamePlayStack);
  Clear(*mainStack);
  ClearPopups(!isNew);  // how a level ended leads on also when a screen below it closes
  // None and Loading get this far with the state already stored and the stacks emptied. Catching
  // the exception doesn't bring the former screen back.
  if (!isGamePlay && newState != HeadGuiState::Main) {
    GlobalEventsManager::SetActiveUI("");
    throw NotSupported("There are only two head states.");
  }
  Ref<Controller> opened = MainScreen(), closed = GameScreen();
  if (isGamePlay) std::swap(opened, closed);
  // The game screen acts first both ways: it opens before the main screen closes, and closes
  // before the main screen opens.
  if (isGamePlay) opened->Open(), closed->Close();
  else closed->Close(), opened->Open();
  closed->object->SetSiblingIndex(0);
  opened->object->SetSiblingIndex(1);
  if (!IsCovered()) GlobalEventsManager::SetActiveUI(isGamePlay ? GameScreenName : MainScreenName);
  // Comes last, so listeners to the state find the head screen already open.
  SetCurrentState(GuiState::None);
  return opened;
}

Ref<Controller> UIManager::ApplyBareHeadScreen() {
  // Forced, since the head state is usually the current one by now. ReturnToMap from a level runs
  // SetHeadGuiState twice: the first call changes the head and counts it, this one repeats it and
  // doesn't count.
  auto screen = SetHeadGuiState(currentHeadState, true);
  if (currentHeadState != HeadGuiState::Main) return screen;
  GameScreen()->SetInputLock(false);
  OnReturnToMap.RaiseGuarded();
  return screen;
}

Ref<Controller> UIManager::SetGuiState(GuiState newState, HeadGuiState headState) {
  // None as head state means that the current head stays.
  if (headState != HeadGuiState::None) SetHeadGuiState(headState, false);
  if (newState == GuiState::None) return ApplyBareHeadScreen();
  // Outside debug mode the player gets the placeholder and the caller gets null, so there is no
  // box to write an error text into.
  if (newState == GuiState::Error && !Managers::GameManager::DEBUG_MODE_ENABLED)
    return SetGuiState(GuiState::Missing), nullptr;
  auto name = NameOf(newState);
  auto opened = OpenScreen(newState, name);
  // A screen that can't open is replaced by the placeholder, but the caller still gets null. The
  // test of the name ends the recursion when the placeholder itself fails.
  if (!opened && name != Placeholder) SetGuiState(GuiState::Missing);
  return opened;
}

Ref<Controller> UIManager::OpenScreen(GuiState state, const std::string& name) {
  // What is on the screen stays there unless the new screen can take its place.
  auto source = Loader().Load(name);
  if (!source) return LogOf(*this).Error(name + " cannot not be loaded."), nullptr;
  if (!source->opensAlone && !ActiveStack()) return LogOf(*this).Error(name + " needs a head screen."), nullptr;
  if (source->closesTop && ActiveStack()) {
    auto top = ActiveStack()->Peek().Instance;
    // The top is closed but not popped. Its entry stays in the stack, from which FinishHere can
    // open it again.
    if (top && !top->staysInSight) top->Close();
  }
  // A screen that opens alone leaves the current state as it was; a stacked one makes its own
  // state current.
  auto opened = source->opensAlone ? OpenAsset(currentState, name) : OpenStacked(state, name, source->givesWay);
  if (opened && source->SetToUnmountOnClose) opened->SetToUnmountOnClose = true;  // also one that was kept once
  if (auto box = opened.As<MessageBoxController>()) {
    // Anything but Message counts as an error here, also a box opened by its name.
    box->SetSeverity(state == GuiState::Message ? LogType::Log : LogType::Error);
    if (IsCovered()) box->object->SetParent(AdCanvas->object);
  }
  return opened;
}

Ref<Controller> UIManager::OpenAsset(GuiState state, const std::string& assetName) {
  auto controller = MountSingle<Controller>(assetName);
  if (!controller) return nullptr;
  // The state is passed along because currentState still holds the old one while a stacked screen
  // opens.
  if (headerFooter) headerFooter->Place(*controller->object, currentHeadState, state);
  controller->object->SetActive(true);
  // The last child is drawn in front of its siblings, so a controller that was mounted earlier
  // comes forward again.
  if (auto parent = controller->object->Parent()) controller->object->SetSiblingIndex(parent->ChildCount() - 1);
  controller->Open();
  // Once only: a second entry would outlive the popup and keep the back key.
  idlePopups.Remove(controller);
  // Stacked screens pass through here too and are listed as well. UpdateActiveUi drops the entries
  // whose controllers are gone.
  idlePopups.push_back(controller);
  UpdateActiveUi();
  return controller;
}

Ref<Controller> UIManager::OpenStacked(GuiState state, const std::string& assetName, bool closeWhenNew) {
  auto controller = OpenAsset(state, assetName);
  if (!controller) return nullptr;
  // Listeners find the new screen open, but the stack's top is still the former entry until the
  // push below.
  SetCurrentState(state);
  if (auto stack = ActiveStack()) stack->Push(state, controller, closeWhenNew, assetName);
  return controller;
}

// Closing.

void UIManager::Finish(Ref<Controller> controller) {
  if (!controller) return;
  // Before the game is ready nothing is looked up in the stacks; the controller is just closed.
  if (!Managers::GameManager::IsReady) return controller->Close();
  if (instance) instance->FinishHere(controller);
}

// With head, A, B and C in the stack, finishing B pops C and then B, and A is opened again. A
// controller outside the active stack is treated as a popup: the screens below it aren't reopened,
// and the back key passes to what is left.
void UIManager::FinishHere(Ref<Controller> controller) {
  auto stack = ActiveStack();
  int index = -1;
  if (stack && stack->Contains(controller, index)) {
    // What lies above it goes too.
    while (stack->Count() > 1) {
      auto popped = stack->Pop();
      popped->CloseAndUnmount();
      if (popped->Contains(controller)) break;
    }
    auto top = stack->Peek();
    // All screens opened by name share the state Named, so the name kept in the entry tells which
    // one to open.
    if (top.State == GuiState::Named) OpenByName(top.Name);
    else SetGuiState(top.State);
    return;
  }
  // A controller that isn't listed either is still closed, with a warning.
  if (!idlePopups.Remove(controller)) LogOf(*this).Warn("Controller is not in any stack: " + controller->object->name);
  controller->Close();
  UpdateActiveUi();
}

bool UIManager::IsOnTop(Ref<Controller> controller) const {
  return ActiveStack() && ActiveStack()->Peek().Contains(controller);
}

void UIManager::UpdateActiveUi() {
  if (IsCovered()) return;
  // Emptied references go first, because the search below calls each entry.
  std::erase_if(idlePopups, [](auto& popup) { return !popup; });
  // Searches from the newest popup down and passes over those that leave the back key alone. If
  // none takes it, the top of the stack does; without a stack the active name stays unchanged.
  auto popup = std::find_if(idlePopups.rbegin(), idlePopups.rend(), [](auto& any) { return any->TakesBackKey(); });
  auto top = popup != idlePopups.rend() ? *popup : ActiveStack() ? ActiveStack()->Peek().Instance : nullptr;
  if (top) GlobalEventsManager::SetActiveUI(top->TypeName());
}

void UIManager::SimulateBackButtonClick() {
  if (auto& name = GlobalEventsManager::ActiveUI(); !name.empty()) OnBackButtonClicked.Raise(name);
}

void UIManager::ShieldUpperCorners() {
  constexpr float LowerEdge = 0.8f;
  // The shield's lower anchor at 0.8 of the height leaves what lies below open to taps.
  if (AdCanvas) UIExtensions::Shield(AdCanvas->object)->anchorMin.y = LowerEdge;
}

void UIManager::ShieldLastTap() {
  constexpr float Width = 200;
  Vector2 tap;
  // Works only while the pointer reports a release. A state that changes by itself at another time
  // gets no shield.
  if (!Pointer::wentUp || !AdCanvas || !ScreenToLocal(*AdCanvas->object, Pointer::position, tap)) return;
  auto lock = UIExtensions::Shield(AdCanvas->object);
  // With both anchors on one point the shield no longer stretches with the canvas, and the size
  // set next is its real size, 200 by 200.
  lock->anchorMin = lock->anchorMax = {0.5f, 0.5f};
  lock->SetSize({Width, Width});
  lock->anchoredPosition = tap;
}

// Shorter ways.

Core::BonusMainCategory UIManager::FamilyOf(BonusCategory category) {
  using Family = Core::BonusMainCategory;
  if (BonusCategoryInfo::IsNightmare(category)) return Family::Nightmare;
  if (BonusCategoryInfo::IsChallenge(category)) return Family::Challenge;
  return BonusCategoryInfo::IsBlackFriday(category) ? Family::BlackFriday : Family::Default;
}

Ref<Controller> UIManager::SetSpecialLevelsIntro(Core::BonusMainCategory family) {
  // Stored before the state is set, since NameOf chooses the file by it. It stays stored for later
  // special level screens.
  BonusMainCategory = family;
  if (family == Core::BonusMainCategory::Challenge) AnalyticsManager::OnFeatureClick(FeatureType::ChallengeLevelsIntro);
  return SetGuiState(GuiState::SpecialLevelIntro, HeadGuiState::Main);
}
Ref<Controller> UIManager::SetSpecialLevelsMain(Core::BonusMainCategory family) {
  BonusMainCategory = family;
  // Keeps the current head, unlike the intro, which goes to the main screen first.
  return SetGuiState(GuiState::SpecialLevelMain);
}

void UIManager::ShowMessageBox(const std::string& message) {
  // If the box didn't open, the cast has nothing to give and the text is dropped.
  if (auto box = SetGuiState(GuiState::Message).As<MessageBoxController>()) box->SetText(message);
}
void UIManager::ShowLocalizedMessageBox(const std::string& key) {
  if (auto box = SetGuiState(GuiState::Message).As<MessageBoxController>()) box->SetLocalizedItem(key);
}
void UIManager::ShowError(const std::string& message) {
  if (auto box = SetGuiState(GuiState::Error).As<MessageBoxController>()) box->SetText(message);
}

}  // namespace Core::UI
