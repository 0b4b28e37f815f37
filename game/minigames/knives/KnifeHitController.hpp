#pragma once
#include "game/minigames/knives/KnifeBehaviour.hpp"
#include "game/minigames/knives/KnifeHitUI.hpp"
#include "game/minigames/knives/LogRotation.hpp"
#include "game/minigames/worlds/TallWorld.hpp"

class KnifeHitCellManager;

// Knives thrown one by one at a turning log. Each cracks the ice before a fish; the last one sets it free.
class KnifeHitController : public TallWorldController {
 public:
  Ref<KnifeHitUI> GameUI;

  void ReStart();
  void FailGame() { ReStart(); }
  void RestartGame() { ReStart(); }
  void WinGame();
  void SetCellManager(Ref<KnifeHitCellManager> manager) { _manager = manager; }
  // What the flying knife tells.
  void OnKnifeStuck(Ref<KnifeBehaviour> knife);
  void OnKnifeStruck();

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnFingerDown(Vector2 position) override;

 private:
  struct Place {
    Ref<SceneObject> object;
    Vector3 position, angles;
  };

  void SpawnKnife();
  void ShowCrack();
  void BreakIce();
  void PutBack();
  Routine Win();
  Routine Lose();

  int knifeCount = 0;  // still to be taken out
  Vector2 knifeSpawnPosition;
  Ref<KnifeBehaviour> knifeObject;
  Ref<SceneObject> cracksObject;
  List<Ref<SceneObject>> cracks;
  List<Ref<Body2D>> icePieces;
  Ref<SceneObject> shatteredIceObject, iceFront, fish, aquarium;
  Ref<LogRotation> log;
  List<Ref<KnifeBehaviour>> _stKnives;
  int _initialKnifeCount = 0;
  Ref<KnifeBehaviour> _knifeInstance;
  bool isKnifeLive = false, isGameOver = false, _isAlive = false;
  Ref<KnifeHitCellManager> _manager;
  List<Place> places;  // of what moves when the ice breaks
  Handle gameOver;

  COMPONENT(KnifeHitController, TallWorldController)
};
