#include <filesystem>
#include <set>

#include "engine/animation/Skeleton.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Widgets.hpp"
#include "tests/support/Test.hpp"

namespace {

// The drawings that all levels are set from. With PICTURES set they lie there on sheets, each with its name.
struct StockTest : testing::Test {
  static constexpr int Columns = 8, Rows = 12;
  static constexpr float Width = 1080.0f / Columns, Height = 1920.0f / Rows, LabelHeight = 30;

  void SetUp() override { Engine::draws = std::getenv("PICTURES") != nullptr; }
  void TearDown() override { Keep(); }

  // The files of a folder and all below it, in the order of their names, as other files refer to them.
  static std::vector<std::string> Names(const std::string& folder, const std::string& ending) {
    std::set<std::string> names;
    for (auto& entry : std::filesystem::recursive_directory_iterator("assets/" + folder))
      if (entry.path().extension() == ending)
        names.insert(std::filesystem::relative(entry.path(), "assets").replace_extension());
    return {names.begin(), names.end()};
  }
  static std::string LastOf(const std::string& name) { return name.substr(name.rfind('/') + 1); }

  // The next place on the sheets of a folder, for something of this size around its middle.
  Ref<SceneObject> Place(const std::string& folder, const std::string& label, Vector2 size) {
    if (folder != title || count == Columns * Rows) Keep();
    if (folder != title) title = folder, sheets = 0;
    if (count == 0) Begin();
    Vector2 middle{(static_cast<float>(count % Columns) + 0.5f) * Width - 540,
                   960 - (static_cast<float>(count / Columns) + 0.5f) * Height};
    ++count;
    auto text = NewObject(label, canvas);
    text->SetSize({Width, LabelHeight}), text->anchoredPosition = middle - Vector2{0, (Height - LabelHeight) / 2};
    auto name = text->Add<RichText>();
    name->text = label, name->autoSize = true, name->minSize = 8, name->maxSize = 18, name->wraps = false;
    auto thing = NewObject(label, canvas);
    float scale = std::min({1.0f, (Width - 8) / size.x, (Height - LabelHeight - 8) / size.y});
    thing->SetSize(size), thing->anchoredPosition = middle + Vector2{0, LabelHeight / 2};
    thing->localScale = {scale, scale, 1};
    return thing;
  }
  // At two moments of the clip.
  void Show(const std::string& folder, const std::string& label, Ref<SkeletonData> data, const std::string& clip) {
    auto& bounds = data->bounds;
    for (float share : {0.3f, 0.8f}) {
      auto figure = NewObject("figure", Place(folder, label, {bounds.width, bounds.height}));
      figure->anchoredPosition = {-bounds.x - bounds.width / 2, -bounds.y - bounds.height / 2};
      auto skeleton = figure->Add<Skeleton>();
      skeleton->data = data, skeleton->timeScale = 0;
      skeleton->SetAnimation(0, clip, true)->SetFraction(share);
    }
  }

 private:
  void Begin() {
    canvas = NewObject("sheet", nullptr);
    canvas->Add<Canvas>();
    auto paper = NewObject("paper", canvas);
    paper->SetSize({1080, 1920});
    paper->Add<RawImage>()->color = {0.55f, 0.6f, 0.75f, 1};  // dark and white things are seen on it
  }
  void Keep() {
    if (count == 0) return;
    Engine::Step(2);
    SavePicture(title + std::to_string(++sheets));
    Destroy(canvas);
    Engine::Step();
    count = 0;
  }

  Ref<SceneObject> canvas;
  std::string title;
  int count = 0, sheets = 0;
};

TEST_F(StockTest, Pictures) {
  std::set<std::string> known;
  for (auto& name : Names("Shared", ".shapes")) {
    auto label = LastOf(name);
    EXPECT_TRUE(known.insert(label).second) << name << ": another picture has this name";
    if (!Engine::draws) continue;
    auto folder = name.substr(sizeof "Shared", name.rfind('/') - sizeof "Shared");  // such as Animals/Pictures
    std::erase(folder, '/');
    auto sprite = Assets::Load<Sprite>(name);
    Place(folder, label, {sprite->area.width, sprite->area.height})->Add<Image>()->sprite = sprite;
  }
}

bool Blinks(const SkeletonAnimation& clip) {
  return std::any_of(clip.tracks.begin(), clip.tracks.end(), [](auto& track) {
    return track.part == "eyes" &&
           std::any_of(track.keys.begin(), track.keys.end(), [](auto& key) { return key.scale.y < 0.3f; });
  });
}

// Their clips run over and over, so each has to end as it begins; and whoever waits blinks.
TEST_F(StockTest, Puppets) {
  for (std::string folder : {"Shared/People", "Shared/Animals"})
    for (auto& name : Names(folder, ".json")) {
      auto data = Assets::Load<SkeletonData>(name);
      for (auto& clip : data->animations) {
        for (auto& track : clip.tracks) {
          auto &first = track.keys.front(), &last = track.keys.back();
          EXPECT_TRUE((first.at - last.at).Length() < 1 && std::abs(first.angle - last.angle) < 1 &&
                      (first.scale - last.scale).Length() < 0.1f)
              << name << " jumps at the end of " << clip.name << ": " << track.part;
        }
        EXPECT_TRUE(clip.name != "idle" || Blinks(clip)) << name;
        if (Engine::draws && !data->parts.empty())
          Show(LastOf(folder), LastOf(name) + " " + clip.name, data, clip.name);
      }
    }
}

}  // namespace
