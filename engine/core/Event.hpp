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

// Listeners, each an owner and an operation. A subscription ends when its owner is destroyed.
template <class... A>
class Event {
 public:
  Event() = default;
  // A copy has the calls written in the asset; listeners made by code belong to the event they were added to.
  Event(const Event& other) { CopyAuthored(other); }
  Event& operator=(const Event& other) {
    if (this != &other) CopyAuthored(other);
    return *this;
  }
  Event(Event&& other) noexcept : listeners(std::move(other.listeners)), lastToken(other.lastToken) {}
  Event& operator=(Event&& other) noexcept {
    std::swap(listeners, other.listeners);
    lastToken = std::max(lastToken, other.lastToken);
    return *this;
  }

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
  // Takes back the latest equal pair. Lambdas that capture are better removed by their token.
  template <class O, class F>
  void Remove(O owner, F operation) {
    Ref<Thing> thing = owner;
    Identity identity(operation);
    Erase([&](const Listener& l) { return l.owner == thing && l.identity == identity; });
  }
  void Remove(int token) {
    Erase([&](const Listener& l) { return l.token == token; });
  }
  template <class O, class F>
  bool Has(O owner, F operation) const {
    Ref<Thing> thing = owner;
    Identity identity(operation);
    return listeners && std::any_of(listeners->begin(), listeners->end(),
                                    [&](const Listener& l) { return l.owner == thing && l.identity == identity; });
  }
  void RemoveAll() { listeners.reset(); }
  void RemoveAll(const Ref<Thing>& owner) {
    if (listeners) std::erase_if(Own(), [&](const Listener& listener) { return listener.owner == owner; });
  }
  bool HasListeners() const {
    if (!listeners) return false;
    for (auto& listener : *listeners)
      if (listener.IsAlive()) return true;
    return false;
  }

  // Calls all that listen at this moment, in order of adding. A fault ends the round and reaches the raiser.
  void Raise(A... values) const {
    Visit([&](const Listener& listener) { listener.call(values...); });
  }
  // The same, but a fault ends only the listener's own call.
  void RaiseGuarded(A... values) const {
    Visit([&](const Listener& listener) { GuardedFor(listener.owner, "listener", [&] { listener.call(values...); }); });
  }

  // For the field tables: calls written in an asset.
  void AddAuthored(std::shared_ptr<const Binding> binding, Ref<Thing> owner, std::function<void(A...)> call) {
    Own().push_back({++lastToken, owner, Identity(0), std::move(call), {}, false, std::move(binding)});
  }
  void RemoveAuthored() {
    if (listeners) std::erase_if(Own(), [](const Listener& listener) { return listener.binding != nullptr; });
  }
  std::vector<std::shared_ptr<const Binding>> Authored() const {
    std::vector<std::shared_ptr<const Binding>> result;
    if (listeners)
      for (auto& listener : *listeners)
        if (listener.binding) result.push_back(listener.binding);
    return result;
  }

 private:
  // Tells whether two operations are the same one.
  struct Identity {
    const void* kind;
    std::array<char, 16> bytes{};
    template <class F>
    explicit Identity(const F& operation) : kind(&Tag<F>) {
      if constexpr (std::is_trivially_copyable_v<F> && !std::is_empty_v<F> && sizeof(F) <= 16)
        std::memcpy(bytes.data(), &operation, sizeof(F));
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

  template <class O, class F>
  int Insert(O& owner, F& operation, bool isKept) {
    Ref<Thing> thing = owner;
    if (!thing) return 0;
    Own().push_back({++lastToken, thing, Identity(operation), Callable(owner, operation),
                     isKept ? Pin(thing.Get()) : Pin(), isKept, nullptr});
    return lastToken;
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
    if (other.listeners)
      for (auto& listener : *other.listeners)
        if (listener.binding) Own().push_back(listener);
  }
  // A round under way keeps its own row of listeners, so that this one may change.
  std::vector<Listener>& Own() {
    if (!listeners) listeners = std::make_shared<std::vector<Listener>>();
    else if (listeners.use_count() > 1) listeners = std::make_shared<std::vector<Listener>>(*listeners);
    std::erase_if(*listeners, [](const Listener& listener) { return !listener.IsAlive(); });
    return *listeners;
  }
  template <class Test>
  void Erase(Test test) {
    if (!listeners) return;
    auto& all = Own();
    for (size_t i = all.size(); i-- > 0;)
      if (test(all[i])) {
        all.erase(all.begin() + static_cast<std::ptrdiff_t>(i));
        return;
      }
  }
  template <class F>
  void Visit(F visit) const {
    auto round = listeners;
    if (!round) return;
    for (auto& listener : *round)
      if (listener.IsAlive()) visit(listener);
  }

  std::shared_ptr<std::vector<Listener>> listeners;
  int lastToken = 0;
};

// A value that tells its subscribers when it changes.
template <class T>
class Subject {
 public:
  Subject() = default;
  explicit Subject(T value) : value(std::move(value)) {}

  const T& Value() const { return value; }
  // Writing what equals the old value calls nobody; a plain list always tells.
  void SetValue(T next) {
    if constexpr (!isPlainList<T> && std::equality_comparable<T>)
      if (value == next) return;
    value = std::move(next);
    changed.Raise(false, value);
  }
  // Calls at once with (true, current), later with (false, new).
  template <class O, class F>
  int Subscribe(O owner, F operation) {
    int token = changed.Add(owner, operation);
    Event<bool, const T&> first;
    first.Add(owner, operation);
    first.Raise(true, value);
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

  T value{};
  Event<bool, const T&> changed;
};

}  // namespace engine
