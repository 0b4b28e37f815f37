#pragma once
#include "engine/draw/Mesh.hpp"
#include "engine/scene/SceneObject.hpp"

// Lets a flat mesh collide, such as a drawn line. Its outline is numbered loop by loop from corner 0 on.
namespace MeshColliderUtils {

void CreateColliderFromMesh(const Ref<SceneObject>& aTransform, const Mesh& aMesh);
// The collider that is there takes the outline of what lies at this depth.
void UpdateColliderOfMesh(const Ref<SceneObject>& aTransform, const Mesh& aMesh, float zPosition);

}  // namespace MeshColliderUtils
