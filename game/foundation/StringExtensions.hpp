#pragma once
#include <string>

#include "engine/core/Vectors.hpp"

namespace Core::Utility {

namespace StringExtensions {
// Minutes and seconds; hours are dropped.
std::string ConvertToReadableTimeFormat(double seconds);
std::string StripVietnameseAccent(const std::string& text);
inline std::string Sanitize(const std::string& text) { return StripVietnameseAccent(text); }
std::string StripWhiteSpace(const std::string& text);    // blanks only
Color ConvertRGBStringToColor(const std::string& rgb);   // "255,128,0"
std::string CalculateMD5Hash(const std::string& input);  // upper case
std::string Reverse(const std::string& text);
// For logs: the whole id of a player alone would open the copy in the cloud.
std::string ShortId(const std::string& id);
// Of Latin letters only, such as those of codes and names.
std::string ToLower(std::string text);
std::string ToUpper(std::string text);
}  // namespace StringExtensions

namespace LevenshteinDistance {
int Compute(const std::string& s, const std::string& t);
int GetDamerauLevenshteinDistance(const std::string& s, const std::string& t);  // refuses empty texts
}  // namespace LevenshteinDistance

}  // namespace Core::Utility
