#pragma once
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class MainScreenView : public Standalone<EmptyView> {
 public:
  Ref<Button> playButton;

  COMPONENT(MainScreenView, Standalone<EmptyView>)
};

// The home screen.
class MainScreenController : public ViewController<MainScreenView> {
 public:
  void SetInputLock(bool on) { view->SetInputLock(on); }
  // There is no map yet.
  void UpdateMap() {}
  void RefreshButtonGift(int levelIndex) { (void)levelIndex; }
  void RefreshButtonLuckyWheel(int levelIndex) { (void)levelIndex; }
  void AddHandlers() override;

  COMPONENT(MainScreenController, ViewController<MainScreenView>)
};

}  // namespace Core::UI
