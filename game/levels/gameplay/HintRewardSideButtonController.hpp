/*
 * Declares a side button that offers hints for a video, split into a view that moves and counts
 * and a controller that decides and pays. The controller opens the view, and the view's claim
 * event comes back to it through AddHandlers. Each of the two keeps one handle: the controller for
 * the delay before the offer, the view for the offer itself.
 */
#pragma once
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class HintRewardSideButtonView : public EmptyView {
 public:
  static constexpr float OFFER_DURATION = 10;
  Event<> OnClaimButtonClick;

  void OnDestroyed() override { moving.Stop(); }

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;
  void InitiateOpen() override;
  void InitiateClose() override;
  void InitiateReset() override;

 private:
  Routine Offer();
  Routine SlideOut();
  void Vanish();
  // Share 0 is the start position, where the content is out, and share 1 the end position; 0.5
  // lies halfway.
  void Place(float share) { contentRect->anchoredPosition = Lerp(anchoredStartPosition, anchoredEndPosition, share); }

  Vector2 anchoredStartPosition, anchoredEndPosition;
  Ref<SceneObject> contentRect;
  Ref<Image> bar;
  Ref<Button> claimButton;
  Handle moving;

  COMPONENT(HintRewardSideButtonView, EmptyView)
};

// Slides in beside some levels and offers hints for a video.
class HintRewardSideButtonController : public ViewController<HintRewardSideButtonView> {
 public:
  static constexpr int REWARDED_ADS_HINT_SIDE_BUTTONS = 2;
  static constexpr float INITIAL_DELAY = 10;
  // The level number is appended, so each level has a mark of its own.
  static constexpr const char* PlayerPrefKeyExtraHint = "PlayerPrefKeyExtraHint";

  void Initialize(int levelNo);

  using ViewController::Initialize;
  void AddHandlers() override;
  void Open() override;
  void ResetController() override;

 private:
  void Appear(int levelNo);
  void Claim();

  Handle appearing;

  COMPONENT(HintRewardSideButtonController, ViewController<HintRewardSideButtonView>)
};

}  // namespace Core::UI
