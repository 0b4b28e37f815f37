/*
 * Encrypts and decrypts blocks of 32 bytes with a key of 32 bytes, and chains such blocks for
 * texts of any length. This is Rijndael with a block of 256 bits; AES has blocks of 128 bits and
 * cannot stand in for it. The constructor spreads the key into round keys for both directions, and
 * Run goes through the rounds with tables that substitute and mix in one look-up. After
 * construction the keys are only read, so one cipher serves for many blocks.
 */
#include "game/foundation/crodle/Rijndael256.hpp"

#include <algorithm>

namespace PellucorGames::CrodleModule {
namespace {

// How far each row of the state is shifted.
constexpr int Shifts[4] = {0, 1, 3, 4};

// Doubles in the field of 256 elements: a bit that falls out at the top is folded back in. 0x57
// gives 0xAE, 0x80 gives 0x1B.
uint8_t Double(uint8_t x) { return static_cast<uint8_t>(x << 1 ^ (x & 0x80 ? 0x1B : 0)); }

// Adds up the doublings of x for the bits set in y, where adding is an exclusive or. 0x57 times 3
// is 0x57 ^ 0xAE = 0xF9.
uint8_t Times(uint8_t x, uint8_t y) {
  uint8_t product = 0;
  for (; y; y >>= 1, x = Double(x))
    if (y & 1) product ^= x;
  return product;
}

// Row 0 lies in the lowest byte, whatever the byte order of the machine.
uint32_t Word(uint8_t a, uint8_t b, uint8_t c, uint8_t d) {
  return static_cast<uint32_t>(a) | static_cast<uint32_t>(b) << 8 | static_cast<uint32_t>(c) << 16 |
         static_cast<uint32_t>(d) << 24;
}
uint8_t Byte(uint32_t word, int row) { return static_cast<uint8_t>(word >> (8 * row)); }
// Moves each byte up by the given rows: 0x04030201 turned by 1 is 0x03020104. Zero is taken apart
// because a shift by 32 bits is undefined.
uint32_t Turn(uint32_t word, int rows) { return rows ? word << (8 * rows) | word >> (32 - 8 * rows) : word; }

// Substitution and mixing of one byte, for row 0; other rows turn the result.
struct Tables {
  uint8_t box[256], inverseBox[256];
  uint32_t mixed[256], inverseMixed[256];

  Tables() {
    uint8_t p = 1, q = 1;  // q is always the inverse of p
    do {
      // Each step multiplies p by 3 and divides q by 3, so p meets every byte but zero once before
      // it is 1 again.
      p = static_cast<uint8_t>(p ^ Double(p));
      q ^= static_cast<uint8_t>(q << 1), q ^= static_cast<uint8_t>(q << 2), q ^= static_cast<uint8_t>(q << 4);
      if (q & 0x80) q ^= 0x09;
      auto turned = [q](int bits) { return static_cast<uint8_t>(q << bits | q >> (8 - bits)); };
      box[p] = q ^ turned(1) ^ turned(2) ^ turned(3) ^ turned(4) ^ 0x63;
    } while (p != 1);
    // Zero has no inverse, and the loop never comes to it.
    box[0] = 0x63;
    // Must be complete before the next loop, which looks up inverseBox at every place.
    for (int i = 0; i < 256; ++i) inverseBox[box[i]] = static_cast<uint8_t>(i);
    for (int i = 0; i < 256; ++i) {
      uint8_t s = box[i], v = inverseBox[i];
      mixed[i] = Word(Times(s, 2), s, s, Times(s, 3));
      inverseMixed[i] = Word(Times(v, 14), Times(v, 9), Times(v, 13), Times(v, 11));
    }
  }
};
// Filled when the program starts, so no cipher may be built in the static initialisation of
// another file: the tables could still be empty.
const Tables tables;

uint32_t Substitute(uint32_t word) {
  return Word(tables.box[Byte(word, 0)], tables.box[Byte(word, 1)], tables.box[Byte(word, 2)],
              tables.box[Byte(word, 3)]);
}

using State = std::array<uint32_t, 8>;

State Load(const Rijndael256::Block& block, const uint32_t* key) {
  State state;
  for (size_t i = 0; i < 8; ++i)
    state[i] = Word(block[4 * i], block[4 * i + 1], block[4 * i + 2], block[4 * i + 3]) ^ key[i];
  return state;
}

// One direction goes with the shifts, the other against them.
template <int Direction>
Rijndael256::Block Run(const Rijndael256::Block& block, const uint32_t* key, int rounds, const uint32_t* mixed,
                       const uint8_t* box) {
  State state = Load(block, key), next;
  // The added 8 keeps the index from going below zero: against the shifts, column 0 in row 3 reads
  // column 0 - 4 + 8 = 4.
  auto from = [&](int column, int row) {
    return Byte(state[static_cast<size_t>(column + Direction * Shifts[row] + 8) % 8], row);
  };
  for (int round = 1; round < rounds; ++round) {
    key += 8;
    for (int i = 0; i < 8; ++i)
      next[static_cast<size_t>(i)] = mixed[from(i, 0)] ^ Turn(mixed[from(i, 1)], 1) ^ Turn(mixed[from(i, 2)], 2) ^
                                     Turn(mixed[from(i, 3)], 3) ^ key[i];
    // Every new column reads four old ones, so the state is replaced only when the whole round is
    // done.
    state = next;
  }
  // The last round substitutes and shifts but does not mix, so it takes the plain box.
  key += 8;
  Rijndael256::Block result;
  for (int i = 0; i < 8; ++i)
    for (int row = 0; row < 4; ++row) result[static_cast<size_t>(4 * i + row)] = box[from(i, row)] ^ Byte(key[i], row);
  return result;
}

Rijndael256::Block BlockAt(std::string_view bytes, size_t place) {
  Rijndael256::Block block;
  for (size_t i = 0; i < block.size(); ++i) block[i] = static_cast<uint8_t>(bytes[place + i]);
  return block;
}

}  // namespace

Rijndael256::Rijndael256(const Block& key) {
  for (size_t i = 0; i < 8; ++i) keys[i] = Word(key[4 * i], key[4 * i + 1], key[4 * i + 2], key[4 * i + 3]);
  uint8_t constant = 1;
  for (size_t i = 8; i < keys.size(); ++i) {
    uint32_t word = keys[i - 1];
    // The first word of each eight is turned, substituted and given the round constant; the fifth
    // is only substituted.
    if (i % 8 == 0) {
      word = Substitute(Turn(word, 3)) ^ constant;
      constant = Double(constant);
    } else if (i % 8 == 4) {
      word = Substitute(word);
    }
    keys[i] = keys[i - 8] ^ word;
  }
  // Decryption takes the rounds from the end, with keys mixed the other way.
  for (int round = 0; round <= Rounds; ++round)
    for (int i = 0; i < Columns; ++i) {
      uint32_t word = keys[static_cast<size_t>((Rounds - round) * Columns + i)];
      if (round > 0 && round < Rounds) {
        uint32_t mixed = 0;
        // inverseMixed undoes a substitution before it mixes. Going through box first cancels
        // that, and only the mixing is left.
        for (int row = 0; row < 4; ++row) mixed ^= Turn(tables.inverseMixed[tables.box[Byte(word, row)]], row);
        word = mixed;
      }
      backwardKeys[static_cast<size_t>(round * Columns + i)] = word;
    }
}

Rijndael256::Block Rijndael256::Encrypt(const Block& plain) const {
  return Run<1>(plain, keys.data(), Rounds, tables.mixed, tables.box);
}
Rijndael256::Block Rijndael256::Decrypt(const Block& cipher) const {
  return Run<-1>(cipher, backwardKeys.data(), Rounds, tables.inverseMixed, tables.inverseBox);
}

std::string Rijndael256::EncryptChained(std::string_view plain, const Block& start) const {
  // From 1 to 32, never 0: 10 bytes get 22 more, each of the value 22, and a text of exactly 32
  // bytes gets a whole block. So the last byte always tells how much to take off.
  size_t padding = BlockSize - plain.size() % BlockSize;
  std::string padded(plain), cipher;
  padded.append(padding, static_cast<char>(padding));
  cipher.reserve(padded.size());
  Block last = start;
  for (size_t place = 0; place < padded.size(); place += BlockSize) {
    Block block = BlockAt(padded, place);
    // Each block is mixed with the cipher block before it, the first one with the start block.
    for (size_t i = 0; i < BlockSize; ++i) block[i] ^= last[i];
    last = Encrypt(block);
    cipher.append(last.begin(), last.end());
  }
  return cipher;
}

std::optional<std::string> Rijndael256::DecryptChained(std::string_view cipher, const Block& start) const {
  if (cipher.empty() || cipher.size() % BlockSize) return std::nullopt;
  std::string plain;
  plain.reserve(cipher.size());
  Block last = start;
  for (size_t place = 0; place < cipher.size(); place += BlockSize) {
    Block block = BlockAt(cipher, place), decrypted = Decrypt(block);
    for (size_t i = 0; i < BlockSize; ++i) plain += static_cast<char>(decrypted[i] ^ last[i]);
    // The chain goes on with the cipher block as it was read, not with its plain text.
    last = block;
  }
  auto padding = static_cast<uint8_t>(plain.back());
  // The padding must be 1 to 32 and all its bytes alike: a last byte of 22 asks for 22 bytes of
  // that value. Anything else gives none.
  if (padding == 0 || padding > BlockSize) return std::nullopt;
  if (!std::all_of(plain.end() - padding, plain.end(), [&](char c) { return static_cast<uint8_t>(c) == padding; }))
    return std::nullopt;
  plain.resize(plain.size() - padding);
  return plain;
}

}  // namespace PellucorGames::CrodleModule
