#pragma once
#include <memory>

#include "engine/draw/Texture.hpp"

namespace engine {

struct Drawing;

// A picture that is drawn from the shapes in its file when somebody needs it. While the game is shown, a thread of its
// own goes ahead in the order in which pictures were asked for, and each frame uploads a little of what is drawn.
class DrawnTexture : public Texture {
 public:
  DrawnTexture(int width, int height, const std::string& file);
  ~DrawnTexture() override;

  void Finish() override;
  SDL_Texture* Uploaded() override;
  // Below half its size it has a smaller copy, or it would look ragged.
  Ref<Texture> ShownAt(float scale) override;

 private:
  friend struct DrawnTextures;

  std::shared_ptr<Drawing> drawing;   // until its pixels are here
  std::vector<Ref<Texture>> smaller;  // each half as large as the one before
};

struct DrawnTextures {
  // The frame's share of the work.
  static void Upload();
  // Whether nothing is left to do ahead, so that what was just loaded can be shown without a halt.
  static bool AreReady();
};

}  // namespace engine
