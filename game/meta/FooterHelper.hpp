#pragma once
#include "game/config/ContentConfigs.hpp"
#include "game/meta/FooterPanelController.hpp"

namespace Core::UI {

// Tells any screen whether the tab bar is in use, and which tabs it has.
namespace FooterHelper {

inline Event<bool> OnFooterEnabledChanged;

Ref<Configs::FooterDataConfig> Config();
List<Configs::FooterElementType> FooterElements();
bool IsFooterEnabled();
bool FooterHasElement(Configs::FooterElementType type);
// Only the first panel counts.
void InjectFooterController(Ref<FooterPanelController> panel);

}  // namespace FooterHelper

}  // namespace Core::UI
