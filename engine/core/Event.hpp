#pragma once
#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Thing.hpp"

namespace engine {

struct Binding;  // a call written in an asset
struct Type;

// What all events share, whatever values they give.
class EventCore {
 public:
  EventCore() = default;
  // A copy has the calls written in the asset; listeners made by code belong to the event they were added to.
  EventCore(const EventCore& other) { CopyAuthored(other); }
  EventCore& operator=(const EventCore& other) {
    if (this != &other) CopyAuthored(other);
    return *this;
  }
  EventCore(EventCore&&) = default;
  EventCore& operator=(EventCore&&) = default;

  void Remove(int token);
  void RemoveAll() { listeners.reset(); }
  void RemoveAll(const Ref<Thing>& owner);
  bool HasListeners() const;

  // For the field tables: calls written in an asset. The type is that of the event's only value, or none.
  void AddAuthored(std::shared_ptr<const Binding> binding, const Type* valueType);
  void RemoveAuthored();
  std::vector<std::shared_ptr<const Binding>> Authored() const;

 protected:
  // Operations of one type are the same one if their bytes are.
  template <class F>
  static constexpr bool IsComparable = std::is_empty_v<F> ||
                                       (std::has_unique_object_representations_v<F> && sizeof(F) <= 16);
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
  // The addresses of the event's values, which only Event<...> knows by their types.
  using Values = const void* const*;
  using Call = std::function<void(Values)>;
  enum class Way { Plain, Guarded, Awake };

  int Insert(const Ref<Thing>& owner, const Identity& identity, Call call, bool isKept);
  void RemoveLatest(const Ref<Thing>& owner, const Identity& identity);
  bool HasPair(const Ref<Thing>& owner, const Identity& identity) const;
  // Visits the calls of all that listen at this moment, in order of adding.
  void Round(Way way, const std::function<void(const Call&)>& visit) const;

 private:
  struct Listener;
  using Row = std::vector<std::shared_ptr<const Listener>>;

  void CopyAuthored(const EventCore& other);
  template <class Test>
  void Change(Test stays, std::shared_ptr<const Listener> added = nullptr);
  template <class Test>
  const Listener* Find(Test test) const;
  template <class Test>
  void RemoveLatest(Test test);

  std::shared_ptr<Row> listeners;
};

// Listeners, each an owner and an operation. A subscription ends when its owner is destroyed.
template <class... A>
class Event : public EventCore {
 public:
  using EventCore::Remove;

  // The operation is &Level::OnWin, a function or a lambda, and may take fewer values than the event has: none.
  // Gives a token for Remove; 0 if there is no owner.
  template <class O, class F>
  int Add(O owner, F operation) {
    return InsertPair(owner, operation, false);
  }
  // Goes on after its owner is destroyed.
  template <class O, class F>
  int AddKept(O owner, F operation) {
    return InsertPair(owner, operation, true);
  }
  // Takes back the latest equal pair. What cannot be compared, as std::function, is removed by its token.
  template <class O, class F>
  requires IsComparable<F>
  void Remove(O owner, F operation) { RemoveLatest(owner, Identity(operation)); }
  template <class O, class F>
  requires IsComparable<F>
  bool Has(O owner, F operation) const { return HasPair(owner, Identity(operation)); }

  // Calls all that listen at this moment, in order of adding. A fault ends the round and reaches the raiser.
  void Raise(A... values) const { Pass(Way::Plain, values...); }
  // The same, but a fault ends only the listener's own call.
  void RaiseGuarded(A... values) const { Pass(Way::Guarded, values...); }
  // Without those who are asleep.
  void RaiseAwake(A... values) const { Pass(Way::Awake, values...); }

 private:
  static constexpr auto Places = std::index_sequence_for<A...>();

  void Pass(Way way, const std::remove_reference_t<A>&... values) const {
    const void* const row[] = {&values..., nullptr};
    Round(way, [&row](const Call& call) { call(row); });
  }
  // A value as the listener gets it: its own copy, or what the raiser refers to.
  template <class T>
  static decltype(auto) Unpacked(const void* value) {
    using Plain = std::remove_reference_t<T>;
    if constexpr (std::is_reference_v<T>) return static_cast<T>(*static_cast<Plain*>(const_cast<void*>(value)));
    else return *static_cast<const Plain*>(value);
  }

  template <class O, class F>
  int InsertPair(O& owner, F& operation, bool isKept) {
    Ref<Thing> thing = owner;
    return thing ? Insert(thing, Identity(operation), Callable(owner, operation, Places), isKept) : 0;
  }
  template <class O, class F, size_t... I>
  static Call Callable(O& owner, F& operation, std::index_sequence<I...>) {
    if constexpr (std::is_member_function_pointer_v<F>) {
      auto target = &*owner;
      if constexpr (std::is_invocable_v<F, decltype(target), A...>)
        return [target, operation](Values row) { (void)row, (target->*operation)(Unpacked<A>(row[I])...); };
      else return [target, operation](Values) { (target->*operation)(); };
    } else if constexpr (std::is_invocable_v<F&, A...>) {
      return [operation](Values row) mutable { (void)row, operation(Unpacked<A>(row[I])...); };
    } else {
      return [operation](Values) mutable { operation(); };
    }
  }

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
    changed.Round(Changed::Way::Guarded, [value = value](const typename Changed::Call& call) {
      const bool isFirst = false;
      const T copy(*value);
      const void* const row[] = {&isFirst, &copy};
      call(row);
    });
  }
  // Calls at once with (true, current), later with (false, new). A fault in the first call ends the subscription.
  template <class O, class F>
  int Subscribe(O owner, F operation) {
    int token = changed.Add(owner, operation);
    Changed first;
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

 private:
  template <class U>
  static constexpr bool isPlainList = requires(const U& u) {
    u.Count(), u.size();
  };

  using Changed = Event<bool, const T&>;
  const std::shared_ptr<T> value;
  Changed changed;
};

}  // namespace engine
