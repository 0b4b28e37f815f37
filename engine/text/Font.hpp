#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/List.hpp"
#include "engine/core/Table.hpp"
#include "engine/draw/Texture.hpp"

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

// One font file. Sizes are in pixels.
class FontFace {
 public:
  FontFace(const std::string& file, int number);

  bool Has(char32_t character) const;
  hb_font_t* ForShaping() const { return shaper; }
  float UnitsPerEm() const { return unitsPerEm; }
  // Above and below the baseline, as shares of the size.
  float Ascent() const { return ascent; }
  float Descent() const { return descent; }
  FT_FaceRec_* Pointer() const { return face; }

 private:
  FT_FaceRec_* face = nullptr;
  hb_font_t* shaper = nullptr;
  float unitsPerEm = 1000, ascent = 1, descent = 0.25f;
};

// Where a glyph's picture lies: drawn at the pen's place plus the offset.
struct GlyphImage {
  Ref<Texture> texture;
  Rect uv;
  Vector2 offset, size;  // pixels, to the lower left corner
};

// A row of files: the first that has a character draws it. Read from "<name>.font":
//   { "files": ["DejaVuSans.ttf", "NotoSansThai-Regular.ttf", "NotoSansCJK-Regular.ttc:2"], "bold":
//   ["DejaVuSans-Bold.ttf"] }
class Font : public Shared {
 public:
  List<std::string> files, bold;
  std::string name;

  void OnValidate() override;
  bool Has(char32_t character, bool withFallbacks = true) const;
  // The index of the face for a character; bold ones stand behind the others. 0 if none has it.
  int FaceFor(char32_t character, bool isBold) const;
  FontFace& Face(int index) const { return *faces[static_cast<size_t>(index)]; }
  const GlyphImage& Glyph(int face, uint32_t glyph, int pixels);

  // For texts that name no font.
  static Ref<Font> Default();

 private:
  // Glyphs of every size lie on common pages, so that texts are drawn together. Each row holds glyphs of about one
  // height.
  struct Row {
    int x, y;
  };
  // The lower left corner of a free place on the last page.
  std::pair<int, int> FindRoom(int width, int height);
  GlyphImage DrawGlyph(int face, uint32_t glyph, int pixels);

  std::vector<FontFace*> faces;  // shared by all fonts
  size_t plainCount = 0;
  std::unordered_map<uint64_t, GlyphImage> glyphs;
  Ref<Texture> page;
  int pageCount = 0;
  std::unordered_map<int, Row> rows;  // by height
  int freeFrom = 0;                   // above all rows
  mutable std::unordered_map<char32_t, int> faceOf;

  COMPONENT(Font, Shared)
};

}  // namespace engine
