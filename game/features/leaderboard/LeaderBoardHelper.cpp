/*
 * Opens the leaderboard popup with the player's current rank and the rank kept in the preferences,
 * which falls back to last place. A missing config or popup gives false.
 */
#include "game/features/leaderboard/LeaderBoardHelper.hpp"

#include "engine/data/Preferences.hpp"
#include "game/features/leaderboard/LeaderBoardController.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/ui/UIManager.hpp"

namespace Core {

using UI::LeaderBoardConfig;
using UI::LeaderBoardController;

namespace {

// Needs the rows in rising order of score. With scores 10, 20, 30, a player with 20 stops at the
// second row and gets rank 2; with 35 no row stops the loop and rank 1 comes back.
int RankOf(int score, const LeaderBoardConfig& config) {
  int rank = config.Board.Count();
  for (auto& row : config.Board) {
    if (row.Score >= score) return rank;
    --rank;
  }
  return 1;
}

}  // namespace

bool LeaderBoardHelper::InitiateLeaderBoard() {
  auto config = LeaderBoardConfig::Load();
  if (!config) return false;
  List<int> passed;
  for (auto& level : Managers::ProfileManager::Instance()->CurrentUser().PassedLevels) passed.push_back(level.LN - 1);
  int rank = RankOf(config->CalculateScore(passed), *config);
  int lastRank = Preferences::GetInt(LeaderBoardController::PlayerPrefRank, config->Board.Count());
  auto popup = UI::UIManager::Instance()->SetGuiState(GuiState::LeaderBoard).As<LeaderBoardController>();
  if (popup) popup->Initialize(rank, lastRank);
  return static_cast<bool>(popup);
}

}  // namespace Core
