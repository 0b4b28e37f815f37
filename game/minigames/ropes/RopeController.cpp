/*
 * Builds a rope as a chain of jointed segments, draws a line through them and cuts it in two.
 * Initialize waits until the ropes at both ends are built, then BuildRope hangs the segments one
 * below the other. Characters attached to a segment are kept as passengers; CutRopeAt frees those
 * at or below the cut and hands the lower segments to a DetachedRope.
 */
#include "game/minigames/ropes/RopeController.hpp"

#include "engine/time/Time.hpp"
#include "game/minigames/ropes/DetachedRope.hpp"

RECORD(SegmentConnection, rope, segmentIndex)
FIELDS(RopeController, segmentTemplate, segmentCount, segmentLength, startConnectionBody, startConnectionPoint,
       endConnection, connectStartTo, connectEndTo)

namespace {

constexpr float FadeDelay = 0.5f, FadeTime = 0.5f;

}  // namespace

void RopeController::Initialize() {
  line = object->Get<LineRenderer>();
  Start(WaitAndBuild());
}

Routine RopeController::WaitAndBuild() {
  while (!AreConnectionsReady()) co_await NextFrame{};
  BuildRope();
}

// An end without a rope counts as ready. Two ropes that are each joined to the other would wait
// forever.
bool RopeController::AreConnectionsReady() const {
  auto isReady = [](const SegmentConnection& to) { return !to.rope || to.rope->hasBuilt; };
  return isReady(connectStartTo) && isReady(connectEndTo);
}

void RopeController::BuildRope() {
  if (!segmentTemplate) return LogOf(object).Warn("The rope controller needs a segment template.");
  auto previous = ResolveStartAnchor();
  if (!previous) return;
  segments.clear();
  for (int i = 0; i < segmentCount; ++i) {
    // From an anchor at height 3, ten segments of 0.2 reach from 2.8 down to 1.0.
    auto segment = CopyAt(segmentTemplate, object, previous->object->WorldPosition() - Vector3{0, segmentLength, 0});
    segment->SetActive(true);
    auto joint = segment->Get<DistanceJoint2D>();
    joint->distance = segmentLength;
    joint->connectedBody = previous;
    segments.push_back(segment);
    previous = segment->Get<Body2D>();
  }
  JoinEnd();
  if (connectStartTo.rope) connectStartTo.rope->AddRopeConnections(this);
  // Comes last, because ropes waiting for this one ask for its segments as soon as it is set.
  hasBuilt = true;
}

void RopeController::JoinEnd() {
  auto& [rope, index] = connectEndTo;
  if (!rope) return;
  rope->AddRopeConnections(this);
  auto body = rope->GetSegmentBody(index);
  if (!body || segments.empty())
    return LogOf(object).Warn("End connection failed: Rope " + rope->object->name + " segment " +
                              std::to_string(index) + " not found.");
  AddRopeConnections(rope);
  // A second joint on the last segment, which still hangs on the one above it.
  auto joint = segments.back()->Add<DistanceJoint2D>();
  joint->distance = segmentLength;
  joint->connectedBody = body;
}

// Another rope goes before a body, and a body before a point. A point gets a kinematic body to
// hang from, made anew at every call. Null means there is no start, and BuildRope then builds
// nothing.
Ref<Body2D> RopeController::ResolveStartAnchor() {
  if (connectStartTo.rope) return connectStartTo.rope->GetSegmentBody(connectStartTo.segmentIndex);
  if (startConnectionBody) return startConnectionBody;
  if (startConnectionPoint) {
    generatedAnchorBody = NewObject("DynamicRopeAnchor", startConnectionPoint)->Add<Body2D>();
    generatedAnchorBody->type = BodyType::Kinematic;
    return generatedAnchorBody;
  }
  LogOf(object).Error("No valid start anchor found for rope.");
  return nullptr;
}

Ref<Body2D> RopeController::ResolveEndAnchor() const {
  return connectEndTo.rope ? connectEndTo.rope->GetSegmentBody(connectEndTo.segmentIndex) : endConnection;
}

Ref<Body2D> RopeController::GetSegmentBody(int index) const {
  if (index >= 0 && index < segments.Count()) return segments[index]->Get<Body2D>();
  LogOf(object).Warn("Segment index " + std::to_string(index) + " is out of range for rope " + object->name + ".");
  return nullptr;
}

void RopeController::OnFrame() {
  if (line) DetachedRope::Follow(*line, segments);
}

void RopeController::AttachCharacterToSegment(Ref<BaseCharacter> character, int segmentIndex) {
  if (segmentIndex < 0 || segmentIndex >= segments.Count())
    return LogOf(object).Warn("Invalid segmentIndex " + std::to_string(segmentIndex));
  character->object->SetParent(segments[segmentIndex]);
  if (auto joint = character->object->Get<DistanceJoint2D>()) joint->connectedBody = GetSegmentBody(segmentIndex);
  passengers.push_back({character, segmentIndex});
}

// Gives -1 for a null collider or one that belongs to no segment here.
int RopeController::IndexOf(const Ref<Collider>& col) const {
  for (int i = 0; col && i < segments.Count(); ++i)
    if (segments[i]->Get<Collider>() == col) return i;
  return -1;
}

void RopeController::CutRopeAt(Ref<Collider> col) {
  int cut = IndexOf(col);
  if (cut < 0) return LogOf(object).Warn("Segment not found in rope.");
  // Must be asked before Release, which removes everyone at or below the cut from the list. With a
  // cut at 4, passengers at 2 or 4 keep the upper part; one at 7 alone does not.
  bool isStillNeeded = std::any_of(passengers.begin(), passengers.end(), [&](auto& p) { return p.segment <= cut; });
  Release(cut);

  // Lies beside this rope, not below it, so it doesn't end when this object is destroyed.
  auto detached = NewObject("DetachedRope", object->Parent());
  auto falling = detached->Add<LineRenderer>();
  if (line) falling->CopyFrom(line);
  falling->useWorldSpace = true;
  // Of ten segments cut at 4, segments 4 to 9 fall and 0 to 3 stay.
  List<Ref<SceneObject>> below(segments.begin() + cut, segments.end());
  segments.resize(static_cast<size_t>(cut));
  detached->Add<DetachedRope>()->Initialize(below, FadeDelay, FadeTime);
  if (!isStillNeeded) Start(FadeLineAndDestroy(FadeDelay, FadeTime));
}

// They fall beside the rope, and no longer hang on what falls with them.
void RopeController::Release(int firstSegment) {
  for (auto& [character, segment] : passengers) {
    if (segment < firstSegment || !character) continue;
    // The person was a child of the segment and would otherwise be destroyed with it.
    character->object->SetParent(object->Parent());
    if (auto joint = character->object->Get<DistanceJoint2D>()) joint->connectedBody = nullptr;
    character->FreedFromRope();
  }
  std::erase_if(passengers, [&](auto& passenger) { return passenger.segment >= firstSegment; });
}

Routine RopeController::FadeLineAndDestroy(float delay, float duration) {
  co_await Seconds{delay};
  // Without a line there is nothing to fade, and the object goes right after the delay.
  for (float t = 0; line && t < duration; t += Time::dt) {
    line->color.a = 1 - t / duration;
    co_await NextFrame{};
  }
  Destroy(object);
}
