#include <map>
#include <set>

#include "engine/scene/Scene.hpp"
#include "game/foundation/glimmet/TableLocalizeService.hpp"
#include "game/minigames/maze/MazePicture.hpp"
#include "game/minigames/tapaway/TapAwayCellManager.hpp"
#include "tests/support/Finger.hpp"

namespace {

using Cell = std::pair<int, int>;

// A ball that rolls to the next wall, and what it paints on its way.
struct Maze {
  explicit Maze(const std::string& level) : map(Assets::Load<Texture>("Levels/" + level + "/Map")) {
    map->Finish();
    for (int x = 0; x < map->Width(); ++x)
      for (int y = 0; y < map->Height(); ++y) {
        auto kind = MazePicture::KindAt(*map, {x, y});
        if (kind == MazePicture::Kind::Tile) tiles.insert({x, y});
        if (kind == MazePicture::Kind::Player) start = {x, y};
      }
  }
  bool IsRoad(Cell cell) const { return tiles.contains(cell) || cell == start; }
  std::vector<Cell> Roll(Cell from, char direction) const {
    auto step = MazePicture::Step(direction);
    std::vector<Cell> way;
    for (Cell next = from; IsRoad(next = {next.first + step.x, next.second + step.y});) way.push_back(next);
    return way;
  }
  // The shortest row of swipes to one that does what is wanted; empty if there is none.
  template <class F>
  std::string Find(Cell from, F isWanted) const {
    std::map<Cell, std::string> ways{{from, ""}};
    for (std::vector<Cell> row{from}; !row.empty(); row.erase(row.begin()))
      for (char direction : {'N', 'E', 'S', 'W'}) {
        auto way = Roll(row[0], direction);
        if (way.empty()) continue;
        auto swipes = ways[row[0]] + direction;
        if (isWanted(way)) return swipes;
        if (ways.try_emplace(way.back(), swipes).second) row.push_back(way.back());
      }
    return "";
  }

  Ref<Texture> map;
  std::set<Cell> tiles;
  Cell start;
};

// Step by step it goes on with those attempts that have painted most.
int SwipesFor(const Maze& maze) {
  constexpr size_t Attempts = 6000;
  constexpr int Patience = 60;
  using Attempt = std::tuple<int, std::vector<bool>, Cell>;  // how many tiles are white, which, and the ball's place
  auto numberOf = [&](Cell cell) { return cell.first + cell.second * maze.map->Width(); };
  std::vector<bool> all(maze.map->pixels.size());
  for (auto& tile : maze.tiles) all[numberOf(tile)] = true;
  std::set<Attempt> row{{static_cast<int>(maze.tiles.size()), all, maze.start}};
  for (int swipes = 1; swipes < Patience; ++swipes) {
    std::set<Attempt> next;
    for (auto& [count, white, place] : row)
      for (char direction : {'N', 'E', 'S', 'W'}) {
        auto way = maze.Roll(place, direction);
        if (way.empty()) continue;
        Attempt attempt{count, white, way.back()};
        auto& [left, tiles, end] = attempt;
        for (auto& cell : way) left -= tiles[numberOf(cell)], tiles[numberOf(cell)] = false;
        if (left == 0) return swipes;
        next.insert(std::move(attempt));
      }
    row = {next.begin(), std::next(next.begin(), static_cast<int>(std::min(Attempts, next.size())))};
  }
  return 0;
}

// Whatever the player does, the ball can still get to every tile: there is nothing to begin anew with.
TEST(Solvable, NoMazeCanBeLost) {
  struct {
    const char* level;
    int swipes;  // that suffice
  } mazes[] = {{"MazeGarden1", 7}, {"MazeGarden2", 10}, {"MazeCandy1", 14},
               {"MazeCandy2", 17}, {"MazeSpace1", 20},  {"MazeSpace2", 26}};
  for (auto& [level, swipes] : mazes) {
    SCOPED_TRACE(level);
    Maze maze(level);
    std::set<Cell> stops{maze.start};
    for (std::vector<Cell> row{maze.start}; !row.empty(); row.erase(row.begin()))
      for (char direction : {'N', 'E', 'S', 'W'})
        if (auto way = maze.Roll(row[0], direction); !way.empty() && stops.insert(way.back()).second)
          row.push_back(way.back());
    for (auto& tile : maze.tiles)
      for (auto& stop : stops)
        EXPECT_NE(maze.Find(stop, [&](auto& way) { return std::find(way.begin(), way.end(), tile) != way.end(); }), "")
            << "from " << stop.first << ", " << stop.second << " to " << tile.first << ", " << tile.second;
    EXPECT_EQ(SwipesFor(maze), swipes);
  }
}

// A block whose way is free can always go first, so it is enough to take away free ones until none is left.
TEST(Solvable, EveryBlockWithAnArrowGetsOut) {
  AllowLog("UIManager should not be null");
  PellucorGames::GlimmetModule::GlimmetTableBridge::Inject();
  for (int level = 1; level <= 6; ++level) {
    auto shown = ShowLevel("ArrowBlocks" + std::to_string(level));
    SCOPED_TRACE(shown->name);
    Engine::Step();
    auto cellOf = [](const SceneObject& object) {
      auto [x, y, z] = object.WorldPosition();
      return Cell(std::lround(x / 2.3f * 2), std::lround(y));  // two a cell
    };
    std::map<Cell, Cell> blocks;  // place and direction
    std::set<Cell> motors;
    for (auto& item : FindAll<TapItemBehaviour>()) {
      constexpr Cell Ways[] = {{1, 0}, {-1, 0}, {0, -1}, {0, 1}};
      blocks[cellOf(*item->object)] = Ways[static_cast<int>(item->Info().Direction)];
    }
    for (auto& saw : FindAll<Collider>())
      if (saw->object->tag == TapAway::SawControllerTag) motors.insert(cellOf(*saw->object));
    int count = static_cast<int>(blocks.size());
    auto isFree = [&](auto& block) {
      Cell next = block.first;
      for (int i = 0; i < 40; ++i) {
        next = {next.first + block.second.first, next.second + block.second.second};
        if (blocks.contains(next) || motors.contains(next)) return false;
      }
      return true;
    };
    while (std::erase_if(blocks, isFree) > 0) continue;
    EXPECT_EQ(blocks.size(), 0u);
    EXPECT_LE(count, shown->Get<TapAwayCellManager>()->GetController()->GetRemainingTapCount());
    Destroy(shown->Parent());
    Engine::Step(2);
  }
}

}  // namespace
