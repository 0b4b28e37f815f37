#pragma once
#include <string>
#include <string_view>

#include "engine/core/List.hpp"
#include "engine/core/Table.hpp"

namespace engine {

// How a language groups and parts the numbers that players read.
struct Culture {
  std::string group = ",", point = ".";
};

// Fills "{0} of {1:000}". {{ and }} are literal; an index beyond the values or a stray brace throws BadFormat.
std::string FormatValues(std::string_view format, const List<Value>& values, const Culture& culture = {});
template <class... A>
std::string Format(std::string_view format, const A&... values) {
  return FormatValues(format, {Value(values)...});
}

// One value by a pattern: 0, 00, D2, 0.0, 0.###, N0 for numbers; O, G, MM/dd/yyyy HH:mm:ss for dates; mm:ss for time
// spans. The same in every language, N0 excepted: decimal point, shortest floats that read back, "True" and "False".
std::string TextOf(const Value& value, std::string_view pattern = {}, const Culture& culture = {});

// The whole text, with blanks around, one sign and leading zeros allowed.
bool ParseInt(std::string_view text, int32_t& result);
bool ParseInt64(std::string_view text, int64_t& result);
bool ParseUInt64(std::string_view text, uint64_t& result);
bool ParseDouble(std::string_view text, double& result);
// "#RRGGBB" or "#RRGGBBAA".
bool ParseColor(std::string_view text, Color& result);

// Characters, not bytes.
int TextLength(std::string_view text);
std::string Cut(std::string_view text, int from, int count = -1);
std::u32string Decode(std::string_view text);  // what is broken becomes U+FFFD
std::string Encode(std::u32string_view text);
bool IsUtf8(std::string_view text);

std::string Trim(std::string_view text);
List<std::string> Split(std::string_view text, std::string_view separator);
List<std::string> SplitEntries(std::string_view text, std::string_view separator);  // without the empty ones
std::string Join(const List<std::string>& parts, std::string_view separator);
std::string Replaced(std::string text, std::string_view old, std::string_view with);

// 2 to 4 numbers compared in turn; an absent one ranks below 0.
struct Version {
  List<int> numbers;

  static bool TryParse(std::string_view text, Version& result);
  auto operator<=>(const Version& other) const {
    return std::lexicographical_compare_three_way(numbers.begin(), numbers.end(), other.numbers.begin(),
                                                  other.numbers.end());
  }
  bool operator==(const Version& other) const { return numbers == other.numbers; }
  std::string ToText() const;
};

// Halves go to the even neighbour.
float Round(float value);
double Round(double value);
bool Near(float a, float b);

}  // namespace engine
