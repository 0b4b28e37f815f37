#pragma once
#include "engine/animation/Curve.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/startup/Vocabulary.hpp"

namespace Core::UI {

// Lets a reward fly to the shop button, icon by icon.
class ShopButtonAnimationController : public Component {
 public:
  void StartAnimation(Ref<SceneObject> startPoint, RewardType reward, int amount);
  void StartAnimation(RewardType reward, int amount, Vector2 startPosition);
  void Animate(Ref<Image> animatedIcon, Vector2 startPosition, Vector2 endPosition);

  void OnDisabled() override;

 private:
  Routine Launch(RewardType reward, int amount, Vector2 startPosition);
  Routine Fly(Ref<Image> icon, Vector2 start, Vector2 end);

  Ref<SceneObject> _iconTemplate, _endPoint;
  Ref<Sprite> _vorn, _hint, _skip;
  Ease _easeType = Ease::InSine;
  List<Ref<SceneObject>> iconsToDispose;

  COMPONENT(ShopButtonAnimationController, Component)
};

}  // namespace Core::UI
