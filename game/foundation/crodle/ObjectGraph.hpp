#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Table.hpp"

namespace PellucorGames::CrodleModule {

using StoredValues = OrderedMap<std::string, Value>;

// A record, list, map or enum as it stands in a store: names and values. It becomes a typed value when somebody asks
// for one, so a class that is gone or renamed costs nothing but itself.
struct StoredRecord {
  std::string name;
  OrderedMap<std::string, Value> members;
  bool operator==(const StoredRecord&) const = default;
};

// The binary form of a store's content: records of the published object-graph format. Each value keeps its exact type.
namespace ObjectGraph {

// What a store cannot keep is told and left out.
std::string Write(const StoredValues& values, const std::function<void(const std::exception&)>& onFault);
// Takes only what it knows, to the last byte; zeros may follow. Everything else is a BadFormat.
StoredValues Read(std::string_view bytes);

// A file that holds one text and nothing else.
std::string WriteText(const std::string& text);
std::string ReadText(std::string_view bytes);

// Throws FailedCast if the value is of another type.
void Convert(const Value& value, const Type& type, void* target);

}  // namespace ObjectGraph

}  // namespace PellucorGames::CrodleModule
