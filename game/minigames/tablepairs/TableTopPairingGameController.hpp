#pragma once
#include "engine/sound/SoundSource.hpp"
#include "game/levels/framework/toolkit/ThreeDimWorldControllerBase.hpp"
#include "game/minigames/tablepairs/TableTopPairingTargetController.hpp"

enum class LidState { Closed = 0, InMotion = 1, Closing = 2 };

// Things lie about on a table, each of them twice. Two that are alike go into the box together.
class TableTopPairingGameController : public ThreeDimWorldControllerBase {
 public:
  // Whether the player has brought it.
  bool OnItemPlaced(Ref<SceneObject> placedItem, bool isRightItem);
  void AcceptSelection(Ref<SceneObject> rightItem, Ref<SceneObject> leftItem);
  void RejectSelection(Ref<SceneObject> rightItem, Ref<SceneObject> leftItem);
  void RejectItem(Ref<SceneObject> item, float sideways);
  void RejectItem(Ref<SceneObject> item, bool isRightItem);
  void OpenLids();
  void PlayClip(Ref<SoundClip> clip, bool isOnShot);

  void OnStarted() override;
  void OnDisabled() override { DropItem(); }
  void OnFrame() override;
  void OnFingerDown(Vector2 position) override;
  void OnFingerUp() override;
  void OnFingerDrag(Vector2 position) override;
  void OnFingerTap(Vector2) override {}

 private:
  void AddItem(int kind, int order);
  void PickItem();
  void DropItem();
  // The one that is like it, if it was laid on that.
  Ref<SceneObject> TwinUnder(const SceneObject& item) const;
  Routine Accept(Ref<SceneObject> rightItem, Ref<SceneObject> leftItem);
  void RattleLids();
  void PlaceLids(float offset);

  List<Ref<SceneObject>> TableTopObjects;  // templates
  Ref<SceneObject> Target, LeftLid, RightLid, LiftPositionIndicator;
  Ref<SoundSource> AudioPlayer;
  Ref<SoundClip> OpeningClip, PickClip, AcceptClip, RejectClip, DoorOpeningClip, DoorClosingClip;
  OrderedMap<std::string, Ref<SceneObject>> tableTopObjectInstances;
  Ref<SceneObject> pickedObject, droppedObject;
  double dropTime = 0;
  float elevationCoefficient = 0.2f;  // how much nearer to the camera a lifted thing is than the table
  Ref<Camera> cameraComponent;
  Ref<TableTopPairingTargetController> TargetController;
  Vector3 rejectImpulseVector;
  int numberOfRemainingItems = 0;
  LidState currentLidState = LidState::Closed;
  Vector3 LeftLidInitPosition, RightLidInitPosition;
  float LidOpeningDuration = 1, distance = 4.5f;
  float t = 0;  // since the lids began to open

  COMPONENT(TableTopPairingGameController, ThreeDimWorldControllerBase)
};
