/*
 * Builds the tab bar from its config, keeps each tab's lock up to date and slides a marker to the
 * chosen one. A tap goes through TrySetIndex, which moves the marker and then tells the listeners;
 * a change of screen comes in by RefreshButtons, which first decides which tabs are shown. Both
 * meet in StartAnimationSequence, whose _activePanel is the tab the marker belongs to. Snap puts
 * everything in its final place without a move.
 */
#include "game/meta/FooterPanelController.hpp"

#include "engine/time/Time.hpp"
#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/features/FeatureManager.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/meta/FooterHelper.hpp"
#include "game/ui/LocalizationManager.hpp"

namespace Core::UI {

FIELDS(FooterPanelController, _bgPanel, _buttonOriginalPositionHeight, _buttonLiftAmount, _longPanel, _shortPanel,
       _longPanelButtonsRoot, _lockMessageBehaviour)

using namespace FooterElementTypeExtensions;
using Managers::FeatureManager;
using Managers::LocalizationManager;
using Managers::RemoteConfigManager;

namespace {

constexpr float DefaultSpeed = 2000, ShortestMove = 0.1f;  // units per second, seconds
constexpr float WidestTab = 200, WidestMarker = 300, MarkerPerShare = 1.15f;
constexpr int LongestCountdown = 10;  // seconds; the message is gone before

}  // namespace

// The tabs.

void FooterPanelController::OnCreated() {
  // Comes first, so that the helper already listens if the panel's state changes further down.
  FooterHelper::InjectFooterController(this);
  CreateUnits();
  SetIsFooterButtonsPanelActive(_units.Count() > 0);
  FeatureManager::OnStatusChanged.Add(
      this, [this](FeatureType feature) { SetElementInteractable(FromFeatureType(feature)); });
  // OnStatusChanged tells only of later changes, so the present state of each tab is read once
  // here.
  for (auto& [element, unit] : _units) SetElementInteractable(element);
}

void FooterPanelController::CreateUnits() {
  auto config = FooterHelper::Config();
  // Without a config there are no tabs, and OnCreated then shows the short panel.
  if (!config) return;
  for (auto& [element, data] : config->GetDataList(config->GetList())) {
    auto unit = Copy(data.ButtonTemplate, _longPanelButtonsRoot->object)->Get<FooterUnit>();
    unit->Initialize(element);
    unit->OnButtonClick.Add(this, &FooterPanelController::TrySetIndex);
    unit->OnDisabledButtonClick.Add(this, &FooterPanelController::OnDisabledClick);
    _units.Set(element, unit);
  }
}

bool FooterPanelController::IsElementActive(FooterElementType element) const {
  auto unit = _units.Find(element);
  return unit && (*unit)->object->IsActive();
}
bool FooterPanelController::TrySetElementActive(FooterElementType element, bool isActive) {
  auto unit = _units.Find(element);
  if (unit) (*unit)->object->SetActive(isActive);
  return unit;
}

void FooterPanelController::SetIsFooterButtonsPanelActive(bool on) {
  _longPanel->SetActive(on);
  _shortPanel->SetActive(!on);
  SpreadButtons();
  // The tabs are spread on each call, as their number may have changed, but listeners hear only of
  // a real switch between the panels.
  if (std::exchange(_isFooterButtonsPanelActive, on) != on) OnFooterEnabledChanged.Raise(on);
}

// Evenly over the whole width. The marker covers its share.
void FooterPanelController::SpreadButtons() {
  int count = CountShownUnits();
  // Without this the share would be divided by zero, and there might be no first unit to measure.
  if (count == 0) return;
  float share = _longPanelButtonsRoot->object->Size().x / static_cast<float>(count);
  for (auto& [element, unit] : _units) unit->SetWidth(std::min(share, WidestTab));
  _bgPanel->SetWidth(std::min(share * MarkerPerShare, WidestMarker));
  // The spacing fills what the width limit leaves of a share. With 1000 units and four tabs the
  // share is 250, a tab is 200 wide, the gap 50 and the marker 287.5.
  _longPanelButtonsRoot->spacing.x = share - _units.At(0).second->object->Size().x;
  _longPanelButtonsRoot->RebuildNow();
}

int FooterPanelController::CountShownUnits() const {
  return static_cast<int>(
      std::count_if(_units.begin(), _units.end(), [](auto& entry) { return entry.second->object->IsActive(); }));
}

void FooterPanelController::SetElementInteractable(FooterElementType element) {
  auto unit = _units.Find(element);
  if (!unit) return;
  auto feature = ToFeatureType(element);
  bool isOpen = feature == FeatureType::None || !FeatureManager::Instance()->IsLocked(feature);
  // Kept apart from the switch for the whole footer, so that turning the footer back on does not
  // open a locked tab.
  _interactabilityDictionary.Set(element, isOpen);
  (*unit)->SetInteractable(isOpen && _isInteractable);
}

void FooterPanelController::SetIsInteractable(bool on) {
  _isInteractable = on;
  for (auto& [element, unit] : _units) unit->SetInteractable(on && _interactabilityDictionary.Get(element, true));
}

// Taps.

bool FooterPanelController::TrySetIndex(FooterElementType element) {
  // Tabs that are hidden or were never created are refused, and no event is raised for them.
  if (!IsElementActive(element)) return false;
  // Sets _activePanel before the event, so a listener that refreshes the footer for the same tab
  // does not start the move again.
  StartAnimationSequence(element);
  OnFooterButtonClick.Raise(element);
  return true;
}

void FooterPanelController::OnDisabledClick(FooterElementType element) {
  auto state = FeatureManager::Instance()->GetState(ToFeatureType(element));
  // Stays empty unless a cooldown is shown. The callback holds a copy, with which it stops the
  // count, so that no old countdown writes into a later message.
  Handle countdown;
  if (state.Status == FeatureStatus::CooldownLocked) {
    countdown = Start(CountDown(state.Cooldown));
  } else if (state.Status == FeatureStatus::LevelLocked) {
    _lockMessageBehaviour->SetMessage(LocalizationManager::Instance()->LocalizedUnlockText(state.UnlockLevel));
  } else {
    _lockMessageBehaviour->SetMessage("DISABLED");
  }
  _lockMessageBehaviour->Open([countdown] { countdown.Stop(); });
}

Routine FooterPanelController::CountDown(TimeSpan cooldown) {
  // One text a second, ten in all: a cooldown of 65 seconds is shown from 65 down to 56.
  for (int i = 0; i < LongestCountdown; ++i) {
    _lockMessageBehaviour->SetMessage(Core::Utility::DateTimeExt::ToTimeString(cooldown));
    co_await Seconds{1};
    cooldown = cooldown - TimeSpan::FromSeconds(1);
  }
}

// The marker.

void FooterPanelController::RefreshButtons(GuiState currentState, BonusMainCategory category) {
  auto current = FromGuiStatus(currentState, category);
  // A screen without a visible tab leaves bar and marker as they are.
  if (!IsElementActive(current)) return;
  ShowFeatureTabs();
  // Home alone is not worth a bar: if it is shown, a second tab is needed, otherwise one is
  // enough.
  SetIsFooterButtonsPanelActive(CountShownUnits() >= (IsElementActive(FooterElementType::Home) ? 2 : 1));
  if (object->IsActiveInHierarchy()) Start(MoveTo(current));
  else _needsRefresh = true;
}

void FooterPanelController::ShowFeatureTabs() {
  auto challenges = RemoteConfigManager::ChallengeLevelConfig();
  TrySetElementActive(FooterElementType::Shop, true);
  TrySetElementActive(FooterElementType::Challenge, challenges->challengeLevelsEnabled);
  TrySetElementActive(FooterElementType::Nightmare,
                      RemoteConfigManager::NightmareLevelConfig()->nightmareLevelsEnabled);
  TrySetElementActive(FooterElementType::DailyChallenge, challenges->dailyChallengeEnabled);
  TrySetElementActive(FooterElementType::TriviaRush, RemoteConfigManager::LevelConfig()->triviaRushLevelsEnabled);
}

// The tabs must have their places first.
Routine FooterPanelController::MoveTo(FooterElementType element) {
  co_await NextFrame{};
  co_await NextFrame{};
  StartAnimationSequence(element);
}

void FooterPanelController::StartAnimationSequence(FooterElementType element) {
  if (element == _activePanel) return;
  auto target = _units.Find(element);
  if (!target) return LogOf(*this).ErrorFormat("{0} is not among units", EnumName(element));
  // Taken from where the marker is now, so a tap in the middle of a move carries on from there
  // without a jump.
  auto start = _bgPanel->LocalPosition();
  float speed = static_cast<float>(RemoteConfigManager::AdmostConfig()->FooterPanelSpeed);
  // A remote speed of zero or less would give no usable duration.
  if (speed <= 0) speed = DefaultSpeed;
  float targetX = (*target)->HorizontalLocalPosition();
  // At 2000 units a second, 500 units take 0.25 seconds; 100 would take 0.05 and are raised to
  // 0.1. The lower limit also keeps MoveMarker from dividing by zero.
  float duration = std::max(std::abs(start.x - targetX) / speed, ShortestMove);
  // The former move must end first, or two routines would set the marker's position in the same
  // frame.
  _handle.Stop();
  _handle = Routines::Start(MoveMarker(start, targetX, duration), object, Bind::Active);
  for (auto& [each, unit] : _units)
    unit->StartTween(each == element, _buttonOriginalPositionHeight, _buttonLiftAmount, duration);
  // Set as the move begins, not when it arrives, so a Snap in between goes to the new tab.
  _activePanel = element;
}

Routine FooterPanelController::MoveMarker(Vector3 start, float targetX, float duration) {
  for (float time = 0;; time += Time::dt) {
    // The clamp makes the last step end at the target even if a long frame overshoots the
    // duration.
    float lerp = std::clamp(time / duration, 0.0f, 1.0f);
    _bgPanel->SetLocalPosition({start.x + (targetX - start.x) * lerp, start.y, start.z});
    if (lerp >= 1) co_return;
    co_await NextFrame{};
  }
}

void FooterPanelController::OnEnabled() {
  if (_needsRefresh) Start(SnapLater());
}
// A hidden footer does not stay halfway through a move: marker and tabs take their final places as
// it goes.
void FooterPanelController::OnDisabled() { Snap(); }

Routine FooterPanelController::SnapLater() {
  // Two frames, as in MoveTo, because the tabs' positions are read next.
  co_await NextFrame{};
  co_await NextFrame{};
  Snap();
}

void FooterPanelController::Snap() {
  auto active = _units.Find(_activePanel);
  // Before any tab has been chosen there may be no unit to snap to.
  if (!active) return;
  _handle.Stop();
  _bgPanel->SetLocalPosition({(*active)->HorizontalLocalPosition(), _bgPanel->LocalPosition().y, 0});
  for (auto& [each, unit] : _units) unit->Set(each == _activePanel, _buttonOriginalPositionHeight, _buttonLiftAmount);
}

}  // namespace Core::UI
