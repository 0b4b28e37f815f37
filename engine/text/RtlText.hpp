#pragma once
#include <algorithm>
#include <span>
#include <string>

namespace engine {

// Prepares right-to-left texts for fields that draw from left to right.
namespace RtlText {

// Letters joined, marks kept, digits of the script if wanted, in the order in which the eye finds them on the screen.
// Brackets are mirrored, so that "{0}" is still there.
std::string Shape(const std::string& text, bool withScriptDigits = true);
// The characters of each line from the last to the first; marks stay behind their letter, tags around their words.
std::string Reverse(const std::string& text);
// Also in joined forms.
bool ContainsRtl(const std::string& text);
// Whether it belongs to the letter before it.
bool IsMark(char32_t code);

// Doing it twice gives the line back.
template <class Character>
void ReverseLine(std::span<Character> line) {
  std::reverse(line.begin(), line.end());
  for (auto from = line.begin(); from != line.end();) {
    auto letter = std::find_if(from, line.end(), [](auto& character) { return !IsMark(character.code); });
    auto end = letter == line.end() ? letter : letter + 1;
    std::reverse(from, end);
    from = end;
  }
}

}  // namespace RtlText

}  // namespace engine
