#pragma once
#include "engine/core/Table.hpp"
#include "engine/scene/Component.hpp"

namespace engine {

// What a file says without a fault, and what still cannot work: "Image is not seen without a \"Size\"".
List<std::string> MistakesOf(const Component& component);
// The same of a call: "Skeleton has no clip "hapy", only idle, happy". Empty if it is sound.
std::string MistakeOf(const Binding& call);

}  // namespace engine
