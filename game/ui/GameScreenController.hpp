#pragma once
#include "game/ui/Controller.hpp"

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
  void AddHandlers() override {}

  COMPONENT(GameScreenController, ViewController<GameScreenView>)
};

}  // namespace Core::UI
