#include "engine/draw/Texture.hpp"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <memory>

#include "engine/draw/Painter.hpp"
#include "engine/draw/Renderer.hpp"

namespace engine {
namespace {

constexpr float LargestTarget = 4096;  // what any phone can draw to

size_t Area(int width, int height) { return static_cast<size_t>(width) * static_cast<size_t>(height); }

int TargetSide(float length) { return static_cast<int>(std::max(0.0f, std::min(LargestTarget, length))); }

SDL_Texture* Make(SDL_TextureAccess access, int width, int height) {
  if (width == 0 || height == 0) return nullptr;
  auto made = SDL_CreateTexture(Renderer::Get(), SDL_PIXELFORMAT_RGBA32, access, width, height);
  if (made) SDL_SetTextureScaleMode(made, SDL_ScaleModeLinear);
  return made;
}

}  // namespace

Texture::Texture(int width, int height)
    : pixels(Area(std::max(0, width), std::max(0, height))), width(std::max(0, width)), height(std::max(0, height)) {}

Texture::~Texture() {
  if (uploaded) SDL_DestroyTexture(uploaded);
}

Ref<Texture> Texture::Decode(const std::string& bytes) {
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> decoded(
      IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1), SDL_FreeSurface);
  if (!decoded) return nullptr;
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
      SDL_ConvertSurfaceFormat(decoded.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
  if (!surface) return nullptr;
  auto texture = New<Texture>(surface->w, surface->h);
  for (int y = 0; y < surface->h; ++y)
    std::copy_n(reinterpret_cast<const Pixel*>(static_cast<char*>(surface->pixels) + y * surface->pitch), surface->w,
                texture->pixels.data() + static_cast<size_t>(surface->h - 1 - y) * static_cast<size_t>(surface->w));
  return texture;
}

SDL_Texture* Texture::Uploaded() {
  if (!uploaded) {
    uploaded = Make(SDL_TEXTUREACCESS_STATIC, width, height);
    Apply();
  }
  if (uploaded && changedFrom < changedTo) {
    pixels.resize(Area(width, height));
    SDL_Rect rows{0, changedFrom, width, changedTo - changedFrom};
    SDL_UpdateTexture(uploaded, &rows, pixels.data() + Area(width, changedFrom),
                      width * static_cast<int>(sizeof(Pixel)));
    changedFrom = height, changedTo = 0;
  }
  return uploaded;
}

RenderTexture::RenderTexture(float width, float height) : Texture(TargetSide(width), TargetSide(height)) {
  pixels = {};  // only filled by ReadBack
}

void RenderTexture::Release() {
  if (uploaded) SDL_DestroyTexture(std::exchange(uploaded, nullptr));
}

SDL_Texture* RenderTexture::Prepare() {
  if (uploaded) return uploaded;
  uploaded = Make(SDL_TEXTUREACCESS_TARGET, width, height);
  SDL_SetRenderTarget(Renderer::Get(), uploaded);
  SDL_SetRenderDrawColor(Renderer::Get(), 0, 0, 0, 0);
  SDL_RenderClear(Renderer::Get());
  return uploaded;
}

void RenderTexture::ReadBack() {
  std::vector<Pixel> rows(Area(width, height));
  Painter::Begin(this);
  SDL_RenderReadPixels(Renderer::Get(), nullptr, SDL_PIXELFORMAT_RGBA32, rows.data(),
                       width * static_cast<int>(sizeof(Pixel)));
  Painter::End();
  pixels.resize(rows.size());
  for (int y = 0; y < height; ++y)
    std::copy_n(rows.data() + Area(width, y), width, pixels.data() + Area(width, height - 1 - y));
}

}  // namespace engine
