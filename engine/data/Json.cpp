/*
 * Moves data between JSON and C++ objects by means of run-time type descriptions. ParseJson builds
 * the document, JsonReader::Read switches on the type's kind and calls itself for elements, keys
 * and members, and ToJson walks the other way. What does not match ends in Refuse, whose BadFormat
 * gains the name of each member it passes on its way out through ReadMembers. Lists, maps and
 * records are built apart and assigned once complete, so a fault within them leaves the target as
 * it was.
 */
#include "engine/data/Json.hpp"

#include <algorithm>
#include <cmath>

#include "engine/assets/Assets.hpp"
#include "engine/data/Format.hpp"
#include "engine/time/Date.hpp"

namespace engine {
namespace {

[[noreturn]] void Refuse(const Json& json, const Type& type) {
  // The replace handler keeps dump from throwing on broken UTF-8, which would hide the real fault.
  auto text = json.dump(-1, ' ', false, Json::error_handler_t::replace);
  auto table = type.kind == Kind::Enum ? type.FindTable() : nullptr;
  throw BadFormat((text.size() > 60 ? text.substr(0, 60) + "..." : text) + " is no " + type.Name() +
                  (table ? ", only " + table->Choices() : ""));
}

// Whole numbers must fit, so that no value is cut silently.
template <class T>
void ReadWhole(const Json& json, const Type& type, void* target) {
  // Compares without regard to sign and width and writes only what fits: 3000000000 is refused for
  // an int32_t, -1 for an unsigned type.
  auto take = [target](auto number) {
    bool fits = std::in_range<T>(number);
    if (fits) *static_cast<T*>(target) = static_cast<T>(number);
    return fits;
  };
  // Unsigned numbers are taken first, as those above the int64_t range would not survive the
  // signed route. A number with a fraction part, even 3.0, is no whole number here.
  bool fits =
      json.is_number_unsigned() ? take(json.get<uint64_t>()) : json.is_number_integer() && take(json.get<int64_t>());
  if (!fits) Refuse(json, type);
}

template <class T>
void ReadReal(const Json& json, const Type& type, void* target) {
  // Checked in the target's own type: 1e300 is a finite double but beyond a float.
  if (!json.is_number() || !std::isfinite(json.get<T>())) Refuse(json, type);
  *static_cast<T*>(target) = json.get<T>();
}

void ReadEnum(const Json& json, const Type& type, void* target) {
  int64_t number = 0;
  if (json.is_number_integer()) ReadWhole<int64_t>(json, type, &number);
  else if (!json.is_string() || !ParseEnum(type, json.get<std::string>(), number)) Refuse(json, type);
  // Set and read back on a spare value, so that a number the enum's storage cannot hold shows up
  // as changed and is refused before the target is touched.
  auto value = type.make();
  type.setNumber(value.get(), number);
  if (type.number(value.get()) != number) Refuse(json, type);
  type.assign(target, value.get());
}

// With no declared type to follow, the JSON decides: 7 becomes an int32_t, 3000000000 an int64_t,
// and a number with a fraction a float. Arrays and objects are refused.
Value ReadValue(const Json& json, const Type& type) {
  switch (json.type()) {
    case Json::value_t::null: return {};
    case Json::value_t::boolean: return json.get<bool>();
    case Json::value_t::string: return json.get<std::string>();
    case Json::value_t::number_float: return json.get<float>();
    case Json::value_t::number_integer:
    case Json::value_t::number_unsigned: {
      int64_t number = 0;
      ReadWhole<int64_t>(json, type, &number);
      if (std::in_range<int32_t>(number)) return static_cast<int32_t>(number);
      return number;
    }
    default: Refuse(json, type);
  }
}

void ReadFloats(const Json& json, const Type& type, void* target, size_t least, size_t count) {
  if (!json.is_array() || json.size() < least || json.size() > count) Refuse(json, type);
  // A number that was lost is written as null.
  for (auto& number : json)
    if (!number.is_null() && !(number.is_number() && std::isfinite(number.get<float>()))) Refuse(json, type);
  // Runs only after all numbers have passed the check, so a refused row changes nothing.
  // Components that are null or not given keep their old value.
  for (size_t i = 0; i < json.size(); ++i)
    if (!json[i].is_null()) static_cast<float*>(target)[i] = json[i].get<float>();
}

// Records of floats alone, such as rects and keys of curves, may be written as rows of numbers.
bool IsRowFor(const Json& json, const Table& table) {
  // A row may be shorter than the table; its numbers go to the members in table order. An empty
  // array does not count as a row.
  return json.is_array() && !json.empty() && json.size() <= table.members.size() &&
         std::all_of(table.members.begin(), table.members.end(),
                     [](auto& member) { return member.role == Role::Field && member.type->kind == Kind::Float; });
}

void ReadColor(const Json& json, const Type& type, void* target) {
  // With three numbers the alpha keeps the value it had.
  if (!json.is_string()) return ReadFloats(json, type, target, 3, 4);
  if (!ParseColor(json.get_ref<const std::string&>(), *static_cast<Color*>(target))) Refuse(json, type);
}

Json FloatsToJson(const void* value, size_t count) {
  Json row = Json::array();
  // The JSON library writes numbers that are not finite as null, which ReadFloats then skips.
  for (size_t i = 0; i < count; ++i) row.push_back(static_cast<const float*>(value)[i]);
  return row;
}

std::string KeyText(const Type& type, const void* key) {
  return type.kind == Kind::Enum ? EnumName(type, type.number(key)) : TextOf(Value::FromData(type, key));
}

// Keys of maps are texts in JSON, whatever they are here.
Json KeyFromText(const std::string& text, const Type& type) {
  int64_t number = 0;
  if (type.kind == Kind::Text || type.kind == Kind::Enum) return text;
  // Keys that are neither text nor enum must be whole numbers: "12" becomes 12, and Read then
  // checks it against the range of the key type.
  if (!ParseInt64(text, number)) Refuse(text, type);
  return number;
}

// Everything that walks through a document goes one call deeper with each level.
bool IsTooDeep(std::string_view text) {
  // Counts open brackets outside quoted texts; the 201st nested level is refused.
  constexpr int MostLevels = 200;
  int levels = 0;
  bool isInText = false;
  for (size_t i = 0; i < text.size(); ++i) switch (text[i]) {
      // Skips the escaped character, so that \" does not end a quoted text.
      case '\\': ++i; break;
      case '"': isInText = !isInText; break;
      case '{':
      case '[':
        if (!isInText && ++levels > MostLevels) return true;
        break;
      case '}':
      case ']': levels -= !isInText; break;
      default: break;
    }
  return false;
}

// What was read last may be all that a player has stored: the log gets no more than its beginning.
std::string MessageOf(const Json::exception& fault) {
  constexpr std::string_view Mark = "last read: '";
  constexpr size_t MostShown = 20;
  std::string text = fault.what();
  auto end = text.find(Mark);
  // Moves end to 20 bytes behind the opening quote, and leaves the message whole if it stops
  // before that.
  if (end == std::string::npos || (end += Mark.size() + MostShown) >= text.size()) return text;
  return text.substr(0, end) + "...";
}

}  // namespace

Json ParseJson(std::string_view text, const Json::parser_callback_t& take) {
  // A UTF-8 byte order mark is dropped from the start.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  // Done on the raw text, before a document with such depth exists.
  if (IsTooDeep(text)) throw BadFormat("the text has too many levels");
  try {
    return Json::parse(text, take);
  } catch (const Json::exception& fault) {
    throw BadFormat(MessageOf(fault));
  }
}

void JsonReader::Read(const Json& json, const Type& type, void* target) {
  // For these three kinds null is a value: an empty text, no reference, an absent value. Other
  // kinds keep what they had.
  bool canBeNone = type.kind == Kind::Text || type.kind == Kind::Reference || type.kind == Kind::Value;
  if (json.is_null() && !canBeNone) return;
  switch (type.kind) {
    case Kind::Bool:
      if (!json.is_boolean()) Refuse(json, type);
      *static_cast<bool*>(target) = json.get<bool>();
      return;
    case Kind::Int32: return ReadWhole<int32_t>(json, type, target);
    case Kind::UInt32: return ReadWhole<uint32_t>(json, type, target);
    case Kind::Int64: return ReadWhole<int64_t>(json, type, target);
    case Kind::UInt64: return ReadWhole<uint64_t>(json, type, target);
    case Kind::Float: return ReadReal<float>(json, type, target);
    case Kind::Double: return ReadReal<double>(json, type, target);
    case Kind::Text:
      if (!json.is_string() && !json.is_null()) Refuse(json, type);
      *static_cast<std::string*>(target) = json.is_null() ? "" : json.get<std::string>();
      return;
    case Kind::Character: {
      auto codes = json.is_string() ? Decode(json.get<std::string>()) : U"";
      // The target is one UTF-16 unit, so a character above U+FFFF, such as an emoji, is refused.
      if (codes.size() != 1 || codes[0] > 0xFFFF) Refuse(json, type);
      *static_cast<char16_t*>(target) = static_cast<char16_t>(codes[0]);
      return;
    }
    case Kind::Enum: return ReadEnum(json, type, target);
    case Kind::Vector2: return ReadFloats(json, type, target, 2, 2);
    // Two numbers are enough; the third component then stays unchanged.
    case Kind::Vector3: return ReadFloats(json, type, target, 2, 3);
    case Kind::Vector4: return ReadFloats(json, type, target, 4, 4);
    case Kind::Color: return ReadColor(json, type, target);
    case Kind::Date:
      if (!json.is_string() || !Date::TryParse(json.get<std::string>(), *static_cast<Date*>(target)))
        Refuse(json, type);
      return;
    case Kind::List: {
      if (!json.is_array()) Refuse(json, type);
      // The new list replaces the old one, with nothing merged. A null item becomes an element as
      // make() creates it, as Read leaves most kinds alone on null.
      auto row = type.make();
      for (auto& item : json) {
        auto element = type.element->make();
        Read(item, *type.element, element.get());
        type.append(row.get(), element.get());
      }
      return type.assign(target, row.get());
    }
    case Kind::Map: {
      if (!json.is_object()) Refuse(json, type);
      auto map = type.make();
      for (auto& [name, item] : json.items()) {
        auto key = type.key->make(), element = type.element->make();
        Read(KeyFromText(name, *type.key), *type.key, key.get());
        Read(item, *type.element, element.get());
        type.put(map.get(), key.get(), element.get());
      }
      return type.assign(target, map.get());
    }
    case Kind::Record: {
      auto table = type.FindTable();
      bool isRow = table && IsRowFor(json, *table);
      if ((!json.is_object() && !isRow) || !table) Refuse(json, type);
      auto record = type.make();
      // Starts from a copy of the target, so members that the JSON does not name keep their
      // values.
      type.assign(record.get(), target);
      if (isRow)
        for (size_t i = 0; i < json.size(); ++i)
          Read(json[i], *table->members[i].type, table->members[i].In(record.get()));
      else ReadMembers(json, *table, record.get());
      return type.assign(target, record.get());
    }
    case Kind::Reference: return ReadReference(json, type, target);
    case Kind::Event: return ReadEvent(json, type, target);
    case Kind::Value: *static_cast<Value*>(target) = ReadValue(json, type); return;
    default: Refuse(json, type);
  }
}

void JsonReader::ReadMembers(const Json& json, const Table& table, void* target) {
  for (auto& [name, value] : json.items()) try {
      // ReadReference deals with "$type", so it must not be looked up as a member.
      if (name != "$type") ReadMember(name, value, table, target);
    } catch (const BadFormat& fault) {
      // Each level adds its name in front, so a fault two records down reads "outer: inner: ...".
      throw BadFormat(name + ": " + fault.what());
    }
}

void JsonReader::ReadMember(const std::string& name, const Json& json, const Table& table, void* target) {
  auto member = table.Find(name);
  if (member && member->IsStored()) {
    Read(json, *member->type, member->In(target));
  } else if (member && member->role == Role::Property && member->set) {
    // A property has no place to write to, so its current value is fetched, changed and set again.
    // Fetching first keeps the parts of a record that the JSON leaves out.
    auto value = member->type->make();
    member->get(target, value.get());
    Read(json, *member->type, value.get());
    member->set(target, value.get());
  } else {
    Unknown(name, table);
  }
}

// A record written out in place of a reference names its class where the field leaves a choice.
void JsonReader::ReadReference(const Json& json, const Type& type, void* target) {
  if (!json.is_string() && !json.is_object() && !json.is_null()) Refuse(json, type);
  auto reference = type.make();
  if (json.is_string()) {
    auto thing = Resolve(json.get<std::string>(), type);
    // When nothing is found the target keeps its old reference, unlike null, which clears it.
    if (!thing) return;
    if (!type.refer(reference.get(), thing.Get())) Refuse(json, type);
  } else if (json.is_object()) {
    auto name = json.find("$type");
    // Without "$type" the field's own class is used. A "$type" that is not a text gives no table
    // and is refused below.
    auto table = name == json.end()  ? type.FindTable()
                 : name->is_string() ? Table::Named(name->get<std::string>())
                                     : nullptr;
    auto record = table ? NewListed(*table) : nullptr;
    // refer() fails if the field cannot hold this class, which is found out before any member is
    // read.
    if (!record || !type.refer(reference.get(), record.Get())) Refuse(json, type);
    record->isPart = true;
    ReadMembers(json, *table, record.Get());
    // Comes after the members, so that it sees the values just read.
    record->OnValidate();
  }
  type.assign(target, reference.get());
}

void JsonReader::ReadEvent(const Json& json, const Type& type, void*) { Refuse(json, type); }

Ref<Thing> JsonReader::Resolve(const std::string& text, const Type& wanted) {
  return Assets::LoadReferred(wanted, text);
}

Json ToJson(const Type& type, const void* value) {
  switch (type.kind) {
    case Kind::Bool: return *static_cast<const bool*>(value);
    case Kind::Int32: return *static_cast<const int32_t*>(value);
    case Kind::UInt32: return *static_cast<const uint32_t*>(value);
    case Kind::Int64: return *static_cast<const int64_t*>(value);
    case Kind::UInt64: return *static_cast<const uint64_t*>(value);
    // The shortest text of the float itself, not of its wider neighbour.
    case Kind::Float: {
      // 0.1f goes through the text "0.1" and is written as 0.1; widened directly it would be
      // 0.10000000149011612. NaN and infinities become null.
      auto number = *static_cast<const float*>(value);
      return std::isfinite(number) ? Json(std::stod(TextOf(number))) : Json();
    }
    case Kind::Double: return *static_cast<const double*>(value);
    case Kind::Text: return *static_cast<const std::string*>(value);
    // Written as a number here, though KeyText uses the name for map keys; ReadEnum accepts both.
    case Kind::Enum: return type.number(value);
    case Kind::Vector2: return FloatsToJson(value, 2);
    case Kind::Vector3: return FloatsToJson(value, 3);
    case Kind::Vector4:
    case Kind::Color: return FloatsToJson(value, 4);
    case Kind::Character: return TextOf(Value::FromData(type, value));
    // The "O" form keeps all seven digits of the second and the mark of the zone.
    case Kind::Date: return TextOf(Value::FromData(type, value), "O");
    case Kind::List: {
      // Made as an array at once, so an empty list is written as [] and not as null, which Read
      // would pass over.
      Json row = Json::array();
      for (int i = 0; i < type.count(value); ++i) row.push_back(ToJson(*type.element, type.at(value, i)));
      return row;
    }
    case Kind::Map: {
      Json map = Json::object();
      for (int i = 0; i < type.count(value); ++i)
        map[KeyText(*type.key, type.keyAt(value, i))] = ToJson(*type.element, type.at(value, i));
      return map;
    }
    case Kind::Record:
      if (auto table = type.FindTable()) return ToJson(*table, value);
      break;
    case Kind::Reference: {
      auto thing = type.thing(value);
      auto table = thing ? Table::Of(typeid(*thing)) : nullptr;
      if (!thing) return nullptr;
      // Only things derived from Shared can be written out in place; others end in NotSupported.
      if (!table || !dynamic_cast<Shared*>(thing)) break;
      Json record = Json::object();
      // The class is named only where it differs from the field's own, which ReadReference assumes
      // when "$type" is absent.
      if (table != type.FindTable()) record["$type"] = table->name;
      record.update(ToJson(*table, thing));
      return record;
    }
    case Kind::Value: {
      auto& content = *static_cast<const Value*>(value);
      return content.IsAbsent() ? Json() : ToJson(*content.ExactType(), content.Data());
    }
    default: break;
  }
  throw NotSupported("a " + type.Name() + " has no JSON form");
}

Json ToJson(const Table& table, const void* record) {
  Json json = Json::object();
  for (auto& member : table.members)
    if (member.role == Role::Field) json[member.name] = ToJson(*member.type, member.In(record));
  return json;
}

}  // namespace engine
