/*
 * Translates between tabs, screens and side features. One table serves both directions for
 * features: ToFeatureType looks the tab up, FromFeatureType searches for the feature. What has no
 * match becomes None.
 */
#include "game/meta/FooterElementTypeExtensions.hpp"

namespace Core::UI {

namespace {

const OrderedMap<FooterElementType, FeatureType> Features{
    {FooterElementType::DailyChallenge, FeatureType::DailyChallenge},
    {FooterElementType::Challenge, FeatureType::ChallengeLevels},
    {FooterElementType::TriviaRush, FeatureType::TriviaRush}};

}  // namespace

FooterElementType FooterElementTypeExtensions::FromGuiStatus(GuiState state, BonusMainCategory category) {
  switch (state) {
    case GuiState::None: return FooterElementType::Home;
    case GuiState::Settings: return FooterElementType::Settings;
    case GuiState::Shop: return FooterElementType::Shop;
    case GuiState::DailyChallenge: return FooterElementType::DailyChallenge;
    case GuiState::SpecialLevelMain:
      // The category matters in this state alone; any but Nightmare and Challenge falls to the
      // Special tab.
      if (category == BonusMainCategory::Nightmare) return FooterElementType::Nightmare;
      return category == BonusMainCategory::Challenge ? FooterElementType::Challenge : FooterElementType::Special;
    default: return FooterElementType::None;
  }
}

FooterElementType FooterElementTypeExtensions::FromFeatureType(FeatureType feature) {
  // The first match wins, so a feature should stand in the table only once; a second tab for it
  // would never be returned.
  for (auto& [element, own] : Features)
    if (own == feature) return element;
  return FooterElementType::None;
}

FeatureType FooterElementTypeExtensions::ToFeatureType(FooterElementType element) {
  // None also stands for tabs that depend on no feature, such as Home, and the footer treats those
  // as open.
  return Features.Get(element, FeatureType::None);
}

}  // namespace Core::UI
