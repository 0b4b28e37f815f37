/*
 * Keeps the screens opened over one head screen in a list, with the top one at the back. Pop
 * refuses to take the last entry, and Push moves a screen that is already listed to the top,
 * closing the one it covers if that entry asks for it.
 */
#include "game/ui/framework/StackController.hpp"

namespace Core::UI {

void GuiContainer::Close() const {
  if (Instance) Instance->Close();
}
void GuiContainer::CloseAndUnmount() const {
  if (!Instance) return;
  Instance->SetToUnmountOnClose = true;
  Instance->Close();
}

std::optional<GuiContainer> StackController::Pop() {
  if (Count() < 2) return LogOf("StackController").Error("Cannot pop when only one item."), std::nullopt;
  auto top = stack.back();
  stack.pop_back();
  return top;
}

bool StackController::Contains(const Ref<Controller>& controller, int& index) const {
  for (index = 0; index < Count(); ++index)
    if (stack[index].Contains(controller)) return true;
  return index = -1, false;
}
bool StackController::Contains(GuiState state, const std::string& name, int& index) const {
  for (index = 0; index < Count(); ++index)
    if (stack[index].State == state && (state != GuiState::Named || stack[index].Name == name)) return true;
  return index = -1, false;
}

void StackController::Push(GuiState state, Ref<Controller> controller, bool isClosedWithNew, const std::string& name) {
  int index = -1;
  bool isThere = Contains(controller, index) || Contains(state, name, index);
  GuiContainer added{state, controller, isClosedWithNew, name};
  if (!isThere) return stack.push_back(added);
  bool wasCovered = index != Count() - 1;
  // The two change places and the rest stay: with A B C D, pushing B gives A D C B. The former top
  // D now lies at the old index, and if it is marked IsClosedWithNew it is removed, leaving A C B,
  // and then closed.
  if (wasCovered) std::swap(stack[index], stack.back());
  stack.back() = added;
  if (auto covered = stack[index]; wasCovered && covered.IsClosedWithNew) {
    // Last of all: its closing may open screens.
    stack.RemoveAt(index);
    covered.Close();
  }
}

}  // namespace Core::UI
