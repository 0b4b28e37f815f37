/*
 * Builds a tree of objects from a JSON template in two passes. ReadFile and ReadObject first make
 * the objects and components, nested templates included, note their ids by file and queue the
 * field values; AssignAll then writes these in the order they were queued, when every id is known.
 * Because a nested file is queued before the rest of the object that nests it, the outer file has
 * the last word. Templates::Read then validates the components and logs mistakes, and Make puts
 * the result under a parent or into the active scene.
 */
#include "engine/assets/Template.hpp"

#include <cctype>
#include <deque>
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

// One file, or one place where it is nested, and what the objects written there are called.
struct Scope {
  struct Named {
    // It points to no object once two have the same name and neither has an id of its own, which
    // lets Find tell an ambiguous name from an unknown one.
    SceneObject* object = nullptr;  // none: several have the name
    const Scope* nested = nullptr;  // the template it is made of
    bool hasOwnId = false;
  };

  std::string file;
  const Scope* outer = nullptr;  // which nests it
  SceneObject* root = nullptr;
  std::map<std::string, Named, std::less<>> ids{};

  bool IsIn(const std::string& other) const { return file == other || (outer && outer->IsIn(other)); }
  // "slot", or "shelf.slot" for what is written in the template of which the shelf is made.
  const Named* Find(std::string_view id) const {
    // Each level takes off one name: "a.b.c" looks up a here, b in the template of a, and c in the
    // template of b. A name that is no nested template ends the search with none.
    auto dot = id.find('.');
    auto found = ids.find(id.substr(0, dot));
    if (found == ids.end() || dot == std::string_view::npos) return found == ids.end() ? nullptr : &found->second;
    return found->second.nested ? found->second.nested->Find(id.substr(dot + 1)) : nullptr;
  }
};

// A value to be written when the whole tree stands, since references may point ahead.
struct Assignment {
  SceneObject* object;
  Component* component;  // none: of the object itself
  std::string name;
  // Points into a document that the reader keeps in files, or into a static constant, so it still
  // holds when AssignAll runs.
  const Json* value;
  const Scope* scope;
};

// How often an object stands there that is written once, each time a step further on.
struct TemplateRow {
  int count = 1;
  Vector2 step;
};
RECORD(TemplateRow, count, step)

class TemplateReader : public JsonReader {
 public:
  // Its root is what the file describes.
  const Scope* ReadFile(const std::string& path, const Scope* outer);
  void AssignAll();
  std::vector<std::shared_ptr<const Binding>> calls;

 protected:
  Ref<Thing> Resolve(const std::string& text, const Type& wanted) override;
  void ReadEvent(const Json& json, const Type& type, void* event) override;
  void Unknown(const std::string& member, const Table& table) override;

 private:
  SceneObject* ReadObject(const Json& json, Scope& in);
  void ReadChild(const Json& json, SceneObject& parent, Scope& in);
  void ReadRow(const Json& json, SceneObject& parent, Scope& in);
  void GiveId(SceneObject& object, const Json& json, const Scope* nested, Scope& in);
  void ReadPart(const std::string& key, const Json& value, SceneObject& object, const Scope* nested, Scope& in);
  void ReadComponents(const std::string& type, const Json& json, SceneObject& object, const Scope& in);
  void ReadComponent(const Table& table, const Json& json, SceneObject& object, const Scope& in);
  void ReadOverride(const std::string& path, const Json& value, SceneObject& top, const Scope* nested, Scope& in);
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
  // Complains if there is none.
  SceneObject* Find(const std::string& id) const;

  // A deque, because references to its elements must survive push_back: nested files are added
  // while outer scopes are still in use.
  std::deque<Scope> scopes;
  std::vector<Assignment> assignments;
  // Keeps the documents alive, and the copies that ReadRow makes, as the assignments point into
  // them.
  std::vector<std::shared_ptr<const Json>> files;
  // Together with place this tells Complain where it is and Find which ids count. ReadObject puts
  // both back when it ends; Assign sets them anew each time.
  const Scope* scope = nullptr;  // of what is read or written at this moment
  SceneObject* place = nullptr;
};

// The n-th part of the object that such a reference can point to.
Thing* PartOf(SceneObject& object, const Type& reference, int index) {
  auto probe = reference.make();
  if (reference.refer(probe.get(), &object)) return &object;
  // The index counts only the components that fit: 1 means the second of them. If the object
  // itself fits, the index plays no part.
  for (auto component : object.Components())
    if (reference.refer(probe.get(), component) && index-- == 0) return component;
  return nullptr;
}

// An operation of the object or of one of its components; "Drag.EndDrag" names the component's class.
std::pair<Thing*, const Member*> FindOperation(SceneObject& object, const std::string& name) {
  auto dot = name.find('.');
  // "Drag.EndDrag" has its dot at 4 and splits into "Drag" and "EndDrag". Without a dot, npos + 1
  // wraps round to 0, so the whole text is the operation.
  auto type = name.substr(0, dot == std::string::npos ? 0 : dot), operation = name.substr(dot + 1);
  std::vector<Thing*> things;
  // The object comes first, so its operation wins over one of the same name in a component.
  if (type.empty()) things.push_back(&object);
  for (auto component : object.Components())
    if (type.empty() || component->TypeName() == type) things.push_back(component);
  for (auto thing : things)
    for (auto& member : Fields(*thing))
      if (member.name == operation && member.call) return {thing, &member};
  return {};
}

void TemplateReader::Complain(const std::string& text) const {
  LogOf("Template").Error((scope ? scope->file + ": " : "") + text, Ref<SceneObject>(place));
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
  auto named = scope->Find(id);
  if (!named) Complain("there is no id \"" + id + "\"");
  else if (!named->object) Complain("several objects are called \"" + id + "\": give an id to the one that is meant");
  return named ? named->object : nullptr;
}

Ref<Thing> TemplateReader::Resolve(const std::string& text, const Type& wanted) {
  Ref<Thing> thing;
  // A slash marks the path of another file; anything else is an id within this template.
  if (text.find('/') != std::string::npos) {
    thing = Assets::LoadReferred(wanted, text);
    if (!thing) Complain("there is no " + wanted.Name() + " \"" + text + "\"");
    return thing;
  }
  auto colon = text.find(':');
  auto object = Find(text.substr(0, colon));
  if (!object) return nullptr;
  int32_t index = 0;
  // "slot:1" asks for the second fitting part of slot, plain "slot" for the first. If no number
  // can be read after the colon, the thing stays empty and is complained of below.
  if (colon == std::string::npos || ParseInt(text.substr(colon + 1), index)) thing = PartOf(*object, wanted, index);
  if (!thing) Complain("\"" + text + "\" has no " + wanted.Name());
  return thing;
}

const Scope* TemplateReader::ReadFile(const std::string& path, const Scope* outer) {
  auto file = Assets::Find(path, {".json"});
  // Only the files around this one are compared, so the same template may stand twice side by side
  // but not within itself. A missing outermost file gives none without a complaint.
  if (file.empty() || (outer && outer->IsIn(path + ".json"))) {
    if (outer) Complain(file.empty() ? "there is no template \"" + path + "\"" : "\"" + path + "\" nests itself");
    return nullptr;
  }
  std::shared_ptr<const Json> json;
  if (!Guarded(path + ".json", [&] { json = ParsedFiles::Get(file); })) return nullptr;
  files.push_back(json);
  scopes.push_back({path + ".json", outer});
  auto& made = scopes.back();
  ReadObject(*json, made);
  return made.root ? &made : nullptr;
}

SceneObject* TemplateReader::ReadObject(const Json& json, Scope& in) {
  auto outerScope = std::exchange(scope, &in);
  auto outerPlace = place;
  SceneObject* object = nullptr;
  const Scope* nested = nullptr;
  if (!json.is_object()) {
    Complain("an object is written as { }, not as " + json.dump());
  } else if (json.contains("template")) {
    // The object is the nested template's own root, not a parent of it, so the other keys written
    // here change that root.
    nested = ReadFile(TextIn(json, "template"), &in);
    if (nested) object = nested->root;
  } else {
    object = Lifecycle::MakeObject("");
  }
  if (object) {
    place = object;
    object->name = TextIn(json, "name", object->name);
    // Must come before the parts: the first object to arrive here becomes the root of its file,
    // and children arrive through the same call.
    GiveId(*object, json, nested, in);
    for (auto& [key, value] : json.items()) Try("\"" + key + "\"", [&] { ReadPart(key, value, *object, nested, in); });
  }
  scope = outerScope, place = outerPlace;
  return object;
}

void TemplateReader::ReadChild(const Json& json, SceneObject& parent, Scope& in) {
  if (auto made = ReadObject(json, in)) Lifecycle::AttachRaw(*made, parent);
}

// A number at the end of the name counts on.
void TemplateReader::ReadRow(const Json& json, SceneObject& parent, Scope& in) {
  constexpr int Most = 100;
  auto row = ValueOf(json["row"], TemplateRow());
  if (row.count < 1 || row.count > Most)
    return Complain("a row has 1 to " + std::to_string(Most) + " objects, not " + std::to_string(row.count));
  auto name = TextIn(json, "name");
  // "Lamp3" splits at 4 into "Lamp" and 3, so a row of three gives Lamp3, Lamp4 and Lamp5. If no
  // number can be read, all keep the same name, and that name is then ambiguous as an id.
  auto digits = name.find_last_not_of("0123456789") + 1;
  int32_t number = 0;
  bool isNumbered = ParseInt(name.substr(digits), number);
  auto key = json.contains("LocalPosition") ? "LocalPosition" : "anchoredPosition";
  // Steps count from the written position: a start at x = 10 with a step of 5 gives 10, 15 and 20.
  auto start = json.contains(key) ? ValueOf(json[key], Vector3()) : Vector3();
  for (int i = 0; i < row.count; ++i) {
    // Each object needs a document of its own, since its values are written only later. The "row"
    // goes, or it would be taken for a field of the object.
    auto one = std::make_shared<Json>(json);
    one->erase("row");
    if (isNumbered) (*one)["name"] = name.substr(0, digits) + std::to_string(number + i);
    (*one)[key] = {start.x + row.step.x * i, start.y + row.step.y * i};
    // The depth is the same for the whole row and is written only if there is one.
    if (start.z != 0) (*one)[key].push_back(start.z);
    files.push_back(one);
    ReadChild(*one, parent, in);
  }
}

// By its id, or else by its name with a small first letter.
void TemplateReader::GiveId(SceneObject& object, const Json& json, const Scope* nested, Scope& in) {
  // The top object can be found as "root" in every file, and that entry counts as an id of its
  // own, so no name can displace it.
  if (!in.root) in.root = &object, in.ids["root"] = {&object, nested, true};
  auto id = TextIn(json, "id");
  bool hasOwnId = !id.empty();
  if (!hasOwnId) id = TextIn(json, "name");
  if (id.empty()) return;
  if (!hasOwnId) id[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(id[0])));
  else if (id[0] < 'a' || id[0] > 'z') Complain("an id begins with a small letter, not \"" + id + "\"");
  // An entry that exists is left as it is, and the lines below settle the clash. An id of its own
  // takes the place of a mere name, a later name does not displace an id, and two mere names make
  // the entry ambiguous. Of two equal ids the first stays.
  auto [found, isNew] = in.ids.try_emplace(id, Scope::Named{&object, nested, hasOwnId});
  auto& named = found->second;
  // A top object named "Root" meets its own entry here, which is no clash.
  if (isNew || named.object == &object) return;
  if (hasOwnId && named.hasOwnId) Complain("two objects have the id \"" + id + "\"");
  else if (hasOwnId) named = {&object, nested, true};
  else if (!named.hasOwnId) named.object = nullptr;
}

void TemplateReader::ReadPart(const std::string& key, const Json& value, SceneObject& object, const Scope* nested,
                              Scope& in) {
  static const auto& own = *Table::Of(typeid(SceneObject));
  // ReadObject has dealt with these already.
  if (key == "name" || key == "id" || key == "template") return;
  if (key == "tag") {
    object.tag = ValueOf(value, object.tag);
  } else if (key == "layer") {
    object.layer = Layers::Number(ValueOf<std::string>(value, ""));
    // The unknown layer is replaced by 0, so the object keeps a valid number.
    if (object.layer < 0) Complain("there is no layer " + value.dump()), object.layer = 0;
  } else if (key == "active") {
    object.SetActive(ValueOf(value, object.IsActive()));
  } else if (key == "fills") {
    // Static, because the assignments hold pointers to them until AssignAll.
    static const Json lower{0, 0}, upper{1, 1};
    if (!ValueOf(value, false)) return;
    assignments.push_back({&object, nullptr, "anchorMin", &lower, &in});
    assignments.push_back({&object, nullptr, "anchorMax", &upper, &in});
  } else if (key == "children") {
    for (auto& child : value)
      if (child.is_object() && child.contains("row")) Try("\"row\"", [&] { ReadRow(child, object, in); });
      else ReadChild(child, object, in);
  } else if (key == "set") {
    for (auto& [path, written] : value.items())
      Try("\"" + path + "\"", [&] { ReadOverride(path, written, object, nested, in); });
  } else if (std::isupper(static_cast<unsigned char>(key[0])) && !own.Find(key)) {
    // A capital letter means a component class, unless the object itself has a field of that name.
    ReadComponents(key, value, object, in);
  } else {
    // An unknown key is noticed only when it is assigned.
    assignments.push_back({&object, nullptr, key, &value, &in});
  }
}

void TemplateReader::ReadComponents(const std::string& type, const Json& json, SceneObject& object, const Scope& in) {
  auto table = Table::Named(type);
  if (!table) return Complain("there is no class \"" + type + "\"");
  if (!json.is_array()) return ReadComponent(*table, json, object, in);
  // A list adds one component of the class for each element.
  for (auto& component : json) ReadComponent(*table, component, object, in);
}

void TemplateReader::ReadComponent(const Table& table, const Json& json, SceneObject& object, const Scope& in) {
  if (!json.is_object()) return Complain(table.name + " is written as { its fields }, not as " + json.dump());
  // Adds a new component even if a nested template already brought one of this class; to change
  // that one, its field is written under "set".
  auto component = Lifecycle::AddRaw(object, table);
  for (auto& [field, value] : json.items()) {
    // Needs no other object, so it is applied at once; the other fields wait, as they may hold
    // references.
    if (field != "enabled") assignments.push_back({&object, component, field, &value, &in});
    else Try(table.name + ".enabled", [&] { component->SetEnabled(ValueOf(value, component->IsEnabled())); });
  }
}

// "Drag.interactable" is a field of the nested top object's component, "slot.Drag.interactable" one of an inner object,
// "slot.anchoredPosition" or "slot.active" one of that object itself.
void TemplateReader::ReadOverride(const std::string& path, const Json& value, SceneObject& top, const Scope* nested,
                                  Scope& in) {
  auto dot = path.rfind('.');
  // "slot.Drag.interactable" splits at the last dot into the owner "slot.Drag" and the field
  // "interactable".
  auto field = path.substr(dot + 1), owner = dot == std::string::npos ? "" : path.substr(0, dot);
  auto object = &top;
  Component* component = nullptr;
  // Moves object only if the id is found and clear; otherwise the last choice stands, at first the
  // nested top object.
  auto takeObject = [&](const std::string& inner) {
    auto named = nested ? nested->Find(inner) : nullptr;
    if (named && named->object) object = named->object;
    return named && named->object;
  };
  // The whole owner is tried as an id first. Only if that fails does its last part name a class:
  // "slot.Drag" is then the Drag of slot, and "Drag" alone that of the top object.
  if (!owner.empty() && !takeObject(owner)) {
    auto mark = owner.rfind('.');
    auto type = owner.substr(mark + 1);
    if (mark != std::string::npos && !takeObject(owner.substr(0, mark)))
      return Complain("\"" + path + "\": there is no id \"" + owner.substr(0, mark) + "\" in the nested template");
    // Of several components of the class the first is meant.
    for (auto candidate : object->Components())
      if (!component && candidate->TypeName() == type) component = candidate;
    if (!component) return Complain("\"" + path + "\": there is no " + type);
  }
  bool isPart = field == "tag" || field == "layer" || field == "active" || field == "fills";
  // Switches and names are set now, over what the nested file has already set; other fields are
  // queued behind that file's own values.
  if (component && field == "enabled") component->SetEnabled(ValueOf(value, component->IsEnabled()));
  else if (!component && field == "name") object->name = ValueOf(value, object->name);
  else if (!component && isPart) ReadPart(field, value, *object, nested, in);
  else assignments.push_back({object, component, field, &value, &in});
}

void TemplateReader::Assign(const Assignment& assignment) {
  // Ids in the value are looked up in the file where it was written, even if the object belongs to
  // a template nested there.
  scope = assignment.scope, place = assignment.object;
  // typeid gives the actual class behind the reference, so the table has the fields of the derived
  // component.
  Thing& thing = assignment.component ? static_cast<Thing&>(*assignment.component) : *assignment.object;
  ReadMember(assignment.name, *assignment.value, *Table::Of(typeid(thing)), &thing);
}

void TemplateReader::ReadEvent(const Json& json, const Type& type, void* event) {
  if (!json.is_array()) throw BadFormat("an event is a row of calls");
  // A faulty call is complained of and left out; the others are still bound.
  for (auto& call : json) Try("a call", [&] { Bind(call, type, event); });
}

void TemplateReader::Bind(const Json& call, const Type& type, void* event) {
  auto id = TextIn(call, "to"), name = TextIn(call, "call");
  auto target = Find(id);
  if (!target) return;
  auto [thing, operation] = FindOperation(*target, name);
  if (!operation) return Complain("\"" + target->name + "\" has no operation \"" + name + "\"");
  for (auto& [key, value] : call.items())
    if (key != "to" && key != "call" && key != "arg") Complain("\"" + key + "\" is none of to, call, arg");
  // A value that the operation does not take is dropped, but the call can still be bound.
  if (call.contains("arg") && !operation->type)
    Complain("\"" + name + "\" takes no value, but \"arg\" is " + call["arg"].dump());
  auto binding = std::make_shared<Binding>();
  binding->target = thing;
  binding->operation = operation;
  if (call.contains("arg") && operation->type) {
    // Read into a scratch value of the operation's own type first, so text becomes a number, a
    // reference or whatever it takes.
    auto argument = operation->type->make();
    Read(call["arg"], *operation->type, argument.get());
    binding->argument = Value::FromData(*operation->type, argument.get());
  }
  // Without an "arg" the operation's value has to come from the event, so the two types must
  // agree.
  if (!binding->Fits(type.element))
    return Complain("\"" + name + "\" takes a " + operation->type->Name() + ", which the event does not give");
  type.bind(event, binding);
  // Kept for Templates::Read, which can judge clip names only when all the skeletons have their
  // data.
  calls.push_back(binding);
}

void TemplateReader::AssignAll() {
  // Each value is tried alone, so one that fails leaves the rest of the tree to be filled.
  for (auto& assignment : assignments)
    Try((assignment.component ? assignment.component->TypeName() + "." : "") + assignment.name,
        [&] { Assign(assignment); });
}

}  // namespace

SceneObject* Templates::Read(const std::string& path, const std::function<void(SceneObject&)>& whenBuilt) {
  TemplateReader reader;
  auto file = reader.ReadFile(path, nullptr);
  if (!file) return nullptr;
  auto root = file->root;
  // The objects and components stand, but their queued fields are not written yet. Loading what
  // they refer to may lead back here, so the caller must know the root by now.
  if (whenBuilt) whenBuilt(*root);
  reader.AssignAll();
  // Follows the assignments, so that a hook sees its neighbours filled as well. One that throws is
  // logged, and the next still runs.
  for (auto component : Lifecycle::ComponentsOf(*root))
    if (!component->IsLeaving()) try {
        component->OnValidate();
      } catch (...) {
        LogCaught(path + ".json: " + component->TypeName() + ".OnValidate", component->object->name);
      }
  // The components are listed afresh, since the hooks above may have changed which there are.
  for (auto component : Lifecycle::ComponentsOf(*root))
    if (!component->IsLeaving())
      for (auto& mistake : MistakesOf(*component))
        LogOf("Template").Error(path + ".json: " + mistake, component->object);
  for (auto& call : reader.calls)
    if (auto mistake = MistakeOf(*call); !mistake.empty()) LogOf("Template").Error(path + ".json: " + mistake);
  return root;
}

Ref<SceneObject> Templates::Make(const std::string& path, Ref<SceneObject> parent) {
  auto root = Read(path);
  // With a parent the object goes below it and needs no scene; without one it goes into the active
  // scene. A failed read places nothing and gives none.
  if (root) Lifecycle::Place(*root, parent.Get(), parent ? nullptr : &Scenes::Active());
  return root;
}

}  // namespace engine
