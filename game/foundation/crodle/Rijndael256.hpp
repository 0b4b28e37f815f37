#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace PellucorGames::CrodleModule {

// Rijndael with blocks and keys of 256 bits. The ciphers of common libraries only know blocks of 128.
class Rijndael256 {
 public:
  static constexpr size_t BlockSize = 32;
  using Block = std::array<uint8_t, BlockSize>;

  explicit Rijndael256(const Block& key);
  Block Encrypt(const Block& plain) const;
  Block Decrypt(const Block& cipher) const;

  // Chained blocks, padded to full length. Decrypting fails on a wrong length or padding.
  std::string EncryptChained(std::string_view plain, const Block& start) const;
  std::optional<std::string> DecryptChained(std::string_view cipher, const Block& start) const;

 private:
  static constexpr int Columns = 8, Rounds = 14;
  using Keys = std::array<uint32_t, Columns*(Rounds + 1)>;
  Keys keys, backwardKeys;
};

}  // namespace PellucorGames::CrodleModule
