/*
 * Shows the sprite of one reward kind on all icons of a button and raises that kind when the
 * button is clicked.
 */
#include "game/ui/gameplay/FreeItemButtonController.hpp"

#include "engine/data/Format.hpp"

namespace Core::UI {

FIELDS(FreeItemButtonController, _icons, _button, _vornSprite, _hintSprite, _skipSprite)

void FreeItemButtonController::OnCreated() {
  _button->click.Add(this, [this] { OnButtonClick.Raise(_reward); });
}

void FreeItemButtonController::Initialize(RewardType reward) {
  _reward = reward;
  const OrderedMap<RewardType, Ref<Sprite>> sprites{
      {RewardType::Vorn, _vornSprite}, {RewardType::Hint, _hintSprite}, {RewardType::Skip, _skipSprite}};
  // An unsupported kind is logged, and the icons keep the sprites they had.
  if (!sprites.Has(reward))
    return LogFault(NotSupported(Format("{0} is not supported", EnumName(reward))), TypeName(), object->name);
  for (auto& icon : _icons) icon->sprite = sprites[reward];
}

}  // namespace Core::UI
