#pragma once
#include "game/player/UserModel.hpp"

namespace Core::Managers {

// The counts that stand in the profile and belong to the inventory, by the profile's names for them.
class MirroredItems : public Shared {
 public:
  explicit MirroredItems(Ref<Models::ReactiveUser> user) : user(std::move(user)) {}

  static bool Has(const std::string& field);

  // The profile takes over what the inventory has.
  void Take();
  // The inventory gets the profile's counts, and the profile follows it from then on.
  void Give();

  void Add(const std::string& field, int amount);
  bool Check(const std::string& field, int amount);
  bool TryConsume(const std::string& field, int amount);

 private:
  void OnItemChanged(const std::string& itemId, int amount);

  const Ref<Models::ReactiveUser> user;
};

}  // namespace Core::Managers
