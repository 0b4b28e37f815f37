/*
 * Turns shape files into textures, drawn on up to three worker threads and brought to the screen
 * in portions. Ask puts a texture into Waiting and its Drawing into the queue, where Serve picks
 * it up and runs Drawing::Finish. DrawnTextures::Upload takes finished ones over on the frame's
 * budget; a texture needed sooner goes to the front and holds the frame, or is drawn on the spot.
 * Tidy gives back the longest unseen ones once memory runs over a limit, and the next use begins a
 * new Drawing. Waiting and All have no lock, so only one thread may use them.
 */
#include "engine/draw/DrawnTexture.hpp"

#include <algorithm>
#include <atomic>
#include <deque>
#include <mutex>
#include <set>

#include "engine/app/Engine.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/draw/Renderer.hpp"
#include "engine/draw/Shapes.hpp"
#include "engine/time/Tasks.hpp"
#include "engine/time/Time.hpp"

namespace engine {

namespace {

constexpr int SmallestSide = 8;  // of a smaller copy's original

// By their opacity. Nearly all lie inside or outside a shape, where no division is needed.
Pixel MeanOf(const Pixel& p, const Pixel& q, const Pixel& s, const Pixel& t) {
  constexpr uint32_t Opaque = 4 * 255;
  uint32_t a = p.a + q.a + s.a + t.a;
  if (a == 0) return p;
  if (a == Opaque) {
    auto mean = [](uint32_t sum) { return static_cast<uint8_t>((sum + 2) / 4); };
    return {mean(p.r + q.r + s.r + t.r), mean(p.g + q.g + s.g + t.g), mean(p.b + q.b + s.b + t.b), 255};
  }
  // Weighted by alpha, so that the colour of clear pixels doesn't bleed in: red 200 at alpha 255
  // beside three clear ones stays 200, and the alpha becomes (255 + 2) / 4 = 64.
  auto mean = [&](uint8_t Pixel::*part) {
    uint32_t sum = p.*part * p.a + q.*part * q.a + s.*part * s.a + t.*part * t.a;
    return static_cast<uint8_t>((sum + a / 2) / a);
  };
  return {mean(&Pixel::r), mean(&Pixel::g), mean(&Pixel::b), static_cast<uint8_t>((a + 2) / 4)};
}

// Pixels with their size.
struct Layer {
  bool HasHalf() const { return std::min(width, height) > SmallestSide; }
  Layer Half() const {
    Layer half{(width + 1) / 2, (height + 1) / 2, {}};
    half.pixels.resize(static_cast<size_t>(half.width) * static_cast<size_t>(half.height));
    auto target = half.pixels.data();
    for (int y = 0; y < half.height; ++y) {
      auto row = pixels.data() + static_cast<ptrdiff_t>(2 * y) * width;
      auto next = 2 * y + 1 < height ? row + width : row;
      for (int x = 0; x < half.width; ++x) {
        // The last column and row count twice if a side is odd: of 5 columns, the third target
        // pixel takes column 4 and column 4 again.
        int left = 2 * x, right = std::min(left + 1, width - 1);
        *target++ = MeanOf(row[left], row[right], next[left], next[right]);
      }
    }
    return half;
  }

  int width, height;
  std::vector<Pixel> pixels;
};

// The pixels go once the screen has them.
class SmallCopy : public Texture {
 public:
  explicit SmallCopy(Layer layer) : Texture(layer.width, layer.height, std::move(layer.pixels)) { keepsPixels = false; }
};

}  // namespace

// Can be held by its texture and by the queue or a working thread at once. The thread that sets
// isTaken fills it; the results are to be read only after isDone.
struct Drawing {
  Drawing(int width, int height, const std::string& file) : file(file), layers{{width, height, {}}} {}
  void Read() {
    Guarded(file, [&] { shapes = std::move(Assets::ReadRecord<Picture>(file)->shapes); });
    // Empty means read, so Finish doesn't read it a second time.
    file.clear();
  }
  // Whoever asks first draws it.
  void Finish() {
    // Only one caller gets false here. Others sleep until isDone, so that the results are there
    // when they return.
    if (isTaken.exchange(true)) return isDone.wait(false);
    if (!file.empty()) Read();
    layers[0].pixels = DrawPixels(layers[0].width, layers[0].height, shapes);
    while (layers.back().HasHalf()) layers.push_back(layers.back().Half());
    auto& pixels = layers[0].pixels;
    isOpaque = std::all_of(pixels.begin(), pixels.end(), [](Pixel pixel) { return pixel.a == 255; });
    // The first smaller copy, or the whole picture if it has none; OpacityAt chooses by the same
    // rule.
    auto& half = layers[layers.size() > 1];
    opacity.resize(half.pixels.size());
    std::transform(half.pixels.begin(), half.pixels.end(), opacity.begin(), [](Pixel pixel) { return pixel.a; });
    isDone = true;
    isDone.notify_all();
  }

  std::string file;  // until it is read
  List<Shape> shapes;
  std::vector<Layer> layers;  // from the whole picture down to the smallest copy
  std::vector<uint8_t> opacity;
  bool isOpaque = false;
  std::atomic<bool> isTaken = false, isDone = false;
};

namespace {

constexpr int PixelsPerFrame = 250'000, PixelsPerHeldFrame = 1'000'000;  // 1 and 4 MB
constexpr int MostInPassing = 160'000;
int pixelsInPassing = 0;                          // that this frame may still draw by itself
constexpr int64_t MostBytes = 70'000'000;         // of all textures: more only while all of it is seen
constexpr int64_t Unseen = 60, NeverSeen = 1200;  // frames

struct Queue {
  std::mutex lock;
  std::deque<std::shared_ptr<Drawing>> drawings;
  int servants = 0;  // threads, which end when nothing is left
};
// Never destroyed, so a thread that still runs while the program ends can lock it.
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
      // Counted down under the same lock that saw the queue empty, so DrawAhead can't rely on a
      // thread that is about to end.
      if (queue.drawings.empty()) return (void)--queue.servants;
      next = std::move(queue.drawings.front());
      queue.drawings.pop_front();
    }
    // One that nobody refers to any more was left before it was seen.
    if (next.use_count() > 1) next->Finish();
  }
}

void DrawAhead(std::shared_ptr<Drawing> drawing, bool isUrgent) {
  constexpr int MostServants = 3;
  auto& queue = TheQueue();
  std::lock_guard guard(queue.lock);
  if (isUrgent) std::erase(queue.drawings, drawing);
  queue.drawings.insert(isUrgent ? queue.drawings.begin() : queue.drawings.end(), std::move(drawing));
  // As many threads as queued drawings are enough: with one thread at work and one drawing queued,
  // none is added.
  if (queue.servants >= MostServants || queue.servants >= static_cast<int>(queue.drawings.size())) return;
  ++queue.servants;
  Worker::Begin(&Serve);
}

std::set<DrawnTexture*>& All() {
  static auto& all = *new std::set<DrawnTexture*>;
  return all;
}

}  // namespace

DrawnTexture::DrawnTexture(int width, int height, const std::string& file) : Texture(width, height, {}), file(file) {
  All().insert(this);
  keepsPixels = false;
  if (Engine::draws || Renderer::HasWindow()) {
    if (!Assets::isReadingSettings) Ask();
    return;
  }
  Begin();
  drawing->Read();  // its mistakes are told although nobody sees it
}

DrawnTexture::~DrawnTexture() {
  All().erase(this);
  std::erase(Waiting(), this);
}

void DrawnTexture::Begin() {
  if (!drawing) drawing = std::make_shared<Drawing>(width, height, file);
}

// Waits if another thread is at the drawing, and draws here if none has begun. Afterwards the
// texture has no Drawing any more.
void DrawnTexture::Take() {
  Begin();
  drawing->Finish();
  auto& layers = drawing->layers;
  pixels = std::move(layers[0].pixels);
  isOpaque = drawing->isOpaque;
  opacity = std::move(drawing->opacity);
  // Copies that are still there stay, as they may be uploaded already; only those given back are
  // replaced.
  smaller.resize(layers.size() - 1);
  for (size_t i = 0; i < smaller.size(); ++i)
    if (!smaller[i].texture) smaller[i] = {New<SmallCopy>(std::move(layers[i + 1])), engine::Time::frame};
  drawing = nullptr;
}

bool DrawnTexture::IsThere() const {
  return drawing || uploaded || !pixels.empty() ||
         std::any_of(smaller.begin(), smaller.end(), [](auto& half) { return half.texture; });
}

void DrawnTexture::Finish() {
  keepsPixels = true;
  if (pixels.empty()) Take();
}

void DrawnTexture::Ask() {
  if (IsThere() || (!Engine::draws && !Renderer::HasWindow())) return;
  shownAt = engine::Time::frame;
  Begin();
  Waiting().push_back(this);
  DrawAhead(drawing, false);
}

// Besides answering, it puts the texture first in Waiting and asks for its drawing urgently. After
// 20 held frames it says false, and the caller draws at once.
bool DrawnTexture::IsLate() {
  constexpr int MostHeldFrames = 20;
  if (!DrawnTextures::mayHoldFrames || DrawnTextures::heldFrames >= MostHeldFrames) return false;
  // A few small ones take less time than the next frame.
  int area = width * height;
  // With 160,000 pixels to spare, a picture of 300 x 300 leaves 70,000, and a second one holds the
  // frame. Once it is held, small ones wait too.
  if (!DrawnTextures::isFrameHeld && area <= pixelsInPassing) return pixelsInPassing -= area, false;
  DrawnTextures::isFrameHeld = true;
  auto& waiting = Waiting();
  std::erase(waiting, this);
  waiting.insert(waiting.begin(), this);
  if (pixels.empty()) Begin();
  if (drawing && !drawing->isTaken) DrawAhead(drawing, true);
  return true;
}

float DrawnTexture::OpacityAt(int x, int y) {
  if (opacity.empty()) Take();
  bool isHalved = !smaller.empty();
  // Rows of a halved picture are (width + 1) / 2 long: with width 25, the place 7, 4 is 3 + 2 * 13
  // = 29.
  auto place = isHalved ? x / 2 + y / 2 * ((width + 1) / 2) : x + y * width;
  return static_cast<float>(opacity[static_cast<size_t>(place)]) / 255;
}

SDL_Texture* DrawnTexture::Uploaded() {
  shownAt = engine::Time::frame;
  if (IsUploaded()) return uploaded;
  if (IsLate()) return nullptr;
  if (pixels.empty()) Take();
  return Texture::Uploaded();
}

Ref<Texture> DrawnTexture::ShownAt(float scale) {
  size_t halvings = 0;
  // Rounds like Layer::Half and stops at the same side, so the count never exceeds the copies that
  // Take makes. With a shorter side of 40, scale 0.2 becomes 0.4, then 0.8: two halvings.
  for (int side = std::min(width, height); scale < 0.5f && side > SmallestSide; side = (side + 1) / 2, scale *= 2)
    ++halvings;
  if (halvings == 0) return this;
  if (smaller.size() < halvings || !smaller[halvings - 1].texture) {
    Begin();  // also if only the whole picture is there
    if (IsLate()) return nullptr;
    Take();
  }
  auto& half = smaller[halvings - 1];
  half.shownAt = engine::Time::frame;
  return half.texture;
}

void DrawnTextures::Upload() {
  auto& waiting = Waiting();
  pixelsInPassing = MostInPassing;
  // What a held frame doesn't draw leaves time for more.
  heldFrames = std::exchange(isFrameHeld, false) ? heldFrames + 1 : 0;
  for (int most = heldFrames > 0 ? PixelsPerHeldFrame : PixelsPerFrame; most > 0 && !waiting.empty();) {
    auto& texture = *waiting.front();
    // Later ones wait behind it even if they are done, because IsLate puts the urgent ones in
    // front.
    if (texture.drawing && !texture.drawing->isDone) return;
    if (texture.drawing) texture.Take();
    // Gives what is left of the budget. If nothing is, the texture stays in front for the next
    // frame.
    if (!texture.IsUploaded() && !texture.pixels.empty()) most = texture.Texture::Upload(most);
    if (most > 0) waiting.erase(waiting.begin());
  }
}

void DrawnTextures::Tidy() {
  // The longest unseen go first: a picture as a whole, or one of its smaller copies.
  struct Row {
    int64_t shownAt;
    DrawnTexture* texture;
    DrawnTexture::Half* half;
  };
  std::vector<Row> rows;
  auto add = [&](int64_t shownAt, DrawnTexture* texture, DrawnTexture::Half* half) {
    if (engine::Time::frame - shownAt > Unseen) rows.push_back({shownAt, texture, half});
  };
  auto& waiting = Waiting();
  for (auto texture : All()) {
    if (std::find(waiting.begin(), waiting.end(), texture) != waiting.end()) continue;
    if (texture->uploaded) add(texture->shownAt, texture, nullptr);
    else if (!texture->keepsPixels) std::vector<Pixel>().swap(texture->pixels);  // only smaller copies are seen
    for (auto& half : texture->smaller)
      if (half.texture) add(half.shownAt, texture, &half);
  }
  std::sort(rows.begin(), rows.end(), [](auto& one, auto& other) { return one.shownAt < other.shownAt; });
  for (auto& [shownAt, texture, half] : rows) {
    // A copy that still has its pixels was never uploaded; after 1200 frames it goes even if
    // memory is below the limit.
    bool isInVain = half && !half->texture->pixels.empty() && engine::Time::frame - shownAt > NeverSeen;
    // Asked again for each row, so that giving back ends once the limit holds.
    if (!isInVain && Renderer::textureBytes <= MostBytes) continue;
    if (half) half->texture = nullptr;
    else texture->GiveBack();
    if (!texture->IsThere()) texture->opacity = {};
  }
}

bool DrawnTextures::AreReady() { return !Engine::draws || Waiting().empty(); }

}  // namespace engine
