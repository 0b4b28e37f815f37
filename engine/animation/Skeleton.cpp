#include "engine/animation/Skeleton.hpp"

#include <algorithm>
#include <cmath>

#include "engine/time/Time.hpp"

namespace engine {

RECORD(BoneKey, time, at, angle, scale)
RECORD(BoneTrack, part, keys)
RECORD(SkeletonPart, sprite, at, angle, color)
RECORD(SkeletonAnimation, name, length, tracks)
FIELDS(SkeletonData, parts, animations, bounds)
FIELDS(Skeleton, data, timeScale, scaleX, playOnActivation, loops, Initialize)
FIELDS(SkeletonRenderer)

namespace {

constexpr int LastTrack = 3;

std::vector<Skeleton*>& All() {
  static auto& skeletons = *new std::vector<Skeleton*>;
  return skeletons;
}

const SkeletonAnimation* Find(const SkeletonData* data, const std::string& name) {
  if (data)
    for (auto& animation : data->animations)
      if (animation.name == name) return &animation;
  return nullptr;
}

BoneKey PoseAt(const List<BoneKey>& keys, float time) {
  if (keys.empty() || time <= keys.front().time) return keys.empty() ? BoneKey() : keys.front();
  if (time >= keys.back().time) return keys.back();
  size_t next = 1;
  while (keys.data()[next].time < time) ++next;
  auto &a = keys.data()[next - 1], &b = keys.data()[next];
  float share = Eased(Ease::Smooth, (time - a.time) / std::max(b.time - a.time, 1e-5f));
  return {time, Lerp(a.at, b.at, share), Lerp(a.angle, b.angle, share), Lerp(a.scale, b.scale, share)};
}

}  // namespace

Ref<TrackEntry> Skeleton::SetAnimation(int track, const std::string& name, bool loop) {
  auto animation = Find(data.Get(), name);
  if (!animation || track < 0 || track > LastTrack) {
    Log::Warning("Skeleton", "there is no animation \"" + name + "\" for track " + std::to_string(track), object->name);
    return nullptr;
  }
  auto entry = New<TrackEntry>();
  entry->name = name, entry->loop = loop, entry->animationEnd = animation->length;
  return tracks[track] = last = entry;
}

Ref<TrackEntry> Skeleton::Entry(int track) const {
  auto found = tracks.find(track);
  return found == tracks.end() ? nullptr : found->second;
}

List<std::string> Skeleton::AnimationNames() const {
  List<std::string> names;
  if (data)
    for (auto& animation : data->animations) names.push_back(animation.name);
  return names;
}

void Skeleton::OnEnabled() {
  All().push_back(this);
  if (!playOnActivation.empty() && tracks.empty()) SetAnimation(0, playOnActivation, loops);
}

void Skeleton::OnDisabled() { std::replace(All().begin(), All().end(), this, static_cast<Skeleton*>(nullptr)); }

void Skeleton::Advance() {
  auto running = tracks;  // a listener may change them
  for (auto& [track, entry] : running) {
    float length = entry->animationEnd - entry->animationStart, before = entry->time;
    float step = Time::dt * timeScale * entry->timeScale;
    if (step == 0) continue;
    entry->time += step;
    if (entry->time < entry->animationEnd || (!entry->loop && before >= entry->animationEnd)) continue;
    entry->time = entry->loop && length > 0 ? entry->animationStart + std::fmod(entry->time - entry->animationStart, length) : entry->animationEnd;
    entry->completed.RaiseGuarded();
  }
}

void Skeleton::Draw(const DrawState& state, Color tint) { DrawParts(state.toPixels, tint); }

void SkeletonRenderer::DrawInWorld(const WorldView& view) {
  constexpr float UnitsPerPixel = 0.01f;
  if (auto skeleton = object->Get<Skeleton>())
    skeleton->DrawParts(view.toPixels * object->WorldMatrix() * Matrix::Place({}, {}, {UnitsPerPixel, UnitsPerPixel, 1}), color);
}

void Skeleton::DrawParts(const Matrix& toPixels, Color tint) const {
  if (!data) return;
  for (int i = 0; i < data->parts.Count(); ++i) {
    auto& part = data->parts[i];
    if (!part.sprite) continue;
    BoneKey pose{0, part.at, part.angle, {1, 1}};
    for (auto& [track, entry] : tracks)
      for (auto& bone : Find(data.Get(), entry->name)->tracks)
        if (bone.part == i) pose = PoseAt(bone.keys, entry->time);
    auto place = toPixels * Matrix::Place({}, {}, {scaleX, 1, 1}) *
                 Matrix::Place(pose.at, {0, 0, pose.angle}, {pose.scale.x, pose.scale.y, 1});
    Vector2 size{part.sprite->area.width, part.sprite->area.height};
    Painter::Quad(part.sprite->texture, place.Point(-(part.sprite->pivot * size)), place.Direction({size.x, 0}),
                  place.Direction({0, size.y}), part.sprite->TexturePart(), part.color * tint);
  }
}

void Skeletons::Advance() {
  auto& skeletons = All();
  std::erase(skeletons, nullptr);
  for (size_t i = 0, count = skeletons.size(); i < count; ++i)
    if (skeletons[i]) skeletons[i]->Advance();
}

}  // namespace engine
