#pragma once
#include <string>
#include <string_view>

#include "engine/core/Table.hpp"

namespace PellucorGames::CrodleModule {

using StoredValues = OrderedMap<std::string, Value>;

// The binary form of a store's content: records of the published object-graph format. Each value keeps its exact type.
namespace ObjectGraph {

std::string Write(const StoredValues& values);
// Takes only what it knows, to the last byte; zeros may follow. Everything else is a BadFormat.
StoredValues Read(std::string_view bytes);

// A file that holds one text and nothing else.
std::string WriteText(const std::string& text);
std::string ReadText(std::string_view bytes);

// Records, enums and lists of them can be read back only when they are known by name.
bool Know(const Type& type);
template <class T>
bool Know() {
  return Know(TypeOf<T>());
}

}  // namespace ObjectGraph

}  // namespace PellucorGames::CrodleModule
