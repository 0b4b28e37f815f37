/*
 * Ties four counts in the profile to item quantities in the Tolvink inventory, through one table
 * of profile field, item id and analytics type. Earning and spending change the inventory, and its
 * events then bring the new quantity into the profile. Take copies from the inventory to the
 * profile. Give copies the other way and starts the listening, so where both are needed Take must
 * come first.
 */
#include "game/player/MirroredItems.hpp"

#include "game/analytics/AnalyticsManager.hpp"
#include "game/player/Tolvink.hpp"

namespace Core::Managers {

using PellucorGames::TolvinkModule::Tolvink;

namespace {

struct MirroredItem {
  const char *field, *itemId;
  VirtualResourceType resource;
};
// Another mirrored count needs a row here. ProfileManager::Set refuses the fields listed, since it
// asks Has.
constexpr MirroredItem items[] = {
    {"Coin", PellucorGames::TolvinkModule::TolvinkItemIds::Vornpoint, VirtualResourceType::COINS},
    {"Hint", PellucorGames::TolvinkModule::TolvinkItemIds::Hint, VirtualResourceType::OTHER},
    {"Skip", PellucorGames::TolvinkModule::TolvinkItemIds::Skip, VirtualResourceType::OTHER},
    {"LuckyWheel", PellucorGames::TolvinkModule::TolvinkItemIds::Luckywheel, VirtualResourceType::OTHER}};

const MirroredItem* ItemOfField(const std::string& field) {
  for (auto& item : items)
    if (item.field == field) return &item;
  LogOf("ProfileManager").Error(field + " is not implemented.");
  return nullptr;
}

}  // namespace

bool MirroredItems::Has(const std::string& field) {
  return std::any_of(std::begin(items), std::end(items), [&](auto& item) { return item.field == field; });
}

void MirroredItems::Take() {
  // An item for which the inventory has no entry is skipped, and the profile keeps its own count.
  for (auto& item : items)
    if (Tolvink::TryGetEntry(item.itemId)) user->Set(item.field, Tolvink::GetOwnedQuantity(item.itemId));
}

void MirroredItems::Give() {
  // The handlers come off first, so that events raised while the quantities are being set do not
  // write back into the profile. It also keeps a second Give from adding them twice.
  for (auto event : {&Tolvink::ItemAdded, &Tolvink::ItemRemoved}) event->Remove(this, &MirroredItems::OnItemChanged);
  for (auto& item : items) Tolvink::SetOwnedQuantity(item.itemId, user->Get<int>(item.field));
  for (auto event : {&Tolvink::ItemAdded, &Tolvink::ItemRemoved}) event->Add(this, &MirroredItems::OnItemChanged);
}

void MirroredItems::OnItemChanged(const std::string& itemId, int) {
  if (itemId == PellucorGames::TolvinkModule::TolvinkItemIds::MetaToken) return;  // only the inventory has it
  // The whole quantity is read afresh instead of applying the amount, so a missed event leaves no
  // lasting difference.
  for (auto& item : items)
    if (item.itemId == itemId) return user->Set(item.field, Tolvink::GetOwnedQuantity(itemId));
  LogOf("ProfileManager").Warn(itemId + " is not planned in profile management");
}

void MirroredItems::Add(const std::string& name, int amount) {
  if (amount < 0) return LogOf("ProfileManager").Error("Cannot add negative quantity");
  if (amount == 0) return;
  if (auto item = ItemOfField(name)) {
    // Amounts are sent as signed text: earning 5 sends "5", spending 5 sends "-5".
    AxonEvents::VirtualResourceTransaction(std::to_string(amount), item->resource);
    Tolvink::AddItem(item->itemId, amount);
  }
  LogOf("ProfileManager").DebugFormat("Added {0} {1}", amount, name);
}

bool MirroredItems::Check(const std::string& name, int amount) {
  if (amount < 0) return LogOf("ProfileManager").Error("Cannot consume negative quantity"), false;
  // Zero passes for any name, without a look at the table.
  if (amount == 0) return true;
  auto item = ItemOfField(name);
  return item && Tolvink::GetOwnedQuantity(item->itemId) >= amount;
}

bool MirroredItems::TryConsume(const std::string& name, int amount) {
  if (!Check(name, amount)) return false;
  auto item = ItemOfField(name);
  // Reached with an unknown name when the amount is 0, which Check lets through.
  if (!item) return false;
  AxonEvents::VirtualResourceTransaction("-" + std::to_string(amount), item->resource);
  // Spending coins does not count as using a prop.
  if (item->resource != VirtualResourceType::COINS) AxonEvents::UseProp();
  Tolvink::RemoveItem(item->itemId, amount);
  return true;
}

}  // namespace Core::Managers
