/*
 * Ties a scene object to a Box2D body and keeps the two in step. Before a step TakePose,
 * TakeSettings, TakeMass and BeforeStep carry the object's state in; afterwards AfterStep and
 * ReadPose carry the result back. The values last exchanged are remembered, so that a difference
 * means the game changed something and not the simulation. The scene uses its own units and
 * degrees, Box2D metres and radians. Without a Body2D the body stays static, as it was made, and
 * just follows the object's pose.
 */
#include "engine/physics2d/BodyHandle.hpp"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float SmallestMass = 1e-4f, LargestMass = 1e9f;

b2Vec2 ToB2(Vector2 v) { return {v.x, v.y}; }
Vector2 FromB2(b2Vec2 v) { return {v.x, v.y}; }

struct Waker : b2QueryCallback {
  // True asks Box2D to go on to the next fixture.
  bool ReportFixture(b2Fixture* fixture) override { return fixture->GetBody()->SetAwake(true), true; }
};

}  // namespace

Pose2D PoseReader::Of(const SceneObject& object) {
  // The parent's pose is kept, so siblings read in a row cost one climb up the tree. It is not
  // noticed when that parent moves: the reader must then be replaced, as ReadPose does.
  if (auto place = object.ParentPointer(); place != parent) {
    above = place ? PoseReader().Of(*place) : Pose2D();
    parent = place;
  }
  auto& outer = above.matrix;
  // A negative determinant means that the parents mirror the object, and then its own turn runs
  // the other way: 30 degrees above and 20 of its own give 10.
  float sense = outer.x.x * outer.y.y - outer.x.y * outer.y.x < 0 ? -1 : 1;
  return {outer * object.LocalMatrix(), above.angle + sense * object.LocalAngles().z, sense};
}

BodyHandle::BodyHandle(b2World& world, float unitsPerMetre, SceneObject& object, Body2D* body)
    : body(body), object(&object), unitsPerMetre(unitsPerMetre) {
  b2BodyDef made;
  b2 = world.CreateBody(&made);
}

// Box2D destroys the fixtures and joints along with the body. The world must still exist here.
BodyHandle::~BodyHandle() { b2->GetWorld()->DestroyBody(b2); }

void BodyHandle::WakeAround() {
  b2->SetAwake(true);
  // What rests against the body or hangs on it would otherwise sleep on in its old place after a
  // change.
  for (auto edge = b2->GetContactList(); edge; edge = edge->next) edge->other->SetAwake(true);
  for (auto edge = b2->GetJointList(); edge; edge = edge->next) edge->other->SetAwake(true);
  if (Moves()) return;  // meets the sleeping ones by itself
  Waker waker;
  for (auto fixture = b2->GetFixtureList(); fixture; fixture = fixture->GetNext())
    if (!ColliderOf(*fixture).isTrigger) b2->GetWorld()->QueryAABB(&waker, fixture->GetAABB(0));
}

void BodyHandle::TakePose(const Pose2D& now) {
  // Taken over even if place and angle are unchanged, as PlaceOf needs the current scale too.
  pose = now;
  Vector2 place = pose.matrix.origin;
  // One sum tests three numbers, since a single infinite or undefined one spoils it. isPlaced lets
  // the first pose through even if it equals the initial values.
  if ((isPlaced && place == position && pose.angle == angle) || !std::isfinite(place.x + place.y + pose.angle)) return;
  position = place, angle = pose.angle, isPlaced = true;
  auto within = [&](float number) { return std::clamp(number / unitsPerMetre, -Farthest, Farthest); };
  b2->SetTransform({within(position.x), within(position.y)}, angle * DegreesToRadians);
  // Read back after the clamping and conversion, so that AfterStep does not take this placement
  // for a movement of the simulation.
  simulatedPosition = b2->GetPosition(), simulatedAngle = b2->GetAngle();
  WakeAround();
}

void BodyHandle::TakeSettings(int64_t step) {
  if (!body) return;
  if (body->type != type) {
    // Box2D reckons the mass anew from the fixtures on a change of type, and likewise for fixed
    // rotation below, so TakeMass has to set ours again. It must therefore run after this method.
    type = body->type, typeChangedIn = step, isMassChanged = true;
    b2->SetType(type == BodyType::Dynamic     ? b2_dynamicBody
                : type == BodyType::Kinematic ? b2_kinematicBody
                                              : b2_staticBody);
    if (!Moves()) body->velocity = velocity = {}, body->angularVelocity = angularVelocity = 0;
  }
  if (body->freezeRotation != b2->IsFixedRotation()) b2->SetFixedRotation(body->freezeRotation), isMassChanged = true;
  // Set on each call, which also undoes what BeforeStep changed for a journey to a destination.
  b2->SetGravityScale(body->gravityScale);
  b2->SetLinearDamping(body->damping);
  b2->SetAngularDamping(body->angularDamping);
  b2->SetBullet(body->continuous);
  if (!Moves()) return;
  // Equal values are the ones AfterStep wrote. Setting them again would wake a sleeping body.
  if (body->velocity != velocity) b2->SetLinearVelocity(ToB2(body->velocity / unitsPerMetre));
  if (body->angularVelocity != angularVelocity) b2->SetAngularVelocity(body->angularVelocity * DegreesToRadians);
  velocity = body->velocity, angularVelocity = body->angularVelocity;
}

// The library reckons with areas; our mass is a setting.
void BodyHandle::TakeMass() {
  // The exchange stands first so that the flag is cleared even when the mass differs as well.
  if (!body || (!std::exchange(isMassChanged, false) && mass == body->mass)) return;
  mass = body->mass;
  if (type != BodyType::Dynamic) return;
  b2MassData whole{0, {0, 0}, 0};
  for (auto fixture = b2->GetFixtureList(); fixture; fixture = fixture->GetNext()) {
    b2MassData part;
    fixture->GetShape()->ComputeMass(&part, 1);
    // Centres are weighted by area, and inertias simply add up because Box2D gives them about the
    // body's origin. Areas 1 and 3 with a wanted mass of 8 put the centre three quarters of the
    // way to the second, and the inertia is scaled by 8 / 4 = 2. Without fixtures, centre and
    // inertia stay 0.
    whole.mass += part.mass, whole.center += part.mass * part.center, whole.I += part.I;
  }
  float wanted = std::min(LargestMass, std::max(SmallestMass, mass));
  if (whole.mass > 0) {
    whole.center *= 1 / whole.mass, whole.I *= wanted / whole.mass;
    // Rounding may leave nothing of a small shape's inertia far from the body's origin, which would end the program.
    whole.I = std::max(whole.I, wanted * b2Dot(whole.center, whole.center) * 1.0001f);
  }
  whole.mass = wanted;
  b2->SetMassData(&whole);
}

Matrix BodyHandle::PlaceOf(const SceneObject& part, PoseReader& poses) const {
  Matrix place = &part == object ? pose.matrix : poses.Of(part).matrix;
  float scale = 1 / unitsPerMetre;
  // Into the body's own frame: shift, turn back, then scale to metres. At 100 units per metre,
  // with the body at 300, 0 turned by 90 degrees, a part at 350, 0 ends at 0, -0.5.
  place.origin -= Vector3(position);
  return Matrix::Place({}, {0, 0, -angle}, {scale, scale, scale}) * place;
}

void BodyHandle::BeforeStep() {
  if (!body) return;
  // Both are taken before the check for movement, so that a body that does not move saves up no
  // forces for later.
  auto force = std::exchange(body->pendingForce, {});
  auto destination = std::exchange(body->destination, {});
  if (!Moves()) return;
  auto speed = b2->GetLinearVelocity();
  // Force times time over mass, turned into metres per second. The lower bound keeps a mass of 0
  // from dividing by 0.
  if (type == BodyType::Dynamic) speed += ToB2(force * (StepTime / std::max(SmallestMass, mass) / unitsPerMetre));
  if (destination) {
    // The speed with the force in it waits here until AfterStep; the journey's speed holds for one
    // step. For 3 units at 100 per metre and a step of 0.02 s it is 1.5 metres a second. Gravity
    // and damping would bend it off its aim, and as a bullet the body does not skip what lies
    // between.
    velocityAfterTravel = speed;
    speed = ToB2((*destination - position) / (unitsPerMetre * StepTime));
    b2->SetGravityScale(0), b2->SetLinearDamping(0), b2->SetBullet(true);
  }
  if (body->freezeX) speed.x = 0;
  if (body->freezeY) speed.y = 0;
  if (!speed.IsValid() || !std::isfinite(b2->GetAngularVelocity())) {
    LogOf("Physics").Error("a velocity is no number and becomes 0", object);
    speed.SetZero(), b2->SetAngularVelocity(0);
  }
  if (speed != b2->GetLinearVelocity()) b2->SetLinearVelocity(speed);  // which also keeps it awake
}

// Endless gravity or a damping that divides by 0 show only after the step.
void BodyHandle::RefuseNoNumber() {
  auto place = b2->GetPosition(), speed = b2->GetLinearVelocity();
  bool isNumber = place.IsValid() && speed.IsValid() && std::isfinite(b2->GetAngle() + b2->GetAngularVelocity());
  // Remembered so that a body refused step after step is logged once, until a good step comes
  // between.
  bool wasRefused = std::exchange(isRefused, !isNumber);
  if (isNumber) return;
  if (!wasRefused) LogOf("Physics").Error("it would move to a place that is no number and stays", object);
  // Back to the last good place, which AfterStep then sees as no movement.
  b2->SetTransform(simulatedPosition, simulatedAngle);
  b2->SetLinearVelocity({0, 0}), b2->SetAngularVelocity(0);
}

void BodyHandle::AfterStep(PoseReader& poses) {
  if (!body || !Moves()) return;
  RefuseNoNumber();
  if (velocityAfterTravel) b2->SetLinearVelocity(*std::exchange(velocityAfterTravel, {}));
  // Exact comparison is enough: a resting body keeps its numbers, and its object is not written
  // to. A carried dynamic body is read even so, because its object moved while it did not.
  bool hasMoved = b2->GetPosition() != simulatedPosition || b2->GetAngle() != simulatedAngle;
  if (hasMoved || (isCarried && type == BodyType::Dynamic)) ReadPose(poses);
  auto speed = FromB2(b2->GetLinearVelocity()) * unitsPerMetre;
  // Both copies get the same value, so the next TakeSettings finds a difference just where the
  // game wrote one.
  body->velocity = velocity = {body->freezeX ? 0 : speed.x, body->freezeY ? 0 : speed.y};
  body->angularVelocity = angularVelocity = b2->GetAngularVelocity() / DegreesToRadians;
}

// A body above may have carried the object along in this step: it goes to its own simulated place.
void BodyHandle::ReadPose(PoseReader& poses) {
  // The parent's pose kept in the reader is from before it moved.
  if (isCarried) poses = {};
  auto now = poses.Of(*object);
  Vector2 place = FromB2(b2->GetPosition()) * unitsPerMetre;
  if (body->freezeX) place.x = position.x;
  if (body->freezeY) place.y = position.y;
  // With the object's depth in the world, a tilted parent converts the place rightly; the local
  // depth itself stays as it was.
  Vector3 local = {place, now.matrix.origin.z};
  if (auto parent = object->ParentPointer()) local = parent->ToLocal(local);
  object->SetLocalPosition({local.x, local.y, object->LocalPosition().z});
  // Just the difference is added, leaving the other angles alone: simulated 100 against 90 adds
  // 10, or -10 under a mirroring parent. Tiny differences are rounding and are not written.
  float turn = b2->GetAngle() / DegreesToRadians - now.angle;
  if (std::fabs(turn) > 1e-4f) {
    auto angles = object->LocalAngles();
    object->SetLocalAngles({angles.x, angles.y, angles.z + turn * now.sense});
  }
  // Read again rather than assumed, as the way through the parent rounds. TakePose compares with
  // these very numbers and would else take our own writing for a move by the game.
  now = poses.Of(*object);
  position = now.matrix.origin, angle = now.angle;
  // The simulation may have drifted along a frozen axis, so the body is put back to where the
  // object stayed.
  if (body->freezeX || body->freezeY) b2->SetTransform(ToB2(position / unitsPerMetre), b2->GetAngle());
  simulatedPosition = b2->GetPosition(), simulatedAngle = b2->GetAngle();
}

}  // namespace engine
