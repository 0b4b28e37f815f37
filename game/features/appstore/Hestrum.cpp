/*
 * Holds the start back while the running version is below the configured minimum. Inject registers
 * the config with Faldren, OnInitialize waits for Faldren, and CheckVersion then compares the
 * versions. One that is new enough reports Initialized; an older one gets the popup, and the
 * callback kept in _setResult runs only when a popup that may be skipped raises Closed.
 */
#include "game/features/appstore/Hestrum.hpp"

#include <climits>

#include "engine/app/AppInfo.hpp"
#include "engine/scene/Scene.hpp"
#include "game/config/Faldren.hpp"
#include "game/features/appstore/UpdateRequiredPopup.hpp"
#include "services/links/LinkOpener.hpp"

namespace PellucorGames::HestrumModule {

using FaldrenModule::Faldren;
using FaldrenModule::Remote;
using Jorbitt::InitializationResult;

FIELDS(HestrumConfig, (enabled, Remote("hestrumEnabled")), (forceUpdate, Remote("forceUpdate")),
       (minimumVersion, Remote("minimumVersion")), hestrumPopupPrefab, appStoreLink, playStoreLink,
       _androidSystemBackButtonEnabled)

// Who must update would not get any further.
void HestrumConfig::OnValidate() {
  if (playStoreLink.empty()) LogOf(*this).Error("playStoreLink is empty.");
}

void Hestrum::Inject() {
  Faldren::RegisterConfig(Config());
  Module::Inject();
}

void Hestrum::OnInitialize(Jorbitt::ResultCallback setResult) {
  _setResult = std::move(setResult);
  // Tested before the wait for Faldren, so a missing prefab fails at once and not only when an old
  // version needs the popup.
  if (!Config()->hestrumPopupPrefab) {
    LogOf(*this).Error("Hestrum Popup Prefab is invalid!");
    SetFailureReason(Jorbitt::FailureReason::InvalidConfig);
    return _setResult(InitializationResult::FailedToInitialize);
  }
  After(Faldren::Instance(), [this] { CheckVersion(); });
}

void Hestrum::CheckVersion() {
  Version minimum, present;
  // If either version can't be parsed the player is let in. With a minimum of 2.4.0, version 2.4.0
  // passes and 2.3.9 gets the popup.
  if (!Version::TryParse(Config()->minimumVersion, minimum) || !Version::TryParse(AppInfo::Version(), present) ||
      minimum <= present)
    return _setResult(InitializationResult::Initialized);
  // It may come while the splash gives way to the game, and must not go with it.
  Scenes::KeepAcrossScenes(Copy(Config()->hestrumPopupPrefab, nullptr));
  // Returns without calling _setResult, so the initialization stays pending for good.
  if (Config()->forceUpdate) return;
  _userResponseStart = Date::UtcNow();
  UpdateRequiredPopup::Closed.Add(this, &Hestrum::OnUpdateRequiredPopupClosed);
}

void Hestrum::OnUpdateRequiredPopupClosed() {
  // Unsubscribes before it reports, so that a later Closed can't report a second result.
  UpdateRequiredPopup::Closed.RemoveAll(this);
  userResponseDuration = (Date::UtcNow() - _userResponseStart).TotalSeconds();
  _setResult(InitializationResult::Initialized);
}

void HestrumDebugger::InitializeRequiredParameters() {
  ModuleDebugger::InitializeRequiredParameters();
  AddRequiredView(
      "forceUpdate", [] { return Value(ModuleConfig()->forceUpdate); }, nullptr, INT_MIN + 5);
  AddRequiredView(
      "minimumVersion", [] { return Value(ModuleConfig()->minimumVersion); }, nullptr, INT_MIN + 6);
  AddRequiredButton("Open AppStore", [] { LinkOpener::Instance().OpenLink(ModuleConfig()->appStoreLink); });
  AddRequiredButton("Open PlayStore", [] { LinkOpener::Instance().OpenLink(ModuleConfig()->playStoreLink); });
}

}  // namespace PellucorGames::HestrumModule
