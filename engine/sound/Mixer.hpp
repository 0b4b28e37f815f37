#pragma once
#include "engine/core/Table.hpp"

namespace engine {

struct MixerGroup {
  std::string name;
  float volume = 0;  // decibels, as all volumes of a mixer
};

struct MixerSnapshot {
  std::string name;
  OrderedMap<std::string, float> volumes;  // by group
};

// Named groups of sounds. A parameter is a name under which a group's volume can be set.
class Mixer : public Shared {
 public:
  static constexpr float Silent = -80, Loudest = 20;

  std::string name;
  List<MixerGroup> groups;
  List<MixerSnapshot> snapshots;
  OrderedMap<std::string, std::string> parameters;

  // Both tell whether there is such a parameter.
  bool SetFloat(const std::string& parameter, float decibels);
  bool GetFloat(const std::string& parameter, float& decibels);
  // Gives the groups the volumes of a snapshot; false if there is none.
  bool Show(const std::string& snapshot);
  MixerGroup* FindGroup(const std::string& group);

  // What samples are multiplied by.
  static float Factor(float decibels);

  void OnValidate() override;

 private:
  MixerGroup* FindExposed(const std::string& parameter);

  COMPONENT(Mixer, Shared)
};

}  // namespace engine
