/*
 * Turns a tagged string into glyphs, lines and link areas placed in a rect. LayOut reads the tags,
 * has HarfBuzz shape each line into clusters, lets ICU mark where lines may end, picks a size,
 * fills rows and places them. Widths remain shares of the font size until placing, so the text is
 * shaped once however many sizes are tried. MarkBreaks has to run before rows are made, since they
 * depend on its flags. The shaping buffer and the break iterator are kept from call to call, so
 * layouts must run one after another.
 */
#include "engine/text/TextLayout.hpp"

#include <hb.h>
#include <unicode/brkiter.h>
#include <unicode/uscript.h>

#include <cmath>
#include <map>
#include <memory>
#include <span>

#include "engine/data/Format.hpp"
#include "engine/text/RtlText.hpp"

namespace engine {
namespace {

constexpr float Slack = 0.01f;  // a rect made as large as its text must hold it

// The index is the code point's position in the source, which can run ahead of its place in the
// list because tags and carriage returns are taken out.
struct Character {
  char32_t code;
  int style;
  int index;
};

// A text without its tags, and what they said. Its lines stand in display order.
struct Marked {
  std::vector<Character> characters;
  int count = 0;  // all that have an index
  // Starts with a plain style at index 0, for characters ahead of the first tag.
  List<TextStyle> styles{TextStyle{}};
  List<std::string> links;
};

// What moves together when a line is broken: a character with its marks, or a ligature.
struct Cluster {
  // Points into the characters, which a right-to-left text keeps in display order while its
  // clusters stand in reading order.
  int first, count;
  float width = 0;  // as a share of the size
  // Because a cluster names its glyphs by position, clusters can be reversed without touching the
  // glyph list.
  size_t firstGlyph, glyphCount;
  bool mayBreakAfter = false, isBlank = false, isLineEnd = false;
};

struct ShapedGlyph {
  int face;
  uint32_t glyph;
  Vector2 offset;
  float advance;
};

struct Shaped {
  Marked marked;
  bool isJapanese = false;        // Chinese characters look a little different there
  std::vector<Cluster> clusters;  // in reading order
  std::vector<ShapedGlyph> glyphs;
};

// The transparent comparison lets a string_view be looked up without building a string.
const std::map<std::string, Color, std::less<>> colorNames = {
    {"white", {1, 1, 1, 1}},         {"black", {0, 0, 0, 1}},        {"red", {1, 0, 0, 1}},
    {"green", {0, 0.5f, 0, 1}},      {"blue", {0, 0, 1, 1}},         {"yellow", {1, 0.92f, 0.016f, 1}},
    {"orange", {1, 0.65f, 0, 1}},    {"purple", {0.5f, 0, 0.5f, 1}}, {"grey", {0.5f, 0.5f, 0.5f, 1}},
    {"gray", {0.5f, 0.5f, 0.5f, 1}}, {"cyan", {0, 1, 1, 1}},         {"magenta", {1, 0, 1, 1}}};

bool ReadColor(std::string_view text, Color& color) {
  if (auto named = colorNames.find(text); named != colorNames.end()) return color = named->second, true;
  return ParseColor(text, color);
}

// Keeps a stack of open tags and adds a combined style at each change; characters carry only the
// index of the style in force.
class TagReader {
 public:
  explicit TagReader(Marked& marked) : marked(marked) {}

  // Whether it is a tag that is known; any other is drawn as text.
  bool Take(std::string_view tag) { return tag.starts_with('/') ? Close(tag.substr(1)) : Open(tag); }
  int Style() const { return style; }

 private:
  // Names are matched exactly, in lower case. A false return leaves the stack and the style as
  // they were, so a colour that can't be read shows its tag as text.
  bool Open(std::string_view tag) {
    auto name = tag.substr(0, tag.find('='));
    TextStyle own;
    if (tag == "b") {
      own.isBold = true;
    } else if (tag.starts_with("color=")) {
      own.hasColor = true;
      if (!ReadColor(Unquoted(tag.substr(6)), own.color)) return false;
    } else if (tag.starts_with("link=")) {
      own.link = marked.links.Count();
      marked.links.push_back(std::string(Unquoted(tag.substr(5))));
    } else {
      return false;
    }
    open.emplace_back(name, own);
    Combine();
    return true;
  }

  // Closes the latest open tag of that name, wherever it stands in the stack, so tags may overlap:
  // after <b><color=red></b> the red goes on. A closing tag with nothing to close is swallowed if
  // its name is known.
  bool Close(std::string_view name) {
    auto last = std::find_if(open.rbegin(), open.rend(), [&](auto& tag) { return tag.first == name; });
    if (last == open.rend()) return name == "b" || name == "color" || name == "link";
    // The base of a reverse iterator lies one element further on, so stepping once more names the
    // found tag itself.
    open.erase(std::next(last).base());
    Combine();
    return true;
  }

  // Builds the style anew from the whole stack, so closing an inner colour or link brings the
  // outer one back. Later tags win, while bold adds up. Equal styles aren't merged, so shaping
  // runs also end where a tag was taken.
  void Combine() {
    TextStyle all;
    for (auto& [name, own] : open) {
      all.isBold |= own.isBold;
      if (own.hasColor) all.hasColor = true, all.color = own.color;
      if (own.link >= 0) all.link = own.link;
    }
    style = marked.styles.Count();
    marked.styles.push_back(all);
  }

  static std::string_view Unquoted(std::string_view text) {
    if (text.size() >= 2 && text.front() == '"' && text.back() == '"') text = text.substr(1, text.size() - 2);
    return text;
  }

  Marked& marked;
  std::vector<std::pair<std::string, TextStyle>> open;
  int style = 0;
};

// In "a<b>c" the c gets index 1 without counting tags and index 4 with it, the total being 2 or 5.
Marked ReadTags(std::string_view text, bool countsTags) {
  Marked marked;
  TagReader tags(marked);
  auto codes = Decode(text);
  for (size_t i = 0; i < codes.size(); ++i) {
    // If the tag is unknown, only its '<' becomes text and reading goes on right behind it, so in
    // "<x<b>" the <b> is still found.
    auto end = codes[i] == '<' ? codes.find('>', i) : std::u32string::npos;
    if (end != std::u32string::npos && tags.Take(Encode(std::u32string_view(codes).substr(i + 1, end - i - 1)))) {
      if (countsTags) marked.count += static_cast<int>(end + 1 - i);
      i = end;
      continue;
    }
    // A carriage return is dropped but still counted, which keeps later indexes in step with the
    // source.
    if (codes[i] != '\r') marked.characters.push_back({codes[i], tags.Style(), marked.count});
    ++marked.count;
  }
  return marked;
}

hb_script_t ScriptOf(char32_t c) {
  UErrorCode fault = U_ZERO_ERROR;
  auto script = uscript_getScript(static_cast<UChar32>(c), &fault);
  // Digits, blanks, punctuation and marks have no script of their own; the invalid value tells
  // EndOfRun that they can join any neighbour.
  if (script == USCRIPT_COMMON || script == USCRIPT_INHERITED) return HB_SCRIPT_INVALID;
  return hb_script_from_string(uscript_getShortName(script), -1);
}

bool IsKana(const Character& character) {
  auto script = ScriptOf(character.code);
  return script == HB_SCRIPT_HIRAGANA || script == HB_SCRIPT_KATAKANA;
}

// One font, style and script from here to there.
void ShapeRun(Shaped& shaped, const Font& font, size_t from, size_t to, int face, hb_script_t script) {
  static hb_buffer_t* buffer = hb_buffer_create();
  hb_buffer_clear_contents(buffer);
  // Each character's position is its cluster value, by which the glyphs are traced back to their
  // characters below.
  for (size_t i = from; i < to; ++i) hb_buffer_add(buffer, shaped.marked.characters[i].code, static_cast<unsigned>(i));
  // Clearing the buffer also resets its content type, and hb_shape needs it to be Unicode.
  hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
  // Right-to-left lines were already put in display order, so they too are shaped from left to
  // right.
  hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
  hb_buffer_set_script(buffer, script == HB_SCRIPT_INVALID ? HB_SCRIPT_LATIN : script);
  hb_buffer_set_language(buffer, hb_language_from_string(shaped.isJapanese ? "ja" : "en", -1));
  // Right-to-left texts arrive joined and in display order: only their marks are still to be placed.
  static const hb_feature_t noLigatures[] = {{HB_TAG('r', 'l', 'i', 'g'), 0, 0, HB_FEATURE_GLOBAL_END},
                                             {HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
                                             {HB_TAG('c', 'a', 'l', 't'), 0, 0, HB_FEATURE_GLOBAL_END}};
  bool isJoined = hb_script_get_horizontal_direction(script) == HB_DIRECTION_RTL;
  hb_shape(font.Face(face).ForShaping(), buffer, noLigatures, isJoined ? 3 : 0);
  unsigned count = 0;
  auto infos = hb_buffer_get_glyph_infos(buffer, &count);
  auto places = hb_buffer_get_glyph_positions(buffer, &count);
  float em = font.Face(face).UnitsPerEm();
  for (unsigned i = 0; i < count; ++i) {
    int first = static_cast<int>(infos[i].cluster);
    // A changed cluster value starts a new cluster and fixes the length of the one before. For the
    // first glyph of a run the previous cluster belongs to another run and must keep its length.
    if (i == 0 || infos[i].cluster != infos[i - 1].cluster) {
      if (!shaped.clusters.empty() && i > 0) shaped.clusters.back().count = first - shaped.clusters.back().first;
      shaped.clusters.push_back({first, 1, 0, shaped.glyphs.size(), 0});
    }
    auto& cluster = shaped.clusters.back();
    ++cluster.glyphCount;
    ShapedGlyph glyph{face,
                      infos[i].codepoint,
                      {static_cast<float>(places[i].x_offset) / em, static_cast<float>(places[i].y_offset) / em},
                      static_cast<float>(places[i].x_advance) / em};
    cluster.width += glyph.advance;
    shaped.glyphs.push_back(glyph);
  }
  // No glyph follows to end the last cluster, so it takes the rest of the run: a three-letter
  // ligature ends up as one cluster with a count of 3.
  if (count > 0) shaped.clusters.back().count = static_cast<int>(to) - shaped.clusters.back().first;
}

// Up to where one face, style and script go on.
size_t EndOfRun(const Marked& marked, const Font& font, size_t from, int face, hb_script_t& script) {
  auto& characters = marked.characters;
  int style = characters[from].style;
  // At least one character is taken, so ShapeLine moves on even if no face has it.
  size_t to = from + 1;
  for (; to < characters.size() && characters[to].code != '\n' && characters[to].style == style; ++to) {
    char32_t code = characters[to].code;
    // A mark stays in its letter's run as long as that face has it. In a run of its own it
    // couldn't be placed on the letter.
    if (RtlText::IsMark(code) && font.Face(face).Has(code)) continue;
    if (font.FaceFor(code, marked.styles[style].isBold) != face) break;
    auto next = ScriptOf(code);
    if (next != HB_SCRIPT_INVALID && script != HB_SCRIPT_INVALID && next != script) break;
    // A run that begins without a script takes the first one it meets, so "12 ab" is shaped as
    // Latin throughout.
    if (script == HB_SCRIPT_INVALID) script = next;
  }
  return to;
}

// Needs no check against the end within a run, since EndOfRun stops at the line break by itself.
void ShapeLine(Shaped& shaped, const Font& font, size_t from, size_t end) {
  auto& marked = shaped.marked;
  while (from < end) {
    char32_t code = marked.characters[from].code;
    int face = font.FaceFor(code, marked.styles[marked.characters[from].style].isBold);
    auto script = ScriptOf(code);
    size_t to = EndOfRun(marked, font, from, face, script);
    ShapeRun(shaped, font, from, to, face, script);
    from = to;
  }
}

// Reading order is undone for it, so that letters of other scripts within the text meet their true neighbours.
Shaped Shape(const TextSettings& settings) {
  Shaped shaped{.marked = ReadTags(settings.text, settings.countsTags)};
  auto& characters = shaped.marked.characters;
  // Chinese characters alone don't tell the language; a single kana anywhere settles it for the
  // whole text.
  shaped.isJapanese = std::any_of(characters.begin(), characters.end(), IsKana);
  for (size_t from = 0; from < characters.size(); ++from) {
    // Remembers where this line's clusters begin, so that only they are turned back into reading
    // order after shaping.
    size_t end = from, firstCluster = shaped.clusters.size();
    while (end < characters.size() && characters[end].code != '\n') ++end;
    if (settings.isRightToLeft) RtlText::ReverseLine(std::span(characters).subspan(from, end - from));
    ShapeLine(shaped, *settings.font, from, end);
    if (settings.isRightToLeft)
      std::reverse(shaped.clusters.begin() + static_cast<ptrdiff_t>(firstCluster), shaped.clusters.end());
    // The line break becomes a cluster without glyphs or width. It is added after the reversal and
    // so stays at the end of its line.
    if (end < characters.size()) {
      shaped.clusters.push_back({static_cast<int>(end), 1, 0, shaped.glyphs.size(), 0});
      shaped.clusters.back().isLineEnd = true;
    }
    from = end;
  }
  return shaped;
}

// Where lines may end, by the rules of all scripts; Thai needs a dictionary for it.
void MarkBreaks(Shaped& shaped, bool isRightToLeft) {
  icu::UnicodeString text;
  std::vector<int32_t> ends;  // of each cluster
  for (auto& cluster : shaped.clusters) {
    for (int i = cluster.first; i < cluster.first + cluster.count; ++i) {
      auto code = static_cast<UChar32>(shaped.marked.characters[static_cast<size_t>(i)].code);
      text.append(isRightToLeft ? u_charMirror(code) : code);  // an opening bracket comes first again
    }
    // Measured in UTF-16 units, as ICU counts them; a character beyond the first 65536 takes two,
    // so cluster or character numbers wouldn't do.
    ends.push_back(text.length());
  }
  UErrorCode fault = U_ZERO_ERROR;
  static std::unique_ptr<icu::BreakIterator> breaks(
      icu::BreakIterator::createLineInstance(icu::Locale::getRoot(), fault));
  // Without an iterator no cluster may end a line, and BreakLines falls back to cutting between
  // clusters.
  if (!breaks) return;
  breaks->setText(text);
  for (size_t i = 0; i < ends.size(); ++i) {
    auto& cluster = shaped.clusters[i];
    char32_t code = shaped.marked.characters[static_cast<size_t>(cluster.first)].code;
    cluster.isBlank = code == ' ' || code == '\t' || code == 0x3000;
    cluster.mayBreakAfter = breaks->isBoundary(ends[i]);
  }
}

struct Row {
  size_t from, to;  // clusters
  float width;      // without the blanks at its end, as a share of the size
};

// Fills rows greedily. With room 5 and clusters of width 1, "ab cde" overflows at the e: the row
// ends after the blank with width 2, and the next starts with "cd" already counted as 2.
std::vector<Row> BreakLines(const Shaped& shaped, float room) {
  std::vector<Row> rows;
  auto& clusters = shaped.clusters;
  auto finish = [&](size_t from, size_t to) {
    float width = 0, full = 0;
    for (size_t i = from; i < to; ++i) {
      full += clusters[i].width;
      if (!clusters[i].isBlank && !clusters[i].isLineEnd) width = full;
    }
    rows.push_back({from, to, width});
  };
  size_t from = 0, lastBreak = 0;
  float width = 0;
  for (size_t i = 0; i < clusters.size(); ++i) {
    if (clusters[i].isLineEnd) {
      finish(from, i + 1);
      from = lastBreak = i + 1, width = 0;
      continue;
    }
    // Blanks may hang over the end and never start a new row by themselves. A row takes at least
    // one cluster, however narrow the room, so the loop moves on.
    if (width + clusters[i].width > room && !clusters[i].isBlank && i > from) {
      size_t end = lastBreak > from ? lastBreak : i;  // a word longer than the line is cut
      finish(from, end);
      from = lastBreak = end, width = 0;
      // The clusters between the break and this one move to the new row, so their widths are
      // counted again.
      for (size_t k = from; k < i; ++k) width += clusters[k].width;
    }
    width += clusters[i].width;
    if (clusters[i].mayBreakAfter) lastBreak = i + 1;
  }
  // An empty text still gets a row, and a line break at the very end gets an empty one after it.
  // The test for no rows comes first because back() needs a cluster.
  if (from < clusters.size() || rows.empty() || clusters.back().isLineEnd) finish(from, clusters.size());
  return rows;
}

// As a share of the size, like all that is not placed yet.
float LineHeight(const TextSettings& settings) {
  auto& face = settings.font->Face(0);
  // The lower bound keeps the height above zero, even at a line spacing of 0 or less, for the
  // division in CutRows.
  return std::max(0.01f, (face.Ascent() + face.Descent()) * settings.lineSpacing);
}

std::vector<Row> RowsAt(const TextSettings& settings, const Shaped& shaped, float size) {
  // Dividing the room by the size brings it to the unit of the cluster widths; without wrapping it
  // is made practically endless.
  return BreakLines(shaped, settings.wraps ? (settings.room.x + Slack) / size : 1e9f);
}

bool Fits(const TextSettings& settings, const Shaped& shaped, float size) {
  auto rows = RowsAt(settings, shaped, size);
  if (static_cast<float>(rows.size()) * LineHeight(settings) * size > settings.room.y + Slack) return false;
  // An empty last row is fine here: its end is at least 1, because ChooseSize doesn't ask about
  // texts without clusters.
  for (size_t i = 0; i < rows.size(); ++i) {
    if (rows[i].width * size > settings.room.x + Slack) return false;
    // A word that had to be cut does not fit.
    auto& last = shaped.clusters[rows[i].to - 1];
    if (i + 1 < rows.size() && !last.mayBreakAfter && !last.isLineEnd) return false;
  }
  return true;
}

// Searches by halves for the largest step that fits, taking it that whatever fits at one size fits
// at smaller ones. From 10 to 40 in steps of 1 it first tries 25, then looks at 26 to 40 or 10 to
// 24. The smallest size is returned even if it doesn't fit.
float ChooseSize(const TextSettings& settings, const Shaped& shaped) {
  if (settings.largest <= 0 || shaped.clusters.empty()) return settings.size;
  constexpr float MostSteps = 1000;
  float steps = (settings.largest - settings.smallest) / settings.step;
  int low = 0, high = static_cast<int>(std::max(0.0f, std::min(MostSteps, steps)));
  while (low < high) {
    // Rounded up, so that with low 3 and high 4 the 4 is tried; rounded down, low would stay at 3
    // forever.
    int middle = (low + high + 1) / 2;
    if (Fits(settings, shaped, settings.smallest + static_cast<float>(middle) * settings.step)) low = middle;
    else high = middle - 1;
  }
  return settings.smallest + static_cast<float>(low) * settings.step;
}

// What does not fit into the room is left out, but never the whole text.
void CutRows(const TextSettings& settings, const Shaped& shaped, float size, std::vector<Row>& rows) {
  float most = std::max(1.0f, (settings.room.y + Slack) / (LineHeight(settings) * size));
  if (static_cast<float>(rows.size()) > most) rows.resize(static_cast<size_t>(most));
  if (!settings.cutsAcross) return;
  for (auto& row : rows) {
    float width = 0;
    size_t to = row.from;
    // The first cluster stays even if it is too wide, so a row that had something keeps something.
    for (; to < row.to && (to == row.from || (width + shaped.clusters[to].width) * size <= settings.room.x + Slack);
         ++to)
      width += shaped.clusters[to].width;
    // The sum here includes blanks at the end, which the row's own width leaves out, so the
    // smaller one counts.
    row.to = to, row.width = std::min(row.width, width);
  }
}

// The first character's index; a tag at the very start belongs to the first line.
int IndexOf(const Shaped& shaped, size_t cluster) {
  if (cluster == 0) return 0;
  // The end of the text is the full count, so tags and carriage returns after the last character
  // belong to the last line.
  if (cluster >= shaped.clusters.size()) return shaped.marked.count;
  auto& place = shaped.clusters[cluster];
  auto first = shaped.marked.characters.begin() + place.first;
  // Within a right-to-left cluster the characters stand in display order, so the lowest index may
  // be at either end.
  return std::min(first->index, (first + place.count - 1)->index);
}

// From the left end of a line, or from its right end to the left.
void PlaceRow(const TextSettings& settings, const Shaped& shaped, const Row& row, float left, float baseline,
              TextLayout& layout) {
  float size = layout.size, pen = settings.isRightToLeft ? left + row.width * size : left;
  auto& face = settings.font->Face(0);
  for (size_t i = row.from; i < row.to; ++i) {
    auto& cluster = shaped.clusters[i];
    int style = shaped.marked.characters[static_cast<size_t>(cluster.first)].style;
    float width = cluster.width * size;
    // Moving first puts the pen at the cluster's left edge, from where its glyphs run to the right
    // in both directions of reading.
    if (settings.isRightToLeft) pen -= width;
    // A blank at the end of a row gets no link area, so an underline doesn't reach past the last
    // word.
    bool endsRow = cluster.isBlank && i + 1 == row.to;
    if (int link = layout.styles[style].link; link >= 0 && !endsRow) {
      Rect place{pen, baseline - face.Descent() * size, width, (face.Ascent() + face.Descent()) * size};
      layout.linkAreas.push_back({place, link, style, baseline});
    }
    float place = pen;
    for (size_t k = cluster.firstGlyph; k < cluster.firstGlyph + cluster.glyphCount && !cluster.isBlank; ++k) {
      auto& glyph = shaped.glyphs[k];
      layout.glyphs.push_back({glyph.face, glyph.glyph, Vector2{place, baseline} + glyph.offset * size, style});
      place += glyph.advance * size;
    }
    if (!settings.isRightToLeft) pen += width;
  }
}

}  // namespace

TextLayout LayOut(const TextSettings& settings) {
  TextLayout layout;
  auto shaped = Shape(settings);
  MarkBreaks(shaped, settings.isRightToLeft);
  layout.styles = shaped.marked.styles, layout.links = shaped.marked.links;
  float size = layout.size = ChooseSize(settings, shaped);
  // Leaves the lines empty, but the size, styles and links are already set.
  if (shaped.clusters.empty()) return layout;

  auto rows = RowsAt(settings, shaped, size);
  float lineHeight = LineHeight(settings) * size;
  // Must be taken before CutRows, which shortens the list.
  layout.fullHeight = static_cast<float>(rows.size()) * lineHeight;
  if (settings.cuts) CutRows(settings, shaped, size, rows);
  for (auto& row : rows) layout.extent.x = std::max(layout.extent.x, row.width * size);
  layout.extent.y = static_cast<float>(rows.size()) * lineHeight;

  auto& face = settings.font->Face(0);
  // The alignments count in rows of three: the remainder gives left, centre or right, the quotient
  // top, middle or bottom.
  int across = static_cast<int>(settings.alignment) % 3, down = static_cast<int>(settings.alignment) / 3;
  // Heights grow upwards. With a room of 100 and a text of 40, the middle alignment gives 100 - 60
  // / 2 = 70, leaving 30 above and below.
  float top = settings.room.y - (settings.room.y - layout.extent.y) * static_cast<float>(down) / 2;
  // Centres ascent and descent within the line height, so extra line spacing goes half above and
  // half below. At a spacing of 1 the baseline lies exactly one ascent below the top.
  float baseline = top - (lineHeight + (face.Ascent() - face.Descent()) * size) / 2;
  int first = 0;
  for (auto& row : rows) {
    // Turns negative for a row wider than the room, so a centred row sticks out equally on both
    // sides.
    float left = (settings.room.x - row.width * size) * static_cast<float>(across) / 2;
    PlaceRow(settings, shaped, row, left, baseline, layout);
    // Keeps the first index from falling from one line to the next, as reordered right-to-left
    // text could make it do.
    first = std::max(first, IndexOf(shaped, row.from));
    layout.lines.push_back({first, std::max(0, IndexOf(shaped, row.to) - first), row.width * size, baseline});
    baseline -= lineHeight;
  }
  return layout;
}

// Areas are kept per cluster, in the order they were placed; the first that holds the place wins.
std::string TextLayout::LinkAt(Vector2 place) const {
  for (auto& area : linkAreas)
    if (area.place.Contains(place)) return links[area.link];
  return "";
}

}  // namespace engine
