#pragma once
#include "game/levels/framework/toolkit/FlatWorldController.hpp"
#include "game/levels/framework/toolkit/TouchQueue.hpp"
#include "game/minigames/bottles/Bottle.hpp"
#include "game/minigames/bottles/BottlePourLine.hpp"

class FillTheBottleHintController;

// Bottles of several sizes: liquid is poured to and fro until each holds what it should.
class FillTheBottleDrawWorld : public FlatWorldController {
 public:
  Event<> OnDecided;     // by a pour that is still to be seen
  Event<> OnLevelCheck;  // a pour of the player's is over

  const List<Ref<Bottle>>& Bottles() const { return _bottles; }
  // From the solved board on nothing can be poured, until it is reset.
  bool CheckBottles();
  bool IsSolved() const { return _isInputDeactivated; }
  void Reset();
  void ResetBoard();  // leaves the demonstration alone
  Routine FillForHint(Ref<Bottle> source, Ref<Bottle> target);

  void OnFingerDown(Vector2 fingerPosition) override;
  void OnFingerUp() override;
  void OnCreated() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  struct Tap {
    Ref<Bottle> bottle, dragged;  // onto it, if any
  };
  struct PourTimes {
    float tilt, pour, back, liquid;
  };
  struct Pour {
    Ref<Bottle> source, target;
    Ref<BottlePourLine> line;
    Handle routine;
  };
  static const PourTimes PlayersTimes, HintTimes;

  Ref<Bottle> BottleUnderFinger() const;
  bool IsReady(const Bottle& bottle) const;
  void Choose(Ref<Bottle> bottle);
  void Drop(Ref<Bottle> source, Ref<Bottle> target);
  void TryToFill(Ref<Bottle> source, Ref<Bottle> target);
  bool WillSolve(const Ref<Bottle>& source, const Ref<Bottle>& target) const;
  Handle Begin(Ref<Bottle> source, Ref<Bottle> target, PourTimes times, bool isPlayers);
  Routine PourSequence(Ref<Bottle> source, Ref<Bottle> target, Ref<BottlePourLine> line, PourTimes times,
                       bool isPlayers);
  static Routine Move(Ref<Bottle> bottle, Vector3 position, Vector3 rotation, float duration);
  Routine Toast();
  Ref<BottlePourLine> TakeLine();
  void StopPours();

  uint32_t _layerMask = DefaultLayers;
  List<Ref<Bottle>> _bottles;
  Ref<SceneObject> _bottlePourLineTemplate;
  Ref<FillTheBottleHintController> _hintController;
  Ref<SoundClip> _liftSound, _pourSound;
  List<Ref<BottlePourLine>> _bottlePourLines;
  Ref<Bottle> _selectedSourceBottle;
  Ref<Bottle> pressed, putDown;  // by the finger that is on the screen, and by the last tap
  TouchQueue<Tap> tapped;
  bool _isInputDeactivated = false;
  std::vector<Pour> pours;
  int poursToFlow = 0;  // those that have only begun

  COMPONENT(FillTheBottleDrawWorld, FlatWorldController)
};
