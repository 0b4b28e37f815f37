/*
 * Holds the one footer panel and answers for it, so that screens need no reference of their own.
 * The panel hands itself in, and its changes are passed on through the shared event.
 */
#include "game/meta/FooterHelper.hpp"

#include "game/config/RemoteConfigManager.hpp"
#include "game/foundation/Module.hpp"

namespace Core::UI {

namespace {
Ref<FooterPanelController> footer;
}

Ref<Configs::FooterDataConfig> FooterHelper::Config() {
  return PellucorGames::Jorbitt::ConfigUtility::LoadConfig<Configs::FooterDataConfig>();
}
List<Configs::FooterElementType> FooterHelper::FooterElements() {
  return Config() ? Config()->GetList() : List<Configs::FooterElementType>();
}
bool FooterHelper::IsFooterEnabled() {
  // The panel must exist and show its tabs, and the remote setting must allow the revised look.
  return footer && footer->IsFooterButtonsPanelActive() && Managers::RemoteConfigManager::IsRevisedUI();
}
bool FooterHelper::FooterHasElement(Configs::FooterElementType type) {
  return IsFooterEnabled() && FooterElements().Contains(type);
}

void FooterHelper::InjectFooterController(Ref<FooterPanelController> panel) {
  if (footer) return;
  footer = panel;
  panel->OnFooterEnabledChanged.Add(panel, [](bool isEnabled) { OnFooterEnabledChanged.Raise(isEnabled); });
}

}  // namespace Core::UI
