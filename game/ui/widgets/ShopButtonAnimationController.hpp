#pragma once
#include "engine/animation/Curve.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/config/Rewards.hpp"
#include "game/ui/widgets/RunningNumber.hpp"

namespace Core::UI {

// Lets a reward fly to the shop button, icon by icon. The button stays until the last one has landed.
class ShopButtonAnimationController : public Component {
 public:
  // The counter waits for what will fly, and counts up as it lands. 0: nothing flies after all.
  void Expect(int reward);
  void StartAnimation(Ref<SceneObject> startPoint, RewardType reward, int amount);
  void StartAnimation(RewardType reward, int amount, Vector2 startPosition);
  void Animate(Ref<Image> animatedIcon, Vector2 startPosition, Vector2 endPosition);

  void OnCreated() override;
  void OnDisabled() override;

 private:
  void OnLanded();
  void KeepButton(bool on);
  Routine Launch(RewardType reward, int amount, Vector2 startPosition);
  Routine Fly(Ref<Image> icon, Vector2 start, Vector2 end);

  Ref<SceneObject> _iconTemplate, _endPoint;
  Ref<RunningNumber> _counter;
  Ref<Sprite> _vorn, _hint, _skip;
  Ease _easeType = Ease::InSine;
  List<Ref<SceneObject>> iconsToDispose;
  int expected = 0, iconsToLand = 0;

  COMPONENT(ShopButtonAnimationController, Component)
};

}  // namespace Core::UI
