/*
 * Keeps a picture's pixels in memory and carries them to an SDL texture when it is drawn. Apply
 * widens a range of changed rows, and Upload sends that range, in portions if asked, until the
 * range is empty; after Complete the pixels are then dropped. Textures given back go to a shared
 * list of spares that serves later pictures of the same size. RenderTexture goes the other way: it
 * is drawn onto, stays out of that list, and gets pixels through ReadBack.
 */
#include "engine/draw/Texture.hpp"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <climits>
#include <memory>

#include "engine/draw/Painter.hpp"
#include "engine/draw/Renderer.hpp"

namespace engine {
namespace {

constexpr float LargestTarget = 4096;  // what any phone can draw to

size_t Area(int width, int height) { return static_cast<size_t>(width) * static_cast<size_t>(height); }

// Sides below 0 become 0. The order of the arguments matters: a length that is no number ends as
// 4096 instead of reaching the cast.
int TargetSide(float length) { return static_cast<int>(std::max(0.0f, std::min(LargestTarget, length))); }

// Textures of pictures that are gone serve the next ones of their size: making one takes longer than filling it.
struct Spare {
  SDL_Texture* texture;
  int width, height;
};
constexpr size_t MostSparePixels = 2'000'000;  // 8 MB

std::vector<Spare>& Spares() {
  // Never destroyed, so that a texture which dies late in the program's end can still hand its
  // spare in.
  static auto& spares = *new std::vector<Spare>;
  return spares;
}

SDL_Texture* MakeOrReuse(int width, int height) {
  auto& spares = Spares();
  auto fits = [&](auto& spare) { return spare.width == width && spare.height == height; };
  auto spare = std::find_if(spares.begin(), spares.end(), fits);
  // A spare must fit exactly, and it still shows its old picture until the new rows are uploaded.
  if (spare == spares.end()) return Renderer::MakeTexture(SDL_TEXTUREACCESS_STATIC, width, height);
  auto texture = spare->texture;
  spares.erase(spare);
  return texture;
}

void Spend(SDL_Texture* texture, int width, int height) {
  auto& spares = Spares();
  spares.push_back({texture, width, height});
  size_t pixels = 0;
  for (auto& spare : spares) pixels += Area(spare.width, spare.height);
  // The oldest go first. Two spares of 1000 x 1000 just fit; a third makes 3,000,000 pixels and
  // frees the first. A single one above the limit is freed at once, after those before it.
  for (; pixels > MostSparePixels; spares.erase(spares.begin())) {
    pixels -= Area(spares.front().width, spares.front().height);
    Renderer::FreeTexture(spares.front().texture);
  }
}

}  // namespace

Texture::Texture(int width, int height)
    : Texture(width, height, std::vector<Pixel>(Area(std::max(0, width), std::max(0, height)))) {}

Texture::Texture(int width, int height, std::vector<Pixel> pixels)
    : pixels(std::move(pixels)), width(std::max(0, width)), height(std::max(0, height)) {}

Texture::~Texture() { GiveBack(); }

void Texture::GiveBack() {
  // Cleared before it is handed over, so a second call does nothing and the spare has one owner.
  if (uploaded) Spend(std::exchange(uploaded, nullptr), width, height);
}

void Texture::Complete() {
  keepsPixels = false;
  // If rows are still waiting, Upload drops the pixels after the last of them. The swap frees the
  // memory, which clear() would keep.
  if (IsUploaded()) std::vector<Pixel>().swap(pixels);
}

float Texture::OpacityAt(int x, int y) {
  // Dropped pixels count as opaque. The place is not checked here: callers keep x and y within the
  // picture.
  return pixels.empty() ? 1 : static_cast<float>(pixels[static_cast<size_t>(x + y * width)].a) / 255;
}

Ref<Texture> Texture::Decode(const std::string& bytes) {
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> decoded(
      IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1), SDL_FreeSurface);
  if (!decoded) return nullptr;
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
      SDL_ConvertSurfaceFormat(decoded.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
  if (!surface) return nullptr;
  auto texture = New<Texture>(surface->w, surface->h);
  // SDL's rows run down from the top, ours up from the bottom, so row 0 goes to h - 1. Rows are
  // copied one by one because the pitch may be larger than the width.
  for (int y = 0; y < surface->h; ++y)
    std::copy_n(reinterpret_cast<const Pixel*>(static_cast<char*>(surface->pixels) + y * surface->pitch), surface->w,
                texture->pixels.data() + static_cast<size_t>(surface->h - 1 - y) * static_cast<size_t>(surface->w));
  return texture;
}

SDL_Texture* Texture::Uploaded() {
  Upload(INT_MAX);
  return uploaded;
}

int Texture::Upload(int most) {
  if (!uploaded) {
    uploaded = MakeOrReuse(width, height);
    // A new or reused texture holds nothing of this picture yet, so the whole of it counts as
    // changed.
    Apply();
  }
  if (!uploaded || changedFrom >= changedTo || most <= 0) return most;
  // Pixels that were dropped come back as transparent black, which keeps the copy below within the
  // vector.
  pixels.resize(Area(width, height));
  // At least one row goes, or a small allowance would never get anywhere. At width 100, most = 250
  // sends 2 rows and returns 50, while most = 50 sends 1 row and returns -50.
  SDL_Rect rows{0, changedFrom, width, std::min(changedTo - changedFrom, std::max(1, most / width))};
  if (!Renderer::onlyCounts)
    SDL_UpdateTexture(uploaded, &rows, pixels.data() + Area(width, changedFrom),
                      width * static_cast<int>(sizeof(Pixel)));
  changedFrom += rows.h;
  if (changedFrom >= changedTo) {
    // An empty range turned inside out, so that the next Apply sets both ends: at height 8,
    // Apply(2, 4) gives min(8, 2) and max(0, 4).
    changedFrom = height, changedTo = 0;
    if (!keepsPixels) std::vector<Pixel>().swap(pixels);
  }
  return most - rows.w * rows.h;
}

// Its pixels are only filled by ReadBack.
RenderTexture::RenderTexture(float width, float height) : Texture(TargetSide(width), TargetSide(height), {}) {}

// Must come before the base destructor, which would put a texture made as a target among the
// static spares.
RenderTexture::~RenderTexture() { Release(); }

void RenderTexture::Release() { Renderer::FreeTexture(std::exchange(uploaded, nullptr)); }

SDL_Texture* RenderTexture::Prepare() {
  // A texture that exists is returned as it is, keeping what was drawn; the renderer's target is
  // set here just for the first clearing.
  if (uploaded) return uploaded;
  uploaded = Renderer::MakeTexture(SDL_TEXTUREACCESS_TARGET, width, height);
  if (Renderer::onlyCounts) return uploaded;
  SDL_SetRenderTarget(Renderer::Get(), uploaded);
  SDL_SetRenderDrawColor(Renderer::Get(), 0, 0, 0, 0);
  SDL_RenderClear(Renderer::Get());
  return uploaded;
}

void RenderTexture::ReadBack() {
  std::vector<Pixel> rows(Area(width, height));
  // SDL reads from the current target, so the reading stands between Begin and End.
  Painter::Begin(this);
  if (!Renderer::onlyCounts)
    SDL_RenderReadPixels(Renderer::Get(), nullptr, SDL_PIXELFORMAT_RGBA32, rows.data(),
                         width * static_cast<int>(sizeof(Pixel)));
  Painter::End();
  pixels.resize(rows.size());
  for (int y = 0; y < height; ++y)
    std::copy_n(rows.data() + Area(width, y), width, pixels.data() + Area(width, height - 1 - y));
}

}  // namespace engine
