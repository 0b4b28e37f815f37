#pragma once
#include "engine/text/Text.hpp"
#include "engine/touch/PointerTarget.hpp"

namespace engine {

// A text that the player types. Tapped, it has the keyboard until something else is.
class InputField : public Component, public PointerTarget {
 public:
  std::string text;
  Ref<TextGraphic> label;        // shows it
  Ref<SceneObject> placeholder;  // seen while it is empty
  bool digitsOnly = false;
  int longest = 0;  // characters; 0: any number
  Event<std::string> changed, submitted;

  // Whatever is typed next replaces the text.
  void Activate();
  void Deactivate();
  bool IsActive() const { return active.Get() == this; }

  // What the keyboard does.
  void Type(const std::string& typed);
  void Compose(std::string text) { composed = std::move(text); }  // not yet decided by the player
  void Erase();
  void Submit();
  // The one that has the keyboard, or none.
  static Ref<InputField> Active() { return active && !active->IsAsleep() ? active : nullptr; }

  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnPointerDown(PointerEvent&) override {}
  void OnPointerClick(PointerEvent&) override { Activate(); }

 private:
  void OnFingerDown(Ref<Finger> finger);
  void Change(std::string next);

  static inline Ref<InputField> active;

  std::string composed;
  bool isAllSelected = false;

  COMPONENT(InputField, Component)
};

}  // namespace engine
