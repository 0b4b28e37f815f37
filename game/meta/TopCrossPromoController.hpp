#pragma once
#include "engine/ui/Widgets.hpp"
#include "game/meta/SubContentFitter.hpp"
#include "game/ui/framework/AnimatedViews.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class TopCrossPromoView : public FadedView {
 public:
  Event<> OnClick;

  void SetOpen(float lerp) override;

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

 private:
  List<Ref<Colored>> proTexts;  // all that fades with the view
  Ref<Button> button;

  COMPONENT(TopCrossPromoView, FadedView)
};

// Above the last level of the map: what to play until more levels come.
class TopCrossPromoController : public ViewController<TopCrossPromoView> {
 public:
  static inline bool IsReady = false;  // the map has its one
  bool IsOpen = false;
  float ActiveHeight = 0;  // of the map's content, below which the last level is under the middle of the screen
  Ref<Utility::SubContentFitter> Fitter;
  float Spacing = 500;

  const std::string& Link() const { return nextAppAndroidLink; }
  const std::string& Impression() const { return nextAppAndroidImpression; }

  void Open() override;
  void Close() override;
  void AddHandlers() override;
  void OnCreated() override;
  void OnValidate() override;

 private:
  void OnButtonClick();

  std::string nextAppAndroidLink, nextAppAndroidImpression;
  Ref<Image> _promoImage;
  Ref<SceneObject> _nonCrossPromoMessage, _crossPromoButton;
  Ref<Sprite> _crossPromoSprite;

  COMPONENT(TopCrossPromoController, ViewController<TopCrossPromoView>)
};

}  // namespace Core::UI
