#pragma once
#include <nlohmann/json.hpp>
#include <string>

#include "engine/core/Table.hpp"
#include "engine/data/JsonForward.hpp"

namespace engine {

// Malformed text throws BadFormat that names the place, also text of more than 200 levels. A given function is shown
// each part on the way and keeps it or not.
Json ParseJson(std::string_view text, const Json::parser_callback_t& take = nullptr);

// Records, lists, maps and single values by their field tables: exact names, in the order of the table. Enums are
// written as numbers and read by name or number; vectors are rows of numbers, colours also "#RRGGBB" or "#RRGGBBAA".
// Rects and keys of curves may be rows of numbers too. Null empties texts, references and free values; anything else
// keeps what it has, as if the member were missing.
class JsonReader {
 public:
  virtual ~JsonReader() = default;
  // Throws BadFormat and leaves the target unchanged if the text does not fit.
  void Read(const Json& json, const Type& type, void* target);
  // Writes the members that the text has; unknown ones are told to Unknown.
  void ReadMembers(const Json& json, const Table& table, void* target);
  void ReadMember(const std::string& name, const Json& json, const Table& table, void* target);

 protected:
  // A reference written as text; by itself an asset's path.
  virtual Ref<Thing> Resolve(const std::string& text, const Type& wanted);
  // The calls of an event; only templates have them.
  virtual void ReadEvent(const Json& json, const Type& type, void* event);
  virtual void Unknown(const std::string& member, const Table& table) { (void)member, (void)table; }

 private:
  void ReadReference(const Json& json, const Type& type, void* target);
};

Json ToJson(const Type& type, const void* value);
Json ToJson(const Table& table, const void* record);

// A new value with the coded defaults for what is missing. Empty text and null give none.
template <class T>
std::shared_ptr<T> FromJson(std::string_view text) {
  if (text.empty()) return nullptr;
  auto json = ParseJson(text);
  if (json.is_null()) return nullptr;
  auto value = std::make_shared<T>();
  JsonReader().Read(json, TypeOf<T>(), value.get());
  return value;
}
// Compact, or indented for logs.
template <class T>
std::string ToJsonText(const T& value, bool isIndented = false) {
  return ToJson(TypeOf<T>(), &value).dump(isIndented ? 2 : -1, ' ', false, Json::error_handler_t::replace);
}

}  // namespace engine
