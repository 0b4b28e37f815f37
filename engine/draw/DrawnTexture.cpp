#include "engine/draw/DrawnTexture.hpp"

#include <atomic>
#include <deque>
#include <mutex>

#include "engine/app/Engine.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/draw/Renderer.hpp"
#include "engine/draw/Shapes.hpp"
#include "engine/time/Tasks.hpp"

namespace engine {

struct Drawing {
  void Read() {
    Guarded(file, [&] { shapes = std::move(Assets::ReadRecord<Picture>(file)->shapes); });
    file.clear();
  }
  // Whoever asks first draws it.
  void Finish() {
    if (isTaken.exchange(true)) return isDone.wait(false);
    if (!file.empty()) Read();
    pixels = DrawPixels(width, height, shapes);
    isDone = true;
    isDone.notify_all();
  }

  int width, height;
  std::string file;  // until it is read
  List<Shape> shapes;
  std::vector<Pixel> pixels;
  std::atomic<bool> isTaken = false, isDone = false;
};

namespace {

constexpr int PixelsPerFrame = 250'000;  // 1 MB

struct Queue {
  std::mutex lock;
  std::deque<std::shared_ptr<Drawing>> drawings;
  bool isServed = false;  // by a thread, which ends when nothing is left
};
Queue& TheQueue() {
  static auto& queue = *new Queue;
  return queue;
}

// Asked for and not yet uploaded, in that order.
std::vector<DrawnTexture*>& Waiting() {
  static auto& waiting = *new std::vector<DrawnTexture*>;
  return waiting;
}

void Serve() {
  auto& queue = TheQueue();
  for (;;) {
    std::shared_ptr<Drawing> next;
    {
      std::lock_guard guard(queue.lock);
      queue.isServed = !queue.drawings.empty();
      if (!queue.isServed) return;
      next = std::move(queue.drawings.front());
      queue.drawings.pop_front();
    }
    // One that nobody refers to any more was left before it was seen.
    if (next.use_count() > 1) next->Finish();
  }
}

void DrawAhead(std::shared_ptr<Drawing> drawing) {
  auto& queue = TheQueue();
  std::lock_guard guard(queue.lock);
  queue.drawings.push_back(std::move(drawing));
  if (!std::exchange(queue.isServed, true)) Worker::Begin(&Serve);
}

// By their opacity. Nearly all lie inside or outside a shape, where no division is needed.
Pixel MeanOf(const Pixel& p, const Pixel& q, const Pixel& s, const Pixel& t) {
  constexpr uint32_t Opaque = 4 * 255;
  uint32_t a = p.a + q.a + s.a + t.a;
  if (a == 0) return p;
  if (a == Opaque) {
    auto mean = [](uint32_t sum) { return static_cast<uint8_t>((sum + 2) / 4); };
    return {mean(p.r + q.r + s.r + t.r), mean(p.g + q.g + s.g + t.g), mean(p.b + q.b + s.b + t.b), 255};
  }
  auto mean = [&](uint8_t Pixel::*part) {
    uint32_t sum = p.*part * p.a + q.*part * q.a + s.*part * s.a + t.*part * t.a;
    return static_cast<uint8_t>((sum + a / 2) / a);
  };
  return {mean(&Pixel::r), mean(&Pixel::g), mean(&Pixel::b), static_cast<uint8_t>((a + 2) / 4)};
}

Ref<Texture> Halved(const Texture& whole) {
  int width = (whole.Width() + 1) / 2, height = (whole.Height() + 1) / 2;
  auto half = New<Texture>(width, height);
  auto target = half->pixels.data();
  for (int y = 0; y < height; ++y) {
    auto row = whole.pixels.data() + static_cast<ptrdiff_t>(2 * y) * whole.Width();
    auto next = 2 * y + 1 < whole.Height() ? row + whole.Width() : row;
    for (int x = 0; x < width; ++x) {
      int left = 2 * x, right = std::min(left + 1, whole.Width() - 1);
      *target++ = MeanOf(row[left], row[right], next[left], next[right]);
    }
  }
  return half;
}

}  // namespace

DrawnTexture::DrawnTexture(int width, int height, const std::string& file)
    : Texture(width, height, {}), drawing(std::make_shared<Drawing>()) {
  drawing->width = width, drawing->height = height, drawing->file = file;
  if (!Engine::draws && !Renderer::HasWindow()) {
    drawing->Read();  // its mistakes are told although nobody sees it
    return;
  }
  Waiting().push_back(this);
  DrawAhead(drawing);
}

DrawnTexture::~DrawnTexture() { std::erase(Waiting(), this); }

void DrawnTexture::Finish() {
  if (!drawing) return;
  drawing->Finish();
  pixels = std::move(drawing->pixels);
  drawing = nullptr;
}

SDL_Texture* DrawnTexture::Uploaded() {
  Finish();
  return Texture::Uploaded();
}

Ref<Texture> DrawnTexture::ShownAt(float scale) {
  constexpr int SmallestSide = 8;
  Ref<Texture> shown = this;
  for (size_t i = 0; scale < 0.5f && std::min(shown->Width(), shown->Height()) > SmallestSide; ++i, scale *= 2) {
    if (i == smaller.size()) Finish(), smaller.push_back(Halved(*shown));
    shown = smaller[i];
  }
  return shown;
}

void DrawnTextures::Upload() {
  auto& waiting = Waiting();
  for (int most = PixelsPerFrame; most > 0 && !waiting.empty();) {
    auto& texture = *waiting.front();
    if (texture.drawing && !texture.drawing->isDone) return;
    texture.Finish();
    most = texture.Texture::Upload(most);
    if (most > 0) waiting.erase(waiting.begin());
  }
}

bool DrawnTextures::AreReady() { return !Engine::draws || Waiting().empty(); }

}  // namespace engine
