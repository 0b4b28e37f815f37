/*
 * Keeps a rope as a line of points and derives two things from it: a picture stretched from its
 * first point to its last, laid anew late in the frame, and one box collider for each segment.
 * InitRope has to come first, since UpdateRope and AddPosition read the first point. The colliders
 * do not follow a moved end until CreateCollider is called again.
 */
#include "game/minigames/zones/RopeBehaviour.hpp"

#include "engine/scene/Layers.hpp"

FIELDS(RopeBehaviour, thickness, obstacleLayer, collidersRoot, pool, picture)

namespace {

// Lays an object of that length along the way from one point to the other. Gives the length.
float LayAlong(SceneObject& object, Vector2 from, Vector2 to) {
  Vector2 way = to - from;
  object.SetLocalPosition(Lerp(from, to, 0.5f));
  object.SetLocalAngles({0, 0, std::atan2(way.y, way.x) / DegreesToRadians});
  return way.Length();
}

}  // namespace

void RopeBehaviour::OnCreated() {
  line = object->Get<LineRenderer>();
  CreateCollider();
}

void RopeBehaviour::OnLateFrame() {
  if (!picture || !line) return;
  picture->visible = line->points.Count() > 1;
  if (!picture->visible) return;
  picture->drawnSize.x = LayAlong(*picture->object, line->points.front(), line->points.back());
  picture->sortingOrder = line->sortingOrder;
}

void RopeBehaviour::InitRope(Vector2 startPos) { line->points = {startPos}; }

void RopeBehaviour::UpdateRope(Vector2 currentPos, float maxDistance) {
  Vector2 start = line->points.front(), way = currentPos - start;
  // From (0, 0) to a finger at (6, 0) with a reach of 3 the factor is 3 / 6 = 0.5, and the end
  // stops at (3, 0).
  AddPosition(way.Length() > maxDistance ? start + way * (maxDistance / way.Length()) : currentPos);
}

void RopeBehaviour::AddPosition(Vector2 endPos) { line->points = {line->points.front(), endPos}; }

void RopeBehaviour::CreateCollider() {
  EnsureRoot();
  Build();
}

void RopeBehaviour::EnsureRoot() {
  if (!collidersRoot) collidersRoot = NewObject("RopeColliders", object);
}

void RopeBehaviour::EnsurePool(int count) {
  while (pool.Count() < count) pool.Add(NewObject("SegCollider", collidersRoot)->Add<BoxCollider>());
}

void RopeBehaviour::Build() {
  if (!line) return;
  // Without the max, an empty line would give -1 segments.
  int segments = std::max(0, line->points.Count() - 1), layer = Layers::Number(obstacleLayer);
  EnsurePool(segments);
  // The pool does not shrink: parts beyond the last segment are switched off and wait for a longer
  // line.
  for (int i = 0; i < pool.Count(); ++i) {
    auto& part = *pool[i]->object;
    part.SetActive(i < segments);
    if (i >= segments) continue;
    pool[i]->size = {LayAlong(part, line->points[i], line->points[i + 1]), thickness};
    if (layer >= 0) part.layer = layer;
  }
}
