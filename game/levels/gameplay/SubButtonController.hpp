/*
 * Declares the button used for hint, gift and skip, made of a model, a view and a controller.
 * Callers use the controller's setters and listen to OnClick; they need not touch the panels.
 * Whether the button can be pressed is kept in the button itself, not in the model.
 */
#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "game/ui/framework/AnimatedViews.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using namespace PellucorGames::WexmoorCore;

class SubButtonModel : public BaseModel {
 public:
  void Initialize() override;
};

class SubButtonView : public ModelView<SubButtonModel, CurveScaleView> {
 public:
  Ref<Button> SubButton;
  Ref<TextGraphic> InfoText, CountText;
  // CountPanel and BuyWithRwPanel take turns, as do the default icon and the free badge.
  Ref<SceneObject> CountPanel, BuyWithCoinPanel, BuyWithRwPanel, BuyWithRwDefaultIcon, BuyWithRwFreeBadge;
  Event<> OnSubButtonClick;

 protected:
  void AddHandlers() override;
  void RemoveHandlers() override;

  COMPONENT(SubButtonView, ModelView<SubButtonModel, CurveScaleView>)
};

// A helper below the level: hint, gift or skip. It shows how many the player has, else what one costs.
class SubButtonController : public ModelController<SubButtonView> {
 public:
  // Raised for each click of the view, so owners need not know the view.
  Event<> OnClick;

  bool IsInteractable() const { return view->SubButton->interactable; }
  void SetIsInteractable(bool on) { view->SubButton->interactable = on; }
  bool IsRwEnabled() { return Model().Get<bool>("IsRwEnabled"); }
  void SetIsRwEnabled(bool on) { Model().Set("IsRwEnabled", on); }
  void SetIsRwFreeBadgeActive(bool on) { Model().Set("IsRwFreeBadgeActive", on); }
  // Only the model is written here; the subscription draws the number and chooses the panel.
  void SetFreeCount(int count) { Model().Set("Count", count); }
  void SetShortInfo(const std::string& info) { Model().Set("ShortInfo", info); }

  void AddHandlers() override;

 private:
  void UpdatePanels();

  COMPONENT(SubButtonController, ModelController<SubButtonView>)
};

}  // namespace Core::UI
