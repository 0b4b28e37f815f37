#pragma once
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// A length of time in ticks of 100 ns.
struct TimeSpan {
  static constexpr int64_t PerMillisecond = 10000, PerSecond = 10000000, PerMinute = 60 * PerSecond,
                           PerHour = 60 * PerMinute, PerDay = 24 * PerHour;
  int64_t ticks = 0;

  // To the nearest tick; what is too long for a span becomes the longest one.
  static TimeSpan FromTicks(double ticks);
  static TimeSpan FromDays(double days) { return FromTicks(days * PerDay); }
  static TimeSpan FromHours(double hours) { return FromTicks(hours * PerHour); }
  static TimeSpan FromMinutes(double minutes) { return FromTicks(minutes * PerMinute); }
  static TimeSpan FromSeconds(double seconds) { return FromTicks(seconds * PerSecond); }
  double TotalHours() const { return static_cast<double>(ticks) / PerHour; }
  double TotalMinutes() const { return static_cast<double>(ticks) / PerMinute; }
  double TotalSeconds() const { return static_cast<double>(ticks) / PerSecond; }
  // The parts of its text form; all bear its sign.
  int Days() const { return static_cast<int>(ticks / PerDay); }
  int Hours() const { return static_cast<int>(ticks / PerHour % 24); }
  int Minutes() const { return static_cast<int>(ticks / PerMinute % 60); }
  int Seconds() const { return static_cast<int>(ticks / PerSecond % 60); }

  auto operator<=>(const TimeSpan&) const = default;
  TimeSpan operator+(TimeSpan other) const;
  TimeSpan operator-(TimeSpan other) const { return *this + -other; }
  TimeSpan operator-() const { return {-ticks}; }
};

enum class DateKind { Unspecified, Utc, Local };

struct DateParts {
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
};

// A moment: ticks of 100 ns since the year 1, and whose clock they are of. The default is the earliest moment.
struct Date {
  int64_t ticks = 0;
  DateKind kind = DateKind::Unspecified;

  static constexpr int64_t LastTick = 3155378975999999999;  // the end of the year 9999

  static Date Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
                 DateKind kind = DateKind::Unspecified);
  // Of the device, and for dates only: it may jump. In scripted runs, or once set, it goes with Clock::SinceStart.
  static Date UtcNow();
  static Date Now();
  static void SetUtcNow(const Date& now);
  static Date FromUnixSeconds(int64_t seconds);

  DateParts Parts() const;
  int DayOfWeek() const;  // Sunday is 0
  Date DayStart() const { return {ticks - ticks % TimeSpan::PerDay, kind}; }
  // An unspecified one counts as local when it is asked for UTC, and as UTC when it is asked for local time.
  Date ToUtc() const;
  Date ToLocal() const;
  TimeSpan UtcOffset() const;  // what ToUtc takes off

  // The ticks with the kind in the top two bits, as stores keep it; local time is kept as UTC ticks.
  int64_t ToBinary() const;
  static Date FromBinary(int64_t binary);
  // Round trip: "2026-12-22T10:15:30.1234567Z". Throws BadFormat.
  static Date Parse(std::string_view text);
  static bool TryParse(std::string_view text, Date& result);

  // Ends stay within the years 1 to 9999.
  Date operator+(TimeSpan span) const;
  Date operator-(TimeSpan span) const { return *this + -span; }
  TimeSpan operator-(const Date& other) const { return {ticks - other.ticks}; }
  bool operator==(const Date& other) const { return ticks == other.ticks; }
  std::strong_ordering operator<=>(const Date& other) const { return ticks <=> other.ticks; }
};

}  // namespace engine

using namespace engine;
