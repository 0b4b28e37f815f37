#include "engine/data/Hash.hpp"

#include <openssl/evp.h>

#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"

namespace engine {

std::string Md5(std::string_view bytes) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned length = 0;
  if (!EVP_Digest(bytes.data(), bytes.size(), digest, &length, EVP_md5(), nullptr)) throw Fault("no hash can be made");
  std::string text;
  for (unsigned i = 0; i < length; ++i) {
    constexpr char digits[] = "0123456789abcdef";
    text += {digits[digest[i] >> 4], digits[digest[i] & 15]};
  }
  return text;
}

std::string Md5OfText(std::string_view text) {
  std::string ascii;
  for (char32_t c : Decode(text)) ascii += c < 0x80 ? static_cast<char>(c) : '?';
  return Md5(ascii);
}

std::string Md5OfFile(const std::string& path) {
  try {
    return Md5(Files::Read(path));
  } catch (const std::exception&) {
    return {};
  }
}

std::string ToBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4, '\0');
  // It writes an end mark behind the text, where a string has room for one.
  EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), reinterpret_cast<const unsigned char*>(bytes.data()),
                  static_cast<int>(bytes.size()));
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
  if (text.size() % 4) return std::nullopt;
  size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3);
  uint32_t bits = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    auto value = letters.find(text[i]);
    if (value == std::string_view::npos) {
      if (i < text.size() - padding) return std::nullopt;
      value = 0;
    }
    bits = bits << 6 | static_cast<uint32_t>(value);
    if (i % 4 < 3) continue;
    bytes += {static_cast<char>(bits >> 16), static_cast<char>(bits >> 8), static_cast<char>(bits)};
  }
  for (size_t i = 0; i < padding; ++i)
    if (bytes[bytes.size() - 1 - i]) return std::nullopt;
  bytes.resize(bytes.size() - padding);
  return bytes;
}

}  // namespace engine
