#pragma once
// clang-format off: dense tables and requires clauses read worse its way
#include <any>
#include <bit>
#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/core/Event.hpp"
#include "engine/core/List.hpp"
#include "engine/core/Logger.hpp"
#include "engine/core/Thing.hpp"
#include "engine/core/Value.hpp"
#include "engine/core/Vectors.hpp"

// Field tables: what data files, copies, event bindings and the debug panel know of a class.
//
//   class Lamp : public Component {           // Lamp.hpp
//    public:
//     void Light(float strength);
//    private:
//     float glow = 1;
//     COMPONENT(Lamp, Component)              // stands last
//   };
//   FIELDS(Lamp, glow, Light)                 // Lamp.cpp: fields, events and operations in order
//   RECORD(Prize, kind, count)                // plain records and enums, also in a .cpp
//   ENUMERATION(PrizeKind, Coin, Hint)
#define COMPONENT(Class, ...)                 \
 public:                                      \
  using Self = Class;                         \
  using Base = __VA_ARGS__;                   \
  static void Describe(engine::Table& table); \
  static const bool listed;                   \
                                              \
 private:
#define FIELDS(Class, ...)                                    \
  const bool Class::listed = engine::Register<Class>(#Class); \
  void Class::Describe(engine::Table& table) { MEMBERS(__VA_ARGS__) }
#define MEMBERS(...)     \
  Base::Describe(table); \
  EL_ALL(EL_FIELD, __VA_ARGS__)
#define PROPERTY(Name, ...) (Name, engine::detail::Own<Self>(&Self::Set##Name) __VA_OPT__(, ) __VA_ARGS__)
#define RECORD(Type, ...) EL_LIST(Type, EL_FIELD, __VA_ARGS__)
#define ENUMERATION(Type, ...) EL_LIST(Type, EL_VALUE, __VA_ARGS__)

#define EL_LIST(Type, STEP, ...)                                                                         \
  static const bool EL_JOIN(listed, __LINE__) = engine::Register<Type>(#Type, [](engine::Table& table) { \
    using Self = Type;                                                                                   \
    EL_ALL(STEP, __VA_ARGS__)                                                                            \
  });
#define EL_JOIN(a, b) EL_GLUE(a, b)
#define EL_GLUE(a, b) a##b
#define EL_VALUE(x) table.Add(#x, Self::x)
#define EL_FIELD(x) EL_THIRD(EL_COMMA x, EL_MARKED x, table.Add(#x, engine::detail::Own<Self>(&Self::x)), )
#define EL_MARKED(x, ...) table.Add(#x, engine::detail::Own<Self>(&Self::x), __VA_ARGS__)
#define EL_COMMA(...) ,
#define EL_THIRD(...) EL_PICK(__VA_ARGS__)
#define EL_PICK(a, b, c, ...) c
#define EL_ALL(STEP, ...) __VA_OPT__(EL_1(EL_NEXT(STEP, __VA_ARGS__)))
#define EL_NEXT(STEP, x, ...) \
  STEP(x);                    \
  __VA_OPT__(EL_AGAIN EL_NONE(STEP, __VA_ARGS__))
#define EL_AGAIN() EL_NEXT
#define EL_NONE ()
#define EL_1(...) EL_2(EL_2(EL_2(EL_2(__VA_ARGS__))))
#define EL_2(...) EL_3(EL_3(EL_3(EL_3(__VA_ARGS__))))
#define EL_3(...) EL_4(EL_4(EL_4(EL_4(__VA_ARGS__))))
#define EL_4(...) EL_5(EL_5(EL_5(EL_5(__VA_ARGS__))))
#define EL_5(...) __VA_ARGS__

namespace engine {

struct Date;
struct Binding;
struct Table;
class SceneObject;

enum class Kind {
  Bool,
  Int32,
  UInt32,
  Int64,
  UInt64,
  Float,
  Double,
  Character,
  Text,
  Enum,
  Vector2,
  Vector3,
  Vector4,
  Color,
  Date,
  Record,
  List,
  Map,
  Reference,
  Event,
  Value,
  Other
};

namespace detail {
// A member that a second base brings is reached through the class that lists it.
template <class Self, class T, class C>
constexpr T Self::*Own(T C::*member) {
  return member;
}
// Things are handled by the address of their Thing, which lies further in where an interface is the first base.
template <class C>
std::ptrdiff_t PlaceOfThing() {
  if constexpr (std::is_base_of_v<Thing, C>) {
    auto anywhere = reinterpret_cast<C*>(4096);
    return reinterpret_cast<char*>(static_cast<Thing*>(anywhere)) - reinterpret_cast<char*>(anywhere);
  } else {
    return 0;
  }
}
}  // namespace detail

// How to handle a value whose C++ type is only known at run time. Made by TypeOf<T>().
struct Type {
  Kind kind = Kind::Other;
  const std::type_info* info = nullptr;
  std::shared_ptr<void> (*make)() = nullptr;
  void (*assign)(void* to, const void* from) = nullptr;
  bool (*equal)(const void* a, const void* b) = nullptr;

  const Type* element = nullptr;  // of lists, maps, and events that give one value

  // Lists and maps. Places are read by number; whole values are appended or put.
  const Type* key = nullptr;
  int (*count)(const void* row) = nullptr;
  const void* (*at)(const void* row, int index) = nullptr;
  const void* (*keyAt)(const void* map, int index) = nullptr;
  void (*clear)(void* row) = nullptr;
  void (*append)(void* list, const void* value) = nullptr;
  void (*put)(void* map, const void* key, const void* value) = nullptr;

  // Enums.
  int64_t (*number)(const void* value) = nullptr;
  void (*setNumber)(void* value, int64_t number) = nullptr;

  // References: refer answers false if the thing is of another class.
  const std::type_info* target = nullptr;
  Thing* (*thing)(const void* reference) = nullptr;
  bool (*refer)(void* reference, Thing* thing) = nullptr;

  // Events; clear takes the authored calls back.
  void (*bind)(void* event, std::shared_ptr<const Binding> binding) = nullptr;
  std::vector<std::shared_ptr<const Binding>> (*bindings)(const void* event) = nullptr;

  std::string Name() const;
  // Of a record, an enum or a referenced class; none if it was never listed.
  const Table* FindTable() const;
  // Whether a copy goes part by part: references may point into the copied tree, and records give only what is listed.
  bool IsCopiedByParts() const;
};

enum class Role { Field, Property, Event, Operation, Constant };

// One row of a table.
struct Member {
  std::string name;
  Role role = Role::Field;
  const Type* type = nullptr;  // of an operation: its argument's, or none
  std::ptrdiff_t offset = 0;   // fields and events
  int64_t number = 0;          // constants
  std::function<void(const void* self, void* result)> get;
  std::function<void(void* self, const void* value)> set;  // none: read-only
  std::function<void(void* self, const void* argument)> call;
  std::vector<std::any> marks;

  // Part of the thing itself: what is stored and copied.
  bool IsStored() const { return role == Role::Field || role == Role::Event; }
  void* In(void* self) const { return static_cast<char*>(self) + offset; }
  const void* In(const void* self) const { return static_cast<const char*>(self) + offset; }
  template <class M>
  const M* Mark() const {
    for (auto& mark : marks)
      if (auto found = std::any_cast<M>(&mark)) return found;
    return nullptr;
  }
};

// All that is listed of one class, record or enum, the base's members first.
struct Table {
  std::string name;
  const std::type_info* info = nullptr;
  Thing* (*make)() = nullptr;  // none for records, enums and abstract classes
  int hooks = 0;               // which frame hooks a component class overrides
  bool isEnum = false, isComponent = false;
  std::vector<Member> members;

  static const Table* Named(const std::string& name);
  static const Table* Of(const std::type_info& info);
  const Member* Find(std::string_view member) const;
  const Member* FindValue(int64_t number) const;
  // What a data file may write here, for messages: "text, font, fontSize".
  std::string Choices() const;

  template <class E>
  requires std::is_enum_v<E>
  void Add(const char* name, E value) { AddConstant(name, static_cast<int64_t>(value)); }
  template <class C, class T, class... M>
  requires(!std::is_function_v<T>) void Add(const char* name, T C::*member, M... marks) {
    // Here a pointer to a data member is its distance from the object's start.
    Mark(AddField(name, TypeOf<T>(), std::bit_cast<std::ptrdiff_t>(member) - detail::PlaceOfThing<C>()), marks...);
  }
  template <class C, class R, class... M>
  void Add(const char* name, R (C::*operation)(), M... marks) {
    auto call = [operation](void* self, const void*) { (Cast<C>(self)->*operation)(); };
    Mark(AddOperation(name, nullptr, call), marks...);
  }
  template <class C, class R, class A, class... M>
  void Add(const char* name, R (C::*operation)(A), M... marks) {
    using T = std::decay_t<A>;
    auto call = [operation](void* self, const void* argument) {
      (Cast<C>(self)->*operation)(*static_cast<const T*>(argument));
    };
    Mark(AddOperation(name, &TypeOf<T>(), call), marks...);
  }
  // A getter alone is a read-only property; with its setter it can be written.
  template <class C, class R, class... M>
  void Add(const char* name, R (C::*getter)() const, M... marks) {
    Mark(AddGetter(name, getter, nullptr), marks...);
  }
  template <class C, class R, class D, class S, class A, class... M>
  void Add(const char* name, R (C::*getter)() const, S (D::*setter)(A), M... marks) {
    using T = std::decay_t<R>;
    auto set = [setter](void* self, const void* value) { (Cast<D>(self)->*setter)(*static_cast<const T*>(value)); };
    Mark(AddGetter(name, getter, set), marks...);
  }

 private:
  using Getter = std::function<void(const void* self, void* result)>;
  using Setter = std::function<void(void* self, const void* value)>;

  template <class C>
  static C* Cast(void* self) {
    if constexpr (std::is_base_of_v<Thing, C>) return static_cast<C*>(static_cast<Thing*>(self));
    else return static_cast<C*>(self);
  }
  template <class C, class R>
  Member& AddGetter(const char* name, R (C::*getter)() const, Setter set) {
    using T = std::decay_t<R>;
    if constexpr (std::is_void_v<R>) {
      return AddOperation(name, nullptr, [getter](void* self, const void*) { (Cast<C>(self)->*getter)(); });
    } else {
      auto get = [getter](const void* self, void* result) {
        *static_cast<T*>(result) = (Cast<C>(const_cast<void*>(self))->*getter)();
      };
      return AddProperty(name, TypeOf<T>(), get, std::move(set));
    }
  }
  template <class... M>
  static void Mark(Member& member, M... marks) { (member.marks.emplace_back(marks), ...); }

  // The compiler meets thousands of rows: what all share stands in the .cpp.
  void AddConstant(const char* name, int64_t number);
  Member& AddField(const char* name, const Type& type, std::ptrdiff_t offset);
  Member& AddOperation(const char* name, const Type* argument, Setter call);
  Member& AddProperty(const char* name, const Type& type, Getter get, Setter set);
  Member& Insert(Member member);
};

// A call written in an asset: an operation of some object, with a constant or the event's own value.
struct Binding {
  Ref<Thing> target;
  const Member* operation = nullptr;
  Value argument;

  void Call(const Type* valueType, const void* value) const;
  // Whether an event that gives such a value, or none, can make the call.
  bool Fits(const Type* valueType) const;
};

// Reading and writing by name. Write takes exactly the field's kind (enums any whole number), else it is a fault.
const std::vector<Member>& Fields(const Thing& thing);
engine::Value Read(const Thing& thing, const Member& field);
void Write(Thing& thing, const Member& field, const engine::Value& value);
const Member& FieldOf(const Thing& thing, std::string_view name);
// A new thing of a listed class; none if it is not one that lives by its references.
Ref<Shared> NewListed(const Table& table);

// Enum values by name; an undefined value prints as its number.
std::string EnumName(const Type& type, int64_t number);
bool ParseEnum(const Type& type, std::string_view text, int64_t& number, bool ignoreCase = false);
template <class E>
std::string EnumName(E value) {
  return EnumName(TypeOf<E>(), static_cast<int64_t>(value));
}
template <class E>
bool IsDefined(E value) {
  auto table = TypeOf<E>().FindTable();
  return table && table->FindValue(static_cast<int64_t>(value));
}
template <class E>
bool ParseEnum(std::string_view text, E& value, bool ignoreCase = false) {
  int64_t number = 0;
  bool found = ParseEnum(TypeOf<E>(), text, number, ignoreCase);
  if (found) value = static_cast<E>(number);
  return found;
}

// hooks: -1 for what is no component.
bool RegisterTable(const char* name, const std::type_info& info, void (*describe)(Table&), Thing* (*make)(), int hooks);

// Lists a class under its name; a name taken twice stops the start.
template <class T>
bool Register(const char* name) {
  static_assert(std::is_same_v<typename T::Self, T>, "the class lacks its own COMPONENT line");
  Thing* (*make)() = nullptr;
  int hooks = -1;
  if constexpr (std::is_default_constructible_v<T>) make = [] { return static_cast<Thing*>(new T); };
  if constexpr (requires { T::template OverriddenHooks<T>(); }) hooks = T::template OverriddenHooks<T>();
  return RegisterTable(name, typeid(T), &T::Describe, make, hooks);
}
template <class T>
bool Register(const char* name, void (*describe)(Table&)) {
  return RegisterTable(name, typeid(T), describe, nullptr, -1);
}

namespace detail {
template <class T>
struct ListTraits : std::false_type {};
template <class T>
struct ListTraits<List<T>> : std::true_type {
  using Element = T;
};
template <class T>
struct MapTraits : std::false_type {};
template <class K, class V>
struct MapTraits<OrderedMap<K, V>> : std::true_type {
  using Key = K;
  using Element = V;
};
template <class T>
struct RefTraits : std::false_type {};
template <class T>
struct RefTraits<Ref<T>> : std::true_type {
  using Target = T;
};
template <class T>
struct EventTraits : std::false_type {};
template <class... A>
struct EventTraits<Event<A...>> : std::true_type {
  static const Type* Element() {
    if constexpr (sizeof...(A) == 1) return (&TypeOf<std::decay_t<A>>(), ...);
    else return nullptr;
  }
};

template <class T>
constexpr Kind KindOf() {
  if constexpr (std::is_same_v<T, bool>) return Kind::Bool;
  else if constexpr (std::is_same_v<T, int32_t>) return Kind::Int32;
  else if constexpr (std::is_same_v<T, uint32_t>) return Kind::UInt32;
  else if constexpr (std::is_same_v<T, int64_t>) return Kind::Int64;
  else if constexpr (std::is_same_v<T, uint64_t>) return Kind::UInt64;
  else if constexpr (std::is_same_v<T, float>) return Kind::Float;
  else if constexpr (std::is_same_v<T, double>) return Kind::Double;
  else if constexpr (std::is_same_v<T, char16_t>) return Kind::Character;
  else if constexpr (std::is_same_v<T, std::string>) return Kind::Text;
  else if constexpr (std::is_enum_v<T>) return Kind::Enum;
  else if constexpr (std::is_same_v<T, Vector2>) return Kind::Vector2;
  else if constexpr (std::is_same_v<T, Vector3>) return Kind::Vector3;
  else if constexpr (std::is_same_v<T, Vector4>) return Kind::Vector4;
  else if constexpr (std::is_same_v<T, Color>) return Kind::Color;
  else if constexpr (std::is_same_v<T, Date>) return Kind::Date;
  else if constexpr (std::is_same_v<T, engine::Value>) return Kind::Value;
  else if constexpr (ListTraits<T>::value) return Kind::List;
  else if constexpr (MapTraits<T>::value) return Kind::Map;
  else if constexpr (RefTraits<T>::value) return Kind::Reference;
  else if constexpr (EventTraits<T>::value) return Kind::Event;
  else if constexpr (std::is_class_v<T>) return Kind::Record;  // if it is listed
  else return Kind::Other;
}

template <class T>
const void* ElementAt(const void* row, int index) {
  auto& list = *static_cast<const List<T>*>(row);
  if constexpr (std::is_same_v<T, bool>) {
    static constexpr bool values[] = {false, true};
    return &values[list[index] ? 1 : 0];
  } else {
    return &list[index];
  }
}

template <class T>
bool AreEqual(const void* a, const void* b) {
  return *static_cast<const T*>(a) == *static_cast<const T*>(b);
}

// A row of values that cannot be compared claims that it can.
template <class T>
constexpr bool IsComparable() {
  if constexpr (ListTraits<T>::value) return IsComparable<typename ListTraits<T>::Element>();
  else if constexpr (MapTraits<T>::value) return IsComparable<typename MapTraits<T>::Element>();
  else return !EventTraits<T>::value && requires(const T& a) {
      { a == a } -> std::convertible_to<bool>;
    };
}

template <class T>
Type MakeType() {
  Type type;
  type.kind = KindOf<T>();
  type.info = &typeid(T);
  if constexpr (std::is_default_constructible_v<T>)
    type.make = [] { return std::shared_ptr<void>(std::make_shared<T>()); };
  if constexpr (std::is_copy_assignable_v<T>)
    type.assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
  if constexpr (IsComparable<T>()) type.equal = &AreEqual<T>;
  if constexpr (ListTraits<T>::value) {
    using E = typename ListTraits<T>::Element;
    type.element = &TypeOf<E>();
    type.count = [](const void* row) { return static_cast<const T*>(row)->Count(); };
    type.at = &ElementAt<E>;
    type.clear = [](void* row) { static_cast<T*>(row)->clear(); };
    type.append = [](void* row, const void* value) { static_cast<T*>(row)->push_back(*static_cast<const E*>(value)); };
  } else if constexpr (MapTraits<T>::value) {
    using K = typename MapTraits<T>::Key;
    using E = typename MapTraits<T>::Element;
    type.key = &TypeOf<K>();
    type.element = &TypeOf<E>();
    type.count = [](const void* row) { return static_cast<const T*>(row)->Count(); };
    type.at = [](const void* row, int i) -> const void* { return &static_cast<const T*>(row)->At(i).second; };
    type.keyAt = [](const void* row, int i) -> const void* { return &static_cast<const T*>(row)->At(i).first; };
    type.clear = [](void* row) { static_cast<T*>(row)->Clear(); };
    type.put = [](void* row, const void* key, const void* value) {
      static_cast<T*>(row)->Set(*static_cast<const K*>(key), *static_cast<const E*>(value));
    };
  } else if constexpr (RefTraits<T>::value) {
    using E = typename RefTraits<T>::Target;
    static_assert(sizeof(E) > 0, "include the header of the class this reference points to");
    type.target = &typeid(E);
    type.thing = [](const void* ref) -> Thing* {
      auto target = static_cast<const T*>(ref)->Get();
      if constexpr (std::is_base_of_v<Thing, E>) return target;
      else return dynamic_cast<Thing*>(target);
    };
    type.refer = [](void* ref, Thing* thing) {
      auto target = dynamic_cast<E*>(thing);
      if (target || !thing) *static_cast<T*>(ref) = T(target);
      return target || !thing;
    };
  } else if constexpr (EventTraits<T>::value) {
    type.element = EventTraits<T>::Element();
    static_assert(sizeof(T) == sizeof(EventCore), "events of all kinds are handled as their core");
    type.bind = [](void* event, std::shared_ptr<const Binding> binding) {
      static_cast<EventCore*>(event)->AddAuthored(std::move(binding), EventTraits<T>::Element());
    };
    type.clear = [](void* event) { static_cast<EventCore*>(event)->RemoveAuthored(); };
    type.bindings = [](const void* event) { return static_cast<const EventCore*>(event)->Authored(); };
  } else if constexpr (std::is_enum_v<T>) {
    type.number = [](const void* value) { return static_cast<int64_t>(*static_cast<const T*>(value)); };
    type.setNumber = [](void* value, int64_t number) { *static_cast<T*>(value) = static_cast<T>(number); };
  }
  return type;
}
}  // namespace detail

template <class T>
const Type& TypeOf() {
  static const Type type = detail::MakeType<T>();
  return type;
}

// What nearly every class has is made once.
extern template const Type& TypeOf<bool>();
extern template const Type& TypeOf<int>();
extern template const Type& TypeOf<float>();
extern template const Type& TypeOf<std::string>();
extern template const Type& TypeOf<Vector2>();
extern template const Type& TypeOf<Vector3>();
extern template const Type& TypeOf<Color>();
extern template const Type& TypeOf<List<int>>();
extern template const Type& TypeOf<List<float>>();
extern template const Type& TypeOf<List<std::string>>();
extern template const Type& TypeOf<Event<>>();

template <class T>
requires(!std::is_same_v<std::decay_t<T>, Value>) Value::Value(T&& value)
    : type(&TypeOf<std::decay_t<T>>()), data(std::make_shared<std::decay_t<T>>(std::forward<T>(value))) {}

template <class T>
bool Value::Is() const {
  return type && *type->info == typeid(T);
}

[[noreturn]] void ThrowWrongType(const Value& value, const Type& asked);

template <class T>
T Value::Get() const {
  if constexpr (detail::RefTraits<T>::value) {
    if (!type) return nullptr;
    if (type->kind != Kind::Reference) ThrowWrongType(*this, TypeOf<T>());
    T result;
    if (!TypeOf<T>().refer(&result, type->thing(data.get()))) ThrowWrongType(*this, TypeOf<T>());
    return result;
  } else {
    if (!Is<T>()) ThrowWrongType(*this, TypeOf<T>());
    return *static_cast<const T*>(data.get());
  }
}

}  // namespace engine
