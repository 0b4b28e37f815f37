#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// 32 lower-case digits.
std::string Md5(std::string_view bytes);
// Of a text's ASCII form, "?" for every other character.
std::string Md5OfText(std::string_view text);
// Empty when the file cannot be read.
std::string Md5OfFile(const std::string& path);

// Two lower-case digits a byte.
std::string ToHex(std::string_view bytes);
std::string ToBase64(std::string_view bytes);
// None if it is not exactly that.
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace engine

using namespace engine;
