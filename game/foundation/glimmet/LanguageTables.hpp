#pragma once
#include <string>

#include "engine/core/Event.hpp"
#include "engine/core/List.hpp"

namespace PellucorGames::GlimmetModule {

// The texts of each language that was loaded, and the one in use. Lines are "key = text"; what follows the last " // "
// is a comment, and the two characters "\n" stand for a line break.
namespace LanguageTables {

bool Has(const std::string& code);
void Add(const std::string& code, const std::string& lines);
// A text a line with all languages side by side: the key, then English, Turkish, French, German, Spanish and Arabic,
// each after a tab. Where one is missing the English one is shown.
void AddSideBySide(const std::string& lines);
// Raises changed.
void SetCurrent(const std::string& code);
bool HasCurrent();
// Where the language lacks it the English one. False if there is none either.
bool Find(const std::string& key, std::string& text);
// What one of the languages has and another lacks.
List<std::string> Gaps();

inline Event<> changed;

}  // namespace LanguageTables

}  // namespace PellucorGames::GlimmetModule
