/*
 * Keeps loaded texts in one store for the whole program and looks them up by key. Texts come in
 * two ways: as lines for one language, or as a sheet with several languages side by side, and the
 * two are stored apart. SetCurrent records a code without asking whether its texts are there and
 * then tells the listeners, so the texts have to be added first if the listeners are to find them.
 */
#include "game/foundation/glimmet/LanguageTables.hpp"

#include <set>
#include <unordered_map>

#include "engine/data/Format.hpp"

namespace PellucorGames::GlimmetModule {
namespace {

using Texts = std::unordered_map<std::string, std::string>;

constexpr const char* Columns[] = {"en", "tr", "fr", "de", "es", "ar"};

struct Tables {
  std::unordered_map<std::string, Texts> languages, sideBySide;
  std::string current;
};

// Built on first use and never deleted, so static objects can still use it while the program
// starts or ends.
Tables& All() {
  static auto& tables = *new Tables;
  return tables;
}

// Splits at the first " = " and cuts at the last " // ": "a = b = c // note" stores "b = c" under
// "a". A line without the separator is skipped, and a repeated key overwrites the earlier text.
void AddLine(std::string_view line, Texts& texts) {
  constexpr std::string_view separator = " = ", comment = " // ";
  auto place = line.find(separator);
  if (place == std::string_view::npos) return;
  auto text = line.substr(place + separator.size());
  if (auto mark = text.rfind(comment); mark != std::string_view::npos) text = text.substr(0, mark);
  texts[Trim(line.substr(0, place))] = Replaced(Trim(text), "\\n", "\n");
}

// An empty text counts as missing, so that Find goes on to its next source. On failure text is
// left alone.
bool FindIn(const std::unordered_map<std::string, Texts>& tables, const std::string& code, const std::string& key,
            std::string& text) {
  auto language = tables.find(code);
  if (language == tables.end()) return false;
  auto found = language->second.find(key);
  if (found == language->second.end() || found->second.empty()) return false;
  text = found->second;
  return true;
}

}  // namespace

bool LanguageTables::Has(const std::string& code) { return All().languages.contains(code); }

void LanguageTables::Add(const std::string& code, const std::string& lines) {
  constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";
  // Creates the table even when there are no lines, after which Has is true for the code.
  auto& texts = All().languages[code];
  for (size_t from = lines.starts_with(ByteOrderMark) ? ByteOrderMark.size() : 0; from < lines.size();) {
    // With "\r\n" an empty piece arises between the two characters, which AddLine skips.
    auto end = std::min(lines.find_first_of("\r\n", from), lines.size());
    AddLine(std::string_view(lines).substr(from, end - from), texts);
    from = end + 1;
  }
}

void LanguageTables::SetCurrent(const std::string& code) {
  All().current = code;
  changed.RaiseGuarded();
}

void LanguageTables::AddSideBySide(const std::string& lines) {
  for (auto& line : Split(lines, "\n")) {
    auto cells = Split(line, "\t");
    // Cell 1 belongs to "en" and cell 6 to "ar"; cells after that are ignored, and a short row
    // fills fewer languages.
    for (int i = 1; i < std::min<int>(cells.Count(), std::size(Columns) + 1); ++i)
      All().sideBySide[Columns[i - 1]][cells[0]] = Replaced(Trim(cells[i]), "\\n", "\n");
  }
}

bool LanguageTables::HasCurrent() { return Has(All().current); }

// With "fr" in use the order is French lines, French sheet, English lines, English sheet.
bool LanguageTables::Find(const std::string& key, std::string& text) {
  auto& tables = All();
  return FindIn(tables.languages, tables.current, key, text) || FindIn(tables.sideBySide, tables.current, key, text) ||
         FindIn(tables.languages, Columns[0], key, text) || FindIn(tables.sideBySide, Columns[0], key, text);
}

// Gathers the keys of all languages first and then asks each language for each of them. The sheet
// is left out, and an empty text is reported as a gap.
List<std::string> LanguageTables::Gaps() {
  auto& languages = All().languages;
  std::set<std::string> keys;
  for (auto& [code, texts] : languages)
    for (auto& [key, text] : texts) keys.insert(key);
  List<std::string> gaps;
  std::string text;
  for (auto& key : keys)
    for (auto& [code, texts] : languages)
      if (!FindIn(languages, code, key, text)) gaps.push_back("the language " + code + " lacks the text " + key);
  return gaps;
}

}  // namespace PellucorGames::GlimmetModule
