#pragma once
#include "engine/core/Table.hpp"

namespace engine {

struct MixerGroup {
  std::string name;
  float volume = 0;  // decibels: -80 is silent, up to +20
};

struct MixerSnapshot {
  std::string name;
  OrderedMap<std::string, float> volumes;  // by group
};

// Named groups of sounds. A parameter is a name under which a group's volume can be set.
class Mixer : public Shared {
 public:
  std::string name;
  List<MixerGroup> groups;
  List<MixerSnapshot> snapshots;
  OrderedMap<std::string, std::string> parameters;

  bool SetFloat(const std::string& parameter, float decibels);
  bool GetFloat(const std::string& parameter, float& decibels) const;
  bool Show(const std::string& snapshot);
  MixerGroup* FindGroup(const std::string& group);

  // 0 to 1 and above, as samples are multiplied by it.
  static float Factor(float decibels);

  COMPONENT(Mixer, Shared)
};

}  // namespace engine
