/*
 * Has the mirror controller set up the world when the level is created, and passes the world
 * controller's results on to the level's own success and failure. Enabling, starting and disabling
 * run the base class first, then touch the world or the sound.
 */
#include "game/levels/framework/toolkit/ThreeDimWorldBaseCellManager.hpp"

#include "engine/core/Needed.hpp"

FIELDS(ThreeDimWorldBaseCellManager, firstSfxSource, threeDimWorldObject, (worldMirror, Needed()), setWorldParentToCell)

// Its texts are arranged when it is enabled.
void ThreeDimWorldBaseCellManager::OnCreated() {
  mirrorController = worldMirror->Get<MirrorSelectAndDragController>();
  // Must come before worldInstance and worldController are read from the mirror controller.
  mirrorController->InitializeTheWorld(threeDimWorldObject, setWorldParentToCell);
  worldInstance = mirrorController->worldInstance;
  worldInstance->sleepsWith = object;
  worldController = mirrorController->worldController;
  // A world without a controller is still kept and shown, but no event of it ends the level.
  if (!worldController) return;
  worldController->OnSuccessDelegate.Add(this, &ThreeDimWorldBaseCellManager::OnSuccess);
  worldController->OnDecided.Add(this, &ThreeDimWorldBaseCellManager::AnnounceSuccess);
  worldController->OnFailureDelegate.Add(this, &ThreeDimWorldBaseCellManager::OnFailure);
}

void ThreeDimWorldBaseCellManager::OnEnabled() {
  BaseCellManager::OnEnabled();
  ShowWorld(true);
}

void ThreeDimWorldBaseCellManager::OnStarted() {
  BaseCellManager::OnStarted();
  if (firstSfxSource) firstSfxSource->Play();
}

void ThreeDimWorldBaseCellManager::OnDisabled() {
  BaseCellManager::OnDisabled();
  ShowWorld(false);
}

void ThreeDimWorldBaseCellManager::ShowWorld(bool on) {
  // A world under the cell needs no switching of its own, as it is inactive whenever its parent
  // is.
  if (!setWorldParentToCell && worldInstance) worldInstance->SetActive(on);
}
