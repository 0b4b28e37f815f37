#pragma once

// Offers of the map that have no source of values yet: those who ask are told that there are none.
namespace Core {

class FreeMapRewardVersionHelper {
 public:
  bool IsEnabled() const { return isEnabled; }
  void Update() { isEnabled = false; }

 private:
  bool isEnabled = false;
};

class LeaderBoardHelper {
 public:
  bool IsLeaderBoardTime() const { return false; }
  void CheckForLeaderBoardCase(int openedLevel) { (void)openedLevel; }
};

}  // namespace Core
