#pragma once
#include <memory>
#include <vector>

#include "engine/draw/Texture.hpp"

namespace engine {

struct Drawing;

// A picture as its file describes it. It is drawn on another thread, and on the main thread only if it is wanted before
// that. What was not seen for long gives its memory back and is drawn anew when something asks for it.
class DrawnTexture : public Texture {
 public:
  DrawnTexture(int width, int height, const std::string& file);
  ~DrawnTexture() override;

  void Finish() override;
  void Ask() override;
  float OpacityAt(int x, int y) override;
  bool IsOpaque() const override { return isOpaque; }
  SDL_Texture* Uploaded() override;
  // Below half its size it has a smaller copy, or it would look ragged.
  Ref<Texture> ShownAt(float scale) override;

 private:
  friend struct DrawnTextures;

  // A smaller one, half as wide and high as the one before it.
  struct Half {
    Ref<Texture> texture;  // none once it was given back
    int64_t shownAt = 0;
  };
  bool IsThere() const;
  // It is not ready, and the frame can be held until it is.
  bool IsLate();
  void Begin();
  void Take();

  std::string file;
  std::shared_ptr<Drawing> drawing;  // until its pixels are here
  std::vector<Half> smaller;
  std::vector<uint8_t> opacity;  // for touches: a value for each square of 2 x 2 pixels, of tiny ones for each pixel
  bool isOpaque = false;
  int64_t shownAt = 0;
};

struct DrawnTextures {
  // The frame's share of the work.
  static void Upload();
  // Now and then: keeps the memory of all textures below a limit.
  static void Tidy();
  // Whether nothing is left to do ahead, so that what was just loaded can be shown without a halt.
  static bool AreReady();

  // Where frames come in real time, one whose pictures are not ready is not shown: for a moment the last one stays, and
  // nothing halts.
  static inline bool mayHoldFrames = false, isFrameHeld = false;
  static inline int heldFrames = 0;  // one after another
};

}  // namespace engine
