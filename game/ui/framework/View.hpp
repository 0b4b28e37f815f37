#pragma once
#include "engine/scene/Component.hpp"
#include "game/foundation/BaseModel.hpp"

namespace PellucorGames::WexmoorCore {

// Shows a screen or popup: opens, closes and resets it, and tells when each begins and ends.
class View : public Component {
 public:
  bool resetBeforeOpenCall = true, keepBindingsOnWhenClosed = false;
  Event<> OnOpenBegin, OnOpenEnd, OnCloseBegin, OnCloseEnd;
  bool IsOpening = false, IsClosing = false, IsOpen = false;

  bool IsBound() const { return isBound; }
  void SetIsBound(bool on);
  // The model is bound while the handlers are on.
  void SetModel(Ref<BaseModel> model) { anyModel = model; }

  virtual void Initialize() {}
  virtual void ResetView();
  virtual void Open();
  virtual void Close();

 protected:
  // The transitions: each raises the begin event and completes later or at once.
  virtual void InitiateOpen() = 0;
  virtual void InitiateClose() = 0;
  virtual void InitiateReset() = 0;
  // Subscribes what is shown to the model's keys and to controls, and takes it back.
  virtual void AddHandlers() = 0;
  virtual void RemoveHandlers() = 0;
  virtual void OnOpenCommandGiven() {}
  virtual void OnCloseCommandGiven() {}
  virtual void OnResetCommandGiven() {}
  virtual void OnBindingUpdate();

  Ref<BaseModel> anyModel;

 private:
  bool isBound = false;

  COMPONENT(View, Component)
};

// A view with content that transitions show and hide, and with two invisible walls against touches.
class BaseView : public View {
 public:
  Ref<SceneObject> ContentRoot;
  Ref<SceneObject> backgroundBlocker, foregroundBlocker;  // behind and before the content

  void SetInputLock(bool on) { SwitchBlocker(foregroundBlocker, fgBlockerView, on); }
  void SetBgLock(bool on) { SwitchBlocker(backgroundBlocker, bgBlockerView, on); }
  void SetContentEnabled(bool on);

  // For transitions; one that was overtaken completes silently.
  void OnOpenComplete();
  void OnCloseComplete();

  void OnValidate() override;
  void OnCreated() override;

 private:
  void SwitchBlocker(Ref<SceneObject> blocker, Ref<View> view, bool on);
  static Ref<View> ViewOf(Ref<SceneObject> blocker);

  Ref<View> bgBlockerView, fgBlockerView;

  COMPONENT(BaseView, View)
};

// Opens and closes at once.
class EmptyView : public BaseView {
 protected:
  void InitiateOpen() override;
  void InitiateClose() override;
  void InitiateReset() override;

  COMPONENT(EmptyView, BaseView)
};

// Any view that shows a model of its own kind.
template <class TModel, class TView = EmptyView>
class ModelView : public TView {
 public:
  using ModelType = TModel;
  TModel& Model() const { return static_cast<TModel&>(*this->anyModel); }

  COMPONENT(ModelView, TView)
};
template <class TModel, class TView>
void ModelView<TModel, TView>::Describe(Table& table) {
  MEMBERS()
}

// A view of any kind that needs no handlers.
template <class TView>
class Standalone : public TView {
 protected:
  void AddHandlers() override {}
  void RemoveHandlers() override {}

  COMPONENT(Standalone, TView)
};
template <class TView>
void Standalone<TView>::Describe(Table& table) {
  MEMBERS()
}

class StandaloneEmptyView final : public Standalone<EmptyView> {
  COMPONENT(StandaloneEmptyView, Standalone<EmptyView>)
};

// The first direct child of this name.
Ref<SceneObject> FindInChildren(const View& view, const std::string& name);

}  // namespace PellucorGames::WexmoorCore
