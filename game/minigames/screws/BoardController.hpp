#pragma once
#include "game/minigames/screws/HintLidController.hpp"
#include "game/minigames/screws/HoleController.hpp"

// The board, its screws and everything that is screwed to it. Holes go by their number.
class BoardController : public HoledTileController {
 public:
  float HoleRadius() const { return _holeRadius; }
  bool IsScrewed(int hole) const { return _holeControllers[hole]->IsScrewed(); }
  // Into another hole; into its own one it is put back. What is refused changes nothing.
  bool CarryScrew(int sourceHoleIndex, int targetHoleIndex);
  // Whether a screw may go there now.
  bool CheckHoleIfEmpty(int targetHoleIndex) const;
  // Only lifts it.
  void Unscrew(int targetHoleIndex) { _holeControllers[targetHoleIndex]->Screw()->StartUnscrewAnim(); }
  // A lifted one can't go where the player wants it.
  void Refuse(int screwedHole) { _holeControllers[screwedHole]->Screw()->ShakeHead(); }
  // Whoever pulls at a thing sees the screws in it.
  void ShowWhatHolds(Vector2 place) const;
  // Whoever begins with a free hole sees what could go there.
  void ShowScrews() const;
  // Those that would take a lifted screw now.
  void ShowFreeHoles(bool on);
  bool CheckIfAllBlocksUnscrewed() const;

  // True for a hole whose lid is still closed, and whether it takes a video to open it.
  bool CheckHoleForHint(int targetHoleIndex, bool& isRewardedHint, int& hintIndex) const;
  void UnlockExtra(int index, bool delayedUnlock);
  // For as long as the game runs; on the board that is there when the video is over.
  static void Reward(const std::string& question, int hint);

  void OnValidate() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void MakeScrews();
  void MakeScrew(int hole);
  void PinBlocks();
  void SetUpHints();
  void HintsEnabledChanged(bool isEnabled);
  bool IsHole(int index) const;
  // Those that have a hole there too. None of them at all when another one is in the way.
  bool FindBlocksAt(int hole, List<Ref<HingedTileController>>& pinned) const;
  bool SayBlocked() const;  // false
  bool IsOpen(int hole) const;

  Ref<SceneObject> _screwTemplate, _screwRoot;
  List<Ref<HingedTileController>> _blocks;
  List<Ref<HoleController>> _holeControllers;
  List<int> _screwedIndexes;
  float _holeRadius = 0.85f;
  bool areFreeHolesShown = false;

  List<int> _hintIndexes;  // the holes that are covered
  List<Ref<HintLidController>> _hintObjects;
  List<bool> _hintUnlockStates;
  bool _isHintActive = true;
  static inline OrderedMap<std::string, List<int>> rwWatchedHints;  // by question

  COMPONENT(BoardController, HoledTileController)
};
