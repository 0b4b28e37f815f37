#pragma once
#include <optional>

#include "game/ui/GuiState.hpp"
#include "game/ui/framework/Controller.hpp"

namespace Core::UI {

using PellucorGames::WexmoorCore::Controller;

// One opened screen in a stack.
struct GuiContainer {
  GuiState State = GuiState::None;
  Ref<Controller> Instance;
  bool IsClosedWithNew = false;  // goes when another screen that is stacked already comes up over it
  std::string Name = {};         // of its file, where it has no state of its own

  void Close() const;
  void CloseAndUnmount() const;
  bool Contains(const Ref<Controller>& controller) const { return Instance && Instance == controller; }
};

// The opened screens of one head screen, which itself lies at the bottom and always stays.
class StackController {
 public:
  explicit StackController(Ref<Controller> headScreen) : stack{{GuiState::None, headScreen}} {}

  int Count() const { return stack.Count(); }
  const GuiContainer& Peek() const { return stack.back(); }
  std::optional<GuiContainer> Pop();
  // A screen that is stacked already comes to the top instead of lying there twice.
  void Push(GuiState state, Ref<Controller> controller, bool isClosedWithNew, const std::string& name = {});
  bool Contains(const Ref<Controller>& controller, int& index) const;
  // Screens without a state of their own are told apart by their names.
  bool Contains(GuiState state, const std::string& name, int& index) const;

 private:
  List<GuiContainer> stack;
};

}  // namespace Core::UI
