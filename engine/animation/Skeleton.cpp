/*
 * Animates figures made of pictures and draws them. Skeletons::Advance moves the time of the
 * entries on each skeleton's four tracks and raises their completed events. No pose is stored:
 * drawing looks up each part's pose from the entries' present times, so a time written from
 * outside shows at the next drawing. SkeletonData::OnValidate prepares the data, and drawing
 * relies on it having removed circles among the parents.
 */
#include "engine/animation/Skeleton.hpp"

#include <algorithm>
#include <cmath>

#include "engine/assets/Assets.hpp"
#include "engine/time/Time.hpp"

namespace engine {

RECORD(BoneKey, time, at, angle, scale)
RECORD(BoneTrack, part, keys)
RECORD(SkeletonPart, name, parent, sprite, at, angle, color, isHidden)
RECORD(SkeletonAnimation, name, length, tracks)
FIELDS(SkeletonData, parts, animations, clips, bounds)
FIELDS(Skeleton, data, clips, timeScale, scaleX, playOnActivation, loops, Initialize, Play)
FIELDS(SkeletonRenderer)

namespace {

const bool figuresAreLetGo = Assets::LetGo<SkeletonData>();

// Places of disabled skeletons are null until the next Skeletons::Advance.
std::vector<Skeleton*>& All() {
  static auto& skeletons = *new std::vector<Skeleton*>;
  return skeletons;
}

// The result points into the row, so it holds only until the row grows. Null if there is no such
// name.
template <class Row>
auto FindNamed(Row& row, const std::string& name) {
  auto found = std::find_if(row.begin(), row.end(), [&](auto& candidate) { return candidate.name == name; });
  return found == row.end() ? nullptr : &*found;
}

bool Moves(const SkeletonAnimation& animation, const std::string& part) {
  return std::any_of(animation.tracks.begin(), animation.tracks.end(), [&](auto& track) { return track.part == part; });
}

BoneKey PoseAt(const List<BoneKey>& keys, float time) {
  if (keys.empty() || time <= keys.front().time) return keys.empty() ? BoneKey() : keys.front();
  if (time >= keys.back().time) return keys.back();
  size_t next = 1;
  while (keys.data()[next].time < time) ++next;
  auto &a = keys.data()[next - 1], &b = keys.data()[next];
  // Smooth makes a part slow down at every key. Between angle 0 at time 0 and 40 at 0.5, time
  // 0.125 gives a share of about 0.156 and an angle of 6.25.
  float share = Eased(Ease::Smooth, (time - a.time) / std::max(b.time - a.time, 1e-5f));
  return {time, Lerp(a.at, b.at, share), Lerp(a.angle, b.angle, share), Lerp(a.scale, b.scale, share)};
}

}  // namespace

const SkeletonPart* SkeletonData::FindPart(const std::string& name) const { return FindNamed(parts, name); }

void SkeletonData::OnValidate() {
  for (auto& part : parts) {
    auto above = FindPart(part.parent);
    // Climbs as many steps as there are parts. Whoever still has a part above then is in a circle
    // or hangs below one.
    for (size_t i = 0; above && i < parts.size(); ++i) above = FindPart(above->parent);
    if (!above && (part.parent.empty() || FindPart(part.parent))) continue;
    LogOf("Skeleton").Error("\"" + part.name + "\" cannot hang on \"" + part.parent + "\"");
    // Such a part then stands by itself; in a circle PlaceOf would never return.
    part.parent.clear();
  }
  if (!clips) return;
  // Adds the shared moves to the figure's own. The clip's length applies even to an animation the
  // figure has itself, but a track is added only for a part that the figure has and does not move
  // there already.
  for (auto& clip : clips->animations) {
    auto own = FindNamed(animations, clip.name);
    if (!own) own = &animations.emplace_back(SkeletonAnimation{clip.name, clip.length, {}});
    own->length = clip.length;
    for (auto& track : clip.tracks)
      if (FindPart(track.part) && !Moves(*own, track.part)) own->tracks.push_back(track);
  }
}

// The skeleton's own clips hide an animation of the same name in the data.
const SkeletonAnimation* Skeleton::Find(const std::string& name) const {
  for (auto source : {clips.Get(), data.Get()})
    if (auto found = source ? FindNamed(source->animations, name) : nullptr) return found;
  return nullptr;
}

Ref<TrackEntry> Skeleton::SetAnimation(int track, const std::string& name, bool loop) {
  auto animation = Find(name);
  if (!animation || track < 0 || track >= static_cast<int>(tracks.size())) {
    LogOf(*this).Warn("there is no animation \"" + name + "\" for track " + std::to_string(track), object);
    return nullptr;
  }
  auto entry = New<TrackEntry>();
  entry->name = name, entry->loop = loop, entry->animationEnd = animation->length;
  // last stays set when the track is cleared, so enabling the skeleton again does not bring back
  // the first animation.
  return tracks[static_cast<size_t>(track)] = last = entry;
}

void Skeleton::ClearTrack(int track) {
  if (Entry(track)) tracks[static_cast<size_t>(track)] = nullptr;
}

Ref<TrackEntry> Skeleton::Entry(int track) const {
  return track >= 0 && track < static_cast<int>(tracks.size()) ? tracks[static_cast<size_t>(track)] : nullptr;
}

// Without a figure it waits for the screen that gives it one, and starts it.
void Skeleton::Initialize() {
  tracks = {}, last = nullptr;
  if (data && !playOnActivation.empty()) SetAnimation(0, playOnActivation, loops);
}

List<std::string> Skeleton::AnimationNames() const {
  List<std::string> names;
  if (data)
    for (auto& animation : data->animations) names.push_back(animation.name);
  return names;
}

void Skeleton::OnEnabled() {
  All().push_back(this);
  if (!last) Initialize();
}

void Skeleton::OnDisabled() { std::replace(All().begin(), All().end(), this, static_cast<Skeleton*>(nullptr)); }

void Skeleton::Advance() {
  // The copy also keeps an entry alive while its own listeners replace it.
  auto running = tracks;  // a listener may change them
  for (size_t i = 0; i < running.size(); ++i) {
    auto& entry = running[i];
    // A listener of a lower track has replaced or cleared this one.
    if (!entry || entry != tracks[i]) continue;
    float length = entry->animationEnd - entry->animationStart, before = entry->time;
    float step = Time::dt * timeScale * entry->timeScale;
    if (step == 0) continue;
    entry->time += step;
    // An entry that does not loop and was already at its end before the step does not complete
    // again.
    if (entry->time < entry->animationEnd || (!entry->loop && before >= entry->animationEnd)) continue;
    // From start 0 to end 2, a time of 4.5 becomes 0.5. The event is raised once, however many
    // rounds the step has passed.
    entry->time = entry->loop && length > 0
                      ? entry->animationStart + std::fmod(entry->time - entry->animationStart, length)
                      : entry->animationEnd;
    entry->completed.RaiseGuarded();
  }
}

void Skeleton::Draw(const DrawState& state, Color tint) { DrawParts(state.toPixels, tint); }

void SkeletonRenderer::DrawInWorld(const WorldView& view) {
  constexpr float UnitsPerPixel = 0.01f;
  auto skeleton = object->Get<Skeleton>();
  if (skeleton && skeleton->visible)
    skeleton->DrawParts(
        view.toPixels * object->WorldMatrix() * Matrix::Place({}, {}, {UnitsPerPixel, UnitsPerPixel, 1}),
        color * skeleton->color);
}

// The highest track that moves the part decides; none if nothing does.
std::optional<BoneKey> Skeleton::PoseOf(const SkeletonPart& part) const {
  // Tracks are not blended: the first hit from the top gives the whole pose, even if its keys are
  // empty.
  for (size_t track = tracks.size(); track-- > 0;) {
    auto animation = tracks[track] ? Find(tracks[track]->name) : nullptr;
    if (!animation) continue;
    for (auto& bone : animation->tracks)
      if (bone.part == part.name) return PoseAt(bone.keys, tracks[track]->time);
  }
  return {};
}

// Both places at rest are seen from the figure, so the parent's rest is taken out before its
// present place is applied. An arm at (80, 40) and a hand at (80, 90) leave the hand (0, 50) from
// the arm, and turning the arm swings it around (80, 40).
Matrix Skeleton::PlaceOf(const SkeletonPart& part) const {
  auto pose = PoseOf(part).value_or(BoneKey());
  auto place = Matrix::Place(part.at + pose.at, {0, 0, part.angle + pose.angle}, {pose.scale.x, pose.scale.y, 1});
  auto parent = part.parent.empty() ? nullptr : data->FindPart(part.parent);
  if (!parent) return place;
  // What has moved the parent from its place at rest moves this one, too.
  return PlaceOf(*parent) * Matrix::Place({}, {0, 0, -parent->angle}, {1, 1, 1}) *
         Matrix::Place(-parent->at, {}, {1, 1, 1}) * place;
}

void Skeleton::DrawParts(const Matrix& toPixels, Color tint) const {
  if (!data) return;
  for (auto& part : data->parts) {
    // A hidden part shows as long as some track has a pose for it.
    if (!part.sprite || !part.sprite->texture || (part.isHidden && !PoseOf(part))) continue;
    // The mirroring is applied outside the part's place, so the figure turns over as a whole.
    auto place = toPixels * Matrix::Place({}, {}, {scaleX, 1, 1}) * PlaceOf(part);
    Vector2 size{part.sprite->area.width, part.sprite->area.height};
    // The pivot is a share of the size: with (0.5, 0.5) and a picture of 40 by 20 the corner lies
    // at (-20, -10) from the part's place.
    Painter::Quad(part.sprite->texture, place.Point(-(part.sprite->pivot * size)), place.Direction({size.x, 0}),
                  place.Direction({0, size.y}), part.sprite->TexturePart(), part.color * tint);
  }
}

void Skeletons::Advance() {
  auto& skeletons = All();
  std::erase(skeletons, nullptr);
  // Skeletons enabled by a listener during the walk are added behind count and wait for the next
  // one.
  for (size_t i = 0, count = skeletons.size(); i < count; ++i)
    if (skeletons[i] && !skeletons[i]->IsAsleep()) skeletons[i]->Advance();
}

}  // namespace engine
