#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/SingleTouchController.hpp"
#include "game/levels/framework/toolkit/SwipeListener.hpp"
#include "game/minigames/maze/RollerSplatGameController.hpp"

// The level around a maze: turns swipes into directions.
class RollerSplatBaseCellManager : public BaseCellManager {
 public:
  void OnFingerSwipe(Ref<Finger> finger) {
    char direction = GetSwipeDirection(finger->Travel());
    if (direction != 'U' && worldController) worldController->OnFingerSwipe(direction);
  }
  static char GetSwipeDirection(Vector2 vector) { return SwipeListener::GetSwipeDirection(vector); }

  // The maze lies in the level, so that it comes and goes with it.
  void OnCreated() override {
    BaseCellManager::OnCreated();
    worldInstance = Copy(threeDimWorldTemplate, object);
    worldController = worldInstance->Get<ThreeDimWorldControllerBase>();
    worldController->OnSuccessDelegate.Add(this, &RollerSplatBaseCellManager::EndWithSuccess);
    worldController->OnFailureDelegate.Add(this, &RollerSplatBaseCellManager::EndWithFailure);
    worldInstance->SetActive(true);
    worldInstance->SetSiblingIndex(1);  // on the background, behind all else
  }
  void OnEnabled() override {
    BaseCellManager::OnEnabled();
    Touch::FingerUpdate.Add(this, &RollerSplatBaseCellManager::OnFingerMoved);
    Touch::FingerUp.Add(this, &RollerSplatBaseCellManager::OnFingerUp);
  }
  void OnStarted() override {
    BaseCellManager::OnStarted();
    if (firstSfxSource) firstSfxSource->Play();
  }
  void OnDisabled() override {
    BaseCellManager::OnDisabled();
    Touch::FingerUpdate.Remove(this, &RollerSplatBaseCellManager::OnFingerMoved);
    Touch::FingerUp.Remove(this, &RollerSplatBaseCellManager::OnFingerUp);
  }

 private:
  // The ball starts as soon as the direction is clear, not when the finger lifts.
  void OnFingerMoved(Ref<Finger> finger) {
    if (finger == swiped || finger->Travel().Length() < Touch::SwipeDistance) return;
    swiped = finger;
    if (!ScreenLocationUtility::IsCovered(*object, finger->startPosition)) OnFingerSwipe(finger);
  }
  void OnFingerUp(Ref<Finger> finger) {
    if (finger == swiped) swiped = nullptr;
  }

  Ref<SoundSource> firstSfxSource;
  Ref<SceneObject> threeDimWorldTemplate, worldInstance;
  Ref<ThreeDimWorldControllerBase> worldController;
  Ref<Finger> swiped;  // has had its direction

  COMPONENT(RollerSplatBaseCellManager, BaseCellManager)
};
FIELDS(RollerSplatBaseCellManager, firstSfxSource, threeDimWorldTemplate, OnFingerSwipe)
