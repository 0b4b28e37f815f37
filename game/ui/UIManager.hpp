#pragma once
#include "game/ui/GuiState.hpp"
#include "game/ui/framework/StackController.hpp"
#include "game/ui/framework/Wexmoor.hpp"

namespace engine {
class Canvas;
}
namespace Core {
enum class BonusCategory : int32_t;
enum class BonusMainCategory : int32_t;
}  // namespace Core

namespace Core::UI {

// Include the screen that you talk to.
class MainScreenController;
class MapController;
class GameScreenController;
class HeaderFooterController;

// Which screen is open. Screens and popups are opened by their names, those that have one by their state, and closed by
// Finish. How one opens stands in its own file, in the fields of its controller.
class UIManager : public PellucorGames::WexmoorCore::Wexmoor {
 public:
  static Ref<UIManager> Instance() { return instance; }

  static GuiState CurrentState() { return currentState; }
  static HeadGuiState CurrentHeadState() { return currentHeadState; }
  // Raised before the new state is stored.
  static inline Event<HeadGuiState> OnHeadGuiStateChange;
  static inline Event<HeadGuiState, GuiState> OnGuiStateChange;
  static inline Event<> OnReturnToMap;
  // With the name of the active screen, which alone acts on it. A copy, since acting opens the next one.
  static inline Event<std::string> OnBackButtonClicked;
  // What the back key does while this controller's screen is the active one.
  template <class C>
  static void WhenBackIsPressed(C* controller, void (C::*action)()) {
    OnBackButtonClicked.Add(controller, [controller, action](const std::string& name) {
      if (name == controller->TypeName()) (controller->*action)();
    });
  }

  Ref<MapController> Map;
  Ref<Canvas> AdCanvas;  // above all others
  Event<Ref<MainScreenController>> OnMainScreenCreated;
  OrderedMap<HeadGuiState, int> HeadGuiSessionIndex;  // how many times each was entered
  Core::BonusMainCategory BonusMainCategory{};        // whose chapters are shown

  // The screen of a file in Wexmoor/, which is named as its controller. Gives the opened screen, or none.
  Ref<Controller> OpenByName(const std::string& name) { return OpenScreen(GuiState::Named, name); }
  Ref<Controller> SetGuiState(GuiState newState, HeadGuiState headState = HeadGuiState::None);
  Ref<Controller> SetHeadGuiState(HeadGuiState newState, bool forceSet);
  // For what opens by itself: without such a screen nothing happens.
  Ref<Controller> OpenIfThere(GuiState state) { return HasScreen(state) ? SetGuiState(state) : nullptr; }
  bool HasScreen(GuiState state) const;
  void ReturnToMap() { SetGuiState(GuiState::None, HeadGuiState::Main); }
  static void Finish(Ref<Controller> controller);
  bool IsOnTop(Ref<Controller> controller) const;

  // As a popup, or stacked under a state. Without another asset it is the one of the class name.
  template <class T>
  Ref<T> Open(const std::string& assetName = {}) {
    return OpenAsset(currentState, assetName.empty() ? Table::Of(typeid(T))->name : assetName).template As<T>();
  }
  template <class T>
  Ref<T> Open(GuiState state, const std::string& assetName, bool closeWhenNew) {
    return OpenStacked(state, assetName.empty() ? Table::Of(typeid(T))->name : assetName, closeWhenNew)
        .template As<T>();
  }

  void UpdateActiveUi();
  static Core::BonusMainCategory FamilyOf(BonusCategory category);
  Ref<Controller> SetSpecialLevelsIntro(BonusCategory category) { return SetSpecialLevelsIntro(FamilyOf(category)); }
  Ref<Controller> SetSpecialLevelsIntro(Core::BonusMainCategory family);
  Ref<Controller> SetSpecialLevelsMain(BonusCategory category) { return SetSpecialLevelsMain(FamilyOf(category)); }
  Ref<Controller> SetSpecialLevelsMain(Core::BonusMainCategory family);
  void ShowMessageBox(const std::string& message);
  void ShowLocalizedMessageBox(const std::string& key);
  void ShowError(const std::string& message);
  static void SimulateBackButtonClick();
  // For a moment, where an ad had its cross or a level its tick: a hasty finger taps them twice.
  void ShieldUpperCorners();

  Ref<MainScreenController> MainScreen();
  Ref<GameScreenController> GameScreen();
  void WhenMainScreenCreated(std::function<void(Ref<MainScreenController>)> callback);
  const List<Ref<Canvas>>& AllCanvases();

  // False if the game screen has no such button.
  bool TrySetResetButton(bool active, bool small);
  bool TrySetHomeButton(bool active, bool small);

  bool IsFooterActive() const;
  bool IsFooterLocked() const;
  void SetIsFooterLocked(bool on);
  Ref<SceneObject> HeaderIconMoveTarget() const;
  bool TrySubscribeToHeaderBackButton(const std::string& name);
  bool TryUnsubscribeToHeaderBackButton(const std::string& name);
  bool TrySubscribeToHeaderShopButton(const std::string& name, bool interactable);
  bool TryUnsubscribeToHeaderShopButton(const std::string& name);

  void OnCreated() override;

 private:
  std::string NameOf(GuiState state) const;
  // What comes up or is left under a finger doesn't take the second tap that was meant for what was there.
  void ShieldLastTap();

  Ref<Controller> OpenAsset(GuiState state, const std::string& assetName);
  Ref<Controller> OpenStacked(GuiState state, const std::string& assetName, bool closeWhenNew);
  Ref<Controller> OpenScreen(GuiState state, const std::string& name);
  Ref<Controller> ApplyBareHeadScreen();
  static bool HasAsset(const std::string& assetName);
  void SetCurrentState(GuiState state);
  void SetCurrentHeadState(HeadGuiState state);
  StackController* ActiveStack();
  const StackController* ActiveStack() const { return const_cast<UIManager*>(this)->ActiveStack(); }
  static void Clear(StackController& stack);
  void ClearPopups(bool keepsResult);
  void FinishHere(Ref<Controller> controller);
  // By an ad, below which all sleeps: it has the back key, and messages come in front of it.
  bool IsCovered() const;

  static inline Ref<UIManager> instance;
  static inline GuiState currentState = GuiState::None;
  static inline HeadGuiState currentHeadState = HeadGuiState::Loading;

  Ref<Canvas> MapCanvas, TopCanvas, MainCanvas, GameCanvas, HeaderFooterCanvas;
  Ref<HeaderFooterController> headerFooter;
  Ref<MainScreenController> mainScreen;
  Ref<GameScreenController> gameScreen;
  std::optional<StackController> mainStack, gamePlayStack;
  List<Ref<Controller>> idlePopups;
  List<Ref<Canvas>> allCanvases;

  COMPONENT(UIManager, PellucorGames::WexmoorCore::Wexmoor)
};

}  // namespace Core::UI
