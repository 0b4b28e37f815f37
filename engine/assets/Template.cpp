#include "engine/assets/Template.hpp"

#include <map>
#include <memory>

#include "engine/assets/Assets.hpp"
#include "engine/assets/Mistakes.hpp"
#include "engine/assets/ParsedFiles.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Json.hpp"
#include "engine/scene/Layers.hpp"
#include "engine/scene/Lifecycle.hpp"

namespace engine {
namespace {

// One file, or one place where it is nested: ids count from here.
struct Scope {
  std::string file, prefix;
  std::shared_ptr<Scope> outer;  // which nests it
  SceneObject* root = nullptr;

  bool IsIn(const std::string& other) const { return file == other || (outer && outer->IsIn(other)); }
};
using ScopeRef = std::shared_ptr<Scope>;

// A value to be written when the whole tree stands, since references may point ahead.
struct Assignment {
  SceneObject* object;
  Component* component;  // none: of the object itself
  std::string name;
  const Json* value;
  ScopeRef scope;
};

class TemplateReader : public JsonReader {
 public:
  SceneObject* ReadFile(const std::string& path, const std::string& prefix, const ScopeRef& outer);
  void AssignAll();

 protected:
  Ref<Thing> Resolve(const std::string& text, const Type& wanted) override;
  void ReadEvent(const Json& json, const Type& type, void* event) override;
  void Unknown(const std::string& member, const Table& table) override;

 private:
  SceneObject* ReadObject(const Json& json, const ScopeRef& in);
  void ReadPart(const std::string& key, const Json& value, const std::string& id, SceneObject& object,
                const ScopeRef& in);
  void ReadComponent(const Json& json, SceneObject& object, const ScopeRef& in);
  void ReadOverride(const std::string& path, const Json& value, SceneObject& nested, const std::string& id,
                    const ScopeRef& in);
  void Assign(const Assignment& assignment);
  void Bind(const Json& call, const Type& type, void* event);
  void Complain(const std::string& text) const;
  // A mistake costs the part in which it stands, not its neighbours.
  template <class F>
  void Try(const std::string& part, F read) const;
  std::string TextIn(const Json& json, const char* key, std::string fallback = {}) const;
  template <class T>
  T ValueOf(const Json& json, T fallback) {
    JsonReader::Read(json, TypeOf<T>(), &fallback);
    return fallback;
  }
  SceneObject* Find(const std::string& id) const;

  std::map<std::string, SceneObject*> ids;
  std::vector<Assignment> assignments;
  std::vector<std::shared_ptr<const Json>> files;
  ScopeRef scope;  // of what is read or written at this moment
  const SceneObject* place = nullptr;
};

// The n-th part of the object that such a reference can point to.
Thing* PartOf(SceneObject& object, const Type& reference, int index) {
  auto probe = reference.make();
  if (reference.refer(probe.get(), &object)) return &object;
  for (auto component : object.Components())
    if (reference.refer(probe.get(), component) && index-- == 0) return component;
  return nullptr;
}

// An operation of the object or of one of its components; "Drag.EndDrag" names the component's class.
std::pair<Thing*, const Member*> FindOperation(SceneObject& object, const std::string& name) {
  auto dot = name.find('.');
  auto type = name.substr(0, dot == std::string::npos ? 0 : dot), operation = name.substr(dot + 1);
  std::vector<Thing*> things;
  if (type.empty()) things.push_back(&object);
  for (auto component : object.Components())
    if (type.empty() || component->TypeName() == type) things.push_back(component);
  for (auto thing : things)
    for (auto& member : Fields(*thing))
      if (member.name == operation && member.call) return {thing, &member};
  return {};
}

void TemplateReader::Complain(const std::string& text) const {
  Log::Error("Template", (scope ? scope->file + ": " : "") + text, place ? place->name : "");
}

template <class F>
void TemplateReader::Try(const std::string& part, F read) const {
  try {
    read();
  } catch (const std::exception& fault) {
    Complain(part + ": " + fault.what());
  }
}

std::string TemplateReader::TextIn(const Json& json, const char* key, std::string fallback) const {
  if (!json.is_object() || !json.contains(key)) return fallback;
  if (json[key].is_string()) return json[key].get<std::string>();
  Complain("\"" + std::string(key) + "\" is a text, not " + json[key].dump());
  return fallback;
}

void TemplateReader::Unknown(const std::string& member, const Table& table) {
  Complain(table.name + " has no field \"" + member + "\", only " + table.Choices());
}

SceneObject* TemplateReader::Find(const std::string& id) const {
  if (id == "root") return scope->root;
  auto found = ids.find(scope->prefix + id);
  return found == ids.end() ? nullptr : found->second;
}

Ref<Thing> TemplateReader::Resolve(const std::string& text, const Type& wanted) {
  Ref<Thing> thing;
  if (text.find('/') != std::string::npos) {
    thing = Assets::LoadReferred(wanted, text);
    if (!thing) Complain("there is no " + wanted.Name() + " \"" + text + "\"");
    return thing;
  }
  auto colon = text.find(':');
  auto object = Find(text.substr(0, colon));
  if (!object) {
    Complain("there is no id \"" + text + "\"");
    return nullptr;
  }
  int32_t index = 0;
  if (colon == std::string::npos || ParseInt(text.substr(colon + 1), index)) thing = PartOf(*object, wanted, index);
  if (!thing) Complain("\"" + text + "\" has no " + wanted.Name());
  return thing;
}

SceneObject* TemplateReader::ReadFile(const std::string& path, const std::string& prefix, const ScopeRef& outer) {
  auto file = Assets::Find(path, {".json"});
  if (file.empty() || (outer && outer->IsIn(path + ".json"))) {
    if (outer) Complain(file.empty() ? "there is no template \"" + path + "\"" : "\"" + path + "\" nests itself");
    return nullptr;
  }
  std::shared_ptr<const Json> json;
  if (!Guarded(path + ".json", [&] { json = ParsedFiles::Get(file); })) return nullptr;
  files.push_back(json);
  return ReadObject(*json, std::make_shared<Scope>(Scope{path + ".json", prefix, outer}));
}

SceneObject* TemplateReader::ReadObject(const Json& json, const ScopeRef& in) {
  auto outerScope = std::exchange(scope, in);
  auto outerPlace = place;
  SceneObject* object = nullptr;
  // Without an id of its own, what it nests still gets names for its overrides.
  auto id = TextIn(json, "id", "#" + std::to_string(files.size()));
  if (!json.is_object()) {
    Complain("an object is written as { }, not as " + json.dump());
  } else if (json.contains("template")) {
    object = ReadFile(TextIn(json, "template"), in->prefix + id + ".", in);
  } else {
    object = Lifecycle::MakeObject("");
  }
  if (object) {
    place = object;
    scope = in;
    if (!in->root) in->root = object;
    object->name = TextIn(json, "name", object->name);
    for (auto& [key, value] : json.items()) Try("\"" + key + "\"", [&] { ReadPart(key, value, id, *object, in); });
  }
  scope = outerScope, place = outerPlace;
  return object;
}

void TemplateReader::ReadPart(const std::string& key, const Json& value, const std::string& id, SceneObject& object,
                              const ScopeRef& in) {
  if (key == "name" || key == "template") return;
  if (key == "tag") {
    object.tag = ValueOf(value, object.tag);
  } else if (key == "layer") {
    object.layer = Layers::Number(ValueOf<std::string>(value, ""));
    if (object.layer < 0) Complain("there is no layer " + value.dump()), object.layer = 0;
  } else if (key == "active") {
    object.SetActive(ValueOf(value, object.IsActive()));
  } else if (key == "fills") {
    static const Json lower{0, 0}, upper{1, 1};
    if (!ValueOf(value, false)) return;
    assignments.push_back({&object, nullptr, "anchorMin", &lower, in});
    assignments.push_back({&object, nullptr, "anchorMax", &upper, in});
  } else if (key == "id") {
    if (!value.is_string()) return;
    if (id.empty() || id[0] < 'a' || id[0] > 'z') Complain("an id begins with a small letter, not " + value.dump());
    if (!ids.emplace(in->prefix + id, &object).second || (id == "root" && &object != in->root))
      Complain("two objects have the id " + value.dump());
  } else if (key == "components") {
    for (auto& component : value) Try("a component", [&] { ReadComponent(component, object, in); });
  } else if (key == "children") {
    for (auto& child : value)
      if (auto made = ReadObject(child, in)) Lifecycle::AttachRaw(*made, object);
  } else if (key == "set") {
    for (auto& [path, written] : value.items())
      Try("\"" + path + "\"", [&] { ReadOverride(path, written, object, id, in); });
  } else {
    assignments.push_back({&object, nullptr, key, &value, in});
  }
}

void TemplateReader::ReadComponent(const Json& json, SceneObject& object, const ScopeRef& in) {
  auto name = TextIn(json, "type");
  if (name.empty()) return Complain("a component is written as { \"type\": its class }, not as " + json.dump());
  auto table = Table::Named(name);
  if (!table) return Complain("there is no class \"" + name + "\"");
  auto component = Lifecycle::AddRaw(object, *table);
  for (auto& [key, value] : json.items()) {
    if (key == "fields" || key == "events")
      for (auto& [field, written] : value.items()) assignments.push_back({&object, component, field, &written, in});
    else if (key == "enabled") component->SetEnabled(ValueOf(value, component->IsEnabled()));
    else if (key != "type") Complain(name + ": \"" + key + "\" is none of type, enabled, fields, events");
  }
}

// "Drag.interactable" is a field of the nested top object's component, "slot.Drag.interactable" one of an inner object,
// "slot.anchoredPosition" or "slot.active" one of that object itself.
void TemplateReader::ReadOverride(const std::string& path, const Json& value, SceneObject& nested,
                                  const std::string& id, const ScopeRef& in) {
  auto dot = path.rfind('.');
  auto field = path.substr(dot + 1), owner = dot == std::string::npos ? "" : path.substr(0, dot);
  auto object = &nested;
  Component* component = nullptr;
  auto takeObject = [&](const std::string& inner) {
    auto found = ids.find(in->prefix + id + "." + inner);
    if (found != ids.end()) object = found->second;
    return found != ids.end();
  };
  if (!owner.empty() && !takeObject(owner)) {
    auto mark = owner.rfind('.');
    auto type = owner.substr(mark + 1);
    if (mark != std::string::npos && !takeObject(owner.substr(0, mark)))
      return Complain("\"" + path + "\": there is no id \"" + owner.substr(0, mark) + "\" in the nested template");
    for (auto candidate : object->Components())
      if (!component && candidate->TypeName() == type) component = candidate;
    if (!component) return Complain("\"" + path + "\": there is no " + type);
  }
  bool isPart = field == "tag" || field == "layer" || field == "active" || field == "fills";
  if (component && field == "enabled") component->SetEnabled(ValueOf(value, component->IsEnabled()));
  else if (!component && field == "name") object->name = ValueOf(value, object->name);
  else if (!component && isPart) ReadPart(field, value, id, *object, in);
  else assignments.push_back({object, component, field, &value, in});
}

void TemplateReader::Assign(const Assignment& assignment) {
  scope = assignment.scope, place = assignment.object;
  Thing& thing = assignment.component ? static_cast<Thing&>(*assignment.component) : *assignment.object;
  ReadMember(assignment.name, *assignment.value, *Table::Of(typeid(thing)), &thing);
}

void TemplateReader::ReadEvent(const Json& json, const Type& type, void* event) {
  if (!json.is_array()) throw BadFormat("an event is a row of calls");
  for (auto& call : json) Try("a call", [&] { Bind(call, type, event); });
}

void TemplateReader::Bind(const Json& call, const Type& type, void* event) {
  auto id = TextIn(call, "to"), name = TextIn(call, "call");
  auto target = Find(id);
  if (!target) return Complain("there is no id \"" + id + "\"");
  auto [thing, operation] = FindOperation(*target, name);
  if (!operation) return Complain("\"" + target->name + "\" has no operation \"" + name + "\"");
  for (auto& [key, value] : call.items())
    if (key != "to" && key != "call" && key != "arg") Complain("\"" + key + "\" is none of to, call, arg");
  if (call.contains("arg") && !operation->type)
    Complain("\"" + name + "\" takes no value, but \"arg\" is " + call["arg"].dump());
  auto binding = std::make_shared<Binding>();
  binding->target = thing;
  binding->operation = operation;
  if (call.contains("arg") && operation->type) {
    auto argument = operation->type->make();
    Read(call["arg"], *operation->type, argument.get());
    binding->argument = Value::FromData(*operation->type, argument.get());
  }
  if (!binding->Fits(type.element))
    return Complain("\"" + name + "\" takes a " + operation->type->Name() + ", which the event does not give");
  type.bind(event, binding);
}

void TemplateReader::AssignAll() {
  for (auto& assignment : assignments)
    Try((assignment.component ? assignment.component->TypeName() + "." : "") + assignment.name,
        [&] { Assign(assignment); });
}

}  // namespace

SceneObject* Templates::Read(const std::string& path, const std::function<void(SceneObject&)>& whenBuilt) {
  TemplateReader reader;
  auto root = reader.ReadFile(path, "", nullptr);
  if (!root) return nullptr;
  if (whenBuilt) whenBuilt(*root);
  reader.AssignAll();
  for (auto component : Lifecycle::ComponentsOf(*root))
    if (!component->IsLeaving()) try {
        component->OnValidate();
      } catch (...) {
        LogCaught(path + ".json: " + component->TypeName() + ".OnValidate", component->object->name);
      }
  for (auto component : Lifecycle::ComponentsOf(*root))
    if (!component->IsLeaving())
      for (auto& mistake : MistakesOf(*component))
        Log::Error("Template", path + ".json: " + mistake, component->object->name);
  return root;
}

Ref<SceneObject> Templates::Make(const std::string& path, Ref<SceneObject> parent) {
  auto root = Read(path);
  if (root) Lifecycle::Place(*root, parent.Get(), parent ? nullptr : &Scenes::Active());
  return root;
}

}  // namespace engine
