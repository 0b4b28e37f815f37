#pragma once
#include "engine/draw/WorldGraphics.hpp"
#include "engine/physics2d/Joint2D.hpp"
#include "game/minigames/ropes/BaseCharacter.hpp"

class RopeController;

struct SegmentConnection {
  Ref<RopeController> rope;
  int segmentIndex = 0;
};

// A rope of many small bodies. It may hang from another one, and characters may hang on it.
class RopeController : public Component {
 public:
  // Called by whoever owns the rope. It is built as soon as those it is joined to are.
  void Initialize();
  void AttachCharacterToSegment(Ref<BaseCharacter> character, int segmentIndex);
  // What lies below the segment of this collider falls, the segment too.
  void CutRopeAt(Ref<Collider> col);
  void AddRopeConnections(Ref<RopeController> rope) { _ropeConnections.push_back(rope); }
  Ref<Body2D> GetSegmentBody(int index) const;
  Ref<Body2D> ResolveStartAnchor();
  Ref<Body2D> ResolveEndAnchor() const;
  const List<Ref<SceneObject>>& Segments() const { return segments; }

  void OnFrame() override;

 private:
  struct Passenger {
    Ref<BaseCharacter> character;
    int segment;
  };
  bool AreConnectionsReady() const;
  void BuildRope();
  void JoinEnd();
  int IndexOf(const Ref<Collider>& col) const;
  void Release(int firstSegment);
  Routine WaitAndBuild();
  Routine FadeLineAndDestroy(float delay, float duration);

  Ref<SceneObject> segmentTemplate;  // a body with a distance joint and a collider
  int segmentCount = 10;
  float segmentLength = 0.2f;
  Ref<Body2D> startConnectionBody;
  Ref<SceneObject> startConnectionPoint;  // in place of a body
  Ref<Body2D> endConnection;
  SegmentConnection connectStartTo, connectEndTo;  // optional

  List<Ref<SceneObject>> segments;  // from the top
  Ref<LineRenderer> line;
  Ref<Body2D> generatedAnchorBody;
  bool hasBuilt = false;
  std::vector<Passenger> passengers;
  List<Ref<RopeController>> _ropeConnections;

  COMPONENT(RopeController, Component)
};
