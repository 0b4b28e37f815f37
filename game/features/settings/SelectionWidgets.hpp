#pragma once
#include "engine/text/Text.hpp"
#include "engine/ui/MagneticScrollView.hpp"
#include "engine/ui/Widgets.hpp"

// Small parts with which a screen lets the player choose.
namespace Core::UI {

// Shows a picture while it is checked.
class ToggleController : public Component {
 public:
  Event<Ref<ToggleController>, bool> OnButtonClick;  // with its new state

  bool IsChecked() const { return isChecked; }
  virtual void SetChecked(bool on);
  std::string Text() const { return toggleText ? toggleText->text : ""; }

  void OnCreated() override;

 protected:
  Ref<TextGraphic> toggleText;

 private:
  Ref<Image> background, foreground;
  Ref<Button> toggleButton;
  bool isChecked = false;

  COMPONENT(ToggleController, Component)
};

// Writes its label differently as well.
class ToggleControllerWithAdaptiveText : public ToggleController {
 public:
  void SetChecked(bool on) override;

 private:
  Color activeTextColor, passiveTextColor{0, 0, 0, 0};
  float activeTextFontSize = 36, passiveTextFontSize = 36;

  COMPONENT(ToggleControllerWithAdaptiveText, ToggleController)
};

// Several toggles of which one may be checked, or as many as the player likes.
class MultipleChoiceSelectionController : public Component {
 public:
  Event<const List<bool>&> OnSelectionChanged;

  List<bool> ActiveIndexList() const;
  std::string ActiveSelection() const;        // the labels, with commas between them
  int ActiveSelectionIfSingleChoice() const;  // -1: none

  void OnCreated() override;

 private:
  void OnToggled(Ref<ToggleController> toggle, bool isChecked);
  void UncheckAllBut(Ref<ToggleController> kept);

  List<Ref<ToggleController>> toggles;
  bool allowMultipleSelection = false;

  COMPONENT(MultipleChoiceSelectionController, Component)
};

// A list to be turned like a wheel. The entry in the middle is the chosen one, and the largest.
class MagneticSwipeDropDownController : public Component {
 public:
  Event<int> OnSelectionChange;

  int CurrentSelectionIndex() const { return currentSelectionIndex; }
  // Brings it to the middle. Nobody is told.
  void SetCurrentSelectionIndex(int index);
  std::string CurrentSelectionText() const;
  bool IsScrolling() const { return scrollingIsOn; }

  void OnCreated() override;

 private:
  void OnScrolled();
  void OnSelected(Ref<SceneObject> entry);
  void ScaleEntries();

  Ref<MagneticScrollView> scrollRect;
  List<Ref<TextGraphic>> elements;
  float minScale = 0.8f, maxScale = 1.4f;
  float maxDistance = 150;  // from the middle; beyond it entries are smallest
  bool scrollingIsOn = false;
  int currentSelectionIndex = 0;

  COMPONENT(MagneticSwipeDropDownController, Component)
};

// A row of dots, one for each page.
class ThreePointPageIndexerController : public Component {
 public:
  int ActiveIndex() const { return activeIndex; }
  void SetActiveIndex(int index);
  int MaxIndexCount() const { return _maxIndexCount; }
  // Further dots are copies of the first; those beyond a smaller count only hide.
  void SetMaxIndexCount(int count);

 private:
  void Paint(int count);

  List<Ref<Image>> points;
  Color activeColor, passiveColor;
  int activeIndex = 0, _maxIndexCount = 3;

  COMPONENT(ThreePointPageIndexerController, Component)
};

// Stacks its parts from top to bottom and becomes as high as they are.
class VerticalContentFitter : public Component {
 public:
  void PlaceSubContents();

 private:
  List<Ref<SceneObject>> subContents;

  COMPONENT(VerticalContentFitter, Component)
};

}  // namespace Core::UI
