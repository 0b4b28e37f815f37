#pragma once
#include "engine/time/Date.hpp"
#include "engine/ui/Layout.hpp"
#include "game/meta/FooterUnit.hpp"
#include "game/meta/LockMessageBehaviour.hpp"

namespace Core::UI {

// The tabs below the screens. Which ones there are is decided from outside; a marker lies under the one in use.
class FooterPanelController : public Component {
 public:
  Event<bool> OnFooterEnabledChanged;  // whether it has tabs worth showing
  Event<FooterElementType> OnFooterButtonClick;

  bool IsElementActive(FooterElementType element) const;
  // False if there is no such tab.
  bool TrySetElementActive(FooterElementType element, bool isActive);
  bool IsFooterButtonsPanelActive() const { return _isFooterButtonsPanelActive; }
  // Off: all tabs are locked, whatever each of them says.
  bool IsInteractable() const { return _isInteractable; }
  void SetIsInteractable(bool on);

  // After a change of screen. One without a tab changes nothing.
  void RefreshButtons(GuiState currentState, BonusMainCategory category);
  bool TrySetIndex(FooterElementType element);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void CreateUnits();
  void ShowFeatureTabs();
  void SetIsFooterButtonsPanelActive(bool on);
  void SpreadButtons();
  int CountShownUnits() const;
  void SetElementInteractable(FooterElementType element);
  void OnDisabledClick(FooterElementType element);
  Routine CountDown(TimeSpan cooldown);

  Routine MoveTo(FooterElementType element);
  void StartAnimationSequence(FooterElementType element);
  Routine MoveMarker(Vector3 start, float targetX, float duration);
  Routine SnapLater();
  void Snap();

  Ref<SceneObject> _bgPanel;  // the marker
  float _buttonOriginalPositionHeight = 0, _buttonLiftAmount = 50;
  Ref<SceneObject> _longPanel, _shortPanel;  // with tabs and without
  Ref<LayoutGroup> _longPanelButtonsRoot;
  Ref<LockMessageBehaviour> _lockMessageBehaviour;

  FooterElementType _activePanel = FooterElementType::None;
  bool _needsRefresh = false, _isFooterButtonsPanelActive = false, _isInteractable = true;
  Handle _handle;
  OrderedMap<FooterElementType, Ref<FooterUnit>> _units;
  OrderedMap<FooterElementType, bool> _interactabilityDictionary;

  COMPONENT(FooterPanelController, Component)
};

}  // namespace Core::UI
