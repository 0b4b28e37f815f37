#pragma once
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

}  // namespace RtlText

}  // namespace engine
