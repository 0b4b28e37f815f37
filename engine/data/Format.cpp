/*
 * Turns values into text and text back into values. FormatValues splits a format into literals and
 * items and hands each item to TextOf, which picks a route by the type's kind: numbers with a
 * pattern become plain digits that PatternNumber rounds, pads and groups, while dates and time
 * spans are filled in by FillRuns. The number parsers share ParseWhole, and like ParseColor and
 * Version::TryParse they write their result only on success. The UTF-8 helpers work on code
 * points, so widths and cuts count characters and not bytes.
 */
#include "engine/data/Format.hpp"

#include <unicode/utf8.h>

#include <charconv>
#include <cmath>
#include <cstdio>
#include <limits>

#include "engine/time/Date.hpp"

namespace engine {
namespace {

constexpr const char* MonthNames[] = {"January", "February", "March",     "April",   "May",      "June",
                                      "July",    "August",   "September", "October", "November", "December"};
// Date::DayOfWeek() is the index here, so Sunday has to stay first, at 0.
constexpr const char* DayNames[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

// The width counts digits without the sign, which is put on last: -5 with 2 digits gives "-05".
std::string Padded(int64_t number, size_t digits) {
  auto text = std::to_string(std::abs(number));
  if (text.size() < digits) text.insert(0, digits - text.size(), '0');
  return (number < 0 ? "-" : "") + text;
}

// The shortest digits that read back as the same number; very large and small ones with an exponent.
template <class T>
std::string ShortestText(T value, int largestExponent) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
  char buffer[64];
  // The scientific form comes first because it shows the exponent. With a limit of 7, the float
  // 1234567 has exponent 6 and is written plainly, while 10000000 has exponent 7 and becomes
  // "1E+07".
  auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::scientific).ptr;
  std::string_view text(buffer, static_cast<size_t>(end - buffer));
  auto mark = text.find('e');
  int exponent = std::atoi(std::string(text.substr(mark + 1)).c_str());
  if (exponent >= -5 && exponent < largestExponent) {
    end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed).ptr;
    return {buffer, end};
  }
  char tail[16];
  std::snprintf(tail, sizeof tail, "E%c%02d", exponent < 0 ? '-' : '+', std::abs(exponent));
  return std::string(text.substr(0, mark)) + tail;
}

// Plain digits, never an exponent.
template <class T>
std::string DigitsOf(T value) {
  // The plain form of a double has at most 309 digits before the point or 324 behind it, so 400
  // characters hold it together with sign and point.
  char buffer[400];
  return {buffer, std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed).ptr};
}

// Halves go up, as players round. What counts are the written digits: 0.35f is 0.35, though stored a little below.
std::string RoundedDigits(std::string digits, size_t places) {
  // Index of the last character to keep; without a point, the end of the text counts as its place.
  // For zero places this is the point itself, which then stays at the end, as in "10.", until
  // PatternNumber splits there. The digits must come without a minus.
  auto last = std::min(digits.find('.'), digits.size()) + places;
  if (last + 1 >= digits.size()) return digits;
  bool goesUp = digits[last + 1] >= '5';
  digits.resize(last + 1);
  // Carries leftwards, across the point. "9.96" to one place is cut to "9.9", turns into "0.0"
  // with a carry left over, and gets a 1 in front: "10.0".
  for (size_t i = digits.size(); goesUp && i-- > 0;) {
    if (digits[i] == '.') continue;
    goesUp = digits[i] == '9';
    digits[i] = goesUp ? '0' : static_cast<char>(digits[i] + 1);
  }
  return goesUp ? "1" + digits : digits;
}

// "0.0", "0.##", "000": digits that must and that may stand behind the point, and before it.
std::string PatternNumber(std::string_view digits, std::string_view pattern, const Culture& culture = {.group = ""}) {
  auto point = std::min(pattern.find('.'), pattern.size());
  auto needed =
      static_cast<size_t>(std::count(pattern.begin(), pattern.begin() + static_cast<std::ptrdiff_t>(point), '0'));
  auto behindPattern = pattern.substr(std::min(point + 1, pattern.size()));
  // The last 0 behind the point sets how many decimals are forced, the whole length how many are
  // allowed. With "0.0#", 2 gives "2.0" and 2.345 gives "2.35".
  auto neededBehind = behindPattern.rfind('0') + 1;  // none: 0
  // The sign is taken off before rounding, so halves move away from zero on both sides: -2.5 by
  // "0" is "-3".
  bool isNegative = digits.starts_with('-');
  auto text = RoundedDigits(std::string(digits.substr(isNegative)), behindPattern.size());
  // A number that was rounded to zero loses its minus: -0.04 by "0.0" is "0.0", not "-0.0".
  isNegative &= text.find_first_not_of("0.") != std::string::npos;
  auto dot = std::min(text.find('.'), text.size());
  auto before = text.substr(0, dot), behind = text.substr(std::min(dot + 1, text.size()));
  while (behind.size() > neededBehind && behind.ends_with('0')) behind.pop_back();
  if (behind.size() < neededBehind) behind.resize(neededBehind, '0');
  if (before.size() < needed) before.insert(0, needed - before.size(), '0');
  // Without a 0 before the point, a lone zero there is dropped: 0.5 by "#.##" is ".5", and 0 by
  // "#" is an empty text.
  if (needed == 0 && before == "0") before.clear();
  // Works from the right, so a separator put in does not shift the places still to come: "1234567"
  // is split at 4, then at 1, into "1,234,567".
  for (size_t place = before.size(); place > 3;) before.insert(place -= 3, culture.group);
  return (isNegative ? "-" : "") + before + (behind.empty() ? "" : culture.point + behind);
}

std::string NumberText(std::string_view digits, std::string_view pattern, const Culture& culture) {
  // The pattern must not be empty; TextOf deals with empty ones before it calls this.
  char kind = pattern[0];
  if (kind == 'D' || kind == 'N' || kind == 'F') {
    // Without a count, D means one digit and N and F mean two decimals. 7 by "D2" is "07", and
    // 1234.5 by "N" is "1,234.50" with the default culture. Only N passes the culture on; the
    // others write a point and no groups.
    int32_t count = kind == 'D' ? 1 : 2;
    if (pattern.size() > 1 && (!ParseInt(pattern.substr(1), count) || count < 0 || count > 99))
      throw BadFormat("\"" + std::string(pattern) + "\" is no number pattern");
    std::string zeros(static_cast<size_t>(count), '0');
    if (kind == 'D') return PatternNumber(digits, zeros);
    return kind == 'N' ? PatternNumber(digits, "0." + zeros, culture) : PatternNumber(digits, "0." + zeros);
  }
  if (pattern.find_first_not_of("0#.") != std::string_view::npos)
    throw BadFormat("\"" + std::string(pattern) + "\" is no number pattern");
  return PatternNumber(digits, pattern);
}

// Runs of one letter stand for one part; everything else is literal, also what a backslash or quotes protect.
template <class F>
std::string FillRuns(std::string_view pattern, F part) {
  std::string result;
  for (size_t i = 0; i < pattern.size();) {
    char c = pattern[i];
    // A backslash at the very end protects nothing and is treated as an ordinary run.
    if (c == '\\' && i + 1 < pattern.size()) {
      result += pattern[i + 1], i += 2;
    } else if (c == '\'') {
      // A quote that is not closed reaches to the end of the pattern. The step past the closing
      // quote may then leave i beyond the size, which ends the outer loop.
      for (++i; i < pattern.size() && pattern[i] != '\''; ++i) result += pattern[i];
      ++i;
    } else {
      size_t length = 1;
      while (i + length < pattern.size() && pattern[i + length] == c) ++length;
      // Separators arrive here as runs too. "MM/dd" asks for M twice, "/" once and d twice, and
      // the default case of the callers gives the "/" back as it is.
      result += part(c, length);
      i += length;
    }
  }
  return result;
}

std::string Fraction(int64_t ticks, size_t digits) {
  // The padding keeps leading zeros: a remainder of 50000 ticks is "0050000", so three digits give
  // "005". Further digits are cut off, not rounded, and more than seven are not to be had.
  return Padded(std::abs(ticks) % TimeSpan::PerSecond, 7).substr(0, digits);
}

std::string DateText(const Date& date, std::string_view pattern) {
  auto p = date.Parts();
  if (pattern == "O" || pattern == "o") {
    auto zone = std::string(date.kind == DateKind::Utc ? "Z" : "");
    if (date.kind == DateKind::Local) {
      // The offset in minutes is split without its sign, since -30 minutes has 0 hours and would
      // lose the minus: it becomes "-00:30".
      auto offset = date.UtcOffset().ticks / TimeSpan::PerMinute;
      zone = (offset < 0 ? "-" : "+") + Padded(std::abs(offset) / 60, 2) + ":" + Padded(std::abs(offset) % 60, 2);
    }
    return DateText(date, "yyyy-MM-dd") + "T" + DateText(date, "HH:mm:ss") + "." + Fraction(date.ticks, 7) + zone;
  }
  if (pattern.empty() || pattern == "G") return DateText(date, "MM/dd/yyyy HH:mm:ss");
  // A lone d is the short date; only within a longer pattern does it stand for the day.
  if (pattern == "d") return DateText(date, "MM/dd/yyyy");
  return FillRuns(pattern, [&](char c, size_t length) -> std::string {
    switch (c) {
      case 'y': return length == 2 ? Padded(p.year % 100, 2) : Padded(p.year, length);
      case 'M':
        if (length == 3) return std::string(MonthNames[p.month - 1]).substr(0, 3);
        return length > 3 ? MonthNames[p.month - 1] : Padded(p.month, length);
      case 'd':
        if (length == 3) return std::string(DayNames[date.DayOfWeek()]).substr(0, 3);
        return length > 3 ? DayNames[date.DayOfWeek()] : Padded(p.day, length);
      case 'H': return Padded(p.hour, length);
      // Maps 0 and 12 to 12, and 13 to 1: (13 + 11) % 12 + 1 = 1.
      case 'h': return Padded((p.hour + 11) % 12 + 1, length);
      case 'm': return Padded(p.minute, length);
      case 's': return Padded(p.second, length);
      case 'f': return Fraction(date.ticks, length);
      case 't': return std::string(p.hour < 12 ? "AM" : "PM").substr(0, length);
      default: return std::string(length, c);
    }
  });
}

std::string SpanText(TimeSpan span, std::string_view pattern) {
  if (pattern.empty() || pattern == "c") {
    // The minus stands once in front, so each part below is written without its sign. Days appear
    // only when there are some: "1.02:00:00" for a day and two hours.
    std::string text = span.ticks < 0 ? "-" : "";
    if (span.Days()) text += std::to_string(std::abs(span.Days())) + ".";
    text += Padded(std::abs(span.Hours()), 2) + ":" + Padded(std::abs(span.Minutes()), 2) + ":" +
            Padded(std::abs(span.Seconds()), 2);
    if (span.ticks % TimeSpan::PerSecond) text += "." + Fraction(span.ticks, 7);
    return text;
  }
  // A custom pattern writes no minus, so a caller that needs the direction of a span has to show
  // it itself.
  return FillRuns(pattern, [&](char c, size_t length) -> std::string {
    switch (c) {
      case 'd': return Padded(std::abs(span.Days()), length);
      case 'h': return Padded(std::abs(span.Hours()), length);
      case 'm': return Padded(std::abs(span.Minutes()), length);
      case 's': return Padded(std::abs(span.Seconds()), length);
      case 'f': return Fraction(span.ticks, length);
      default: return std::string(length, c);
    }
  });
}

template <class T>
bool ParseWhole(std::string_view text, T& result) {
  // This copy must outlive rest, which only points into it.
  auto trimmed = Trim(text);
  std::string_view rest = trimmed;
  // std::from_chars takes a minus but no plus, so one plus is removed here. "+-5" keeps its plus
  // and is refused.
  if (rest.starts_with('+') && rest.size() > 1 && rest[1] != '-') rest.remove_prefix(1);
  T value{};
  auto [end, fault] = std::from_chars(rest.data(), rest.data() + rest.size(), value);
  // Text left over, as in "12a", and numbers out of range are both refused, and result keeps its
  // old value.
  if (fault != std::errc() || end != rest.data() + rest.size() || rest.empty()) return false;
  result = value;
  return true;
}

}  // namespace

std::string TextOf(const Value& value, std::string_view pattern, const Culture& culture) {
  if (value.IsAbsent()) return {};
  auto& type = *value.ExactType();
  auto data = value.Data();
  auto whole = [&](auto number) {
    return pattern.empty() ? std::to_string(number) : NumberText(std::to_string(number), pattern, culture);
  };
  auto real = [&](auto number, int largestExponent) {
    // NaN and the infinities have no digits to round or pad, so they ignore the pattern.
    bool isPlain = pattern.empty() || !std::isfinite(number);
    return isPlain ? ShortestText(number, largestExponent) : NumberText(DigitsOf(number), pattern, culture);
  };
  switch (type.kind) {
    case Kind::Bool: return *static_cast<const bool*>(data) ? "True" : "False";
    case Kind::Int32: return whole(*static_cast<const int32_t*>(data));
    case Kind::UInt32: return whole(*static_cast<const uint32_t*>(data));
    case Kind::Int64: return whole(*static_cast<const int64_t*>(data));
    case Kind::UInt64: return whole(*static_cast<const uint64_t*>(data));
    case Kind::Float: return real(*static_cast<const float*>(data), 7);
    case Kind::Double: return real(*static_cast<const double*>(data), 15);
    case Kind::Character: return Encode(std::u32string(1, *static_cast<const char16_t*>(data)));
    case Kind::Text: return *static_cast<const std::string*>(data);
    // Enums give their name unless the pattern is "D", which gives the number.
    case Kind::Enum: return pattern == "D" ? std::to_string(type.number(data)) : EnumName(type, type.number(data));
    case Kind::Date: return DateText(*static_cast<const Date*>(data), pattern);
    case Kind::Value: return TextOf(*static_cast<const Value*>(data), pattern, culture);
    case Kind::Reference: {
      auto thing = type.thing(data);
      return thing ? thing->TypeName() : "";
    }
    default: break;
  }
  // Types without a kind of their own are told apart by their exact C++ type; what is still
  // unknown shows its type's name.
  if (value.Is<TimeSpan>()) return SpanText(value.Get<TimeSpan>(), pattern);
  if (value.Is<Version>()) return value.Get<Version>().ToText();
  if (value.Is<uint8_t>()) return whole(value.Get<uint8_t>());
  return type.Name();
}

std::string Value::ToText() const { return TextOf(*this); }

std::string FormatValues(std::string_view format, const List<Value>& values, const Culture& culture) {
  std::string result;
  for (size_t i = 0; i < format.size(); ++i) {
    char c = format[i];
    if (c != '{' && c != '}') {
      result += c;
    } else if (i + 1 < format.size() && format[i + 1] == c) {
      // A doubled brace gives one and skips its twin, so "{{0}}" comes out as "{0}" without using
      // a value.
      result += c, ++i;
    } else {
      auto end = format.find('}', i);
      if (c == '}' || end == std::string_view::npos)
        throw BadFormat("a stray brace in \"" + std::string(format) + "\"");
      auto item = format.substr(i + 1, end - i - 1);
      // For "{1,-6:0.0}" the item is "1,-6:0.0": index 1, width -6, pattern "0.0". The comma is
      // sought only before the colon, so one inside the pattern does not start a width.
      auto colon = item.find(':'), comma = item.substr(0, colon).find(',');
      int32_t index = 0, width = 0;
      if (!ParseInt(item.substr(0, std::min(colon, comma)), index) || index < 0 || index >= values.Count())
        throw BadFormat("no value for {" + std::string(item) + "} in \"" + std::string(format) + "\"");
      // A width that cannot be read stays 0 and adds no blanks.
      if (comma != std::string_view::npos)
        ParseInt(item.substr(comma + 1, colon == std::string_view::npos ? colon : colon - comma - 1), width);
      auto text =
          TextOf(values[index], colon == std::string_view::npos ? std::string_view() : item.substr(colon + 1), culture);
      // A positive width sets the text to the right, a negative one to the left. Longer texts are
      // not cut, and the limit of 1000 bounds what one item can add in blanks.
      auto gap = static_cast<size_t>(std::max(0, std::min(std::abs(width), 1000) - TextLength(text)));
      result += width > 0 ? std::string(gap, ' ') + text : text + std::string(gap, ' ');
      i = end;
    }
  }
  return result;
}

bool ParseInt(std::string_view text, int32_t& result) { return ParseWhole(text, result); }
bool ParseInt64(std::string_view text, int64_t& result) { return ParseWhole(text, result); }
bool ParseUInt64(std::string_view text, uint64_t& result) { return ParseWhole(text, result); }
// std::from_chars also reads "inf" and "nan", so a caller that needs a finite number has to check.
bool ParseDouble(std::string_view text, double& result) { return ParseWhole(text, result); }

bool ParseColor(std::string_view text, Color& result) {
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return false;
  // Checked beforehand because std::stoi would also accept blanks and signs, such as "+1".
  if (text.find_first_not_of("0123456789abcdefABCDEF", 1) != std::string_view::npos) return false;
  auto part = [&](size_t place) {
    return static_cast<float>(std::stoi(std::string(text.substr(place, 2)), nullptr, 16)) / 255;
  };
  // "#FF8000" gives 1, 128 / 255 = 0.502 and 0, with an alpha of 1 as none is written.
  result = {part(1), part(3), part(5), text.size() == 9 ? part(7) : 1};
  return true;
}

std::u32string Decode(std::string_view text) {
  std::u32string result;
  for (size_t i = 0; i < text.size();) {
    UChar32 code = 0;
    // The macro moves i on by itself, past one character or one broken sequence.
    U8_NEXT_OR_FFFD(text.data(), i, text.size(), code);
    result += static_cast<char32_t>(code);
  }
  return result;
}

std::string Encode(std::u32string_view text) {
  std::string result;
  for (char32_t code : text) {
    char bytes[U8_MAX_LENGTH];
    size_t length = 0;
    // This macro checks nothing, so the input must hold valid code points.
    U8_APPEND_UNSAFE(bytes, length, code);
    result.append(bytes, length);
  }
  return result;
}

// Broken bytes turn into U+FFFD and come back as other bytes, so the comparison fails; a U+FFFD
// truly in the text survives the round trip.
bool IsUtf8(std::string_view text) { return Encode(Decode(text)) == text; }
int TextLength(std::string_view text) {
  // Counts the bytes that do not continue a character, those not of the form 10xxxxxx; "é" has two
  // bytes and counts once.
  return static_cast<int>(std::count_if(text.begin(), text.end(), [](char c) { return (c & 0xC0) != 0x80; }));
}

std::string Cut(std::string_view text, int from, int count) {
  auto codes = Decode(text);
  if (from < 0 || from > static_cast<int>(codes.size())) ThrowIndex(from, codes.size());
  // A negative count turns into a huge size, which substr limits to the rest of the text. A start
  // equal to the length is allowed and gives an empty text.
  return Encode(std::u32string_view(codes).substr(static_cast<size_t>(from), static_cast<size_t>(count)));
}

std::string Trim(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n\f\v";
  auto first = text.find_first_not_of(blanks);
  if (first == std::string_view::npos) return {};
  return std::string(text.substr(first, text.find_last_not_of(blanks) - first + 1));
}

List<std::string> Split(std::string_view text, std::string_view separator) {
  List<std::string> parts;
  // An empty separator is found everywhere without using up text, so it ends the loop at once.
  // "a,,b" gives "a", "" and "b", and an empty text gives one empty part.
  for (size_t next; (next = text.find(separator)) != std::string_view::npos && !separator.empty();) {
    parts.emplace_back(text.substr(0, next));
    text.remove_prefix(next + separator.size());
  }
  parts.emplace_back(text);
  return parts;
}

List<std::string> SplitEntries(std::string_view text, std::string_view separator) {
  auto parts = Split(text, separator);
  std::erase(parts, "");
  return parts;
}

std::string Join(const List<std::string>& parts, std::string_view separator) {
  std::string result;
  for (size_t i = 0; i < parts.size(); ++i) result.append(i ? separator : "").append(parts.data()[i]);
  return result;
}

std::string Replaced(std::string text, std::string_view old, std::string_view with) {
  if (old.empty()) return text;
  // Goes on behind the inserted text, so replacing "a" with "aa" comes to an end.
  for (size_t place = 0; (place = text.find(old, place)) != std::string::npos; place += with.size())
    text.replace(place, old.size(), with);
  return text;
}

bool Version::TryParse(std::string_view text, Version& result) {
  Version version;
  for (auto& part : Split(text, ".")) {
    int32_t number = 0;
    // An empty part is no number, so "1..2" fails; leading zeros are lost, so "1.02" is written
    // back as "1.2".
    if (!ParseInt(part, number) || number < 0) return false;
    version.numbers.push_back(number);
  }
  if (version.numbers.size() < 2 || version.numbers.size() > 4) return false;
  result = version;
  return true;
}

std::string Version::ToText() const {
  List<std::string> parts;
  for (int number : numbers) parts.push_back(std::to_string(number));
  return Join(parts, ".");
}

// std::nearbyint follows the current rounding mode, by default to the even neighbour: 2.5 gives 2,
// whereas the number pattern "0" shows 3.
float Round(float value) { return std::nearbyint(value); }
double Round(double value) { return std::nearbyint(value); }

bool Near(float a, float b) {
  constexpr float smallest = std::numeric_limits<float>::denorm_min();
  // The tolerance is a millionth of the larger number, so 1000 and 1000.0005 are near but 0 and
  // 1e-9 are not. The tiny lower bound lets 0 equal 0 despite the strict comparison. Two equal
  // infinities are not near, as their difference is NaN.
  return std::fabs(a - b) < std::max(1e-6f * std::max(std::fabs(a), std::fabs(b)), 8 * smallest);
}

}  // namespace engine
