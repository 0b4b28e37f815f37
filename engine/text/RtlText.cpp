#include "engine/text/RtlText.hpp"

#include <fribidi.h>

#include <vector>

#include "engine/data/Format.hpp"

namespace engine {
namespace {

constexpr char32_t ArabicZero = 0x660;

std::u32string ShapeLine(const std::u32string& line) {
  auto length = static_cast<FriBidiStrIndex>(line.size());
  if (length == 0) return line;
  std::vector<FriBidiChar> text(line.begin(), line.end());
  std::vector<FriBidiCharType> types(line.size());
  std::vector<FriBidiBracketType> brackets(line.size());
  std::vector<FriBidiLevel> levels(line.size());
  std::vector<FriBidiJoiningType> joining(line.size());
  fribidi_get_bidi_types(text.data(), length, types.data());
  fribidi_get_bracket_types(text.data(), length, types.data(), brackets.data());
  FriBidiParType direction = FRIBIDI_PAR_RTL;
  if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, levels.data())) return line;
  fribidi_get_joining_types(text.data(), length, joining.data());
  fribidi_join_arabic(types.data(), length, levels.data(), joining.data());
  fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, levels.data(), length, joining.data(), text.data());
  if (!fribidi_reorder_line(FRIBIDI_FLAGS_DEFAULT, types.data(), length, 0, direction, levels.data(), text.data(), nullptr))
    return line;
  std::u32string result;
  for (auto c : text)
    if (c != FRIBIDI_CHAR_FILL) result += c;
  return result;
}

bool IsMark(char32_t c) { return fribidi_get_bidi_type(c) == FRIBIDI_TYPE_NSM; }

}  // namespace

std::string RtlText::Shape(const std::string& text, bool withScriptDigits) {
  std::u32string result, line;
  for (char32_t c : Decode(text) + U'\n') {
    if (c != '\n') {
      line += withScriptDigits && c >= '0' && c <= '9' ? ArabicZero + (c - '0') : c;
      continue;
    }
    result += ShapeLine(line) + U'\n';
    line.clear();
  }
  result.pop_back();
  return Encode(result);
}

std::string RtlText::Reverse(const std::string& text) {
  auto codes = Decode(text);
  std::vector<std::u32string> parts;
  std::vector<size_t> open;  // tags that wait for their end
  for (size_t i = 0; i < codes.size();) {
    size_t end = i + 1;
    auto close = codes[i] == '<' ? codes.find('>', i) : std::u32string::npos;
    if (close != std::u32string::npos) end = close + 1;
    while (end < codes.size() && close == std::u32string::npos && IsMark(codes[end])) ++end;
    parts.push_back(codes.substr(i, end - i));
    i = end;
    if (close == std::u32string::npos) continue;
    // What opened before now closes behind.
    if (parts.back().starts_with(U"</") && !open.empty()) {
      std::swap(parts.back(), parts[open.back()]);
      open.pop_back();
    } else if (!parts.back().starts_with(U"</")) {
      open.push_back(parts.size() - 1);
    }
  }
  std::u32string result;
  for (size_t i = parts.size(); i-- > 0;) result += parts[i];
  return Encode(result);
}

bool RtlText::ContainsRtl(const std::string& text) {
  for (char32_t c : Decode(text))
    if ((c >= 0x590 && c <= 0x8FF) || (c >= 0xFB1D && c <= 0xFDFF) || (c >= 0xFE70 && c <= 0xFEFC)) return true;
  return false;
}

}  // namespace engine
