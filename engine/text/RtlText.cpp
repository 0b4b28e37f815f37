/*
 * Rewrites right-to-left text so that drawing it from left to right shows it properly. Both Shape
 * and Reverse go through ChangeLines: Read takes the tags out of the text and hangs them on each
 * character, the change works on one line at a time, and Write puts tags back wherever they differ
 * from one character to the next. Shape joins and orders the letters with FriBidi, while Reverse
 * only turns the line round.
 */
#include "engine/text/RtlText.hpp"

#include <fribidi.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <numeric>
#include <vector>

#include "engine/data/Format.hpp"

namespace engine {
namespace {

constexpr char32_t ArabicZero = 0x660;

// Tags go with their characters, wherever these move.
struct Character {
  char32_t code;
  std::vector<std::u32string> tags;  // the outermost first
};
using Characters = std::vector<Character>;

std::u32string_view NameOf(std::u32string_view tag) { return tag.substr(1, tag.find_first_of(U"=>") - 1); }

Characters Read(const std::string& text) {
  Characters characters;
  std::vector<std::u32string> open;
  auto codes = Decode(text);
  for (size_t i = 0; i < codes.size(); ++i) {
    auto end = codes[i] == '<' ? codes.find('>', i) : codes.npos;
    if (end != codes.npos) {
      auto tag = codes.substr(i, end + 1 - i);
      auto name = NameOf(tag);
      bool isEnd = name.starts_with('/');
      if (isEnd) name.remove_prefix(1);
      // Other tags, and a "<" without an end, stay in the text as plain characters.
      if (name == U"b" || name == U"color" || name == U"link") {
        // An end closes the innermost open tag of its name, and one that fits none is dropped.
        auto last = std::find_if(open.rbegin(), open.rend(), [&](auto& other) { return NameOf(other) == name; });
        if (!isEnd) open.push_back(tag);
        else if (last != open.rend()) open.erase(std::next(last).base());
        i = end;
        continue;
      }
    }
    characters.push_back({codes[i], open});
  }
  return characters;
}

std::string Write(const Characters& characters) {
  std::u32string text;
  std::vector<std::u32string> open;
  auto change = [&](const std::vector<std::u32string>& tags) {
    // What both lists share from the outside in stays open; the rest is closed from the inside and
    // the missing ones opened, so that tags nest properly even after characters have changed
    // places.
    auto same =
        static_cast<size_t>(std::mismatch(open.begin(), open.end(), tags.begin(), tags.end()).first - open.begin());
    for (; open.size() > same; open.pop_back()) text.append(U"</").append(NameOf(open.back())) += '>';
    for (; open.size() < tags.size(); open.push_back(tags[open.size()])) text += tags[open.size()];
  };
  for (auto& character : characters) {
    change(character.tags);
    text += character.code;
  }
  change({});
  return Encode(text);
}

template <class Change>
std::string ChangeLines(const std::string& text, Change change) {
  auto characters = Read(text);
  Characters result;
  for (auto from = characters.begin();;) {
    // Line breaks keep their places and are not handed to the change; an empty text counts as one
    // empty line.
    auto end = std::find_if(from, characters.end(), [](auto& character) { return character.code == '\n'; });
    auto line = change(Characters(from, end));
    result.insert(result.end(), line.begin(), line.end());
    if (end == characters.end()) return Write(result);
    result.push_back(*end);
    from = end + 1;
  }
}

bool IsScriptDigit(char32_t code) { return (code >= ArabicZero && code <= 0x669) || (code >= 0x6F0 && code <= 0x6F9); }

// The last character of a place for a value such as "{0}", "{0:N0}" or "{name}" that begins here, or the same place.
size_t PlaceholderEnd(const Characters& line, size_t from) {
  if (line[from].code != '{') return from;
  for (size_t i = from + 1; i < line.size(); ++i) {
    char32_t code = line[i].code;
    if (code == '}') return i;
    // Spaces and foreign letters show that this is ordinary text in braces. Script digits are let
    // through because UseScriptDigits may already have changed "{0}" when ShapeLine asks.
    if ((code <= ' ' || code >= 0x7F || code == '{') && !IsScriptDigit(code)) break;
  }
  return from;
}

void UseScriptDigits(Characters& line) {
  size_t end = 0;  // of the placeholder
  for (size_t i = 0; i < line.size(); ++i) {
    auto& code = line[i].code;
    end = std::max(end, PlaceholderEnd(line, i));
    // In "{0:N0} 5" the first 0 is changed, the colon at 2 jumps to the brace at 5, and the 5
    // behind it is changed too.
    if (code == ':' && i < end) i = end;  // how a value is written stays
    else if (code >= '0' && code <= '9') code += ArabicZero - '0';
  }
}

Characters ShapeLine(const Characters& line) {
  auto length = static_cast<FriBidiStrIndex>(line.size());
  if (length == 0) return line;
  std::vector<FriBidiChar> text;
  for (auto& character : line) text.push_back(character.code);
  std::vector<FriBidiCharType> types(line.size());
  std::vector<FriBidiBracketType> brackets(line.size());
  std::vector<FriBidiLevel> levels(line.size());
  std::vector<FriBidiJoiningType> joining(line.size());
  std::vector<FriBidiStrIndex> places(line.size());  // where each came from
  std::iota(places.begin(), places.end(), 0);
  fribidi_get_bidi_types(text.data(), length, types.data());
  // Placeholders stay whole and move as the numbers do that mostly replace them.
  for (size_t i = 0; i < line.size(); ++i)
    for (size_t end = PlaceholderEnd(line, i); i < end; ++i) types[i] = types[i + 1] = FRIBIDI_TYPE_EN;
  // Only now, since it reads the types: braces that count as numbers are no longer brackets to be
  // paired.
  fribidi_get_bracket_types(text.data(), length, types.data(), brackets.data());
  FriBidiParType direction = FRIBIDI_PAR_RTL;
  if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, levels.data()))
    return line;
  // Joining looks at neighbours in reading order, so it must be done before the line is reordered.
  fribidi_get_joining_types(text.data(), length, joining.data());
  fribidi_join_arabic(types.data(), length, levels.data(), joining.data());
  fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, levels.data(), length, joining.data(), text.data());
  if (!fribidi_reorder_line(FRIBIDI_FLAGS_DEFAULT, types.data(), length, 0, direction, levels.data(), text.data(),
                            places.data()))
    return line;
  // Where two letters become one sign, a filler is left and dropped here, so the result may be
  // shorter than the line. places leads each sign back to the tags of its letter.
  Characters result;
  for (size_t i = 0; i < line.size(); ++i)
    if (text[i] != FRIBIDI_CHAR_FILL) result.push_back({text[i], line[static_cast<size_t>(places[i])].tags});
  return result;
}

}  // namespace

std::string RtlText::Shape(const std::string& text, bool withScriptDigits) {
  return ChangeLines(text, [&](Characters line) {
    if (withScriptDigits) UseScriptDigits(line);
    return ShapeLine(line);
  });
}

std::string RtlText::Reverse(const std::string& text) {
  return ChangeLines(text, [](Characters line) {
    ReverseLine(std::span(line));
    return line;
  });
}

bool RtlText::ContainsRtl(const std::string& text) {
  for (char32_t c : Decode(text))
    if ((c >= 0x590 && c <= 0x8FF) || (c >= 0xFB1D && c <= 0xFDFF) || (c >= 0xFE70 && c <= 0xFEFC)) return true;
  return false;
}

bool RtlText::IsMark(char32_t code) {
  auto type = u_charType(static_cast<UChar32>(code));
  // The zero width joiner is no mark by its type, but has to stay with its letter as well.
  return type == U_NON_SPACING_MARK || type == U_ENCLOSING_MARK || type == U_COMBINING_SPACING_MARK || code == 0x200D;
}

}  // namespace engine
