#pragma once
#include "engine/animation/Tween.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/AnimatedViews.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class MissingLevelCursorView : public Standalone<ScaledView> {
 public:
  Ref<Image> CharacterIcon;
  Ref<Button> button;

  COMPONENT(MissingLevelCursorView, Standalone<ScaledView>)
};

// Points to the current level from the edge of the screen while that one is out of sight.
class MissingLevelCursorController : public ViewController<MissingLevelCursorView> {
 public:
  Event<> OnClick;

  using ViewController::Open;
  void Open(bool missingAtTop);
  void SetCharacter(Ref<Sprite> characterSprite);

  void Initialize() override { ViewController::Initialize(), ResetController(); }
  void AddHandlers() override;

 private:
  void Place(bool atTop);

  float topPadding = 480, bottomPadding = 430;

  COMPONENT(MissingLevelCursorController, ViewController<MissingLevelCursorView>)
};

// Stands above the current level, with the face of whoever waits next.
class LevelCursorController : public Component {
 public:
  Event<> OnMissingLevelCursorClick;

  void SetPosition(Vector2 localPosition) { object->SetLocalPosition({localPosition.x, localPosition.y, 0}); }
  void SetCharacter(Ref<Sprite> activeSprite);
  void SetMissingState(bool isMissing, bool isMissingAtTop);
  // Walks on after a win.
  void RunLevelTransition(Vector2 firstPosition, Vector2 secondPosition, float seconds);
  void ArriveAtOnce();
  void SetIsInTransition(bool on);

  void OnCreated() override;

 private:
  void Bob();

  float transitionAmount = 250;  // how high it hops
  Ref<SceneObject> cursorPivot;
  Ref<MissingLevelCursorController> missingLevelCursor;
  Ref<Image> activeCharacterImage;
  bool isInTransition = false;
  Ref<Sequence> mySequence;
  Ref<Tween> walk;

  COMPONENT(LevelCursorController, Component)
};

}  // namespace Core::UI
