#pragma once
#include <functional>
#include <string>

#include "engine/scene/SceneObject.hpp"

namespace engine {

// Reads a tree of objects from a JSON file: a level, a screen, a scene or a part that others nest.
//
//   { "name": "Bridge", "active": false,
//     "components": [ { "type": "BridgeLevel", "fields": { "planks": ["p1", "p2"], "stepSize": 2 } } ],
//     "children": [
//       { "id": "p1", "name": "Plank", "anchoredPosition": [0, 120], "components": [
//           { "type": "Drag", "events": { "end": [ { "to": "root", "call": "Place", "arg": 1 } ] } } ] },
//       { "id": "p2", "template": "Shared/Plank", "set": { "Drag.interactable": false } } ] }
//
// An object without a "Size" has none: no picture on it is seen, and no finger finds it.
// "fills": true stretches an object over its parent: anchors from [0, 0] to [1, 1].
// Keys of an object besides these are its own fields, spelled as SceneObject lists them: "Size", "LocalAngles". The
// names of a component's fields and operations stand in the FIELDS line of its class. "root" is the top object's id.
// A reference to a component is the id of its object; one with a slash is a file: "Pictures/Bell".
// Every mistake is logged with file and object; the rest of the file still works.
namespace Templates {

// None if the file is missing or no JSON. whenBuilt gets the tree before its fields are written.
SceneObject* Read(const std::string& path, const std::function<void(SceneObject&)>& whenBuilt = {});
// Read and placed in the scene, without a shared original.
Ref<SceneObject> Make(const std::string& path, Ref<SceneObject> parent);

}  // namespace Templates

}  // namespace engine
