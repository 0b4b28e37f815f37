#pragma once
#include "game/features/leaderboard/LeaderBoardConfig.hpp"

namespace PellucorGames::UlvastModule {

// Makes the board from files of names, flags and scores, for who looks after the game's content. To do it anew, set
// "refresh" and the switches of the steps in assets/Config/LeaderBoardConfig.json and run `play --check`: the file then
// has the new board, and the switches are off. Each step that is off takes what its own file has, if there is one.
class BoardGenerator {
 public:
  explicit BoardGenerator(LeaderBoardConfig& config) : config(config) {}
  void Run();

 private:
  void Refresh();
  void PreparePhotoIds();
  void PrepareProgress();
  void PrepareDistributionByRealMetrics();
  void PrepareSimulatedDistribution();
  void PrepareBoard();

  bool Makes(bool isOn, const std::string& file) const;
  List<int> FirstScores();
  int PlayedScore(const List<int>& scores, const List<int>& metrics) const;
  List<int> NameIndexes() const;
  void Save() const;

  LeaderBoardConfig& config;
};

}  // namespace PellucorGames::UlvastModule
