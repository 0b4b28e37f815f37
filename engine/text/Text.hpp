#pragma once
#include <functional>

#include "engine/draw/Graphic.hpp"
#include "engine/draw/Material.hpp"
#include "engine/text/TextLayout.hpp"

namespace engine {

// What both kinds of text share: a layout that is made anew only when something it depends on has changed.
class TextGraphic : public Graphic {
 public:
  std::string text;
  Ref<Font> font;  // none: the default font
  Alignment alignment = Alignment::MiddleCentre;
  float lineSpacing = 1;
  bool rightToLeft = false;

  // Lays out in the call.
  const TextLayout& LayoutNow();
  // At the present width.
  float PreferredHeight();
  const List<TextLine>& Lines() { return LayoutNow().lines; }
  // The id of the link at a place of the screen, or empty.
  std::string LinkAt(Vector2 point);
  // Takes a text in display order, as tables have it. A right-to-left one is kept in reading order around its tags, so
  // that its lines break where a reader would.
  void SetText(std::string value);

  Vector2 PreferredSize() override;

 protected:
  virtual TextSettings Settings() const = 0;
  TextSettings CommonSettings() const;
  void Draw(const DrawState& state, Color tint) override;

 private:
  struct Laid {
    TextSettings settings;
    std::string text;  // that these settings look at
    TextLayout layout;
  };
  static const TextLayout& LayOutAnew(Laid& laid, TextSettings settings);

  Laid shown, unwrapped;

  COMPONENT(TextGraphic, Graphic)
};

// Whole font sizes.
class PlainText : public TextGraphic {
 public:
  int fontSize = 36;
  bool bestFit = false;
  int minSize = 10, maxSize = 40;
  bool wraps = true;  // off: overflows across
  bool cuts = false;  // off: overflows down

 protected:
  TextSettings Settings() const override;

  COMPONENT(PlainText, TextGraphic)
};

// Any font size.
class RichText : public TextGraphic {
 public:
  float fontSize = 36;
  bool autoSize = false;
  float minSize = 18, maxSize = 72;
  bool wraps = true, cuts = false;
  bool underlinesLinks = false;
  Ref<Material> sharedMaterial, material;  // the own one counts before the shared one

 protected:
  TextSettings Settings() const override;
  void Draw(const DrawState& state, Color tint) override;

 private:
  void UnderlineLinks(const DrawState& state, Color tint);

  COMPONENT(RichText, TextGraphic)
};

// Keeps the text on the same object in the player's language.
class LocalizedText : public Component {
 public:
  std::string key;
  void SetKey(std::string value);
  void OnValidate() override;
  void OnEnabled() override;
  void OnDisabled() override;

  // How the game finds a text; handed in once. Without one the key is shown.
  static inline std::function<std::string(const std::string& key)> lookUp;
  static inline Event<> languageChanged;

 private:
  void Show();
  std::string TextOfKey() const;

  COMPONENT(LocalizedText, Component)
};

}  // namespace engine
