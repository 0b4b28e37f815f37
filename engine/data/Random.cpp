/*
 * Draws the game's numbers from one seedable generator, while raw bytes and identifiers come from
 * the system and ignore the seed.
 */
#include "engine/data/Random.hpp"

#include <openssl/rand.h>

#include <cmath>
#include <random>

#include "engine/core/Faults.hpp"
#include "engine/data/Hash.hpp"

namespace engine {
namespace {

std::mt19937_64& Generator() {
  static std::mt19937_64 generator{std::random_device{}()};
  return generator;
}

}  // namespace

void Random::Seed(uint64_t seed) { Generator().seed(seed); }
int Random::Below(int end) { return Range(0, end); }

int Random::Range(int from, int end) {
  if (end <= from) throw OutOfRange("a random number from an empty range");
  return Between(from, end - 1);
}

int Random::Between(int from, int to) {
  if (to < from) throw OutOfRange("a random number from an empty range");
  // Widened to 64 bits before subtracting, as the full range of int holds 4294967296 values, more
  // than an int can count.
  auto count = static_cast<uint64_t>(static_cast<int64_t>(to) - from) + 1;
  return static_cast<int>(from + static_cast<int64_t>(Generator()() % count));
}

float Random::Real01() { return static_cast<float>(static_cast<double>(Generator()() >> 40) / 16777215.0); }
float Random::Real(float from, float to) { return std::lerp(from, to, Real01()); }
// The top 24 bits give at most 16777215, and a float holds 16777215/16777216 exactly, so nothing
// rounds up to 1.
float Random::Fraction() { return static_cast<float>(Generator()() >> 40) / 16777216.0f; }

std::string Random::Bytes(int count) {
  std::string bytes(static_cast<size_t>(count), '\0');
  if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), count) != 1)
    throw Fault("the system gives no random bytes");
  return bytes;
}

std::string Random::Guid() {
  auto bytes = Bytes(16);
  bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40);
  bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);
  auto text = ToHex(bytes);
  // Each place counts the hyphens already put in: 13 is 12 digits and one hyphen.
  for (size_t place : {8, 13, 18, 23}) text.insert(place, 1, '-');
  return text;
}

}  // namespace engine
