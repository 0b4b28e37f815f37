/*
 * Holds a volume in decibels for each named group and finds groups by name at each call. A
 * parameter leads to a group's name and that to the group, while a snapshot writes into the groups
 * directly. Factor turns decibels into what samples are multiplied by.
 */
#include "engine/sound/Mixer.hpp"

#include <cmath>

#include "engine/core/Log.hpp"

namespace engine {

RECORD(MixerGroup, name, volume)
RECORD(MixerSnapshot, name, volumes)
FIELDS(Mixer, name, groups, snapshots, parameters)

float Mixer::Factor(float decibels) {
  // Minus 20 gives 0.1, 0 gives 1, and 20 or more gives 10. At -80 it is a true 0, not 0.0001.
  return decibels <= Silent ? 0 : std::pow(10.0f, std::min(decibels, Loudest) / 20);
}

void Mixer::OnValidate() {
  auto check = [&](const std::string& group, const std::string& user) {
    if (!FindGroup(group)) LogOf("Sound").Error("mixer " + name + " has no group \"" + group + "\" for " + user);
  };
  for (auto& [parameter, group] : parameters) check(group, "the parameter " + parameter);
  for (auto& snapshot : snapshots)
    for (auto& [group, volume] : snapshot.volumes) check(group, "the snapshot " + snapshot.name);
}

MixerGroup* Mixer::FindGroup(const std::string& group) {
  for (auto& candidate : groups)
    if (candidate.name == group) return &candidate;
  return nullptr;
}

MixerGroup* Mixer::FindExposed(const std::string& parameter) {
  auto group = parameters.Find(parameter);
  return group ? FindGroup(*group) : nullptr;
}

bool Mixer::SetFloat(const std::string& parameter, float decibels) {
  auto group = FindExposed(parameter);
  if (group) group->volume = Clamp(decibels, Silent, Loudest);
  return group;
}

bool Mixer::GetFloat(const std::string& parameter, float& decibels) {
  auto group = FindExposed(parameter);
  // An unknown parameter leaves the caller's value untouched.
  if (group) decibels = group->volume;
  return group;
}

bool Mixer::Show(const std::string& snapshot) {
  for (auto& candidate : snapshots) {
    if (candidate.name != snapshot) continue;
    // Groups that the snapshot does not list keep their volume, and names without a group are
    // skipped.
    for (auto& [name, volume] : candidate.volumes)
      if (auto group = FindGroup(name)) group->volume = volume;
    return true;
  }
  return false;
}

}  // namespace engine
