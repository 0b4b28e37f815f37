#pragma once
#include "game/minigames/PlayBoard.hpp"
#include "game/minigames/drawing/SplineShape.hpp"

class DrawRizIzezConfig : public Shared {
 public:
  static Ref<DrawRizIzezConfig> Instance();

  bool enableDirectionalInput = false;  // the finger's direction from a node tells the path, not its place
  // Shares of a path. Up to the first one the finger may still choose another; up to the second it may, but no longer
  // turn into one that is drawn.
  float innerGracingRange = 0.15f, outerGracingRange = 0.3f;

  COMPONENT(DrawRizIzezConfig, Shared)
};

// The board with the figure: each path once, in one stroke.
class SingleStrokeDrawer : public PlayBoard {
 public:
  Event<> Begun, OnSuccess;
  Event<> Dropped;  // before anything was drawn
  Event<Vector2> OnFailure;

  void ShowHint();
  void ResetGame();

  void OnCreated() override;
  void OnDisabled() override;

 protected:
  void OnPress(Vector2 place) override;
  void OnMove(Vector2 place) override;
  void OnLift(Vector2 place) override;

 private:
  enum class Mode { Clean, InnerGrace, OuterGrace, OnPath, PotentialFill, RejectInput };

  bool IsInsideLimits(Vector2 place) const;
  Mode ModeAt(Vector2 place) const;
  bool IsTraversed(const Ref<PathDrawer>& drawer) const { return Traversed.Contains(drawer->Path.Id()); }
  // The path that has just been left may be touched again, none before it.
  bool IsForbidden(const Ref<PathDrawer>& drawer) const;
  bool IsCurrentTheLast() const;
  // From the node, the one that the finger means.
  Ref<PathDrawer> BestPath(const std::string& node, Vector2 place) const;
  float DistanceScore(const Ref<PathDrawer>& drawer, Vector2 place) const;
  float DirectionScore(const Ref<PathDrawer>& drawer, const std::string& node, Vector2 place) const;
  bool IsDrawn(const Ref<PathDrawer>& drawer, Vector2 place) const;
  void Enter(const Ref<PathDrawer>& drawer);
  void ChoosePath(Vector2 place);
  void ReachEnd(Vector2 place);
  void CompleteWithSuccess();
  void CompleteWithFailure(Vector2 place);
  void EndStroke();
  void Clear();
  void SetColor(Color color);
  void ShowPencil(Vector2 place);
  Routine PlayHint();

  Ref<SplineShape> shape;
  List<Ref<RevealedLine>> _trail;  // from below; the second one shows the colour
  Ref<SceneObject> _pencil;
  float allowSwitchThreshold = 0.3f, endpointReachThreshold = 0.25f;
  // How far beside the board a finger still counts, in halves of the board.
  float upwardLimitTolerance = 1.2f, downwardLimitTolerance = 1.1f, leftLimitTolerance = 2, rightLimitTolerance = 2;
  std::string hintPath;  // the nodes of the solution, with or without commas
  Color drawColor{1, 0.745f, 0.278f}, successColor{0.282f, 0.773f, 0.251f}, failColor{0.996f, 0.404f, 0.404f},
      hintColor{0.203f, 0.867f, 1};
  Ref<SoundClip> _nodeSound, _failSound;

  bool _drawing = false;
  Vector2 _begin;
  List<Ref<PathDrawer>> _drawers;
  Mode DrawMode = Mode::Clean;
  std::string SourceNode;  // from which the present path is drawn
  Ref<PathDrawer> CurrentDrawer;
  List<std::string> Traversed;  // in order
  Handle _hint;

  COMPONENT(SingleStrokeDrawer, PlayBoard)
};
