#pragma once
#include <array>
#include <optional>

#include "engine/animation/Curve.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Graphic.hpp"
#include "engine/draw/Sprite.hpp"

namespace engine {

// Where a part is at some time, as seen from its place at rest.
struct BoneKey {
  float time = 0;
  Vector2 at;
  float angle = 0;
  Vector2 scale{1, 1};
};

struct BoneTrack {
  std::string part;
  List<BoneKey> keys;
};

struct SkeletonPart {
  std::string name;
  std::string parent;  // the part it moves with: a face with its head
  Ref<Sprite> sprite;
  Vector2 at;  // at rest, as seen from the figure
  float angle = 0;
  Color color;
  bool isHidden = false;  // except while an animation moves it: lids that sleep closes, brows that only anger shows
};

struct SkeletonAnimation {
  std::string name;
  float length = 1;
  List<BoneTrack> tracks;
};

// A few pictures, later ones on top, and how they move in each animation. Figures with parts of the same names can
// share one file of clips: "clips": "Shared/People/Clips". What they write out themselves goes before it, part by part.
//   "parts": [ { "name": "arm", "sprite": "Pictures/Arm", "at": [80, 40] },
//              { "name": "hand", "parent": "arm", "sprite": "Pictures/Hand", "at": [80, 90] } ],
//   "animations": [ { "name": "wave", "tracks": [ { "part": "arm", "keys": [ { "time": 0 }, { "time": 0.5, "angle": 40
//   }, { "time": 1 } ] } ] } ]
class SkeletonData : public Shared {
 public:
  List<SkeletonPart> parts;
  List<SkeletonAnimation> animations;
  Ref<SkeletonData> clips;
  Rect bounds{-100, -100, 200, 200};

  const SkeletonPart* FindPart(const std::string& name) const;
  void OnValidate() override;

  COMPONENT(SkeletonData, Shared)
};

// One animation on one track of a skeleton.
class TrackEntry : public Shared {
 public:
  std::string name;
  float time = 0, timeScale = 1;  // the time may be written, also beyond the end
  float animationStart = 0, animationEnd = 0;
  bool loop = false;
  Event<> completed;  // each time it has run through

  void SetFraction(float share) { time = Lerp(animationStart, animationEnd, share); }
  bool IsComplete() const { return !loop && time >= animationEnd; }
};

// A figure of moving pictures on a canvas.
class Skeleton : public Graphic {
 public:
  Ref<SkeletonData> data;
  Ref<SkeletonData> clips;       // moves of this game alone, before the figure's own
  float timeScale = 1;           // 0 stops its own advance; a written time still shows
  float scaleX = 1;              // negative: mirrored
  std::string playOnActivation;  // on track 0
  bool loops = true;

  // Replaces the track; none and a log line for an unknown name. Higher tracks lie over lower ones.
  Ref<TrackEntry> SetAnimation(int track, const std::string& name, bool loop);
  void ClearTrack(int track);
  // Over and over on track 0; for calls written in data files.
  void Play(std::string name) { SetAnimation(0, name, true); }
  Ref<TrackEntry> Entry(int track) const;
  // Drops all tracks and begins as at first.
  void Initialize();
  List<std::string> AnimationNames() const;
  // Fixed, in local units; valid before the first drawing.
  Rect Bounds() const { return data ? data->bounds : Rect(); }
  void Advance();
  void DrawParts(const Matrix& toPixels, Color tint) const;

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  void Draw(const DrawState& state, Color tint) override;

 private:
  const SkeletonAnimation* Find(const std::string& name) const;
  std::optional<BoneKey> PoseOf(const SkeletonPart& part) const;
  Matrix PlaceOf(const SkeletonPart& part) const;

  std::array<Ref<TrackEntry>, 4> tracks;
  Ref<TrackEntry> last;

  COMPONENT(Skeleton, Graphic)
};

// Shows the skeleton on the same object in a world, where 100 of its units are one.
class SkeletonRenderer : public WorldGraphic {
 public:
  void DrawInWorld(const WorldView& view) override;

  COMPONENT(SkeletonRenderer, WorldGraphic)
};

namespace Skeletons {
void Advance();
}

}  // namespace engine
