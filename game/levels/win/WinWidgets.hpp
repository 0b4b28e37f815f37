#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"

// Parts of the win panel.
namespace Core::UI {

// The button that gives the coins of a win.
class WinRwClaimController : public Component {
 public:
  Event<> OnRwClaimButtonClick;

  void SetReward(int reward) { rwRewardText->text = "+" + std::to_string(reward); }
  void SetInteractable(bool on);
  // The gift of every fifth level has a face of its own.
  void SetActiveGroup(bool isGiftCaseActive);
  void OnFreeRwClaimEnabledChanged(bool isFree);

  void OnCreated() override;

 private:
  Ref<TextGraphic> rwRewardText;
  Ref<Button> rwClaimButton;
  Ref<SceneObject> freeRwClaimBadge, regularRwClaimBadge, claimGroup, openGiftGroup;

  COMPONENT(WinRwClaimController, Component)
};

// The level's praise, and what the player thinks of the level.
class CongratulatePanelController : public Component {
 public:
  Event<> OnThumbsDownButtonClick, OnThumbsUpButtonClick;

  void Initialize(const std::string& congratulation, int levelIndex);
  void ThumbsUpButtonClickListener() { Rate(OnThumbsUpButtonClick); }
  void ThumbsDownButtonClickListener() { Rate(OnThumbsDownButtonClick); }

 private:
  void Rate(Event<>& event);

  Ref<RichText> congratulateText;
  int _levelIndex = 0;

  COMPONENT(CongratulatePanelController, Component)
};

}  // namespace Core::UI
