/*
 * Declares the coin shop as three parts: a model with the size of the gift, a view that turns
 * button clicks into events, and a controller that joins them. The handlers are virtual, so a shop
 * for another purpose can answer the same buttons differently.
 */
#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class ShopModel : public BaseModel {
 public:
  void Initialize() override;
};

class ShopView : public ModelView<ShopModel> {
 public:
  Ref<TextGraphic> RewardedGiftText, TitleText;
  Ref<SceneObject> FooterPaddingArea, GetFreeHintText, GetFreeSkipText;
  Event<> OnRewardedButtonClick, OnBackButtonClick;

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  Ref<Button> rewardedButton, backButton;

  COMPONENT(ShopView, ModelView<ShopModel>)
};

// Gives coins for videos, as many as the player likes.
class ShopController : public ModelController<ShopView> {
 public:
  void Initialize() override;
  void AddHandlers() override;
  void OnStarted() override;
  void Open() override;

 protected:
  // Both ways out close the shop here. HintSkipShopController overrides each of them.
  virtual void OnBackButtonClicked() { OnNoThanksButtonClick(); }
  virtual void OnNoThanksButtonClick();

 private:
  void ReadGift();
  void WatchForCoins();

  COMPONENT(ShopController, ModelController<ShopView>)
};

}  // namespace Core::UI
