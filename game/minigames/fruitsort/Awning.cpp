/*
 * Hangs fruits below awnings and decides which fruit may go where. An awning owns the order of its
 * list, from the top, and after fruits are added or taken it has each remaining one placed anew,
 * since the spacing depends on the count. A fruit that moves some way cannot be picked until it
 * has arrived. Locked awnings accept nothing until a rewarded video calls Unlock.
 */
#include "game/minigames/fruitsort/Awning.hpp"

#include <algorithm>

#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "game/ads/core/AdsManager.hpp"
#include "game/analytics/AnalyticsManager.hpp"

using Core::Managers::AdsManager;

ENUMERATION(FruitType, None, Joker, Grape, Carrot, Apple, Pineapple, Broccoli)
FIELDS(Fruit, _rope, (_fruitImage, Needed()), _localFruitOffset, _room)
FIELDS(Awning, Type, IsLocked, (_awningImage, Needed()), (_lockImage, Needed()), _fruitParent, OnRewardedClick)

void Fruit::Initialize(FruitType type, const Ref<Sprite>& sprite) {
  Type = type;
  _fruitImage->sprite = sprite;
}

// An offset of -150 gives steps of 150 downwards. With a room of 400, five fruits have four gaps
// of at most 100, so index 2 hangs at y = -200. A single fruit has no gap, and the count is tested
// before dividing by it.
Vector2 Fruit::PlaceAt(int index, int count) const {
  float step = -_localFruitOffset;
  if (_room > 0 && count > 1) step = std::min(step, _room / static_cast<float>(count - 1));
  return {0, -step * static_cast<float>(index)};
}

void Fruit::OnPointerDown(PointerEvent&) {
  if (_interactable) FruitPicked.Raise(this);
}

void Fruit::MoveToTargetPosition(Vector2 target) {
  constexpr float Near = 10, Time = 0.234f;
  // An older move would otherwise go on pulling towards its own target.
  Tweens::KillAll(object);
  // Less than 10 units away the fruit is just set in place and stays pickable, so neighbours that
  // hardly shift do not block the finger.
  _interactable = (object->anchoredPosition - target).Length() < Near;
  if (_interactable) {
    object->anchoredPosition = target;
    return SetRopeActive(true);
  }
  Tweens::MoveAnchored(object, target, Time)->OnComplete([this] {
    _interactable = true;
    SetRopeActive(true);
    Sway();
  });
}

// Things on a rope come to rest slowly.
void Fruit::Sway() {
  constexpr float Angle = 12, Time = 0.6f;
  constexpr int Swings = 3;
  Tweens::PunchRotation(_fruitImage->object, {0, 0, Angle}, Time, Swings);
}

void Fruit::SetRopeActive(bool active) {
  constexpr float Time = 0.05f;
  if (std::exchange(isRopeShown, active) == active) return;
  Tweens::KillAll(_rope);
  Tweens::ScaleAxis(_rope, Axis::Y, active ? 1 : 0, Time);
}

// A Joker awning has no kind of its own, so its first fruit sets the one to compare with. An empty
// awning is not sorted, and testing that first keeps front() off an empty list.
bool Awning::IsSorted() const {
  return IsUsed() && std::all_of(fruits.begin(), fruits.end(), [&](auto& fruit) {
           return fruit->Type == (Type == FruitType::Joker ? fruits.front()->Type : Type);
         });
}

// Once fruits hang here, the last one decides and the awning's own type no longer matters.
bool Awning::Accepts(const Fruit& lead) const {
  if (IsLocked) return false;
  return IsUsed() ? fruits.back()->Type == lead.Type : Type == FruitType::Joker || Type == lead.Type;
}

void Awning::AddFruit(const Ref<Fruit>& fruit, bool animatedMove) {
  fruits.Add(fruit);
  // Keeping the world position lets a dropped fruit fly from where it was let go.
  fruit->object->SetParent(_fruitParent, animatedMove ? Keep::World : Keep::Local);
  fruit->object->SetSiblingIndex(0);  // ropes end behind the fruit above
  Arrange(animatedMove);
}

void Awning::Arrange(bool animatedMove) {
  for (int i = 0; i < fruits.Count(); ++i) {
    Vector2 place = fruits[i]->PlaceAt(i, fruits.Count());
    if (animatedMove) fruits[i]->MoveToTargetPosition(place);
    else fruits[i]->object->anchoredPosition = place;
  }
}

List<Ref<Fruit>> Awning::GrabFruitsFrom(const Ref<Fruit>& fruit) {
  auto first = std::find(fruits.begin(), fruits.end(), fruit);
  List<Ref<Fruit>> group(first, fruits.end());
  // Cut off before Arrange, so that those left spread out by their new count. The group keeps its
  // order, with the given fruit first.
  fruits.erase(first, fruits.end());
  Arrange(true);
  return group;
}

void Awning::Clear() {
  for (auto& fruit : fruits) Destroy(fruit->object);
  fruits.clear();
}

void Awning::OnEnabled() { Core::Managers::AxonEvents::RewardedAdOpportunity(); }

void Awning::OnRewardedClick() {
  if (!IsLocked) return;
  AdsManager::Instance()->WatchRewarded(
      [self = Ref<Awning>(this)] {
        if (self) self->Unlock();
      },
      {}, Core::RwType::ChallengeLevels);
}

void Awning::Unlock() {
  IsLocked = false;
  _lockImage->SetActive(false);
}
