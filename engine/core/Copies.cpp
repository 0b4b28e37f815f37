/*
 * Copies the listed, stored members of one thing into another, each by the kind of its type.
 * CopyMembers and CopySettings walk the members, CopyValue handles one value, and TwinOf decides
 * whether a reference keeps its target or gets a copy of it. They call each other down through
 * nested records, lists and parts. All share one Twins map, so a part referred to twice becomes
 * one copy referred to twice.
 */
#include "engine/core/Copies.hpp"

namespace engine {
namespace {

void CopyValue(const Type& type, void* to, const void* from, Twins& twins);

Thing* TwinOf(Thing* thing, Twins& twins) {
  if (auto twin = twins.find(thing); twin != twins.end()) return twin->second.Get();
  auto part = dynamic_cast<Shared*>(thing);
  if (!part || !part->isPart) return thing;
  auto& table = *Table::Of(typeid(*part));
  auto copy = NewListed(table);
  copy->isPart = true;
  // Entered before its members are copied: a part that leads back to itself then finds this twin
  // instead of being copied without end.
  twins[part] = copy;
  CopyMembers(table, static_cast<Thing*>(copy.Get()), thing, twins);
  Guarded(table.name + ".OnValidate", [&] { copy->OnValidate(); });
  return copy.Get();
}

void CopyValue(const Type& type, void* to, const void* from, Twins& twins) {
  if (!type.IsCopiedByParts()) return type.assign(to, from);
  if (type.kind == Kind::Reference) {
    auto thing = type.thing(from);
    if (thing) thing->OnWanted();
    auto twin = TwinOf(thing, twins);
    if (twin == thing || !type.refer(to, twin)) type.assign(to, from);
  } else if (type.kind == Kind::Event) {
    type.clear(to);
    for (auto& authored : type.bindings(from)) {
      // The authored binding is const and shared with the source, so the new target is written to
      // a copy.
      auto binding = std::make_shared<Binding>(*authored);
      binding->target = TwinOf(authored->target.Get(), twins);
      if (!authored->argument.IsAbsent()) CopyValue(TypeOf<Value>(), &binding->argument, &authored->argument, twins);
      type.bind(to, binding);
    }
  } else if (type.kind == Kind::Value) {
    auto& value = *static_cast<const Value*>(from);
    type.assign(to, from);
    // The plain assignment is enough unless the value inside has parts of its own.
    if (value.IsAbsent() || !value.ExactType()->IsCopiedByParts()) return;
    auto copy = value.ExactType()->make();
    CopyValue(*value.ExactType(), copy.get(), value.Data(), twins);
    *static_cast<Value*>(to) = Value::FromData(*value.ExactType(), copy.get());
  } else if (type.kind == Kind::Record) {
    CopyMembers(*type.FindTable(), to, from, twins);
  } else {
    type.clear(to);
    for (int i = 0, count = type.count(from); i < count; ++i) {
      auto element = type.element->make();
      CopyValue(*type.element, element.get(), type.at(from, i), twins);
      // Keys go over as they are; only elements can get twins.
      if (type.key) type.put(to, type.keyAt(from, i), element.get());
      else type.append(to, element.get());
    }
  }
}

}  // namespace

void CopyMembers(const Table& table, void* to, const void* from, Twins& twins) {
  for (auto& member : table.members)
    if (member.IsStored()) CopyValue(*member.type, member.In(to), member.In(from), twins);
}

void CopySettings(const Thing& from, Thing& to) {
  // Exactly the same class, since one field table serves both sides.
  if (typeid(from) != typeid(to)) throw InvalidArgument("settings go only between two things of one class");
  Twins twins;
  for (auto& field : Fields(from))
    if (field.role == Role::Field)
      Guarded("copying " + field.name, [&] { CopyValue(*field.type, field.In(&to), field.In(&from), twins); });
}

}  // namespace engine
