/*
 * Gives the cut-off segments of a rope a short life of their own. Initialize takes them under this
 * object, joins them to each other again and starts the fade; until the object is destroyed, each
 * frame redraws the line through wherever they have fallen.
 */
#include "game/minigames/ropes/DetachedRope.hpp"

#include "engine/physics2d/Joint2D.hpp"
#include "engine/time/Time.hpp"

FIELDS(DetachedRope)

void DetachedRope::Initialize(List<Ref<SceneObject>> segments, float delay, float fadeDuration) {
  if (segments.empty()) return LogOf(object).Warn("Detached rope has no segments");
  ropeSegments = std::move(segments);
  line = object->Get<LineRenderer>();
  for (int i = 0; i < ropeSegments.Count(); ++i) {
    auto& segment = ropeSegments[i];
    segment->SetParent(object);
    auto body = segment->Get<Body2D>();
    body->type = BodyType::Dynamic;
    body->gravityScale = 1;
    auto joint = segment->Get<DistanceJoint2D>();
    if (!joint) continue;
    if (i == 0) {
      Destroy(joint);  // it hangs from nothing
      continue;
    }
    // The present gap becomes the joint's length, so the rope doesn't jerk at the cut: segments at
    // heights 1.0 and 0.8 stay 0.2 apart.
    joint->distance = (segment->WorldPosition() - ropeSegments[i - 1]->WorldPosition()).Length();
    joint->connectedBody = ropeSegments[i - 1]->Get<Body2D>();
  }
  Follow(*line, ropeSegments);
  Start(FadeAndDestroy(delay, fadeDuration));
}

void DetachedRope::Follow(LineRenderer& line, const List<Ref<SceneObject>>& segments) {
  line.points.clear();
  for (auto& segment : segments) line.points.push_back(segment->WorldPosition());
}

void DetachedRope::OnFrame() {
  // Before Initialize has run there are no segments and no line to draw with.
  if (!ropeSegments.empty()) Follow(*line, ropeSegments);
}

// The segments lie below it and end with it.
Routine DetachedRope::FadeAndDestroy(float delay, float fadeDuration) {
  co_await Seconds{delay};
  // With a fade of 0.5 seconds the line is half transparent at 0.25; a duration of 0 skips the
  // loop and so never divides by it.
  for (float t = 0; t < fadeDuration; t += Time::dt) {
    line->startColor.a = line->endColor.a = 1 - t / fadeDuration;
    co_await NextFrame{};
  }
  Destroy(object);
}
