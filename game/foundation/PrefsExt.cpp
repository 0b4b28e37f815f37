/*
 * Stores truth values and dates as plain preferences, turns dates and spans into text, and picks
 * random moments inside a window of hours. Reading a stored date falls back to the caller's
 * default instead of throwing when the number cannot be used.
 */
#include "game/foundation/PrefsExt.hpp"

#include "engine/core/Log.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/data/Random.hpp"
#include "game/foundation/DateTimeUtility.hpp"

namespace Core::Utility {

void PrefsExt::SetBool(const std::string& key, bool value) { Preferences::SetInt(key, value ? 1 : 0); }
bool PrefsExt::GetBool(const std::string& key, bool defaultValue) {
  // Only 1 counts as true; another stored number, such as 2, reads as false.
  return Preferences::GetInt(key, defaultValue ? 1 : 0) == 1;
}
void PrefsExt::SetDate(const std::string& key, const Date& date) {
  Preferences::SetText(key, std::to_string(date.ToBinary()));
}

Date PrefsExt::GetDate(const std::string& key, const Date& defaultValue) {
  int64_t binary = 0;
  // Text that is no integer gives the default without a log line. A number that is no valid date
  // is logged below.
  if (!ParseInt64(Preferences::GetText(key), binary)) return defaultValue;
  try {
    return Date::FromBinary(binary);
  } catch (const std::exception& fault) {
    LogOf("Preferences").Error(fault.what());
    return defaultValue;
  }
}

bool DateTimeExt::TryParseDateTime(const std::string& text, Date& date) {
  // Clears what the caller had in it, so an old date is not mistaken for a parsed one.
  date = {};
  return Date::TryParse(text, date);
}

std::string DateTimeExt::Convert(const Date& date) { return Format("{0:O}", date); }

std::string DateTimeExt::ToTimeString(TimeSpan span) {
  if (span.ticks < 0) return "00:00:00";
  // Total hours, so days are not lost: 1 day and 3 hours show as 27. The hours are not padded.
  return Format("{0}:{1:00}:{2:00}", static_cast<int>(span.TotalHours()), span.Minutes(), span.Seconds());
}

Date TimeExtensions::GenerateRandomRangeDateUsingHours(const Date&, int dayInterval, int hourStartInterval,
                                                       int hourEndInterval) {
  auto span = TimeSpan::FromDays(dayInterval);
  auto now = PellucorGames::Jorbitt::Utilities::DateTimeUtility::Now();
  // Both bounds are exclusive: 9 and 18 allow the hours 10 to 17. A window of 9 and 10 allows none
  // and ends in the error below.
  int first = std::max(hourStartInterval + 1, 0), last = std::min(hourEndInterval - 1, 23);
  if (first > last || span.ticks <= 0) {
    LogOf("TimeExtensions").Error("no hour lies inside the window, or there is no day to choose from");
    return now + span;
  }
  // Draws until the hour fits. The span is at least one day, 1440 minutes, so an allowed hour can
  // always come up.
  for (;;) {
    auto date = now + TimeSpan::FromMinutes(Random::Below(static_cast<int>(span.TotalMinutes())));
    int hour = date.Parts().hour;
    if (hour >= first && hour <= last) return date;
  }
}

}  // namespace Core::Utility
