/*
 * Implements the parts for choosing: toggles and groups of them, a picker, page dots and a
 * vertical stack. A toggle flips itself on a tap and raises its new state; its group listens,
 * unchecks the others where one choice is allowed, then raises the states of the whole group. The
 * picker rescales its entries while they scroll and raises an index once one is selected.
 */
#include "game/features/settings/SelectionWidgets.hpp"

#include "game/foundation/dreskel/AudioManager.hpp"
#include "game/foundation/dreskel/ClipNames.hpp"

namespace Core::UI {

FIELDS(ToggleController, background, foreground, toggleButton, toggleText, isChecked)
FIELDS(ToggleControllerWithAdaptiveText, activeTextColor, passiveTextColor, activeTextFontSize, passiveTextFontSize)
FIELDS(MultipleChoiceSelectionController, toggles, allowMultipleSelection)
FIELDS(MagneticSwipeDropDownController, scrollRect, elements, minScale, maxScale, maxDistance)
FIELDS(ThreePointPageIndexerController, points, activeColor, passiveColor, activeIndex, _maxIndexCount)
FIELDS(VerticalContentFitter, subContents)

// Toggles.

void ToggleController::OnCreated() {
  // Brings the picture in line with the stored state. The call is virtual, so a toggle with
  // adaptive text sets its label here too.
  SetChecked(isChecked);
  toggleButton->click.Add(this, [this] {
    // The state changes before the event, so a listener that asks IsChecked() gets the new one.
    SetChecked(!isChecked);
    OnButtonClick.Raise(this, isChecked);
  });
}
void ToggleController::SetChecked(bool on) {
  isChecked = on;
  foreground->object->SetActive(on);
}

void ToggleControllerWithAdaptiveText::SetChecked(bool on) {
  ToggleController::SetChecked(on);
  toggleText->color = on ? activeTextColor : passiveTextColor;
  // The size changes only on a RichText label; other labels change just their colour.
  if (auto text = toggleText.As<RichText>()) text->fontSize = on ? activeTextFontSize : passiveTextFontSize;
}

void MultipleChoiceSelectionController::OnCreated() {
  for (auto& toggle : toggles) toggle->OnButtonClick.Add(this, &MultipleChoiceSelectionController::OnToggled);
  // Settles a group that starts with several checked: with off, on, on the index is 1 and the
  // third is unchecked. If none is checked, it stays so.
  int first = ActiveSelectionIfSingleChoice();
  if (!allowMultipleSelection && first >= 0) UncheckAllBut(toggles[first]);
}
void MultipleChoiceSelectionController::OnToggled(Ref<ToggleController> toggle, bool isChecked) {
  // A tap on the checked toggle unchecks it, so a single choice can end up empty. SetChecked
  // raises no click event, so unchecking the others does not lead back here.
  if (!allowMultipleSelection && isChecked) UncheckAllBut(toggle);
  OnSelectionChanged.Raise(ActiveIndexList());
}
void MultipleChoiceSelectionController::UncheckAllBut(Ref<ToggleController> kept) {
  for (auto& toggle : toggles)
    if (toggle != kept && toggle->IsChecked()) toggle->SetChecked(false);
}

List<bool> MultipleChoiceSelectionController::ActiveIndexList() const {
  List<bool> result;
  for (auto& toggle : toggles) result.push_back(toggle->IsChecked());
  return result;
}
std::string MultipleChoiceSelectionController::ActiveSelection() const {
  std::string result;
  // With labels A, B and C and the first and last checked, this gives "A,C".
  for (auto& toggle : toggles)
    if (toggle->IsChecked()) result += (result.empty() ? "" : ",") + toggle->Text();
  return result;
}
int MultipleChoiceSelectionController::ActiveSelectionIfSingleChoice() const {
  for (int i = 0; i < toggles.Count(); ++i)
    if (toggles[i]->IsChecked()) return i;
  return -1;
}

// The picker.

void MagneticSwipeDropDownController::OnCreated() {
  scrollRect->scrolled.Add(this, &MagneticSwipeDropDownController::OnScrolled);
  scrollRect->selected.Add(this, &MagneticSwipeDropDownController::OnSelected);
  // Sizes the entries before the first scroll. OnScrolled would do it too, but would also set
  // scrollingIsOn.
  ScaleEntries();
}

void MagneticSwipeDropDownController::OnScrolled() {
  scrollingIsOn = true;
  ScaleEntries();
}
void MagneticSwipeDropDownController::ScaleEntries() {
  for (auto& entry : scrollRect->entries) {
    // The distance is taken in the picker's own space, up or down from its origin. With the
    // default values an entry 75 away is halfway, at 1.1, and from 150 on it stays at 0.8.
    // maxDistance is a divisor and must be above 0.
    float distance = std::fabs(object->ToLocal(entry->WorldPosition()).y);
    float scale = Lerp(maxScale, minScale, std::min(distance / maxDistance, 1.0f));
    entry->localScale = {scale, scale, scale};
  }
}

void MagneticSwipeDropDownController::OnSelected(Ref<SceneObject> entry) {
  scrollingIsOn = false;
  // The entry is matched by its scene object. One that is not in elements leaves the index as it
  // was.
  for (int i = 0; i < elements.Count(); ++i)
    if (elements[i]->object == entry) currentSelectionIndex = i;
  Managers::AudioManager::Instance()->PlaySfx(ClipNames::Click);
  OnSelectionChange.Raise(currentSelectionIndex);
}

void MagneticSwipeDropDownController::SetCurrentSelectionIndex(int index) {
  // The index is kept even when it is out of range: nothing is centred then, and
  // CurrentSelectionText() gives an empty string. So -1 can stand for no choice.
  currentSelectionIndex = index;
  if (index < 0 || index >= elements.Count()) return;
  scrollRect->object->Get<ScrollView>()->CenterOn(elements[index]->object);
  ScaleEntries();
}
std::string MagneticSwipeDropDownController::CurrentSelectionText() const {
  bool isThere = currentSelectionIndex >= 0 && currentSelectionIndex < elements.Count();
  return isThere ? elements[currentSelectionIndex]->text : "";
}

// Dots.

void ThreePointPageIndexerController::SetActiveIndex(int index) {
  // With the default count of 3, the indexes 0 to 2 are accepted. Another one is logged and the
  // active dot stays.
  if (index < 0 || index >= _maxIndexCount) return LogOf(*this).WarnFormat("Index is out of range: {0}", index);
  activeIndex = index;
  Paint(_maxIndexCount);
}
void ThreePointPageIndexerController::SetMaxIndexCount(int count) {
  while (points.Count() < count) points.push_back(Copy(points[0]->object, points[0]->object->Parent())->Get<Image>());
  _maxIndexCount = std::max(_maxIndexCount, count);
  for (int i = 0; i < points.Count(); ++i) points[i]->object->SetActive(i < count);
  Paint(points.Count());
}
void ThreePointPageIndexerController::Paint(int count) {
  // _maxIndexCount can be greater than the number of dots, so the loop stops at whichever is
  // smaller.
  for (int i = 0; i < std::min(count, points.Count()); ++i)
    points[i]->color = i == activeIndex ? activeColor : passiveColor;
}

// The stack.

void VerticalContentFitter::PlaceSubContents() {
  // The first pass adds up the heights, because the top edge is known only from their sum; the
  // second pass places the parts.
  float sum = 0;
  for (auto& part : subContents) {
    if (!part->IsActive()) continue;
    // A text gets the height its words need before its size is added to the sum.
    if (auto text = part->Get<TextGraphic>()) part->SetHeight(text->PreferredHeight());
    sum += part->Size().y;
  }
  object->SetHeight(sum);
  object->SetLocalPosition({0, -sum / 2, 0});
  // Positions are centres, measured from the middle of the stack. Heights of 100 and 60 make 160,
  // so the top is 80: the first part lands at 30, the second at -50, and its lower edge at -80
  // closes the stack.
  float top = sum / 2;
  for (auto& part : subContents) {
    if (!part->IsActive()) continue;
    part->SetLocalPosition({0, top - part->Size().y / 2, 0});
    top -= part->Size().y;
  }
}

}  // namespace Core::UI
