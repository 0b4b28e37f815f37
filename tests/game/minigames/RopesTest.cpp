/*
 * Checks ropes on three levels. The graph tests tie rings and people together by hand and cut
 * single edges, to see who still hangs from a ring, how long ropes are and where they split. The
 * level tests swipe through a whole level and follow its failure, reset, win and hint by the ropes
 * that are left. The chain tests cut a rope made of segments, with a passenger on it or with a
 * branch that hangs from it.
 */
#include "engine/touch/Touch.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/minigames/ropes/RopeChallangeDrawWorld.hpp"
#include "game/minigames/ropes/RopeController.hpp"
#include "game/minigames/ropes/VisualRopeSplit.hpp"
#include "tests/support/Finger.hpp"

using Core::Managers::LevelManager;

namespace {

// Rings and people as a level has them, tied as each case needs it.
struct RopeGraphTest : testing::Test {
  Ref<SceneObject> root = NewObject("Graph", nullptr);
  Ref<RopeAuthor> author;
  Ref<RopeIslandCleaner> cleaner;
  int cuts = 0;

  void SetUp() override {
    root->Add<PhysicsSpace2D>();
    author = root->Add<RopeAuthor>();
    cleaner = root->Add<RopeIslandCleaner>();
  }
  // The object stands at its place before its node is initialized, and ropes are tied afterwards,
  // as their length may be measured from these places.
  template <class Node>
  Ref<Node> Add(const std::string& name, Vector2 place) {
    auto object = NewObject(name, root);
    object->SetLocalPosition(place);
    auto node = object->Add<Node>();
    node->Initialize();
    return node;
  }
  // The cleaner has to know the edges, or those left without a ring would stay tied. The counter
  // listens to the same edges, so it also counts those that the cleaner cuts.
  List<Ref<RopeEdge2D>> Tie(List<RopeAuthor::Connection> connections) {
    author->connections = std::move(connections);
    auto edges = author->BuildAndReturnEdges();
    for (auto& edge : edges) {
      edge->OnCut.Add(NoOwner, [this] { ++cuts; });
      cleaner->RegisterEdge(edge);
    }
    return edges;
  }
};

TEST_F(RopeGraphTest, WhoeverHangsFromNothingIsUntied) {
  auto ring = Add<AnchorNode>("Ring", {0, 5}), other = Add<AnchorNode>("Other", {4, 5});
  auto x = Add<CharacterNode>("X", {0, 3}), y = Add<CharacterNode>("Y", {0, 1}), z = Add<CharacterNode>("Z", {1, 2});
  // The ropes among x, y and z form a ring of their own, so a search for something to hang from
  // must not run in circles.
  auto edges = Tie({{ring, x}, {x, y}, {y, z}, {z, x}, {other, z}});
  edges[0]->CutAt({0, 4});
  EXPECT_EQ(cuts, 1);  // all still hang from the other ring
  // Now x, y and z hold on to nothing but each other, and their three ropes are cut as well: 1 + 1
  // + 3 = 5.
  edges[4]->CutAt({3, 4});
  // Also when a swipe had found some of them before.
  for (auto& edge : edges) edge->CutAt({0, 2});
  // Still five after the loop, since cutting an edge again raises no second event.
  EXPECT_EQ(cuts, 5);
  EXPECT_EQ(FindAll<VisualRopeSplit>().Count(), 5);
  EXPECT_TRUE(x->edges.empty() && y->edges.empty() && z->edges.empty());
  Engine::Run(1);
  EXPECT_EQ(FindAll<VisualRopeSplit>().Count() + FindAll<DistanceJoint2D>().Count(), 0);
  EXPECT_LT(y->object->WorldPosition().y, -2);
}

TEST_F(RopeGraphTest, RopesKeepTheirLengthAndHangThrough) {
  auto ring = Add<AnchorNode>("Ring", {0, 5});
  auto x = Add<CharacterNode>("X", {0, 3}), y = Add<CharacterNode>("Y", {2, 3});
  author->style.samples = 5;
  // A length of -1 means the distance at the time of tying, here from (0, 5) to (0, 3), while 1.5
  // is taken as it is. The connection without a first node gives no edge, but those after it keep
  // their index in the list.
  auto edges = Tie({{ring, x, 0, -1}, {nullptr, x}, {x, ring, 0, 1.5f}, {x, y, 0.5f}});
  ASSERT_EQ(edges.Count(), 3);
  EXPECT_EQ(edges[1]->connectionIndex, 2);
  EXPECT_EQ(edges[0]->Joint()->object, x->object);
  EXPECT_EQ(edges[1]->Joint()->object, x->object);
  EXPECT_FLOAT_EQ(edges[0]->Joint()->distance, 2);
  EXPECT_FLOAT_EQ(edges[1]->Joint()->distance, 1.5f);
  auto& points = edges[2]->Line()->points;
  ASSERT_EQ(points.Count(), 5);
  // Both ends are at height 3, and the middle point hangs lower by the 0.5 given as slack.
  EXPECT_NEAR(points[2].y, 2.5f, 0.001f);
  EXPECT_NEAR(points[4].x, 2, 0.001f);
  for (auto [samples, count] : {std::pair{0, 8}, {-3, 8}, {1, 2}, {2, 2}, {5, 5}})
    EXPECT_EQ((RopeStyle{.samples = samples}).PointCount(), count);
}

TEST_F(RopeGraphTest, ARopeIsSplitWhereItIsCut) {
  // The doubled point makes a segment without length, which must not upset the search. Seen from
  // (1, 1), the end of segment 0 and the start of segment 2 are equally near.
  List<Vector3> points{{0, 0}, {1, 0}, {1, 0}, {2, 0}};
  auto place = RopeEdge2D::FindClosestSegment(points, {1, 1});
  EXPECT_EQ(place.bestIndex, 0);  // the first of those that are as near
  EXPECT_EQ(place.bestT, 1);
  auto line = root->Add<LineRenderer>();
  // The cut adds a point to both halves, so four points become six. In segment 0 the left half
  // gets one old point and the cut, in segment 2 three old points and the cut.
  for (auto [segment, left] : {std::pair{0, 2}, {2, 4}}) {
    auto split = VisualRopeSplit::SpawnFrom(line, points, segment, 0.5f, root);
    EXPECT_EQ(split->LeftPoints().Count(), left);
    EXPECT_EQ(split->RightPoints().Count(), 6 - left);
    EXPECT_EQ(split->LeftPoints().back(), split->RightPoints().front());
  }
}

struct RopesTest : testing::Test {
  int successes = 0, failures = 0;
  Ref<BaseCellManager> script;

  void SetUp() override {
    AllowLog("UIManager should not be null");
    PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
    LevelManager::OnLevelSuccessStart.Add(NoOwner, [this] { ++successes; });
    LevelManager::OnLevelFailStart.Add(NoOwner, [this] { ++failures; });
    script = ShowLevel("Ropes1")->Get<BaseCellManager>();
    Engine::Run(0.3f);
  }
  static int Ropes() { return FindAll<RopeEdge2D>().Count(); }
  static int Clouds() {
    int count = 0;
    for (auto& skeleton : FindAll<Skeleton>()) count += skeleton->object->name == "FightCloud";
    return count;
  }
  // Across the rope below a ring.
  static void Swipe(const std::string& from, const std::string& to) {
    Vector2 below{0, -90};
    // The stroke reaches 60 beyond both rings, so naming the same ring twice still gives a stroke
    // 120 long across its rope.
    finger.DragTo(MiddleOf(from) + below - Vector2{60, 0}, MiddleOf(to) + below + Vector2{60, 0});
  }
};

TEST_F(RopesTest, TheGentlemanWaitsForHisTurn) {
  auto princess = Find("Princess"), knight = Find("Knight");
  finger.TapAt(MiddleOf("Picture") + Vector2{0, 300});
  EXPECT_EQ(Ropes(), 3);
  Swipe("RingLeft", "RingRight");
  // The rope between Princess and Knight goes too, as no ring holds them any more.
  EXPECT_EQ(Ropes(), 0);
  Engine::Run(2.2f);
  EXPECT_EQ(failures, 1);
  EXPECT_EQ(Clouds(), 1);
  Engine::Run(2);  // he is sent back by himself
  EXPECT_EQ(Clouds(), 0);
  EXPECT_EQ(Ropes(), 3);
  EXPECT_NEAR(knight->WorldPosition().y, 0.8f, 0.2f);

  // Down across the picture first, and then the rope of the left ring: the order that the hint
  // shows as well.
  finger.DragTo(MiddleOf("Picture") + Vector2{0, 130}, MiddleOf("Picture") - Vector2{0, 100});
  Swipe("RingLeft", "RingLeft");
  Engine::Run(4);
  EXPECT_EQ(failures, 1);
  EXPECT_EQ(successes, 1);
  // After the win a reset changes nothing, so she stays down.
  script->ResetGame();  // too late
  Engine::Run(0.5f);
  EXPECT_LT(princess->WorldPosition().y, -4);
}

TEST_F(RopesTest, NobodyWinsWhileAGentlemanFalls) {
  Swipe("RingLeft", "RingLeft");  // she hangs on him now, close to the ground
  Engine::Run(3);
  EXPECT_EQ(Ropes(), 2);
  Swipe("RingRight", "RingRight");
  Engine::Run(2);
  EXPECT_EQ(failures, 1);
  EXPECT_EQ(successes, 0);
}

TEST_F(RopesTest, WhoBeginsAnewIsNotDisturbed) {
  Swipe("RingLeft", "RingRight");
  while (failures == 0) Engine::Step();
  Engine::Run(0.2f);  // he runs
  // The second reset comes while the first has hardly begun, and neither may leave a fight or a
  // rope too many behind.
  script->ResetGame(), Engine::Run(0.05f), script->ResetGame();
  Engine::Run(1);
  EXPECT_EQ(Ropes(), 3);
  EXPECT_EQ(Clouds(), 0);
  EXPECT_NEAR(Find("Knight")->WorldPosition().y, 0.8f, 0.2f);
  Swipe("RingLeft", "RingLeft");
  Engine::Run(1.1f);  // the time at which the lost attempt would have ended
  // A reset still pending from the lost attempt would have brought the cut rope back and made it
  // three.
  EXPECT_EQ(Ropes(), 2);

  script->object->SetActive(false);
  Engine::Run(0.2f);
  script->object->SetActive(true);
  Engine::Run(0.5f);
  EXPECT_EQ(Ropes(), 3);
}

TEST_F(RopesTest, TheHintShowsWhatToCutInItsOrder) {
  Swipe("RingLeft", "RingLeft");
  Core::UI::GameScreenController::OnCustomHint.Raise("");
  // Names are added when the wide rope changes, not once a frame, so the list is the order of the
  // hint. A hint that went round again within the 150 frames would make it longer.
  std::vector<std::string> shown;
  for (int frame = 0; frame < 150; ++frame) {
    Engine::Step();
    for (auto& edge : FindAll<RopeEdge2D>())
      if (edge->Line()->widthMultiplier > 2 && (shown.empty() || shown.back() != edge->object->name))
        shown.push_back(edge->object->name);
  }
  EXPECT_EQ(shown, (std::vector<std::string>{"Rope_Princess_to_Knight", "Rope_RingLeft_to_Princess"}));
  EXPECT_EQ(Ropes(), 3);
}

// A chain of ten segments with a passenger on some of them.
struct ChainTest : testing::Test {
  Ref<RopeController> rope;
  Ref<FemaleCharacterBehaviour> passenger;

  void Hang(int segment) {
    Assets::AddRoot("tests/assets");
    rope = Engine::Show("Games/Chain")->GetDown<RopeController>();
    rope->Initialize();
    Engine::Run(0.5f);
    passenger = FindFirst<FemaleCharacterBehaviour>();
    // Attached after half a second, when the segments exist.
    rope->AttachCharacterToSegment(passenger, segment);
  }
  void Cut(int segment) { rope->CutRopeAt(rope->Segments()[segment]->Get<Collider>()); }
};

TEST_F(ChainTest, WhatHangsBelowACutFalls) {
  struct Case {
    int passenger, cut;
    bool falls, ropeStays;
  };
  // Segments count from 0, so a cut at 5 leaves 0 to 4. A passenger on 3 stays up, while those on
  // 5 and 7 are on the part that comes off.
  for (auto [on, cut, falls, ropeStays] : {Case{3, 5, false, true}, {5, 5, true, true}, {7, 5, true, false}}) {
    SCOPED_TRACE(on);
    Hang(on);
    ASSERT_EQ(rope->Segments().Count(), 10);
    float height = passenger->object->WorldPosition().y;
    Cut(cut);
    EXPECT_EQ(rope->Segments().Count(), cut);
    Engine::Run(1.2f);
    EXPECT_EQ(passenger->object->WorldPosition().y < height - 3, falls);
    EXPECT_EQ(static_cast<bool>(rope), ropeStays);
    EXPECT_FALSE(IsInSight("DetachedRope"));
    // The step lets the old chain go before the next round looks for its rope and passenger by
    // type.
    Destroy(Find("Chain")), Engine::Step();
  }
}

TEST_F(ChainTest, ABranchWaitsForItsRope) {
  Assets::AddRoot("tests/assets");
  auto ropes = Engine::Show("Games/Chain")->GetAllDown<RopeController>();
  // The branch is initialized before the rope it hangs from, and has no segments until that one
  // has its own.
  ropes[1]->Initialize();
  Engine::Run(0.2f);
  EXPECT_TRUE(ropes[1]->Segments().empty());
  ropes[0]->Initialize();
  Engine::Run(0.2f);
  ASSERT_EQ(ropes[1]->Segments().Count(), 3);
  EXPECT_EQ(ropes[1]->Segments()[0]->Get<DistanceJoint2D>()->connectedBody, ropes[0]->GetSegmentBody(4));
  EXPECT_EQ(ropes[1]->ResolveEndAnchor(), ropes[0]->GetSegmentBody(8));
  // The last segment is held twice: by the one before it and by the anchor at its end.
  EXPECT_EQ(ropes[1]->Segments().back()->GetAll<DistanceJoint2D>().Count(), 2);
}

TEST_F(ChainTest, ASwipeCutsIt) {
  Hang(2);
  Vector2 middle = Find("Eye")->Get<Camera>()->WorldToScreen(rope->Segments()[6]->WorldPosition());
  finger.DragTo(middle - Vector2{80, 0}, middle + Vector2{80, 0});
  // The place was measured before the stroke, so a neighbouring segment may be hit instead.
  EXPECT_NEAR(rope->Segments().Count(), 6, 1);  // it sways
}

}  // namespace
