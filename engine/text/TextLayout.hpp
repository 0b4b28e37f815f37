#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Alignment.hpp"
#include "engine/text/Font.hpp"

namespace engine {

// All that decides how a text is laid out. Equal settings give an equal layout.
struct TextSettings {
  std::string_view text;
  Ref<Font> font;
  float size = 36;
  float smallest = 0, largest = 0, step = 1;  // automatic size if there is a largest one
  Vector2 room;                               // of the rect
  bool wraps = true, cuts = false;
  bool cutsAcross = false;     // also what a line without wrapping has too much
  bool countsTags = false;     // in indexes
  bool isRightToLeft = false;  // the first character stands at the right end
  float lineSpacing = 1;
  Alignment alignment = Alignment::UpperLeft;
  bool operator==(const TextSettings&) const = default;
};

struct PlacedGlyph {
  int face;
  uint32_t glyph;
  Vector2 place;  // of the pen, from the rect's lower left corner
  int style;      // index into styles
};

struct TextLine {
  int first = 0, count = 0;  // code points
  float width = 0, baseline = 0;
};

struct TextStyle {
  bool isBold = false, hasColor = false;
  Color color;
  int link = -1;
  Color Over(Color tint) const { return hasColor ? color.WithAlpha(color.a * tint.a) : tint; }
  bool operator==(const TextStyle&) const = default;
};

struct LinkArea {
  Rect place;
  int link, style;
  float baseline;
};

struct TextLayout {
  float size = 0;        // that was chosen
  Vector2 extent;        // width of the longest line, height of all
  float fullHeight = 0;  // with the lines that were cut
  std::vector<PlacedGlyph> glyphs;
  List<TextLine> lines;
  List<TextStyle> styles;
  List<std::string> links;
  std::vector<LinkArea> linkAreas;

  // The link under a place of the rect, or empty.
  std::string LinkAt(Vector2 place) const;
};

TextLayout LayOut(const TextSettings& settings);

}  // namespace engine
