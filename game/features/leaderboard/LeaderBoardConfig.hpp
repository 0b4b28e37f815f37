#pragma once
#include "game/foundation/Module.hpp"

// A board of invented players with whom the player can compare.
namespace PellucorGames::UlvastModule {

struct BoardItemInfo {
  std::string Name, PhotoId;  // the flag's name
  int Score = 0;
  std::string ToText() const { return Format("{0},{1},{2}", Name, PhotoId, Score); }
};

class LeaderBoardConfig : public Shared {
 public:
  List<int> singleLevelScores;  // of each level from the first on
  List<BoardItemInfo> Board;    // from the lowest score to the highest

  static Ref<LeaderBoardConfig> Load() { return Jorbitt::ConfigUtility::LoadConfig<LeaderBoardConfig>(); }

  // Indexes count from 0; those without a score are skipped.
  int CalculateScore(const List<int>& levelIndexList) const;
  // Rank 1 is the best. None beyond the board.
  const BoardItemInfo* GetItemAt(int rank) const;

  // What the board is made from when the assets are checked with `refresh` on; see BoardGenerator.
  bool refresh = false, overwrite = false, generatePhotoIds = false, generateProgressSet = false,
       generateSingleRandomProgress = false, removeUnnecessary = false, generateDistributionByRealMetrics = false,
       generateSimulatedDistribution = false, generateBoard = false;
  List<int> basicWinScores{10};
  int maxLevelCount = 399, boardLength = 200;
  float distAvg = 500, distStd = 500, maxPossiblescore = 0;
  std::string nameFilePath = DEFAULT_SAMPLES_DIR + "LeaderBoardInitialNameSet.csv",
              photoIndexFilePath = DEFAULT_SAMPLES_DIR + "LeaderBoardInitialPhotoIndexSet.csv",
              avatarIdSetFilePath = DEFAULT_SAMPLES_DIR + "LeaderBoardAvatarIdSet.csv",
              progressStatesFilePath = DEFAULT_SAMPLES_DIR + "ProgressSpace.csv",
              realTimeDataPath = DEFAULT_SAMPLES_DIR + "RealtimeData.csv",
              simulatedDataPath = DEFAULT_SAMPLES_DIR + "SimulatedData.csv",
              boardDataPath = DEFAULT_SAMPLES_DIR + "BoardData.csv";
  List<std::string> nameSet, avatarIdSet, progressSet;
  List<int> photoSelectionSet, weightedDistribution;

  void OnValidate() override;

 private:
  static inline const std::string DEFAULT_SAMPLES_DIR = "tools/leaderboard/";

  COMPONENT(LeaderBoardConfig, Shared)
};

}  // namespace PellucorGames::UlvastModule
