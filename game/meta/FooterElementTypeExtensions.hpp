#pragma once
#include "game/config/ContentConfigs.hpp"
#include "game/config/FeatureType.hpp"
#include "game/ui/GuiState.hpp"

namespace Core::UI {

using Configs::FooterElementType;

// Which tab a screen or a side feature belongs to.
namespace FooterElementTypeExtensions {
FooterElementType FromGuiStatus(GuiState state, BonusMainCategory category);
FooterElementType FromFeatureType(FeatureType feature);
FeatureType ToFeatureType(FooterElementType element);
}  // namespace FooterElementTypeExtensions

}  // namespace Core::UI
