#pragma once
#include "engine/physics3d/Collider3D.hpp"

class TableTopPairingGameController;

// The box with a left and a right slot. Two things in it are compared.
class TableTopPairingTargetController : public Component {
 public:
  Ref<TableTopPairingGameController> GameController;

  bool IsItemSelectedBefore(const Ref<SceneObject>& item) const { return item == leftItem || item == rightItem; }
  // Two that are being compared belong to nobody.
  bool IsBeingJudged(const Ref<SceneObject>& item) const { return judged.Contains(item); }
  // Two that the player has laid on each other, unless something is in the box already.
  void TakePair(const Ref<SceneObject>& right, const Ref<SceneObject>& left);
  void NullifyItemIfExists(const Ref<SceneObject>& item);
  static bool IsInPair(const std::string& firstItemName, const std::string& secondItemName);
  static std::string GetItemName(int itemIndex, int itemCountOrder);

  void OnCreated() override;

 private:
  void OnItemEntered(Ref<Collider3D> other);
  void HoldItem(bool isRightItem);
  Routine Hold(Ref<SceneObject> item, bool isRightItem, Ref<SceneObject> right, Ref<SceneObject> left);

  Ref<SceneObject> ItemCheckPositionIndicator;  // where what is held hovers
  Ref<SceneObject> leftItem, rightItem;
  List<Ref<SceneObject>> judged;
  float holdProcessDuration = 0.5f;

  COMPONENT(TableTopPairingTargetController, Component)
};
