#pragma once
#include "engine/core/Needed.hpp"
#include "game/ui/framework/View.hpp"

namespace PellucorGames::WexmoorCore {

// What the game talks to when it wants a screen or popup.
class Controller : public Component {
 public:
  // How its screen opens, set in its file. All others lie on the stack of the head screen and are kept for the next
  // time.
  bool opensAlone = false;    // a popup on no stack
  bool closesTop = false;     // takes the place of what is open
  bool givesWay = false;      // closes when another screen comes over it
  bool staysInSight = false;  // and open below one that takes its place
  // Closing also takes it off the screen's register and destroys it.
  bool SetToUnmountOnClose = false;

  virtual void Initialize() = 0;
  virtual void AddHandlers() = 0;
  virtual void RemoveHandlers() {}
  virtual void ResetController() { object->SetActive(false); }
  virtual void Open() { object->SetActive(true); }
  virtual void Close();
  // What only decorates leaves it to the screen below.
  virtual bool TakesBackKey() const { return true; }

  void OnCreated() override { Initialize(), AddHandlers(); }
  void OnDestroyed() override { RemoveHandlers(); }

 protected:
  // For controllers with a view. It is unmounted when the view has closed.
  void CloseThrough(Ref<View> view);
  bool Has(Ref<View> view) const;

  COMPONENT(Controller, Component)
};

// A screen that acts through its view. Its caller activates the object before opening.
template <class TView>
class ViewController : public Controller {
 public:
  Ref<TView> View() const { return view; }

  void Initialize() override {
    if (Has(view)) view->Initialize();
  }
  void ResetController() override {
    if (Has(view)) view->ResetView();
  }
  void Open() override {
    if (Has(view)) view->Open();
  }
  void Close() override { CloseThrough(view); }

 protected:
  Ref<TView> view;

  COMPONENT(ViewController, Controller)
};
template <class TView>
void ViewController<TView>::Describe(Table& table) {
  MEMBERS((view, Needed()))
}

// The same with a model that is made when it is first needed.
template <class TView, class TModel = typename TView::ModelType>
class ModelController : public ViewController<TView> {
 public:
  TModel& Model() {
    if (!model) SetModel();
    return *model;
  }
  void SetModel() {
    model = MakeModel<TModel>();
    if (this->Has(this->view)) this->view->SetModel(model);
  }

  void Initialize() override { Model(), ViewController<TView>::Initialize(); }
  void ResetController() override { Model(), ViewController<TView>::ResetController(); }
  void Open() override { Model(), ViewController<TView>::Open(); }
  void Close() override { Model(), ViewController<TView>::Close(); }

 private:
  Ref<TModel> model;

  COMPONENT(ModelController, ViewController<TView>)
};
template <class TView, class TModel>
void ModelController<TView, TModel>::Describe(Table& table) {
  MEMBERS()
}

// Through the root of the screens.
void Unmount(Ref<Controller> controller);

}  // namespace PellucorGames::WexmoorCore
