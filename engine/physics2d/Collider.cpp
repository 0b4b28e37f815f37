/*
 * Turns collider shapes into pieces made of corners and a radius, and signs colliders and bodies
 * in and out of the space they belong to. Each shape places its pieces through whatever matrix it
 * is given: Bounds passes the world matrix, while the space passes one in the library's units as
 * seen from the body. A component holds its space from OnEnabled to OnDisabled, with leaving and
 * being taken back treated alike, and hands its questions about contacts and sleep to that space.
 * Without a space those questions answer false and the requests do nothing.
 */
#include "engine/physics2d/Collider.hpp"

#include <algorithm>
#include <cmath>

#include "engine/touch/Drag.hpp"

namespace engine {

ENUMERATION(BodyType, Dynamic, Kinematic, Static)
FIELDS(PhysicsMaterial, friction, restitution)
FIELDS(Collider, offset, isTrigger, queryOnly, material)
FIELDS(BoxCollider, size)
FIELDS(CircleCollider, radius)
FIELDS(PolygonCollider, paths)
FIELDS(EdgeCollider, points, edgeRadius)
FIELDS(Body2D, type, mass, gravityScale, velocity, angularVelocity, damping, angularDamping, freezeX, freezeY,
       freezeRotation, continuous, interpolate, material)

ShapePoints BoxCollider::Points(const Matrix& place) const {
  // Without a size the box covers the object's own area, wherever its origin lies: an extent of
  // (100, 40) and a local corner of (-50, 0) put the middle at (0, 20). With a size it is centred
  // on the origin. The offset is added in both cases.
  Vector2 half = Extent() / 2, start = size == Vector2() ? object->LocalCorner() + half : Vector2();
  Vector2 right = place.Direction({half.x, 0}), up = place.Direction({0, half.y}), middle = place.Point(start + offset);
  return {{middle - right - up, middle + right - up, middle + right + up, middle - right + up}, 4, 0};
}

namespace {
// A circle stays a circle under uneven scaling by taking the larger stretch: scaled by 2 and 3, a
// radius of 50 becomes 150.
float ScaleOf(const Matrix& place) { return std::max(Vector2(place.x).Length(), Vector2(place.y).Length()); }
}  // namespace

ShapePoints CircleCollider::Points(const Matrix& place) const {
  return {{place.Point(offset)}, 1, std::fabs(radius) * ScaleOf(place)};
}

void EdgeCollider::AddPieces(const Matrix& place, std::vector<ShapePoints>& pieces) const {
  float reach = std::fabs(edgeRadius) * ScaleOf(place);
  // Starting at the second point gives one piece fewer than there are points, so an empty or
  // single-point line has none.
  for (int i = 1; i < points.Count(); ++i)
    pieces.push_back({{place.Point(points[i - 1] + offset), place.Point(points[i] + offset)}, 2, reach});
}

Ref<Body2D> Collider::Body() const {
  for (auto place = object.Get(); place; place = place->ParentPointer()) {
    // A body that is not running is passed over in favour of one farther up. The object carrying
    // the space is still asked for its body before the search ends there.
    if (auto body = place->Get<Body2D>(); body && body->IsRunning()) return body;
    if (place->Get<PhysicsSpace2D>()) break;
  }
  return nullptr;
}

Bounds2D Collider::Bounds() const {
  std::vector<ShapePoints> pieces;
  AddPieces(object->WorldMatrix(), pieces);
  if (pieces.empty()) return {object->WorldPosition(), {}};
  // The first corner enters without its radius, but the loop visits it again and widens the box by
  // it.
  Vector2 low = pieces[0].points[0], high = low;
  for (auto& piece : pieces)
    for (int i = 0; i < piece.count; ++i) {
      auto point = piece.points[i];
      low = {std::min(low.x, point.x - piece.radius), std::min(low.y, point.y - piece.radius)};
      high = {std::max(high.x, point.x + piece.radius), std::max(high.y, point.y + piece.radius)};
    }
  return {(low + high) / 2, (high - low) / 2};
}

namespace {

// Cuts the area into strips between the heights of all corners. What lies between the first and second edge of a strip,
// the third and fourth and so on belongs to it.
std::vector<std::array<Vector2, 3>> CutIntoTriangles(const List<List<Vector2>>& paths) {
  struct Edge {
    Vector2 low, high;
    // Divides by the height of the edge, so level edges must not get here.
    float At(float y) const { return Lerp(low.x, high.x, (y - low.y) / (high.y - low.y)); }
  };
  std::vector<Edge> edges;
  std::vector<float> heights;
  for (auto& path : paths)
    for (size_t i = 0; i < path.size(); ++i) {
      auto from = path.data()[i], to = path.data()[(i + 1) % path.size()];
      heights.push_back(from.y);
      // Level edges bound no strip sideways and are dropped, though their heights still count as
      // borders of strips.
      if (from.y != to.y) edges.push_back(from.y < to.y ? Edge{from, to} : Edge{to, from});
    }
  std::sort(heights.begin(), heights.end());
  heights.erase(std::unique(heights.begin(), heights.end()), heights.end());

  std::vector<std::array<Vector2, 3>> triangles;
  for (size_t strip = 1; strip < heights.size(); ++strip) {
    float bottom = heights[strip - 1], top = heights[strip], middle = (bottom + top) / 2;
    std::vector<Edge> sides;
    // No corner lies inside a strip, so an edge either spans it wholly or stays out. The order is
    // taken at mid-height because edges may share a corner at the bottom or top.
    for (auto& edge : edges)
      if (edge.low.y <= bottom && edge.high.y >= top) sides.push_back(edge);
    std::sort(sides.begin(), sides.end(), [&](auto& a, auto& b) { return a.At(middle) < b.At(middle); });
    // A square from 0 to 10 with a hole from 3 to 7 has sides at 0, 3, 7 and 10 beside the hole,
    // which fills 0 to 3 and 7 to 10. Each filled part is split into two triangles.
    for (size_t i = 1; i < sides.size(); i += 2) {
      Vector2 a{sides[i - 1].At(bottom), bottom}, b{sides[i].At(bottom), bottom}, c{sides[i].At(top), top},
          d{sides[i - 1].At(top), top};
      triangles.push_back({a, b, c}), triangles.push_back({a, c, d});
    }
  }
  return triangles;
}

}  // namespace

void PolygonCollider::SetPaths(List<List<Vector2>> paths) {
  this->paths = std::move(paths);
  triangles = CutIntoTriangles(this->paths);
}

// Those written in an asset.
void PolygonCollider::OnEnabled() {
  // Triangles that were set before enabling are kept; they are computed only when there are none
  // yet.
  if (triangles.empty()) triangles = CutIntoTriangles(paths);
  Collider::OnEnabled();
}

void PolygonCollider::AddPieces(const Matrix& place, std::vector<ShapePoints>& pieces) const {
  for (auto& [a, b, c] : triangles)
    pieces.push_back({{place.Point(a + offset), place.Point(b + offset), place.Point(c + offset)}, 3, 0});
}

namespace {

BodyType TypeOfBody(const Collider& collider) {
  auto body = collider.Body();
  return body ? body->type : BodyType::Static;
}

// A collider without a running body counts as Static here. Kinematic against Static passes only
// with a trigger, and two Static ones never do.
bool MayEverTouch(const Collider& a, const Collider& b) {
  auto first = TypeOfBody(a), second = TypeOfBody(b);
  if (first == BodyType::Dynamic || second == BodyType::Dynamic) return true;
  return (a.isTrigger || b.isTrigger) && (first != BodyType::Static || second != BodyType::Static);
}

}  // namespace

bool Collider::IsTouching(Ref<Collider> other) const {
  if (!space || !other) return false;
  // The warning comes once for each asking collider, and the question is still answered below.
  if (!wasAskedInVain && !MayEverTouch(*this, *other)) {
    wasAskedInVain = true;
    LogOf("Physics").Warn("it can never touch \"" + other->object->name +
                              "\": one needs a Body2D, and one must be a trigger "
                              "unless that body is Dynamic",
                          object);
  }
  return space->AreTouching(*this, *other);
}
bool Collider::IsTouchingLayers(uint32_t mask) const { return space && space->IsTouchingLayers(*this, mask); }

void Collider::OnEnabled() {
  if (IsLeaving()) return;
  space = PhysicsSpace2D::Of(object);
  space->Add(*this);
}

void Collider::OnDisabled() {
  // The member is cleared before Remove runs, so a second call, such as leaving followed by
  // disabling, does nothing. The reference taken out keeps the space alive until Remove returns.
  if (space) std::exchange(space, nullptr)->Remove(*this);
}

void Collider::OnLeaving() { OnDisabled(); }
void Collider::OnTakenBack() { OnEnabled(); }

void Body2D::OnEnabled() {
  if (IsLeaving()) return;
  space = PhysicsSpace2D::Of(object);
  space->Add(*this);
}

void Body2D::OnDisabled() {
  if (space) std::exchange(space, nullptr)->Remove(*this);
}

void Body2D::OnLeaving() { OnDisabled(); }
void Body2D::OnTakenBack() { OnEnabled(); }

void Body2D::Sleep() {
  if (space) space->SetAwake(*this, false);
}
void Body2D::WakeUp() {
  if (space) space->SetAwake(*this, true);
}
bool Body2D::IsAwake() const { return space && space->IsAwake(*this); }

void Freeze(Ref<SceneObject> object) {
  for (auto& drag : object->GetAll<Drag>()) Destroy(drag);
  // Circle, polygon and edge colliders are left on the object.
  for (auto& box : object->GetAll<BoxCollider>()) Destroy(box);
  if (auto body = object->Get<Body2D>()) Destroy(body);
}

}  // namespace engine
