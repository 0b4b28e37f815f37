/*
 * Turns a map of typed values into bytes and back, in two steps each way. For writing, ToStored
 * reduces each value to single values, texts, records and rows, and Writer puts these out one
 * after the other. Reader rebuilds the same shapes without knowing the classes they came from, and
 * Convert makes a typed value of them when one is asked for. Writer and Reader number the objects
 * in step, so a change to the order in one needs the same change in the other. A value that cannot
 * be written costs only its own key, while a wrong byte refuses the whole store.
 */
#include "game/foundation/crodle/ObjectGraph.hpp"

#include <cstring>

#include "engine/core/Log.hpp"
#include "engine/data/Format.hpp"
#include "engine/time/Date.hpp"

namespace PellucorGames::CrodleModule {
namespace {

// The first byte of each record, which tells what follows. These numbers stand in saved stores and
// must not change.
enum RecordByte : uint8_t {
  Header = 0x00,
  Class = 0x04,
  Text = 0x06,
  Boxed = 0x08,
  None = 0x0A,
  End = 0x0B,
  ObjectRow = 0x10
};
// Follows the Boxed byte and tells how many bytes to take and as what. Zero must stay free:
// PrimitiveOf answers it for kinds that are not single values.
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
constexpr int DeepestNesting = 32;  // a list in a record takes two
constexpr const char *ItemsName = "items", *KeysName = "keys", *NumberName = "value";

[[noreturn]] void Refuse(const std::string& why) { throw BadFormat("the store is damaged: " + why); }

// Zero for every other kind, which ToStored tests as false.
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
    // Written as it lies in memory, and Take reads it the same way. The type of the argument
    // decides the width, so numbers whose width matters name it.
    bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
  }
  // Broken letters are replaced: the reader takes them for damage of the whole store.
  void PutText(std::string_view broken) {
    auto text = Encode(Decode(broken));
    // The length in bytes, not letters, seven bits at a time with the lowest first; the high bit
    // says that another part follows. 300 becomes 0xAC 0x02. An empty text still writes one zero.
    for (size_t rest = text.size();; rest >>= 7) {
      Put(static_cast<uint8_t>(rest > 0x7F ? (rest & 0x7F) | 0x80 : rest));
      if (rest <= 0x7F) break;
    }
    bytes += text;
  }
  void PutHeader() { Put(Header), Put<int32_t>(1), Put<int32_t>(-1), Put<int32_t>(1), Put<int32_t>(0); }
  // Numbers run from 1 over classes, text objects and rows. Names of classes and members get none,
  // nor do boxed values.
  void PutObjectId() { Put(++lastId); }
  // Only the description: number, name, member names, then a type byte for each member. The values
  // must follow at once, in the same order.
  void BeginClass(const std::string& name, const std::vector<std::string>& members) {
    Put(Class), PutObjectId(), PutText(name), Put(static_cast<int32_t>(members.size()));
    for (auto& member : members) PutText(member);
    for (size_t i = 0; i < members.size(); ++i) Put(ObjectMember);
  }
  void PutTextObject(const std::string& text) { Put(Text), PutObjectId(), PutText(text); }

  // Only what ToStored gives.
  void PutValue(const Value& value) {
    // Asked first, as an absent value has no type to look up further down.
    if (value.IsAbsent()) return Put(None);
    if (value.Is<std::string>()) return PutTextObject(value.Get<std::string>());
    if (value.Is<StoredRecord>()) return PutRecord(*static_cast<const StoredRecord*>(value.Data()));
    if (value.Is<List<Value>>()) return PutRow(*static_cast<const List<Value>*>(value.Data()));
    auto& type = *value.ExactType();
    auto primitive = PrimitiveOf(type.kind);
    // Two bytes, then the content: one byte for a truth value, eight for a date, else four or
    // eight by type. A float takes six bytes in all.
    Put(Boxed), Put(primitive);
    if (type.kind == Kind::Date) Put(value.Get<Date>().ToBinary());
    else if (type.kind == Kind::Bool) Put(static_cast<uint8_t>(value.Get<bool>()));
    else
      bytes.append(static_cast<const char*>(value.Data()),
                   primitive == Int32 || primitive == UInt32 || primitive == Float ? 4 : 8);
  }

 private:
  void PutRecord(const StoredRecord& record) {
    std::vector<std::string> names;
    for (auto& [name, value] : record.members) names.push_back(name);
    BeginClass(record.name, names);
    for (auto& [name, value] : record.members) PutValue(value);
  }
  void PutRow(const List<Value>& row) {
    Put(ObjectRow), PutObjectId(), Put<int32_t>(row.Count());
    for (auto& value : row) PutValue(value);
  }

  int32_t lastId = 0;
};

// Takes values off the front of a view that it does not own: the bytes must outlive it. Whatever
// does not fit throws BadFormat, and the reader is of no use after that.
class Reader {
 public:
  explicit Reader(std::string_view bytes) : rest(bytes) {}

  template <class T>
  T Take() {
    if (rest.size() < sizeof(T)) Refuse("it ends too early");
    T value;
    // Copied rather than cast, since a number may begin at any address.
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
      // The fifth part may only fill bits 28 to 30, so a length stays within 31 bits. Anything
      // above 0x07 there, a high bit included, is refused.
      if (shift > 28 || (shift == 28 && part > 0x07)) Refuse("a text is too long");
      // 0xAC 0x02 gives 44, then 2 << 7 = 256, together 300.
      length |= static_cast<uint32_t>(part & 0x7F) << shift;
      if (!(part & 0x80)) break;
    }
    // Checked before the text is copied, so a false length cannot ask for memory.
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
  // Each object must carry the next number: a gap or a repeated number is refused.
  void ExpectObjectId() { Expect(++lastId, "object number"); }
  // Every object takes at least a byte.
  int32_t TakeCount() {
    // The count sizes a container before its items are read. A row that claims a million items
    // with 100 bytes left is refused here, not after the memory has been taken.
    auto count = Take<int32_t>();
    if (count < 0 || static_cast<size_t>(count) > rest.size()) Refuse("a row is longer than the store");
    return count;
  }
  void ExpectEnd() {
    Expect<uint8_t>(End, "end");
    if (rest.find_first_not_of('\0') != std::string_view::npos) Refuse("something follows the end");
  }

  // For the root, whose record byte is still to come. In a nested record TakeValue has already
  // taken that byte, so it goes on with TakeClassBody.
  std::string TakeClass(std::vector<std::string>& members) {
    Expect<uint8_t>(Class, "record");
    return TakeClassBody(members);
  }
  std::string TakeClassBody(std::vector<std::string>& members) {
    ExpectObjectId();
    auto name = TakeText();
    members.resize(static_cast<size_t>(TakeCount()));
    // All names come first and then all type bytes, as BeginClass writes them.
    for (auto& member : members) member = TakeText();
    for (size_t i = 0; i < members.size(); ++i) Expect(ObjectMember, "member type");
    return name;
  }

  // Calls itself through rows and records. An absent value comes back as an empty Value, not as a
  // fault.
  Value TakeValue() {
    switch (auto record = Take<uint8_t>()) {
      case None: return {};
      case Boxed: return TakePrimitive();
      case Text: ExpectObjectId(); return TakeText();
      case Class:
      case ObjectRow: return TakeNested(record);
      default: Refuse("unknown record " + std::to_string(record));
    }
  }

 private:
  Value TakePrimitive() {
    switch (auto type = Take<uint8_t>()) {
      case Bool: {
        auto value = Take<uint8_t>();
        if (value > 1) Refuse("a truth value is neither");
        // The comparison makes it a bool; the byte itself would be stored under another type, and
        // Convert goes by the exact type.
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
  Value TakeNested(uint8_t record) {
    // Bounds the recursion, so that damaged bytes cannot use up the stack. The count need not be
    // put back on a refusal, which ends the reading.
    if (++depth > DeepestNesting) Refuse("it is nested too deeply");
    Value value = record == ObjectRow ? Value(TakeRow()) : Value(TakeRecord());
    --depth;
    return value;
  }
  StoredRecord TakeRecord() {
    std::vector<std::string> names;
    StoredRecord record{TakeClassBody(names), {}};
    // The values follow the description in the order of its names.
    for (auto& name : names) record.members.Set(name, TakeValue());
    return record;
  }
  List<Value> TakeRow() {
    ExpectObjectId();
    List<Value> row(static_cast<size_t>(TakeCount()));
    for (auto& item : row) item = TakeValue();
    return row;
  }

  std::string_view rest;
  int32_t lastId = 0;
  int depth = 0;
};

// What a typed value looks like in a store: single values as they are, everything else as records and rows of them.
Value ToStored(const Type& type, const void* value, int depth);

// Makes a row of what the given function answers for each index. A list at depth 3 has its row at
// 4 and its items at 5.
template <class F>
Value StoredRow(const Type& element, int count, F at, int depth) {
  List<Value> row;
  for (int i = 0; i < count; ++i) row.push_back(ToStored(element, at(i), depth + 1));
  return row;
}

// Works down through members and items until only single values and texts are left. Throws
// NotSupported for a kind it cannot reduce, and then the whole value under that key is left out,
// not just the part at fault.
Value ToStored(const Type& type, const void* value, int depth) {
  if (depth > DeepestNesting) throw NotSupported("a store cannot keep what is nested so deeply");
  if (type.kind == Kind::Text || PrimitiveOf(type.kind)) return Value::FromData(type, value);
  if (type.kind == Kind::Value) {
    auto& content = *static_cast<const Value*>(value);
    // A Value is only a wrapping: its content is stored under its own exact type and takes no
    // further depth.
    return content.IsAbsent() ? Value() : ToStored(*content.ExactType(), content.Data(), depth);
  }
  if (*type.info == typeid(StoredRecord)) return Value::FromData(type, value);  // read, and never asked for
  // Convert does not compare this name, so a class may be renamed and still be read. It shows up
  // in the log.
  StoredRecord record{type.Name(), {}};
  if (type.kind == Kind::Enum) {
    // An enum is a record with one Int32 member, so its numbers must fit into 32 bits.
    record.members.Set(NumberName, static_cast<int32_t>(type.number(value)));
  } else if (type.kind == Kind::List || type.kind == Kind::Map) {
    int count = type.count(value);
    // Only maps have a key type. {a: 1, b: 2} becomes the row of keys [a, b] and the row of items
    // [1, 2], matched by position.
    if (type.key)
      record.members.Set(KeysName, StoredRow(
                                       *type.key, count, [&](int i) { return type.keyAt(value, i); }, depth + 1));
    record.members.Set(ItemsName, StoredRow(
                                      *type.element, count, [&](int i) { return type.at(value, i); }, depth + 1));
  } else if (auto table = type.FindTable(); table && type.kind == Kind::Record) {
    for (auto& member : table->members)
      record.members.Set(member.name, ToStored(*member.type, member.In(value), depth + 1));
  } else {
    throw NotSupported("a store cannot keep a " + type.Name());
  }
  return record;
}

// The answer points into the record and lives no longer than it does. The value and the type serve
// only for the fault when the row is missing or is no row.
const List<Value>& RowOf(const StoredRecord& record, const char* name, const Value& value, const Type& type) {
  auto row = record.members.Find(name);
  if (!row || !row->Is<List<Value>>()) ThrowWrongType(value, type);
  return *static_cast<const List<Value>*>(row->Data());
}

// Members that this version has no use for are passed over; new ones, and those that changed their type, keep their
// defaults.
void ConvertMembers(const StoredRecord& record, const Table& table, void* target) {
  for (auto& member : table.members) {
    auto value = record.members.Find(member.name);
    // An absent value is handed on only to a member that is itself a Value; another type has
    // nothing to take from it.
    if (!value || (value->IsAbsent() && member.type->kind != Kind::Value)) continue;
    try {
      ObjectGraph::Convert(*value, *member.type, member.In(target));
    } catch (const FailedCast& fault) {
      LogOf("Crodle").Error(record.name + "." + member.name + ": " + fault.what());
    }
  }
}

// Tells a record of this class from a foreign one: a single common name is enough. A stored
// {level, score} fits a class with score and name, and then level is passed over and name keeps
// its default.
bool HasAnyOf(const StoredRecord& record, const Table& table) {
  for (auto& [name, value] : record.members)
    if (table.Find(name)) return true;
  return false;
}

}  // namespace

// Makes no change between number types: an Int32 asked for as Int64 is a wrong type. A target of
// the kind Value is served first, as it takes whatever is stored, absent too.
void ObjectGraph::Convert(const Value& value, const Type& type, void* target) {
  if (type.kind == Kind::Value) return type.assign(target, &value);
  if (value.ExactType() && *value.ExactType()->info == *type.info) return type.assign(target, value.Data());
  if (!value.Is<StoredRecord>()) ThrowWrongType(value, type);
  auto& record = *static_cast<const StoredRecord*>(value.Data());
  auto table = type.FindTable();
  if (type.kind == Kind::Enum) {
    auto number = record.members.Find(NumberName);
    if (!number || !number->Is<int32_t>()) ThrowWrongType(value, type);
    type.setNumber(target, number->Get<int32_t>());
  } else if (type.kind == Kind::List || type.kind == Kind::Map) {
    auto& items = RowOf(record, ItemsName, value, type);
    auto keys = type.key ? &RowOf(record, KeysName, value, type) : nullptr;
    // Keys and items belong together by position, so rows of different length cannot be matched.
    if (keys && keys->Count() != items.Count()) ThrowWrongType(value, type);
    // Filled apart and assigned at the end: if one item does not fit, the target keeps what it
    // had.
    auto row = type.make();
    for (int i = 0; i < items.Count(); ++i) {
      auto item = type.element->make(), key = keys ? type.key->make() : nullptr;
      Convert(items[i], *type.element, item.get());
      if (keys) Convert((*keys)[i], *type.key, key.get());
      keys ? type.put(row.get(), key.get(), item.get()) : type.append(row.get(), item.get());
    }
    type.assign(target, row.get());
  } else if (type.kind == Kind::Record && table && HasAnyOf(record, *table)) {
    ConvertMembers(record, *table, target);
  } else {
    ThrowWrongType(value, type);
  }
}

// The keys of the map become the member names of one root record.
std::string ObjectGraph::Write(const StoredValues& values, const std::function<void(const std::exception&)>& onFault) {
  StoredRecord root{RootName, {}};
  for (auto& [key, value] : values) try {
      // If ToStored throws, nothing is set for this key, and the loop goes on with the next.
      root.members.Set(key, ToStored(TypeOf<Value>(), &value, 0));
    } catch (const std::exception& fault) {
      onFault(Fault("\"" + key + "\": " + fault.what()));
    }
  Writer writer;
  writer.PutHeader(), writer.PutValue(root), writer.Put(End);
  return writer.bytes;
}

// Gives records as they stand and makes no typed values, so a class that no longer exists does not
// hinder the reading.
StoredValues ObjectGraph::Read(std::string_view bytes) {
  Reader reader(bytes);
  reader.ExpectHeader();
  std::vector<std::string> keys;
  if (reader.TakeClass(keys) != RootName) Refuse("it holds no map");
  StoredValues values;
  // The root's values come in the order of its keys, as with any other record.
  for (auto& key : keys) values.Set(key, reader.TakeValue());
  reader.ExpectEnd();
  return values;
}

// The same frame as for a store, but with one text object, number 1, in place of the root record.
std::string ObjectGraph::WriteText(const std::string& text) {
  Writer writer;
  writer.PutHeader(), writer.PutTextObject(text), writer.Put(End);
  return writer.bytes;
}

// Takes only what WriteText gives; a store with a map is refused at the record byte.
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
