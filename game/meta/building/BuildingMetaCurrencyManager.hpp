#pragma once
#include "engine/text/Text.hpp"
#include "game/meta/building/SingletonManager.hpp"

namespace Core::Managers {

// The player's hammers: won in levels, paid for building.
class BuildingMetaCurrencyManager : public SingletonManager<BuildingMetaCurrencyManager> {
 public:
  Event<> CurrencyChanged;

  void Initialize() { SetManagerInitialized(); }
  static int CurrencyAmount();
  static bool HasEnoughCurrency(int required) { return CurrencyAmount() >= required; }
  static void AddCurrency(int amount) { SetCurrency(CurrencyAmount() + amount); }
  // False, and nothing is spent, when there are too few.
  static bool SpendCurrency(int amount);
  static void SetCurrency(int amount);
  // One for each solved level that has brought none yet. Gives their number.
  static int GiveEarned();
  static inline bool IsHammerNew = false;  // the win panel has one to show

  void OnCreated() override;

  COMPONENT(BuildingMetaCurrencyManager, SingletonManager<BuildingMetaCurrencyManager>)
};

}  // namespace Core::Managers

namespace Core::UI {

// Shows how many hammers there are.
class BuildingCurrencyVisualUpdater : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void UpdateCurrency();

  Ref<TextGraphic> _currencyText;

  COMPONENT(BuildingCurrencyVisualUpdater, Component)
};

}  // namespace Core::UI
