#include "engine/draw/Painter.hpp"

#include <SDL.h>

#include <algorithm>
#include <vector>

#include "engine/app/Screen.hpp"
#include "engine/draw/Mask.hpp"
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

Batch batch;
std::vector<Target> targets;
std::vector<Rect> clips;  // of all targets that are begun
Ref<RenderTexture> screen;

// What a mask covers is drawn onto a layer of its own first.
struct Layer {
  size_t clip;  // how many there are while it is drawn onto
  Ref<Texture> mask;
  Vector2 corner, right, up;
  Rect uv;
};
std::vector<Layer> layers;
std::vector<Ref<RenderTexture>> layerTextures;  // by how deep they lie in each other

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
  Triangles(texture, corners, indices, blend);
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
  auto& below = *targets.back().texture;
  if (layerTextures.size() <= layers.size()) layerTextures.push_back(nullptr);
  auto& layer = layerTextures[layers.size()];
  if (!layer || layer->Width() != below.Width() || layer->Height() != below.Height())
    layer = New<RenderTexture>(below.Width(), below.Height());
  Begin(layer, Color{0, 0, 0, 0});
  Vector2 far = corner + right + up;
  PushClip(
      {std::min(corner.x, far.x), std::min(corner.y, far.y), std::fabs(far.x - corner.x), std::fabs(far.y - corner.y)});
  layers.push_back({clips.size(), texture, corner, right, up, uv});
}

namespace {

void EndLayer() {
  auto layer = layers.back();
  Painter::Quad(layer.mask, layer.corner, layer.right, layer.up, layer.uv, Color(), Blend::Mask);
  layers.pop_back();
  Painter::PopClip();
  Painter::End();
  auto drawn = layerTextures[layers.size()];
  Vector2 size{static_cast<float>(drawn->Width()), static_cast<float>(drawn->Height())}, corner = layer.corner;
  Painter::Quad(drawn, corner, layer.right, layer.up,
                {corner.x / size.x, corner.y / size.y, (layer.right.x + layer.up.x) / size.x,
                 (layer.right.y + layer.up.y) / size.y},
                Color());
}

}  // namespace

void Painter::PopClip() {
  if (!layers.empty() && layers.back().clip == clips.size()) return EndLayer();
  Flush();
  clips.pop_back();
  ApplyTarget();
}

Ref<RenderTexture> Painter::ScreenTexture() { return PhoneScreen(); }

}  // namespace engine
