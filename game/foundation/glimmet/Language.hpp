#pragma once
#include <string>

#include "engine/core/Table.hpp"

namespace PellucorGames::GlimmetModule {

enum class Language : int32_t {
  English,
  Turkish,
  French,
  German,
  Spanish,
  Arabic,
  Hindi,
  Japanese,
  ChineseSimplified,
  ChineseTraditional,
  Croatian,
  Danish,
  Dutch,
  Filipino,
  Finnish,
  Greek,
  Hebrew,
  Hungarian,
  Indonesian,
  Italian,
  Korean,
  Malay,
  Norwegian,
  Polish,
  Portuguese,
  Romanian,
  Russian,
  Serbian,
  Swedish,
  Thai,
  Ukrainian,
  Urdu,
  Vietnamese
};

namespace LanguageInfo {
const std::string& CodeOf(Language language);
// Without regard to case. False if there is no such language.
bool FromCode(const std::string& code, Language& language);
}  // namespace LanguageInfo

// A language that the build knows.
struct Locale {
  std::string Code, Name, NativeName;
  bool operator==(const Locale&) const = default;
};

}  // namespace PellucorGames::GlimmetModule
