/*
 * Holds up to two things above the box and has them compared. OnItemEntered or TakePair fills the
 * slots, HoldItem starts a routine that moves the thing to its place, and the routine of the
 * second one reports the result to GameController. Once both slots are full the two pass into
 * judged, so the slots are free while the comparison is still under way.
 */
#include "game/minigames/tablepairs/TableTopPairingTargetController.hpp"

#include "engine/core/Needed.hpp"
#include "engine/data/Format.hpp"
#include "engine/time/Time.hpp"
#include "game/levels/framework/Tags.hpp"
#include "game/minigames/tablepairs/TableTopPairingGameController.hpp"

FIELDS(TableTopPairingTargetController, (ItemCheckPositionIndicator, Needed()), holdProcessDuration)

void TableTopPairingTargetController::OnCreated() {
  object->Get<Collider3D>()->entered.Add(this, &TableTopPairingTargetController::OnItemEntered);
}

std::string TableTopPairingTargetController::GetItemName(int itemIndex, int itemCountOrder) {
  return Format("item_{0}_{1}", itemIndex, itemCountOrder);
}

// The last character is dropped, so "item_2_0" and "item_2_1" both become "item_2_". The order
// must therefore be a single digit. Two empty names count as alike.
bool TableTopPairingTargetController::IsInPair(const std::string& first, const std::string& second) {
  auto kind = [](const std::string& name) { return name.substr(0, name.empty() ? 0 : name.size() - 1); };
  return kind(first) == kind(second);
}

// An emptied slot also ends the running Hold at its next frame.
void TableTopPairingTargetController::NullifyItemIfExists(const Ref<SceneObject>& item) {
  if (item == rightItem) rightItem = nullptr;
  else if (item == leftItem) leftItem = nullptr;
}

void TableTopPairingTargetController::OnItemEntered(Ref<Collider3D> other) {
  auto item = other->object;
  if (item->tag != Core::Tag::Target || IsBeingJudged(item) || IsItemSelectedBefore(item)) return;
  bool isRightItem = item->WorldPosition().x > object->WorldPosition().x;
  if (!GameController->OnItemPlaced(item, isRightItem)) return;
  // The other slot, if this one is taken.
  bool takesRight = isRightItem ? !rightItem : static_cast<bool>(leftItem);
  (takesRight ? rightItem : leftItem) = item;
  HoldItem(takesRight);
}

void TableTopPairingTargetController::TakePair(const Ref<SceneObject>& right, const Ref<SceneObject>& left) {
  if (rightItem || leftItem || IsBeingJudged(right)) return;
  left->SetLocalAngles(right->LocalAngles());
  rightItem = right;
  // Must come before leftItem is set. With both slots full this call would empty them, and the
  // next would find no item.
  HoldItem(true);
  leftItem = left;
  HoldItem(false);
}

void TableTopPairingTargetController::HoldItem(bool isRightItem) {
  // Copied first, since a full box empties both slots below.
  auto item = isRightItem ? rightItem : leftItem;
  Ref<SceneObject> right, left;
  if (rightItem && leftItem) {
    right = std::exchange(rightItem, nullptr), left = std::exchange(leftItem, nullptr);
    judged.Add(right), judged.Add(left);
  }
  auto body = item->Get<Body3D>();
  body->FreezePosition(true), body->freezeRotation = true;
  Routines::Start(Hold(item, isRightItem, right, left), object, Bind::Life);
}

Routine TableTopPairingTargetController::Hold(Ref<SceneObject> item, bool isRightItem, Ref<SceneObject> right,
                                              Ref<SceneObject> left) {
  Vector3 from = item->WorldPosition(), side{isRightItem ? 1.0f : -1.0f, 0};
  Vector3 to = ItemCheckPositionIndicator->WorldPosition() + side;
  bool isLast = right && left;
  for (float time = 0; time < holdProcessDuration; time += Time::dt) {
    // The player may have taken it out again.
    if (!IsItemSelectedBefore(item) && !IsBeingJudged(item)) co_return;
    item->SetWorldPosition(Lerp(from, to, time / holdProcessDuration));
    co_await NextFrame{};
  }
  // The last step of the loop falls short of the target.
  item->SetWorldPosition(to);
  if (!isLast) co_return;
  bool isPair = IsInPair(right->name, left->name);
  // A mismatch can be placed again. A match stays in judged, so OnItemEntered ignores it.
  if (!isPair) judged.Remove(right), judged.Remove(left);
  isPair ? GameController->AcceptSelection(right, left) : GameController->RejectSelection(right, left);
}
