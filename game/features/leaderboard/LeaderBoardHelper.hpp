#pragma once

namespace Core {

// Opens the board for the player. It is due nowhere on the map yet.
class LeaderBoardHelper {
 public:
  bool IsLeaderBoardTime() const { return false; }
  void CheckForLeaderBoardCase(int openedLevel) { (void)openedLevel; }
  // Whether the board has opened, with the rank that the player's passed levels give.
  static bool InitiateLeaderBoard();
};

}  // namespace Core
