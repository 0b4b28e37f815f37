#include "engine/scene/Component.hpp"

namespace Core::UI {

// Keeps what lies at the foot of a screen within the screen's width.
class GameFooterPanelController : public Component {
 public:
  void OnStarted() override {
    float width = _subPanel->Parent()->Size().x;
    if (width < _subPanel->Size().x) _subPanel->SetWidth(width);
  }

 private:
  Ref<SceneObject> _subPanel;

  COMPONENT(GameFooterPanelController, Component)
};
FIELDS(GameFooterPanelController, _subPanel)

}  // namespace Core::UI
