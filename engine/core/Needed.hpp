#pragma once

namespace engine {

// Marks a reference, or a row of them, without which a class cannot work: FIELDS(Lamp, (bulb, Needed()), glow).
// A file that leaves it out is told so when it is read.
struct Needed {};

}  // namespace engine
