#include <set>

#include "engine/app/Screen.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Random.hpp"
#include "engine/touch/Device.hpp"
#include "engine/touch/Drag.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Hit.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/Finger.hpp"
#include "tests/support/Solution.hpp"

namespace {

// Somebody who taps, drags, shakes, fails and begins anew without any sense.
class RandomPlayer {
 public:
  explicit RandomPlayer(Ref<SceneObject> level) : level(std::move(level)) {}

  void Act() {
    Ads::Close();
    switch (Random::Below(8)) {
      case 0:
      case 1: finger.TapAt(Anywhere()); break;
      case 2:
      case 3: DragSomething(); break;
      case 4: PressTwice(); break;
      case 5: Device::Shake(); break;
      case 6: Device::Hold(static_cast<Orientation>(Random::Range(1, 7))); break;
      default: Interfere(); break;
    }
    Engine::Step(Random::Range(1, 60));
  }

 private:
  // Below the riddle.
  static Vector2 Anywhere() { return {Random::Real(20, 1060), Random::Real(100, 1580)}; }

  void DragSomething() {
    auto things = level->GetAllDown<Drag>();
    Vector2 from = Anywhere();
    if (!things.empty()) from = things[Random::Below(things.Count())]->object->WorldPosition();
    if (!Screen::Area().Contains(from)) from = Anywhere();
    finger.DragTo(from, Anywhere(), Random::Real(0.05f, 0.5f));
  }

  void PressTwice() {
    ScriptedFinger second;
    finger.Press(Anywhere()), second.Press(Anywhere());
    second.MoveTo(Anywhere(), 0.2f);
    finger.Lift(), second.Lift();
  }

  void Interfere() {
    auto script = level->Get<BaseCellManager>();
    int what = script ? Random::Below(3) : 2;  // a quiz is never put back
    if (what == 0) script->ResetGame();
    if (what == 1) script->Failure();
    if (what == 2) level->SetActive(false), Engine::Step(Random::Range(1, 30)), level->SetActive(true);
  }

  Ref<SceneObject> level;
};

struct RandomPlayerTest : testing::TestWithParam<std::string> {
  // The level as it was left.
  Ref<SceneObject> PlayAtRandom(int actions) {
    seed = WantedSeed(std::hash<std::string>()(GetParam()) % 1000);
    Random::Seed(seed);
    AllowLog("UIManager should not be null");
    AllowLog("The pooled object has no sound source");  // on buttons of videos
    PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
    auto level = ShowLevel(GetParam());
    Engine::Run(0.5f);
    RandomPlayer player(level);
    for (int i = 0; i < actions; ++i) player.Act();
    Device::Hold(Orientation::Portrait);
    return level;
  }
  size_t seed = 0;
};

// Whatever was done to a level, nothing is wrong with it, and opened anew it can be solved.
TEST_P(RandomPlayerTest, BreaksNothing) {
  auto level = PlayAtRandom(60);
  SCOPED_TRACE("SEED=" + std::to_string(seed));
  Destroy(level->Parent());
  Engine::Run(0.5f);
  Core::Managers::LevelManager::IsLevelFinalized = false;  // as for each level that the game opens
  ShowLevel(GetParam());
  Engine::Run(0.5f);
  Ads::Close();
  PlaySolution(GetParam());
}

INSTANTIATE_TEST_SUITE_P(Levels, RandomPlayerTest, testing::ValuesIn(SolvedLevels()),
                         [](auto& level) { return level.param; });

// Those in which things are dragged.
std::vector<std::string> DragLevelsBut(const std::set<std::string>& others) {
  auto levels = SolvedLevels();
  std::erase_if(levels, [&](auto& level) {
    auto file = Assets::Find("Levels/" + level + "/Level", {".json"});
    return others.contains(level) || Files::Read(file).find("\"Drag\"") == std::string::npos;
  });
  return levels;
}

// Somebody who lets things go anywhere, and then goes on in the same level.
struct CarelessPlayerTest : testing::TestWithParam<std::string> {
  void SetUp() override {
    AllowLog("UIManager should not be null");
    PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
    level = ShowLevel(GetParam());
    Engine::Run(0.5f);
  }
  Ref<SceneObject> level;
};

// Wherever a finger could take it lies something that can't be moved away.
bool IsLost(const Drag& thing) {
  auto& object = *thing.object;
  if (!object.IsActiveInHierarchy() || !thing.IsEnabled() || !thing.interactable) return false;
  bool isCovered = false;
  for (float x = 0.1f; x < 1; x += 0.2f)
    for (float y = 0.1f; y < 1; y += 0.2f) {
      Vector2 place = object.ToWorld(object.LocalCorner() + object.Size() * Vector2{x, y});
      auto hits = HitTest(place);
      if (!Screen::Area().Contains(place) || hits.empty()) continue;
      if (hits[0]->blocksFingers || hits[0]->object->IsBelow(object) || hits[0]->object->GetUp<Drag>()) return false;
      isCovered = true;
    }
  return isCovered;
}

TEST_P(CarelessPlayerTest, LosesNothing) {
  for (auto& thing : level->GetAllDown<Drag>())
    for (float x : {120, 330, 540, 750, 960})
      for (float y : {260, 500, 740, 980, 1220, 1460}) {
        bool isDone = !thing || Core::Managers::LevelManager::IsLevelFinalized;
        if (isDone || !Screen::Area().Contains(thing->object->WorldPosition())) break;
        finger.DragTo(thing->object->WorldPosition(), {x, y}, 0.1f);
        Engine::Run(0.5f);
        ASSERT_FALSE(thing && IsLost(*thing)) << thing->object->name << " at " << x << ", " << y;
      }
}

// All, but for two in which what is taken away is needed no more.
INSTANTIATE_TEST_SUITE_P(Levels, CarelessPlayerTest, testing::ValuesIn(DragLevelsBut({"509", "Percent94"})),
                         [](auto& level) { return level.param; });

struct LitteredLevelTest : CarelessPlayerTest {};

// Each thing lies over the next one.
TEST_P(LitteredLevelTest, CanBeSolved) {
  List<Vector2> places;
  for (auto& thing : level->GetAllDown<Drag>()) places.Add(thing->object->WorldPosition());
  for (int i = 0; i < places.Count(); ++i) {
    finger.DragTo(places[i], places[(i + 1) % places.Count()] + Vector2{0, 40}, 0.2f);
    Engine::Run(0.6f);
  }
  Engine::Run(0.6f);
  PlaySolution(GetParam());
}

// All, but for a few in which this already is a part of the solution, or a move of a game that has to be put back.
const std::set<std::string> PlayedByLittering{
    "1056",  "1070",        "1077",        "114",         "1214",         "1216",     "13",  "180", "183",
    "257",   "287",         "290",         "310",         "331",          "336",      "338", "345", "354",
    "358",   "378",         "422",         "423",         "449",          "509",      "520", "565", "570",
    "627",   "66",          "705",         "728",         "801",          "810",      "828", "832", "Cork2",
    "Cork3", "EvenHeight1", "EvenHeight2", "EvenHeight3", "NestingBoxes", "Percent94"};

INSTANTIATE_TEST_SUITE_P(Levels, LitteredLevelTest, testing::ValuesIn(DragLevelsBut(PlayedByLittering)),
                         [](auto& level) { return level.param; });

// Nor need it be opened anew where it can be put back.
struct ResetTest : RandomPlayerTest {};

TEST_P(ResetTest, LeavesWhatCanBeSolved) {
  auto level = PlayAtRandom(12);
  SCOPED_TRACE("SEED=" + std::to_string(seed));
  ASSERT_FALSE(Core::Managers::LevelManager::IsLevelFinalized) << "it was solved by chance";
  Ads::Close();
  level->Get<BaseCellManager>()->ResetGame();
  Engine::Run(1.2f);
  PlaySolution(GetParam());
}

INSTANTIATE_TEST_SUITE_P(Games, ResetTest,
                         testing::Values("WaterSort3", "WaterSort5", "Jigsaw3", "Blocks2", "ArrowBlocks6", "Knives2",
                                         "LoveBalls1"),
                         [](auto& level) { return level.param; });

}  // namespace
