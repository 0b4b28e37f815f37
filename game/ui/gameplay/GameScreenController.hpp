#pragma once
#include "engine/draw/Sprite.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class GameScreenView : public Standalone<EmptyView> {
 public:
  Ref<SceneObject> levelContainer;

  COMPONENT(GameScreenView, Standalone<EmptyView>)
};

// The screen around a level.
class GameScreenController : public ViewController<GameScreenView> {
 public:
  // Level instances live below it.
  Ref<SceneObject> LevelRoot() const { return view->levelContainer; }
  void SetInputLock(bool on) { view->SetInputLock(on); }

  // For levels that bring their own hint, skip or reset.
  static inline Event<const std::string&> OnCustomHint;
  static inline Event<> OnCustomSkip, OnResetClick;

  void PrepareForLevel(int levelNo) { (void)levelNo; }
  void PrepareForBonusLevel(int levelNo, bool isChapterEntrance) { (void)levelNo, (void)isChapterEntrance; }
  // Lets the level begin once the screen has opened.
  void EnterLevelWhenReady();
  void UpdateLevelTitle(const std::string& title) { (void)title; }
  void DisplayShowYourProofText() {}
  // Sprites of the screen's own icons, by tag, for levels that borrow them.
  Ref<Sprite> GetIcon(const std::string& tag) const { return (void)tag, nullptr; }
  // False if the screen has no such button.
  bool TrySetResetButton(bool isActive, bool useSmallButton) { return (void)isActive, (void)useSmallButton, false; }
  bool TrySetHomeButton(bool isActive, bool useSmallButton) { return (void)isActive, (void)useSmallButton, false; }
  static bool IsHintUsedInThisLevel() { return false; }
  static void SetIsHintUsedInThisLevel(bool on) { (void)on; }

  void AddHandlers() override {}
  void Open() override;

 private:
  Handle opening;

  COMPONENT(GameScreenController, ViewController<GameScreenView>)
};

}  // namespace Core::UI
