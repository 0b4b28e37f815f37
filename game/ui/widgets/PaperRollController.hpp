#pragma once
#include "engine/animation/Skeleton.hpp"

namespace Core::UI {

// The paper behind a popup: it unrolls to the height that the popup needs.
class PaperRollController : public Component {
 public:
  static constexpr float MAX_HEIGHT = 1322, MIN_HEIGHT = 222;

  float Duration = 0;  // of the latest change, seconds

  void Open() { RefreshHeight(); }
  void Close() { SetHeight(0.0f); }
  void RefreshHeight();
  void SetHeight(float targetHeight);
  void SetHeight(int enabledButtonCount);

  void OnDisabled() override;
  void OnDestroyed() override { _handle.Stop(); }

 private:
  void SetHeightInstant();
  void SetHeightFinal();
  Routine Roll(float targetHeight);

  float _minHeight = MIN_HEIGHT, _buttonHeight = 158, _defaultHeight = MAX_HEIGHT;
  Ref<SceneObject> _rectTransform;
  Ref<Skeleton> _paperRollHead, _paperRollEnd;
  List<Ref<SceneObject>> _buttonObjects;
  bool _refreshHeightByLayout = true, _isRollAnimationActive = true;

  float _targetHeight = 0;
  Handle _handle;
  bool _isInitialized = false;

  COMPONENT(PaperRollController, Component)
};

}  // namespace Core::UI
