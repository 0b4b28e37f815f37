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
const SDL_BlendMode mask =
    SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                               SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD);

struct Target {
  Ref<RenderTexture> texture;
  int height = 0;
  size_t firstClip = 0;
};

// Triangles wait here until something else than them changes.
struct Batch {
  SDL_Texture* texture = nullptr;
  SDL_BlendMode blend = SDL_BLENDMODE_BLEND;
  Ref<Texture> kept;  // until it is drawn
  std::vector<SDL_Vertex> corners;
  std::vector<int> indices;
};

// What follows a mask is drawn onto a layer, cut there, and then laid onto the target.
struct Mask {
  size_t clip;  // its place among the clips
  Ref<Texture> texture;
  Vector2 corner, right, up;
  Rect uv;
};

Batch batch;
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

void Flush() {
  if (batch.indices.empty()) return;
  auto renderer = Renderer::Get();
  if (batch.texture) SDL_SetTextureBlendMode(batch.texture, batch.blend);
  else SDL_SetRenderDrawBlendMode(renderer, batch.blend);
  SDL_RenderGeometry(renderer, batch.texture, batch.corners.data(), static_cast<int>(batch.corners.size()),
                     batch.indices.data(), static_cast<int>(batch.indices.size()));
  batch.corners.clear(), batch.indices.clear();
  batch.kept = nullptr;
}

void ApplyTarget() {
  auto renderer = Renderer::Get();
  if (targets.empty()) {
    SDL_SetRenderTarget(renderer, nullptr);
    return;
  }
  auto& target = targets.back();
  SDL_SetRenderTarget(renderer, target.texture->Prepare());
  if (clips.size() == target.firstClip) {
    SDL_RenderSetClipRect(renderer, nullptr);
  } else {
    auto& clip = clips.back();
    int left = static_cast<int>(std::lround(clip.x)), bottom = static_cast<int>(std::lround(clip.y));
    int right = static_cast<int>(std::lround(clip.x + clip.width)),
        top = static_cast<int>(std::lround(clip.y + clip.height));
    // An empty area would switch clipping off: one outside the picture shows nothing either.
    SDL_Rect area{left, target.height - top, right - left, top - bottom};
    if (area.w <= 0 || area.h <= 0) area = {-10, -10, 1, 1};
    SDL_RenderSetClipRect(renderer, &area);
  }
}

uint8_t ToByte(float value) { return static_cast<uint8_t>(Clamp(value, 0, 1) * 255 + 0.5f); }

SDL_BlendMode ModeOf(Blend blend, bool isPremultiplied) {
  if (blend == Blend::Mask) return mask;
  if (blend == Blend::Add) return isPremultiplied ? premultipliedAdd : SDL_BLENDMODE_ADD;
  return isPremultiplied ? premultiplied : SDL_BLENDMODE_BLEND;
}

}  // namespace

void Painter::Begin(Ref<RenderTexture> target, std::optional<Color> clear) {
  Flush();
  if (!target) target = PhoneScreen();
  targets.push_back({target, target->Height(), clips.size()});
  ApplyTarget();
  if (!clear) return;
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
  auto picture = texture ? texture->Uploaded() : nullptr;
  if (texture && !picture) return;
  bool isPremultiplied = texture && texture->IsPremultiplied();
  auto mode = ModeOf(blend, isPremultiplied);
  if (picture != batch.texture || mode != batch.blend) Flush();
  batch.texture = picture, batch.blend = mode;
  batch.kept = texture;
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
  if (!texture) return Triangles(nullptr, corners, indices, blend);
  float across = std::fabs(uv.width) * static_cast<float>(texture->Width()),
        along = std::fabs(uv.height) * static_cast<float>(texture->Height());
  float scale = across > 0 && along > 0 ? std::max(right.Length() / across, up.Length() / along) : 1;
  Triangles(texture->ShownAt(scale), corners, indices, blend);
}

void Painter::PushClip(Rect area) {
  Flush();
  if (clips.size() > targets.back().firstClip) {
    auto& outer = clips.back();
    float left = std::max(area.x, outer.x), bottom = std::max(area.y, outer.y);
    float right = std::min(area.x + area.width, outer.x + outer.width);
    float top = std::min(area.y + area.height, outer.y + outer.height);
    area = {left, bottom, std::max(0.0f, right - left), std::max(0.0f, top - bottom)};
  }
  clips.push_back(area);
  ApplyTarget();
}

void Painter::PushMask(const Ref<Texture>& texture, Vector2 corner, Vector2 right, Vector2 up, Rect uv) {
  PushClip({corner.x + std::min(right.x, 0.0f) + std::min(up.x, 0.0f),
            corner.y + std::min(right.y, 0.0f) + std::min(up.y, 0.0f), std::fabs(right.x) + std::fabs(up.x),
            std::fabs(right.y) + std::fabs(up.y)});
  masks.push_back({clips.size() - 1, texture, corner, right, up, uv});
  auto& target = *targets.back().texture;
  if (layers.size() < masks.size()) layers.emplace_back();
  auto& layer = layers[masks.size() - 1];
  if (!layer || layer->Width() != target.Width() || layer->Height() != target.Height())
    layer = New<RenderTexture>(static_cast<float>(target.Width()), static_cast<float>(target.Height()));
  Rect area = clips.back();
  Begin(layer, Color{0, 0, 0, 0});
  PushClip(area);
}

void Painter::PopClip() {
  bool isMask = !masks.empty() && masks.back().clip + 2 == clips.size();
  if (isMask) {
    auto& [clip, texture, corner, right, up, uv] = masks.back();
    Quad(texture, corner, right, up, uv, {}, Blend::Mask);
    // The clip goes upright around a turned picture: nothing is left between the two.
    constexpr float Far = 20;
    auto clear = [](Vector2 from, Vector2 across, Vector2 along) {
      Quad(nullptr, from, across, along, {}, {1, 1, 1, 0}, Blend::Mask);
    };
    for (Vector2 row : {corner - up * Far, corner + up}) clear(row - right * Far, right * (2 * Far + 1), up * Far);
    for (Vector2 column : {corner - right * Far, corner + right}) clear(column, right * Far, up);
  }
  Flush();
  clips.pop_back();
  if (!isMask) return ApplyTarget();
  End();
  masks.pop_back();
  auto& layer = layers[masks.size()];
  Quad(layer, {}, {static_cast<float>(layer->Width()), 0}, {0, static_cast<float>(layer->Height())}, {0, 0, 1, 1}, {});
  PopClip();
}

Ref<RenderTexture> Painter::ScreenTexture() { return PhoneScreen(); }

}  // namespace engine
