#pragma once
#include "game/levels/framework/toolkit/FlatWorldController.hpp"
#include "game/minigames/zones/BindData.hpp"
#include "game/minigames/zones/RopeBehaviour.hpp"
#include "game/minigames/zones/Wolf.hpp"
#include "game/minigames/zones/ZoneCheckerUtility.hpp"

// A meadow with rabbits, wolves and posts, between which the finger stretches ropes.
class RopeZoneDrawWorld : public FlatWorldController {
 public:
  Event<> OnMove;  // one more rope stands

  // Whether all rabbits are fenced in and no wolf is; if not, the wolves show it. No rope can be drawn afterwards.
  bool CheckLevelComplete();
  void ResetLevel();
  void DrawHint();
  const BindDataCointainer& Ropes() const { return _bindDataCointainer; }

  void OnFingerDown(Vector2 fingerPosition) override;
  void OnFingerDrag(Vector2 fingerPosition) override;
  void OnFingerUp() override;
  void OnCreated() override;
  void OnDisabled() override;

 private:
  using Fences = std::vector<ZoneCheckerUtility::Fence>;

  void AnswerAnimal() const;
  void BeginRope(Ref<SceneObject> post);
  void ReachFor(Vector2 place);
  void Complete(Ref<SceneObject> post);
  void DropRope();
  bool IsConnected(const Ref<SceneObject>& a, const Ref<SceneObject>& b) const;
  void MarkPosts();
  void SetLayerOrderAfterRopeDone(LineRenderer& rope, Vector2 point1, Vector2 point2);
  Ref<SceneObject> GetClosestRabbit(Vector2 point1, Vector2 point2) const;
  bool IsFencedIn(const Ref<SceneObject>& character, const Fences& fences) const;
  bool IsAnyWolfInside(const Fences& fences) const;
  void PlayFinishAnimation(const Fences& fences);
  void DustAnimationState(const Ref<SceneObject>& fight, const Ref<Wolf>& wolf, const Ref<SceneObject>& rabbit);
  Routine Hop();
  Routine DrawHintCo();
  void HideHint();

  List<Ref<SceneObject>> _rabbits;
  List<Ref<Wolf>> _wolfs;
  Ref<SceneObject> _ropeLineTemplate, _lineParent;
  uint32_t _postLayer = 0;                 // only posts are on it
  BindDataCointainer _bindDataCointainer;  // first those with which the level starts
  Ref<SceneObject> _fightingAnimationTemplate;
  Ref<LineRenderer> _hintLine;  // around all that has to be fenced in
  float _maxLineDistance = 3;
  Ref<SoundClip> _grabSound, _tieSound, _puffSound, _fightSound;

  BindDataCointainer _initialBindDataContainer;
  List<Ref<RopeBehaviour>> _ropeLines;
  Ref<SceneObject> _currentPoint;  // where the rope under the finger starts
  Ref<RopeBehaviour> _currentLine;
  Vector2 lastPlace;  // of the finger
  List<Ref<SceneObject>> _fightingDustAnimations;
  bool _isLevelFinished = false;
  Handle hint;

  COMPONENT(RopeZoneDrawWorld, FlatWorldController)
};
