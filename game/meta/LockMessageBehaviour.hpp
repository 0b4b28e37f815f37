#pragma once
#include "engine/text/Text.hpp"

namespace Core::UI {

// A bubble that comes up for a moment and says why a tab is locked.
class LockMessageBehaviour : public Component {
 public:
  void SetMessage(const std::string& text);
  // The callback comes when the message begins to close, also because a new one takes its place.
  void Open(std::function<void()> onMessageClose);

  void OnDisabled() override;

 private:
  void BeginToClose();
  void SetHeight(float lerp);
  Routine Show();

  std::function<void()> OnMessageClose;
  Ref<TextGraphic> _messageText;
  Ref<SceneObject> _root;
  float _startingHeight = 0, _endHeight = 0;
  float _openDuration = 0.2f, _stayDuration = 2;  // seconds
  Handle _handle;

  COMPONENT(LockMessageBehaviour, Component)
};

}  // namespace Core::UI
