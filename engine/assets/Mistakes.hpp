#pragma once
#include "engine/scene/Component.hpp"

namespace engine {

// What a file says without a fault, and what still cannot work: "Image is not seen without a \"Size\"".
List<std::string> MistakesOf(const Component& component);

}  // namespace engine
