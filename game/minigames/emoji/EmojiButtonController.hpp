#pragma once
#include "engine/sound/SoundClip.hpp"
#include "engine/ui/Widgets.hpp"

// One picture of an emoji level, with its frame and the line that starts at it.
class EmojiButtonController : public Component, public PointerTarget {
 public:
  std::function<void(const Ref<Finger>&)> OnPointerEnterEvent, OnPointerDownEvent;
  bool IsRightAligned = false;

  bool IsActive() const { return _isActive; }
  void SetActive(bool on);
  void SetIsInWarningState(bool on);
  void ResetLine();
  // To a place of the world. A final one hangs from the picture's side, another one from its middle.
  void SetLine(Vector2 endPoint, bool isFinal);
  void Fail(float duration);
  // Where lines between the two columns begin and end.
  Ref<SceneObject> LinePivot() const { return IsRightAligned ? leftPivot : rightPivot; }

  void OnCreated() override;
  void OnDisabled() override;
  void OnPointerEnter(PointerEvent& event) override;
  void OnPointerDown(PointerEvent& event) override;

 private:
  void ShowHighlight();
  void SetColor(Color color);
  void SetLineLength(float length);
  Routine Activate();
  Routine Deactivate();
  Routine ShowFail(float duration);

  float highlightActivationDuration = 0.2f, lineThickness = 12;
  Ref<Image> highlight, emojiIcon;
  Ref<SceneObject> leftPivot, rightPivot;
  Ref<SceneObject> lineObject;  // all of it is as long as the line
  List<Ref<Image>> lineObjectImages;
  Color activeColor{0, 1, 0}, failColor{1, 0, 0};
  Ref<SoundClip> activeSound;
  float t = 0;  // since the frame began to fill, and back
  Handle handle, failing;
  bool _isActive = false;

  COMPONENT(EmojiButtonController, Component)
};
