#pragma once
#include "engine/data/JsonForward.hpp"
#include "game/foundation/Module.hpp"
#include "game/foundation/crodle/Crodle.hpp"

namespace PellucorGames::TolvinkModule {

namespace TolvinkItemIds {
constexpr const char *Vornpoint = "it-vornpoint", *Hint = "it-hint", *Skip = "it-skip", *Luckywheel = "it-luckywheel",
                     *MetaToken = "it-meta-token";
}

// What there is to be held.
class Item : public Shared {
 public:
  static Ref<Item> Create(const std::string& id, const std::string& title, int maxQuantity);

  const std::string& Id() const { return id; }
  const std::string& Title() const { return title; }
  virtual int MaxQuantity() const { return maxQuantity; }  // 0 or less: as many as one likes
  std::string ToString() const;

 private:
  bool creatingInstance = false, consumable = false;
  std::string id, title;
  int maxQuantity = 0;

  COMPONENT(Item, Shared)
};

// How many the player holds.
struct ItemEntry {
  int quantity = 0;
  Ref<Item> item;
};

struct InventoryEntry {
  std::string itemId;
  int quantity = 0;
  std::string ToString() const;
};

// The whole inventory as it is stored.
struct InventoryPayload {
  bool initialInventoryGiven = false;
  List<InventoryEntry> items;
};

// Where the inventory is kept.
struct ITolvinkDataStore {
  virtual ~ITolvinkDataStore() = default;
  virtual Ref<CrodleModule::Crodle> GetCrodle(CrodleModule::CrodleErrorHandler onError) = 0;
};

class TolvinkConfig : public Jorbitt::OfflineModuleConfig {
 public:
  OrderedMap<std::string, Ref<Item>> itemDatabase;
  List<InventoryEntry> initialInventory;
  bool ValidateItemDatabase = false;
  List<std::string> ItemDataBasePaths;
  std::string CrodleId = "tolvink";
  bool AutoSave = true;

  COMPONENT(TolvinkConfig, Jorbitt::OfflineModuleConfig)
};

class TolvinkDebugger;

// The player's inventory. Until it has started every operation changes nothing.
class Tolvink : public Jorbitt::Module<Tolvink, TolvinkConfig, TolvinkDebugger> {
 public:
  using Jorbitt::Readiness::Initialize;
  // With another place to keep it.
  void Initialize(ITolvinkDataStore& dataStore);

  // Item id and how many; raised before the change is saved.
  static inline Event<const std::string&, int> ItemAdded, ItemRemoved;

  static bool HasItem(const std::string& itemId) { return GetOwnedQuantity(itemId) > 0; }
  static int GetOwnedQuantity(const std::string& itemId);
  static bool IsMaxCapacity(const std::string& itemId);
  static const ItemEntry* TryGetEntry(const std::string& itemId);
  static List<ItemEntry> GetEntries();
  static void AddItem(const std::string& itemId, int quantity);
  static bool TryAddItem(const std::string& itemId, int quantity, int& addedQuantity);
  static void RemoveItem(const std::string& itemId, int quantity);
  static bool TryRemoveItem(const std::string& itemId, int quantity, int& delta);
  static void SetOwnedQuantity(const std::string& itemId, int quantity);
  static void SaveNow();

 protected:
  void OnInitialize(Jorbitt::ResultCallback setResult) override;

 private:
  static bool IsReady() { return Instance().Ready(); }
  static void SaveIfAutomatic();

  static inline ITolvinkDataStore* dataStore = nullptr;
  static inline Ref<CrodleModule::Crodle> store;
  static inline OrderedMap<std::string, ItemEntry> Inventory;
};

class TolvinkDebugger : public Jorbitt::ModuleDebugger<TolvinkDebugger, Tolvink, TolvinkConfig> {
 protected:
  void InitializeOptionalParameters() override;

 private:
  void AddEntries();
};

// Looks items up in the configuration.
namespace ItemDatabase {

Ref<Item> Find(const std::string& id);
List<Ref<Item>> GetItems();
// None for an unknown id; an item of another class is a fault.
template <class T>
Ref<T> Find(const std::string& id) {
  auto item = Find(id);
  auto typed = item.As<T>();
  if (item && !typed) throw FailedCast(id + " is a " + item->TypeName());
  return typed;
}
template <class T>
bool TryFind(const std::string& id, Ref<T>& item) {
  return static_cast<bool>(item = Find(id).template As<T>());
}

// All of one class for which the test holds; without a test, all of them.
template <class T = Item>
List<Ref<T>> Filter(const std::function<bool(const T&)>& predicate = nullptr) {
  List<Ref<T>> items;
  for (auto& item : GetItems())
    if (auto typed = item.As<T>(); typed && (!predicate || predicate(*typed))) items.push_back(typed);
  return items;
}

}  // namespace ItemDatabase

// Items in documents: by their ids.
namespace ItemJsonConverter {
Json WriteJson(const Ref<Item>& item);
Ref<Item> ReadJson(const Json& json);
}  // namespace ItemJsonConverter

}  // namespace PellucorGames::TolvinkModule
