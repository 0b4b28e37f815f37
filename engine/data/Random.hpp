#pragma once
#include <cstdint>
#include <string>

namespace engine {

// The game's one generator. A seed decides every later draw.
namespace Random {

void Seed(uint64_t seed);
int Below(int end);                // 0 <= n < end
int Range(int from, int end);      // without the end
int Between(int from, int to);     // both included
float Real(float from, float to);  // both included
float Real01();                    // 0 and 1 included
float Fraction();                  // below 1

// From the system, not from the generator.
std::string Bytes(int count);
std::string Guid();

}  // namespace Random

}  // namespace engine

using namespace engine;
