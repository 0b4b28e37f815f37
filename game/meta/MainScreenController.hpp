#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ui/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class MainScreenView : public EmptyView {
 public:
  Ref<TextGraphic> levelText, coinText;
  Ref<Button> playButton;

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

  COMPONENT(MainScreenView, EmptyView)
};

// The home screen.
class MainScreenController : public ViewController<MainScreenView> {
 public:
  void SetInputLock(bool on) { view->SetInputLock(on); }
  void UpdateMap();
  void AddHandlers() override;

  COMPONENT(MainScreenController, ViewController<MainScreenView>)
};

}  // namespace Core::UI
