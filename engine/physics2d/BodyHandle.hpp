#pragma once
#include <box2d/box2d.h>

#include "engine/physics2d/Collider.hpp"

namespace engine {

inline constexpr float StepTime = 1.0f / 60;

// In the library's units. Farther out its sums become no numbers, which ends the program.
inline constexpr float Farthest = 1e6f;

// Where an object stands, and how far it is turned as the viewer sees it.
struct Pose2D {
  Matrix matrix;
  float angle = 0;  // degrees
  float sense = 1;  // -1 below something mirrored: there the object's own angle counts clockwise
};

// Reads poses. Siblings share what is above them, so nothing above them may move meanwhile.
class PoseReader {
 public:
  Pose2D Of(const SceneObject& object);

 private:
  const SceneObject* parent = nullptr;
  Pose2D above;
};

inline Collider& ColliderOf(b2Fixture& fixture) { return *reinterpret_cast<Collider*>(fixture.GetUserData().pointer); }

// One body of the library: that of a Body2D, or the fixed one of a collider without any.
struct BodyHandle {
  BodyHandle(b2World& world, float unitsPerMetre, SceneObject& object, Body2D* body);
  ~BodyHandle();
  BodyHandle(const BodyHandle&) = delete;
  BodyHandle& operator=(const BodyHandle&) = delete;

  bool Moves() const { return type != BodyType::Static; }
  // The library wakes nobody when something is placed.
  void WakeAround();

  // Before a step or a query.
  void TakePose(const Pose2D& now);
  void TakeSettings(int64_t step);
  void TakeMass();
  // As seen from the body and in the library's units, to make shapes in.
  Matrix PlaceOf(const SceneObject& part, PoseReader& poses) const;

  void BeforeStep();
  void AfterStep(PoseReader& poses);

  b2Body* b2;
  Body2D* body;
  SceneObject* object;
  float unitsPerMetre;
  int depth = 0;           // in the tree
  bool isCarried = false;  // below another body
  bool isMassChanged = true;
  BodyType type = BodyType::Static;
  int64_t typeChangedIn = -100;  // step

 private:
  void RefuseNoNumber();
  void ReadPose(PoseReader& poses);

  Pose2D pose;  // of the object
  // As last exchanged with the object.
  Vector2 position;
  float angle = 0;
  bool isPlaced = false, isRefused = false;
  // As last exchanged with the library, and with the body's fields.
  b2Vec2 simulatedPosition{0, 0};
  float simulatedAngle = 0;
  Vector2 velocity;
  float angularVelocity = 0, mass = 0;
  std::optional<b2Vec2> velocityAfterTravel;
};

}  // namespace engine
