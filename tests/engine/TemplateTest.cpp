#include "tests/support/Test.hpp"

namespace {

enum class Matter { Stone = 1, Wood = 4 };

class Part : public Component {
 public:
  void OnValidate() override { ++validated; }
  void Load(int amount) { weight += amount; }
  void Rest() { weight += 100; }

  int weight = 1, validated = 0;
  Color color;
  Matter kind = Matter::Stone;
  Ref<Part> next;
  List<Ref<Part>> row;
  Event<int> moved;

  COMPONENT(Part, Component)
};
ENUMERATION(Matter, Stone, Wood)
FIELDS(Part, weight, validated, color, kind, next, row, moved, Load, Rest)

class SomeConfig : public Shared {
 public:
  void OnValidate() override { speed *= 2; }
  float speed = 1, untouched = 4;
  OrderedMap<std::string, int> names;
  COMPONENT(SomeConfig, Shared)
};
FIELDS(SomeConfig, speed, untouched, names)

struct TemplateTest : testing::Test {
  void SetUp() override { Assets::AddRoot("tests/assets"); }
};

TEST_F(TemplateTest, MistakesAreNamedAndTheRestWorks) {
  for (auto text :
       {"Bridge.json: Part has no field \"ghost\", only weight, ", "there is no class \"NoSuchClass\" @ Bridge",
        "there is no id \"p9\" @ First", "\"Bridge\" has no operation \"Fly\" @ First",
        "Part.weight: \"heavy\" is no int @ Bad", "there is no id \"nobody\" @ Bad",
        "Part.kind: \"Iron\" is no Matter, only Stone, Wood @ Bad", "\"id\" is a text, not 5",
        "as { \"type\": its class }, not as 7 @ Odd", "a component: \"no\" is no bool",
        "\"active\": \"never\" is no bool @ Odd", "a call: \"SetActive\" takes a bool as \"arg\" @ First",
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

TEST_F(TemplateTest, ConfigurationsAreSharedRecords) {
  ExpectLog("SomeConfig has no field \"extra\"");
  auto config = Assets::Load<SomeConfig>("Config/SomeConfig");
  EXPECT_EQ(config->speed, 5);
  EXPECT_EQ(config->untouched, 4);
  EXPECT_EQ(config->names["b"], 2);
  config->speed = 8;
  EXPECT_EQ(Assets::Load<SomeConfig>("Config/SomeConfig")->speed, 8);
}

TEST_F(TemplateTest, AddressesAnswerOnALaterFrame) {
  bool answered = false;
  Assets::Make("nowhere", nullptr, [&](Ref<SceneObject> made) { answered = !made; });
  EXPECT_FALSE(answered);
  Engine::Step();
  EXPECT_TRUE(answered);
}

TEST_F(TemplateTest, TheCheckerNamesEveryMistake) {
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
