/*
 * Sends reward icons one after another to an end point and lets the counter rise as they land.
 * StartAnimation runs Launch, which starts a Fly for each icon, and Fly reports its arrival to
 * OnLanded. Expect should come before the counter is given the new total, or the number would run
 * up too early; OnLanded then releases the reward share by share. iconsToLand spans overlapping
 * launches and decides how long the shop button is kept.
 */
#include "game/ui/widgets/ShopButtonAnimationController.hpp"

#include "engine/animation/Tween.hpp"
#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core::UI {

FIELDS(ShopButtonAnimationController, _iconTemplate, _endPoint, _counter, _vorn, _hint, _skip, _easeType)

namespace {

constexpr float SecondsBetweenIcons = 0.10416667f, FlightSeconds = 0.575f, GrowSeconds = 1.5f * 0.016666668f,
                ShrinkSeconds = 1.5f * 0.06666667f, FadeSeconds = 1.5f * 0.1f, PopScale = 1.5f, AfterGlowSeconds = 0.8f;

Vector3 InPlane(Vector2 place) { return {place.x, place.y, 0}; }

}  // namespace

void ShopButtonAnimationController::Expect(int reward) {
  expected = reward;
  if (_counter) _counter->KeepBack(reward);
}

void ShopButtonAnimationController::StartAnimation(Ref<SceneObject> startPoint, RewardType reward, int amount) {
  auto place = startPoint->WorldPosition();
  StartAnimation(reward, amount, Vector2{place.x, place.y});
}
void ShopButtonAnimationController::StartAnimation(RewardType reward, int amount, Vector2 startPosition) {
  Start(Launch(reward, amount, startPosition));
}
void ShopButtonAnimationController::Animate(Ref<Image> icon, Vector2 start, Vector2 end) {
  Start(Fly(icon, start, end));
}

Routine ShopButtonAnimationController::Launch(RewardType reward, int amount, Vector2 startPosition) {
  Managers::AudioManager::Instance()->PlaySfx(reward == RewardType::Vorn ? "CoinsRain" : "HintAppears");
  // Added, not set: icons of an earlier launch may still be in the air.
  iconsToLand += amount;
  KeepButton(true);
  for (int i = 0; i < amount; ++i) {
    auto icon = Copy(_iconTemplate, object)->Get<Image>();
    // Listed so that OnDisabled can destroy icons that are still on their way.
    iconsToDispose.push_back(icon->object);
    // Whatever is neither Hint nor Skip gets the Vorn sprite.
    icon->sprite = reward == RewardType::Hint ? _hint : reward == RewardType::Skip ? _skip : _vorn;
    auto end = _endPoint->WorldPosition();
    Animate(icon, startPosition, {end.x, end.y});
    co_await Seconds{SecondsBetweenIcons};
  }
}

Routine ShopButtonAnimationController::Fly(Ref<Image> icon, Vector2 start, Vector2 end) {
  auto place = icon->object;
  place->SetWorldPosition(InPlane(start));
  Tweens::Move(place, InPlane(end), FlightSeconds)->SetEase(_easeType);
  co_await Seconds{FlightSeconds};
  // The counter rises on arrival, before the icon pops and fades.
  OnLanded();
  Tweens::Scale(place, PopScale, GrowSeconds);
  co_await Seconds{GrowSeconds};
  Tweens::Scale(place, 1, ShrinkSeconds);
  co_await Seconds{ShrinkSeconds};
  Tweens::Tint(icon, {0, 0, 0, 0}, FadeSeconds);
  co_await Seconds{FadeSeconds};
  // Off the list before it is destroyed, or OnDisabled would destroy it again.
  iconsToDispose.Remove(place);
  Destroy(place);
}

void ShopButtonAnimationController::OnLanded() {
  if (iconsToLand == 0) return;  // flies alone
  // With 10 expected and four icons, 8, 6, 3 and 0 remain: the division rounds down, and the last
  // icon takes whatever is left.
  Expect(expected - expected / iconsToLand);
  // Asks once more after the delay, since a new launch may have begun and still needs the button.
  if (--iconsToLand == 0) Later(this, AfterGlowSeconds, [this] { KeepButton(iconsToLand > 0); });
}

void ShopButtonAnimationController::KeepButton(bool on) {
  auto screens = UIManager::Instance();
  if (!screens) return;
  if (on) screens->TrySubscribeToHeaderShopButton(TypeName(), true);
  else screens->TryUnsubscribeToHeaderShopButton(TypeName());
}

// The map has a counter of its own, and buttons where this one is.
void ShopButtonAnimationController::OnCreated() {
  // Switching off and on runs OnDisabled, which ends the flights and releases the counter.
  UIManager::OnReturnToMap.Add(this, [this] { object->SetActive(false), object->SetActive(true); });
}

void ShopButtonAnimationController::OnDisabled() {
  iconsToLand = 0;
  // Nothing is held back any longer, so the counter goes to the full number.
  Expect(0);
  KeepButton(false);
  for (auto& icon : std::exchange(iconsToDispose, {})) Destroy(icon);
}

}  // namespace Core::UI
