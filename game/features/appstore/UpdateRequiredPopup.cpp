/*
 * Tells the player to update, in a forced or a soft form. OnEnabled takes forceUpdate from the
 * config and shows the parts and buttons of that form. Both update buttons open the store link and
 * leave the popup standing; only the soft form can be skipped, by its button or the system back
 * button. Skipping raises Closed, on which Hestrum lets the start go on.
 */
#include "game/features/appstore/UpdateRequiredPopup.hpp"

#include "engine/core/Needed.hpp"
#include "game/features/appstore/Hestrum.hpp"
#include "services/links/LinkOpener.hpp"

namespace PellucorGames::HestrumModule {

FIELDS(UpdateRequiredPopup, (animator, Needed()), (updateButton, Needed()), (skipVersionButton, Needed()),
       (updateSoftButton, Needed()), forcedParts, softParts, OnSystemBackButtonClicked)

namespace {
constexpr float SecondsToClose = 0.15f;
}

void UpdateRequiredPopup::OnEnabled() {
  _forceUpdate = Hestrum::Config()->forceUpdate;
  for (auto& part : forcedParts) part->SetActive(_forceUpdate);
  for (auto& part : softParts) part->SetActive(!_forceUpdate);
  updateButton->object->SetActive(_forceUpdate);
  updateSoftButton->object->SetActive(!_forceUpdate);
  skipVersionButton->object->SetActive(!_forceUpdate);
  updateButton->click.Add(this, &UpdateRequiredPopup::OnUpdateClick);
  updateSoftButton->click.Add(this, &UpdateRequiredPopup::OnUpdateClick);
  skipVersionButton->click.Add(this, &UpdateRequiredPopup::OnSkipVersionButton);
}

void UpdateRequiredPopup::OnDisabled() {
  updateButton->click.RemoveAll(this);
  updateSoftButton->click.RemoveAll(this);
  skipVersionButton->click.RemoveAll(this);
}

void UpdateRequiredPopup::OnUpdateClick() { LinkOpener::Instance().OpenLink(Hestrum::Config()->playStoreLink); }

void UpdateRequiredPopup::OnSkipVersionButton() {
  // Another click while the popup is closing stops here, so Closed is raised only once.
  if (std::exchange(isClosing, true)) return;
  animator->SetTrigger("close");
  Start(CloseRoutine());
}

Routine UpdateRequiredPopup::CloseRoutine() {
  // Raised before the wait, so that the start goes on while the closing animation still has its
  // 0.15 seconds.
  Closed.RaiseGuarded();
  co_await Seconds{SecondsToClose};
  Destroy(object);
}

void UpdateRequiredPopup::OnSystemBackButtonClicked() {
  if (Hestrum::Config()->_androidSystemBackButtonEnabled && !_forceUpdate) OnSkipVersionButton();
}

}  // namespace PellucorGames::HestrumModule
