#pragma once
// clang-format off: dense tables and requires clauses read worse its way
#include <atomic>
#include <compare>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "engine/core/Faults.hpp"
#include "engine/core/Log.hpp"

namespace engine {

class Thing;
struct Table;

// What outlives a thing, so that references to it can tell that it is gone.
struct Life {
  Thing* thing = nullptr;
  int64_t serial = 0;
  std::atomic<int> references{1};  // the first one is the maker's
  int pins = 1;                    // who needs the memory: the owner, running routines and kept listeners
  bool isShared = false;           // ends with its last reference; all others are owned by the scene tree
  bool isGone = false;             // reads as none from here on

  void Hold() { references.fetch_add(1, std::memory_order_relaxed); }
  void Drop() {
    if (references.fetch_sub(1, std::memory_order_acq_rel) == 1) End();
  }
  void Unpin();

 private:
  void End();
};

[[noreturn]] void ThrowMissing(const Life* life, const std::type_info& wanted);
// As data files name it.
std::string NameOf(const std::type_info& type);

// Base of everything that can be referenced, listed in a table and named in data.
class Thing {
 public:
  Thing();
  virtual ~Thing();
  Thing(const Thing&) = delete;
  Thing& operator=(const Thing&) = delete;

  static void Describe(Table&) {}
  std::string TypeName() const;
  // Under which its lines stand in the log: the name of its class.
  virtual std::string LoggerName() const;
  // Where log lines say that something happened: a component stands for its object.
  virtual std::string LogName() const { return {}; }
  // Stands still with the part of the scene tree that it belongs to.
  virtual bool IsAsleep() const { return false; }
  // Something that refers to it was copied: it will soon be seen or heard.
  virtual void OnWanted() {}
  // Never 0, never used again.
  int64_t Serial() const { return life->serial; }
  // How many there are, for those who look for what was left behind.
  static int64_t Count();

  Life* const life;
};

// A thing that lives as long as something refers to it: assets, and plain classes that listen or run routines.
struct Shared : Thing {
  Shared() { life->isShared = true; }
  bool isPart = false;  // written out inside what refers to it, and copied with that
  // After it was read from a file, and in each copy of such a part.
  virtual void OnValidate() {}
};

// Refers to a thing without keeping a scene object or component alive; reads as none once it is destroyed.
// Any thread may carry one, only the main thread reads through it.
template <class T>
class Ref {
 public:
  Ref(std::nullptr_t = nullptr) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(U* thing) : target(thing) {
    if (thing) life = LifeOf(thing), life->Hold();
  }
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : target(other.target), life(other.life) {
    if (life) life->Hold();
  }
  Ref(const Ref& other) : target(other.target), life(other.life) {
    if (life) life->Hold();
  }
  Ref(Ref&& other) noexcept : target(std::exchange(other.target, nullptr)), life(std::exchange(other.life, nullptr)) {}
  Ref& operator=(Ref other) noexcept {
    std::swap(target, other.target), std::swap(life, other.life);
    return *this;
  }
  ~Ref() {
    if (life) life->Drop();
  }

  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!life || life->isGone) ThrowMissing(life, typeid(T));
    return *target;
  }
  // For a call's duration only: none instead of a fault.
  T* Get() const { return life && !life->isGone ? target : nullptr; }
  explicit operator bool() const { return life && !life->isGone; }
  bool WasDestroyed() const { return life && life->isGone; }
  int64_t Serial() const { return life ? life->serial : 0; }

  // None if it is of another class.
  template <class U>
  Ref<U> As() const {
    return Ref<U>(dynamic_cast<U*>(Get()));
  }

  bool operator==(const Ref& other) const { return Serial() == other.Serial(); }
  std::strong_ordering operator<=>(const Ref& other) const { return Serial() <=> other.Serial(); }

 private:
  template <class U>
  static Life* LifeOf(U* thing) {
    if constexpr (std::is_convertible_v<U*, const Thing*>) return thing->life;
    else return dynamic_cast<const Thing*>(thing)->life;
  }

  T* target = nullptr;
  Life* life = nullptr;

  template <class>
  friend class Ref;
};

// Makes a shared thing.
template <class T, class... A>
Ref<T> New(A&&... arguments) {
  static_assert(std::is_base_of_v<Shared, T>, "only classes derived from Shared are made by New");
  T* thing = new T(std::forward<A>(arguments)...);
  Ref<T> result(thing);
  thing->life->Drop();
  return result;
}

// Keeps the memory of a thing while one of its operations may still go on; the thing itself may end meanwhile.
class Pin {
 public:
  Pin() = default;
  explicit Pin(const Thing* thing);
  Pin(const Pin& other);
  Pin(Pin&& other) noexcept : life(std::exchange(other.life, nullptr)) {}
  Pin& operator=(Pin other) noexcept { return std::swap(life, other.life), *this; }
  ~Pin();

 private:
  Life* life = nullptr;
};

// An owner that lives for the whole run.
extern const Ref<Thing> NoOwner;

// As Guarded, for a call that belongs to something.
template <class F>
void GuardedFor(const Ref<Thing>& owner, std::string_view where, F&& call) {
  try {
    call();
  } catch (...) {
    LogCaught(where, owner ? owner->LogName() : "");
  }
}

// For the scene tree: a destroyed thing reads as none; its memory goes when nothing runs in it any more.
void EndThing(Thing* thing);

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
  size_t operator()(const engine::Ref<T>& ref) const { return std::hash<int64_t>()(ref.Serial()); }
};
