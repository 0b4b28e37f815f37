#include "game/meta/building/BuildingMetaCurrencyManager.hpp"

#include "game/startup/Tolvink.hpp"

namespace Core::Managers {

FIELDS(BuildingMetaCurrencyManager)

using PellucorGames::TolvinkModule::Tolvink;
using PellucorGames::TolvinkModule::TolvinkItemIds::MetaToken;

int BuildingMetaCurrencyManager::CurrencyAmount() { return Tolvink::GetOwnedQuantity(MetaToken); }
void BuildingMetaCurrencyManager::SetCurrency(int amount) { Tolvink::SetOwnedQuantity(MetaToken, amount); }

bool BuildingMetaCurrencyManager::SpendCurrency(int amount) {
  if (!HasEnoughCurrency(amount)) return false;
  SetCurrency(CurrencyAmount() - amount);
  return true;
}

void BuildingMetaCurrencyManager::OnCreated() {
  for (auto event : {&Tolvink::ItemAdded, &Tolvink::ItemRemoved})
    event->Add(this, [this](const std::string& itemId, int) {
      if (itemId == MetaToken) CurrencyChanged.Raise();
    });
}

}  // namespace Core::Managers

namespace Core::UI {

FIELDS(BuildingCurrencyVisualUpdater, _currencyText)

using Managers::BuildingMetaCurrencyManager;

void BuildingCurrencyVisualUpdater::OnEnabled() {
  auto wallet = BuildingMetaCurrencyManager::Instance();
  if (!wallet) return;
  wallet->CurrencyChanged.Add(this, &BuildingCurrencyVisualUpdater::UpdateCurrency);
  wallet->WhenInitialized(this, [this] { UpdateCurrency(); });
}
void BuildingCurrencyVisualUpdater::OnDisabled() {
  if (auto wallet = BuildingMetaCurrencyManager::Instance()) wallet->CurrencyChanged.RemoveAll(this);
}
void BuildingCurrencyVisualUpdater::UpdateCurrency() {
  _currencyText->text = std::to_string(BuildingMetaCurrencyManager::CurrencyAmount());
}

}  // namespace Core::UI
