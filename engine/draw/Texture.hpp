#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Thing.hpp"
#include "engine/core/Vectors.hpp"

struct SDL_Texture;

namespace engine {

struct Pixel {
  uint8_t r = 0, g = 0, b = 0, a = 0;
  bool operator==(const Pixel&) const = default;
};

// A picture. Row 0 of its pixels is at the bottom: index = x + y * width.
class Texture : public Shared {
 public:
  Texture(int width, int height);
  ~Texture() override;
  // From the bytes of a PNG or JPEG file; none if they are damaged.
  static Ref<Texture> Decode(const std::string& bytes);

  int Width() const { return width; }
  int Height() const { return height; }
  // Shows the changed pixels from the next drawing on.
  void Apply() { Apply(0, height); }
  // Only some rows of them.
  void Apply(int from, int to) { changedFrom = std::min(changedFrom, from), changedTo = std::max(changedTo, to); }

  // Nobody will read or change its pixels any more: they go as soon as the screen has them.
  void Complete();

  std::vector<Pixel> pixels;
  std::string name;
  // To be called before the pixels of a picture that was loaded are read: it may not be drawn yet, and else they go as
  // soon as the screen has them.
  virtual void Finish() {}
  // Somebody will soon show it.
  virtual void Ask() {}
  // 0 to 1, for hit tests.
  virtual float OpacityAt(int x, int y);
  // Whether nothing behind it is seen.
  virtual bool IsOpaque() const { return false; }

  // For the painter; made when it is first drawn, none if there is nothing to see.
  virtual SDL_Texture* Uploaded();
  // What is shown in its place when one of its pixels covers only such a part of one on the screen. None
  // while that is not ready.
  virtual Ref<Texture> ShownAt(float scale) { return (void)scale, this; }
  // Only of what is drawn onto. There premultiplied colour comes with rows that run down.
  virtual bool IsPremultiplied() const { return false; }

 protected:
  Texture(int width, int height, std::vector<Pixel> pixels);
  // At most so many pixels; gives those that are left of the number.
  int Upload(int most);
  bool IsUploaded() const { return uploaded && changedFrom >= changedTo; }
  // What the painter has of it.
  void GiveBack();

  int width, height;
  SDL_Texture* uploaded = nullptr;
  bool keepsPixels = true;  // after their upload

 private:
  int changedFrom = 0, changedTo = 0;  // rows
};

// A picture that is drawn onto. Holds premultiplied colour.
class RenderTexture : public Texture {
 public:
  RenderTexture(float width, float height);
  ~RenderTexture() override;
  // Frees the memory; twice is harmless, and drawing onto it makes it anew.
  void Release();
  // For the painter, before it draws onto it.
  SDL_Texture* Prepare();
  SDL_Texture* Uploaded() override { return uploaded; }
  bool IsPremultiplied() const override { return true; }
  // Reads the drawn picture back into pixels.
  void ReadBack();
};

}  // namespace engine
