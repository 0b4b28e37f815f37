/*
 * Turns a path below the asset roots into a shared object and keeps it in one cache for the whole
 * run, keyed by class and path. LoadThing is the centre: it takes the reader registered for the
 * class or else reads a JSON record, guards against failure and files the result. Locate and Make
 * work by address and answer through Later; Make notes its copies in a list, by which Release
 * tells which templates can be forgotten. Check loads what lies below a folder and gathers what
 * the log received meanwhile.
 */
#include "engine/assets/Assets.hpp"

#include <filesystem>
#include <map>
#include <set>
#include <typeindex>

#include "engine/assets/ParsedFiles.hpp"
#include "engine/assets/Template.hpp"
#include "engine/core/MainThread.hpp"
#include "engine/core/Table.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Json.hpp"
#include "engine/draw/DrawnTexture.hpp"
#include "engine/scene/Lifecycle.hpp"

namespace engine {
namespace {

struct FileKind {
  List<std::string> endings;
  Assets::Reader read;
};

// A class that is missing in kinds is read as a JSON record. The roots are searched from front to
// back.
struct Cache {
  std::map<std::type_index, FileKind> kinds;
  std::set<std::type_index> passing;  // classes whose things are let go
  // The class is part of the key, so one path asked for as two classes makes two entries.
  std::map<std::pair<std::type_index, std::string>, Ref<Thing>> loaded;
  List<std::string> roots{"assets"};
};

// Never destroyed: what still shows an asset may outlive everything else.
Cache& TheCache() {
  // Made at the first call, so the constants at the end of the file can register kinds while
  // statics are still being set up.
  static auto& cache = *new Cache;
  return cache;
}

// Tells which fields and files a configuration names in vain.
class RecordReader : public JsonReader {
 public:
  explicit RecordReader(std::string file) : file(std::move(file)) {}
  void Unknown(const std::string& member, const Table& table) override {
    LogOf("Assets").Error(file + ": " + table.name + " has no field \"" + member + "\"");
  }
  Ref<Thing> Resolve(const std::string& text, const Type& wanted) override {
    auto thing = JsonReader::Resolve(text, wanted);
    if (!thing) LogOf("Assets").Error(file + ": there is no " + wanted.Name() + " \"" + text + "\"");
    return thing;
  }

 private:
  std::string file;
};

}  // namespace

Ref<Shared> Assets::ReadRecord(const std::type_info& type, const std::string& file,
                               const std::function<void(Ref<Shared>)>& whenMade) {
  // A class without a table gives none quietly; a file that does not suit throws BadFormat.
  if (!Table::Of(type)) return nullptr;
  auto parsed = ParsedFiles::Get(file);
  auto& json = *parsed;
  if (!json.is_object()) throw BadFormat("\"" + file + "\" is no record");
  // It may be of a class derived from the one asked for, and then names it.
  auto name = json.find("$type");
  auto table = name == json.end() ? Table::Of(type) : Table::Named(name->is_string() ? name->get<std::string>() : "");
  auto record = table ? NewListed(*table) : nullptr;
  if (!record) throw BadFormat("\"" + file + "\" is of no class that a file can be read as");
  // From here on a file that refers back to this one can find the record, instead of reading it
  // again without end.
  if (whenMade) whenMade(record);
  RecordReader reader(file);
  // Each member is guarded alone, so a bad one leaves the others to be read.
  for (auto& [name, value] : json.items())
    if (name != "$type") Guarded(file + ": " + name, [&] { reader.ReadMember(name, value, *table, record.Get()); });
  // Runs once the fields are in, since it may compare them. If it throws, LoadThing takes the
  // record out of the cache again.
  record->OnValidate();
  return record;
}

// The result lets a constant at namespace scope make the call. A second call for the same class
// replaces the first.
bool Assets::AddKind(const std::type_info& type, List<std::string> endings, Reader reader) {
  TheCache().kinds[type] = {std::move(endings), std::move(reader)};
  return true;
}

// True for the first call with a class, false for a repeat, which changes nothing.
bool Assets::LetGo(const std::type_info& type) { return TheCache().passing.insert(type).second; }

void Assets::DropUnused() {
  auto& cache = TheCache();
  std::erase_if(cache.loaded, [&](auto& entry) {
    auto& [key, thing] = entry;
    // A count of 1 means that only the cache still refers to the thing. Empty entries go whatever
    // their class is.
    return !thing || (cache.passing.contains(key.first) && thing->life->references == 1);
  });
}

// This replaces all roots, while AddRoot puts one in front: {"assets"} becomes {"extra",
// "assets"}, and a file in extra hides the one of the same name. What is already loaded stays as
// it was.
void Assets::SetRoot(const std::string& folder) { TheCache().roots = {folder}; }
void Assets::AddRoot(const std::string& folder) {
  auto& roots = TheCache().roots;
  roots.insert(roots.begin(), folder);
}

const List<std::string>& Assets::Roots() { return TheCache().roots; }

std::string Assets::Find(const std::string& path, const List<std::string>& endings) {
  return FindIn(Roots(), path, endings);
}

std::string Assets::FindIn(const List<std::string>& roots, const std::string& path, const List<std::string>& endings) {
  // Two dots are refused anywhere, even inside a name such as "a..b", so the text of a path cannot
  // climb out of a root.
  if (path.empty() || path.front() == '/' || path.find("..") != std::string::npos) return {};
  // The root outranks the ending: a .csv in the first root is found before a .txt in the second,
  // though .txt is listed first.
  for (auto& root : roots)
    for (auto& ending : endings) {
      auto file = root + "/" + path + ending;
      if (Files::Exists(file)) return file;
    }
  return {};
}

List<std::string> Assets::FoldersIn(const std::string& folder) {
  std::set<std::string> names;
  for (auto& root : TheCache().roots) {
    std::error_code isMissing;
    // A root without this folder gives an error code instead of an exception, and so adds nothing.
    // The set merges names that several roots share and sorts them.
    for (auto& entry : std::filesystem::directory_iterator(root + "/" + folder, isMissing))
      if (entry.is_directory()) names.insert(entry.path().filename().string());
  }
  return {names.begin(), names.end()};
}

Ref<Thing> Assets::LoadThing(const std::type_info& type, const std::string& path) {
  if (!MainThread::IsCurrent()) throw InvalidOperation("an asset is loaded off the main thread: " + path);
  auto& cache = TheCache();
  auto key = std::pair(std::type_index(type), path);
  if (auto found = cache.loaded.find(key); found != cache.loaded.end() && found->second) {
    // Being named in settings does not mean that a thing will be used, so it is not told that it
    // is wanted.
    if (!isReadingSettings) found->second->OnWanted();
    return found->second;
  }
  // The flag passes on to whatever a Config/ file loads in turn, also from other folders. The old
  // value is kept because loads nest: only the outermost settings file clears it again.
  bool areSettings = path.starts_with("Config/"),
       wereSettings = std::exchange(isReadingSettings, isReadingSettings || areSettings);
  // What its fields refer to may refer back.
  auto remember = [&](Ref<Thing> made) { cache.loaded[key] = made; };
  Ref<Thing> thing;
  auto kind = cache.kinds.find(type);
  bool isRecord = kind == cache.kinds.end();
  Guarded(path, [&] {
    auto file = Find(path, isRecord ? List<std::string>{".json"} : kind->second.endings);
    if (!file.empty()) thing = isRecord ? ReadRecord(type, file, remember) : kind->second.read(file, path);
  });
  isReadingSettings = wereSettings;
  // A reader may have filed its thing before it failed. Erasing the entry keeps the half-read
  // thing from being handed out, and the next request tries again.
  if (thing) remember(thing);
  else cache.loaded.erase(key);
  return thing;
}

Ref<SceneObject> Assets::LoadTemplate(const std::string& path) {
  return LoadThing(typeid(SceneObject), path).As<SceneObject>();
}

Ref<Thing> Assets::LoadReferred(const Type& reference, const std::string& path) {
  auto table = reference.FindTable();
  // Interfaces are neither listed nor a kind of file: components have them.
  bool isFile = table ? !table->isComponent : TheCache().kinds.contains(*reference.target);
  if (isFile && *reference.target != typeid(SceneObject)) return LoadThing(*reference.target, path);
  auto object = LoadTemplate(path);
  // A scratch value of the reference's type: refer tries to put a thing into it and tells whether
  // it fits. The template's top object is tried first, then its components in order.
  auto probe = reference.make();
  if (!object || reference.refer(probe.get(), object.Get())) return object;
  for (auto component : object->Components())
    if (reference.refer(probe.get(), component)) return component;
  return nullptr;
}

namespace {

List<std::string> LocationsOf(const std::string& address) {
  List<std::string> found;
  // The address "12" is looked for as Levels/12/Level, Maps/12 and Ads/12. Make takes the first
  // that exists, so this order decides between equal names.
  for (auto& path : {"Levels/" + address + "/Level", "Maps/" + address, "Ads/" + address})
    if (!Assets::Find(path, {".json"}).empty()) found.push_back(path);
  return found;
}

struct Instance {
  Ref<SceneObject> object;
  std::string path;
};
std::vector<Instance>& Instances() {
  static auto& instances = *new std::vector<Instance>;
  return instances;
}

// The templates that lie in its own folder, unless another copy may still use them.
void ForgetPartsOf(const std::string& path) {
  for (auto& instance : Instances())
    if (instance.path == path) return;
  // "Levels/12/Level" gives "Levels/12/", and "Maps/Park" gives "Maps/Park/".
  auto folder = path.ends_with("/Level") ? path.substr(0, path.rfind('/') + 1) : path + "/";
  std::erase_if(TheCache().loaded, [&](auto& entry) {
    auto& [key, thing] = entry;
    // The copy's own template stays, and so does whatever is no template, such as pictures.
    if (key.first != typeid(SceneObject) || key.second == path || !key.second.starts_with(folder)) return false;
    if (auto part = thing.template As<SceneObject>()) Lifecycle::DropTree(*part);
    return true;
  });
}

// Asks again through Later until the pictures are ready, so the answer may take several frames.
void AnswerWhenReady(std::function<void()> answer) {
  if (DrawnTextures::AreReady()) answer();
  else Later(NoOwner, 0, [answer] { AnswerWhenReady(answer); });
}

}  // namespace

void Assets::Locate(const std::string& address, std::function<void(List<std::string>)> done) {
  if (!isSilent) Later(NoOwner, 0, [address, done] { done(LocationsOf(address)); });
}

void Assets::Make(const std::string& address, Ref<SceneObject> parent, std::function<void(Ref<SceneObject>)> done) {
  if (isSilent) return;
  Later(NoOwner, 0, [address, parent, done] {
    auto locations = LocationsOf(address);
    if (locations.empty()) return done(nullptr);
    // Read anew each time: several hundred levels are too many to keep.
    ParsedFiles::ReadAhead(locations[0], [path = locations[0], parent, done] {
      Ref<SceneObject> made;
      // The parent may have been destroyed while the files were read. Then nothing is made, and
      // done still gets its answer, with none.
      if (!parent.WasDestroyed()) Guarded(path, [&] { made = Templates::Make(path, parent); });
      // Copies destroyed by other means than Release leave empty rows, which would keep their
      // templates from being forgotten.
      std::erase_if(Instances(), [](auto& instance) { return !instance.object; });
      if (made) Instances().push_back({made, path});
      AnswerWhenReady([made, done] { done(made); });
    });
  });
}

bool Assets::Release(Ref<SceneObject> object) {
  auto& instances = Instances();
  auto instance = std::find_if(instances.begin(), instances.end(), [&](auto& row) { return row.object == object; });
  // An empty reference must be refused by itself, since it could equal the row of a copy that has
  // already been destroyed.
  if (!object || instance == instances.end()) return false;
  // Its own hooks may still copy them while it ends.
  Later(NoOwner, 0, [path = instance->path] { ForgetPartsOf(path); });
  instances.erase(instance);
  Destroy(object);
  return true;
}

namespace {

// Empty if the file is sound as far as its own kind can tell; the log has the rest.
std::string MistakeIn(const std::string& file) {
  auto dot = file.rfind('.');
  auto path = file.substr(0, dot), ending = dot == std::string::npos ? "" : file.substr(dot);
  if (ending != ".json") {
    // The reader is called directly, past the cache, and its result is dropped: only whether it
    // fails matters.
    for (auto& [type, kind] : TheCache().kinds)
      if (kind.endings.Contains(ending))
        return Guarded(file, [&] { kind.read(Assets::Find(path, {ending}), path); }) ? "" : "cannot be read";
    return "is of no kind that the game knows";
  }
  if (path.starts_with("Config/")) {
    // A configuration is of the class that its file is named after: "Config/Shop" is read as Shop.
    auto table = Table::Named(path.substr(path.rfind('/') + 1));
    return table && Assets::LoadThing(*table->info, path) ? "" : "is no configuration";
  }
  // A record that stands outside the configurations names its class.
  std::string type;
  bool isJson = Guarded(file, [&] {
    auto json = ParseJson(Files::Read(Assets::Find(path, {ending})));
    if (json.is_object()) type = json.value("$type", "");
  });
  if (!isJson) return "cannot be read";
  if (!type.empty()) {
    auto table = Table::Named(type);
    return table && Assets::LoadThing(*table->info, path) ? "" : "is no " + type;
  }
  // JSON without a "$type" counts as a template.
  auto object = Assets::LoadTemplate(path);
  if (!object) return "cannot be read";
  bool isLevel = path.starts_with("Levels/") && path.ends_with("/Level");
  return isLevel && object->IsActive() ? "a level is stored inactive: give its top object \"active\": false" : "";
}

}  // namespace

List<std::string> Assets::Check(const std::string& folder) {
  namespace fs = std::filesystem;
  // In front of the other roots, so that the relative names below are found in this folder first.
  // It stays there after the check.
  AddRoot(folder);
  isChecking = true;
  std::vector<std::string> files;
  for (auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.is_regular_file()) files.push_back(fs::relative(entry.path(), folder).string());
  // The order in which a directory is walked is unspecified; sorting keeps the report the same
  // from run to run.
  std::sort(files.begin(), files.end());
  List<std::string> mistakes;
  size_t known = 0;  // what classes complained of at the start counts, too
  for (auto& file : files) {
    // Only logged, not added to the list: the loop below picks it up from the log along with what
    // the readers logged themselves.
    if (auto mistake = MistakeIn(file); !mistake.empty()) LogOf("Assets").Error(file + ": " + mistake);
    auto lines = Log::Lines();
    // Goes on where the last file ended, so a line is reported once.
    for (; known < lines.size(); ++known)
      if (auto& line = lines[known]; line.severity != Severity::Info)
        mistakes.push_back(line.text.substr(0, line.shown) + (line.object.empty() ? "" : " @ " + line.object));
  }
  isChecking = false;
  return mistakes;
}

namespace {

// The constant exists for its initializer, which registers the kind before the first load.
const bool textsListed = Assets::AddKind<TextFile>({".txt", ".csv"}, [](const std::string& file, const std::string&) {
  auto made = New<TextFile>();
  made->text = Files::Read(file);
  return Ref<Thing>(made);
});
const bool templatesListed = Assets::AddKind<SceneObject>({".json"}, [](const std::string&, const std::string& path) {
  // Files the root once the tree stands but before its values are written, so that a reference
  // back to this template finds it.
  auto remember = [&](SceneObject& root) { TheCache().loaded[{typeid(SceneObject), path}] = &root; };
  return Ref<Thing>(Templates::Read(path, remember));
});

}  // namespace
}  // namespace engine
