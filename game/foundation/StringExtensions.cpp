/*
 * Changes and compares texts, with no shared state but one table of accented letters, made on
 * first use and only read afterwards. Stripping accents, reversing and the edit distance work on
 * decoded code points, so letters of several bytes stay whole; changes of case and short ids go
 * byte by byte. The edit distance keeps a single row of its table.
 */
#include "game/foundation/StringExtensions.hpp"

#include <algorithm>
#include <numeric>
#include <unordered_map>

#include "engine/core/Faults.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Hash.hpp"
#include "engine/time/Date.hpp"

namespace Core::Utility {
namespace {

const std::unordered_map<char32_t, char32_t>& PlainLetters() {
  static const std::unordered_map<char32_t, char32_t> letters = [] {
    const std::pair<char32_t, std::u32string> table[] = {{'a', U"áàạảãâấầậẩẫăắằặẳẵ"},
                                                         {'A', U"ÁÀẠẢÃÂẤẦẬẨẪĂẮẰẶẲẴ"},
                                                         {'e', U"éèẹẻẽêếềệểễ"},
                                                         {'E', U"ÉÈẸẺẼÊẾỀỆỂỄ"},
                                                         {'o', U"óòọỏõôốồộổỗơớờợởỡ"},
                                                         {'O', U"ÓÒỌỎÕÔỐỒỘỔỖƠỚỜỢỞỠ"},
                                                         {'u', U"úùụủũưứừựửữ"},
                                                         {'U', U"ÚÙỤỦŨƯỨỪỰỬỮ"},
                                                         {'i', U"íìịỉĩ"},
                                                         {'I', U"ÍÌỊỈĨ"},
                                                         {'d', U"đ"},
                                                         {'D', U"Đ"},
                                                         {'y', U"ýỳỵỷỹ"},
                                                         {'Y', U"ÝỲỴỶỸ"}};
    std::unordered_map<char32_t, char32_t> made;
    // Turns the rows round, so that one look-up leads from an accented letter to its plain one;
    // capitals have rows of their own and stay capitals.
    for (auto& [plain, accented] : table)
      for (char32_t c : accented) made[c] = plain;
    return made;
  }();
  return letters;
}

}  // namespace

// 3725 seconds are 1:02:05 and give "02:05".
std::string StringExtensions::ConvertToReadableTimeFormat(double seconds) {
  auto span = TimeSpan::FromSeconds(seconds);
  return Format("{0:D2}:{1:D2}", span.Minutes(), span.Seconds());
}

std::string StringExtensions::StripVietnameseAccent(const std::string& text) {
  auto codes = Decode(text);
  for (auto& c : codes)
    if (auto plain = PlainLetters().find(c); plain != PlainLetters().end()) c = plain->second;
  return Encode(codes);
}

std::string StringExtensions::StripWhiteSpace(const std::string& text) { return Replaced(text, " ", ""); }

std::string StringExtensions::ToLower(std::string text) {
  // Without the cast, bytes above 127 would be negative where char is signed, and std::tolower is
  // undefined for those.
  for (char& c : text) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  return text;
}
std::string StringExtensions::ToUpper(std::string text) {
  for (char& c : text) c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
  return text;
}

// Parts after the third are ignored and alpha is 1. "255,128,0" gives 1, about 0.502 and 0.
Color StringExtensions::ConvertRGBStringToColor(const std::string& rgb) {
  auto parts = Split(rgb, ",");
  float values[3];
  for (int i = 0; i < 3; ++i) {
    double value = 0;
    if (!ParseDouble(parts[i], value)) throw BadFormat("\"" + rgb + "\" is no colour");
    values[i] = static_cast<float>(value) / 255;
  }
  return {values[0], values[1], values[2], 1};
}

std::string StringExtensions::CalculateMD5Hash(const std::string& input) { return ToUpper(Md5OfText(input)); }

std::string StringExtensions::Reverse(const std::string& text) {
  auto codes = Decode(text);
  std::reverse(codes.begin(), codes.end());
  return Encode(codes);
}

std::string StringExtensions::ShortId(const std::string& id) {
  constexpr size_t Shown = 4;
  return id.size() > Shown ? "..." + id.substr(id.size() - Shown) : id;
}

int LevenshteinDistance::Compute(const std::string& s, const std::string& t) {
  auto from = Decode(s), to = Decode(t);
  // After pass i, row[j] is the cost of turning the first i letters of s into the first j of t.
  // The start 0, 1, 2... is the cost of building t from nothing.
  std::vector<int> row(to.size() + 1);
  std::iota(row.begin(), row.end(), 0);
  for (size_t i = 1; i <= from.size(); ++i) {
    // The value diagonally above, kept before the row is overwritten; the same is done with row[j]
    // below.
    int corner = row[0];
    row[0] = static_cast<int>(i);
    for (size_t j = 1; j <= to.size(); ++j) {
      int replaced = corner + (from[i - 1] != to[j - 1]);
      corner = row[j];
      // Drops a letter, adds one, or replaces or keeps one. Swapped neighbours cost two edits:
      // "ab" and "ba" are 2 apart.
      row[j] = std::min({row[j] + 1, row[j - 1] + 1, replaced});
    }
  }
  return row.back();
}

int LevenshteinDistance::GetDamerauLevenshteinDistance(const std::string& s, const std::string& t) {
  // Compute itself takes an empty text and returns the length of the other.
  if (s.empty() || t.empty()) throw MissingArgument("String Cannot Be Null Or Empty");
  return Compute(s, t);
}

}  // namespace Core::Utility
