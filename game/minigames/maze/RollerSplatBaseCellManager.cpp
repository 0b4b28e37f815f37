#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/toolkit/SingleTouchController.hpp"
#include "game/levels/framework/toolkit/SwipeListener.hpp"
#include "game/minigames/maze/RollerSplatGameController.hpp"

// The level around a maze: turns swipes into directions. A SwipeGesture beside it calls OnFingerSwipe.
class RollerSplatBaseCellManager : public BaseCellManager {
 public:
  void OnFingerSwipe(Ref<Finger> finger) {
    if (ScreenLocationUtility::IsCovered(*object, finger->startPosition)) return;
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
  void OnStarted() override {
    BaseCellManager::OnStarted();
    if (firstSfxSource) firstSfxSource->Play();
  }

 private:
  Ref<SoundSource> firstSfxSource;
  Ref<SceneObject> threeDimWorldTemplate, worldInstance;
  Ref<ThreeDimWorldControllerBase> worldController;

  COMPONENT(RollerSplatBaseCellManager, BaseCellManager)
};
FIELDS(RollerSplatBaseCellManager, firstSfxSource, threeDimWorldTemplate, OnFingerSwipe)
