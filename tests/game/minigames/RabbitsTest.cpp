/*
 * Checks how ropes between posts become fences, and how a level built on them fails, resets, hints
 * and is won. The first two tests need no level: they put posts and ropes into a container, build
 * a graph from it and search that for closed rings. The others open a level, draw ropes with the
 * simulated finger and read the rope count of the world. Successes and failures are counted by
 * listeners that are added before the level opens.
 */
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/minigames/zones/RopeZoneDrawWorld.hpp"
#include "tests/support/Finger.hpp"

using Core::Managers::LevelManager;

namespace {

using Pairs = std::vector<std::pair<int, int>>;

TEST(Fences, HoldWhatIsWithinAnyWayRound) {
  List<Ref<SceneObject>> posts;
  // Posts 0 to 3 are the corners of a square with sides of 2, and posts 4 to 6 form a triangle
  // apart from it.
  for (Vector2 place : {Vector2{0, 0}, {2, 0}, {2, 2}, {0, 2}, {5, 0}, {7, 0}, {6, 2}}) {
    posts.Add(NewObject("Post", nullptr));
    posts.back()->SetLocalPosition(place);
  }
  // The diagonal from post 0 to post 2 parts low from high. With crossed ropes the ring looks like
  // an hourglass on its side that meets at (1, 1): low and high lie in its two halves, while top
  // lies in the notch above the crossing.
  const Vector2 low{1.6f, 0.5f}, high{0.4f, 1.5f}, top{1, 1.8f}, far{6, 0.5f};
  struct {
    const char* what;
    Pairs ropes;
    size_t fences;
    std::vector<Vector2> inside, outside;
  } cases[] = {{"no rope", {}, 0, {}, {low}},
               {"an open fence", {{0, 1}, {1, 2}, {2, 3}}, 0, {}, {low, high}},
               {"two ropes between the same posts", {{0, 1}, {1, 0}}, 0, {}, {low}},
               {"a triangle", {{0, 1}, {1, 2}, {2, 0}}, 1, {low}, {high, far}},
               {"a square with a diagonal", {{0, 1}, {1, 2}, {2, 3}, {3, 0}, {0, 2}}, 3, {low, high}, {far}},
               {"crossed ropes", {{0, 2}, {2, 1}, {1, 3}, {3, 0}}, 1, {low, high}, {top}},
               {"two fences", {{0, 1}, {1, 2}, {2, 0}, {4, 5}, {5, 6}, {6, 4}}, 2, {low, far}, {high}}};
  for (auto& [what, ropes, count, inside, outside] : cases) {
    SCOPED_TRACE(what);
    BindDataCointainer data;
    for (auto [a, b] : ropes) data.AddItem(posts[a], posts[b]);
    auto fences = ZoneCheckerUtility::FindAllSimpleCycles(ZoneCheckerUtility::BuildGraph(data));
    EXPECT_EQ(fences.size(), count);
    for (auto place : inside) EXPECT_TRUE(ZoneCheckerUtility::IsEnclosed(place, fences));
    for (auto place : outside) EXPECT_FALSE(ZoneCheckerUtility::IsEnclosed(place, fences));
  }
}

TEST(Fences, AreFoundAtOnceAmongEightPostsThatAreAllJoined) {
  BindDataCointainer data;
  List<Ref<SceneObject>> posts;
  for (int i = 0; i < 8; ++i) {
    posts.Add(NewObject("Post", nullptr));
    // Points on a parabola, so no three posts lie on one line.
    posts[i]->SetLocalPosition({static_cast<float>(i), static_cast<float>(i * i)});
    for (int j = 0; j < i; ++j) data.AddItem(posts[i], posts[j]);
  }
  // Eight posts have 56 rings of three, 210 of four, 672 of five, 1680 of six, 2880 of seven and
  // 2520 of eight, which makes 8018 when direction and starting post don't count.
  EXPECT_EQ(ZoneCheckerUtility::FindAllSimpleCycles(ZoneCheckerUtility::BuildGraph(data)).size(), 8018u);
}

struct RabbitsTest : testing::Test {
  Ref<BaseCellManager> script;
  Ref<RopeZoneDrawWorld> world;
  int successes = 0, failures = 0;

  void SetUp() override {
    AllowLog("UIManager should not be null");
    PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
    LevelManager::OnLevelSuccessStart.Add(NoOwner, [this] { ++successes; });
    LevelManager::OnLevelFailStart.Add(NoOwner, [this] { ++failures; });
  }
  void Open(const std::string& level) {
    script = ShowLevel(level)->Get<BaseCellManager>();
    Engine::Run(0.2f);
    world = FindFirst<RopeZoneDrawWorld>();
  }
  int Ropes() const { return world->Ropes().BindDatas.Count(); }
  // One stroke without lifting the finger, so a list of n posts can give up to n - 1 ropes.
  static void Stretch(std::vector<int> posts) {
    auto nameOf = [](int post) { return "Post" + std::to_string(post); };
    finger.Press(MiddleOf(nameOf(posts[0])));
    for (int post : posts) finger.MoveTo(MiddleOf(nameOf(post)), 0.1f);
    finger.Lift();
  }
  static void AskForHint() { Core::UI::GameScreenController::OnCustomHint.Raise(""); }
  static bool IsHintSeen() { return IsInSight("World/Hint"); }
};

TEST_F(RabbitsTest, RopesReachFromPostToPost) {
  Open("Rabbits3");  // with two old ropes, from post to post to post
  EXPECT_EQ(Ropes(), 2);
  Stretch({2, 1});
  Stretch({2, 3});
  Stretch({1, 5});
  EXPECT_EQ(Ropes(), 2) << "joined already, or too far";
  Stretch({1, 4, 5});
  EXPECT_EQ(Ropes(), 4) << "one stroke, two ropes";
  script->ResetGame();
  EXPECT_EQ(Ropes(), 2);
  EXPECT_EQ(failures, 0);
}

TEST_F(RabbitsTest, AfterAFailureTheMeadowIsResetOnce) {
  Open("Rabbits1");
  auto wolf = Find("Wolf");
  auto home = wolf->WorldPosition();
  // Four ropes that close no ring, as many as the winning stroke 1, 2, 3, 4, 1 needs.
  auto fail = [] { Stretch({1, 2, 3, 4}), Stretch({2, 5}); };
  fail();
  EXPECT_EQ(failures, 1);
  Engine::Run(2);
  EXPECT_EQ(wolf->WorldPosition(), Find("Rabbit1")->WorldPosition());
  // This rope would close the ring, but the attempt is already lost.
  Stretch({4, 1});
  EXPECT_EQ(Ropes(), 4) << "too late";
  Engine::Run(1.1f);
  EXPECT_EQ(wolf->WorldPosition(), home);
  EXPECT_EQ(Ropes(), 0);

  fail();
  Engine::Run(0.6f);  // the wolf is on its way
  script->ResetGame();
  Stretch({1, 2});
  // Longer than the first failure took to reset the meadow, so a reset still pending from the
  // second one would have removed the new rope.
  Engine::Run(3);
  EXPECT_EQ(wolf->WorldPosition(), home);
  EXPECT_EQ(Ropes(), 1) << "the first reset was the only one";
}

TEST_F(RabbitsTest, TheHintBeginsAnewWhenItIsAskedForAgain) {
  Open("Rabbits1");
  Stretch({1, 2});
  AskForHint();
  EXPECT_EQ(Ropes(), 0);
  Engine::Run(2.8f);  // it fades
  AskForHint();
  // This is 5.2 seconds after the first request but 2.4 after the second, so the hint is seen only
  // if its time was started again.
  Engine::Run(2.4f);
  EXPECT_TRUE(IsHintSeen());
  Engine::Run(1);
  EXPECT_FALSE(IsHintSeen());
}

TEST_F(RabbitsTest, ASolvedMeadowIsSolvedOnce) {
  Open("Rabbits1");
  Stretch({1, 2, 3, 4, 1});
  script->ResetGame();
  AskForHint();
  Stretch({1, 2, 3, 4, 1});
  Engine::Run(3);
  EXPECT_EQ(successes, 1);
  EXPECT_EQ(failures, 0);
}

TEST_F(RabbitsTest, WhoLeavesTheWolvesFindsANewMeadow) {
  Open("Rabbits1");
  auto home = Find("Wolf")->WorldPosition();
  Stretch({1, 2, 3, 4}), Stretch({2, 5});
  Engine::Run(0.6f);
  // Hidden while the wolf is on its way, so the reset that follows a failure has to be made up
  // for.
  script->object->SetActive(false);
  Engine::Run(4);
  script->object->SetActive(true);
  Engine::Run(4);
  EXPECT_EQ(Find("Wolf")->WorldPosition(), home);
  EXPECT_EQ(Ropes(), 0);

  Stretch({1, 2});
  script->object->SetActive(false);
  Engine::Run(1);
  script->object->SetActive(true);
  EXPECT_EQ(Ropes(), 1) << "nothing was over yet";
}

}  // namespace
