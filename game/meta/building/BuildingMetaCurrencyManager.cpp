/*
 * Keeps the hammers as the owned quantity of one Tolvink item, with no second count beside it.
 * Tolvink's events for that item are passed on as CurrencyChanged, on which the text display
 * refreshes itself. Hammers for solved levels are worked out from the passed levels and a stored
 * mark that tells how far they have been given.
 */
#include "game/meta/building/BuildingMetaCurrencyManager.hpp"

#include "game/config/RemoteConfigManager.hpp"
#include "game/config/RemoteConfigModels.hpp"
#include "game/meta/building/BuildingMetaManager.hpp"
#include "game/player/ProfileManager.hpp"
#include "game/player/Tolvink.hpp"

namespace Core::Managers {

FIELDS(BuildingMetaCurrencyManager)

using PellucorGames::TolvinkModule::Tolvink;
using PellucorGames::TolvinkModule::TolvinkItemIds::MetaToken;

int BuildingMetaCurrencyManager::CurrencyAmount() { return Tolvink::GetOwnedQuantity(MetaToken); }
void BuildingMetaCurrencyManager::SetCurrency(int amount) { Tolvink::SetOwnedQuantity(MetaToken, amount); }

bool BuildingMetaCurrencyManager::SpendCurrency(int amount) {
  // Exactly enough will do: 3 hammers pay a price of 3 and leave 0.
  if (!HasEnoughCurrency(amount)) return false;
  SetCurrency(CurrencyAmount() - amount);
  return true;
}

// A new installation has the levels from the cloud but no village: it gets them all again.
int BuildingMetaCurrencyManager::GiveEarned() {
  // Leaves before the mark is moved, so levels solved in the meantime still count at a later call.
  if (!RemoteConfigManager::AdmostConfig()->isBuildingMetaEnabled || !Tolvink::Instance().Ready()) return 0;
  auto& user = ProfileManager::Instance()->CurrentUser();
  int last = BuildingMetaProgressData::LastTokenGainedLevel();
  int earned = static_cast<int>(std::count_if(user.PassedLevels.begin(), user.PassedLevels.end(), [&](auto& level) {
    // What counts is the level that a solved one leads to. With the mark at 5, a start level of 3
    // and OpenedLevel 8, the solved levels 5, 6 and 7 lead to 6, 7 and 8 and bring three hammers,
    // while level 4 leads to 5 and brings none.
    int next = level.LN + 1;
    return next > last && next >= BuildingMetaManager::MetaStartLevel && next <= user.OpenedLevel;
  }));
  if (earned == 0) return 0;
  // OpenedLevel is also the upper bound of the count, so a second call without a newly opened
  // level finds nothing above the mark.
  BuildingMetaProgressData::SetLastTokenGainedLevel(user.OpenedLevel);
  AddCurrency(earned);
  return earned;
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
  // Hammers owned from before raise no change event, so the first amount is shown this way.
  wallet->WhenInitialized(this, [this] { UpdateCurrency(); });
}
void BuildingCurrencyVisualUpdater::OnDisabled() {
  if (auto wallet = BuildingMetaCurrencyManager::Instance()) wallet->CurrencyChanged.RemoveAll(this);
}
void BuildingCurrencyVisualUpdater::UpdateCurrency() {
  _currencyText->text = std::to_string(BuildingMetaCurrencyManager::CurrencyAmount());
}

}  // namespace Core::UI
