#pragma once
#include "engine/physics2d/Collider.hpp"

class b2Body;
class b2Joint;
struct b2JointDef;

namespace engine {

// Ties the body on its own object to another one of the same space, as long as both are there.
class Joint2D : public Component {
 public:
  Ref<Body2D> connectedBody;
  bool collideConnected = false;  // whether the two may touch each other

  bool IsJoined() const { return joint; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLeaving() override { OnDisabled(); }
  void OnTakenBack() override { OnEnabled(); }

 protected:
  // In the library's units; both bodies stand at their present places.
  virtual b2Joint* Make(b2Body& own, b2Body& other, float unitsPerMetre) const = 0;
  // Takes over what was changed since.
  virtual void Adjust(b2Joint& made, float unitsPerMetre) const { (void)made, (void)unitsPerMetre; }
  b2Joint* Add(b2JointDef& definition, b2Body& own, b2Body& other) const;

 private:
  Ref<Space2D> space;
  b2Joint* joint = nullptr;
  BodyHandle* sides[2] = {};  // that are joined

  friend class Space2D;

  COMPONENT(Joint2D, Component)
};

// The other body turns around this object's place, as it was when both were joined.
class HingeJoint2D : public Joint2D {
 protected:
  b2Joint* Make(b2Body& own, b2Body& other, float unitsPerMetre) const override;

  COMPONENT(HingeJoint2D, Joint2D)
};

// Both bodies' places stay so far apart.
class DistanceJoint2D : public Joint2D {
 public:
  float distance = 1;
  bool maxDistanceOnly = false;  // they may come nearer: a rope in place of a rod

 protected:
  b2Joint* Make(b2Body& own, b2Body& other, float unitsPerMetre) const override;
  void Adjust(b2Joint& made, float unitsPerMetre) const override;

  COMPONENT(DistanceJoint2D, Joint2D)
};

}  // namespace engine
