#pragma once
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class WinFailView : public Standalone<EmptyView> {
 public:
  Ref<SceneObject> winPanel, revisedWinPanel, failPanel, revisedFailPanel, revisedSkipPanel, defaultGroup, revisedGroup;

  COMPONENT(WinFailView, Standalone<EmptyView>)
};

// Shows shortly how a level ended, and goes on by itself.
class SuccessFailController : public ViewController<WinFailView> {
 public:
  void SetWin(std::function<void()> continuation);
  void SetFail(std::function<void()> continuation, bool blockInput);
  void SetSkip(std::function<void()> continuation);
  void CloseInManager();

  void Initialize() override;
  void AddHandlers() override {}
  void RemoveHandlers() override { pending.Stop(); }

 private:
  void ShowPanels(bool isWin, bool isFail);
  // Only the last of several quick calls goes on. Whoever touches the screen need not wait longer than the second time.
  void CloseAfter(float seconds, std::function<void()> continuation, float afterTouch = 0);
  Routine Wait(float seconds, std::function<void()> continuation, float afterTouch);

  Handle pending;
  bool isRevised = true;

  COMPONENT(SuccessFailController, ViewController<WinFailView>)
};

}  // namespace Core::UI
