#pragma once
#include <algorithm>
#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Log.hpp"
#include "engine/core/Thing.hpp"

namespace engine {

struct Binding;  // a call written in an asset

// Never given twice, so that an old token removes nothing else. Main thread only.
inline int lastListenerToken = 0;

// Listeners, each an owner and an operation. A subscription ends when its owner is destroyed.
template <class... A>
class Event {
  // Operations of one type are the same one if their bytes are.
  template <class F>
  static constexpr bool IsComparable = std::is_empty_v<F> ||
                                       (std::has_unique_object_representations_v<F> && sizeof(F) <= 16);

 public:
  Event() = default;
  // A copy has the calls written in the asset; listeners made by code belong to the event they were added to.
  Event(const Event& other) { CopyAuthored(other); }
  Event& operator=(const Event& other) {
    if (this != &other) CopyAuthored(other);
    return *this;
  }
  Event(Event&&) = default;
  Event& operator=(Event&&) = default;

  // The operation is &Level::OnWin, a function or a lambda, and may take fewer values than the event has: none.
  // Gives a token for Remove; 0 if there is no owner.
  template <class O, class F>
  int Add(O owner, F operation) {
    return Insert(owner, operation, false);
  }
  // Goes on after its owner is destroyed.
  template <class O, class F>
  int AddKept(O owner, F operation) {
    return Insert(owner, operation, true);
  }
  // Takes back the latest equal pair. What cannot be compared, as std::function, is removed by its token.
  template <class O, class F>
  requires IsComparable<F>
  void Remove(O owner, F operation) {
    Ref<Thing> thing = owner;
    Identity identity(operation);
    RemoveLatest([&](const Listener& l) { return l.owner == thing && l.identity == identity; });
  }
  void Remove(int token) {
    RemoveLatest([&](const Listener& l) { return l.token == token; });
  }
  template <class O, class F>
  requires IsComparable<F>
  bool Has(O owner, F operation) const {
    Ref<Thing> thing = owner;
    Identity identity(operation);
    return Find([&](const Listener& l) { return l.owner == thing && l.identity == identity; });
  }
  void RemoveAll() { listeners.reset(); }
  void RemoveAll(const Ref<Thing>& owner) {
    Change([&](const Listener& listener) { return listener.owner != owner; });
  }
  bool HasListeners() const {
    return Find([](const Listener&) { return true; });
  }

  // Calls all that listen at this moment, in order of adding. A fault ends the round and reaches the raiser.
  void Raise(A... values) const {
    Visit([&](const Listener& listener) { listener.call(values...); });
  }
  // The same, but a fault ends only the listener's own call.
  void RaiseGuarded(A... values) const {
    Visit([&](const Listener& listener) { GuardedFor(listener.owner, "listener", [&] { listener.call(values...); }); });
  }
  // Without those who are asleep.
  void RaiseAwake(A... values) const {
    Visit([&](const Listener& listener) {
      if (listener.owner && listener.owner->IsAsleep()) return;
      GuardedFor(listener.owner, "listener", [&] { listener.call(values...); });
    });
  }

  // For the field tables: calls written in an asset.
  void AddAuthored(std::shared_ptr<const Binding> binding, Ref<Thing> owner, std::function<void(A...)> call) {
    Insert({++lastListenerToken, owner, Identity(0), std::move(call), {}, false, std::move(binding)});
  }
  void RemoveAuthored() {
    Change([](const Listener& listener) { return !listener.binding; });
  }
  std::vector<std::shared_ptr<const Binding>> Authored() const {
    std::vector<std::shared_ptr<const Binding>> result;
    if (listeners)
      for (auto& listener : *listeners)
        if (listener->binding) result.push_back(listener->binding);
    return result;
  }

 private:
  // Tells whether two operations are the same one.
  struct Identity {
    const void* kind;
    std::array<char, 16> bytes{};
    template <class F>
    explicit Identity(const F& operation) : kind(&Tag<F>) {
      if constexpr (IsComparable<F> && !std::is_empty_v<F>) std::memcpy(bytes.data(), &operation, sizeof(F));
    }
    bool operator==(const Identity&) const = default;
    template <class F>
    static inline const char Tag = 0;
  };
  struct Listener {
    int token;
    Ref<Thing> owner;
    Identity identity;
    std::function<void(A...)> call;
    Pin pin;
    bool isKept;
    std::shared_ptr<const Binding> binding;
    bool IsAlive() const { return isKept || owner; }
  };
  using Row = std::vector<std::shared_ptr<const Listener>>;

  template <class O, class F>
  int Insert(O& owner, F& operation, bool isKept) {
    Ref<Thing> thing = owner;
    if (!thing) return 0;
    int token = ++lastListenerToken;
    Insert({token, thing, Identity(operation), Callable(owner, operation), isKept ? Pin(thing.Get()) : Pin(), isKept,
            nullptr});
    return token;
  }
  void Insert(Listener listener) {
    Change([](const Listener&) { return true; }, std::make_shared<const Listener>(std::move(listener)));
  }

  template <class O, class F>
  static std::function<void(A...)> Callable(O& owner, F& operation) {
    if constexpr (std::is_member_function_pointer_v<F>) {
      auto target = &*owner;
      if constexpr (std::is_invocable_v<F, decltype(target), A...>)
        return [target, operation](A... values) { (target->*operation)(values...); };
      else return [target, operation](A...) { (target->*operation)(); };
    } else if constexpr (std::is_invocable_v<F&, A...>) {
      return [operation](A... values) mutable { operation(values...); };
    } else {
      return [operation](A...) mutable { operation(); };
    }
  }

  void CopyAuthored(const Event& other) {
    RemoveAuthored();
    auto row = other.listeners;
    if (!row) return;
    for (auto& listener : *row)
      if (listener->binding) Insert(*listener);
  }
  // A round under way walks on through the old row. That one goes last: what ends with it may change this event again.
  template <class Test>
  void Change(Test stays, std::shared_ptr<const Listener> added = nullptr) {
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
  const Listener* Find(Test test) const {
    if (!listeners) return nullptr;
    auto found = std::find_if(listeners->rbegin(), listeners->rend(),
                              [&](auto& listener) { return listener->IsAlive() && test(*listener); });
    return found == listeners->rend() ? nullptr : found->get();
  }
  template <class Test>
  void RemoveLatest(Test test) {
    if (auto latest = Find(test)) Change([&](const Listener& listener) { return &listener != latest; });
  }
  template <class F>
  void Visit(F visit) const {
    auto round = listeners;
    if (!round) return;
    for (auto& listener : *round)
      if (listener->IsAlive()) visit(*listener);
  }

  std::shared_ptr<Row> listeners;

  template <class>
  friend class Subject;
};

// A value that tells its subscribers when it changes.
template <class T>
class Subject {
 public:
  explicit Subject(T value = {}) : value(std::make_shared<T>(std::move(value))) {}
  Subject(const Subject&) = delete;

  const T& Value() const { return *value; }
  // Writing what equals the old value calls nobody; a plain list always tells.
  void SetValue(T next) {
    if constexpr (!isPlainList<T> && std::equality_comparable<T>)
      if (*value == next) return;
    *value = std::move(next);
    // A subscriber may write again, or end this subject: each gets its own copy of what is there by then. The fault of
    // one ends its own call alone.
    changed.Visit([value = value](auto& subscriber) {
      GuardedFor(subscriber.owner, "subscriber", [&] { subscriber.call(false, T(*value)); });
    });
  }
  // Calls at once with (true, current), later with (false, new). A fault in the first call ends the subscription.
  template <class O, class F>
  int Subscribe(O owner, F operation) {
    int token = changed.Add(owner, operation);
    Event<bool, const T&> first;
    first.Add(owner, operation);
    try {
      first.Raise(true, T(*value));
    } catch (...) {
      changed.Remove(token);
      throw;
    }
    return token;
  }
  template <class O, class F>
  void Unsubscribe(O owner, F operation) {
    changed.Remove(owner, operation);
  }
  void Unsubscribe(int token) { changed.Remove(token); }
  void UnsubscribeAll(const Ref<Thing>& owner) { changed.RemoveAll(owner); }

 private:
  template <class U>
  static constexpr bool isPlainList = requires(const U& u) {
    u.Count(), u.size();
  };

  const std::shared_ptr<T> value;
  Event<bool, const T&> changed;
};

}  // namespace engine
