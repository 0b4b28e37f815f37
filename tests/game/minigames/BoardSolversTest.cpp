/*
 * Shows that the boards of several minigames can be solved, by search, by their hints or by hand.
 * The fixture opens a level and counts successes. For fruits and sliding shapes the scene is read
 * into plain values, and a breadth-first search over these must need exactly the number of moves
 * noted for the level. Drawing and number boards are checked against their own hints, and the dot
 * boards are played with a finger that keeps a little beside the given lines.
 */
#include <algorithm>
#include <deque>
#include <map>
#include <set>

#include "engine/physics2d/Collider.hpp"
#include "engine/scene/Scene.hpp"
#include "game/foundation/PrefsExt.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/levels/gameplay/GameScreenController.hpp"
#include "game/minigames/RevealedLine.hpp"
#include "game/minigames/drawing/SplineShape.hpp"
#include "game/minigames/fruitsort/Awning.hpp"
#include "game/minigames/numberchain/NumberChainBlock.hpp"
#include "game/minigames/reverseblocks/ExitGateBehaviour.hpp"
#include "tests/support/Finger.hpp"

using Core::Managers::LevelManager;

namespace {

// The success count runs on through all levels that one test opens; Open does not reset it.
struct BoardSolversTest : testing::Test {
  int successes = 0;
  Ref<SceneObject> level;

  void SetUp() override {
    AllowLog("UIManager should not be null");
    PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
    LevelManager::OnLevelSuccessStart.Add(NoOwner, [this] { ++successes; });
  }
  void Open(const std::string& id) {
    // The parent goes too, and two steps let the old level disappear before the next one is built
    // and searched for objects.
    if (level) Destroy(level->Parent()), Engine::Step(2);
    // Static, so the value from the level before would still hold for the new one.
    LevelManager::IsLevelFinalized = false;
    level = ShowLevel(id);
    Engine::Run(0.2f);
  }
};

// The fewest moves from a state to one that is wanted; -1: there are none.
template <class State, class Moves, class Test>
int FewestMoves(const State& start, Moves movesFrom, Test isWanted) {
  std::set<State> known{start};
  std::deque<std::pair<State, int>> ahead{{start, 0}};
  // States are taken in order of their distance, so the first wanted one has the fewest moves; a
  // start that is wanted already gives 0. Each state is noted as known when it is queued, which
  // keeps moves back and forth from going on for ever.
  for (; !ahead.empty(); ahead.pop_front()) {
    auto [state, moves] = ahead.front();
    if (isWanted(state)) return moves;
    for (auto& next : movesFrom(state))
      if (known.insert(next).second) ahead.push_back({next, moves + 1});
  }
  return -1;
}

TEST_F(BoardSolversTest, FruitsCanBeSorted) {
  using Stalls = std::vector<std::string>;  // a letter for each fruit, from the top
  for (auto [id, fewest] : {std::pair{"Sort1", 6}, {"Sort2", 11}, {"Sort3", 12}}) {
    SCOPED_TRACE(id);
    Open(id);
    auto awnings = level->GetAllDown<Awning>();
    auto letter = [](FruitType type) { return static_cast<char>('a' + static_cast<int>(type)); };
    Stalls start;
    for (auto& awning : awnings) {
      start.emplace_back();
      for (auto& fruit : awning->Fruits()) start.back() += letter(fruit->Type);
    }
    // The kind a stall accepts next: that of its last fruit or, when empty, its own type. An empty
    // Joker stall takes whatever comes, so the answer is the offered fruit itself.
    auto kindOf = [&](const Stalls& stalls, size_t i, char first) {
      auto& awning = *awnings[static_cast<int>(i)];
      return !stalls[i].empty() ? stalls[i].back() : awning.Type == FruitType::Joker ? first : letter(awning.Type);
    };
    auto moves = [&](const Stalls& stalls) {
      std::vector<Stalls> result;
      for (size_t from = 0; from < stalls.size(); ++from)
        for (size_t i = 0; i < stalls[from].size(); ++i)
          for (size_t to = 0; to < stalls.size(); ++to) {
            char first = stalls[from][i];
            // Only the first fruit taken has to fit; all behind it go along. From "abb" with i =
            // 1, "bb" moves to a stall that ends in b, and "a" stays. A locked stall receives
            // nothing but may still give.
            if (from == to || awnings[static_cast<int>(to)]->IsLocked || kindOf(stalls, to, first) != first) continue;
            result.push_back(stalls);
            result.back()[to] += stalls[from].substr(i);
            result.back()[from].resize(i);
          }
      return result;
    };
    // Each stall in use must hold a single kind, its own type or, for a Joker, that of its first
    // fruit. Exactly four may be in use, so a kind spread over a fifth stall does not count as
    // sorted.
    auto isSorted = [&](const Stalls& stalls) {
      int used = 0;
      for (size_t i = 0; i < stalls.size(); ++i) {
        if (stalls[i].empty()) continue;
        ++used;
        auto type = awnings[static_cast<int>(i)]->Type;
        char kind = type == FruitType::Joker ? stalls[i][0] : letter(type);
        if (stalls[i].find_first_not_of(kind) != std::string::npos) return false;
      }
      return used == 4;
    };
    EXPECT_EQ(FewestMoves(start, moves, isSorted), fewest);
  }
}

// A small one that can leave may always leave first, so only the moves that make room are looked for.
TEST_F(BoardSolversTest, SmallOnesGetOutOfTheYard) {
  using Cell = std::pair<int, int>;
  using Yard = std::vector<std::set<Cell>>;  // the cells of each shape; none: it has left
  constexpr int Columns = 6, Rows = 5;
  constexpr Cell Exit{Columns - 1, Rows / 2};
  for (auto [id, fewest] : {std::pair{"Slide1", 1}, {"Slide2", 2}, {"Slide3", 3}}) {
    SCOPED_TRACE(id);
    Open(id);
    Yard start;
    std::vector<bool> isSmall;
    auto yard = Find("Yard");
    for (auto& body : level->GetAllDown<Body2D>()) {
      start.emplace_back();
      for (auto& cell : body->object->GetAllDown<BoxCollider>()) {
        // Cells are 100 units wide and the yard has its origin in the middle, so half the grid is
        // added to count from 0: (-250, -200) becomes (0, 0), and (250, 0) becomes (5, 2), the
        // exit.
        Vector2 place = yard->ToLocal(cell->object->WorldPosition()) / 100;
        start.back().insert({std::lround(place.x + 2.5f), std::lround(place.y + 2)});
      }
      isSmall.push_back(body->object->GetDown<BoxCollider>()->object->tag == "Target");
    }
    // All places a shape can reach in steps of one cell while the others stand still, its present
    // place included. A slide round corners is therefore one move, not several. A shape never
    // blocks itself, so it may step onto cells it covers now.
    auto waysOf = [&](const Yard& yard, size_t shape) {
      auto isFree = [&](Cell cell) {
        for (size_t i = 0; i < yard.size(); ++i)
          if (i != shape && yard[i].contains(cell)) return false;
        return cell.first >= 0 && cell.first < Columns && cell.second >= 0 && cell.second < Rows;
      };
      std::set<std::set<Cell>> places{yard[shape]};
      for (std::deque<std::set<Cell>> row{yard[shape]}; !row.empty(); row.pop_front())
        for (auto [x, y] : {Cell{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
          std::set<Cell> next;
          for (auto& cell : row.front()) next.insert({cell.first + x, cell.second + y});
          if (std::all_of(next.begin(), next.end(), isFree) && places.insert(next).second) row.push_back(next);
        }
      return places;
    };
    // Takes out each small shape that can bring a cell onto the exit, at no cost in moves. The
    // yard comes by value, so the caller's state stays as it was.
    auto leave = [&](Yard yard) {
      for (size_t i = 0; i < yard.size(); ++i) {
        if (!isSmall[i] || yard[i].empty()) continue;
        for (auto& place : waysOf(yard, i))
          if (place.contains(Exit)) {
            yard[i].clear();
            // The loop's increment wraps this to 0, and the search starts again with the room just
            // won. It ends because every restart leaves one shape fewer.
            i = static_cast<size_t>(-1);  // others may follow
            break;
          }
      }
      return yard;
    };
    auto moves = [&](const Yard& yard) {
      std::vector<Yard> result;
      for (size_t i = 0; i < yard.size(); ++i)
        for (auto& place : yard[i].empty() ? std::set<std::set<Cell>>() : waysOf(yard, i)) {
          Yard next = yard;
          next[i] = place;
          result.push_back(leave(next));
        }
      return result;
    };
    auto isSolved = [&](const Yard& yard) {
      for (size_t i = 0; i < yard.size(); ++i)
        if (isSmall[i] && !yard[i].empty()) return false;
      return true;
    };
    // The start goes through leave as well, so that only moves made to clear the way are counted.
    EXPECT_EQ(FewestMoves(leave(start), moves, isSolved), fewest);
  }
}

TEST_F(BoardSolversTest, TheHintDrawsEachFigureInOneStroke) {
  constexpr float Speed = 2;
  Core::Utility::PrefsExt::SetBool("PlayerPrefKeyDrawSarnixTutorialPlayed", true);  // else a hand shows the first one
  for (int i = 1; i <= 6; ++i) {
    Open("Stroke" + std::to_string(i));
    SCOPED_TRACE(level->name);
    std::map<std::string, int> ends;
    float length = 0;
    auto paths = level->GetDown<SplineShape>()->Paths();
    for (auto& path : paths) {
      ++ends[path.A], ++ends[path.B];
      for (int k = 1; k < path.way.Count(); ++k) length += (path.way[k] - path.way[k - 1]).Length();
    }
    // A connected figure can be drawn in one stroke only if at most two nodes have an odd number
    // of lines. A square with one diagonal has two such corners and passes; with both diagonals
    // crossing without a node it has four.
    EXPECT_LE(std::count_if(ends.begin(), ends.end(), [](auto& node) { return node.second % 2 == 1; }), 2);
    Core::UI::GameScreenController::OnCustomHint.Raise("");
    // The time is enough for every path once: a length of 6 takes 3 seconds, and 0.4 are to spare.
    // A hint that went over a path again would be late for the checks, which want all lines drawn
    // now and all cleared half a second later.
    Engine::Run(length / Speed + 0.4f);
    for (auto& path : paths) EXPECT_FALSE(Find(path.Id())->Get<RevealedLine>()->points.empty()) << path.Id();
    Engine::Run(0.5f);
    for (auto& path : paths) EXPECT_TRUE(Find(path.Id())->Get<RevealedLine>()->points.empty()) << "no path twice";
  }
}

TEST_F(BoardSolversTest, TheHintCountsThroughAllBlocks) {
  for (int i = 1; i <= 6; ++i) {
    Open("Number" + std::to_string(i));
    SCOPED_TRACE(level->name);
    auto blocks = level->GetAllDown<NumberChainBlock>();
    std::sort(blocks.begin(), blocks.end(), [](auto& a, auto& b) { return a->HintIndex() < b->HintIndex(); });
    EXPECT_TRUE(blocks[0]->IsStarterBlock());
    for (int k = 0; k < blocks.Count(); ++k) {
      // Blocks are counted from 1 and k from 0, so a block fixed to 4 must come fourth in the
      // hint. Blocks without a fixed number only have to touch the one before.
      if (blocks[k]->HasLockedIndex()) EXPECT_EQ(blocks[k]->GetLockedIndex(), k + 1);
      if (k > 0) EXPECT_TRUE(blocks[k]->IsMyNeighbor(blocks[k - 1])) << k + 1;
    }
  }
}

// No hand is more exact than a millimetre.
TEST_F(BoardSolversTest, FingersThatFollowTheHintJoinAllTwins) {
  // The finger runs this far beside each line, in all four directions in turn.
  constexpr float Off = 16;
  int solved = 0;
  for (int i = 1; i <= 6; ++i)
    for (Vector2 aside : {Vector2{Off, 0}, Vector2{0, Off}, Vector2{-Off, 0}, Vector2{0, -Off}}) {
      Open("Dots" + std::to_string(i));
      SCOPED_TRACE(level->name);
      for (auto& tube : level->GetAllDown<RevealedLine>()) {
        Vector2 start = tube->object->ToWorld(tube->way[0]);
        finger.Press(start + aside);
        for (auto& place : tube->way) finger.MoveTo(Vector2(tube->object->ToWorld(place)) + aside, 0.05f);
        finger.Lift();
        // The side changes with every line, so two neighbours can come nearer by twice the offset,
        // 32 in all.
        aside = aside * -1;  // one line comes nearer to the next
      }
      // Each board must succeed exactly once, so the count rises by one per opening, up to 24 for
      // six boards and four sides.
      EXPECT_EQ(successes, ++solved);
    }
}

}  // namespace
