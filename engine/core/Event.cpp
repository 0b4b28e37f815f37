/*
 * Keeps an event's listeners in a row that is not edited once it is in place. Change builds a new
 * row from the living listeners and swaps it in, while a Round under way holds on to the old one.
 * Adding, removing and copying all go through Change, and single listeners are looked up through
 * Find. A listener whose owner is gone is passed over at once, but leaves the row only at the next
 * Change.
 */
#include "engine/core/Event.hpp"

#include <algorithm>

#include "engine/core/Table.hpp"

namespace engine {

namespace {

// Never given twice, so that an old token removes nothing else. Main thread only.
int lastToken = 0;

}  // namespace

// One subscription, const once it is in a row, so that several rows and events can share it. Only
// calls written in an asset have a binding.
struct EventCore::Listener {
  int token;
  Ref<Thing> owner;
  Identity identity;
  Call call;
  Pin pin;
  bool isKept;
  std::shared_ptr<const Binding> binding;

  bool IsAlive() const { return isKept || owner; }
  bool IsPair(const Ref<Thing>& otherOwner, const Identity& otherIdentity) const {
    return owner == otherOwner && identity == otherIdentity;
  }
};

// A round under way walks on through the old row. That one goes last: what ends with it may change this event again.
template <class Test>
void EventCore::Change(Test stays, std::shared_ptr<const Listener> added) {
  // With no row and nothing to add, the event stays without a row.
  if (!listeners && !added) return;
  auto next = std::make_shared<Row>();
  if (listeners) {
    next->reserve(listeners->size() + 1);
    for (auto& listener : *listeners)
      if (listener->IsAlive() && stays(*listener)) next->push_back(listener);
  }
  if (added) next->push_back(std::move(added));
  std::swap(listeners, next);
}

// The latest one that is alive, or none.
template <class Test>
const EventCore::Listener* EventCore::Find(Test test) const {
  if (!listeners) return nullptr;
  // Searched from the back: if tokens 3 and 8 have the same pair, 8 is found.
  auto found = std::find_if(listeners->rbegin(), listeners->rend(),
                            [&](auto& listener) { return listener->IsAlive() && test(*listener); });
  return found == listeners->rend() ? nullptr : found->get();
}

template <class Test>
void EventCore::RemoveLatest(Test test) {
  // Compared by address, so an equal pair added earlier stays.
  if (auto latest = Find(test)) Change([&](const Listener& listener) { return &listener != latest; });
}

int EventCore::Insert(const Ref<Thing>& owner, const Identity& identity, Call call, bool isKept) {
  // Counted up before use, so the first token is 1 and 0 is left to mean that nothing was added.
  int token = ++lastToken;
  Listener listener{token, owner, identity, std::move(call), isKept ? Pin(owner.Get()) : Pin(), isKept, nullptr};
  Change([](const Listener&) { return true; }, std::make_shared<const Listener>(std::move(listener)));
  return token;
}

void EventCore::Remove(int token) {
  RemoveLatest([&](const Listener& listener) { return listener.token == token; });
}
void EventCore::RemoveLatest(const Ref<Thing>& owner, const Identity& identity) {
  RemoveLatest([&](const Listener& listener) { return listener.IsPair(owner, identity); });
}
void EventCore::RemoveAll(const Ref<Thing>& owner) {
  // Goes by owner alone, so authored calls to that target leave too.
  Change([&](const Listener& listener) { return listener.owner != owner; });
}

bool EventCore::HasPair(const Ref<Thing>& owner, const Identity& identity) const {
  return Find([&](const Listener& listener) { return listener.IsPair(owner, identity); });
}
bool EventCore::HasListeners() const {
  return Find([](const Listener&) { return true; });
}

void EventCore::Round(Way way, const std::function<void(const Call&)>& visit) const {
  // Holding the row fixes who is called: a listener added during the round waits for the next, and
  // one removed during it is still called while its owner lives.
  auto round = listeners;
  if (!round) return;
  for (auto& listener : *round) {
    if (!listener->IsAlive()) continue;
    // A kept listener may have outlived its owner, so the owner is tested before it is asked.
    if (way == Way::Awake && listener->owner && listener->owner->IsAsleep()) continue;
    if (way == Way::Plain) visit(listener->call);
    else GuardedFor(listener->owner, "listener", [&] { visit(listener->call); });
  }
}

void EventCore::AddAuthored(std::shared_ptr<const Binding> binding, const Type* valueType) {
  // Without a value type the row is not read, as the event may have no values.
  auto call = [binding, valueType](Values row) { binding->Call(valueType, valueType ? row[0] : nullptr); };
  // The identity is that of an int, which no operation added by code has, so removal by pair
  // passes over it.
  Listener listener{++lastToken, binding->target, Identity(0), std::move(call), {}, false, binding};
  Change([](const Listener&) { return true; }, std::make_shared<const Listener>(std::move(listener)));
}

void EventCore::RemoveAuthored() {
  Change([](const Listener& listener) { return !listener.binding; });
}

std::vector<std::shared_ptr<const Binding>> EventCore::Authored() const {
  std::vector<std::shared_ptr<const Binding>> result;
  if (listeners)
    for (auto& listener : *listeners)
      if (listener->binding) result.push_back(listener->binding);
  return result;
}

void EventCore::CopyAuthored(const EventCore& other) {
  // Only the authored calls are replaced; what code added to this event stays.
  RemoveAuthored();
  auto row = other.listeners;
  if (!row) return;
  // The listener itself is shared, so it has the same token in both events.
  for (auto& listener : *row)
    if (listener->binding) Change([](const Listener&) { return true; }, listener);
}

}  // namespace engine
