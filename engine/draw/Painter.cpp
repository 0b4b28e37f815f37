/*
 * Gathers triangles into batches and hands them to SDL late, so that fewer draw calls are needed.
 * Triangles turns corners from y up to y down and lets BatchFor look for a batch that can take
 * them; Flush submits what is pending whenever the target changes. Targets, clips and masks are
 * stacks: Begin and End, pushes and PopClip have to come in pairs, and drawing needs a target that
 * was begun. A mask sends what follows to a layer of its own, which PopClip cuts to shape and lays
 * onto the target below.
 */
#include "engine/draw/Painter.hpp"

#include <SDL.h>

#include <algorithm>
#include <vector>

#include "engine/app/Screen.hpp"
#include "engine/draw/Renderer.hpp"

namespace engine {
namespace {

// Render targets hold premultiplied colour and are drawn on with it.
const SDL_BlendMode premultiplied =
    SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                               SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
const SDL_BlendMode premultipliedAdd =
    SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ZERO,
                               SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_ADD);
// Target times source, plus target times one minus source alpha: a premultiplied source of 0 with
// alpha 0 changes nothing. The target's alpha stays.
const SDL_BlendMode multiply =
    SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_DST_COLOR, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                               SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_ADD);
// Multiplies the target, colour and alpha, by the source's alpha alone. The source's colour
// doesn't count.
const SDL_BlendMode mask =
    SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                               SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD);

struct Target {
  Ref<RenderTexture> texture;
  int height = 0;
  // How many clips there were at Begin; those before it belong to outer targets.
  size_t firstClip = 0;
};

// A part of the target, in its pixels, y down.
struct Box {
  float left, top, right, bottom;

  bool Overlaps(const Box& other) const {
    constexpr float Margin = 0.01f;  // for rounding
    return left < other.right + Margin && other.left < right + Margin && top < other.bottom + Margin &&
           other.top < bottom + Margin;
  }
  bool Contains(const Box& other) const {
    return left <= other.left && top <= other.top && right >= other.right && bottom >= other.bottom;
  }
  Box CutTo(const Box& other) const {
    return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
            std::min(bottom, other.bottom)};
  }
  bool IsEmpty() const { return left >= right || top >= bottom; }
  void Add(const Box& other) {
    left = std::min(left, other.left), top = std::min(top, other.top);
    right = std::max(right, other.right), bottom = std::max(bottom, other.bottom);
  }
};

// Triangles that the driver gets together.
struct Batch {
  SDL_Texture* texture = nullptr;
  SDL_BlendMode blend = SDL_BLENDMODE_BLEND;
  std::optional<Box> clip;  // only if it cuts something
  Ref<Texture> kept;        // until it is drawn
  Box all;                  // around the parts
  std::vector<Box> parts;
  std::vector<SDL_Vertex> corners;
  std::vector<int> indices;

  // One call to the driver has one texture, one blend mode and one clip, so all three have to
  // agree.
  bool Suits(SDL_Texture* picture, SDL_BlendMode mode, const std::optional<Box>& area) const {
    auto isSame = [](const Box& one, const Box& other) { return one.Contains(other) && other.Contains(one); };
    return picture == texture && mode == blend && clip.has_value() == area.has_value() &&
           (!clip || isSame(*clip, *area));
  }
  bool Touches(const Box& box) const {
    return all.Overlaps(box) &&
           std::any_of(parts.begin(), parts.end(), [&](const Box& part) { return part.Overlaps(box); });
  }
};

// What was not handed to the driver yet, back to front. What doesn't overlap may change places: then pictures of one
// texture come together. Rows behind the count are kept for their memory.
struct Batches {
  std::vector<Batch> rows;
  size_t count = 0;
};

// What follows a mask is drawn onto a layer, cut there, and then laid onto the target.
struct Mask {
  size_t clip;  // its place among the clips
  Ref<Texture> texture;
  Vector2 corner, right, up;
  Rect uv;
  Blend blend;
};

// All corners of a frame, to be compared with those of the next one.
struct Motion {
  void Watch(const std::vector<SDL_Vertex>& corners) {
    for (auto& [place, color, uv] : corners) {
      // A corner without a counterpart in the last frame counts as infinitely far away.
      if (count == last.size()) last.push_back({INFINITY, INFINITY});
      auto& before = last[count++];
      farthest = std::max({farthest, std::fabs(place.x - before.x), std::fabs(place.y - before.y)});
      before = place;
    }
  }

  void BeginFrame() {
    // Fewer corners than in the frame before also count as infinite motion.
    ofLastFrame = count < last.size() ? INFINITY : farthest;
    last.resize(count);
    count = 0, farthest = 0;
  }

  std::vector<SDL_FPoint> last;
  size_t count = 0;
  float farthest = 0, ofLastFrame = 0;
};

Batches batches;
Motion motion;
std::vector<Mask> masks;
std::vector<Ref<RenderTexture>> layers;  // one for each mask within another
std::vector<Target> targets;
std::vector<Rect> clips;  // of all targets that are begun
Ref<RenderTexture> screen;

Ref<RenderTexture> PhoneScreen() {
  if (!screen || screen->Width() != Screen::width || screen->Height() != Screen::height)
    screen = New<RenderTexture>(Screen::width, Screen::height);
  return screen;
}

void Clip(const std::optional<Box>& box) {
  auto renderer = Renderer::Get();
  if (!box) return (void)SDL_RenderSetClipRect(renderer, nullptr);
  SDL_Rect area{static_cast<int>(box->left), static_cast<int>(box->top), static_cast<int>(box->right - box->left),
                static_cast<int>(box->bottom - box->top)};
  SDL_RenderSetClipRect(renderer, &area);
}

// With onlyCounts the draws and the motion are still counted, but nothing reaches the driver.
void Submit(Batch& batch) {
  ++Renderer::draws;
  motion.Watch(batch.corners);
  if (!Renderer::onlyCounts) {
    auto renderer = Renderer::Get();
    Clip(batch.clip);
    if (batch.texture) SDL_SetTextureBlendMode(batch.texture, batch.blend);
    else SDL_SetRenderDrawBlendMode(renderer, batch.blend);
    SDL_RenderGeometry(renderer, batch.texture, batch.corners.data(), static_cast<int>(batch.corners.size()),
                       batch.indices.data(), static_cast<int>(batch.indices.size()));
  }
  batch.kept = nullptr;
}

// Has to run before the target changes, since a batch doesn't know its target.
void Flush() {
  for (size_t i = 0; i < batches.count; ++i) Submit(batches.rows[i]);
  batches.count = 0;
}

void ApplyTarget() {
  if (Renderer::onlyCounts) return;
  SDL_SetRenderTarget(Renderer::Get(), targets.empty() ? nullptr : targets.back().texture->Prepare());
  if (!targets.empty()) SDL_RenderSetClipRect(Renderer::Get(), nullptr);
}

Box TargetBox() {
  auto& target = targets.back();
  return {0, 0, static_cast<float>(target.texture->Width()), static_cast<float>(target.height)};
}

// What can be drawn on, in whole pixels.
Box ClipBox() {
  auto& target = targets.back();
  if (clips.size() == target.firstClip) return TargetBox();
  auto& clip = clips.back();
  auto height = static_cast<float>(target.height);
  // Here y turns over: at height 100, a clip from 10 to 40 becomes top 60 and bottom 90.
  return Box{std::round(clip.x), height - std::round(clip.y + clip.height), std::round(clip.x + clip.width),
             height - std::round(clip.y)}
      .CutTo(TargetBox());
}

Box BoxAround(std::span<const Vertex> corners) {
  auto height = static_cast<float>(targets.back().height);
  // Without corners it stays inside out, so that IsEmpty holds.
  Box box{INFINITY, INFINITY, -INFINITY, -INFINITY};
  for (auto& [place, uv, color] : corners) box.Add({place.x, height - place.y, place.x, height - place.y});
  return box;
}

// The one that can take what is drawn there now, which may come before others that it doesn't touch.
Batch& BatchFor(SDL_Texture* picture, SDL_BlendMode mode, const std::optional<Box>& clip, const Box& box) {
  constexpr size_t FarthestBack = 60;
  auto& [rows, count] = batches;
  for (size_t i = count; i-- > 0 && count - i <= FarthestBack;) {
    // Corners may join a batch further back as long as they touch nothing that was drawn after it.
    // One that suits takes them even if they overlap it, because they are appended at its end.
    if (rows[i].Suits(picture, mode, clip)) return rows[i].all.Add(box), rows[i].parts.push_back(box), rows[i];
    if (rows[i].Touches(box)) break;
  }
  if (rows.size() == count) rows.emplace_back();
  auto& batch = rows[count++];
  batch.texture = picture, batch.blend = mode, batch.clip = clip, batch.all = box, batch.parts = {box};
  batch.corners.clear(), batch.indices.clear();
  return batch;
}

// What was drawn below a place that is covered now will not be seen.
void Cover(const Box& place) {
  // Only what lies within the clip is really painted over.
  auto covered = place.CutTo(ClipBox());
  auto& [rows, count] = batches;
  // Those that stay keep their order; the dropped ones move behind the count, where their memory
  // is used again.
  size_t left = 0;
  for (size_t i = 0; i < count; ++i)
    if (!covered.Contains(rows[i].all)) std::swap(rows[left++], rows[i]);
  for (size_t i = left; i < count; ++i) rows[i].kept = nullptr;
  count = left;
}

uint8_t ToByte(float value) { return static_cast<uint8_t>(Clamp(value, 0, 1) * 255 + 0.5f); }

SDL_BlendMode ModeOf(Blend blend, bool isPremultiplied) {
  if (blend == Blend::Mask) return mask;
  if (blend == Blend::Multiply) return multiply;
  if (blend == Blend::Add) return isPremultiplied ? premultipliedAdd : SDL_BLENDMODE_ADD;
  return isPremultiplied ? premultiplied : SDL_BLENDMODE_BLEND;
}

}  // namespace

void Painter::Begin(Ref<RenderTexture> target, std::optional<Color> clear) {
  // What is pending belongs to the target so far. It may also show a layer that is about to be
  // cleared for another mask, so it has to be drawn first.
  Flush();
  // No target means the screen, and with it a new frame.
  if (!target) motion.BeginFrame(), target = PhoneScreen();
  targets.push_back({target, target->Height(), clips.size()});
  ApplyTarget();
  if (!clear || Renderer::onlyCounts) return;
  SDL_SetRenderDrawColor(Renderer::Get(), ToByte(clear->r * clear->a), ToByte(clear->g * clear->a),
                         ToByte(clear->b * clear->a), ToByte(clear->a));
  SDL_RenderClear(Renderer::Get());
}

void Painter::End() {
  Flush();
  targets.pop_back();
  ApplyTarget();
}

void Painter::Triangles(const Ref<Texture>& texture, std::span<const Vertex> corners, std::span<const int> indices,
                        Blend blend) {
  // Measured before Uploaded is called, so that a picture out of sight isn't uploaded for nothing.
  Box clip = ClipBox(), whole = BoxAround(corners), seen = whole.CutTo(clip);
  if (seen.IsEmpty()) return;
  auto picture = texture ? texture->Uploaded() : nullptr;
  // Not ready yet: DrawnTexture gives none while the frame is held.
  if (texture && !picture) return;
  bool isPremultiplied = texture && texture->IsPremultiplied();
  // A clip that cuts nothing is left out, so that more batches suit each other.
  bool isCut = !clip.Contains(whole.CutTo(TargetBox()));
  auto& batch = BatchFor(picture, ModeOf(blend, isPremultiplied), isCut ? std::optional(clip) : std::nullopt, seen);
  batch.kept = texture;
  // The caller's indices count from 0, those of the batch from its first corner: with 8 corners
  // there already, 0, 1, 2 become 8, 9, 10.
  int first = static_cast<int>(batch.corners.size());
  auto height = static_cast<float>(targets.back().height);
  for (auto& corner : corners) {
    auto color = corner.color;
    if (isPremultiplied) color = {color.r * color.a, color.g * color.a, color.b * color.a, color.a};
    batch.corners.push_back({{corner.position.x, height - corner.position.y},
                             {ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)},
                             {corner.uv.x, isPremultiplied ? 1 - corner.uv.y : corner.uv.y}});
  }
  for (int index : indices) batch.indices.push_back(first + index);
}

void Painter::Quad(const Ref<Texture>& texture, Vector2 corner, Vector2 right, Vector2 up, Rect uv, Color color,
                   Blend blend) {
  const Vertex corners[] = {{corner, {uv.x, uv.y}, color},
                            {corner + right, {uv.x + uv.width, uv.y}, color},
                            {corner + right + up, {uv.x + uv.width, uv.y + uv.height}, color},
                            {corner + up, {uv.x, uv.y + uv.height}, color}};
  constexpr int indices[] = {0, 1, 2, 0, 2, 3};
  bool isUpright = right.y == 0 && up.x == 0, isOpaque = color.a >= 1 && blend == Blend::Normal;
  // A turned picture doesn't fill the box around it, and a translucent one lets through what lies
  // below.
  if (isUpright && isOpaque && (!texture || texture->IsOpaque())) Cover(BoxAround(corners));
  if (!texture) return Triangles(nullptr, corners, indices, blend);
  // Target pixels for each texture pixel, the larger of both ways: 200 x 200 shown as 50 x 80
  // gives 0.4, and ShownAt may choose a smaller copy.
  float across = std::fabs(uv.width) * static_cast<float>(texture->Width()),
        along = std::fabs(uv.height) * static_cast<float>(texture->Height());
  float scale = across > 0 && along > 0 ? std::max(right.Length() / across, up.Length() / along) : 1;
  if (auto shown = texture->ShownAt(scale)) Triangles(shown, corners, indices, blend);
}

void Painter::PushClip(Rect area) {
  // Clips within a target can only get smaller; those of an outer target don't count here. Areas
  // that don't meet give a size of 0, not a negative one.
  if (clips.size() > targets.back().firstClip) {
    auto& outer = clips.back();
    float left = std::max(area.x, outer.x), bottom = std::max(area.y, outer.y);
    float right = std::min(area.x + area.width, outer.x + outer.width);
    float top = std::min(area.y + area.height, outer.y + outer.height);
    area = {left, bottom, std::max(0.0f, right - left), std::max(0.0f, top - bottom)};
  }
  clips.push_back(area);
}

void Painter::PushMask(const Ref<Texture>& texture, Vector2 corner, Vector2 right, Vector2 up, Rect uv, Blend blend) {
  // The upright box around a turned picture: corner (50, 50), right (30, 10) and up (-10, 30) give
  // x 40, y 50 and a size of 40 x 40.
  PushClip({corner.x + std::min(right.x, 0.0f) + std::min(up.x, 0.0f),
            corner.y + std::min(right.y, 0.0f) + std::min(up.y, 0.0f), std::fabs(right.x) + std::fabs(up.x),
            std::fabs(right.y) + std::fabs(up.y)});
  masks.push_back({clips.size() - 1, texture, corner, right, up, uv, blend});
  auto& target = *targets.back().texture;
  if (layers.size() < masks.size()) layers.emplace_back();
  auto& layer = layers[masks.size() - 1];
  // As large as the target, so that places are the same on both.
  if (!layer || layer->Width() != target.Width() || layer->Height() != target.Height())
    layer = New<RenderTexture>(static_cast<float>(target.Width()), static_cast<float>(target.Height()));
  Rect area = clips.back();
  Begin(layer, Color{0, 0, 0, 0});
  // Begin starts the layer without clips, so the area is set again. PopClip knows the mask by
  // these two clips in a row.
  PushClip(area);
}

void Painter::PopClip() {
  // True when the top clip is the one that PushMask set on the layer: the mask's clip at place 0
  // and this one at 1 make a size of 2.
  bool isMask = !masks.empty() && masks.back().clip + 2 == clips.size();
  if (isMask) {
    auto& [clip, texture, corner, right, up, uv, blend] = masks.back();
    Quad(texture, corner, right, up, uv, {}, Blend::Mask);
    // The clip goes upright around a turned picture: nothing is left between the two.
    constexpr float Far = 20;
    // With this blending, alpha 0 wipes whatever it covers.
    auto clear = [](Vector2 from, Vector2 across, Vector2 along) {
      Quad(nullptr, from, across, along, {}, {1, 1, 1, 0}, Blend::Mask);
    };
    // Below and above over the full breadth, then left and right of the picture itself.
    for (Vector2 row : {corner - up * Far, corner + up}) clear(row - right * Far, right * (2 * Far + 1), up * Far);
    for (Vector2 column : {corner - right * Far, corner + right}) clear(column, right * Far, up);
  }
  clips.pop_back();
  if (!isMask) return;
  // Submits the layer's batches; only then can the layer be drawn onto the target.
  End();
  Blend blend = masks.back().blend;
  masks.pop_back();
  // The list is one shorter now, so its size is the index of this mask's layer.
  auto& layer = layers[masks.size()];
  Quad(layer, {}, {static_cast<float>(layer->Width()), 0}, {0, static_cast<float>(layer->Height())}, {0, 0, 1, 1}, {},
       blend);
  // Takes away the clip on the outer target. The mask is off the list, so this is an ordinary clip
  // now.
  PopClip();
}

// In pixels along one axis; infinite if the number of corners changed.
float Painter::LastMotion() { return motion.ofLastFrame; }

Ref<RenderTexture> Painter::ScreenTexture() { return PhoneScreen(); }

}  // namespace engine
