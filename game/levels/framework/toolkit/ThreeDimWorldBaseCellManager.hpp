#pragma once
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/MirrorSelectAndDragController.hpp"

// A level whose game runs in a world of its own, shown through a picture. How the world ends is how the level ends.
//   "ThreeDimWorldBaseCellManager": {"threeDimWorldObject": "Levels/182/World", "worldMirror": "picture"}
class ThreeDimWorldBaseCellManager : public BaseCellManager {
 public:
  virtual void OnSuccess(float delay) { EndWithSuccess(delay); }
  virtual void OnFailure(float delay) { EndWithFailure(delay); }

  void ResetGame() override { mirrorController->PutBackReflectionObjects(); }

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

 protected:
  Ref<SoundSource> firstSfxSource;
  Ref<SceneObject> threeDimWorldObject;  // the template
  Ref<SceneObject> worldMirror;
  bool setWorldParentToCell = true;  // off: it lies outside of the level, but is shown and hidden with it
  Ref<SceneObject> worldInstance;
  Ref<ThreeDimWorldControllerBase> worldController;
  Ref<MirrorSelectAndDragController> mirrorController;

 private:
  void ShowWorld(bool on);

  COMPONENT(ThreeDimWorldBaseCellManager, BaseCellManager)
};
