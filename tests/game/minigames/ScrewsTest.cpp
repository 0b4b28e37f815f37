/*
 * Checks the boards with screws in two ways. The first test copies a board into a small model and
 * searches it breadth first for the fewest moves that free all pieces, without opening lids. In
 * the model a move takes a screw to a free hole, and pieces left on one screw then swing down. The
 * other tests play with the simulated finger and look at lifted screws, lids, resets and hidden
 * boards, the last of them inside the whole game with a hint and a video.
 */
#include <deque>
#include <set>

#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/minigames/screws/ScrewPinController.hpp"
#include "tests/support/LevelGame.hpp"

using Core::Managers::LevelManager;

namespace {

struct Pose {
  Vector2 at;
  float angle = 0;  // radians
  // Turns first and shifts afterwards; Covers goes the opposite way.
  Vector2 ToWorld(Vector2 local) const { return at + Turned(local, angle); }
  static Vector2 Turned(Vector2 way, float by) {
    return {way.x * std::cos(by) - way.y * std::sin(by), way.x * std::sin(by) + way.y * std::cos(by)};
  }
};

// What can be screwed on, as a player sees it.
struct Piece {
  explicit Piece(const HingedTileController& tile) : start{tile.object->LocalPosition()} {
    start.angle = tile.object->LocalAngles().z * DegreesToRadians;
    for (auto& hole : tile.Holes) holes.push_back(hole->LocalPosition());
    // Bit n stands for hole n of the board, not of the piece, so that it can be compared with the
    // screws of a state.
    for (int hole : tile.HolesOnBoard) pins |= 1u << hole;
    middle = tile.ColliderComp->offset;
    if (auto box = tile.ColliderComp.As<BoxCollider>()) halfSize = box->size / 2;
    if (auto circle = tile.ColliderComp.As<CircleCollider>()) radius = circle->radius;
  }
  bool Covers(const Pose& pose, Vector2 place, float around) const {
    // Into the piece's own frame, measured from the middle of its collider.
    Vector2 way = Pose::Turned(place - pose.at, -pose.angle) - middle;
    // How far the place lies outside the box. A circle has no half size, so this is the distance
    // to its middle and the radius is added below. With a half size of (2, 0.5), the place (2.3,
    // 0.9) is (0.3, 0.4) beyond, a distance of 0.5, and is covered for a screw that needs 0.85.
    Vector2 beyond{std::max(0.0f, std::fabs(way.x) - halfSize.x), std::max(0.0f, std::fabs(way.y) - halfSize.y)};
    return beyond.Length() < around + radius;
  }
  bool HasHoleAt(const Pose& pose, Vector2 place) const {
    return std::any_of(holes.begin(), holes.end(),
                       [&](Vector2 hole) { return (pose.ToWorld(hole) - place).Length() < 0.15f; });
  }

  Pose start;
  std::vector<Vector2> holes;
  Vector2 middle, halfSize;
  float radius = 0;
  uint32_t pins = 0;
};

// A board in thought: what hangs from one screw swings down until another one stops it, what has none is gone.
class Board {
 public:
  explicit Board(const BoardController& board) {
    for (auto& hole : board.Holes) {
      bool isRewarded;
      // The number is taken before the hole is added, so it is the hole's index.
      int hint, number = static_cast<int>(holes.size());
      holes.push_back(hole->WorldPosition());
      if (board.IsScrewed(number)) start.screws |= 1u << number;
      // Holes that need a hint count as closed for good, since the search has to do without help.
      if (board.CheckHoleForHint(number, isRewarded, hint)) closed |= 1u << number;
    }
    for (auto& tile : FindAll<HingedTileController>()) {
      pieces.emplace_back(*tile);
      // Pieces and their states share one index, here and in all later states.
      start.pieces.push_back({pieces.back().start, pieces.back().pins});
    }
    // The search starts from a board at rest, as it does after each move.
    Settle(start);
  }

  // Without any help; -1 if there is no way.
  int FewestMoves() const {
    std::set<std::vector<int>> seen{KeyOf(start)};
    std::deque<std::pair<State, int>> open{{start, 0}};
    // States are taken in the order in which they were found, so the first one without pins has
    // been reached by the fewest moves.
    for (; !open.empty(); open.pop_front()) {
      auto [state, moves] = open.front();
      if (std::all_of(state.pieces.begin(), state.pieces.end(), [](auto& piece) { return !piece.pins; })) return moves;
      // Each pair is tried on a copy, because Move may have added a pin to one piece before
      // another piece refuses the screw.
      for (size_t to = 0; to < holes.size(); ++to)
        for (size_t from = 0; from < holes.size(); ++from)
          if (auto next = state; Move(next, from, to) && seen.insert(KeyOf(next)).second)
            open.push_back({next, moves + 1});
    }
    return -1;
  }

 private:
  struct Placed {
    Pose pose;
    uint32_t pins;
  };
  struct State {
    uint32_t screws = 0;
    std::vector<Placed> pieces;
  };

  bool Move(State& state, size_t from, size_t to) const {
    constexpr float Room = 0.85f;
    uint32_t source = 1u << from, target = 1u << to;
    // Also refuses a move from a hole to itself, as that target still has its screw.
    if (!(state.screws & source) || (state.screws | closed) & target) return false;
    for (size_t i = 0; i < pieces.size(); ++i) {
      auto& [pose, pins] = state.pieces[i];
      // A piece without pins has fallen off and covers nothing.
      if (!pins || !pieces[i].Covers(pose, holes[to], Room)) continue;
      if (!pieces[i].HasHoleAt(pose, holes[to])) return false;
      // The screw goes through all pieces that have a hole there, and holds each of them.
      pins |= target;
    }
    // Screws 0, 1 and 2 are 0111 in bits; moving 0 to 3 flips 1001 and gives 1110.
    state.screws ^= source | target;
    // The old screw is taken out after the target was checked, so the pieces are judged where they
    // hang before the move.
    for (auto& piece : state.pieces) piece.pins &= ~source;
    Settle(state);
    return true;
  }

  void Settle(State& state) const {
    // Exactly one pin lets a piece swing: with two it is fixed, with none it is gone. Pieces pass
    // each other freely here, and only screws stop them.
    for (size_t i = 0; i < pieces.size(); ++i)
      for (size_t hole = 0; hole < holes.size(); ++hole)
        if (state.pieces[i].pins == 1u << hole) Swing(state.pieces[i].pose, pieces[i], hole, state.screws);
  }

  void Swing(Pose& pose, const Piece& piece, size_t pin, uint32_t screws) const {
    constexpr float Step = 2 * DegreesToRadians, ScrewRadius = 0.5f, Down = -90 * DegreesToRadians;
    Vector2 arm = pose.ToWorld(piece.middle) - holes[pin];
    // Hung by its middle, a piece has no side that pulls it down, and the angle of so short an arm
    // would mean nothing.
    if (arm.Length() < 0.05f) return;
    // The shorter way round. An arm pointing up to the right at 45 degrees turns by -135, in 68
    // steps of just under 2 degrees, small enough not to jump over a screw.
    float way = std::remainder(Down - std::atan2(arm.y, arm.x), 360 * DegreesToRadians);
    int steps = static_cast<int>(std::fabs(way) / Step) + 1;
    for (int step = 0; step < steps; ++step) {
      float turn = way / static_cast<float>(steps);
      Pose next{holes[pin] + Pose::Turned(pose.at - holes[pin], turn), pose.angle + turn};
      for (size_t hole = 0; hole < holes.size(); ++hole)
        if (hole != pin && screws >> hole & 1 && piece.Covers(next, holes[hole], ScrewRadius)) return;
      // Taken over only after all other screws were checked, so a stopped piece keeps its last
      // free pose.
      pose = next;
    }
  }

  static std::vector<int> KeyOf(const State& state) {
    std::vector<int> key{static_cast<int>(state.screws)};
    for (auto& [pose, pins] : state.pieces) {
      key.push_back(static_cast<int>(pins));
      // Angles are rounded to a tenth of a radian, so that nearly equal poses count as one state.
      // Fallen pieces leave theirs out, since it no longer matters.
      if (pins) key.push_back(static_cast<int>(std::lround(std::remainder(pose.angle, 360 * DegreesToRadians) * 10)));
    }
    return key;
  }

  std::vector<Vector2> holes;
  std::vector<Piece> pieces;
  uint32_t closed = 0;
  State start;
};

struct ScrewsTest : testing::Test {
  Ref<SceneObject> shown;
  int successes = 0;

  void SetUp() override {
    AllowLog("UIManager should not be null");
    PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
    LevelManager::OnLevelSuccessStart.Add(NoOwner, [this] { ++successes; });
  }
  void Open(const std::string& level) {
    // The old board has to be gone before the new one is looked for by type.
    if (shown) Destroy(shown), Engine::Step();
    shown = ShowLevel(level);
    Engine::Run(0.2f);
  }
  static Ref<BoardController> board() { return FindFirst<BoardController>(); }
  static void Move(int from, int to) {
    finger.Tap("Hole" + std::to_string(from)), finger.Tap("Hole" + std::to_string(to));
  }
};

TEST_F(ScrewsTest, EachBoardCanBeClearedWithoutHelp) {
  struct {
    const char* level;
    int moves;
  } boards[] = {{"Screw1", 3}, {"Screw2", 5}, {"Screw3", 6}, {"Screw4", 7}, {"Screw5", 8},
                {"Screw6", 8}, {"1507", 7},   {"1508", 6},   {"1509", 7}};
  for (auto& [level, moves] : boards) {
    SCOPED_TRACE(level);
    Open(level);
    // An exact number, so a board that has become easier is noticed too.
    EXPECT_EQ(Board(*board()).FewestMoves(), moves);
  }
}

TEST_F(ScrewsTest, AScrewStaysLiftedUntilItFindsAFreeHole) {
  Open("Screw1");  // one plank on holes 0 and 1, a duck on 2; 3 is free, a lid lies on 4
  finger.Tap("Hole0");
  finger.Tap("Hole4");
  finger.TapAt(MiddleOf("Hole0") + Vector2{0, 250});
  // A lifted screw still counts as being in its hole until it is put into another.
  EXPECT_TRUE(board()->IsScrewed(0));
  finger.Tap("Hole1");  // this one instead
  finger.Tap("Hole3");
  EXPECT_TRUE(board()->IsScrewed(0) && board()->IsScrewed(3) && !board()->IsScrewed(1));
  Engine::Run(0.15f);
  EXPECT_FALSE(board()->CheckHoleIfEmpty(1)) << "the plank swings past it";
  Move(0, 1);
  EXPECT_TRUE(board()->IsScrewed(0));
  Engine::Run(3);
  finger.Tap("Hole1");  // the one that is lifted still goes there
  EXPECT_TRUE(board()->IsScrewed(1));
  Engine::Run(3);
  Move(1, 1);
  finger.Tap("Hole2"), finger.Drag("Hole2", "Hole0");  // it may also be dragged
  Engine::Run(4);
  EXPECT_EQ(successes, 1);
}

TEST_F(ScrewsTest, AnOpenedLidStaysOpen) {
  LevelManager::CurrentQuestionId = "Screw1";
  Open("Screw1");
  Move(0, 4);
  EXPECT_TRUE(board()->IsScrewed(0)) << "it is covered";
  Core::UI::GameScreenController::OnCustomHint.Raise("");
  Engine::Run(1.5f);
  EXPECT_FALSE(IsInSight("Lid1"));
  finger.Tap("Hole4");
  // The screw lifted from hole 0 was refused before but is still in hand, so one tap is enough
  // now.
  EXPECT_TRUE(board()->IsScrewed(4));

  shown->Get<BaseCellManager>()->ResetGame();
  Engine::Run(0.3f);
  // The reset brings the lid back at first; it then opens by itself, without a second hint.
  EXPECT_TRUE(board()->IsScrewed(0) && IsInSight("Lid1"));
  Engine::Run(1.5f);
  EXPECT_FALSE(IsInSight("Lid1"));
}

// Other screens hide the board for a while.
TEST_F(ScrewsTest, WhatWasUnderWayGoesOnWhenTheBoardIsSeenAgain) {
  LevelManager::CurrentQuestionId = "Screw1";
  Open("Screw1");
  Core::UI::GameScreenController::OnCustomHint.Raise("");
  Move(0, 3);
  Engine::Run(0.1f);
  // Hidden a tenth of a second after the move, with both the screw and the lid still under way.
  shown->SetActive(false);
  Engine::Run(1);
  shown->SetActive(true);
  Engine::Run(2);
  EXPECT_FALSE(IsInSight("Lid1"));
  auto screw = Find("Screw0");
  // Objects keep the name of the screw, so Screw0 is now found at hole 3.
  EXPECT_LT(Vector2(screw->Child("Look")->WorldPosition() - Find("Hole3")->WorldPosition()).Length(), 0.01f);
  EXPECT_TRUE(IsInSight("Screw0/Look/In") && !IsInSight("Screw0/Look/Out"));

  Move(3, 4);
  finger.Tap("Hole4");  // again, while it is on its way
  Engine::Run(2);
  EXPECT_TRUE(IsInSight("Screw0/Look/Out")) << "it is lifted";
}

// A screw is lifted meanwhile, and the board begun anew before the video's reward comes.
TEST(ScrewsInTheGame, LidsAreOpenedForAHintOrAVideo) {
  using namespace LevelGame;
  Play([] {
    // The second entry of the order is level 2, which is opened below.
    Order()[1] = "Screw4";
    Own(0, 1, 0);
    finger.Tap("Root/Home");
    Await(Game::IsOnMap);
    Engine::Run(1);
    LevelManager::PlayLevel(2);
    AwaitLevel(2);
    EXPECT_TRUE(IsInSight("Lid1") && IsInSight("Lid2"));
    finger.Tap("Hole0");
    finger.Tap("Lid1");
    // The hint is spent at the tap, before the lid has opened.
    EXPECT_EQ(Owned("Hint"), 0);
    Engine::Run(1);
    EXPECT_FALSE(IsInSight("Lid1"));
    finger.Tap("Lid2");
    // The video brings no reward this time, so the lid stays and a message has to be closed.
    Watch(false);
    Engine::Run(3);
    EXPECT_TRUE(IsInSight("Lid2"));
    LookAt("lid");
    finger.Tap("AdFailMessageBox/Root/Paper/Sheet/OK");
    Engine::Run(1);
    finger.Tap("Lid2");
    Watch(true);
    // The reward arrives on a board that has been begun anew, and must still open the second lid;
    // the first one stays open as well.
    Core::UI::GameScreenController::OnResetClick.Raise();
    Engine::Run(3);
    EXPECT_FALSE(IsInSight("Lid1") || IsInSight("Lid2"));
    LookAt("lids-open");
  });
}

}  // namespace
