#pragma once
#include "engine/text/Text.hpp"
#include "game/ui/framework/AnimatedViews.hpp"
#include "game/ui/widgets/PaperRollController.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

// Closes the paper behind a popup, if it has one, before the popup goes.
class PaperClosing {
 public:
  // Once until it has been opened again.
  void Begin(BaseView& view, Ref<PaperRollController> paper, std::function<void()> callback);
  // The popup is wanted again: what would have closed it is not called any more.
  void Reset() { waiting.Stop(), isUnderWay = false; }

 private:
  bool isUnderWay = false;
  Handle waiting;
};

// Most popups: the content grows and shrinks.
class BasePopupView : public TweenView {
 public:
  void WrapUpAndFinish(std::function<void()> callback) {
    closing.Begin(*this, _paperRollController, std::move(callback));
  }

 protected:
  void AddHandlers() override {}
  void RemoveHandlers() override {}
  void TweenReset() override;
  Ref<Tween> TweenOpen() override;
  Ref<Tween> TweenClose() override;

  float _duration = 0.2f;
  Ref<PaperRollController> _paperRollController;

 private:
  PaperClosing closing;

  COMPONENT(BasePopupView, TweenView)
};

// A popup that is there at once.
class BaseEmptyPopupView : public EmptyView {
 public:
  void WrapUpAndFinish(std::function<void()> callback) {
    closing.Begin(*this, _paperRollController, std::move(callback));
  }

 protected:
  void AddHandlers() override {}
  void RemoveHandlers() override {}
  void InitiateOpen() override;
  void InitiateClose() override;

  Ref<PaperRollController> _paperRollController;

 private:
  PaperClosing closing;
  Handle brightening;

  COMPONENT(BaseEmptyPopupView, EmptyView)
};

// A button that appears late.
class DelayedView : public Standalone<ScaledView> {
 public:
  // It may be opened before it was ever seen.
  DelayedView() { _isRoutinesKeptOnDisable = true; }

  bool IsActivated = false;

  void Open() override { Open(delay); }
  void Open(float seconds);

  void OnDestroyed() override;

 private:
  Routine WaitAndOpen(float seconds);

  float delay = 3;
  Handle waiting;

  COMPONENT(DelayedView, Standalone<ScaledView>)
};

// A short notice.
class PlaceHolderView : public TweenView {
 public:
  Ref<TextGraphic> messageText;

 protected:
  void AddHandlers() override {}
  void RemoveHandlers() override {}
  void TweenReset() override;
  Ref<Tween> TweenOpen() override;
  Ref<Tween> TweenClose() override;

  COMPONENT(PlaceHolderView, TweenView)
};

}  // namespace Core::UI
