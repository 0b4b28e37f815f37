/*
 * Moves, leans, fills and draws one glass. A pour first books the units in both glasses, then
 * leans the source over the target, then works out levels, pose and stream in each frame from what
 * is still on its way, and at last calls back. Poses start from the point that Init reads, so the
 * glass must stand in its place before Init. MoveTo ends the glass's former tweens, so two moves
 * do not pull at it together.
 */
#include "game/minigames/watersort/Holder.hpp"

#include "engine/animation/Transition.hpp"
#include "engine/animation/Tween.hpp"
#include "engine/core/Needed.hpp"
#include "engine/time/Time.hpp"
#include "game/minigames/worlds/Feel.hpp"

FIELDS(Holder, (place, Needed()), _maxValue, _popClip, _putClip, _completeClip, (_content, Needed()),
       _leftSideDeliverPoint, _rightSideDeliverPoint, (_liquidLine, Needed()), (_audio, Needed()),
       (_rewardIcon, Needed()), (_cork, Needed()), (_successParticle, Needed()), (_strawAndUmbrella, Needed()),
       _groupColors, _fullLean)

namespace {

constexpr float UnitHeight = 92, Foot = 38;  // in the glass's picture
constexpr float RaisedBy = 48, PourHeight = 485, RaiseTime = 0.15f;

// Turns a point around the origin: (1, 0) by 90 degrees becomes (0, 1).
Vector2 Turned(Vector2 point, float degrees) {
  float sine = std::sin(degrees * DegreesToRadians), cosine = std::cos(degrees * DegreesToRadians);
  return {point.x * cosine - point.y * sine, point.x * sine + point.y * cosine};
}

}  // namespace

void Holder::Init(const List<LiquidData>& layers) {
  _liquids = layers;
  OriginalPoint = object->LocalPosition();
  // The place becomes a neighbour of the glass, so it neither moves nor leans with it. Whoever
  // destroys the glass must destroy the place too.
  place->object->SetParent(object->Parent());
  place->object->SetSiblingIndex(0);
  _rewardIcon->SetActive(IsLocked());
  ShowLiquids();
}

int Holder::CurrentTotal() const {
  int total = 0;
  for (auto& layer : _liquids) total += layer.value;
  return total;
}

Color Holder::ColorOf(int groupId) const {
  return groupId >= 0 && groupId < _groupColors.Count() ? _groupColors[groupId] : Color();
}

void Holder::Take(int groupId, int amount) {
  // Equal colours join, so a glass with two units on top that takes one more of that colour has a
  // layer of three, which IsFullAndSuccess and the win test count on.
  if (IsEmpty() || _liquids.back().groupId != groupId) _liquids.push_back({groupId, 0});
  _liquids.back().value += amount;
}

// The source adds what is on its way and the target takes it off. If 2 of 3 units are poured into
// an empty glass, the source holds 1 and shows 1 + 2, the target holds 2 and shows 2 - 2.
void Holder::ShowLiquids(int groupId, float onTheWay) {
  auto& shown = _content->layers;
  shown.clear();
  for (auto& layer : _liquids) shown.push_back({ColorOf(layer.groupId), static_cast<float>(layer.value) * UnitHeight});
  if (onTheWay == 0) return;
  // The poured layer may be gone from the source already; an empty one stands in to carry the
  // units still seen.
  if (IsEmpty() || _liquids.back().groupId != groupId) shown.push_back({ColorOf(groupId), 0});
  shown.back().height += onTheWay * UnitHeight;
}

void Holder::MoveTo(Pose pose, float seconds) {
  Tweens::KillAll(object);
  Tweens::MoveLocal(object, pose.place, seconds);
  Tweens::Rotate(object, {0, 0, pose.angle}, seconds);
}

void Holder::StartPending() {
  IsPending = true;
  object->SetSiblingIndex(object->Parent()->ChildCount());
  MoveTo({OriginalPoint + Vector2{0, RaisedBy}, 0}, RaiseTime);
  Transitions::PlaySound(_popClip);
  Feel::Vibrate(Feel::UIVibrationType::Soft);
}

void Holder::ClearPending() {
  IsPending = false;
  MoveTo({OriginalPoint, 0}, RaiseTime);
  Transitions::PlaySound(_putClip);
}

void Holder::Return() {
  constexpr float WayHome = 0.3f;
  MoveTo({OriginalPoint, 0}, WayHome);
}

// Does not end a running pour, which would pose the glass again in the next frame; the caller
// stops that first.
void Holder::Rest() {
  IsPending = false;
  Tweens::KillAll(object);
  object->SetLocalPosition(OriginalPoint);
  object->SetLocalAngles({});
  _liquidLine->object->SetActive(false);
  _audio->Stop();
  ShowLiquids();
}

// The less there is in it, the farther it leans over.
Holder::Pose Holder::PourOnto(const Holder& target, bool isFromLeft) const {
  constexpr float EmptyLean = 82;
  // Measured by what is shown, not by what is held, so the lean changes smoothly during the pour.
  // Two of four units give 184 / 368, halfway between the two leans.
  float height = 0;
  for (auto& layer : _content->layers) height += layer.height;
  float lean = Lerp(EmptyLean, _fullLean, height / (UnitHeight * static_cast<float>(_maxValue)));
  float angle = isFromLeft ? -lean : lean;
  Vector2 lip = (isFromLeft ? _rightSideDeliverPoint : _leftSideDeliverPoint)->LocalPosition();
  // Taking off the turned lip puts the lip itself, not the glass's origin, above the target.
  return {target.OriginalPoint + Vector2{0, PourHeight} - Turned(lip, angle), angle};
}

// From the lip down to what the target holds.
void Holder::ShowStream(const Holder& target, bool isFromLeft, float share) {
  float surface = Foot;
  for (auto& layer : target._content->layers) surface += layer.height;
  auto& stream = _liquidLine->object;
  stream->SetWorldPosition((isFromLeft ? _rightSideDeliverPoint : _leftSideDeliverPoint)->WorldPosition());
  stream->SetWorldAngles({});
  // Over two units the surface is at 38 + 184 = 222, so the stream is 263 long once it has fallen
  // all the way.
  stream->SetHeight((PourHeight - surface) * std::min(1.0f, share));
  stream->SetActive(true);
}

Routine Holder::MoveAndTransferLiquid(Ref<Holder> target, std::function<void()> onLiquidTransferComplete) {
  constexpr float LeanTime = 0.35f, FlowTime = 0.2f, TimeForUnit = 0.12f, FallTime = 0.08f;
  // The glass must not be empty. Both values are copies, as the layer may be removed below.
  auto [groupId, value] = _liquids.back();
  // With 3 units on top and room for 2, it pours 2 and keeps 1.
  int amount = std::min(value, target->_maxValue - target->CurrentTotal());
  float units = static_cast<float>(amount);
  // It leans in from where it comes; from straight above or below, from the middle of the screen.
  float way = target->OriginalPoint.x - OriginalPoint.x;
  bool isFromLeft = way != 0 ? way > 0 : OriginalPoint.x > 0;
  IsPending = false;
  _liquids.back().value -= amount;
  if (_liquids.back().value == 0) _liquids.pop_back();
  target->Take(groupId, amount);
  ShowLiquids(groupId, units), target->ShowLiquids(groupId, -units);

  MoveTo(PourOnto(*target, isFromLeft), LeanTime);
  co_await Seconds{LeanTime};
  _liquidLine->color = ColorOf(groupId);
  _audio->Play();
  // Two units take 0.2 + 0.24 = 0.44 seconds; after half of that, one unit is still on its way.
  float length = FlowTime + TimeForUnit * units;
  for (float t = 0; t < length; t += Time::dt) {
    float rest = units * (1 - t / length);
    ShowLiquids(groupId, rest), target->ShowLiquids(groupId, -rest);
    // The lean follows the falling level, so the pose is worked out anew each frame. This place is
    // the pose's and hides the member of that name.
    auto [place, angle] = PourOnto(*target, isFromLeft);
    object->SetLocalPosition(place);
    object->SetLocalAngles({0, 0, angle});
    ShowStream(*target, isFromLeft, t / FallTime);
    co_await NextFrame{};
  }
  _audio->Stop();
  _liquidLine->object->SetActive(false);
  // The last frame may stop short of the end; this shows the exact units.
  ShowLiquids(), target->ShowLiquids();
  Return();
  onLiquidTransferComplete();
}

void Holder::MoveHolderForSuccess(Vector2 point) {
  constexpr float WayToTheFront = 0.5f;
  object->SetSiblingIndex(object->Parent()->ChildCount());
  MoveTo({point, 0}, WayToTheFront);
}

void Holder::AfterRewardedAdWatched() {
  _rewardGiven = true;
  _rewardIcon->SetActive(false);
}

void Holder::PlaySuccess() {
  constexpr float Above = 90, FallTime = 0.3f;
  Vector2 place = _cork->LocalPosition();
  _cork->SetActive(true);
  _cork->SetLocalPosition(place + Vector2{0, Above});
  Tweens::MoveLocal(_cork, place, FallTime)->SetEase(Ease::InQuad);
  _successParticle->Play();
  Transitions::PlaySound(_completeClip);
  Feel::Vibrate(Feel::UIVibrationType::Medium);
}

void Holder::EnableWinningItems() {
  _strawAndUmbrella->SetActive(true);
  _successParticle->Play();
}
