/*
 * Puts the picture of one reward on the button and raises that reward at a tap. On the map, the
 * reward and whether the button shows come from the current offer, and the popup's answer marks
 * that offer as bought.
 */
#include "game/meta/FreeItemButtonController.hpp"

#include "engine/data/Format.hpp"
#include "game/levels/gameplay/FreeHintSkipController.hpp"
#include "game/meta/phases/GameManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

FIELDS(FreeItemButtonController, _icons, _button, _vornSprite, _hintSprite, _skipSprite)

void FreeItemButtonController::OnCreated() {
  _button->click.Add(this, [this] { OnButtonClick.Raise(_reward); });
}

void FreeItemButtonController::Initialize(RewardType reward) {
  _reward = reward;
  const OrderedMap<RewardType, Ref<Sprite>> sprites{
      {RewardType::Vorn, _vornSprite}, {RewardType::Hint, _hintSprite}, {RewardType::Skip, _skipSprite}};
  // An unsupported reward is logged, and the icons keep the sprites they had.
  if (!sprites.Has(reward))
    return LogFault(NotSupported(Format("{0} is not supported", EnumName(reward))), TypeName(), object->name);
  for (auto& icon : _icons) icon->sprite = sprites[reward];
}

void FreeItemButtonController::ShowMapOffer() {
  auto& offer = Managers::GameManager::FreeMapRewardVersion();
  offer.Update();
  object->SetActive(offer.IsEnabled());
  Initialize(offer.ActiveReward);
}

void FreeItemButtonController::OpenMapOffer(RewardType reward) {
  auto state = Managers::GameManager::FreeMapRewardVersion().RequiredGuiState();
  auto popup = UIManager::Instance()->SetGuiState(state).As<FreeHintSkipController>();
  if (!popup) return;
  // The answer may come when this button is gone. The purchase is recorded all the same, and only
  // the hiding needs the button.
  auto answer = [self = Ref<FreeItemButtonController>(this)](bool isEarned) {
    if (!isEarned) return;
    Managers::GameManager::FreeMapRewardVersion().SetBought();
    if (self) self->object->SetActive(false);
  };
  popup->SetForReward(reward, answer, false);
}

}  // namespace Core::UI
