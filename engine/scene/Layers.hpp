#pragma once
#include <string>

namespace engine {

// The 32 layers of scene objects, by number and by name.
namespace Layers {

// -1 if there is none of this name.
int Number(const std::string& name);
std::string Name(int layer);

}  // namespace Layers

}  // namespace engine

using namespace engine;
