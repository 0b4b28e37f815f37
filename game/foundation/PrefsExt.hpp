#pragma once
#include <string>

#include "engine/time/Date.hpp"

namespace Core::Utility {

// Truth values and dates in the preferences.
namespace PrefsExt {
void SetBool(const std::string& key, bool value);
bool GetBool(const std::string& key, bool defaultValue = false);
void SetDate(const std::string& key, const Date& date);
Date GetDate(const std::string& key, const Date& defaultValue = {});
}  // namespace PrefsExt

namespace DateTimeExt {
// Reads back exactly what Convert writes.
bool TryParseDateTime(const std::string& text, Date& date);
std::string Convert(const Date& date);
// All hours, minutes and seconds: "27:05:09".
std::string ToTimeString(TimeSpan span);
}  // namespace DateTimeExt

namespace TimeExtensions {
// A moment within so many days from now whose hour lies strictly inside the window.
Date GenerateRandomRangeDateUsingHours(const Date& startDate, int dayInterval, int hourStartInterval,
                                       int hourEndInterval);
}  // namespace TimeExtensions

}  // namespace Core::Utility
