#pragma once
// clang-format off: dense tables and requires clauses read worse its way
#include <any>
#include <string>

#include "engine/core/Thing.hpp"

namespace engine {

struct Type;
template <class T>
const Type& TypeOf();

// One value of any listed type; remembers its exact type. Include engine/core/Table.hpp to make or read one.
class Value {
 public:
  Value() = default;
  template <class T>
  requires(!std::is_same_v<std::decay_t<T>, Value>) Value(T&& value);
  Value(const char* text);

  bool IsAbsent() const { return !type; }
  // None when absent.
  const Type* ExactType() const { return type; }
  template <class T>
  bool Is() const;
  // Needs the exact type, else a fault; a reference casts to the asked class.
  template <class T>
  T Get() const;
  // The value's own memory, for code that works by type.
  const void* Data() const { return data.get(); }
  static Value FromData(const Type& type, const void* data);

  // Values of different exact types are never equal.
  bool operator==(const Value& other) const;
  // For logs and events; absent gives an empty text.
  std::string ToText() const;

 private:
  const Type* type = nullptr;
  std::shared_ptr<void> data;  // never changed after it is made
};

}  // namespace engine
