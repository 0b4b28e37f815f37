#pragma once
#include "game/config/Rewards.hpp"
#include "game/ui/GuiState.hpp"

// Offers of the map that have no source of values yet: those who ask are told that there are none.
namespace Core {

// A free item once for each time the player comes to the map.
class FreeMapRewardVersionHelper {
 public:
  RewardType ActiveReward = RewardType::Hint;

  bool IsEnabled() const { return isEnabled; }
  void Update() { isEnabled = false; }
  void SetBought() { isEnabled = false; }
  // The popup that gives the item.
  GuiState RequiredGuiState() const {
    if (ActiveReward == RewardType::Hint) return GuiState::FreeHintWithRv;
    return ActiveReward == RewardType::Skip ? GuiState::FreeSkipWithRv : GuiState::FreeVornWithRv;
  }

 private:
  bool isEnabled = false;
};

}  // namespace Core
