#pragma once
#include "game/levels/framework/toolkit/FlatWorldController.hpp"
#include "game/minigames/ropes/BaseCharacter.hpp"
#include "game/minigames/ropes/RopeAuthor.hpp"
#include "game/minigames/ropes/RopeIslandCleaner.hpp"

// Ladies and gentlemen hang on ropes. All ladies must come down, and no gentleman.
class RopeChallangeDrawWorld : public FlatWorldController {
 public:
  Event<bool> OnGameFinished;  // once an attempt, true: won

  void StartRestart() { Restart(false); }
  // Begins anew and shows which ropes to cut, in their order.
  void StartHint() { Restart(true); }
  void TryCutAtPoint(Vector2 worldPoint);
  void TryCutRopes(Vector2 from, Vector2 to);

  void OnFingerDown(Vector2 fingerPosition) override;
  void OnFingerUp() override;
  void OnFingerDrag(Vector2 fingerPosition) override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;

 private:
  void Restart(bool showsHint);
  void EndAttempt();
  void TieRopes();
  void ClearRopesUnderRoot();
  Routine ResetGame(bool showsHint);
  Routine CreateBorderColliders();
  Routine CR_ShowHintSequence();
  static Routine FlashEdge(Ref<LineRenderer> line, float dur, Color flash, float widthMul);

  void FemaleOnOnGroundTouched(Ref<FemaleCharacterBehaviour> female);
  void MaleOnOnGroundTouched(Ref<MaleCharacterBehaviour> male);
  bool IsAnyGentlemanFalling() const;
  bool IsAnyLadySitting() const;
  Routine DelayedGameWin();
  void Lose();
  void StartFightCloudAnimation(Ref<SceneObject> fightPos);
  void Cut(const List<Ref<Collider>>& found, const List<Vector2>& places);

  Ref<SceneObject> ropeRoot;  // ropes lie below it
  List<Ref<AnchorNode>> anchors;
  List<Ref<CharacterNode>> characters;
  Ref<RopeAuthor> _ropeAuthor;
  Ref<RopeIslandCleaner> islandCleaner;
  uint32_t ropeLayer = DefaultLayers;
  Ref<Skeleton> _fightCloudSkeleton;
  Ref<SceneObject> _scissors;  // seen where something is cut
  Ref<LineRenderer> _trail;    // behind the finger
  float colliderThickness = 0.5f, tapCutRadius = 0.1f;
  Color hintColor{1, 235 / 255.0f, 4 / 255.0f};
  float hintFlashTime = 0.45f, hintBetweenDelay = 0.35f;  // for each rope, and until the next one
  float hintWidthBoost = 2.4f;

  List<Ref<FemaleCharacterBehaviour>> _femaleChars, _currentFemalesOnGround;  // those in landing order
  List<Ref<MaleCharacterBehaviour>> _maleChars, _currentMalesOnGround;
  List<Ref<Skeleton>> _spawnedFightClouds;
  bool _isGameEnded = false, isTied = false, wasShown = false;
  float sittingTime = 0;
  Vector2 lastScreenPos;  // in the world
  bool slicing = false;
  Handle resetting, hinting, winning;

  COMPONENT(RopeChallangeDrawWorld, FlatWorldController)
};
