/*
 * Keeps values by key and tells subscribers of changes while the model is bound. Changes made
 * while it is unbound are stored silently, and the next Bind passes on the present values.
 */
#include "game/foundation/BaseModel.hpp"

namespace PellucorGames::WexmoorCore {

Value BaseModel::Get(const std::string& key) const {
  auto member = cache.Find(key);
  if (!member) throw MissingKey("the model has no " + key);
  return member->value;
}

void BaseModel::Set(const std::string& key, const Value& value) {
  auto member = cache.Find(key);
  if (!member) return cache.Set(key, {.value = value});
  if (member->value == value) return;
  member->value = value;
  if (!isBound) return;
  // One of the callbacks may write this key again: those behind it then hear of the newer value.
  auto told = member->told;
  *told = value;
  member->bindings.RaiseGuarded(false, *told);
}

void BaseModel::Bind() {
  if (std::exchange(isBound, true)) return;
  // Goes by index and hands out a copy, because a callback may add keys or write this one while
  // the loop runs.
  for (int i = 0; i < cache.Count(); ++i) cache.At(i).second.bindings.Raise(true, Value(cache.At(i).second.value));
}

void BaseModel::Unbind() { isBound = false; }

BaseModel::ReactiveMember* BaseModel::Find(const std::string& key, const char* purpose) {
  auto member = cache.Find(key);
  if (!member) LogOf("BaseModel").Error("Cannot " + std::string(purpose) + ", " + key + " does not exist.");
  return member;
}

void BaseModel::ComplainOfCallback() { LogOf("BaseModel").Error("Callback cannot be null."); }

}  // namespace PellucorGames::WexmoorCore
