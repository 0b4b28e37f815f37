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
  sprite->name = path.substr(path.rfind('/') + 1);
  sprite->texture->name = sprite->name;
  return sprite;
}

const bool spritesListed = Assets::AddKind<Sprite>({".shapes", ".png", ".jpg"}, &ReadSprite);
const bool areLetGo = Assets::LetGo<Sprite>() && Assets::LetGo<Texture>();
const bool texturesListed =
    Assets::AddKind<Texture>({".shapes", ".png", ".jpg"}, [](const std::string&, const std::string& path) {
      auto sprite = Assets::Load<Sprite>(path);
      return sprite ? Ref<Thing>(sprite->texture) : nullptr;
    });

}  // namespace

Ref<Sprite> Sprite::Create(Ref<Texture> texture, Rect area, Vector2 pivot) {
  auto sprite = New<Sprite>();
  sprite->texture = texture, sprite->area = area, sprite->pivot = pivot;
  return sprite;
}

Rect Sprite::TexturePart() const {
  if (!texture || texture->Width() == 0 || texture->Height() == 0) return {};
  float width = static_cast<float>(texture->Width()), height = static_cast<float>(texture->Height());
  return {area.x / width, area.y / height, area.width / width, area.height / height};
}

float Sprite::OpacityAt(Vector2 place) const {
  if (texture) texture->Finish();
  if (!texture || texture->pixels.empty()) return 1;
  int x = std::clamp(static_cast<int>(area.x + place.x * area.width), 0, texture->Width() - 1);
  int y = std::clamp(static_cast<int>(area.y + place.y * area.height), 0, texture->Height() - 1);
  return static_cast<float>(texture->pixels[static_cast<size_t>(x + y * texture->Width())].a) / 255;
}

}  // namespace engine
