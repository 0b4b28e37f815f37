#pragma once
#include <unordered_map>

#include "engine/core/Table.hpp"

namespace engine {

// What was copied, and its copy.
using Twins = std::unordered_map<const Thing*, Ref<Thing>>;

// Copies what is listed and stored. References to what has a twin point to that one, a record written out in place gets
// a twin of its own, all others stay.
void CopyMembers(const Table& table, void* to, const void* from, Twins& twins);
// All listed fields, between two things of one class. One that fails is skipped.
void CopySettings(const Thing& from, Thing& to);

}  // namespace engine
