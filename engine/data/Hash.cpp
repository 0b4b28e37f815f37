/*
 * Makes MD5 digests as hex text and converts bytes to and from Base64, using OpenSSL for both. The
 * text and file variants prepare their bytes and pass them to Md5, which ends in ToHex.
 */
#include "engine/data/Hash.hpp"

#include <openssl/evp.h>

#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"

namespace engine {

std::string Md5(std::string_view bytes) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned length = 0;
  if (!EVP_Digest(bytes.data(), bytes.size(), digest, &length, EVP_md5(), nullptr)) throw Fault("no hash can be made");
  return ToHex({reinterpret_cast<char*>(digest), length});
}

std::string Md5OfText(std::string_view text) {
  std::string ascii;
  // Decoding first gives one "?" for a character of several bytes, not one for each byte.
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

std::string ToHex(std::string_view bytes) {
  constexpr char digits[] = "0123456789abcdef";
  std::string text;
  // Without the cast a byte above 127 could become a negative index.
  for (char c : bytes) text += {digits[static_cast<unsigned char>(c) >> 4], digits[c & 15]};
  return text;
}

std::string ToBase64(std::string_view bytes) {
  // Every three bytes begun take four characters: 4 bytes need (4 + 2) / 3 * 4 = 8.
  std::string text((bytes.size() + 2) / 3 * 4, '\0');
  // It writes an end mark behind the text, where a string has room for one.
  EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), reinterpret_cast<const unsigned char*>(bytes.data()),
                  static_cast<int>(bytes.size()));
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  std::string bytes(text.size() / 4 * 3, '\0');
  int length = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                               reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
  if (length < 0) return std::nullopt;
  // The decoder counts padding as zero bytes: "TQ==" yields 3, and taking off 2 leaves 1.
  bytes.resize(static_cast<size_t>(length) - (text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0));
  // It also takes texts with blanks around or signs of the end within.
  return ToBase64(bytes) == text ? std::optional(bytes) : std::nullopt;
}

}  // namespace engine
