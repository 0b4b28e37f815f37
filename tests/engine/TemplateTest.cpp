/*
 * Loads templates and configurations from JSON and checks both what works and what is reported
 * when a file is wrong. The classes at the top exist to be filled: the macros below them list the
 * members a file may set, and members left out of a list show what copying does not carry over.
 * The fixture adds two roots, the assets of the tests and a temporary folder, into which Give
 * writes files for a single test. ExpectLog announces a message before the load that causes it,
 * and then the test checks what could still be read.
 */
#include "engine/core/Copies.hpp"
#include "engine/core/Needed.hpp"
#include "engine/data/Files.hpp"
#include "engine/draw/Sprite.hpp"
#include "engine/sound/SoundSource.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/support/Test.hpp"

namespace {

enum class Matter { Stone = 1, Wood = 4 };

// Written out inside a part, not a file of its own.
struct Plan : Shared {
  Ref<SceneObject> goal;
  // Not among the listed fields, so a copy begins with 0 again.
  int begun = 0;
  COMPONENT(Plan, Shared)
};
FIELDS(Plan, goal)

struct Bolt {
  int size = 1, turns = 0;
};
RECORD(Bolt, size)

struct Heavy {
  virtual ~Heavy() = default;
  virtual int Weight() const = 0;
};

class Part : public Component, public Heavy {
 public:
  void OnValidate() override { ++validated; }
  void Load(int amount) { weight += amount; }
  void Rest() { weight += 100; }
  int Weight() const override { return weight; }

  int weight = 1, validated = 0;
  Color color;
  Matter kind = Matter::Stone;
  Ref<Part> next;
  List<Ref<Part>> row;
  Event<int> moved;
  Event<> tapped;
  Ref<Plan> plan;
  List<Bolt> bolts;
  Ref<SceneObject> spare;
  // Heavy is the second base of Part and no component itself, so what a file names here must be
  // converted to that base for the virtual call to work.
  Ref<Heavy> load;

  COMPONENT(Part, Component)
};
ENUMERATION(Matter, Stone, Wood)
FIELDS(Part, weight, validated, color, kind, next, row, moved, tapped, plan, bolts, spare, load, Load, Rest)

class Lantern : public Component {
  Ref<SceneObject> flame;
  List<Ref<SceneObject>> moths;
  COMPONENT(Lantern, Component)
};
// Needed marks fields that must be set: LoadTemplate reports an empty one together with its
// object.
FIELDS(Lantern, (flame, Needed()), (moths, Needed()))

// Another of its name, listed while the game runs.
namespace other {
struct Lantern {
  int oil = 0;
};
}  // namespace other

class SomeConfig : public Shared {
 public:
  // Doubling makes a second validation visible, as the number would double again.
  void OnValidate() override { speed *= 2; }
  float speed = 1, untouched = 4;
  OrderedMap<std::string, int> names;
  Ref<SomeConfig> other;
  COMPONENT(SomeConfig, Shared)
};
FIELDS(SomeConfig, speed, untouched, names, other)

class FastConfig : public SomeConfig {
 public:
  int gears = 1;
  COMPONENT(FastConfig, SomeConfig)
};
FIELDS(FastConfig, gears)

struct TemplateTest : testing::Test {
  void SetUp() override { Assets::AddRoot("tests/assets"), Assets::AddRoot(TemporaryFolder()); }
  // A file for this test alone.
  void Give(const std::string& path, const std::string& text) {
    Files::Write(TemporaryFolder() + "/" + path + ".json", text);
  }
};

TEST_F(TemplateTest, MistakesAreNamedAndTheRestWorks) {
  // A piece of the message is enough, as in "only weight, ", which breaks off inside the list of
  // fields.
  for (auto text :
       {"Bridge.json: Part has no field \"ghost\", only weight, ", "there is no class \"NoSuchClass\" @ Bridge",
        "there is no id \"p9\" @ First", "\"Bridge\" has no operation \"Fly\" @ First",
        "Part.weight: \"heavy\" is no int @ Bad", "there is no id \"nobody\" @ Bad",
        "Part.kind: \"Iron\" is no Matter, only Stone, Wood @ Bad", "\"id\" is a text, not 5",
        "Part is written as { its fields }, not as 7 @ Odd", "Part.enabled: \"no\" is no bool",
        "\"active\": \"never\" is no bool @ Odd", "\"SetActive\" takes a bool, which the event does not give @ First",
        "\"Rest\" takes no value, but \"arg\" is 5 @ First", "\"after\" is none of to, call, arg @ First",
        "there is no template \"Templates/Missing\""})
    ExpectLog(text);
  auto source = Assets::Load<SceneObject>("Templates/Bridge");
  ASSERT_TRUE(source);
  EXPECT_EQ(source, Assets::Load<SceneObject>("Templates/Bridge"));
  EXPECT_EQ(source->Get<Part>()->validated, 1);

  auto bridge = Copy(source, nullptr);
  bridge->SetActive(true);
  auto top = bridge->Get<Part>(), first = bridge->Child("First")->Get<Part>(),
       second = bridge->Child("Second")->Get<Part>();
  auto slot = bridge->Child("Second/Slot")->Get<Part>();
  EXPECT_EQ(top->row, (List<Ref<Part>>{second, first, slot}));
  EXPECT_EQ(top->color, (Color{1, 0, 0, 1}));
  EXPECT_EQ(top->kind, Matter::Wood);
  EXPECT_EQ(second->weight, 7);
  EXPECT_EQ(second->next, slot);
  EXPECT_EQ(slot->weight, 9);
  EXPECT_EQ(slot->next, first);
  EXPECT_EQ(slot->object->anchoredPosition, (Vector2{1, 2}));
  EXPECT_EQ(second->object->anchoredPosition, (Vector2{5, 6}));
  EXPECT_EQ(static_cast<Part*>(bridge->Child("Odd")->Components().back())->weight, 3);

  first->moved.Raise(20);
  // The start weight 1, a Load with a written 3, a Load with the raised 20, and Rest with 100. The
  // mistaken calls add nothing.
  EXPECT_EQ(top->weight, 1 + 3 + 20 + 100);
  EXPECT_FALSE(second->object->IsActive());
  EXPECT_EQ(source->Get<Part>()->weight, 1);
}

TEST_F(TemplateTest, MissingAndBrokenFilesGiveNone) {
  ExpectLog("Templates/Broken.json");
  EXPECT_FALSE(Assets::Load<SceneObject>("Templates/Broken"));
  EXPECT_FALSE(Assets::Load<SceneObject>("Templates/Nothing"));
  EXPECT_FALSE(Assets::Load<SceneObject>("../tests/assets/Templates/Plank"));
}

TEST_F(TemplateTest, AMistakeCostsOnlyItsOwnPlace) {
  for (auto text :
       {"\"x\" is no int @ Top", "\"Load\" takes a int, which the event does not give @ Top",
        "\"SomeConfig\" is no component", "\"tag\": 5 is no text", "\"root:two\" has no Part",
        "small letter, not \"Big\"", "several objects are called \"twin\"", "two objects have the id \"root\""})
    ExpectLog(text);
  // Each mistake is dropped alone: of the three calls only the last can be made, so the weight
  // becomes 1 + 2 = 3. Names give ids with a small first letter, which makes "twin" ambiguous, and
  // the child "root" collides with the id of the top object.
  Give("Top", R"({"name": "Top", "tag": 5,
       "SomeConfig": {},
       "Part": {"next": "root:two", "row": ["twin"],
        "tapped": [
         {"to": "root", "call": "Load", "arg": "x"},
         {"to": "root", "call": "Load"},
         {"to": "root", "call": "Load", "arg": 2}]},
       "children": [
        {"id": "Big"}, {"id": "root"}, {"name": "Twin"}, {"name": "Twin"}]})");
  auto part = Assets::Load<Part>("Top");
  part->tapped.Raise();
  EXPECT_EQ(part->weight, 3);

  for (auto text : {"SomeConfig.json: speed: \"fast\" is no float", "there is no SomeConfig \"Config/Nothing\""})
    ExpectLog(text);
  // The wrong speed and the missing reference cost only themselves; the 6 after them is still
  // read.
  Give("Config/SomeConfig", R"({ "speed": "fast", "other": "Config/Nothing", "untouched": 6 })");
  EXPECT_EQ(Assets::Load<SomeConfig>("Config/SomeConfig")->untouched, 6);
}

// A slipped exponent must neither hang the game nor fill its memory.
TEST_F(TemplateTest, AbsurdNumbersDoNoHarm) {
  // A width of 1e30 would hold more columns than an int can count, and a frame of 1/60 second
  // holds over 160 million rounds of a loop of 1e-10 seconds, too many to run one by one.
  Give("Top", R"({"children": [
        {"name": "Grid", "Size": [1e30, 100],
         "LayoutGroup": {"kind": "Grid"},
         "children": [
          {"name": "A"},
          {"name": "B"}]},
        {"Animator": {"states": {"states": [{"name": "spin", "length": 1e-10, "loop": true}]}}},
        {"Size": [1e9, 1e9], "WorldPicture": {"camera": "eye"}},
        {"id": "eye", "Camera": {}}]})");
  auto canvas = NewObject("Canvas", nullptr);
  canvas->Add<Canvas>();
  auto top = Copy(Assets::Load<SceneObject>("Top"), canvas);
  Engine::Step(2);
  // Both fit into one line of so wide a grid, so they share their height.
  EXPECT_EQ(top->Child("Grid/A")->LocalPosition().y, top->Child("Grid/B")->LocalPosition().y);
  // 1e38 still fits into a float, but its square does not, so a length computed from it in floats
  // overflows.
  Files::Write(TemporaryFolder() + "/Far.shapes",
               R"({ "size": [260, 260], "shapes": [ { "kind": "Line", "smooth": true, "line": 12,
                    "points": [[-70, -70], [-30, -50], [30, -80], [70, 1e38]] } ] })");
  EXPECT_TRUE(Assets::Load<Sprite>("Far"));
}

TEST_F(TemplateTest, FilesMayReferToEachOtherButNotNestThemselves) {
  // A and B name each other, so a file must be known before its references are followed, or the
  // loading would never end.
  Give("Pair/A", R"({"Part": {"spare": "Pair/B", "load": "Pair/B"}})");
  Give("Pair/B", R"({"Part": {"weight": 4, "spare": "Pair/A"}})");
  auto part = Assets::Load<Part>("Pair/A");
  EXPECT_EQ(part->spare->Get<Part>()->spare, part->object);
  EXPECT_EQ(part->load->Weight(), 4);
  Give("Config/Loop", R"({ "other": "Config/Loop" })");
  auto config = Assets::Load<SomeConfig>("Config/Loop");
  EXPECT_EQ(config->other, config);

  // Each level of nesting would multiply the objects.
  ExpectLog("\"Nest/Nest\" nests itself");
  // Four copies of itself per level would make over a million objects on the tenth level alone
  // (4^10).
  std::string child = R"({ "template": "Nest/Nest" })";
  Give("Nest/Nest", "{ \"children\": [" + child + "," + child + "," + child + "," + child + "] }");
  EXPECT_EQ(Assets::Load<SceneObject>("Nest/Nest")->ChildCount(), 0);
}

TEST_F(TemplateTest, ARowIsWrittenOnce) {
  // Star2 with a count of 3 becomes Star2, Star3 and Star4 at x = 10, 30 and 50. The new names
  // work as ids, so "star3" is found. The impossible count of Sand makes no object at all, which
  // leaves three children.
  Give("Row", R"({"name": "Row", "Part": {"next": "star3"},
       "children": [
        {"name": "Star2", "anchoredPosition": [10, 5], "row": {"count": 3, "step": [20, 0]}, "Part": {}},
        {"name": "Sand", "row": {"count": 1000000000}}]})");
  ExpectLog("a row has 1 to 100 objects, not 1000000000 @ Row");
  auto row = Assets::Load<Part>("Row");
  ASSERT_EQ(row->object->ChildCount(), 3);
  EXPECT_EQ(row->next->object, row->object->Child("Star3"));
  EXPECT_EQ(row->object->Child("Star4")->anchoredPosition, (Vector2{50, 5}));
}

TEST_F(TemplateTest, CopiesHaveTheirOwnParts) {
  Give("Top", R"({"Part": {"plan": {"goal": "end"}, "bolts": [{"size": 3}]}, "children": [{"name": "End"}]})");
  auto source = Assets::Load<Part>("Top");
  auto first = Copy(source, nullptr);
  EXPECT_EQ(first->plan->goal, first->object->Child("End"));
  // Neither begun nor turns is a listed field, so the copy made from first starts them afresh,
  // while the size of 3 is carried over.
  first->plan->begun = 1, first->bolts[0].turns = 9;
  auto second = Copy(first, nullptr);
  EXPECT_EQ(second->plan->goal, second->object->Child("End"));
  EXPECT_EQ(second->plan->begun, 0);
  EXPECT_EQ(second->bolts[0].size, 3);
  EXPECT_EQ(second->bolts[0].turns, 0);
  CopySettings(*first, *second);
  EXPECT_NE(second->plan, first->plan);
}

TEST_F(TemplateTest, ASoundWrittenInPlaceIsHeard) {
  Give("Top", R"({"SoundSource": {"clip": {"notes": [{"length": 1}]}}})");
  auto source = Assets::Load<SoundSource>("Top");
  // The file gives the clip no length: the 1 is worked out from its only note, and the copy has it
  // too.
  EXPECT_EQ(source->clip->length, 1);
  EXPECT_EQ(Copy(source, nullptr)->clip->length, 1);
}

TEST_F(TemplateTest, OverridesReachWhatAnObjectIsWrittenWith) {
  // The id "slot" serves the other overrides although "slot.name" renames the object, which is
  // then found as Gap. Two overrides are reported and skipped: a layer that is no text, and
  // template, which is no field.
  Give("Outer", R"({ "children": [ { "template": "Templates/Plank", "set": {
      "slot.layer": 5, "slot.active": false, "slot.name": "Gap", "slot.tag": "hole", "Part.enabled": false,
      "slot.template": "Templates/Plank" } } ] })");
  ExpectLog("\"slot.layer\": 5 is no text");
  ExpectLog("SceneObject has no field \"template\"");
  auto plank = Assets::Load<SceneObject>("Outer")->Child("Plank");
  EXPECT_FALSE(plank->Get<Part>()->IsEnabled());
  auto slot = plank->Child("Gap");
  ASSERT_TRUE(slot);
  EXPECT_FALSE(slot->IsActive());
  EXPECT_EQ(slot->tag, "hole");
}

TEST_F(TemplateTest, ConfigurationsAreSharedRecords) {
  ExpectLog("SomeConfig has no field \"extra\"");
  auto config = Assets::Load<SomeConfig>("Config/SomeConfig");
  EXPECT_EQ(config->speed, 5);
  EXPECT_EQ(config->untouched, 4);
  EXPECT_EQ(config->names["b"], 2);
  config->speed = 8;
  // The same record comes back with its 8 and is not validated again, which would give 16.
  EXPECT_EQ(Assets::Load<SomeConfig>("Config/SomeConfig")->speed, 8);

  // "$type" picks a class derived from the one asked for. Plan is not derived from SomeConfig, so
  // its file gives none below.
  Give("Fast", R"({ "$type": "FastConfig", "gears": 5 })");
  EXPECT_EQ(Assets::Load<SomeConfig>("Fast").As<FastConfig>()->gears, 5);
  Give("Plan", R"({ "$type": "Plan" })");
  EXPECT_FALSE(Assets::Load<SomeConfig>("Plan"));
}

TEST_F(TemplateTest, AddressesAnswerOnALaterFrame) {
  bool answered = false;
  // Even a failure is answered on a later frame, not from within the call; made is then empty.
  Assets::Make("nowhere", nullptr, [&](Ref<SceneObject> made) { answered = !made; });
  EXPECT_FALSE(answered);
  Engine::Run(0.1f);
  EXPECT_TRUE(answered);
  answered = false;
  // Longer than a path may be on Linux (4096 bytes), so looking it up can fail in itself; the
  // answer is still an empty list.
  Assets::Locate(std::string(5000, 'x'), [&](List<std::string> found) { answered = found.empty(); });
  Engine::Run(0.1f);
  EXPECT_TRUE(answered);
}

TEST_F(TemplateTest, WhatLoadsWellAndCannotWorkIsNamed) {
  Give("Porch", R"({"name": "Porch",
       "children": [
        {"name": "Dark", "Lantern": {}},
        {"name": "Lit", "Lantern": {"flame": "lit", "moths": ["lit"]}},
        {"name": "Flat", "Image": {}},
        {"name": "Rolled", "Size": [90, 0], "Image": {}},
        {"name": "Wide", "fills": true, "PlainText": {}, "Drag": {}},
        {"name": "Stone", "SpriteRenderer": {}, "Drag": {}},
        {"name": "Boy", "Size": [90, 90], "Skeleton": {"data": "Figures/Boy", "playOnActivation": "idel"},
         "Button": {"click": [{"to": "boy", "call": "Play", "arg": "wave"},
                              {"to": "boy", "call": "Play", "arg": "wvae"}]}}]})");
  const List<std::string> mistakes{
      "needs its \"flame\", and nobody has set it @ Dark", "needs its \"moths\", and nobody has set it @ Dark",
      "Image is not seen without a \"Size\" @ Flat",       "Drag is found by no finger",
      "Skeleton has no clip \"idel\", only idle, wave",    "Skeleton has no clip \"wvae\""};
  for (auto& mistake : mistakes) ExpectLog(mistake);
  Assets::LoadTemplate("Porch");
  // No more messages than expected: Lit, whose fields are set, and Rolled, which has at least a
  // width, raise none.
  EXPECT_EQ(Log::Lines().size(), mistakes.size());
}

TEST_F(TemplateTest, OfTwoClassesWithOneNameTheFirstStays) {
  ExpectLog("are both called \"Lantern\"");
  Register<other::Lantern>("Lantern", [](Table& table) { table.Add("oil", &other::Lantern::oil); });
  // The name keeps leading to the first class, which has a flame; the second is still found by its
  // type.
  EXPECT_TRUE(Table::Named("Lantern")->Find("flame"));
  EXPECT_TRUE(TypeOf<other::Lantern>().FindTable()->Find("oil"));
}

TEST_F(TemplateTest, TheCheckerNamesEveryMistake) {
  // Checking also logs the mistakes that it returns, so they have to be announced here.
  for (auto expected : {"Broken.json", "Bridge.json", "SomeConfig", "Templates/Missing"}) ExpectLog(expected);
  auto mistakes = Assets::Check("tests/assets");
  auto has = [&](const std::string& part) {
    return std::any_of(mistakes.begin(), mistakes.end(), [&](auto& m) { return m.find(part) != std::string::npos; });
  };
  EXPECT_TRUE(has("Templates/Broken.json: cannot be read"));
  EXPECT_TRUE(has("Templates/Bridge.json: there is no id \"p9\" @ First"));
  EXPECT_FALSE(has("Scenes/List.json") || has("Pictures/"));
}

}  // namespace
