/*
 * Turns a bad index into an OutOfRange naming index and count.
 */
#include "engine/core/List.hpp"

namespace engine {

void ThrowIndex(long long index, size_t count) {
  throw OutOfRange("index " + std::to_string(index) + " of a list of " + std::to_string(count));
}

}  // namespace engine
