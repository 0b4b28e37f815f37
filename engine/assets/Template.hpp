#pragma once
#include <functional>
#include <string>

#include "engine/scene/SceneObject.hpp"

namespace engine {

// Reads a tree of objects from a JSON file: a level, a screen, a scene or a part that others nest.
//
//   {"name": "Bridge", "active": false,
//    "BridgeLevel": {"planks": ["plank", "rotten"], "stepSize": 2},
//    "children": [
//     {"name": "Plank", "anchoredPosition": [0, 120],
//      "Image": {"sprite": "Shared/Things/Board"},
//      "Drag": {"end": [{"to": "root", "call": "Place", "arg": 1}]}},
//     {"id": "rotten", "name": "Plank2", "template": "Shared/Plank", "set": {"Drag.interactable": false}}]}
//
// "Image" and "Drag" are classes of components, and what stands there are their fields and events. Whoever has two of
// one class writes them as a list. "enabled": false turns a component off.
// An object without a "Size" has none: no picture on it is seen, and no finger finds it.
// "fills": true stretches an object over its parent: anchors from [0, 0] to [1, 1].
// "row": {"count": 5, "step": [74, 0]} makes five of it, each so much further on; "Star1" is followed by "Star2".
// Keys of an object besides these are its own fields, spelled as SceneObject lists them: "Size", "LocalAngles". The
// names of a component's fields and operations stand in the FIELDS line of its class.
// An object is referred to by its name with a small first letter, or by an "id" where several have that name; the top
// one also as "root". A reference to a component is that of its object; one with a slash is a file: "Pictures/Bell".
// Every mistake is logged with file and object; the rest of the file still works.
namespace Templates {

// None if the file is missing or no JSON. whenBuilt gets the tree before its fields are written.
SceneObject* Read(const std::string& path, const std::function<void(SceneObject&)>& whenBuilt = {});
// Read and placed in the scene, without a shared original.
Ref<SceneObject> Make(const std::string& path, Ref<SceneObject> parent);

}  // namespace Templates

}  // namespace engine
