/*
 * Turns text files of names, scores and shares into a ranked board and writes the configuration
 * back as JSON. The steps share the configuration and depend on their order: photos are counted by
 * names, distributions are drawn from the progress lines, and the board joins names, photos and
 * scores. A step makes its data and writes its file, or else reads the file if there is one.
 * Switches are read with exchange, which turns them off in the same move.
 */
#include "game/features/leaderboard/BoardGenerator.hpp"

#include "engine/assets/Assets.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Json.hpp"
#include "engine/data/Random.hpp"
#include "game/features/leaderboard/RandomUtil.hpp"

namespace PellucorGames::UlvastModule {

namespace {

int ToNumber(const std::string& text) {
  int32_t number = 0;
  if (!ParseInt(text, number)) throw BadFormat("this is no number: " + text);
  return number;
}

List<int> ReadNumbers(const std::string& file) {
  List<int> numbers;
  for (auto& line : Files::ReadLines(file)) numbers.push_back(ToNumber(line));
  return numbers;
}

List<std::string> ToTexts(const List<int>& numbers) {
  List<std::string> texts;
  for (int number : numbers) texts.push_back(std::to_string(number));
  return texts;
}

void WriteNumbers(const std::string& file, const List<int>& numbers) {
  Files::Write(file, Join(ToTexts(numbers), "\n"));
}

int Sum(const List<int>& numbers) { return std::accumulate(numbers.begin(), numbers.end(), 0); }

}  // namespace

void BoardGenerator::Run() {
  if (std::exchange(config.removeUnnecessary, false))
    config.nameSet.clear(), config.photoSelectionSet.clear(), config.weightedDistribution.clear();
  // The switch goes off even when the name file is missing, since exchange comes before that test.
  if (std::exchange(config.refresh, false) && Files::Exists(config.nameFilePath)) Refresh();
  // Comes last: if a step throws, the configuration file keeps its switches and its former board.
  Save();
}

void BoardGenerator::Refresh() {
  config.nameSet = Files::ReadLines(config.nameFilePath);
  PreparePhotoIds();
  PrepareProgress();
  PrepareDistributionByRealMetrics();
  // Runs after the real metrics and replaces their distribution if its own file exists or is made.
  PrepareSimulatedDistribution();
  PrepareBoard();
}

// A file that is there is only made again when that is wanted.
bool BoardGenerator::Makes(bool isOn, const std::string& file) const {
  return isOn && (config.overwrite || !Files::Exists(file));
}

void BoardGenerator::PreparePhotoIds() {
  // The overwrite switch does not count here: an existing index file is kept and read below.
  bool isNew = std::exchange(config.generatePhotoIds, false) && !Files::Exists(config.photoIndexFilePath);
  auto& selection = config.photoSelectionSet;
  selection.clear();
  if (Files::Exists(config.avatarIdSetFilePath)) config.avatarIdSet = Files::ReadLines(config.avatarIdSetFilePath);
  if (config.avatarIdSet.empty()) throw InvalidOperation("avatarIdSet is empty");
  if (isNew) {
    for (int i = 0; i < config.nameSet.Count(); ++i) selection.push_back(Random::Below(config.avatarIdSet.Count()));
    WriteNumbers(config.photoIndexFilePath, selection);
  } else if (Files::Exists(config.photoIndexFilePath)) {
    selection = ReadNumbers(config.photoIndexFilePath);
    if (selection.Count() != config.nameSet.Count())
      LogOf("LeaderBoardConfig").Warn("PhotoIndex Set has inconsistent number of elements");
  }
}

void BoardGenerator::PrepareProgress() {
  auto& progress = config.progressSet;
  auto& scores = config.singleLevelScores;
  // The scores drawn here also stay in singleLevelScores, from which CalculateScore adds up. While
  // this is on, generateProgressSet is not looked at and keeps its value.
  if (std::exchange(config.generateSingleRandomProgress, false)) {
    scores.clear();
    for (int i = 0; i < config.maxLevelCount; ++i)
      scores.push_back(config.basicWinScores[Random::Below(config.basicWinScores.Count())]);
    progress = ToTexts(scores);
    WriteNumbers(config.progressStatesFilePath, scores);
  } else if (std::exchange(config.generateProgressSet, false)) {
    // Each level gets the same line of possible scores: 10 and 20 make "10,20", of which
    // FirstScores takes 10.
    progress.assign(static_cast<size_t>(config.maxLevelCount), Join(ToTexts(config.basicWinScores), ","));
    Files::Write(config.progressStatesFilePath, Join(progress, "\n"));
  } else if (Files::Exists(config.progressStatesFilePath)) {
    progress = Files::ReadLines(config.progressStatesFilePath);
  }
}

// The first possible score of each level.
List<int> BoardGenerator::FirstScores() {
  List<int> scores;
  for (auto& line : config.progressSet) scores.push_back(ToNumber(SplitEntries(line, ",")[0]));
  // PrepareSimulatedDistribution takes this sum as its upper end.
  config.maxPossiblescore = static_cast<float>(Sum(scores));
  return scores;
}

// From how many of a hundred players pass each level.
void BoardGenerator::PrepareDistributionByRealMetrics() {
  auto& file = config.realTimeDataPath;
  if (Makes(std::exchange(config.generateDistributionByRealMetrics, false), file)) {
    List<int> shares;
    for (int i = 0; i < config.maxLevelCount; ++i)
      shares.push_back(std::max(static_cast<int>(RandomUtil::NormalRandom(config.distAvg, config.distStd)), 0));
    // Sorting from the back puts the largest share first, so a later level never has a larger
    // share than an earlier one.
    std::sort(shares.rbegin(), shares.rend());
    // A run that makes this file stops here; the distribution is drawn from it when a later run
    // reads it.
    return WriteNumbers(file, shares);
  }
  if (!Files::Exists(file)) return;
  auto shares = ReadNumbers(file);
  auto scores = FirstScores();
  config.weightedDistribution.clear();
  for (int i = 0; i < config.boardLength; ++i) config.weightedDistribution.push_back(PlayedScore(scores, shares));
  // The board takes the scores in this order and GetItemAt counts ranks from its end, so they have
  // to rise.
  std::sort(config.weightedDistribution.begin(), config.weightedDistribution.end());
}
int BoardGenerator::PlayedScore(const List<int>& scores, const List<int>& shares) const {
  int score = 0;
  // Each level is drawn on its own: a share of 40 passes when the draw is 0.4 or less, and a
  // failed level does not end the count. Levels beyond the shorter list give nothing.
  for (int i = 0; i < std::min(scores.Count(), shares.Count()); ++i)
    if (static_cast<float>(shares[i]) / 100 >= Random::Real01()) score += scores[i];
  return score;
}

// Evenly from a first win to all levels.
void BoardGenerator::PrepareSimulatedDistribution() {
  auto& file = config.simulatedDataPath;
  if (Makes(std::exchange(config.generateSimulatedDistribution, false), file)) {
    auto scores = FirstScores();
    auto first = std::find_if(scores.begin(), scores.end(), [](int score) { return score != 0; });
    float low = first == scores.end() ? 0 : static_cast<float>(*first);
    // With 399 levels of 10 and 200 rows, low is 10 and step 19.9: the first row draws from 10 to
    // 29.9, the last from 3970.1 to 3990. The ranges follow one another, so the list needs no
    // sorting.
    float step = (config.maxPossiblescore - low) / static_cast<float>(config.boardLength);
    config.weightedDistribution.clear();
    for (int i = 0; i < config.boardLength; ++i) {
      float from = low + step * static_cast<float>(i);
      config.weightedDistribution.push_back(static_cast<int>(Random::Real(from, from + step)));
    }
    WriteNumbers(file, config.weightedDistribution);
  } else if (Files::Exists(file)) {
    config.weightedDistribution = ReadNumbers(file);
  }
}

void BoardGenerator::PrepareBoard() {
  auto& file = config.boardDataPath;
  auto& board = config.Board;
  List<std::string> lines;
  if (Makes(std::exchange(config.generateBoard, false), file)) {
    auto& scores = config.weightedDistribution;
    auto names = NameIndexes();
    board.clear();
    for (int i = 0; i < config.boardLength; ++i) {
      // Spreads the scores over the rows in their order: with 100 scores for 200 rows, rows 6 and
      // 7 both take index 3. The product is 64 bits wide so that it cannot overflow.
      int score = scores[static_cast<int>(int64_t(i) * scores.Count() / config.boardLength)];
      // One index picks both name and photo, so photoSelectionSet needs an entry for each name.
      board.push_back({config.nameSet[names[i]], config.avatarIdSet[config.photoSelectionSet[names[i]]], score});
      lines.push_back(board.back().ToText());
    }
    Files::Write(file, Join(lines, "\n"));
  } else if (Files::Exists(file)) {
    board.clear();
    for (auto& line : Files::ReadLines(file)) {
      auto parts = SplitEntries(line, ",");
      board.push_back({parts[0], parts[1], ToNumber(parts[2])});
    }
  }
}

// One for each row; of too few names some come again.
List<int> BoardGenerator::NameIndexes() const {
  int names = config.nameSet.Count(), wanted = config.boardLength;
  // Without names the loop below would ask for 0 indexes again and again and not end.
  if (names == 0) throw InvalidOperation("there are no names for the board");
  if (names < wanted)
    LogOf("LeaderBoardConfig").Warn("Given name set is smaller than board length: " + std::to_string(wanted));
  List<int> indexes;
  // With 80 names for 200 rows, the rounds ask for 80, 80 and 40.
  while (indexes.Count() < wanted)
    for (int index : RandomUtil::GetRandomIndexSet(names, std::min(wanted - indexes.Count(), names)))
      indexes.push_back(index);
  return indexes;
}

// What differs from a new configuration, a member or a row of the board on each line.
void BoardGenerator::Save() const {
  auto file = Assets::Find("Config/LeaderBoardConfig", {".json"});
  if (file.empty()) return;
  auto& table = *Table::Of(typeid(LeaderBoardConfig));
  auto usual = ToJson(table, New<LeaderBoardConfig>().Get()), now = ToJson(table, &config);
  List<std::string> members;
  for (auto& [name, value] : now.items()) {
    // A switch that has gone off equals its default and so drops out of the file.
    if (value == usual[name]) continue;
    List<std::string> rows;
    if (name == "Board")
      for (auto& row : value) rows.push_back("\n    " + row.dump());
    members.push_back("  \"" + name + "\": " + (rows.empty() ? value.dump() : "[" + Join(rows, ",") + "\n  ]"));
  }
  Files::Write(file, "{\n" + Join(members, ",\n") + "\n}\n");
}

}  // namespace PellucorGames::UlvastModule
