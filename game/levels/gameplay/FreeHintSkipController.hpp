/*
 * Declares the popup that trades a video for a reward, split into a model with three texts, a view
 * with buttons and icons, and a controller that decides. The view turns taps into events and the
 * controller answers them; texts travel the other way, through the model.
 */
#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ads/core/Placements.hpp"
#include "game/config/Rewards.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class FreeHintSkipModel : public BaseModel {
 public:
  void Initialize() override;
};

class FreeHintSkipView : public ModelView<FreeHintSkipModel> {
 public:
  Ref<RichText> titleText, buttonText, infoText;
  Event<> OnGetFreeHintSkipButtonClick, OnExitButtonClick;

  // The controller's Exit asks this as well, so visibility of the button also decides whether the
  // back key works.
  bool IsExitButtonActive() const { return exitButton->object->IsActive(); }
  void SetIsExitButtonActive(bool on) { exitButton->object->SetActive(on); }
  void SetSubTitlesActive(bool on);
  void SetIcons(RewardType reward);

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  Ref<Button> getFreeHintSkipButton, exitButton;
  Ref<TextGraphic> subTitleText, subTitleText2;
  Ref<SceneObject> _hintIconGroup, _skipIconGroup, _vornIconGroup;

  COMPONENT(FreeHintSkipView, ModelView<FreeHintSkipModel>)
};

// Gives a hint, a skip or coins for a video.
class FreeHintSkipController : public ModelController<FreeHintSkipView> {
 public:
  // The callback is told once whether the player has earned it.
  void SetForReward(RewardType reward, std::function<void(bool)> callback, bool isSpecialLevel);

  void AddHandlers() override;
  void Open() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Defined in the source file; here it is used through pointers, for which the declaration is
  // enough.
  struct Offer;
  static const Offer* OfferOf(RewardType reward);
  void UpdateTexts();
  void WatchVideo();
  void Exit();
  static void Grant(RewardType reward);
  void Answer(bool isEarned);

  RewardType _rewardType = RewardType::Hint;
  // Empty once an answer has been given.
  std::function<void(bool)> _rewardedCallback;
  RwType rwFrom = RwType::None;

  COMPONENT(FreeHintSkipController, ModelController<FreeHintSkipView>)
};

}  // namespace Core::UI
