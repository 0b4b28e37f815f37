/*
 * Finds font files on the machine, chooses which one draws a character and keeps pictures of the
 * drawn glyphs on texture pages. OnValidate must run first, as it fills the list of faces that the
 * indices from FaceFor point into. Glyph takes such an index with a glyph number and a size, and
 * draws only what it does not yet hold. The opened faces are shared by all fonts, while pages and
 * glyphs belong to one.
 */
#include "engine/text/Font.hpp"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ft.h>
#include <hb.h>

#include <cmath>
#include <filesystem>
#include <map>

#include "engine/assets/Assets.hpp"
#include "engine/core/Log.hpp"

namespace engine {

FIELDS(Font, files, bold)

namespace {

// The margin leaves room for gaps and rounding: a glyph 1008 high takes a row of 1016, which
// begins at 1 and still fits into 1024.
constexpr int PageSize = 1024, LargestGlyph = PageSize - 16;
constexpr int MostPages = 8;  // then the glyphs of what is shown are drawn anew, and those of long ago are gone

FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made)) throw Fault("the font library does not start");
    return made;
  }();
  return library;
}

// Where every font file of the machine lies, by its name.
const std::map<std::string, std::string>& Installed() {
  static const std::map<std::string, std::string> fonts = [] {
    std::map<std::string, std::string> found;
    namespace fs = std::filesystem;
    // A folder that cannot be opened only sets this and is passed over. Of two files with the same
    // name the first found stays, in the order of the folders below.
    std::error_code fault;
    auto home = std::getenv("HOME");
    for (auto& folder : {std::string("/usr/share/fonts"), std::string("/usr/local/share/fonts"),
                         std::string(home ? home : "") + "/.fonts"})
      for (fs::recursive_directory_iterator entry(folder, fault), end; !fault && entry != end; entry.increment(fault))
        if (entry->is_regular_file(fault)) found.emplace(entry->path().filename().string(), entry->path().string());
    return found;
  }();
  return fonts;
}

// "File.ttc:2" is the third font of a collection. None if it is not installed.
FontFace* FaceNamed(const std::string& name) {
  // These are kept until the program ends, since fonts hold bare pointers to them.
  static auto& faces = *new std::map<std::string, std::unique_ptr<FontFace>>;
  auto& face = faces[name];
  if (face) return face.get();
  auto colon = name.find(':');
  auto file = Installed().find(name.substr(0, colon));
  if (file == Installed().end()) {
    LogOf("Font").Warn("the font file \"" + name.substr(0, colon) + "\" is not installed");
    return nullptr;
  }
  face = std::make_unique<FontFace>(file->second, colon == std::string::npos ? 0 : std::atoi(name.c_str() + colon + 1));
  return face.get();
}

const bool listedKind = Assets::AddKind<Font>({".font"}, [](const std::string& file, const std::string& path) {
  auto font = Assets::ReadRecord<Font>(file);
  font->name = path.substr(path.rfind('/') + 1);
  return Ref<Thing>(font);
});

}  // namespace

FontFace::FontFace(const std::string& file, int number) {
  if (FT_New_Face(Library(), file.c_str(), number, &face)) throw Fault("\"" + file + "\" is no font");
  FT_Set_Pixel_Sizes(face, 0, 64);
  unitsPerEm = static_cast<float>(face->units_per_EM);
  ascent = static_cast<float>(face->ascender) / unitsPerEm;
  descent = static_cast<float>(-face->descender) / unitsPerEm;
  // Unhinted, so that places grow evenly with the size.
  hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
  hb_face_t* shapes = hb_face_create(blob, static_cast<unsigned>(number));
  shaper = hb_font_create(shapes);
  // Shaping thus answers in the font's own units, to be multiplied by size / UnitsPerEm.
  hb_font_set_scale(shaper, face->units_per_EM, face->units_per_EM);
  hb_face_destroy(shapes);
  hb_blob_destroy(blob);
}

bool FontFace::Has(char32_t character) const { return FT_Get_Char_Index(face, character) != 0; }

void Font::OnValidate() {
  // faceOf holds indices into faces, so the two are emptied together.
  faces.clear(), faceOf.clear();
  for (auto& file : files)
    if (auto face = FaceNamed(file)) faces.push_back(face);
  plainCount = faces.size();
  for (auto& file : bold)
    if (auto face = FaceNamed(file)) faces.push_back(face);
  if (plainCount == 0) throw Fault("none of the font's files is installed: install the packages that ./test names");
}

bool Font::Has(char32_t character, bool withFallbacks) const {
  for (size_t i = 0; i < (withFallbacks ? plainCount : 1); ++i)
    if (faces[i]->Has(character)) return true;
  return false;
}

int Font::FaceFor(char32_t character, bool isBold) const {
  // The top bit marks bold; characters end at 0x10FFFF, so the two cannot meet.
  auto [known, isNew] = faceOf.try_emplace(character | (isBold ? 0x80000000 : 0), 0);
  if (!isNew) return known->second;
  auto search = [&](size_t from, size_t to) {
    for (size_t i = from; i < to; ++i)
      if (faces[i]->Has(character)) return static_cast<int>(i);
    return -1;
  };
  int found = isBold ? search(plainCount, faces.size()) : -1;
  if (found < 0) found = search(0, plainCount);
  return known->second = std::max(found, 0);
}

const GlyphImage& Font::Glyph(int face, uint32_t glyph, int pixels) {
  // This comes before the lookup. When it happens, references returned earlier are dead, so
  // callers must not keep one across calls.
  if (pageCount > MostPages) glyphs.clear(), rows.clear(), page = nullptr, pageCount = 0;
  uint64_t key = static_cast<uint64_t>(pixels) << 40 | static_cast<uint64_t>(face) << 32 | glyph;
  auto [place, isNew] = glyphs.try_emplace(key);
  // A glyph without a picture is remembered too, and so is not tried again.
  if (isNew) place->second = DrawGlyph(face, glyph, pixels);
  return place->second;
}

std::pair<int, int> Font::FindRoom(int width, int height) {
  constexpr int Gap = 1, Step = 8;
  // Rounding up to steps of 8 lets similar heights share a row: 20 gives 20 + 1 + 7 = 28, cut to
  // 24.
  int rowHeight = (height + Gap + Step - 1) / Step * Step;
  auto row = rows.find(rowHeight);
  if (row == rows.end() || row->second.x + width + Gap > PageSize) {
    if (!page || freeFrom + rowHeight > PageSize) {
      if (page) page->Complete();
      page = New<Texture>(PageSize, PageSize);
      // White all over, so that edges do not darken when they are smoothed.
      std::fill(page->pixels.begin(), page->pixels.end(), Pixel{255, 255, 255, 0});
      rows.clear();
      freeFrom = Gap;
      ++pageCount;
    }
    // A full row gives way to a new one of its height, above all others.
    row = rows.insert_or_assign(rowHeight, Row{Gap, freeFrom}).first;
    freeFrom += rowHeight;
  }
  int left = row->second.x;
  row->second.x += width + Gap;
  return {left, row->second.y};
}

GlyphImage Font::DrawGlyph(int face, uint32_t glyph, int pixels) {
  auto pointer = Face(face).Pointer();
  // The face is shared by fonts and sizes, so its size is set anew before each glyph.
  FT_Set_Pixel_Sizes(pointer, 0, static_cast<unsigned>(pixels));
  if (FT_Load_Glyph(pointer, glyph, FT_LOAD_NO_HINTING) || FT_Render_Glyph(pointer->glyph, FT_RENDER_MODE_NORMAL))
    return {};
  auto& bitmap = pointer->glyph->bitmap;
  int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
  if (width == 0 || height == 0 || width > LargestGlyph || height > LargestGlyph) return {};

  auto [left, bottom] = FindRoom(width, height);
  // The bitmap, whose rows come from the top, is turned over: its row 0 goes to bottom + height -
  // 1. Only the opacity is written, the colour stays white.
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      page->pixels[static_cast<size_t>(left + x + (bottom + height - 1 - y) * PageSize)].a =
          bitmap.buffer[y * bitmap.pitch + x];
  page->Apply(bottom, bottom + height);

  GlyphImage image;
  image.texture = page;
  image.uv = {static_cast<float>(left) / PageSize, static_cast<float>(bottom) / PageSize,
              static_cast<float>(width) / PageSize, static_cast<float>(height) / PageSize};
  // bitmap_top counts from the baseline up to the upper edge: with 10 and a height of 13 the lower
  // edge lies at -3.
  image.offset = {static_cast<float>(pointer->glyph->bitmap_left),
                  static_cast<float>(pointer->glyph->bitmap_top - height)};
  image.size = {static_cast<float>(width), static_cast<float>(height)};
  return image;
}

Ref<Font> Font::Default() {
  static Ref<Font> font = [] {
    auto made = Assets::Load<Font>("Shared/Fonts/Default");
    if (made) return made;
    made = New<Font>();
    made->files = {"DejaVuSans.ttf"};
    // This font was not read from a file, so its faces are filled by hand here.
    made->OnValidate();
    return made;
  }();
  return font;
}

}  // namespace engine
