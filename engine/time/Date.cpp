/*
 * Holds a moment as ticks since the start of year 1, ten million to the second, with a kind that
 * says whether they are UTC or local. Calendar parts, Unix seconds, the stored binary form and
 * texts are all converted to and from this count. Arithmetic and zone changes clamp to the years
 * that can be held, while parts, stored values and texts outside them are refused. The current
 * time comes from the device until SetUtcNow replaces it with a start moment to which the running
 * clock is added.
 */
#include "engine/time/Date.hpp"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>

#include "engine/core/Faults.hpp"
#include "engine/time/Time.hpp"

namespace engine {
namespace {

constexpr int64_t UnixStart = 621355968000000000;  // ticks at 1970
// A little below the limit of int64_t, so that a double rounded near it still converts and its
// negative exists too.
constexpr int64_t LongestSpan = 9200000000000000000;
constexpr int FurthestZone = 15;  // hours from UTC, with those of old times

std::atomic<int64_t> clockStart{-1};  // ticks at the start of the run; below 0 the device tells the time

// Days since 1 January of year 1, which is day 0; 1 January 1970 gives 719162.
int64_t DayNumber(int year, int month, int day) {
  using namespace std::chrono;
  auto days = sys_days(std::chrono::year(year) / month / day).time_since_epoch().count();
  return days + UnixStart / TimeSpan::PerDay;
}

// Ticks that local time is ahead of UTC at this UTC moment: whole minutes, as texts write it. Old zones had seconds.
int64_t LocalOffset(int64_t utcTicks) {
  std::time_t seconds = (utcTicks - UnixStart) / TimeSpan::PerSecond;
  std::tm local{};
  localtime_r(&seconds, &local);
  // Dividing first drops the odd seconds: an offset of 1172 seconds becomes 19 minutes.
  return local.tm_gmtoff / 60 * TimeSpan::PerMinute;
}

int64_t Within(int64_t ticks) { return std::clamp<int64_t>(ticks, 0, Date::LastTick); }

Date LocalAt(int64_t utcTicks) { return {Within(utcTicks + LocalOffset(utcTicks)), DateKind::Local}; }

// Takes exactly this many digits off the front. On failure the text is left as it was, though the
// number may have changed.
bool ReadNumber(std::string_view& text, size_t digits, int& number) {
  if (text.size() < digits) return false;
  number = 0;
  for (size_t i = 0; i < digits; ++i) {
    if (text[i] < '0' || text[i] > '9') return false;
    number = number * 10 + (text[i] - '0');
  }
  text.remove_prefix(digits);
  return true;
}

// Takes the character only if it is there, so callers can try optional parts one after another.
bool Skip(std::string_view& text, char expected) {
  if (text.empty() || text.front() != expected) return false;
  text.remove_prefix(1);
  return true;
}

}  // namespace

TimeSpan TimeSpan::FromTicks(double ticks) {
  constexpr double longest = LongestSpan;
  // Clamped before rounding, because llround has no defined result for values beyond its range;
  // NaN becomes 0.
  return {std::isnan(ticks) ? 0 : std::llround(std::clamp(ticks, -longest, longest))};
}

TimeSpan TimeSpan::operator+(TimeSpan other) const {
  int64_t sum = 0;
  // Only two spans of the same sign can overflow, so the sign of one tells which end to stop at.
  if (__builtin_add_overflow(ticks, other.ticks, &sum)) sum = ticks > 0 ? LongestSpan : -LongestSpan;
  return {std::clamp(sum, -LongestSpan, LongestSpan)};
}

Date Date::Of(int year, int month, int day, int hour, int minute, int second, DateKind kind) {
  // Squeezed into a byte, month 257 would become 1 and pass ok(), hence the tests of the plain
  // numbers below. ok() itself refuses days such as 30 February.
  std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                   std::chrono::day(static_cast<unsigned>(day))};
  // The calendar keeps a month and a day in one byte each.
  if (!date.ok() || year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > 31 || hour < 0 ||
      hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59)
    throw OutOfRange("there is no such date");
  int64_t seconds = (hour * 60 + minute) * 60 + second;
  return {DayNumber(year, month, day) * TimeSpan::PerDay + seconds * TimeSpan::PerSecond, kind};
}

Date Date::UtcNow() {
  // Read once into a local, so that the test and the sum use the same value even if another thread
  // sets it in between.
  if (int64_t start = clockStart; start >= 0)
    return Date{start, DateKind::Utc} + TimeSpan::FromSeconds(Clock::SinceStart());
  using namespace std::chrono;
  auto since = duration_cast<duration<int64_t, std::ratio<1, 10000000>>>(system_clock::now().time_since_epoch());
  return {UnixStart + since.count(), DateKind::Utc};
}

Date Date::Now() { return UtcNow().ToLocal(); }
// Stores the moment at which the clock stood at zero. Set to 12:00:00 after 30 seconds of running,
// it keeps 11:59:30, and ten seconds later UtcNow gives 12:00:10.
void Date::SetUtcNow(const Date& now) { clockStart = (now.ToUtc() - TimeSpan::FromSeconds(Clock::SinceStart())).ticks; }

Date Date::FromUnixSeconds(int64_t seconds) {
  // The limits are in seconds so that clamping comes before the multiplication, which could
  // overflow otherwise.
  constexpr int64_t first = -UnixStart / TimeSpan::PerSecond, last = (LastTick - UnixStart) / TimeSpan::PerSecond;
  return {UnixStart + std::clamp(seconds, first, last) * TimeSpan::PerSecond, DateKind::Utc};
}

DateParts Date::Parts() const {
  using namespace std::chrono;
  year_month_day date{sys_days(days(ticks / TimeSpan::PerDay - UnixStart / TimeSpan::PerDay))};
  // Second of the day, without the fraction: 3725 splits into 1 hour, 2 minutes and 5 seconds.
  auto second = static_cast<int>(ticks % TimeSpan::PerDay / TimeSpan::PerSecond);
  return {static_cast<int>(date.year()),
          static_cast<int>(static_cast<unsigned>(date.month())),
          static_cast<int>(static_cast<unsigned>(date.day())),
          second / 3600,
          second / 60 % 60,
          second % 60};
}

// Sunday is 0. Day 0 was a Monday, hence the 1 that is added.
int Date::DayOfWeek() const { return static_cast<int>((ticks / TimeSpan::PerDay + 1) % 7); }

TimeSpan Date::UtcOffset() const {
  if (kind == DateKind::Utc) return {};
  // The offset depends on the UTC moment, which depends on the offset: two steps settle it.
  return {LocalOffset(ticks - LocalOffset(ticks))};
}

// An unspecified date counts as local here, whereas ToLocal takes it for UTC.
Date Date::ToUtc() const { return {Within(ticks - UtcOffset().ticks), DateKind::Utc}; }
Date Date::ToLocal() const { return kind == DateKind::Local ? *this : LocalAt(ticks); }

// The two top bits hold the kind and the other 62 the ticks. A local date is stored as its UTC
// moment, so it means the same moment when read in another zone.
int64_t Date::ToBinary() const {
  if (kind != DateKind::Local) return ticks | (kind == DateKind::Utc ? int64_t{1} << 62 : 0);
  // Not clamped as in ToUtc, since the local time would otherwise not come back the same. A
  // negative value wraps within the 62 bits, and FromBinary undoes that.
  int64_t utc = ticks - UtcOffset().ticks;
  return static_cast<int64_t>((static_cast<uint64_t>(utc) & 0x3FFFFFFFFFFFFFFF) | 0x8000000000000000);
}

Date Date::FromBinary(int64_t binary) {
  auto bits = static_cast<uint64_t>(binary);
  auto ticks = static_cast<int64_t>(bits & 0x3FFFFFFFFFFFFFFF);
  bool isLocal = bits >> 63;
  // The UTC ticks of the first and last local moments may lie outside the years.
  if (isLocal && ticks > 0x3FFFFFFFFFFFFFFF - TimeSpan::PerDay) ticks -= 0x4000000000000000;
  if (ticks > LastTick + (isLocal ? TimeSpan::PerDay : 0))
    throw BadFormat("a stored date lies outside the years 1 to 9999");
  if (isLocal) return LocalAt(ticks);
  return {ticks, bits >> 62 ? DateKind::Utc : DateKind::Unspecified};
}

// Reads year-month-day, then optionally a time, a fraction and a zone. The result is written only
// if the whole text was used up.
bool Date::TryParse(std::string_view text, Date& result) {
  DateParts p;
  if (!ReadNumber(text, 4, p.year) || !Skip(text, '-') || !ReadNumber(text, 2, p.month) || !Skip(text, '-') ||
      !ReadNumber(text, 2, p.day))
    return false;
  int64_t fraction = 0;
  if (Skip(text, 'T') || Skip(text, ' ')) {
    if (!ReadNumber(text, 2, p.hour) || !Skip(text, ':') || !ReadNumber(text, 2, p.minute)) return false;
    if (Skip(text, ':') && !ReadNumber(text, 2, p.second)) return false;
    if (Skip(text, '.')) {
      int digit = 0;
      int64_t unit = TimeSpan::PerSecond / 10;
      if (text.empty() || text.front() < '0' || text.front() > '9') return false;
      // ".25" adds 2 * 1000000 + 5 * 100000 = 2500000 ticks. From the eighth digit on the unit is
      // 0, so further digits are read but add nothing.
      for (; ReadNumber(text, 1, digit); unit /= 10) fraction += digit * unit;
    }
  }
  Date date;
  try {
    date = Of(p.year, p.month, p.day, p.hour, p.minute, p.second);
  } catch (const Fault&) {
    return false;
  }
  date.ticks += fraction;
  if (Skip(text, 'Z')) {
    date.kind = DateKind::Utc;
  } else if (!text.empty()) {
    // The sign is noted before Skip takes it off the text.
    int sign = text.front() == '-' ? -1 : 1, hours = 0, minutes = 0;
    if (!Skip(text, '+') && !Skip(text, '-')) return false;
    if (!ReadNumber(text, 2, hours) || !Skip(text, ':') || !ReadNumber(text, 2, minutes)) return false;
    if (hours > FurthestZone || minutes > 59) return false;
    // "12:00+02:00" is 10:00 UTC, which is then turned into the device's local time; the written
    // offset itself is not kept.
    date = LocalAt(date.ticks - sign * (hours * 60 + minutes) * TimeSpan::PerMinute);
  }
  if (text.empty()) result = date;
  return text.empty();
}

Date Date::Parse(std::string_view text) {
  Date result;
  if (!TryParse(text, result)) throw BadFormat("\"" + std::string(text) + "\" is no date");
  return result;
}

// Added as spans, which stop at their limit instead of overflowing, and then clamped to the years
// a date can hold.
Date Date::operator+(TimeSpan span) const { return {Within((TimeSpan{ticks} + span).ticks), kind}; }

}  // namespace engine
