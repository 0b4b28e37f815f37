#pragma once
#include <functional>
#include <string>
#include <typeinfo>

#include "engine/core/List.hpp"
#include "engine/core/Thing.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/time/Routine.hpp"

namespace engine {

// Any file as it stands.
struct TextFile : Shared {
  std::string text;
};

// Everything the game shows or reads is a file below assets/, asked for by its path without the ending. The same path
// gives the same shared, changeable object for the whole run; of pictures, sounds and figures as long as it is used.
namespace Assets {

// None when the file is missing or of another kind. The class asked for decides the kind: a component class gives the
// template's component, a shared class that is listed is read as a record.
template <class T>
Ref<T> Load(const std::string& path);

// How files of one kind are read: the endings to look for in turn, and a function that gets the file's full name.
using Reader = std::function<Ref<Thing>(const std::string& file, const std::string& path)>;
bool AddKind(const std::type_info& type, List<std::string> endings, Reader reader);
template <class T>
bool AddKind(List<std::string> endings, Reader reader) {
  return AddKind(typeid(T), std::move(endings), std::move(reader));
}

// A listed class from the fields of a JSON file with any ending. Wrong ones are logged and skipped. whenMade gets it
// before the first field is read.
Ref<Shared> ReadRecord(const std::type_info& type, const std::string& file,
                       const std::function<void(Ref<Shared>)>& whenMade = {});
template <class T>
Ref<T> ReadRecord(const std::string& file) {
  return ReadRecord(typeid(T), file).template As<T>();
}

// Things of this class go with the last who refers to them, and are read anew when they are wanted again.
bool LetGo(const std::type_info& type);
template <class T>
bool LetGo() {
  return LetGo(typeid(T));
}
// Now and then, by the frame loop.
void DropUnused();

Ref<Thing> LoadThing(const std::type_info& type, const std::string& path);
Ref<SceneObject> LoadTemplate(const std::string& path);
// What a reference of this type can point to.
Ref<Thing> LoadReferred(const Type& reference, const std::string& path);

// Completes on a later frame, also with none.
template <class T>
void LoadAsync(const std::string& path, std::function<void(Ref<T>)> done) {
  Later(NoOwner, 0, [path, done] { done(Load<T>(path)); });
}

// By address: the name of a level's folder, of a map or of an ad. Answers come on a later frame, also that there is
// nothing.
void Locate(const std::string& address, std::function<void(List<std::string>)> done);
// What Make gives can be shown without a halt: its pictures are drawn meanwhile.
void Make(const std::string& address, Ref<SceneObject> parent, std::function<void(Ref<SceneObject>)> done);
inline bool isSilent = false;  // for tests: neither ever answers, as when a phone's storage hangs
// Destroys a copy that Make gave, and lets go what only the folder of its name has; false if it is none of these, and
// then does nothing.
bool Release(Ref<SceneObject> instance);

// Reads every file below the folder as what it is and tells each mistake with file and object.
List<std::string> Check(const std::string& folder);
inline bool isChecking = false;         // what is else left to another thread is judged at once
inline bool isReadingSettings = false;  // which name pictures that may never be shown

// The folder that is searched; tests add folders of their own, which are searched first.
void SetRoot(const std::string& folder);
void AddRoot(const std::string& folder);
// The full name of the first file with one of the endings, or empty.
std::string Find(const std::string& path, const List<std::string>& endings);
// The same for other threads, in folders that were asked for before.
const List<std::string>& Roots();
std::string FindIn(const List<std::string>& roots, const std::string& path, const List<std::string>& endings);
// The names of the folders that lie directly in this one, in their order.
List<std::string> FoldersIn(const std::string& folder);

}  // namespace Assets

template <class T>
Ref<T> Assets::Load(const std::string& path) {
  if constexpr (std::is_same_v<T, SceneObject>) {
    return LoadTemplate(path);
  } else if constexpr (std::is_base_of_v<Component, T>) {
    auto object = LoadTemplate(path);
    return object ? object->Get<T>() : nullptr;
  } else {
    return LoadThing(typeid(T), path).template As<T>();
  }
}

}  // namespace engine
