/*
 * Holds the stored steps of a hint and declares the component that plays them on the board.
 */
#pragma once
#include "engine/scene/Component.hpp"

class Bottle;
class FillTheBottleDrawWorld;

struct HintData {
  Ref<Bottle> SourceBottle, TargetBottle;
};
struct HintDataContainer {
  List<HintData> HintDatas;
};

// Shows all pours that solve the level, and then puts everything back.
class FillTheBottleHintController : public Component {
 public:
  bool IsHintActive = false;

  // The board calls this from its OnCreated; without a board StartHint returns at once and no
  // demonstration begins.
  void Initialize(Ref<FillTheBottleDrawWorld> drawWorld) { _drawWorld = drawWorld; }
  void StartHint(const std::string& text);
  void StopHint();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine Demonstrate();

  HintDataContainer _hintDataContainer;
  Ref<FillTheBottleDrawWorld> _drawWorld;
  Handle demonstration;

  COMPONENT(FillTheBottleHintController, Component)
};
