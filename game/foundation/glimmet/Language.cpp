/*
 * Translates between Language values and the code strings. Both directions read one array in which
 * a code's place is its enumerator's number, so a new language must take the same place in the
 * enumeration and in the array.
 */
#include "game/foundation/glimmet/Language.hpp"

#include "game/foundation/StringExtensions.hpp"

namespace PellucorGames::GlimmetModule {

ENUMERATION(Language, English, Turkish, French, German, Spanish, Arabic, Hindi, Japanese, ChineseSimplified,
            ChineseTraditional, Croatian, Danish, Dutch, Filipino, Finnish, Greek, Hebrew, Hungarian, Indonesian,
            Italian, Korean, Malay, Norwegian, Polish, Portuguese, Romanian, Russian, Serbian, Swedish, Thai, Ukrainian,
            Urdu, Vietnamese)
RECORD(Locale, Code, Name, NativeName)

namespace {

const std::string codes[] = {"en", "tr", "fr",  "de", "es", "ar", "hi", "ja", "zh", "zh-TW", "hr",
                             "da", "nl", "fil", "fi", "el", "he", "hu", "id", "it", "ko",    "ms",
                             "no", "pl", "pt",  "ro", "ru", "sr", "sv", "th", "uk", "ur",    "vi"};

}  // namespace

const std::string& LanguageInfo::CodeOf(Language language) {
  // The cast turns a negative number into a huge one, so one comparison guards both ends: -1 and
  // 33 both give "en".
  auto place = static_cast<size_t>(language);  // configurations may hold any number
  return codes[place < std::size(codes) ? place : 0];
}

// A match at place 9 gives ChineseTraditional, for "ZH-tw" as well. Without a match, language
// keeps its former value.
bool LanguageInfo::FromCode(const std::string& code, Language& language) {
  using Core::Utility::StringExtensions::ToLower;
  for (size_t i = 0; i < std::size(codes); ++i)
    if (ToLower(codes[i]) == ToLower(code)) {
      language = static_cast<Language>(i);
      return true;
    }
  return false;
}

}  // namespace PellucorGames::GlimmetModule
