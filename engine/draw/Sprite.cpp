/*
 * Loads sprites from picture files and works out which part of a texture they show. A .shapes file
 * gives a texture that gets the file to draw from, other files are decoded here, and a texture
 * asked for by path is taken from the sprite of that path. Drawing code then asks for TexturePart
 * or Slices, hit tests for OpacityAt.
 */
#include "engine/draw/Sprite.hpp"

#include <algorithm>

#include "engine/assets/Assets.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Json.hpp"
#include "engine/draw/DrawnTexture.hpp"
#include "engine/draw/Shapes.hpp"

namespace engine {
namespace {

constexpr float LargestSide = 4096;

Ref<Sprite> WholeOf(Ref<Texture> texture, Vector2 pivot) {
  return Sprite::Create(texture, {0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())},
                        pivot);
}

// All but the row of shapes, which is nearly everything: whoever draws them reads it.
std::string WithoutShapes(const std::string& text) {
  // Counts brackets from the first one after the key to its partner and keeps just that pair:
  // "shapes":[{"a":[1]}] becomes "shapes":[]. Without the key the search starts at the end of the
  // text, finds nothing, and the text comes back whole.
  auto from = text.find('[', std::min(text.find("\"shapes\""), text.size())), to = from;
  for (int depth = 0; to < text.size(); ++to) {
    depth += (text[to] == '[') - (text[to] == ']');
    if (depth == 0) return text.substr(0, from + 1) + text.substr(to);
  }
  return text;
}

Ref<Thing> ReadSprite(const std::string& file, const std::string& path) {
  Ref<Sprite> sprite;
  if (file.ends_with(".shapes")) {
    auto picture = New<Picture>();
    JsonReader().ReadMembers(ParseJson(WithoutShapes(Files::Read(file))), *Table::Of(typeid(Picture)), picture.Get());
    auto size = picture->size;
    // Checked before the texture is made, as the size comes straight from the file.
    if (size.x < 1 || size.y < 1 || size.x > LargestSide || size.y > LargestSide)
      throw BadFormat("the picture's size is out of range");
    sprite = WholeOf(New<DrawnTexture>(static_cast<int>(size.x), static_cast<int>(size.y), file), picture->pivot);
    sprite->border = picture->border;
    sprite->pixelsPerUnit = picture->pixelsPerUnit;
  } else {
    auto texture = Texture::Decode(Files::Read(file));
    if (!texture) throw BadFormat("\"" + file + "\" is no picture");
    sprite = WholeOf(texture, {0.5f, 0.5f});
  }
  // Without a slash rfind gives npos, and npos + 1 is 0, so the whole path becomes the name.
  sprite->name = path.substr(path.rfind('/') + 1);
  sprite->texture->name = sprite->name;
  return sprite;
}

const bool spritesListed = Assets::AddKind<Sprite>({".shapes", ".png", ".jpg"}, &ReadSprite);
const bool areLetGo = Assets::LetGo<Sprite>() && Assets::LetGo<Texture>();
const bool texturesListed =
    Assets::AddKind<Texture>({".shapes", ".png", ".jpg"}, [](const std::string&, const std::string& path) {
      // Going through the sprite makes both kinds share one texture rather than decode the file a
      // second time.
      auto sprite = Assets::Load<Sprite>(path);
      return sprite ? Ref<Thing>(sprite->texture) : nullptr;
    });

}  // namespace

Ref<Sprite> Sprite::Create(Ref<Texture> texture, Rect area, Vector2 pivot) {
  auto sprite = New<Sprite>();
  sprite->texture = texture, sprite->area = area, sprite->pivot = pivot;
  return sprite;
}

void Sprite::OnWanted() {
  if (texture) texture->Ask();
}

Rect Sprite::TexturePart() const {
  // An empty part for a texture without size, which would otherwise divide by 0.
  if (!texture || texture->Width() == 0 || texture->Height() == 0) return {};
  float width = static_cast<float>(texture->Width()), height = static_cast<float>(texture->Height());
  return {area.x / width, area.y / height, area.width / width, area.height / height};
}

std::array<Sprite::Slice, 9> Sprite::Slices(Vector2 size, float unitsPerPixel) const {
  Rect uv = TexturePart();
  // Borders keep their thickness and the middle takes the rest. With a left border of 10 pixels,
  // an area 40 wide and 0.5 units per pixel, the left column is 5 units wide and shows the first
  // 10 / 40 = 0.25 of the area. A size smaller than both borders gives the middle a negative width
  // or height, so whoever draws must skip such parts.
  float columns[] = {0, border.x * unitsPerPixel, size.x - border.z * unitsPerPixel, size.x};
  float rows[] = {0, border.y * unitsPerPixel, size.y - border.w * unitsPerPixel, size.y};
  float across[] = {0, border.x / area.width, 1 - border.z / area.width, 1};
  float up[] = {0, border.y / area.height, 1 - border.w / area.height, 1};
  std::array<Slice, 9> slices;
  for (size_t y = 0; y < 3; ++y)
    for (size_t x = 0; x < 3; ++x)
      slices[y * 3 + x] = {{columns[x], rows[y], columns[x + 1] - columns[x], rows[y + 1] - rows[y]},
                           {uv.x + uv.width * across[x], uv.y + uv.height * up[y],
                            uv.width * (across[x + 1] - across[x]), uv.height * (up[y + 1] - up[y])}};
  return slices;
}

float Sprite::OpacityAt(Vector2 place) const {
  if (!texture || texture->Width() == 0 || texture->Height() == 0) return 1;
  // Place 1 lies one pixel past the end: in a texture 64 wide that is 64, which becomes 63.
  int x = std::clamp(static_cast<int>(area.x + place.x * area.width), 0, texture->Width() - 1);
  int y = std::clamp(static_cast<int>(area.y + place.y * area.height), 0, texture->Height() - 1);
  return texture->OpacityAt(x, y);
}

}  // namespace engine
