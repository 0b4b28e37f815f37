/*
 * Runs the life of a view: Open, Close and ResetView set the state flags, switch the bindings and
 * then start the transition a subclass supplies. The transition reports back through
 * OnOpenComplete or OnCloseComplete, which settle the flags and raise the end events. BaseView
 * adds the content and the blockers, and EmptyView is the plainest case, completing within the
 * same call.
 */
#include "game/ui/framework/View.hpp"

#include "engine/draw/Graphic.hpp"

namespace PellucorGames::WexmoorCore {

FIELDS(View, resetBeforeOpenCall, keepBindingsOnWhenClosed, OnOpenBegin, OnOpenEnd, OnCloseBegin, OnCloseEnd, Open,
       Close, ResetView)
FIELDS(BaseView, ContentRoot, backgroundBlocker, foregroundBlocker)
FIELDS(EmptyView)
FIELDS(StandaloneEmptyView)

void View::SetIsBound(bool on) {
  if (keepBindingsOnWhenClosed || isBound == on) return;
  isBound = on;
  OnBindingUpdate();
}

void View::OnBindingUpdate() {
  if (isBound) AddHandlers();
  else RemoveHandlers();
  if (!anyModel) return;
  if (isBound) anyModel->Bind();
  else anyModel->Unbind();
}

void View::Open() {
  // With the reset, a second Open starts over from closed; without it, one given during an opening
  // is ignored.
  if (resetBeforeOpenCall) ResetView();
  else if (IsOpening) return;
  // Set before InitiateOpen, because a view may complete inside that call and OnOpenComplete does
  // nothing unless IsOpening is true.
  IsOpening = true, IsClosing = false;
  SetIsBound(true);
  OnOpenCommandGiven();
  InitiateOpen();
}

void View::Close() {
  if (IsClosing) return;
  IsOpening = false, IsClosing = true;
  SetIsBound(false);
  OnCloseCommandGiven();
  InitiateClose();
}

void View::ResetView() {
  // With the flags cleared, a transition still under way completes without raising its end event.
  IsOpen = IsOpening = IsClosing = false;
  SetIsBound(false);
  OnResetCommandGiven();
  InitiateReset();
}

void BaseView::SetContentEnabled(bool on) {
  if (ContentRoot) ContentRoot->SetActive(on);
}

void BaseView::OnOpenComplete() {
  if (!IsOpening) return;
  IsOpening = false, IsOpen = true;
  OnOpenEnd.Raise();
}

void BaseView::OnCloseComplete() {
  if (!IsClosing) return;
  // IsOpen stays true throughout the closing and falls only here, before the event, so listeners
  // see the final state.
  IsClosing = IsOpen = false;
  OnCloseEnd.Raise();
}

void BaseView::OnValidate() {
  if (!ContentRoot) ContentRoot = FindInChildren(*this, "Root");
  if (!ContentRoot) LogOf(*this).Error("the view has no content", object);
}

void BaseView::OnCreated() {
  fgBlockerView = ViewOf(foregroundBlocker);
  bgBlockerView = ViewOf(backgroundBlocker);
}

// A blocker with a view of its own is always there and shows itself through that view.
Ref<View> BaseView::ViewOf(Ref<SceneObject> blocker) {
  auto view = blocker ? blocker->Get<View>() : nullptr;
  if (!view) return nullptr;
  blocker->SetActive(true);
  // The object stays active from now on, so its graphic would take touches even while the
  // blocker's view is closed.
  if (auto graphic = blocker->Get<Graphic>()) graphic->takesTouches = false;
  return view;
}

void BaseView::SwitchBlocker(Ref<SceneObject> blocker, Ref<View> view, bool on) {
  if (!blocker) return;
  if (!view) blocker->SetActive(on);
  else if (on) view->Open();
  else view->Close();
}

void EmptyView::InitiateOpen() {
  OnOpenBegin.Raise();
  SetContentEnabled(true);
  OnOpenComplete();
}
void EmptyView::InitiateClose() {
  OnCloseBegin.Raise();
  SetContentEnabled(false);
  OnCloseComplete();
}
void EmptyView::InitiateReset() { SetContentEnabled(false); }

Ref<SceneObject> FindInChildren(const View& view, const std::string& name) {
  for (auto child : view.object->Children())
    if (child->name == name) return child;
  return nullptr;
}

}  // namespace PellucorGames::WexmoorCore
