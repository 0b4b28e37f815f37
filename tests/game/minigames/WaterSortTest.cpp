/*
 * Plays the water sorting minigame by taps and drags, and checks how many pours its levels need.
 * The glasses on the screen are read into a plain multiset of strings, and a breadth-first search
 * over such boards works out the fewest pours from a level's first board. A test that needs a
 * level calls Play before it touches a glass, and gives the engine time after a pour, as the
 * glasses take a while to move.
 */
#include <deque>
#include <set>

#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/levels/framework/BaseCellManager.hpp"
#include "game/levels/framework/LevelManager.hpp"
#include "game/minigames/watersort/WaterSortGameController.hpp"
#include "tests/support/Ads.hpp"
#include "tests/support/Finger.hpp"

using Core::Managers::LevelManager;

namespace {

// A letter for each unit, from the bottom. In order, as the glasses' places don't matter.
using Board = std::multiset<std::string>;

constexpr size_t Room = 4;

// The extra glass is left out.
Board BoardOf(const WaterSortGameController& game) {
  Board board;
  for (auto& holder : game.Holders()) {
    if (holder->IsLocked()) continue;
    std::string glass;
    for (auto& [colour, count] : holder->Liquids()) glass.append(count, static_cast<char>('a' + colour));
    // An empty glass goes in as "", and the multiset keeps equal glasses apart, so the board's
    // size is the number of unlocked glasses.
    board.insert(glass);
  }
  return board;
}

bool HasOneColour(const std::string& glass) { return glass.find_first_not_of(glass[0]) == std::string::npos; }

// The second insert of a letter fails, so no colour may be in two glasses. They need not be full:
// {"aa", "bbbb", ""} is sorted, {"aa", "aa"} is not.
bool IsSorted(const Board& board) {
  std::set<char> colours;
  return std::all_of(board.begin(), board.end(), [&](auto& glass) {
    return glass.empty() || (HasOneColour(glass) && colours.insert(glass[0]).second);
  });
}

std::vector<Board> MovesFrom(const Board& board, bool mayMix) {
  std::vector<Board> moves;
  for (auto& from : board) {
    if (from.empty() || (from.size() == Room && HasOneColour(from))) continue;
    for (auto& to : board) {
      // Told apart by address, since two glasses may hold the same.
      if (&from == &to || to.size() == Room) continue;
      if (!to.empty() && !mayMix && to.back() != from.back()) continue;
      // One colour moved into an empty glass would give the same multiset again.
      if (to.empty() && !mayMix && HasOneColour(from)) continue;
      // In "cbb" the last letter that is not b stands at 0, so the layer is 3 - 1 = 2.
      size_t layer = from.size() - (from.find_last_not_of(from.back()) + 1);  // none below: -1
      // What finds no room stays behind: of a layer of 3, a glass that holds 2 takes 2.
      size_t count = std::min(layer, Room - to.size());
      Board next = board;
      // Erasing by iterator takes one copy; by value it would take all equal glasses.
      next.erase(next.find(from)), next.erase(next.find(to));
      next.insert(from.substr(0, from.size() - count));
      next.insert(to + std::string(count, from.back()));
      moves.push_back(next);
    }
  }
  return moves;
}

// -1: it can't be done.
int FewestMoves(const Board& start, const std::string& recipe) {
  // Boards are visited in the order of their distance from the start, so the first that meets the
  // goal has the fewest moves. With a recipe, colours may be mixed and one glass must match it
  // exactly.
  std::set<Board> known{start};
  std::deque<std::pair<Board, int>> ahead{{start, 0}};
  for (; !ahead.empty(); ahead.pop_front()) {
    auto [board, moves] = ahead.front();
    if (recipe.empty() ? IsSorted(board) : board.contains(recipe)) return moves;
    // A board is marked as known when it is queued, so none is queued twice.
    for (auto& next : MovesFrom(board, !recipe.empty()))
      if (known.insert(next).second) ahead.push_back({next, moves + 1});
  }
  return -1;
}

struct WaterSortTest : testing::Test {
  int successes = 0;
  Ref<BaseCellManager> level;
  Ref<WaterSortGameController> game;

  void Play(const std::string& id) {
    AllowLog("UIManager should not be null");
    PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
    // The listener is there before the level opens, so no success is missed.
    LevelManager::OnLevelSuccessStart.Add(NoOwner, [this] { ++successes; });
    level = ShowLevel(id)->Get<BaseCellManager>();
    game = level->object->GetDown<WaterSortGameController>();
    Engine::Run(0.5f);
  }
  // The first tap picks the glass, the second its target. The usual wait lets the pour end; a
  // shorter one leaves it under way.
  void Pour(const std::string& from, const std::string& to, float wait = 1.2f) {
    finger.Tap(from), finger.Tap(to);
    Engine::Run(wait);
  }
  static void Watch(bool toTheEnd) {
    Ads::Watch(toTheEnd);
    Engine::Run(1);
  }
};

TEST_F(WaterSortTest, GlassesStandInRows) {
  auto plain = WaterSortGameController::PositionsForHolders(5, false);
  EXPECT_EQ(plain[2].y, plain[0].y);
  EXPECT_LT(plain[3].y, plain[0].y);
  EXPECT_EQ(plain[1].x, 0);
  auto withRecipe = WaterSortGameController::PositionsForHolders(7, true);
  EXPECT_EQ(withRecipe[3].y, withRecipe[0].y);
  EXPECT_LT(withRecipe[4].y, withRecipe[0].y);
  // Six fit into one row beside a recipe; a seventh breaks it into four and the rest.
  for (auto place : WaterSortGameController::PositionsForHolders(6, true)) EXPECT_EQ(place.y, -6);
}

// Whatever a glass was doing, nothing is spilled.
TEST_F(WaterSortTest, APourMayBeCutOff) {
  Play("WaterSort2");
  auto start = BoardOf(*game);
  Pour("Glass1", "Glass4", 0.6f);
  level->object->SetActive(false);
  Engine::Run(0.5f);
  level->object->SetActive(true);
  EXPECT_EQ(Find("Glass1")->LocalAngles().z, 0);
  EXPECT_NE(BoardOf(*game), start);
  Pour("Glass2", "Glass1", 0.6f);
  finger.Tap("Reset");
  Engine::Run(1);
  EXPECT_EQ(BoardOf(*game), start);
  Pour("Glass1", "Glass4");
  EXPECT_NE(BoardOf(*game), start);
}

// Glasses fly across others, whose taps they must not take.
TEST_F(WaterSortTest, AllCanBeTappedBeforeTheFirstGlassIsBack) {
  Play("WaterSort2");
  std::vector<Vector2> places;
  for (auto name : {"Glass1", "Glass2", "Glass3", "Glass4"}) places.push_back(MiddleOf(name));
  // Ten pairs of source and target, as many pours as the shortest solution has. The places were
  // measured beforehand, because the glasses leave them.
  for (char glass : std::string("14213234232412143123")) finger.TapAt(places[glass - '1']);
  Engine::Run(10);
  EXPECT_EQ(successes, 1);
}

TEST_F(WaterSortTest, AGlassThatIsDraggedOntoAnotherPours) {
  Play("WaterSort1");
  ScriptedFinger thumb;
  thumb.Press({25, 130});  // holds the phone
  finger.Drag("Glass1", "Glass3");
  Engine::Run(1.2f);
  EXPECT_EQ(BoardOf(*game), Board({"aca", "caca", "c"}));
  finger.Drag("Glass1", "Glass2");  // full
  finger.Tap("Glass2"), finger.Drag("Glass2", "Glass1");
  Engine::Run(1.2f);
  EXPECT_EQ(BoardOf(*game), Board({"acaa", "cac", "c"}));
  level->ResetGame();
  // Glass1 pours into the glass dragged to it, so the board is the same as after the first drag.
  finger.Drag("Glass3", "Glass1");  // the empty one is held under it
  Engine::Run(1.2f);
  EXPECT_EQ(BoardOf(*game), Board({"aca", "caca", "c"}));
}

TEST_F(WaterSortTest, AVideoUnlocksTheExtraGlass) {
  Ads::Begin();
  Play("WaterSort4");
  auto glasses = BoardOf(*game).size();
  finger.Tap("Glass7");
  Watch(false);
  EXPECT_EQ(BoardOf(*game).size(), glasses);
  finger.Tap("Glass7");
  // A reset while the video runs must not cost the reward.
  level->ResetGame();
  Watch(true);
  EXPECT_EQ(BoardOf(*game).size(), glasses + 1);
  level->ResetGame();
  EXPECT_EQ(BoardOf(*game).size(), glasses + 1);
}

TEST_F(WaterSortTest, AVideoMayOutlastTheLevel) {
  Ads::Begin();
  Play("WaterSort4");
  finger.Tap("Glass7");
  // Nothing is compared afterwards: the video's answer just has to cope with a level that is gone.
  Destroy(level->object->Parent());
  Watch(true);
}

struct WaterBoardTest : WaterSortTest, testing::WithParamInterface<std::pair<const char*, int>> {};

TEST_P(WaterBoardTest, CanBeSolved) {
  auto [id, fewest] = GetParam();
  Play(id);
  std::string recipe;
  for (auto& [colour, count] : game->Recipe()) recipe.append(count, static_cast<char>('a' + colour));
  // An exact number also notices a level that has become easier or harder; one without a solution
  // gives -1.
  EXPECT_EQ(FewestMoves(BoardOf(*game), recipe), fewest);
}

INSTANTIATE_TEST_SUITE_P(Levels, WaterBoardTest,
                         testing::Values(std::pair{"WaterSort1", 7}, std::pair{"WaterSort2", 10},
                                         std::pair{"WaterSort3", 3}, std::pair{"WaterSort4", 14},
                                         std::pair{"WaterSort5", 17}, std::pair{"WaterSort6", 4},
                                         std::pair{"WaterSort7", 20}),
                         [](auto& level) { return level.param.first; });

}  // namespace
