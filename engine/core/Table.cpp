/*
 * Keeps a registry of classes, records and enums, found by name or by C++ type, through which
 * their members are read, written and called at run time. Static initializers only record a
 * Listing; the first lookup builds its Table by running describe, which passes each row to Insert.
 * Values then travel as untyped pointers handled by the functions in Type, so types have to be
 * matched before anything is assigned or called. Only building is locked, so registration must be
 * over before several threads look things up.
 */
#include "engine/core/Table.hpp"

#include <cxxabi.h>

#include <cstdlib>
#include <map>
#include <mutex>
#include <typeindex>
#include <unordered_map>

#include "engine/core/Log.hpp"

namespace engine {

// These match the extern templates in the header; one declared there but missing here would not
// link.
template const Type& TypeOf<bool>();
template const Type& TypeOf<int>();
template const Type& TypeOf<float>();
template const Type& TypeOf<std::string>();
template const Type& TypeOf<Vector2>();
template const Type& TypeOf<Vector3>();
template const Type& TypeOf<Color>();
template const Type& TypeOf<List<int>>();
template const Type& TypeOf<List<float>>();
template const Type& TypeOf<List<std::string>>();
template const Type& TypeOf<Event<>>();

RECORD(Rect, x, y, width, height)

namespace {

struct Listing {
  std::string name;
  const std::type_info* info;
  void (*describe)(Table&);
  Thing* (*make)();
  // -1 for what is no component; 0 is a component that overrides no hook.
  int hooks;
  std::unique_ptr<Table> table;  // built when first asked for: other listings may not be there yet
};

struct Registry {
  std::unordered_map<std::string, Listing> byName;
  // Points into byName, whose elements keep their addresses when the map grows. Erasing one would
  // leave a dangling pointer here.
  std::unordered_map<std::type_index, Listing*> byType;
};

Registry& TheRegistry() {
  static auto& registry = *new Registry;
  return registry;
}

std::mutex building;  // workers write enums and faults by name too

const Table* Built(Listing& listing) {
  // Held while describe runs, so nothing that describe calls may ask for a table, or it would wait
  // for itself.
  std::lock_guard guard(building);
  if (!listing.table) {
    auto table = std::make_unique<Table>();
    table->name = listing.name, table->info = listing.info, table->make = listing.make;
    table->isComponent = listing.hooks >= 0, table->hooks = std::max(0, listing.hooks);
    listing.describe(*table);
    // Stored only when complete: if describe throws, the next lookup starts afresh. Once stored it
    // is not replaced, so pointers to the table and its members can be kept.
    listing.table = std::move(table);
  }
  return listing.table.get();
}

std::string FullName(const std::type_info& type) {
  int status = 0;
  // The demangler allocates with malloc, hence free. If it fails, the mangled name is used.
  std::unique_ptr<char, decltype(&std::free)> plain(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                    std::free);
  return status == 0 ? plain.get() : type.name();
}

bool SameIgnoringCase(std::string_view a, std::string_view b) {
  // The sizes are compared first because std::equal reads as much of b as a is long. The bytes are
  // taken as unsigned since tolower is undefined for negative values.
  return a.size() == b.size() && std::equal(a.begin(), a.end(), b.begin(), [](unsigned char x, unsigned char y) {
           return std::tolower(x) == std::tolower(y);
         });
}

}  // namespace

bool RegisterTable(const char* name, const std::type_info& info, void (*describe)(Table&), Thing* (*make)(),
                   int hooks) {
  auto& registry = TheRegistry();
  auto [place, isNew] = registry.byName.try_emplace(name, Listing{name, &info, describe, make, hooks, nullptr});
  if (!isNew) {
    LogOf("Table").Error(FullName(*place->second.info) + " and " + FullName(info) + " are both called \"" + name +
                         "\": data files only get the first. Give one another name; tools/doubled-names tells "
                         "the files.");
    // Code still finds the second by its type.
    auto other = std::string(name) + " " + std::to_string(registry.byName.size());
    // The map's size makes the key: with 40 names listed, a second Lamp is filed as "Lamp 40". The
    // size grows with each entry, so a third gets another number. The listing itself keeps the
    // plain name for messages.
    place = registry.byName.try_emplace(other, Listing{name, &info, describe, make, hooks, nullptr}).first;
  }
  registry.byType[info] = &place->second;
  // The result only lets a static initializer make the call.
  return true;
}

const Table* Table::Named(const std::string& name) {
  auto& names = TheRegistry().byName;
  auto found = names.find(name);
  return found == names.end() ? nullptr : Built(found->second);
}

const Table* Table::Of(const std::type_info& info) {
  auto& types = TheRegistry().byType;
  auto found = types.find(info);
  return found == types.end() ? nullptr : Built(*found->second);
}

const Member* Table::Find(std::string_view member) const {
  for (auto& candidate : members)
    if (candidate.name == member) return &candidate;
  return nullptr;
}

const Member* Table::FindValue(int64_t number) const {
  // If two constants share a number, the one listed first gives the name.
  for (auto& candidate : members)
    if (candidate.role == Role::Constant && candidate.number == number) return &candidate;
  return nullptr;
}

// Leaves out operations and read-only properties, since neither can be given a value.
std::string Table::Choices() const {
  std::string names;
  for (auto& member : members)
    if (member.IsStored() || member.set || member.role == Role::Constant)
      names += (names.empty() ? "" : ", ") + member.name;
  return names;
}

// A class may list a member of its base once more, to give it other marks. But a field of its own only hides the base's
// one, which is still copied.
Member& Table::Insert(Member member) {
  for (auto& old : members) {
    if (old.name != member.name) continue;
    bool isHidden = old.IsStored() && member.IsStored() && old.offset != member.offset;
    // The same member listed again takes over the old row's place, so the order of the base stays
    // and the old marks are dropped.
    if (!isHidden) return old = std::move(member);
    // If base and class each store their own speed, the rows become "base.speed" and "speed". Both
    // are copied, and the plain name finds the class's own.
    old.name = "base." + old.name;
  }
  members.push_back(std::move(member));
  // Holds only until the next insert, which may move the rows; marks must be added at once.
  return members.back();
}

void Table::AddConstant(const char* name, int64_t number) {
  isEnum = true;
  Insert({.name = name, .role = Role::Constant, .number = number});
}
Member& Table::AddField(const char* name, const Type& type, std::ptrdiff_t offset) {
  // The role of its own keeps events out of Read and Write, which refuse them.
  auto role = type.kind == Kind::Event ? Role::Event : Role::Field;
  return Insert({.name = name, .role = role, .type = &type, .offset = offset});
}
Member& Table::AddOperation(const char* name, const Type* argument, Setter call) {
  return Insert({.name = name, .role = Role::Operation, .type = argument, .call = std::move(call)});
}
Member& Table::AddProperty(const char* name, const Type& type, Getter get, Setter set) {
  return Insert({.name = name, .role = Role::Property, .type = &type, .get = std::move(get), .set = std::move(set)});
}

std::string Type::Name() const {
  static const std::map<Kind, std::string> names = {
      {Kind::Bool, "bool"},    {Kind::Int32, "int"},       {Kind::UInt32, "uint"},     {Kind::Int64, "long"},
      {Kind::UInt64, "ulong"}, {Kind::Float, "float"},     {Kind::Double, "double"},   {Kind::Character, "char"},
      {Kind::Text, "text"},    {Kind::Vector2, "Vector2"}, {Kind::Vector3, "Vector3"}, {Kind::Vector4, "Vector4"},
      {Kind::Color, "Color"},  {Kind::Date, "Date"},       {Kind::Event, "event"},     {Kind::Value, "Value"}};
  if (auto name = names.find(kind); name != names.end()) return name->second;
  // Works inwards, so a list of lists of int reads "list of list of int".
  if (kind == Kind::List) return "list of " + element->Name();
  if (kind == Kind::Map) return "map of " + element->Name();
  return NameOf(kind == Kind::Reference ? *target : *info);
}

const Table* Type::FindTable() const { return Table::Of(kind == Kind::Reference ? *target : *info); }

bool Type::IsCopiedByParts() const {
  // A container follows its elements: a list of int is copied whole, a list of references part by
  // part.
  if (kind == Kind::List || kind == Kind::Map) return element->IsCopiedByParts();
  return kind == Kind::Reference || kind == Kind::Event || kind == Kind::Value || (kind == Kind::Record && FindTable());
}

// Picks the argument in a fixed order: none if the operation takes none, then the constant written
// in the binding, then the event's value. A target that is gone makes the call do nothing.
void Binding::Call(const Type* valueType, const void* value) const {
  auto self = target.Get();
  if (!self) return;
  auto wanted = operation->type;
  if (!wanted) return operation->call(self, nullptr);
  // Passed without a check, so whoever fills the binding must already have given the constant the
  // operation's type.
  if (!argument.IsAbsent()) return operation->call(self, argument.Data());
  // Comparing addresses is enough, as TypeOf keeps one Type for each C++ type.
  if (valueType == wanted) return operation->call(self, value);
  if (valueType && valueType->kind == Kind::Reference && wanted->kind == Kind::Reference) {
    // References to a base and to a derived class are different types, so the thing is put into a
    // reference of the wanted kind. If it is of another class, refer answers false and the call
    // ends in the throw below.
    auto converted = wanted->make();
    if (wanted->refer(converted.get(), valueType->thing(value))) return operation->call(self, converted.get());
  }
  throw InvalidArgument("\"" + operation->name + "\" takes a " + wanted->Name() + ", which the event does not give");
}

// Judges by types alone: a reference passes here even if Call later finds that the thing is of the
// wrong class.
bool Binding::Fits(const Type* valueType) const {
  auto wanted = operation->type;
  return !wanted || !argument.IsAbsent() || valueType == wanted ||
         (valueType && valueType->kind == Kind::Reference && wanted->kind == Kind::Reference);
}

std::string NameOf(const std::type_info& type) {
  if (auto table = Table::Of(type)) return table->name;
  auto name = FullName(type);
  return name.starts_with("engine::") ? name.substr(8) : name;
}

std::string Thing::TypeName() const { return NameOf(typeid(*this)); }
std::string Thing::LoggerName() const {
  auto name = TypeName();
  // Drops namespaces and outer classes. Without a colon rfind gives npos, and adding 1 wraps to 0,
  // which keeps the whole name.
  return name.substr(name.rfind(':') + 1);
}

const std::vector<Member>& Fields(const Thing& thing) {
  // Static, because a reference to it is returned for classes that were never listed.
  static const std::vector<Member> none;
  auto table = Table::Of(typeid(thing));
  return table ? table->members : none;
}

const Member& FieldOf(const Thing& thing, std::string_view name) {
  for (auto& member : Fields(thing))
    if (member.name == name) return member;
  throw MissingKey(thing.TypeName() + " has no field \"" + std::string(name) + "\"");
}

Value Read(const Thing& thing, const Member& field) {
  const void* data = field.In(&thing);
  std::shared_ptr<void> result;
  if (field.role == Role::Property) {
    // A property has no storage to point at, so the getter fills a temporary that lives until the
    // value is copied below.
    result = field.type->make();
    field.get(&thing, result.get());
    data = result.get();
  } else if (field.role != Role::Field) {
    throw InvalidOperation("\"" + field.name + "\" is no field");
  }
  // Enums come out as plain int32_t, so the reader needs no knowledge of the enum's type; Write
  // accepts such a number back.
  if (field.type->kind == Kind::Enum) return static_cast<int32_t>(field.type->number(data));
  return Value::FromData(*field.type, data);
}

void Write(Thing& thing, const Member& field, const Value& value) {
  if (field.role != Role::Field && !field.set) throw InvalidOperation("\"" + field.name + "\" cannot be written");
  auto& type = *field.type;
  std::shared_ptr<void> converted;
  const void* data = value.Data();
  auto given = value.ExactType();
  if (type.kind == Kind::Enum && given && given->kind != Kind::Enum) {
    // Any whole number is taken, even one the enum does not name. ThrowWrongType does not return;
    // the 0 after it only gives the expression a type.
    int64_t number = value.Is<int32_t>()    ? value.Get<int32_t>()
                     : value.Is<uint32_t>() ? value.Get<uint32_t>()
                     : value.Is<int64_t>()  ? value.Get<int64_t>()
                     : value.Is<uint64_t>() ? static_cast<int64_t>(value.Get<uint64_t>())
                                            : (ThrowWrongType(value, type), 0);
    converted = type.make();
    type.setNumber(converted.get(), number);
    data = converted.get();
  } else if (type.kind == Kind::Reference && (!given || given->kind == Kind::Reference)) {
    converted = type.make();
    // An absent value clears the reference. A thing of a class that the field cannot hold is
    // refused before the field is touched.
    if (!type.refer(converted.get(), given ? given->thing(data) : nullptr)) ThrowWrongType(value, type);
    data = converted.get();
  } else if (!given || *given->info != *type.info) {
    // No other conversions are made: an int for a float field ends here, as does an absent value.
    ThrowWrongType(value, type);
  }
  // Both ways cast the data blindly and rely on the checks above.
  if (field.role == Role::Field) type.assign(field.In(&thing), data);
  else field.set(&thing, data);
}

Ref<Shared> NewListed(const Table& table) {
  // Without a make function, as for records, enums and classes that cannot be default-constructed,
  // the result is empty.
  Ref<Thing> thing(table.make ? table.make() : nullptr);
  auto shared = thing.As<Shared>();
  if (shared) thing->life->Drop();
  else if (thing) EndThing(thing.Get());
  return shared;
}

std::string EnumName(const Type& type, int64_t number) {
  auto table = type.FindTable();
  auto member = table ? table->FindValue(number) : nullptr;
  // With only 0 and 1 listed, 7 comes back as "7", which ParseEnum can read again.
  return member ? member->name : std::to_string(number);
}

// Tries the names first, then a decimal number, which need not belong to a listed constant. On
// failure number is left as it was.
bool ParseEnum(const Type& type, std::string_view text, int64_t& number, bool ignoreCase) {
  auto table = type.FindTable();
  if (table)
    for (auto& member : table->members)
      if (ignoreCase ? SameIgnoringCase(member.name, text) : member.name == text) {
        number = member.number;
        return true;
      }
  char* end = nullptr;
  // strtoll needs a terminated string, which a view does not promise.
  std::string copy(text);
  auto parsed = std::strtoll(copy.c_str(), &end, 10);
  // The whole text must be used up, so "12" passes and "12x" does not. Empty text needs its own
  // test, as it would otherwise read as 0.
  if (copy.empty() || *end) return false;
  number = parsed;
  return true;
}

// Keeps literals as text that the value owns, not as a pointer.
Value::Value(const char* text) : Value(std::string(text)) {}

Value Value::FromData(const Type& type, const void* data) {
  Value result;
  result.type = &type;
  // The type must be default-constructible and copy-assignable, or make and assign are null. The
  // value holds its own copy, so later changes to the source do not reach it.
  result.data = type.make();
  type.assign(result.data.get(), data);
  return result;
}

bool Value::operator==(const Value& other) const {
  // Two absent values are equal; an absent one never equals a present one.
  if (!type || !other.type) return type == other.type;
  // A type without a comparison gives false, even for a value compared with itself.
  return *type->info == *other.type->info && type->equal && type->equal(data.get(), other.data.get());
}

void ThrowWrongType(const Value& value, const Type& asked) {
  throw FailedCast("a value of type " + (value.ExactType() ? value.ExactType()->Name() : "none") + " is read as " +
                   asked.Name());
}

}  // namespace engine
