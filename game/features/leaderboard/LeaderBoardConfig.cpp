/*
 * Holds the board and the level scores and answers questions of score and rank. During an asset
 * check it hands itself to the generator, which fills in the same members that the lookups read.
 */
#include "game/features/leaderboard/LeaderBoardConfig.hpp"

#include "engine/assets/Assets.hpp"
#include "game/features/leaderboard/BoardGenerator.hpp"

namespace PellucorGames::UlvastModule {

RECORD(BoardItemInfo, Name, PhotoId, Score)
FIELDS(LeaderBoardConfig, refresh, overwrite, generatePhotoIds, generateProgressSet, generateSingleRandomProgress,
       removeUnnecessary, generateDistributionByRealMetrics, generateSimulatedDistribution, generateBoard,
       basicWinScores, maxLevelCount, boardLength, distAvg, distStd, maxPossiblescore, nameFilePath, photoIndexFilePath,
       avatarIdSetFilePath, progressStatesFilePath, realTimeDataPath, simulatedDataPath, boardDataPath,
       singleLevelScores, Board, nameSet, photoSelectionSet, avatarIdSet, progressSet, weightedDistribution)

int LeaderBoardConfig::CalculateScore(const List<int>& levelIndexList) const {
  if (singleLevelScores.empty()) throw InvalidOperation("Single Level Scores are not implemented!");
  int score = 0;
  for (int index : levelIndexList)
    if (index >= 0 && index < singleLevelScores.Count()) score += singleLevelScores[index];
  return score;
}

const BoardItemInfo* LeaderBoardConfig::GetItemAt(int rank) const {
  // The board rises, so the best is at the end: of 200 entries, rank 1 is index 199 and rank 200
  // is index 0. The pointer leads into Board, so it must not be kept across a change of the list.
  return rank >= 1 && rank <= Board.Count() ? &Board[Board.Count() - rank] : nullptr;
}

// Never while the game is played.
void LeaderBoardConfig::OnValidate() {
  if (Assets::isChecking && (refresh || removeUnnecessary)) BoardGenerator(*this).Run();
}

}  // namespace PellucorGames::UlvastModule
