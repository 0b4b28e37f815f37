#pragma once
#include "engine/ui/Widgets.hpp"
#include "game/config/Rewards.hpp"

namespace Core::UI {

// Offers a free hint, skip or coins, and tells which when it is tapped. On the map it stands as long as the map has
// such an offer.
class FreeItemButtonController : public Component {
 public:
  Event<RewardType> OnButtonClick;

  void Initialize(RewardType reward);
  void ShowMapOffer();
  void OpenMapOffer(RewardType reward);

  void OnCreated() override;

 private:
  List<Ref<Image>> _icons;
  Ref<Button> _button;
  Ref<Sprite> _vornSprite, _hintSprite, _skipSprite;
  RewardType _reward = RewardType::Vorn;

  COMPONENT(FreeItemButtonController, Component)
};

}  // namespace Core::UI
