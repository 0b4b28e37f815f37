#include "engine/draw/Texture.hpp"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <memory>

#include "engine/draw/Renderer.hpp"

namespace engine {
namespace {

// Row 0 is at the bottom here and at the top in SDL.
void CopyFlipped(const Pixel* from, Pixel* to, int width, int height) {
  for (int y = 0; y < height; ++y)
    std::copy_n(from + static_cast<size_t>(y) * static_cast<size_t>(width), width,
                to + static_cast<size_t>(height - 1 - y) * static_cast<size_t>(width));
}

}  // namespace

Texture::Texture(int width, int height)
    : pixels(static_cast<size_t>(std::max(0, width)) * static_cast<size_t>(std::max(0, height))),
      width(std::max(0, width)), height(std::max(0, height)) {}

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
  if (width == 0 || height == 0) return nullptr;
  if (!uploaded) {
    uploaded = SDL_CreateTexture(Renderer::Get(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height);
    SDL_SetTextureScaleMode(uploaded, SDL_ScaleModeLinear);
    isChanged = true;
  }
  if (std::exchange(isChanged, false)) {
    std::vector<Pixel> rows(pixels.size());
    CopyFlipped(pixels.data(), rows.data(), width, height);
    SDL_UpdateTexture(uploaded, nullptr, rows.data(), width * static_cast<int>(sizeof(Pixel)));
  }
  return uploaded;
}

RenderTexture::RenderTexture(float width, float height) : Texture(static_cast<int>(width), static_cast<int>(height)) {
  pixels.clear();  // only filled by ReadBack
}

void RenderTexture::Release() {
  if (uploaded) SDL_DestroyTexture(std::exchange(uploaded, nullptr));
}

SDL_Texture* RenderTexture::Uploaded() {
  if (!uploaded && width > 0 && height > 0) {
    uploaded = SDL_CreateTexture(Renderer::Get(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, width, height);
    SDL_SetTextureScaleMode(uploaded, SDL_ScaleModeLinear);
    auto before = SDL_GetRenderTarget(Renderer::Get());
    SDL_SetRenderTarget(Renderer::Get(), uploaded);
    SDL_SetRenderDrawColor(Renderer::Get(), 0, 0, 0, 0);
    SDL_RenderClear(Renderer::Get());
    SDL_SetRenderTarget(Renderer::Get(), before);
  }
  return uploaded;
}

void RenderTexture::ReadBack() {
  auto renderer = Renderer::Get();
  auto before = SDL_GetRenderTarget(renderer);
  SDL_SetRenderTarget(renderer, Uploaded());
  std::vector<Pixel> rows(static_cast<size_t>(width) * static_cast<size_t>(height));
  SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_RGBA32, rows.data(), width * static_cast<int>(sizeof(Pixel)));
  SDL_SetRenderTarget(renderer, before);
  pixels.resize(rows.size());
  CopyFlipped(rows.data(), pixels.data(), width, height);
}

}  // namespace engine
