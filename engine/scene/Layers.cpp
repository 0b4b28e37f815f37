/*
 * Translates layer names to numbers and back through one fixed table, which both lookups share and
 * nothing changes once it is built.
 */
#include "engine/scene/Layers.hpp"

#include <map>

namespace engine {
namespace {

const std::map<std::string, int>& Names() {
  // Built on the first call, so a static initialiser elsewhere can already look up a name.
  static const std::map<std::string, int> names = {{"Default", 0},
                                                   {"Ignore Raycast", 2},
                                                   {"UI", 5},
                                                   {"Questions", 8},
                                                   {"Shape", 9},
                                                   {"LavaEffectLayer", 11},
                                                   {"WaterEffectLayer", 12},
                                                   {"CinderEffectLayer", 13},
                                                   {"Layer1", 14},
                                                   {"WaterEffectLayer1", 15},
                                                   {"WaterEffectLayer2", 16},
                                                   {"WaterEffectLayer3", 17},
                                                   {"WaterEffectLayer4", 18},
                                                   {"WaterEffectLayer5", 19},
                                                   {"WaterEffectLayer6", 20},
                                                   {"WaterEffectLayer7", 21}};
  return names;
}

}  // namespace

int Layers::Number(const std::string& name) {
  auto found = Names().find(name);
  return found == Names().end() ? -1 : found->second;
}

std::string Layers::Name(int layer) {
  // The map is ordered by name, so a number is found by walking it. The numbers in the table
  // differ, so at most one entry fits: 5 gives "UI", while an unlisted number such as 3 gives an
  // empty string.
  for (auto& [name, number] : Names())
    if (number == layer) return name;
  return {};
}

}  // namespace engine
