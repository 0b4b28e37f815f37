/*
 * Holds the player's item counts in a static map, loads them from a store at the start and writes
 * them back as one payload. Additions and removals pass through the Try methods, which look the
 * item up in the configuration, bound the count, raise an event and then save if AutoSave is on.
 * Otherwise changes wait for the global Save event or a direct SaveNow. Until OnInitialize has
 * reported its result, queries find nothing and changes have no effect.
 */
#include "game/player/Tolvink.hpp"

#include "engine/data/Format.hpp"
#include "engine/data/Json.hpp"
#include "game/foundation/GlobalEventsManager.hpp"

namespace PellucorGames::TolvinkModule {

FIELDS(Item, creatingInstance, id, title, consumable, maxQuantity)
RECORD(InventoryEntry, itemId, quantity)
RECORD(InventoryPayload, initialInventoryGiven, items)
FIELDS(TolvinkConfig, itemDatabase, initialInventory, ValidateItemDatabase, ItemDataBasePaths, CrodleId, AutoSave)

using Jorbitt::InitializationResult;

namespace {

constexpr const char *DefaultStore = "tolvink", *PayloadKey = "inventory";

struct DefaultDataStore : ITolvinkDataStore {
  Ref<CrodleModule::Crodle> GetCrodle(CrodleModule::CrodleErrorHandler onError) override {
    auto config = Tolvink::Config();
    // A missing configuration or a blank id leads to the default name, and without a configuration
    // automatic saving is taken as on.
    bool isNamed = config && !Trim(config->CrodleId).empty();
    return CrodleModule::Crodle::Prefs(isNamed ? config->CrodleId : DefaultStore, std::move(onError),
                                       !config || config->AutoSave);
  }
};

// Amounts that no item could hold end at the largest number.
int Sum(int a, int b) { return static_cast<int>(std::min<int64_t>(int64_t(a) + b, std::numeric_limits<int>::max())); }

}  // namespace

Ref<Item> Item::Create(const std::string& id, const std::string& title, int maxQuantity) {
  auto item = New<Item>();
  item->id = id, item->title = title, item->maxQuantity = maxQuantity;
  return item;
}
std::string Item::ToString() const {
  return Format("Item id: {0}\nTitle: {1}\nMaxQuantity: {2}", id, title, MaxQuantity());
}
std::string InventoryEntry::ToString() const { return Format("item: {0}; quantity: {1}", itemId, quantity); }

Ref<Item> ItemDatabase::Find(const std::string& id) {
  auto config = Tolvink::Config();
  return config ? config->itemDatabase.Get(id, nullptr) : nullptr;
}
List<Ref<Item>> ItemDatabase::GetItems() {
  List<Ref<Item>> items;
  if (auto config = Tolvink::Config())
    for (auto& [id, item] : config->itemDatabase) items.push_back(item);
  return items;
}

Json ItemJsonConverter::WriteJson(const Ref<Item>& item) { return item ? Json(item->Id()) : Json(); }
Ref<Item> ItemJsonConverter::ReadJson(const Json& json) {
  return json.is_string() ? ItemDatabase::Find(json.get<std::string>()) : nullptr;
}

void Tolvink::Initialize(ITolvinkDataStore& place) {
  // Only the address is kept, so the place must live as long as it is in use. It is set before the
  // start because OnInitialize replaces a null one with the default.
  dataStore = &place;
  Initialize();
}

void Tolvink::OnInitialize(Jorbitt::ResultCallback setResult) {
  // Static, because dataStore still points to it after this method has returned.
  static DefaultDataStore defaultStore;
  if (!dataStore) dataStore = &defaultStore;
  store = dataStore->GetCrodle([](CrodleModule::CrodleError error) {
    LogOf("Tolvink").Error("Error loading tolvink crodle: " + EnumName(error));
  });
  Inventory.Clear();
  InventoryPayload payload;
  Guarded("inventory", [&] { payload = store->Get<InventoryPayload>(PayloadKey); });
  for (auto& entry : payload.items) {
    auto item = ItemDatabase::Find(entry.itemId);
    // Entries whose item is not configured are left out, so each one in the map has an item and
    // later code need not test for it.
    if (!item) continue;
    LogOf(*this).DebugFormat("Load inventory entry: {0} - {1}", entry.itemId, entry.quantity);
    Inventory.Set(entry.itemId, {entry.quantity, item});
  }
  if (!Config()->AutoSave) Jorbitt::GlobalEventsManager::Save.Subscribe(this, [] { SaveNow(); });
  // Comes last, since it opens the way for callers: a SaveNow before the loading is done would
  // replace the stored counts with an incomplete set.
  setResult(InitializationResult::Initialized);
}

const ItemEntry* Tolvink::TryGetEntry(const std::string& itemId) {
  return IsReady() ? Inventory.Find(itemId) : nullptr;
}

int Tolvink::GetOwnedQuantity(const std::string& itemId) {
  auto entry = TryGetEntry(itemId);
  return entry ? entry->quantity : 0;
}

bool Tolvink::IsMaxCapacity(const std::string& itemId) {
  auto entry = TryGetEntry(itemId);
  auto item = ItemDatabase::Find(itemId);
  return entry && item && item->MaxQuantity() > 0 && entry->quantity >= item->MaxQuantity();
}

List<ItemEntry> Tolvink::GetEntries() {
  List<ItemEntry> entries;
  if (IsReady())
    for (auto& [id, entry] : Inventory) entries.push_back(entry);
  return entries;
}

void Tolvink::AddItem(const std::string& itemId, int quantity) {
  int added = 0;
  TryAddItem(itemId, quantity, added);
}

bool Tolvink::TryAddItem(const std::string& itemId, int quantity, int& addedQuantity) {
  addedQuantity = 0;
  auto item = ItemDatabase::Find(itemId);
  if (quantity <= 0 || !IsReady() || !item) return false;
  int most = item->MaxQuantity() > 0 ? item->MaxQuantity() : std::numeric_limits<int>::max();
  // Creates the entry at 0 if there is none, which is why unknown ids and amounts below 1 are
  // turned away first.
  auto& entry = Inventory[itemId];
  entry.item = item;
  // With a limit of 10 and 8 held, adding 5 leaves 10 and reports 2.
  int before = std::exchange(entry.quantity, std::clamp(Sum(entry.quantity, quantity), 0, most));
  addedQuantity = std::max(0, entry.quantity - before);
  if (addedQuantity == 0) return false;
  ItemAdded.RaiseGuarded(itemId, addedQuantity);
  SaveIfAutomatic();
  return true;
}

void Tolvink::RemoveItem(const std::string& itemId, int quantity) {
  int removed = 0;
  TryRemoveItem(itemId, quantity, removed);
}

bool Tolvink::TryRemoveItem(const std::string& itemId, int quantity, int& delta) {
  delta = 0;
  if (quantity <= 0 || !IsReady() || !ItemDatabase::Find(itemId) || !Inventory.Has(itemId)) return false;
  auto& entry = Inventory[itemId];
  // Asking for more than is held takes what there is and still succeeds: 5 held less 8 leaves 0
  // and a delta of 5. Whoever needs the full amount must check first.
  int before = std::exchange(entry.quantity, std::max(0, entry.quantity - quantity));
  delta = std::max(0, before - entry.quantity);
  if (delta == 0) return false;
  ItemRemoved.RaiseGuarded(itemId, delta);
  SaveIfAutomatic();
  return true;
}

void Tolvink::SetOwnedQuantity(const std::string& itemId, int quantity) {
  // Works through adding and removing, so events, limits and saving apply: going from 5 to 50 with
  // a limit of 20 ends at 20.
  int present = GetOwnedQuantity(itemId), target = std::max(0, quantity);
  if (target < present) RemoveItem(itemId, present - target);
  else if (target > present) AddItem(itemId, target - present);
}

void Tolvink::SaveIfAutomatic() {
  if (Config()->AutoSave) SaveNow();
}

void Tolvink::SaveNow() {
  if (!IsReady()) return;
  InventoryPayload payload;
  for (auto& [id, entry] : Inventory) payload.items.push_back({id, entry.quantity});
  store->Set(PayloadKey, payload);
  if (!Config()->AutoSave) store->Save();
}

void TolvinkDebugger::InitializeOptionalParameters() {
  Tolvink::Instance().WhenReady([this](InitializationResult) { AddEntries(); });
  AddOptionalButton("RefreshOptionalContainer", [this] { AddEntries(); });
}

void TolvinkDebugger::AddEntries() {
  for (auto& entry : Tolvink::GetEntries()) {
    auto id = entry.item->Id();
    // The row asks for the count by id, so it needs no replacing when the count changes, and
    // HasRow keeps a refresh from adding it twice.
    if (!HasRow(id)) AddOptionalView(id, [id] { return Value(Tolvink::GetOwnedQuantity(id)); });
  }
}

}  // namespace PellucorGames::TolvinkModule
