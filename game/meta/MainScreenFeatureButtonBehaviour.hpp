#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/config/FeatureType.hpp"

namespace Core::UI {

// The button of a side feature. Until that opens it shows at which level it will.
class MainScreenFeatureButtonBehaviour : public Component {
 public:
  Event<> OnButtonClick;
  bool IsLevelLocked = false;

  void SetStatus();
  void SetLocalizedTexts();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnClick();
  void OnStatusChanged(FeatureType type);

  Ref<SceneObject> _activeCtrl, _disabledCtrl;
  Ref<TextGraphic> _disabledText;
  Ref<Button> _button;
  FeatureType _type = FeatureType::None;
  int _unlockLevel = 0;

  COMPONENT(MainScreenFeatureButtonBehaviour, Component)
};

}  // namespace Core::UI
