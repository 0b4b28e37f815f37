/*
 * Pours between the bottles of three levels and compares their contents with the amounts expected.
 * Open replaces the level and finds its world, whose bottles the other helpers read in order.
 * FewestPours works out the shortest solution independently of the game, as a measure for the
 * hint. The remaining tests break into pours with taps, resets and switching off.
 */
#include <deque>
#include <map>

#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/minigames/bottles/FillTheBottleDrawWorld.hpp"
#include "game/minigames/bottles/FillTheBottleHintController.hpp"
#include "tests/support/Finger.hpp"

namespace {

using Amounts = std::vector<int>;

struct BottlesTest : testing::Test {
  Ref<SceneObject> shown;
  Ref<FillTheBottleDrawWorld> world;

  void SetUp() override {
    AllowLog("UIManager should not be null");
    PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
  }
  void Open(const std::string& level) {
    // The old level has to be gone first, or FindFirst might return its world.
    if (shown) Destroy(shown), Engine::Step();
    shown = ShowLevel(level);
    Engine::Run(0.2f);
    world = FindFirst<FillTheBottleDrawWorld>();
  }
  Amounts Liters() const {
    Amounts liters;
    for (auto& bottle : world->Bottles()) liters.push_back(bottle->CurrentLiterAmount());
    return liters;
  }
  int Sum() const {
    int sum = 0;
    for (int liters : Liters()) sum += liters;
    return sum;
  }
  static void AskForHint() { Core::UI::GameScreenController::OnCustomHint.Raise(""); }
};

// The fewest pours between two states.
int FewestPours(const Amounts& sizes, const Amounts& start, const Amounts& goal) {
  // Searches breadth first. The map holds the pours needed for each state and also tells which
  // states were seen.
  std::map<Amounts, int> pours{{start, 0}};
  for (std::deque<Amounts> open{start}; !open.empty(); open.pop_front())
    for (size_t from = 0; from < sizes.size(); ++from)
      for (size_t to = 0; to < sizes.size(); ++to) {
        auto next = open.front();
        // Pours until one is empty or the other full: with {2, 3, 3} in {8, 5, 3}, the third into
        // the second moves min(3, 2) = 2 and gives {2, 5, 1}.
        int amount = from == to ? 0 : std::min(next[from], sizes[to] - next[to]);
        next[from] -= amount, next[to] += amount;
        // Only the first way to a state is kept, which is the shortest one.
        if (pours.try_emplace(next, pours[open.front()] + 1).second) open.push_back(next);
      }
  // A goal that cannot be reached gives -1.
  return pours.contains(goal) ? pours[goal] : -1;
}

TEST_F(BottlesTest, TheHintSolvesEachBoardInTheFewestPours) {
  for (auto [level, pours] : {std::pair{"Bottle1", 2}, {"Bottle2", 5}, {"Bottle3", 7}}) {
    SCOPED_TRACE(level);
    Open(level);
    auto start = Liters();
    Amounts sizes;
    for (auto& bottle : world->Bottles()) sizes.push_back(bottle->CurrentLiterAmount() + bottle->EmptyLiterAmount());
    EXPECT_EQ(FewestPours(sizes, start, {4, 4, 0}), pours);
    AskForHint();
    // About a second for each pour: two get 2.3 seconds, too little for a detour.
    Engine::Run(static_cast<float>(pours) * 1.05f + 0.2f);
    EXPECT_EQ(Liters(), Amounts({4, 4, 0}));
    finger.Tap("Bottle1");
    AskForHint();
    Engine::Run(1);
    EXPECT_EQ(Liters(), start) << "it leaves no progress";
    EXPECT_FALSE(world->Bottles()[0]->IsBusy) << "taps are ignored meanwhile";
  }
}

TEST_F(BottlesTest, NoDropIsLostOrMade) {
  Open("Bottle2");  // 2, 3 and 3 liters in bottles for 8, 5 and 3
  finger.Tap("Bottle3"), finger.Tap("Bottle2");
  finger.Tap("Bottle1"), finger.Tap("Bottle2");
  finger.Tap("Bottle2");
  EXPECT_FALSE(world->Bottles()[1]->IsBusy) << "one that is being filled stays where it is";
  Engine::Run(4);
  EXPECT_EQ(Liters(), Amounts({2, 5, 1})) << "the second pour found it full";

  finger.Tap("Bottle3"), finger.Tap("Bottle2");
  Engine::Run(0.5f);
  EXPECT_FALSE(world->Bottles()[2]->IsBusy) << "nothing more goes into it: the other one is set down";
  // Five liters would fit into the first bottle; the reset comes during this pour.
  finger.Tap("Bottle2"), finger.Tap("Bottle1");
  Engine::Run(1);
  world->Reset();
  Engine::Run(3);
  EXPECT_EQ(Liters(), Amounts({2, 3, 3})) << "a pour that was under way is over";
  finger.Tap("Bottle3"), finger.Tap("Bottle1");
  Engine::Run(1);
  // Switched off in the middle of a pour, the bottle must be back in its place with no liter
  // missing.
  world->object->SetActive(false), world->object->SetActive(true);
  Engine::Run(1);
  EXPECT_EQ(Sum(), 8);
  EXPECT_EQ(world->Bottles()[2]->object->WorldPosition(), world->Bottles()[2]->InitialPosition);
}

TEST_F(BottlesTest, OneThatIsDraggedOntoAnotherPours) {
  Open("Bottle2");
  finger.Drag("Bottle3", "Bottle1");
  Engine::Run(3);
  EXPECT_EQ(Liters(), Amounts({5, 3, 0}));
  finger.Tap("Bottle2"), finger.Drag("Bottle2", "Bottle3");
  Engine::Run(3);
  EXPECT_EQ(Liters(), Amounts({5, 0, 3})) << "a tap had lifted it before";
}

}  // namespace
