#pragma once
#include <optional>

#include "engine/text/Text.hpp"

// Keeps a text in display order laid out rightly in its field, whose own wrapping would put the words on wrong lines.
class RTLFixControls : public Component {
 public:
  const std::string& InputText() const { return inputText; }
  void SetInputText(std::string text);
  void FixTextForUI();

  void OnStarted() override;
  void OnFrame() override;

 private:
  // Whatever changes the layout.
  struct Snapshot {
    std::string text;
    int fontSize = 0, screenWidth = 0, screenHeight = 0;
    Vector2 size;
    bool isFieldOn = false;
    int64_t structure = 0;
    bool operator==(const Snapshot&) const = default;
  };
  Snapshot Look() const;
  Routine TakeOver();
  void FixLegacyField();

  std::string inputText;
  Ref<PlainText> legacyField;
  Ref<RichText> richField;
  std::optional<Snapshot> fixed;
  float elapsed = 0;
  bool isSetFromOutside = false;

  COMPONENT(RTLFixControls, Component)
};
