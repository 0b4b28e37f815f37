/*
 * Keeps the sand as a square grid of points, dents it where someone digs and puts a copy of the
 * ring template there. SandBlocks lays out loose blocks tagged RingBlock, and SandRingController
 * destroys those that its triggers meet. Water is poured and taken away in bulk by two timers.
 * OnCreated has to run before any digging or flattening, since it makes the mesh.
 */
#include "game/minigames/sand/DeformablePlane.hpp"

#include "engine/data/Random.hpp"
#include "engine/physics2d/Collider.hpp"
#include "engine/time/Time.hpp"
#include "game/levels/framework/Tags.hpp"

FIELDS(DeformablePlane, defaultThickness, ringTemplate, waterSphere, waterPipe, particleBulkCount, particleLifeTime,
       generateTime, size, pointsAcross)

void DeformablePlane::OnCreated() {
  mesh = New<Mesh>();
  // A size of 20 with 41 points gives a step of 0.5, from -10 to 10. The max keeps a single point
  // from dividing by zero.
  float step = size / static_cast<float>(std::max(1, pointsAcross - 1));
  for (int y = 0; y < pointsAcross; ++y)
    for (int x = 0; x < pointsAcross; ++x)
      mesh->vertices.push_back({static_cast<float>(x) * step - size / 2, static_cast<float>(y) * step - size / 2});
  // Only the first removal waits this long; later ones follow every generateTime. With the
  // defaults, 5 drops come each second and the first go after 10, so about 50 stay.
  lifeTimer = particleLifeTime;
}

void DeformablePlane::Flatten() {
  // A z of 0 is what DeformPlane takes for whole sand, so the same places can be dug again.
  for (auto& vertex : mesh->vertices) vertex.z = 0;
}

bool DeformablePlane::DeformPlane(Vector3 localPositionToDeform, float radius) {
  constexpr float Dent = 1, RingDepth = 0.4f, Rim = 2.15f, RimBelow = 1.2f;
  if (radius == 0) radius = defaultThickness;
  Vector2 point = localPositionToDeform;
  bool hasMoved = false;
  for (auto& vertex : mesh->vertices)
    if (vertex.z == 0 && (Vector2(vertex) - point).Length() < radius) vertex.z = Dent, hasMoved = true;
  if (!hasMoved) return false;
  // The hole must not hang over the frame, but where the water leaves it.
  float reach = size / 2 - Rim;
  // Only the ring is shifted, not the dent. With a size of 20, x stays within -7.85 and 7.85, and
  // y within -8.8 and 7.85.
  point = {Clamp(point.x, -reach, reach), Clamp(point.y, RimBelow - size / 2, reach)};
  auto ring = Copy(ringTemplate, object);
  ring->SetLocalPosition({point, RingDepth});
  ring->SetActive(true);
  return true;
}

void DeformablePlane::OnFrame() {
  generateTimer -= Time::dt, lifeTimer -= Time::dt;
  if (generateTimer < 0) AddWater(), generateTimer = generateTime;
  if (lifeTimer >= 0) return;
  lifeTimer = generateTime;
  for (int i = 0; i < particleBulkCount && !water.empty(); ++i) {
    // New drops are added at the end, so the first is the oldest.
    Destroy(water[0]);
    water.RemoveAt(0);
  }
}

void DeformablePlane::AddWater() {
  auto place = [] { return static_cast<float>(Random::Between(-1, 0)); };
  for (int i = 0; i < particleBulkCount; ++i) {
    auto drop = Copy(waterSphere, waterPipe);
    float x = place(), y = place();
    drop->SetLocalPosition({x, y});
    drop->SetActive(true);
    water.Add(drop);
  }
}

// What a dig leaves: a hole, for which the sand around it has to go.
class SandRingController : public Component {
 public:
  void OnCreated() override {
    for (auto& collider : MeshColliders) collider->SetEnabled(true);
    Start(Appear());
  }
  void SetRendererVisible() {
    for (auto& part : MeshRenderers)
      if (part) part->visible = true;
  }
  void OnTriggerEntered(Ref<Collider> other) override {
    if (other->object->tag == Core::Tag::RingBlock) Destroy(other->object);
  }

 private:
  Routine Appear() {
    // The colliders are on before the ring is seen, so blocks can go first.
    co_await NextFrame{};
    co_await NextFrame{};
    SetRendererVisible();
    // Sand doesn't move: what is still there stays.
    co_await FixedStep{};
    co_await FixedStep{};
    for (auto& collider : MeshColliders) collider->SetEnabled(false);
    if (auto body = object->Get<Body2D>()) Destroy(body);
  }

  List<Ref<Collider>> MeshColliders;
  List<Ref<WorldGraphic>> MeshRenderers;

  COMPONENT(SandRingController, Component)
};
FIELDS(SandRingController, MeshColliders, MeshRenderers, SetRendererVisible)

// Flattens the sand when it is asked to.
class SandPlaneGenerator : public Component {
 public:
  bool generateNow = false;

  void OnFrame() override {
    // The request is cleared as it is read, so one request flattens once. The DeformablePlane has
    // to be on the same object.
    if (std::exchange(generateNow, false)) object->Get<DeformablePlane>()->Flatten();
  }

  COMPONENT(SandPlaneGenerator, Component)
};
FIELDS(SandPlaneGenerator, generateNow)

// Builds the wall out of loose blocks, but for the holes in it.
class SandBlocks : public Component {
 public:
  void OnCreated() override {
    // The fraction is dropped: 20 by 1 gives 20 blocks each way, while a size of 20.5 would give
    // no more.
    auto across = static_cast<int>(size / blockSize);
    for (int x = 0; x < across; ++x)
      for (int y = 0; y < across; ++y) AddBlock(Vector2{static_cast<float>(x), static_cast<float>(y)} * blockSize);
  }

 private:
  void AddBlock(Vector2 corner) {
    // Moves from the block's corner to its middle, with the wall centred on the object: the first
    // block lands at -9.5, the last at 9.5. Holes are tested against this middle alone.
    Vector2 place = corner + Vector2{blockSize - size, blockSize - size} / 2;
    for (auto& hole : holes)
      if (hole.Contains(place)) return;
    auto block = NewObject("Sand", object);
    block->tag = Core::Tag::RingBlock;
    block->SetLocalPosition(place);
    block->Add<BoxCollider>()->size = {blockSize, blockSize};
  }

  float size = 20, blockSize = 1;
  List<Rect> holes;

  COMPONENT(SandBlocks, Component)
};
FIELDS(SandBlocks, size, blockSize, holes)
