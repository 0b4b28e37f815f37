#include "game/foundation/crodle/ObjectGraph.hpp"

#include <cstring>
#include <map>

#include "engine/data/Format.hpp"
#include "engine/time/Date.hpp"

namespace PellucorGames::CrodleModule {
namespace {

enum RecordByte : uint8_t {
  Header = 0x00,
  Class = 0x04,
  Text = 0x06,
  Boxed = 0x08,
  None = 0x0A,
  End = 0x0B,
  ObjectRow = 0x10
};
enum Primitive : uint8_t {
  Bool = 1,
  Double = 6,
  Int32 = 8,
  Int64 = 9,
  Float = 11,
  DateTime = 13,
  UInt32 = 15,
  UInt64 = 16
};
constexpr uint8_t ObjectMember = 2;  // members are declared as objects: each value says what it is
// Long enough to fill the first cipher block: a change there would not spoil the blocks after it.
constexpr const char* RootName = "StoredValues";
constexpr int DeepestNesting = 16;

std::map<std::string, const Type*>& Known() {
  static auto& known = *new std::map<std::string, const Type*>;
  return known;
}

[[noreturn]] void Refuse(const std::string& why) { throw BadFormat("the store is damaged: " + why); }

Primitive PrimitiveOf(Kind kind) {
  switch (kind) {
    case Kind::Bool: return Bool;
    case Kind::Int32: return Int32;
    case Kind::UInt32: return UInt32;
    case Kind::Int64: return Int64;
    case Kind::UInt64: return UInt64;
    case Kind::Float: return Float;
    case Kind::Double: return Double;
    case Kind::Date: return DateTime;
    default: return {};
  }
}

class Writer {
 public:
  std::string bytes;

  template <class T>
  void Put(T value) {
    bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
  }
  // Broken letters are replaced: the reader takes them for damage of the whole store.
  void PutText(std::string_view broken) {
    auto text = Encode(Decode(broken));
    for (size_t rest = text.size();; rest >>= 7) {
      Put(static_cast<uint8_t>(rest > 0x7F ? (rest & 0x7F) | 0x80 : rest));
      if (rest <= 0x7F) break;
    }
    bytes += text;
  }
  void PutHeader() { Put(Header), Put<int32_t>(1), Put<int32_t>(-1), Put<int32_t>(1), Put<int32_t>(0); }
  void PutObjectId() { Put(++lastId); }
  void BeginClass(const std::string& name, const std::vector<std::string>& members) {
    Put(Class), PutObjectId(), PutText(name), Put(static_cast<int32_t>(members.size()));
    for (auto& member : members) PutText(member);
    for (size_t i = 0; i < members.size(); ++i) Put(ObjectMember);
  }
  void PutTextObject(const std::string& text) { Put(Text), PutObjectId(), PutText(text); }

  void PutValue(const Type& type, const void* value) {
    if (auto primitive = PrimitiveOf(type.kind)) {
      Put(Boxed), Put(primitive);
      if (type.kind == Kind::Date) Put(static_cast<const Date*>(value)->ToBinary());
      else if (type.kind == Kind::Bool) Put(static_cast<uint8_t>(*static_cast<const bool*>(value)));
      else
        bytes.append(static_cast<const char*>(value),
                     primitive == Int32 || primitive == UInt32 || primitive == Float ? 4 : 8);
    } else if (type.kind == Kind::Text) {
      PutTextObject(*static_cast<const std::string*>(value));
    } else if (type.kind == Kind::Value) {
      auto& content = *static_cast<const Value*>(value);
      if (content.IsAbsent()) Put(None);
      else PutValue(*content.ExactType(), content.Data());
    } else {
      PutObject(type, value);
    }
  }

 private:
  void PutObject(const Type& type, const void* value) {
    if (!Known().contains(type.Name())) throw NotSupported("a store cannot keep a " + type.Name());
    if (type.kind == Kind::Enum) {
      BeginClass(type.Name(), {"value"});
      auto number = static_cast<int32_t>(type.number(value));
      PutValue(TypeOf<int32_t>(), &number);
    } else if (type.kind == Kind::List || type.kind == Kind::Map) {
      BeginClass(type.Name(), type.key ? std::vector<std::string>{"keys", "items"} : std::vector<std::string>{"items"});
      if (type.key) PutRow(*type.key, type.count(value), [&](int i) { return type.keyAt(value, i); });
      PutRow(*type.element, type.count(value), [&](int i) { return type.at(value, i); });
    } else if (auto table = type.FindTable(); table && type.kind == Kind::Record) {
      std::vector<std::string> names;
      for (auto& member : table->members) names.push_back(member.name);
      BeginClass(type.Name(), names);
      for (auto& member : table->members) PutValue(*member.type, member.In(value));
    } else {
      throw NotSupported("a store cannot keep a " + type.Name());
    }
  }
  template <class F>
  void PutRow(const Type& element, int count, F at) {
    Put(ObjectRow), PutObjectId(), Put<int32_t>(count);
    for (int i = 0; i < count; ++i) PutValue(element, at(i));
  }

  int32_t lastId = 0;
};

class Reader {
 public:
  explicit Reader(std::string_view bytes) : rest(bytes) {}

  template <class T>
  T Take() {
    if (rest.size() < sizeof(T)) Refuse("it ends too early");
    T value;
    std::memcpy(&value, rest.data(), sizeof value);
    rest.remove_prefix(sizeof value);
    return value;
  }
  template <class T>
  void Expect(T expected, const char* what) {
    if (Take<T>() != expected) Refuse(std::string("unexpected ") + what);
  }
  std::string TakeText() {
    uint32_t length = 0;
    for (int shift = 0;; shift += 7) {
      auto part = Take<uint8_t>();
      if (shift > 28 || (shift == 28 && part > 0x07)) Refuse("a text is too long");
      length |= static_cast<uint32_t>(part & 0x7F) << shift;
      if (!(part & 0x80)) break;
    }
    if (length > rest.size()) Refuse("a text is longer than the store");
    std::string text(rest.substr(0, length));
    rest.remove_prefix(length);
    if (!IsUtf8(text)) Refuse("a text is no text");
    return text;
  }
  void ExpectHeader() {
    Expect<uint8_t>(Header, "beginning");
    for (int32_t number : {1, -1, 1, 0}) Expect(number, "version");
  }
  void ExpectObjectId() { Expect(++lastId, "object number"); }
  // Every object takes at least a byte.
  int32_t TakeCount() {
    auto count = Take<int32_t>();
    if (count < 0 || static_cast<size_t>(count) > rest.size()) Refuse("a row is longer than the store");
    return count;
  }
  void ExpectEnd() {
    Expect<uint8_t>(End, "end");
    if (rest.find_first_not_of('\0') != std::string_view::npos) Refuse("something follows the end");
  }

  std::string TakeClass(std::vector<std::string>& members) {
    Expect<uint8_t>(Class, "record");
    return TakeClassBody(members);
  }
  std::string TakeClassBody(std::vector<std::string>& members) {
    ExpectObjectId();
    auto name = TakeText();
    members.resize(static_cast<size_t>(TakeCount()));
    for (auto& member : members) member = TakeText();
    for (size_t i = 0; i < members.size(); ++i) Expect(ObjectMember, "member type");
    return name;
  }

  Value TakeValue() {
    switch (auto record = Take<uint8_t>()) {
      case None: return {};
      case Boxed: return TakePrimitive();
      case Text: ExpectObjectId(); return TakeText();
      case Class: return TakeObject();
      default: Refuse("unknown record " + std::to_string(record));
    }
  }

 private:
  Value TakePrimitive() {
    switch (auto type = Take<uint8_t>()) {
      case Bool: {
        auto value = Take<uint8_t>();
        if (value > 1) Refuse("a truth value is neither");
        return value == 1;
      }
      case Int32: return Take<int32_t>();
      case UInt32: return Take<uint32_t>();
      case Int64: return Take<int64_t>();
      case UInt64: return Take<uint64_t>();
      case Float: return Take<float>();
      case Double: return Take<double>();
      case DateTime: return Date::FromBinary(Take<int64_t>());
      default: Refuse("unknown type " + std::to_string(type));
    }
  }
  Value TakeObject() {
    if (++depth > DeepestNesting) Refuse("it is nested too deeply");
    std::vector<std::string> members;
    auto name = TakeClassBody(members);
    auto known = Known().find(name);
    if (known == Known().end()) Refuse("unknown record \"" + name + "\"");
    auto& type = *known->second;
    auto value = type.make();
    if (type.kind == Kind::Enum) {
      ExpectMembers(members, {"value"});
      type.setNumber(value.get(), TakeValue().Get<int32_t>());
    } else if (type.kind == Kind::Record) {
      TakeMembers(type, members, value.get());
    } else {
      ExpectMembers(members, type.key ? std::vector<std::string>{"keys", "items"} : std::vector<std::string>{"items"});
      std::vector<std::shared_ptr<void>> keys, items;
      if (type.key) keys = TakeRow(*type.key);
      items = TakeRow(*type.element);
      if (type.key && keys.size() != items.size()) Refuse("keys and values do not match");
      for (size_t i = 0; i < items.size(); ++i)
        type.key ? type.put(value.get(), keys[i].get(), items[i].get()) : type.append(value.get(), items[i].get());
    }
    --depth;
    return Value::FromData(type, value.get());
  }
  void ExpectMembers(const std::vector<std::string>& members, const std::vector<std::string>& expected) {
    if (members != expected) Refuse("a record has other members");
  }
  // Members that a later version has no use for are passed over, new ones keep their defaults.
  void TakeMembers(const Type& type, const std::vector<std::string>& members, void* record) {
    auto table = type.FindTable();
    for (auto& name : members) {
      auto value = TakeValue();
      if (auto member = table->Find(name)) Assign(*member->type, member->In(record), value);
    }
  }
  std::vector<std::shared_ptr<void>> TakeRow(const Type& element) {
    Expect<uint8_t>(ObjectRow, "record");
    ExpectObjectId();
    std::vector<std::shared_ptr<void>> row(static_cast<size_t>(TakeCount()));
    for (auto& item : row) {
      item = element.make();
      Assign(element, item.get(), TakeValue());
    }
    return row;
  }
  void Assign(const Type& type, void* target, const Value& value) {
    if (type.kind == Kind::Value) *static_cast<Value*>(target) = value;
    else if (value.ExactType() && *value.ExactType()->info == *type.info) type.assign(target, value.Data());
    else Refuse("a value is no " + type.Name());
  }

  std::string_view rest;
  int32_t lastId = 0;
  int depth = 0;
};

}  // namespace

bool ObjectGraph::Know(const Type& type) {
  Known()[type.Name()] = &type;
  return true;
}

std::string ObjectGraph::Write(const StoredValues& values) {
  Writer writer;
  writer.PutHeader();
  std::vector<std::string> keys;
  for (auto& [key, value] : values) keys.push_back(key);
  writer.BeginClass(RootName, keys);
  for (auto& [key, value] : values) writer.PutValue(TypeOf<Value>(), &value);
  writer.Put(End);
  return writer.bytes;
}

StoredValues ObjectGraph::Read(std::string_view bytes) {
  Reader reader(bytes);
  reader.ExpectHeader();
  std::vector<std::string> keys;
  if (reader.TakeClass(keys) != RootName) Refuse("it holds no map");
  StoredValues values;
  for (auto& key : keys) values.Set(key, reader.TakeValue());
  if (values.Count() != static_cast<int>(keys.size())) Refuse("a key stands twice");
  reader.ExpectEnd();
  return values;
}

std::string ObjectGraph::WriteText(const std::string& text) {
  Writer writer;
  writer.PutHeader(), writer.PutTextObject(text), writer.Put(End);
  return writer.bytes;
}

std::string ObjectGraph::ReadText(std::string_view bytes) {
  Reader reader(bytes);
  reader.ExpectHeader();
  reader.Expect<uint8_t>(Text, "record");
  reader.ExpectObjectId();
  auto text = reader.TakeText();
  reader.ExpectEnd();
  return text;
}

}  // namespace PellucorGames::CrodleModule
