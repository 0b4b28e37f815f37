/*
 * Moves popups in and out and keeps two locks in step with that, one on the popup's input and one
 * on what lies behind. A popup with a paper can close in two stages: the paper closes first, and
 * after a wait the given callback runs. Opening the popup again drops a callback that is still
 * waiting. DelayedView waits at the other end, before it opens.
 */
#include "game/ui/popups/PopupViews.hpp"

namespace Core::UI {

FIELDS(BasePopupView, _duration, _paperRollController)
FIELDS(BaseEmptyPopupView, _paperRollController)
FIELDS(DelayedView, delay)
FIELDS(PlaceHolderView, messageText)

namespace {

constexpr float PaperPopupSeconds = 0.01f, UnknownPaperSeconds = 0.5f, NoticeSeconds = 0.5f;

// How long what lies behind a popup takes to brighten.
float FadeSeconds(const BaseView& popup) {
  // A shade that is neither open nor moving has nothing to brighten, so it counts as 0 seconds,
  // like a missing one.
  auto shade = popup.backgroundBlocker ? popup.backgroundBlocker->Get<LerpView>() : nullptr;
  return shade && (shade->IsOpen || shade->IsOpening || shade->IsClosing) ? shade->duration : 0;
}

}  // namespace

void PaperClosing::Begin(BaseView& view, Ref<PaperRollController> paper, std::function<void()> callback) {
  // Tested and set in one step: a second call before Reset is dropped together with its callback.
  if (std::exchange(isUnderWay, true)) return;
  view.SetInputLock(true);
  if (!paper) return callback();
  paper->Close();
  // The longer time counts: a paper of 0.3 seconds and a fade of 0.4 give 0.4. A paper whose
  // Duration is 0 counts as 0.5.
  float seconds = std::max(paper->Duration > 0 ? paper->Duration : UnknownPaperSeconds, FadeSeconds(view));
  view.SetBgLock(false);
  waiting = Later(NoOwner, seconds, std::move(callback));
}

void BasePopupView::TweenReset() {
  closing.Reset();
  SetInputLock(false);
  SetBgLock(false);
  ContentRoot->localScale = {};
}
Ref<Tween> BasePopupView::TweenOpen() {
  closing.Reset();
  SetInputLock(false);
  SetBgLock(true);
  if (_paperRollController) {
    _paperRollController->Open();
    // With a paper the content takes only 0.01 seconds to grow. The value stays, so TweenClose
    // shrinks just as fast.
    _duration = PaperPopupSeconds;
  }
  return Tweens::Scale(ContentRoot, 1, _duration)->SetEase(Ease::OutSine);
}
// A closed popup may stay where it is, so both locks go. It ends when what lies behind is bright again.
Ref<Tween> BasePopupView::TweenClose() {
  // A shrinking of 0.2 seconds and a fade of 0.5 leave 0.3 seconds to wait; a shorter fade adds
  // nothing.
  auto shrinking = Sequence::Make(this)
                       ->Append(Tweens::Scale(ContentRoot, 0, _duration)->SetEase(Ease::OutSine))
                       ->AppendInterval(std::max(0.0f, FadeSeconds(*this) - _duration));
  SetInputLock(true);
  SetBgLock(false);
  return AndThen(shrinking, [](BaseView& view) { view.SetInputLock(false); });
}

void BaseEmptyPopupView::InitiateOpen() {
  closing.Reset();
  brightening.Stop();
  // A shrinking begun by InitiateClose would otherwise work against the full size set below.
  Tweens::KillAll(ContentRoot);
  ContentRoot->localScale = {1, 1, 1};
  SetInputLock(false);
  SetBgLock(true);
  OnOpenBegin.Raise();
  SetContentEnabled(true);
  if (_paperRollController) _paperRollController->Open();
  OnOpenComplete();
}
// It shrinks while what lies behind grows bright again.
void BaseEmptyPopupView::InitiateClose() {
  float seconds = FadeSeconds(*this);
  SetInputLock(seconds > 0);
  SetBgLock(false);
  // With no fade to wait for, the base class closes; otherwise the begin and the end are reported
  // here.
  if (seconds <= 0) return EmptyView::InitiateClose();
  OnCloseBegin.Raise();
  Tweens::Scale(ContentRoot, 0, seconds)->SetEase(Ease::OutSine)->Unscaled();
  brightening = Later(this, seconds, [this] {
    SetInputLock(false);
    SetContentEnabled(false);
    OnCloseComplete();
  });
}

void DelayedView::OnDestroyed() {
  waiting.Stop();
  Standalone::OnDestroyed();
}
void DelayedView::Open(float seconds) {
  waiting.Stop();
  waiting = Routines::Start(WaitAndOpen(seconds));
}
Routine DelayedView::WaitAndOpen(float seconds) {
  co_await Seconds{seconds};
  // The view may have begun to leave during the wait.
  if (IsLeaving()) co_return;
  Standalone::Open();
  IsActivated = true;
}

void PlaceHolderView::TweenReset() {
  SetBgLock(false);
  ContentRoot->localScale = {};
}
Ref<Tween> PlaceHolderView::TweenOpen() {
  SetBgLock(true);
  return Tweens::Scale(ContentRoot, 1, NoticeSeconds);
}
Ref<Tween> PlaceHolderView::TweenClose() {
  return AndThen(Tweens::Scale(ContentRoot, 0, NoticeSeconds), [](BaseView& view) { view.SetBgLock(false); });
}

}  // namespace Core::UI
