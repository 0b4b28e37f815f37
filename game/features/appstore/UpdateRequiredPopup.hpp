#pragma once
#include "engine/animation/Animator.hpp"
#include "engine/ui/Widgets.hpp"

namespace PellucorGames::HestrumModule {

// Tells that this version is too old. A forced one has no way out but the store.
class UpdateRequiredPopup : public Component {
 public:
  static inline Event<> Closed;  // it begins to close

  virtual void OnUpdateClick();
  virtual void OnSkipVersionButton();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine CloseRoutine();
  void OnSystemBackButtonClicked();

  Ref<Animator> animator;
  Ref<Button> updateButton, skipVersionButton, updateSoftButton;
  List<Ref<engine::SceneObject>> forcedParts, softParts;  // pictures and words of each form
  bool _forceUpdate = false, isClosing = false;

  COMPONENT(UpdateRequiredPopup, Component)
};

}  // namespace PellucorGames::HestrumModule
